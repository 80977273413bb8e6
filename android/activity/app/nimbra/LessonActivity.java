package app.nimbra;

import android.content.Intent;
import android.os.Bundle;
import java.net.URI;
import java.nio.file.Paths;
import org.libsdl.app.HIDDeviceManager;
import org.libsdl.app.SDLActivity;

/**
 * One course as an Android activity. It is started for a result, with the extras "service" and
 * "course" as {@link ConsoleHost} takes them, and gives "exitCode" back. An app puts its own host in
 * that one's place, which has no recorder.
 *
 * <p>All activities share SDL's one state, and Android stops and destroys one only after the next
 * has begun. So the newest ends the one before it, which from then on no longer reaches SDL.
 */
public class LessonActivity extends SDLActivity implements Runnable {
  private static final int QUIT_AGAIN_AFTER = 500; // ms

  private volatile ConsoleHost host;

  @Override
  protected String[] getLibraries() {
    return new String[] {"SDL2", "Nimbra"};
  }

  /** SDL calls this on the thread that draws, and finishes the activity afterwards. */
  @Override
  public void run() {
    setWindowStyle(true); // the system's bars go, which can take half a second
    if (isFinishing()) return;

    String home = getFilesDir() + "/nimbra";
    Nimbra.Options options = new Nimbra.Options(home);
    options.activity = this;
    options.resources = getFilesDir() + "/resources"; // the app unpacks them after each update

    Intent asked = getIntent();
    URI service = URI.create(asked.getStringExtra("service"));
    host = new ConsoleHost(service, Paths.get(home), asked.getStringExtra("course"));
    try {
      String exitCode = host.run(options);
      if (exitCode != null) setResult(RESULT_OK, new Intent().putExtra("exitCode", exitCode));
    } catch (IllegalStateException withoutSurface) {
      if (!isFinishing() && !isDestroyed()) throw withoutSurface;
    }
  }

  @Override
  protected void onCreate(Bundle saved) {
    if (!mBrokenLibraries && mSingleton != null && !mSingleton.isDestroyed()) {
      mSingleton.finish();
      endThread();
      mSurface.handlePause(); // else its sensor stays on
      mSurface.getHolder().removeCallback(mSurface);
      nativeQuit();
    }
    super.onCreate(saved);
  }

  /** SDL forgets a quit that comes before the course has its window. */
  private static void endThread() {
    Thread thread = mSDLThread;
    try {
      while (thread != null && thread.isAlive()) {
        nativeSendQuit();
        thread.join(QUIT_AGAIN_AFTER);
      }
    } catch (InterruptedException unexpected) {
      throw new IllegalStateException(unexpected);
    }
  }

  @Override
  protected void onPause() {
    if (host != null && host.nimbra != null) host.nimbra.onPause();
    super.onPause();
  }

  @Override
  protected void onResume() {
    super.onResume();
    if (host != null && host.nimbra != null) host.nimbra.onResume();
  }

  @Override
  protected void pauseNativeThread() {
    if (mSingleton == this) super.pauseNativeThread();
  }

  @Override
  public void onWindowFocusChanged(boolean hasFocus) {
    if (mSingleton == this) super.onWindowFocusChanged(hasFocus);
  }

  @Override
  protected void onDestroy() {
    if (mSingleton == this || mBrokenLibraries) {
      endThread();
      super.onDestroy();
      return;
    }
    HIDDeviceManager devices = mHIDDeviceManager;
    mBrokenLibraries = true; // so SDL leaves its thread alone
    super.onDestroy();
    mBrokenLibraries = false;
    mHIDDeviceManager = devices;
  }
}
