package android.app;

import android.content.Intent;
import java.io.File;

public class Activity {
  public static final int RESULT_OK = -1;

  /** What Android has ready for it, and what it was left with. */
  public File filesDir;

  public Intent intent;
  public Intent result;

  public File getFilesDir() {
    return filesDir;
  }

  public Intent getIntent() {
    return intent;
  }

  public final void setResult(int code, Intent data) {
    result = data;
  }

  protected void onPause() {}

  protected void onResume() {}
}
