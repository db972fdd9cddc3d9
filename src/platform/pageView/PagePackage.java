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
 * The view of web pages, as the wallet wants it: a page films only where the user agrees, under its site's name, and lays
 * no files on the phone. Registered after the library's own view, it takes its name.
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
    /** Some properties put the library's client back. */
    @Override
    protected void onAfterUpdateTransaction(@NonNull RNCWebViewWrapper view) {
      RNCWebView page = view.getWebView();
      if (!(page.getWebChromeClient() instanceof AskingClient)) page.setWebChromeClient(new AskingClient(page));
      page.setDownloadListener(null);
      super.onAfterUpdateTransaction(view);
    }
  }

  static class AskingClient extends RNCWebChromeClient {
    /** Sites that were refused, or are asking now: they ask no second time. */
    private final Set<Uri> refused = new HashSet<>();

    AskingClient(RNCWebView page) {
      super(page);
      setHasOnOpenWindowEvent(true);
    }

    /** Videos show nothing until they play. */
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

    /** In the phone's own words and language. */
    private static CharSequence nameOfFilming(PackageManager phone) {
      try {
        return phone.getPermissionInfo(Manifest.permission.CAMERA, 0).loadLabel(phone);
      } catch (PackageManager.NameNotFoundException error) {
        return Manifest.permission.CAMERA;
      }
    }
  }
}
