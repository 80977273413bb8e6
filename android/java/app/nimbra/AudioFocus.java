package app.nimbra;

import java.lang.reflect.Method;
import java.lang.reflect.Proxy;
import java.util.Queue;
import java.util.concurrent.ConcurrentLinkedQueue;

/**
 * Android's audio service, as far as the system asks it who may be heard. It is called by name, so
 * that this library builds without Android's classes; what goes wrong counts as a refusal.
 */
final class AudioFocus {
  private static final int FAILED = 0;

  private final Object activity;
  private final Queue<Integer> changes = new ConcurrentLinkedQueue<>();
  private Object service;
  private Class<?> listenerType;
  private Object listener;

  AudioFocus(Object activity) {
    this.activity = activity;
  }

  /** The oldest change that Android has told of, on whatever thread; null when there is none. */
  Integer nextChange() {
    return changes.poll();
  }

  // The library calls these two.

  int request(int streamType, int focusKind) {
    try {
      Object context = activity.getClass().getMethod("getApplicationContext").invoke(activity);
      service =
          context.getClass().getMethod("getSystemService", String.class).invoke(context, "audio");
      for (Method method : service.getClass().getMethods()) {
        if (method.getName().equals("requestAudioFocus") && takesListenerAndTwoNumbers(method)) {
          if (listener == null) makeListener(method.getParameterTypes()[0]);
          return (Integer) method.invoke(service, listener, streamType, focusKind);
        }
      }
      return FAILED;
    } catch (ReflectiveOperationException | RuntimeException refused) {
      return FAILED;
    }
  }

  int abandon() {
    if (listener == null) return FAILED;
    try {
      return (Integer)
          service.getClass().getMethod("abandonAudioFocus", listenerType).invoke(service, listener);
    } catch (ReflectiveOperationException | RuntimeException refused) {
      return FAILED;
    }
  }

  private static boolean takesListenerAndTwoNumbers(Method method) {
    Class<?>[] types = method.getParameterTypes();
    return types.length == 3 && types[1] == int.class && types[2] == int.class;
  }

  private void makeListener(Class<?> type) {
    listenerType = type;
    listener = Proxy.newProxyInstance(type.getClassLoader(), new Class<?>[] {type}, this::hear);
  }

  // Android knows a listener by its text and its identity, so a proxy has to answer for those too.
  private Object hear(Object proxy, Method method, Object[] arguments) {
    switch (method.getName()) {
      case "onAudioFocusChange":
        changes.add((Integer) arguments[0]);
        return null;
      case "equals":
        return proxy == arguments[0];
      case "hashCode":
        return hashCode();
      case "toString":
        return toString();
      default:
        return null;
    }
  }
}
