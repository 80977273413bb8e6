package app.nimbra;

import java.net.URI;
import java.net.http.HttpClient;
import java.net.http.HttpRequest;
import java.net.http.HttpResponse;
import java.nio.file.Path;
import java.time.Duration;

/** The least that a host must do: it runs one course against a web service and has no recorder. */
public class ConsoleHost implements NimbraHost {
  private static final Duration SERVICE_TIMEOUT = Duration.ofSeconds(30);

  private final HttpClient http =
      HttpClient.newBuilder().version(HttpClient.Version.HTTP_1_1).build();
  private final URI service;
  private final Path home;
  private final String course;
  private String exitCode;
  protected volatile Nimbra nimbra;

  /** The service's address ends with "/"; the course is "address,type;state". */
  public ConsoleHost(URI service, Path home, String course) {
    this.service = service;
    this.home = home;
    this.course = course;
  }

  public static void main(String[] arguments) {
    if (arguments.length != 3) {
      System.err.println("usage: ConsoleHost SERVICE HOME 'URL,TYPE;STATE'");
      System.exit(2);
    }
    String code =
        new ConsoleHost(URI.create(arguments[0]), Path.of(arguments[1]), arguments[2]).run(true);
    System.out.println("exit code: " + (code == null ? "none" : code));
    System.exit(code == null ? 1 : 0);
  }

  /** Gives the exit code, or null if the window was closed first. */
  public String run(boolean shown) {
    exitCode = null;
    try (Nimbra running = new Nimbra(this, home.toString(), shown)) {
      nimbra = running;
      while (exitCode == null && running.frame()) {}
    }
    return exitCode;
  }

  @Override
  public void InitApp() {
    nimbra.send("StartCourse", "{\"url\":" + quoted(course) + "}");
  }

  @Override
  public void SendUserInfo() {
    nimbra.send("SendUserJsonInfo", "{}");
  }

  @Override
  public void GetRequest(String api, String body, String uuid) {
    request(api, uuid, HttpRequest.newBuilder().GET());
  }

  @Override
  public void PostRequest(String api, String body, String uuid) {
    request(api, uuid, HttpRequest.newBuilder().POST(HttpRequest.BodyPublishers.ofString(body)));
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

  // The system waits without a limit, so every request gets its answer, also one that can't be sent.
  private void request(String api, String uuid, HttpRequest.Builder request) {
    try {
      request.uri(service.resolve(api)).timeout(SERVICE_TIMEOUT);
    } catch (IllegalArgumentException badAddress) {
      respond(api, uuid, null);
      return;
    }
    http.sendAsync(request.build(), HttpResponse.BodyHandlers.ofString())
        .whenComplete(
            (reply, error) ->
                respond(api, uuid, error == null && reply.statusCode() == 200 ? reply.body() : null));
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
