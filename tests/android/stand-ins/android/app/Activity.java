package android.app;

import android.content.Intent;
import android.os.Bundle;
import java.io.File;

public class Activity {
  public static final int RESULT_OK = -1;

  /** What Android has ready for it, and what it was left with. */
  public File filesDir;

  public Intent intent;
  public Intent result;
  public boolean destroyed;

  private volatile boolean finishing;

  /** What Android does with a finished activity, after the next has begun. */
  public final void doAwayWith() {
    onWindowFocusChanged(false);
    onStop();
    destroyed = true;
    onDestroy();
  }

  public File getFilesDir() {
    return filesDir;
  }

  public Intent getIntent() {
    return intent;
  }

  public final void setResult(int code, Intent data) {
    result = data;
  }

  public void finish() {
    finishing = true;
  }

  public boolean isFinishing() {
    return finishing;
  }

  public boolean isDestroyed() {
    return destroyed;
  }

  public void onWindowFocusChanged(boolean hasFocus) {}

  protected void onCreate(Bundle saved) {}

  protected void onPause() {}

  protected void onResume() {}

  protected void onStop() {}

  protected void onDestroy() {}
}
