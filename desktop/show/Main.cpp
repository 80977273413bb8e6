/*
 * Shows screens or scenes by their resource path, in a window or as a picture. The arguments
 * become a request; its screens are built below a hidden canvas, their objects are switched on or
 * off, and only then is the canvas shown. Frames run up to the requested time, after which the
 * picture is saved or a window opens and goes on from there.
 */
#include <cstdio>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Display.h"
#include "engine/draw/Graphic.h"
#include "engine/media/SoundDevice.h"
#include "engine/screen/Screen.h"
#include "nimbra/Components.h"

namespace desktop {
namespace {

using namespace engine;

constexpr char kUsage[] =
    "usage: nimbra-show PATH... [--size 1280x720] [--at SECONDS] [--show NAME,...] "
    "[--hide NAME,...] [--shot FILE.png]";

struct Request {
  std::vector<std::string> screens;
  // Applied in the order given, so the later of two switches for one name wins.
  std::vector<std::pair<std::string, bool>> switches;
  glm::ivec2 size{1280, 720};
  double seconds = 0;
  std::string shot;
};

// Returns false for an unknown option or a value that doesn't parse, which the caller turns into
// the usage text.
bool ReadOption(std::string_view option, const char* value, Request& request) {
  constexpr int kLongestSide = 8192;
  char rest = 0;
  if (option == "--size") {
    glm::ivec2& size = request.size;
    // The trailing %c matches only if something follows the size, so 1280x720 gives 2 and
    // 1280x720p gives 3, which is refused. Five digits at most keep the numbers from overflowing
    // before the clamp checks that each side lies in 1 to 8192.
    return std::sscanf(value, "%5dx%5d%c", &size.x, &size.y, &rest) == 2 &&
           size == glm::clamp(size, 1, kLongestSide);
  }
  if (option == "--at") return std::sscanf(value, "%lf%c", &request.seconds, &rest) == 1;
  // The assignment happens first; an empty file name is then refused, because an empty shot means
  // a window.
  if (option == "--shot") return !(request.shot = value).empty();
  if (option != "--show" && option != "--hide") return false;
  for (std::string_view name : SplitList(value, ',')) {
    request.switches.emplace_back(name, option == "--show");
  }
  return true;
}

Request ReadRequest(char** arguments) {
  Request request;
  // Relies on the null pointer that ends the arguments. The first increment skips the program's
  // name, and an option without a value meets the null below before it is read.
  while (const char* argument = *++arguments) {
    if (!std::string_view(argument).starts_with("-")) {
      request.screens.push_back(argument);
    } else if (!*++arguments || !ReadOption(argument, *arguments, request)) {
      throw std::runtime_error(kUsage);
    }
  }
  if (request.screens.empty()) throw std::runtime_error(kUsage);
  return request;
}

// Hidden, so that nothing on it starts before the switches are set.
SceneObject* MakeHiddenCanvas() {
  Camera* camera = SceneObject::Make("ShowCamera")->Add<Camera>();
  camera->object->SetPosition({0, 0, -100});
  camera->layers = LayerMask::Only(LayerNamed("UI"));
  camera->depth = -1000;
  camera->background = Color::FromBytes(0xcf, 0xee, 0xf2);
  SceneObject* canvas = SceneObject::Make("ShowCanvas");
  canvas->Add<Canvas>()->SetCamera(camera);
  canvas->SetActive(false);
  return canvas;
}

// A screen with canvases for all its UI, or a 3D scene with its camera, does not belong on ours.
bool StandsAlone(SceneObject& screen) {
  if (!screen.FindBelow<Canvas>() && !screen.FindBelow<Camera>()) return false;
  // A graphic on the UI or default layer whose canvas lies outside the screen depends on ours, so
  // the whole screen must stay. Graphics on other layers don't matter here.
  for (Graphic* graphic : screen.FindAllBelow<Graphic>()) {
    const int layer = graphic->object->layer;
    const bool isUi = layer == 0 || layer == LayerNamed("UI");
    if (isUi && !graphic->object->FindAbove<Canvas>()->object->IsWithin(&screen)) return false;
  }
  return true;
}

// Switches every object of that name below the canvas, hidden ones included only if the search
// finds them; a name that isn't found ends the program with an error.
void Switch(SceneObject& canvas, const std::string& name, bool active) {
  SceneObject* first = canvas.Find(name);
  if (!first) throw std::runtime_error("There is no object " + name);
  first->SetActive(active);
  for (SceneObject* object : canvas.Subtree()) {
    if (object->name == name) object->SetActive(active);
  }
}

// The order matters: component types are added before screens are built from them, and switches
// are applied before screens move out, since the search covers only what is below the canvas.
void SetUp(const Request& request) {
  nimbra::AddComponents();
  SceneObject* canvas = MakeHiddenCanvas();
  for (const std::string& path : request.screens) {
    if (!Instantiate(path, canvas)) throw std::runtime_error("Can't show " + path);
  }
  for (const auto& [name, active] : request.switches) Switch(*canvas, name, active);
  for (SceneObject* screen : canvas->Children()) {
    if (StandsAlone(*screen)) screen->SetParent(nullptr);
  }
  canvas->SetActive(true);
}

bool Show(const Request& request) {
  if (request.shot.empty() && !HasDisplay()) {
    throw std::runtime_error("There is no display for a window; --shot FILE.png makes a picture");
  }
  Stage stage({.screen = request.size, .audible = request.shot.empty()});
  if (request.shot.empty()) OpenSoundDevice();
  SetUp(request);
  // At least one frame runs even for zero seconds, so there is something to save or show.
  do {
    stage.Frame();
  } while (Now().realTime + kFrameSeconds / 2 < request.seconds);
  if (!request.shot.empty()) return SavePicture(request.shot);

  Display display({.title = request.screens.back()});
  while (display.Frame()) {
  }
  return true;
}

}  // namespace
}  // namespace desktop

// Exits with 1 for a wrong request, a failed setup or a picture that can't be saved.
int main(int, char** arguments) {
  try {
    return desktop::Show(desktop::ReadRequest(arguments)) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
