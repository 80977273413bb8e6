package app.nimbra;

import android.content.Intent;
import java.io.BufferedReader;
import java.io.IOException;
import java.lang.reflect.Method;
import java.net.URI;
import java.nio.ByteBuffer;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.List;
import java.util.Map;
import java.util.Objects;
import java.util.Set;
import java.util.TreeSet;
import java.util.concurrent.ConcurrentHashMap;
import java.util.logging.Level;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.stream.Stream;
import java.util.zip.ZipEntry;
import java.util.zip.ZipOutputStream;
import org.libsdl.app.SDLActivity;

/** Runs courses in the shared library, from a real Java virtual machine. */
public final class JavaHostTest {
  private static final Path PROGRAMS = Path.of(System.getProperty("programs"));

  private final Path home = Files.createTempDirectory("nimbra-");
  private final Path replies = Files.createDirectories(home.resolve("replies/nimbra/skin"));
  private final Process service;
  private final URI root;

  private class Listener extends ConsoleHost {
    final List<String> heard = new ArrayList<>();

    Listener(String course) {
      super(root, home, course);
    }

    @Override
    public void InitApp() {
      heard.add("InitApp");
      super.InitApp();
    }

    @Override
    public void GetRequest(String api, String body, String uuid) {
      heard.add(uuid + " " + api);
      super.GetRequest(api, body, uuid);
    }

    @Override
    public void ExitCourse() {
      heard.add("ExitCourse");
    }
  }

  void aCourseAsksInOrderAndHandsItsCodeBack() throws IOException {
    Files.createFile(replies.resolve("get_asset.json"));
    Listener host = new Listener(emptyCourse() + ",1");
    expect("-7", host.run(false));
    expect(
        List.of(
            "InitApp",
            "1 nimbra/res_mapping?app_version=1.0.0",
            "2 nimbra/skin/get_asset",
            "3 vembos/user/zibbo_growing_star",
            "4 nimbra/kestovo/config",
            "ExitCourse"),
        host.heard);
  }

  void aSampleLessonIsDownloadedAndBegins() {
    Listener host =
        new Listener("lessons/my-ball.json,1;0") {
          @Override
          public void DoneLoad() {
            heard.add("DoneLoad");
          }

          @Override
          public void SessionStart() {
            heard.add("SessionStart");
            nimbra.send("ExitApp", "begun");
          }
        };
    expect("begun", host.run(false));
    expect(true, host.heard.containsAll(List.of("DoneLoad", "SessionStart", "ExitCourse")));
    expect(true, Files.exists(home.resolve("cache/ab_teacher_Mia.bundle")));
  }

  /** Plays as the console's host does, with a child before the screen. */
  private class Classroom extends Listener {
    Classroom(String course) {
      super("lessons/" + course);
    }

    /** Gives the kinds of calls that came, but for requests, in the order of their first time. */
    List<String> play() {
      heard.add("code " + run(false));
      return heard.stream().filter(call -> !call.contains("/")).distinct().toList();
    }

    @Override
    public void InitApp() {
      seatAChild();
      super.InitApp();
    }

    @Override
    public void Eval(String text, String fileName, int type, String keywords) {
      heard.add("Eval");
      super.Eval(text, fileName, type, keywords);
    }

    @Override
    public void DoneLoad() {
      heard.add("DoneLoad");
    }

    @Override
    public void CourseEnd(int returnType) {
      heard.add("CourseEnd " + returnType);
      super.CourseEnd(returnType);
    }
  }

  private static native void seatAChild();

  private void play(String course) {
    expect(
        List.of("InitApp", "DoneLoad", "Eval", "CourseEnd 2", "ExitCourse", "code 0"),
        new Classroom(course).play());
  }

  void playsALesson() {
    play("my-ball.json,1");
  }

  void playsAWeeklyChallenge() {
    play("weekly-challenge.json,3");
  }

  void playsAnOlderVideoClass() {
    play("farm-film.json,4");
  }

  void playsANewerVideoClass() {
    play("rabbit-film.json,7");
  }

  /** From this API level on, a film plays while it is fetched. */
  void playsAFilmFromTheNetwork() {
    Classroom host =
        new Classroom("rabbit-film.json,7") {
          @Override
          public String getSystemVersion() {
            return "29";
          }
        };
    expect("code 0", host.play().get(5));
  }

