package app.nimbra;

import com.sun.net.httpserver.HttpServer;
import java.io.IOException;
import java.io.InputStream;
import java.net.InetAddress;
import java.net.InetSocketAddress;
import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.nio.file.Files;
import java.nio.file.Path;
import java.time.Instant;
import java.util.ArrayDeque;
import java.util.ArrayList;
import java.util.Comparator;
import java.util.List;
import java.util.Map;
import java.util.Objects;
import java.util.Queue;
import java.util.concurrent.ConcurrentHashMap;
import java.util.regex.MatchResult;
import java.util.regex.Pattern;
import java.util.stream.Collectors;
import java.util.stream.Stream;
import java.util.zip.ZipEntry;
import java.util.zip.ZipOutputStream;

/** Runs courses in the shared library, from a real Java virtual machine. */
public final class JavaHostTest {
  private static final Path SAMPLES = Path.of(System.getProperty("samples"));

  private final Map<String, String> files = new ConcurrentHashMap<>();
  private final HttpServer server;
  private final URI root;
  private final Path home = Files.createTempDirectory("nimbra-");

  private class Listener extends ConsoleHost {
    final List<String> heard = new ArrayList<>();

    Listener(String course) {
      super(root, home, root + course);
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

  void aCourseAsksInOrderAndHandsItsCodeBack() {
    files.remove("/nimbra/skin/get_asset");
    Listener host = new Listener("course.json,1");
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

  void aSampleLessonIsDownloadedAndBegins() throws IOException {
    files.put("/nimbra/skin/get_asset", Files.readString(SAMPLES.resolve("skins.json")));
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

  /** A host with a recorder, which hears everything said well and "no" to "again?". */
  private class Classroom extends Listener {
    private static final int FRAMES_BETWEEN_MESSAGES = 10;
    private static final int SECONDS_OF_PATIENCE = 100;

    private final Queue<Runnable> recorder = new ArrayDeque<>();
    private String code;

    Classroom(String course) {
      super("lessons/" + course);
    }

    /** Gives the kinds of calls that came, but for requests, in the order of their first time. */
    List<String> play() {
      try (Nimbra running = new Nimbra(this, home.toString(), false)) {
        nimbra = running;
        seatAChild();
        Instant limit = Instant.now().plusSeconds(SECONDS_OF_PATIENCE);
        for (int frame = 0; code == null && Instant.now().isBefore(limit); ++frame) {
          running.frame();
          if (frame % FRAMES_BETWEEN_MESSAGES == 0 && !recorder.isEmpty()) recorder.remove().run();
        }
      }
      return heard.stream().filter(call -> !call.contains("/")).distinct().toList();
    }

    private void record(String result, String json) {
      heard.add(result);
      recorder.clear();
      recorder.add(() -> nimbra.send("DidStartRecording", ""));
      recorder.add(() -> nimbra.send("DidDetectedSpeechStarted", "0"));
      recorder.add(() -> nimbra.send("DidStopRecording", ""));
      recorder.add(() -> nimbra.send(result, json));
    }

    @Override
    public void Eval(String text, String fileName, int type, String keywords) {
      String words = text.replaceAll("[^A-Za-z' ]", "").trim().replaceAll(" +", ":0.9,") + ":0.9";
      record(
          "EvalReturn",
          """
          {"finished": 1, "status": 0, "all": 0.9, "details": "%s", "phonemes": "", "version":
           {"threshold_2": 0.4, "threshold_3": 0.6, "p_threshold_2": 0.4, "p_threshold_3": 0.6}}
          """
              .formatted(words));
    }

    @Override
    public void EvalNoVadStart(String text, String fileName) {
      Eval(text, fileName, 0, "");
    }

    @Override
    public void DecodeBias(String choices, String fileName) {
      DecodeBias(choices, fileName, "no");
    }

    @Override
    public void DecodeBias(String choices, String fileName, String target) {
      record("AsrReturn", "{\"status\": 0, \"answer\": \"" + target + "\"}");
    }

    @Override
    public void StopRecord() {
      recorder.clear();
    }

    @Override
    public void DoneLoad() {
      heard.add("DoneLoad");
    }

    @Override
    public void CourseEnd(int returnType) {
      heard.add("CourseEnd " + returnType);
      if (returnType == 2) nimbra.send("LessonRecordUploaded", "{\"rate\": 0.9, \"exp\": 18}");
    }

    @Override
    public void NimbraToNative(String exitCode) {
      heard.add("code " + exitCode);
      code = exitCode;
    }
  }

  private static native void seatAChild();

  private void serveWhatCoursesShare() throws IOException {
    files.put("/nimbra/skin/get_asset", Files.readString(SAMPLES.resolve("skins.json")));
    files.put("/vembos/user/zibbo_growing_star", "{\"day_remain_star\": 500}");
    files.put(
        "/nimbra/kestovo/config",
        "{\"video_config\": {\"header_video_url\": \"" + root + "videos/header_video.mp4\"}}");
  }

  private void play(String course) throws IOException {
    serveWhatCoursesShare();
    expect(
        List.of("InitApp", "DoneLoad", "EvalReturn", "CourseEnd 2", "ExitCourse", "code 0"),
        new Classroom(course).play());
  }

  void playsALesson() throws IOException {
    play("my-ball.json,1");
  }

  void playsAWeeklyChallenge() throws IOException {
    play("weekly-challenge.json,3");
  }

  void playsAnOlderVideoClass() throws IOException {
    play("farm-film.json,4");
  }

  void playsANewerVideoClass() throws IOException {
    play("rabbit-film.json,7");
  }

  void playsAQuizRanking() throws IOException {
    play("quiz-ranking.json,8");
  }

  void anyTextFromAnyThreadComesBackUnchanged() {
    String text = "再见 🐱\0é";
    Listener host =
        new Listener("course.json,5") {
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
    String output = outputOf("playOnAGoodAndABrokenDevice");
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
    expect(false, outputOf("startThreeTimes").contains("assetbundles.zip"));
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
    Listener host = new Listener("course.json,1");
    try (Nimbra running = new Nimbra(host, home.toString(), false)) {
      host.nimbra = running;
      if (shipped != null) running.setStreamingPath(shipped.toString());
      while (!host.heard.contains("ExitCourse")) running.frame();
    }
  }

  /** The library writes its warnings to the error stream, so this runs in a process of its own. */
  private static String outputOf(String method) throws Exception {
    Process run =
        new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                "-Xcheck:jni",
                "-Djava.library.path=" + System.getProperty("java.library.path"),
                "-Dsamples=" + SAMPLES,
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
      Listener host = new Listener("course.json,1");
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
    server = HttpServer.create(new InetSocketAddress(InetAddress.getLoopbackAddress(), 0), 64);
    root = URI.create("http://127.0.0.1:" + server.getAddress().getPort() + "/");
    server.createContext(
        "/",
        exchange -> {
          String path = exchange.getRequestURI().getPath();
          byte[] file =
              path.endsWith("presign_urls") ? presign(exchange.getRequestBody()) : contents(path);
          exchange.sendResponseHeaders(file == null ? 404 : 200, file == null ? -1 : 0);
          if (file != null) exchange.getResponseBody().write(file);
          exchange.close();
        });
    server.start();
    files.put("/course.json", "{}");
    files.put("/nimbra/res_mapping", "{\"data\":[{\"res_url\":\"" + root + "mapping.json\"}]}");
    files.put("/nimbra/skin/get_asset", "{}");
  }

  /** The address of each file that is asked for: its bucket is a folder of the samples. */
  private byte[] presign(InputStream request) throws IOException {
    return Pattern.compile("\\{[^{}]*\\}")
        .matcher(new String(request.readAllBytes(), StandardCharsets.UTF_8))
        .results()
        .map(MatchResult::group)
        .map(
            item ->
                "{\"%3$s\": \"%1$s%2$s/%3$s\"}"
                    .formatted(root, member(item, "bucket"), member(item, "filename")))
        .collect(Collectors.joining(",", "[", "]"))
        .getBytes(StandardCharsets.UTF_8);
  }

  private static String member(String json, String key) {
    return json.replaceFirst("(?s).*\"" + key + "\": *\"([^\"]*).*", "$1");
  }

  /** One of the test's files or of the samples, whose addresses then lead here; else null. */
  private byte[] contents(String path) throws IOException {
    if (files.containsKey(path)) return files.get(path).getBytes(StandardCharsets.UTF_8);
    Path sample = SAMPLES.resolve(path.substring(1));
    if (!Files.isRegularFile(sample)) return null;
    if (!path.endsWith(".json")) return Files.readAllBytes(sample);
    String json = Files.readString(sample).replace("http://samples.test/", root.toString());
    return json.getBytes(StandardCharsets.UTF_8);
  }

  private void close() throws IOException {
    server.stop(0);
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
