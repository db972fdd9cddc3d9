package app.pelora.wallet

import android.content.ClipData
import android.content.ClipboardManager
import android.content.Context
import android.os.PersistableBundle
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Written as text, because older versions of Android lack the constant but respect its value. */
private const val IS_SENSITIVE = "android.content.extra.IS_SENSITIVE"

/** Copies a secret. Android doesn't show it on the screen then, and keyboards don't remember it. */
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