  void playsInThePlaygroundAndItsPlaces() {
    for (String name : List.of("playground", "wardrobe", "home", "names")) {
      Classroom host = new Classroom("playground.json,6");
      host.place = name;
      expect(true, host.play().contains("code 0"));
    }
    Classroom oneAfterTheOther =
        new Classroom("playground.json,6") {
          @Override
          public void NimbraToNative(String code) {
            if (place.equals("names")) {
              super.NimbraToNative(code);
            } else {
              nimbra.setPlace(place = "names");
              InitApp();
            }
          }
        };
    oneAfterTheOther.place = "home";
    expect(true, oneAfterTheOther.play().contains("code 0"));
    try (Nimbra running = new Nimbra(new Listener(""), home.toString(), false)) {
      running.setPlace("moon");
      throw new AssertionError("the moon is no place");
    } catch (IllegalArgumentException refused) {
      expect("There is no place moon", refused.getMessage());
    }
  }

  /** Its quizzes are drawn at random: a minute may pass without one that listens. */
  void playsAQuizRanking() {
    List<String> heard = new ArrayList<>(new Classroom("quiz-ranking.json,8").play());
    heard.remove("Eval");
    expect(List.of("InitApp", "DoneLoad", "CourseEnd 2", "ExitCourse", "code 0"), heard);
  }

  /** The child's picture as the lesson shows it: the colours of its first and last pixel. */
  private static native String childsPicture();

  void playsWithWhatTheHostsCameraSees() {
    ByteBuffer lying = ByteBuffer.allocate(3 * 12).put(4, (byte) 255).put(24 + 2, (byte) 255);
    Classroom host =
        new Classroom("my-ball.json,1") {
          @Override
          public void SessionStart() {
            Thread camera = new Thread(() -> nimbra.showCamera(lying, 2, 3, 12, 90));
            camera.start();
          }

          @Override
          public void Eval(String text, String fileName, int type, String keywords) {
            heard.add(childsPicture());
            nimbra.send("ExitApp", "seen");
          }
        };
    host.run(false);
    expect("3x2 0000ff ff0000", host.heard.get(host.heard.size() - 2));
  }

  private LessonActivity activityFor(String course) {
    LessonActivity activity = new LessonActivity();
    activity.filesDir = home.toFile();
    activity.intent = new Intent().putExtra("service", root.toString()).putExtra("course", course);
    return activity;
  }

  private LessonActivity begin(String course) {
    LessonActivity activity = activityFor(course);
    activity.onCreate(null);
    return activity;
  }

  /** The second begins while the first plays, the third when the second has hardly begun. */
  void playsInTheNewestActivityThatSdlStarts() throws Exception {
    Files.createSymbolicLink(home.resolve("resources"), PROGRAMS.resolveSibling("resources"));
    LessonActivity newest = begin("lessons/my-ball.json,1");
    while (!Files.exists(home.resolve("nimbra/cache"))) Thread.sleep(10);
    for (String course : List.of("lessons/my-ball.json,1", "missing.json,1")) {
      LessonActivity before = newest;
      newest = begin(course);
      before.doAwayWith();
      expect(List.of(), SDLActivity.HEARD);
      expect(null, before.result);
    }
    while (!newest.isFinishing()) Thread.sleep(10);
    expect("-2", newest.result.getStringExtra("exitCode"));
    expect(true, SDLActivity.fullscreen);
    newest.doAwayWith();
    expect(List.of("focus false", "pause", "surface destroyed", "end"), SDLActivity.HEARD);
  }

  /** In the background Android may destroy it unfinished. It lacks its screens here, not a surface. */
  void anActivityThatIsDestroyedBeforeItDrawsEndsQuietly() {
    LessonActivity activity = activityFor("missing.json,1");
    try {
      activity.run();
      throw new AssertionError("it began without screens");
    } catch (IllegalStateException refused) {
      activity.destroyed = true;
    }
    activity.run();
    expect(null, activity.result);
  }

  void aPausedActivityHoldsTheCourse() throws Exception {
    Listener host = new Listener(emptyCourse() + ",5");
    try (Nimbra running = new Nimbra(host, home.toString(), false)) {
      host.nimbra = running;
      running.frame();
      running.onPause();
      running.send("ExitApp", "");
      for (int i = 0; i < 100; ++i) expect(true, running.frame());
      expect(false, host.heard.contains("ExitCourse"));

      Thread activity = new Thread(running::onResume);
      activity.start();
      activity.join();
      for (int i = 0; i < 100; ++i) running.frame();
      expect(true, host.heard.contains("ExitCourse"));
    }
  }

  void theLogComesToTheListenerWithItsLevels() {
    List<String> errors = new ArrayList<>();
    List<String> progress = new ArrayList<>();
    Listener host = new Listener("missing.json,1");
    Nimbra.Options options = new Nimbra.Options(home.toString());
    options.shown = false;
    options.log = (level, line) -> (level == Level.SEVERE ? errors : progress).add(line);
    try (Nimbra running = new Nimbra(host, options)) {
      host.nimbra = running;
      while (!host.heard.contains("ExitCourse")) running.frame();
    }
    expect(
        List.of("Request got http Error:HTTP 404 from " + root.resolve("missing.json")), errors);
    expect(true, progress.contains("--WaitToStartCourse"));
  }

