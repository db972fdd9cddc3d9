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
 * Replaces the library's view for web pages. A page may use the camera only after the user has agreed, and the question
 * names the page's site. No page can store files on the phone. This view has the same name as the library's own and is
 * registered after it, so it takes its place.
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
    /** Sets the client again, because changes of some properties bring back the library's own. */
    @Override
    protected void onAfterUpdateTransaction(@NonNull RNCWebViewWrapper view) {
      RNCWebView page = view.getWebView();
      if (!(page.getWebChromeClient() instanceof AskingClient)) page.setWebChromeClient(new AskingClient(page));
      page.setDownloadListener(null);
      super.onAfterUpdateTransaction(view);
    }
  }

  static class AskingClient extends RNCWebChromeClient {
    /** Sites that the user has refused or is being asked about. Their further requests are denied. */
    private final Set<Uri> refused = new HashSet<>();

    AskingClient(RNCWebView page) {
      super(page);
      setHasOnOpenWindowEvent(true);
    }

    /** Returns an empty picture, so that videos show nothing until they play. */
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

    /** Returns the phone's own name for the use of the camera, in the phone's language. */
    private static CharSequence nameOfFilming(PackageManager phone) {
      try {
        return phone.getPermissionInfo(Manifest.permission.CAMERA, 0).loadLabel(phone);
      } catch (PackageManager.NameNotFoundException error) {
        return Manifest.permission.CAMERA;
      }
    }
  }
}
