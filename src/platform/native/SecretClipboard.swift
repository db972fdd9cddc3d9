internal import ExpoModulesCore
import UIKit
import UniformTypeIdentifiers

/// Copies a secret. iOS deletes it from the clipboard after `seconds`, even if the wallet has been closed by then, and
/// doesn't share it with the clipboards of the user's other devices.
final class SecretClipboard: Module {
  func definition() -> ModuleDefinition {
    Name("SecretClipboard")

    AsyncFunction("copy") { (secret: String, seconds: Double) in
      UIPasteboard.general.setItems(
        [[UTType.utf8PlainText.identifier: secret]],
        options: [.expirationDate: Date(timeIntervalSinceNow: seconds), .localOnly: true]
      )
    }
  }
}
