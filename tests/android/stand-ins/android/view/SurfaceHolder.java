package android.view;

public interface SurfaceHolder {
  interface Callback {}

  void removeCallback(Callback callback);
}
