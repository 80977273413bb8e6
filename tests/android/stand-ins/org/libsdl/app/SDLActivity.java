package org.libsdl.app;

import android.app.Activity;

public class SDLActivity extends Activity {
  protected String[] getLibraries() {
    return new String[0];
  }
}
