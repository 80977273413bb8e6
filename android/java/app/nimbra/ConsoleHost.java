package app.nimbra;

import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.net.HttpURLConnection;
import java.net.URI;
import java.nio.charset.StandardCharsets;
import java.nio.file.Path;
import java.nio.file.Paths;
import java.util.ArrayDeque;
import java.util.Locale;
import java.util.Queue;
import java.util.Scanner;
import java.util.regex.Matcher;
import java.util.regex.Pattern;

/**
 * A whole host, with a command for a desktop: it answers all that a host must answer, and runs one
 * course against a web service. In place of a recorder it takes every sentence as read well, and
 * every question as answered right.
 */
public class ConsoleHost implements NimbraHost {
  private static final int SERVICE_TIMEOUT = 30_000;
  private static final int FRAMES_BETWEEN_MESSAGES = 10;
  private static final double SCORE = 0.9;
  private static final int TOTAL_STAR = 22;
  private static final int COURSE_FINISHED = 2;

  private final URI service;
  private final Path home;
  private final String course;
  private final Queue<Runnable> recorder = new ArrayDeque<>();
  private String exitCode;
  private int stars;
  protected volatile Nimbra nimbra;

  /** See {@link Nimbra#setPlace}. */
  protected String place = "";

  /**
   * @param service the web service's address, which ends with "/"
   * @param home the folder for all that is kept
   * @param course "address,type;state"; the address may be relative to the service's
   */
  public ConsoleHost(URI service, Path home, String course) {
    this.service = service;
    this.home = home.toAbsolutePath();
    this.course = service.resolve(course).toString();
  }

  public static void main(String[] arguments) {
    if (arguments.length < 3 || arguments.length > 4) {
      System.err.println("usage: ConsoleHost SERVICE HOME 'URL,TYPE;STATE' [PLACE]");
      System.exit(2);
    }
    ConsoleHost host =
        new ConsoleHost(URI.create(arguments[0]), Paths.get(arguments[1]), arguments[2]);
    if (arguments.length == 4) host.place = arguments[3];
    String code = host.run(true);
    System.out.println("exit code: " + (code == null ? "none" : code));
    System.exit(code == null ? 1 : 0);
  }

  /** Gives the exit code, or null if the window was closed first. */
  public String run(boolean shown) {
    Nimbra.Options options = new Nimbra.Options(home.toString());
    options.shown = shown;
    return run(options);
  }

  String run(Nimbra.Options options) {
    exitCode = null;
    try (Nimbra running = new Nimbra(this, options)) {
      nimbra = running;
      running.setPlace(place);
      for (int frame = 0; exitCode == null && running.frame(); ++frame) {
        if (frame % FRAMES_BETWEEN_MESSAGES == 0 && !recorder.isEmpty()) recorder.remove().run();
      }
    }
    return exitCode;
  }

  @Override
  public void InitApp() {
    nimbra.send("StartCourse", "{\"url\":" + quoted(course) + "}");
  }

  @Override
  public void SendUserInfo() {
    String learner = home.resolve("learner").toString();
    nimbra.send(
        "SendUserJsonInfo",
        "{\"Name\":\"Mia\",\"Age\":\"6\",\"SavePath\":" + quoted(learner) + "}");
  }

  @Override
  public void GetRequest(String api, String body, String uuid) {
    request(api, uuid, null);
  }

  @Override
  public void PostRequest(String api, String body, String uuid) {
    request(api, uuid, body);
  }

  @Override
  public void VideoProxy(String videoUrl) {
    nimbra.send("VideoProxyReturn", videoUrl);
  }

  @Override
  public void ResumeCourse(int resume) {
    if (resume >= 0) nimbra.send("ResumeCourseFinish", Integer.toString(resume));
  }

  @Override
  public void NimbraToNative(String code) {
    exitCode = code;
  }

  @Override
  public String getCachePath() {
    return home.resolve("cache").toString();
  }

  @Override
  public String getAppVersion() {
    return "1.0.0";
  }