  /** CONVERSATION.md has each method of the host and each message that the system knows. */
  void theWholeConversationIsWrittenDown() throws IOException {
    Set<String> written = new TreeSet<>();
    Set<Integer> columns = null;
    for (String line : Files.readAllLines(Path.of(System.getProperty("conversation")))) {
      List<String> cells = List.of(line.split(" ?\\| ?"));
      if (!line.startsWith("|")) columns = null;
      if (!line.startsWith("|") || line.startsWith("|--")) continue;
      if (columns == null) {
        columns = new TreeSet<>();
        for (String head : List.of("the system calls", "the host answers", "message")) {
          if (cells.contains(head)) columns.add(cells.indexOf(head));
        }
      } else {
        for (int column : columns) {
          if (column >= cells.size()) continue;
          Matcher names = Pattern.compile("`([A-Za-z]\\w{3,})[`(]").matcher(cells.get(column));
          while (names.find()) written.add(names.group(1));
        }
      }
    }

    Set<String> known = new TreeSet<>();
    for (Method call : NimbraHost.class.getMethods()) known.add(call.getName());
    Nimbra.Options options = new Nimbra.Options(home.toString());
    options.shown = false;
    String complaint = "Unknown host message: no such. There are: ";
    options.log =
        (level, line) -> {
          if (!line.startsWith(complaint)) return;
          known.addAll(List.of(line.substring(complaint.length()).split(" ")));
        };
    try (Nimbra running = new Nimbra(new Listener(emptyCourse() + ",5"), options)) {
      running.send("no such", "");
      running.frame();
    }
    expect(true, known.contains("EvalReturn"));
    expect(known, written);
  }

  /** The library and the jar, as an app has them: apart from everything else. */
  void withoutScreensItSaysWhereItLooked() throws Exception {
    Path alone = Files.createDirectories(home.resolve("app/lib"));
    Files.copy(PROGRAMS.resolve("libNimbra.so"), alone.resolve("libNimbra.so"));
    String output = outputOf("startAlone", alone);
    expect(true, output.contains("not in " + alone.toRealPath().resolveSibling("resources")));
    expect(true, output.contains("heard InitApp"));
  }

  private void startAlone() {
    Nimbra.Options options = new Nimbra.Options(home.toString());
    options.shown = false;
    try {
      new Nimbra(this, options).close();
      throw new AssertionError("it runs without screens");
    } catch (IllegalStateException error) {
      System.out.println(error.getMessage());
    }
    options.resources = PROGRAMS.resolveSibling("resources").toString();
    Listener host = new Listener(emptyCourse() + ",5");
    try (Nimbra running = new Nimbra(host, options)) {
      host.nimbra = running;
      running.frame();
      System.out.println("heard " + host.heard.get(0));
    }
  }

  void anyTextFromAnyThreadComesBackUnchanged() {
    String text = "再见 🐱\0é";
    Listener host =
        new Listener(emptyCourse() + ",5") {
          @Override
          public void SendUserInfo() {
            new Thread(() -> nimbra.send("ExitApp", text)).start();
          }
        };
    expect(text, host.run(false));
    host.nimbra.send("ExitApp", "too late");
  }

  void aHostThatMisbehavesStillGetsItsCode() {
    Listener host =
        new Listener("missing.json,1") {
          @Override
          public void ExitCourse() {
            nimbra.close(); // throws: the frame is still running
          }
        };
    expect("-2", host.run(false));

    try (Nimbra withoutMethods = new Nimbra(new Object(), home.toString(), false)) {
      withoutMethods.send("ExitApp", null);
      for (int i = 0; i < 30; ++i) expect(true, withoutMethods.frame());
      try {
        new Nimbra(host, home.toString(), false).close();
        throw new AssertionError("two systems ran at once");
      } catch (IllegalStateException refused) {
        expect("Nimbra is running already", refused.getMessage());
      }
    }
  }

  /** An activity, its context and their audio service in one. */
  public static final class Device {
    public interface FocusListener {
      void onAudioFocusChange(int change);
    }

    final List<String> heard = new ArrayList<>();
    final Map<FocusListener, String> holders = new ConcurrentHashMap<>();

    public Object getApplicationContext() {
      return this;
    }

    public Object getSystemService(String name) {
      return name.equals("audio") ? this : null;
    }

    public int requestAudioFocus(Object newerKindOfRequest) {
      throw new AssertionError();
    }

    public int requestAudioFocus(FocusListener listener, int stream, int kind) {
      heard.add("request " + stream + " " + kind);
      holders.put(listener, listener.toString());
      new Thread(() -> listener.onAudioFocusChange(77)).start();
      return 1;
    }

