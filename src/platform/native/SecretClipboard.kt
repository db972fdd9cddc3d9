package app.pelora.wallet

import android.content.ClipData
import android.content.ClipboardManager
import android.content.Context
import android.os.PersistableBundle
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** `ClipDescription.EXTRA_IS_SENSITIVE`. Older versions of Android lack the constant but respect the value. */
private const val IS_SENSITIVE = "android.content.extra.IS_SENSITIVE"

/**
 * Copies a secret and marks it as sensitive. So Android doesn't show it in its preview of the clipboard, and keyboards
 * don't save it in their clipboard history.
 */
class SecretClipboard : Module() {
  override fun definition() = ModuleDefinition {
    Name("SecretClipboard")

    AsyncFunction("copy") { secret: String, _: Double ->
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      val clip = ClipData.newPlainText(null, secret)
      clip.description.extras = PersistableBundle().apply { putBoolean(IS_SENSITIVE, true) }
      (context.getSystemService(Context.CLIPBOARD_SERVICE) as ClipboardManager).setPrimaryClip(clip)
    }
  }
}