  @Override
  public String getSystemVersion() {
    return "28";
  }

  // --- The child's voice ---

  @Override
  public void Eval(String text, String fileName, int type, String keywords) {
    String words =
        text.replaceAll("[^A-Za-z' ]", "").trim().replaceAll(" +", ":" + SCORE + ",") + ":" + SCORE;
    record(
        "EvalReturn",
        "{\"finished\":1,\"status\":0,\"all\":"
            + SCORE
            + ",\"details\":"
            + quoted(words)
            + ",\"phonemes\":\"\",\"version\":{\"threshold_2\":0.4,\"threshold_3\":0.6,"
            + "\"p_threshold_2\":0.4,\"p_threshold_3\":0.6}}");
  }

  @Override
  public void EvalNoVadStart(String text, String fileName) {
    Eval(text, fileName, 1, "");
  }

  @Override
  public void DecodeBias(String choices, String fileName, String target) {
    record("AsrReturn", "{\"status\":0,\"answer\":" + quoted(target) + "}");
  }

  @Override
  public void StopRecord() {
    recorder.clear();
  }

  private void record(String result, String json) {
    recorder.clear();
    recorder.add(() -> nimbra.send("DidStartRecording", ""));
    recorder.add(() -> nimbra.send("DidDetectedSpeechStarted", "0"));
    recorder.add(() -> nimbra.send("DidStopRecording", ""));
    recorder.add(() -> nimbra.send(result, json));
  }

  // --- The lesson's record ---

  @Override
  public void RecordNimbraEvent(int eventId, String json) {
    Matcher number = Pattern.compile("\"StarNumber\": *(\\d+)").matcher(json);
    if (eventId == TOTAL_STAR && number.find()) stars = Integer.parseInt(number.group(1));
  }

  @Override
  public void CourseEnd(int returnType) {
    if (returnType != COURSE_FINISHED) return;
    nimbra.send(
        "LessonRecordUploaded",
        String.format(
            Locale.ROOT, "{\"rate\":%.1f,\"exp\":18,\"earned_star\":%d}", SCORE, stars));
  }

  // The system waits without a limit, so every request gets its answer, also one that can't be sent.
  private void request(String api, String uuid, String posted) {
    Thread thread = new Thread(() -> respond(api, uuid, ask(api, posted)));
    thread.setDaemon(true);
    thread.start();
  }

  private String ask(String api, String posted) {
    try {
      HttpURLConnection connection =
          (HttpURLConnection) service.resolve(api).toURL().openConnection();
      connection.setConnectTimeout(SERVICE_TIMEOUT);
      connection.setReadTimeout(SERVICE_TIMEOUT);
      if (posted != null) {
        connection.setDoOutput(true);
        connection.setRequestProperty("Content-Type", "application/json");
        try (OutputStream out = connection.getOutputStream()) {
          out.write(posted.getBytes(StandardCharsets.UTF_8));
        }
      }
      if (connection.getResponseCode() != HttpURLConnection.HTTP_OK) return null;
      try (InputStream in = connection.getInputStream()) {
        Scanner reply = new Scanner(in, "UTF-8").useDelimiter("\\A");
        return reply.hasNext() ? reply.next() : "";
      }
    } catch (IOException | IllegalArgumentException unreachable) {
      return null;
    }
  }

  private void respond(String api, String uuid, String reply) {
    nimbra.send(
        "ResponseRequest",
        String.format(
            "{\"api\":%s,\"uuid\":%s,\"success\":%b,\"response\":%s}",
            quoted(api), quoted(uuid), reply != null, quoted(reply == null ? "" : reply)));
  }

  private static String quoted(String text) {
    StringBuilder json = new StringBuilder("\"");
    for (char c : text.toCharArray()) {
      boolean plain = c >= ' ' && c != '"' && c != '\\';
      json.append(plain ? String.valueOf(c) : String.format("\\u%04x", (int) c));
    }
    return json.append('"').toString();
  }
}