    public int abandonAudioFocus(FocusListener listener) {
      heard.add("abandon " + (holders.remove(listener) != null));
      return 1;
    }
  }

  void theAudioFocusIsHeldWhileTheSystemRuns() throws Exception {
    String output = outputOf("playOnAGoodAndABrokenDevice", PROGRAMS);
    expect(
        List.of(
            "Unknown audio focus change",
            "Failed to gain audio focus",
            "Failed to abandon audio focus"),
        output.lines().filter(line -> line.contains("audio focus"))
            .map(line -> line.replaceFirst(".*(Unknown|Failed)", "$1"))
            .toList());
  }

  void theShippedBundlesAreUnpackedOnceFromTheBuildsFolderOrTheHosts() throws Exception {
    expect(false, outputOf("startThreeTimes", PROGRAMS).contains("assetbundles.zip"));
  }

  private void startThreeTimes() throws IOException {
    Path bundle = home.resolve("cache/ab_teacher_Mia.bundle");
    startACourse(null);
    Files.delete(bundle);
    startACourse(null);
    expect(false, Files.exists(bundle));

    Path own = Files.createDirectory(home.resolve("shipped #1"));
    try (var zip = new ZipOutputStream(Files.newOutputStream(own.resolve("assetbundles.zip")))) {
      zip.putNextEntry(new ZipEntry("ab_hat"));
      zip.write("hat".getBytes(StandardCharsets.UTF_8));
    }
    Files.delete(home.resolve("cache/__VERSION_FILE.version"));
    startACourse(own);
    expect("hat", Files.readString(home.resolve("cache/ab_hat")));
    expect(false, Files.exists(bundle));
  }

  private void startACourse(Path shipped) {
    Listener host = new Listener(emptyCourse() + ",1");
    try (Nimbra running = new Nimbra(host, home.toString(), false)) {
      host.nimbra = running;
      if (shipped != null) running.setStreamingPath(shipped.toString());
      while (!host.heard.contains("ExitCourse")) running.frame();
    }
  }

  /** What the method prints and logs, with the library of that folder, in a process of its own. */
  private static String outputOf(String method, Path library) throws Exception {
    Process run =
        new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                "-Xcheck:jni",
                "-Djava.library.path=" + library,
                "-Dprograms=" + PROGRAMS,
                "-cp",
                System.getProperty("java.class.path"),
                JavaHostTest.class.getName(),
                method)
            .redirectErrorStream(true)
            .start();
    String output = new String(run.getInputStream().readAllBytes(), StandardCharsets.UTF_8);
    System.out.print(output);
    expect(0, run.waitFor());
    return output;
  }

  private void playOnAGoodAndABrokenDevice() throws InterruptedException {
    Device device = new Device();
    for (Object activity : List.of(device, new Object())) {
      Listener host = new Listener(emptyCourse() + ",1");
      try (Nimbra running = new Nimbra(host, activity, home.toString(), false)) {
        host.nimbra = running;
        while (!host.heard.contains("ExitCourse")) running.frame();
        for (int i = 0; i < 30; ++i) {
          running.frame();
          Thread.sleep(10);
        }
        if (activity == device) expect(List.of("request 3 1"), device.heard);
      }
    }
    expect(List.of("request 3 1", "abandon true"), device.heard);
  }

  private JavaHostTest() throws IOException {
    service =
        new ProcessBuilder(
                PROGRAMS.resolve("nimbra").toString(),
                "--serve",
                "0",
                "--home",
                home.resolve("service").toString(),
                "--service",
                home.resolve("replies").toString())
            .redirectError(ProcessBuilder.Redirect.INHERIT)
            .start();
    BufferedReader output = service.inputReader();
    root = URI.create(output.readLine().replaceAll(".*(http\\S+).*", "$1"));
  }

  private URI emptyCourse() {
    try {
      return Files.writeString(home.resolve("course.json"), "{}").toUri();
    } catch (IOException full) {
      throw new AssertionError(full);
    }
  }

  private void close() throws IOException {
    service.destroy();
    try (Stream<Path> made = Files.walk(home)) {
      for (Path path : made.sorted(Comparator.reverseOrder()).toList()) Files.delete(path);
    }
  }

  private static void expect(Object wanted, Object got) {
    if (!Objects.equals(wanted, got)) throw new AssertionError(got + " instead of " + wanted);
  }

  /** Runs the one test that is named. */
  public static void main(String[] arguments) throws Exception {
    JavaHostTest test = new JavaHostTest();
    try {
      JavaHostTest.class.getDeclaredMethod(arguments[0]).invoke(test);
    } finally {
      test.close();
    }
  }
}
