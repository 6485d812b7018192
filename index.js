import "./src/platform/device/device-log";
import "expo-router/entry";
