package zephal.launchscheme

import android.app.UiModeManager
import android.os.Build
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** The system draws the launch screen before any code of the app runs, in the scheme that it was told last. */
class LaunchSchemeModule : Module() {
  override fun definition() = ModuleDefinition {
    Name("LaunchScheme")

    AsyncFunction("setScheme") { scheme: String ->
      // Older systems follow their own scheme alone.
      if (Build.VERSION.SDK_INT < Build.VERSION_CODES.S) return@AsyncFunction
      val manager = appContext.reactContext?.getSystemService(UiModeManager::class.java) ?: return@AsyncFunction
      manager.setApplicationNightMode(
        when (scheme) {
          "dark" -> UiModeManager.MODE_NIGHT_YES
          "light" -> UiModeManager.MODE_NIGHT_NO
          else -> UiModeManager.MODE_NIGHT_AUTO
        }
      )
    }
  }
}
