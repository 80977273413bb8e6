package org.libsdl.app;

import android.view.SurfaceHolder;

public class SDLSurface implements SurfaceHolder, SurfaceHolder.Callback {
  private boolean told = true;

  public SurfaceHolder getHolder() {
    return this;
  }

  @Override
  public void removeCallback(Callback callback) {
    told = false;
  }

  public void handlePause() {}

  void destroy() {
    if (told) SDLActivity.HEARD.add("surface destroyed");
  }
}
