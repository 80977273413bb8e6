package app.nimbra;

import java.util.Objects;

/**
 * The system inside a Java app; one runs at a time. The thread that makes it runs its frames, hears
 * the host's methods and closes it. Any thread may send it messages.
 */
public final class Nimbra implements AutoCloseable {
  static {
    System.loadLibrary("Nimbra");
  }

  private final Thread thread = Thread.currentThread();
  private final AudioFocus focus;
  private long system;
  private boolean started;
  private boolean inFrame;

  /**
   * @param host has the methods of {@link NimbraHost}; they are found by name
   * @param activity the Android activity, through which the audio focus is asked for; null elsewhere
   * @param home the folder for the preferences
   * @param shown with a window and sound, 30 frames a second; else unseen and as fast as it can
   */
  public Nimbra(Object host, Object activity, String home, boolean shown) {
    focus = activity == null ? null : new AudioFocus(activity);
    system = create(Objects.requireNonNull(host), focus, home, shown);
  }

  public Nimbra(Object host, String home, boolean shown) {
    this(host, null, home, shown);
  }

  /** Names the read-only folder that holds "assetbundles.zip", in place of the build's own. */
  public void setStreamingPath(String folder) {
    checkRunning();
    streamingPath(Objects.requireNonNull(folder));
  }

  /** Runs one frame; the first calls the host's InitApp. False once the window has been closed. */
  public boolean frame() {
    checkRunning();
    inFrame = true;
    try {
      if (!started) startApp();
      started = true;
      for (Integer change; focus != null && (change = focus.nextChange()) != null; ) {
        audioFocusChanged(change);
      }
      return runFrame(system);
    } finally {
      inFrame = false;
    }
  }

  /** The message arrives at the start of the next frame. After the close it is dropped. */
  public synchronized void send(String message, String text) {
    if (system != 0) post(system, message, text);
  }

  @Override
  public void close() {
    checkCaller();
    final long closing;
    synchronized (this) {
      closing = system;
      system = 0;
    }
    if (closing != 0) destroy(closing);
  }

  private void checkRunning() {
    checkCaller();
    if (system == 0) throw new IllegalStateException("Nimbra has been closed");
  }

  private void checkCaller() {
    if (Thread.currentThread() != thread || inFrame) {
      throw new IllegalStateException("Only Nimbra's own thread may do this, between two frames");
    }
  }

  private static native long create(Object host, AudioFocus focus, String home, boolean shown);

  private static native void streamingPath(String folder);

  private static native void startApp();

  private static native boolean runFrame(long system);

  private static native void audioFocusChanged(int change);

  private static native void post(long system, String message, String text);

  private static native void destroy(long system);
}
