import ExpoModulesCore
import UIKit
import UniformTypeIdentifiers

/// The system takes a secret off the clipboard when its time is over, whatever has become of the wallet by then.
public final class SecretClipboard: Module {
  public func definition() -> ModuleDefinition {
    Name("SecretClipboard")

    AsyncFunction("copy") { (secret: String, seconds: Double) in
      UIPasteboard.general.setItems(
        [[UTType.utf8PlainText.identifier: secret]],
        options: [.expirationDate: Date(timeIntervalSinceNow: seconds)]
      )
    }
  }
}
