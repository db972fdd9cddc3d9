internal import ExpoModulesCore
import UIKit
import UniformTypeIdentifiers

/// The system takes a secret off the clipboard when its time is over, whatever has become of the wallet by then, and
/// hands it to none of the owner's other devices.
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
