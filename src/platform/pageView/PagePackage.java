package app.pelora.wallet;

import android.Manifest;
import android.app.Activity;
import android.app.AlertDialog;
import android.content.pm.PackageManager;
import android.graphics.Bitmap;
import android.net.Uri;
import android.webkit.PermissionRequest;
import androidx.annotation.NonNull;
import com.facebook.react.ReactPackage;
import com.facebook.react.bridge.NativeModule;
import com.facebook.react.bridge.ReactApplicationContext;
import com.facebook.react.uimanager.ViewManager;
import com.reactnativecommunity.webview.RNCWebChromeClient;
import com.reactnativecommunity.webview.RNCWebView;
import com.reactnativecommunity.webview.RNCWebViewManager;
import com.reactnativecommunity.webview.RNCWebViewWrapper;
import java.util.Arrays;
import java.util.Collections;
import java.util.HashSet;
import java.util.List;
import java.util.Set;

/**
 * Replaces the web view of react-native-webview on Android. Before a site may use the camera, this web view asks the
 * user in a dialog that names the site. It also ignores downloads, so that no page can store files on the phone. React
 * Native uses this web view instead of the library's, because it has the same name and is registered later.
 */
public class PagePackage implements ReactPackage {
  @NonNull
  @Override
  public List<NativeModule> createNativeModules(@NonNull ReactApplicationContext context) {
    return Collections.emptyList();
  }

  @NonNull
  @Override
  @SuppressWarnings("rawtypes")
  public List<ViewManager> createViewManagers(@NonNull ReactApplicationContext context) {
    return Collections.singletonList(new PageViewManager());
  }

  static class PageViewManager extends RNCWebViewManager {
    /**
     * Runs after each change of the web view's properties. Some changes bring back the library's own client, which lets
     * every site use the camera once the wallet itself may use it. Removes the download listener, so that downloads are
     * ignored.
     */
    @Override
    protected void onAfterUpdateTransaction(@NonNull RNCWebViewWrapper view) {
      RNCWebView page = view.getWebView();
      if (!(page.getWebChromeClient() instanceof AskingClient)) page.setWebChromeClient(new AskingClient(page));
      page.setDownloadListener(null);
      super.onAfterUpdateTransaction(view);
    }
  }

  static class AskingClient extends RNCWebChromeClient {
    /**
     * Sites that the user has denied the camera, or is being asked about at the moment. Further requests of these sites
     * are denied without asking.
     */
    private final Set<Uri> refused = new HashSet<>();

    AskingClient(RNCWebView page) {
      super(page);
      setHasOnOpenWindowEvent(true);
    }

    /** Returns the picture that a video shows before it plays: an empty one, in place of Android's grey play symbol. */
    @Override
    public Bitmap getDefaultVideoPoster() {
      return Bitmap.createBitmap(50, 50, Bitmap.Config.ARGB_8888);
    }

    @Override
    public void onPermissionRequest(PermissionRequest request) {
      Uri site = request.getOrigin();
      Activity activity = mWebView.getThemedReactContext().getCurrentActivity();
      boolean isFilming = Arrays.asList(request.getResources()).contains(PermissionRequest.RESOURCE_VIDEO_CAPTURE);
      if (activity == null || !isFilming || !refused.add(site)) {
        request.deny();
        return;
      }
      new AlertDialog.Builder(activity)
          .setTitle(site.getHost())
          .setMessage(nameOfFilming(activity.getPackageManager()))
          .setOnCancelListener(dialog -> request.deny())
          .setNegativeButton(android.R.string.cancel, (dialog, button) -> request.deny())
          .setPositiveButton(android.R.string.ok, (dialog, button) -> {
            refused.remove(site);
            super.onPermissionRequest(request);
          })
          .show();
    }

    /** Returns the name that the phone itself uses for the camera permission, in the phone's language. */
    private static CharSequence nameOfFilming(PackageManager phone) {
      try {
        return phone.getPermissionInfo(Manifest.permission.CAMERA, 0).loadLabel(phone);
      } catch (PackageManager.NameNotFoundException error) {
        return Manifest.permission.CAMERA;
      }
    }
  }
}
