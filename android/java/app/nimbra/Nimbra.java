package app.nimbra;

import java.nio.ByteBuffer;
import java.util.Objects;
import java.util.logging.Level;
import java.util.logging.Logger;

/**
 * The system inside a Java app; one runs at a time. The thread that makes it runs its frames, hears
 * the host's methods and closes it. Any thread may send it messages and pictures.
 */
public final class Nimbra implements AutoCloseable {
  static {
    System.loadLibrary("Nimbra");
  }

  private static final Logger LOGGER = Logger.getLogger("app.nimbra");
  private static final Level[] LEVELS = {Level.FINE, Level.WARNING, Level.SEVERE};

  /** Hears the system's log, inside its frames. */
  public interface LogListener {
    /**
     * @param level {@code SEVERE} for an error, {@code WARNING}, or {@code FINE} for what goes well
     */
    void hear(Level level, String line);
  }

  /** How the system is set up. */
  public static final class Options {
    final String home;

    /** The Android activity, through which the audio focus is asked for; null elsewhere. */
    public Object activity;

    /** The folder with the system's screens and sounds; null: "resources" beside the library's. */
    public String resources;

    /**
     * Whom to trust over https: a file of certificates, or a folder of such files; null: whom the
     * network library was built to trust.
     */
    public String certificates;

    /** With a window and sound, 30 frames a second; else unseen and as fast as it can. */
    public boolean shown = true;

    /** Null: the logger "app.nimbra". */
    public LogListener log;

    /**
     * @param home the folder for the preferences
     */
    public Options(String home) {
      this.home = Objects.requireNonNull(home);
    }
  }

  private final Thread thread = Thread.currentThread();
  private final AudioFocus focus;
  private final LogListener log;
  private long system;
  private boolean started;
  private boolean inFrame;
  private volatile boolean away;
  private boolean toldAway;

  /**
   * @param host has the methods of {@link NimbraHost}; they are found by name
   * @throws IllegalStateException if the resources are not where the options say, or another system
   *     runs
   */
  public Nimbra(Object host, Options options) {
    focus = options.activity == null ? null : new AudioFocus(options.activity);
    log = options.log == null ? LOGGER::log : options.log;
    system =
        create(
            Objects.requireNonNull(host), focus, options.home, options.resources, options.shown);
    if (options.certificates != null) trustCertificates(options.certificates);
  }

  public Nimbra(Object host, String home, boolean shown) {
    this(host, null, home, shown);
  }

  public Nimbra(Object host, Object activity, String home, boolean shown) {
    this(host, optionsOf(activity, home, shown));
  }

  private static Options optionsOf(Object activity, String home, boolean shown) {
    Options options = new Options(home);
    options.activity = activity;
    options.shown = shown;
    return options;
  }

  /** Names the read-only folder that holds "assetbundles.zip", in place of the build's own. */
  public void setStreamingPath(String folder) {
    checkRunning();
    streamingPath(Objects.requireNonNull(folder));
  }

  /**
   * Says what courses of the types 5 and 6 open from now on. The host's own methods may call it,
   * such as NimbraToNative, where the next course begins.
   *
   * @param name "playground", "wardrobe", "home" or "names"; empty, as at first: nothing
   */
  public void setPlace(String name) {
    if (!inFrame || Thread.currentThread() != thread) checkRunning();
    place(system, Objects.requireNonNull(name));
  }

  /**
   * Runs one frame; the first calls the host's InitApp. While the activity is paused it only waits.
   * False once the window has been closed.
   */
  public boolean frame() {
    checkRunning();
    inFrame = true;
    try {
      if (!started) startApp();
      started = true;
      for (Integer change; focus != null && (change = focus.nextChange()) != null; ) {
        audioFocusChanged(change);
      }
      tellWhetherAway();
      return runFrame(system);
    } finally {
      inFrame = false;
    }
  }

  /**
   * For the activity's own onPause, from any thread: the course stands still, and what has to be
   * kept is saved. Nothing happens in the system until {@link #onResume}, so a message that is sent
   * meanwhile waits.
   */
  public void onPause() {
    setAway(true);
  }

  /** For the activity's own onResume. The child finds the course paused. */
  public void onResume() {
    setAway(false);
  }

  private void setAway(boolean now) {
    away = now;
    if (Thread.currentThread() == thread && !inFrame && system != 0) tellWhetherAway();
  }

  private void tellWhetherAway() {
    boolean now = away;
    if (toldAway != now) background(now);
    toldAway = now;
  }

  /** The message arrives at the start of the next frame. After the close it is dropped. */
  public synchronized void send(String message, String text) {
    if (system != 0) post(system, message, text);
  }

  /**
   * Shows the child what the front camera sees. The pixels are copied at once; some 400 by 350 are
   * enough. After the close they are dropped.
   *
   * @param pixels from its position on: red, green, blue and a byte that is not read for each
   *     pixel, row by row from the top. This is what Android calls RGBA_8888.
   * @param rowBytes from the begin of one row to that of the next
   * @param degrees the clockwise turn, 0, 90, 180 or 270, that makes the picture upright
   */
  public synchronized void showCamera(
      ByteBuffer pixels, int width, int height, int rowBytes, int degrees) {
    if (system == 0) return;
    ByteBuffer direct = pixels.slice();
    if (!direct.isDirect()) {
      direct = ByteBuffer.allocateDirect(direct.remaining()).put(direct);
      direct.rewind();
    }
    picture(system, direct, direct.remaining(), width, height, rowBytes, degrees);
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

  /** The library calls this. */
  private void log(int gravity, String line) {
    log.hear(LEVELS[gravity], line);
  }

  private native long create(
      Object host, AudioFocus focus, String home, String resources, boolean shown);

  private static native void streamingPath(String folder);

  private static native void place(long system, String name);

  private static native void trustCertificates(String place);

  private static native void startApp();

  private static native boolean runFrame(long system);

  private static native void audioFocusChanged(int change);

  private static native void background(boolean away);

  private static native void post(long system, String message, String text);

  private static native void picture(
      long system, ByteBuffer pixels, int length, int width, int height, int rowBytes, int degrees);

  private static native void destroy(long system);
}
