import "./src/platform/device-log";
import "expo-router/entry";
