package org.libsdl.app;

import android.app.Activity;
import android.os.Bundle;
import java.util.ArrayList;
import java.util.List;

/** Like SDL's own it has one state for all activities, so an old one can spoil the newest. */
public class SDLActivity extends Activity {
  /** What came to SDL since the newest activity began. */
  public static final List<String> HEARD = new ArrayList<>();

  public static volatile boolean fullscreen;

  public static boolean mBrokenLibraries = true;
  protected static SDLActivity mSingleton;
  protected static SDLSurface mSurface;
  protected static Thread mSDLThread;
  protected static HIDDeviceManager mHIDDeviceManager;

  private SDLSurface surface;

  protected String[] getLibraries() {
    return new String[0];
  }

  /** The surface is there at once, so SDL's thread begins, too. */
  @Override
  protected void onCreate(Bundle saved) {
    System.loadLibrary(getLibraries()[1]);
    mBrokenLibraries = false;
    HEARD.clear();
    mSingleton = this;
    mSurface = surface = new SDLSurface();
    mHIDDeviceManager = new HIDDeviceManager();
    mSDLThread = new Thread(this::play);
    mSDLThread.start();
  }

  private void play() {
    try {
      nativeRunMain(this);
    } finally {
      finish();
    }
  }

  @Override
  public void onWindowFocusChanged(boolean hasFocus) {
    HEARD.add("focus " + hasFocus);
  }

  @Override
  protected void onStop() {
    pauseNativeThread();
    surface.destroy();
  }

  protected void pauseNativeThread() {
    HEARD.add("pause");
  }

  @Override
  protected void onDestroy() {
    boolean hasDevices = mHIDDeviceManager != null;
    mHIDDeviceManager = null;
    if (!mBrokenLibraries) HEARD.add("end" + (hasDevices ? "" : " without devices"));
  }

  public static void setWindowStyle(boolean withoutBars) {
    fullscreen = withoutBars;
  }

  public static void nativeQuit() {}

  public static native void nativeSendQuit();

  private static native void nativeRunMain(SDLActivity activity);
}
