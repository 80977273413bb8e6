package app.nimbra;

import android.content.Intent;
import java.net.URI;
import java.nio.file.Paths;
import org.libsdl.app.SDLActivity;

/**
 * One course as an Android activity. It is started for a result, with the extras "service" and
 * "course" as {@link ConsoleHost} takes them, and gives "exitCode" back. An app puts its own host in
 * that one's place, which has no recorder.
 */
public class LessonActivity extends SDLActivity implements Runnable {
  private volatile ConsoleHost host;

  @Override
  protected String[] getLibraries() {
    return new String[] {"SDL2", "Nimbra"};
  }

  /** SDL calls this on the thread that draws, and finishes the activity afterwards. */
  @Override
  public void run() {
    String home = getFilesDir() + "/nimbra";
    Nimbra.Options options = new Nimbra.Options(home);
    options.activity = this;
    options.resources = getFilesDir() + "/resources"; // the app unpacks them after each update

    Intent asked = getIntent();
    URI service = URI.create(asked.getStringExtra("service"));
    host = new ConsoleHost(service, Paths.get(home), asked.getStringExtra("course"));
    setResult(RESULT_OK, new Intent().putExtra("exitCode", host.run(options)));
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
}
