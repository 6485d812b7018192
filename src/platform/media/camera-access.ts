export type CameraAccess = {
  granted: boolean;
  canAskAgain: boolean;
};

/** What the user has allowed so far. */
export async function readCameraAccess(): Promise<CameraAccess> {
  const { Camera } = await import("expo-camera");
  return Camera.getCameraPermissionsAsync();
}

/** Lets the system ask the user. */
export async function requestCameraAccess(): Promise<CameraAccess> {
  const { Camera } = await import("expo-camera");
  return Camera.requestCameraPermissionsAsync();
}
