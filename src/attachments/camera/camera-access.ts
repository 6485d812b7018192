import { readCameraAccess, requestCameraAccess, type CameraAccess } from "@/platform/media/camera-access";
import { logger } from "@/utils/logger";
import { deviceStore } from "@/utils/stores";

/** Whether the app may use the camera, as the system said last; null until it has been asked. */
export const useCameraAccess = deviceStore<{ access: CameraAccess | null }>()(() => ({ access: null }));

async function updateAccess(ask: () => Promise<CameraAccess>) {
  try {
    const { granted, canAskAgain } = await ask();
    useCameraAccess.setState({ access: { granted, canAskAgain } });
  } catch (failure) {
    logger.error(failure, "ERROR/ATTACHMENTS/CAMERA_ACCESS_FAILED");
  }
}

/** The user may have changed it in the system's settings. */
export const refreshCameraAccess = () => updateAccess(readCameraAccess);

export function willAskForCamera(): boolean {
  const { access } = useCameraAccess.getState();
  return !access?.granted && access?.canAskAgain !== false;
}

export async function askForCamera(): Promise<void> {
  if (willAskForCamera()) await updateAccess(requestCameraAccess);
}
