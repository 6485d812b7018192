export type CameraAccess = {
  granted: boolean;
  canAskAgain: boolean;
};

/** Reads the permission without asking the user. */
export async function readCameraAccess(): Promise<CameraAccess> {
  const { Camera } = await import("expo-camera");
  return Camera.getCameraPermissionsAsync();
}

/** Asks the user for the permission. */
export async function requestCameraAccess(): Promise<CameraAccess> {
  const { Camera } = await import("expo-camera");
  return Camera.requestCameraPermissionsAsync();
}
