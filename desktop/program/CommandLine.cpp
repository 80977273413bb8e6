/*
 * Turns the program's arguments into one CommandLine record, and writes the help from the same
 * table of options. Read looks each argument up in kOptions and lets that row's function check the
 * value and store it; FillDefaults then settles what was left open, which depends on whether there
 * is a display. Anything wrong ends in Refuse, whose exception leaves Read with a reason fit to be
 * shown. Reading is not free of effects: it can make folders, read files and set an environment
 * variable.
 */
#include "desktop/program/CommandLine.h"

#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "desktop/host/CourseCatalogue.h"
#include "desktop/host/StandInHost.h"
#include "engine/draw/Display.h"
#include "engine/io/Files.h"
#include "engine/io/Format.h"
#include "engine/media/CameraDevice.h"
#include "nimbra/app/CourseTypes.h"
#include "nimbra/playground/Places.h"

namespace desktop {
namespace {

using namespace engine;

constexpr int kLongestSide = 8192;
constexpr double kHour = 3600;

[[noreturn]] void Refuse(const std::string& reason) { throw std::invalid_argument(reason); }

bool IsFolder(const std::string& path) {
  std::error_code ignored;
  return std::filesystem::is_directory(path, ignored);
}

// Also of a pipe: `--user <(echo '{}')`.
std::string Contents(const std::string& file) {
  std::ifstream stream(file, std::ios::binary);
  // On Linux a folder can be opened as a stream, so it has to be asked for separately.
  if (!stream || IsFolder(file)) Refuse("can't read the file " + file);
  std::ostringstream text;
  text << stream.rdbuf();
  // With --start, an empty text would pass for no course at all, and FillDefaults would put the
  // sample in its place.
  if (text.view().empty()) Refuse("the file " + file + " is empty");
  return text.str();
}

std::filesystem::path ExistingFolder(const std::string& folder) {
  if (!IsFolder(folder)) Refuse("there is no folder " + folder);
  return folder;
}

std::filesystem::path MadeFolder(const std::filesystem::path& folder) {
  if (!MakeFolder(folder)) Refuse("can't make the folder " + folder.string());
  if (access(folder.c_str(), W_OK) != 0) Refuse("can't write to the folder " + folder.string());
  // Absolute, so that the path still holds if the working directory changes.
  return std::filesystem::absolute(folder);
}

double Duration(const std::string& text) {
  const double seconds = ParseDouble(text).value_or(0);
  if (seconds <= 0) Refuse(text + " is no number of seconds above 0");
  return seconds;
}

int Port(const std::string& text) {
  const int port = ParseInt(text).value_or(-1);
  if (port < 0 || port > 65'535) Refuse(text + " is no port");
  return port;
}

// Shared by --course, --start and --only: a record that is already there means that two of them,
// or one twice, were given.
void SetCourse(CommandLine& line, const std::string& record) {
  if (!line.startRecord.empty()) Refuse("the course has been named already");
  line.startRecord = record;
}

// Of a sample that is named as "fruit", "fruit,TYPE" or "fruit,TYPE;STATE".
std::string AddressOf(const std::string& course) {
  const size_t comma = std::min(course.find(','), course.size());
  const std::filesystem::path file = course.substr(0, comma);
  if (file.extension() == ".course" && !Contains(course, "://"))
    Refuse(Format("a source that lies in samples/lessons is played by its name: --course {0}",
                  file.stem().string()));
  if (Contains(course, "/")) return course;  // which it is
  const std::string name = course.substr(0, comma), path = Format("lessons/{0}.json", name);
  const CourseCatalogue samples(StandInHost::Options().samples);
  const std::optional<std::string> text = samples.Answer("/" + path);
  if (!text) {
    const std::set<std::string> known = samples.Ids();
    Refuse(Format("there is no sample {0}; there are {1}", name,
                  Join({known.begin(), known.end()}, ", ")));
  }
  // With a type given, the rest is passed on unchanged: fruit,3;0 becomes the address of
  // lessons/fruit.json followed by ,3;0. Without one, the type is worked out from the sample's
  // content.
  if (comma < course.size()) return SampleServer::Address(path) + course.substr(comma);
  return SampleServer::Address(path) + "," + nimbra::UsualType(ParseJson(*text).value_or(Json()));
}

void SetOnly(CommandLine& line, const std::string& module) {
  const std::vector<std::string> known = CourseCatalogue(StandInHost::Options().samples).Modules();
  if (std::ranges::count(known, module) == 0) {
    Refuse(Format("no sample has a module {0}; there are {1}", module, Join(known, ", ")));
  }
  line.name = module;
  // Goes through SetCourse like the others, so --only can't be combined with --course or --start.
  SetCourse(line, StandInHost::RecordFor(
                      SampleServer::Address(CourseCatalogue::PathOfOnly(module)) + ",1;0"));
}

void SetPlace(CommandLine& line, const std::string& name) {
  for (const auto& [place, open] : nimbra::kPlaces) {
    if (place == name) line.open = open;
  }
  line.name = name;
  if (!line.open) Refuse("there is no place " + name + "; try --help");
}

// A named data folder keeps FillDefaults from turning to the XDG folders, so the cache must be set
// here too.
void SetHome(CommandLine& line, const std::string& folder) {
  line.data = MadeFolder(folder);
  line.cache = line.data / "cache";
}

// Compares with what ToString gives, so a new kind is accepted once kChildren and the names there
// have it; the help text lists the kinds separately.
void SetChild(CommandLine& line, const std::string& name) {
  const auto found =
      std::ranges::find(kChildren, name, [](ChildKind kind) { return ToString(kind); });
  if (found == kChildren.end()) Refuse("there is no child " + name + "; try --help");
  line.child = *found;
}

void SetSeed(CommandLine& line, const std::string& number) {
  const std::optional<int64_t> seed = ParseInt64(number);
  if (!seed) Refuse(number + " is no whole number");
  line.seed = *seed;
}

void SetSize(CommandLine& line, const std::string& size) {
  const std::vector<std::string> sides = Split(size, 'x');
  line.size = {ParseInt(sides.front()).value_or(0), ParseInt(sides.back()).value_or(0)};
  // A side that is no number becomes 0, which the clamp raises to 1, so the two differ and the
  // size is refused; 1280x720 comes through unchanged. The count is needed because 1280 alone
  // would read as 1280 by 1280.
  if (sides.size() != 2 || line.size != glm::clamp(line.size, 1, kLongestSide)) {
    Refuse(size + " is no size like 1280x720");
  }
}

void SetCamera(CommandLine& line, const std::string& source) {
  const bool builtIn = source == CameraDevice::kDrawnChild || source == CameraDevice::kNone;
  if (!builtIn && access(source.c_str(), R_OK) != 0) Refuse("can't read the file " + source);
  line.camera = source;
}

// One row of the table that Read and Help both go through. As take is a plain function pointer,
// the lambdas can capture nothing and get all they need from their two arguments.
struct Option {
  std::string_view name;
  std::string_view value;  // empty: it takes none
  std::string_view help;
  void (*take)(CommandLine&, const std::string& value);
};

// clang-format off
constexpr Option kOptions[] = {
    {"--course", "COURSE", "a sample, such as my-ball or my-ball,TYPE; or 'URL,TYPE;STATE'",
     [](CommandLine& line, const std::string& course) { SetCourse(line, StandInHost::RecordFor(AddressOf(course))); }},
    {"--start", "FILE", "a whole start-course record; without either, the sample course",
     [](CommandLine& line, const std::string& file) { SetCourse(line, Contents(file)); }},
    {"--only", "MODULE", "that module alone, from the first sample that has it", SetOnly},
    {"--open", "PLACE", "playground, wardrobe, home or names; in a course of type 6", SetPlace},
    {"--user", "FILE", "the user record",
     [](CommandLine& line, const std::string& file) { line.userRecord = Contents(file); }},
    {"--service", "DIR", "replies in place of the web service's own: DIR/PATH.json",
     [](CommandLine& line, const std::string& folder) { line.replies = ExistingFolder(folder); }},
    {"--home", "DIR", "for cache, preferences and the service's state (else the XDG folders)", SetHome},
    {"--headless", "", "no window, as fast as it can, with a fixed clock",
     [](CommandLine& line, const std::string&) { line.headless = true; }},
    {"--limit", "SECONDS", "gives up after so much course time (headless: an hour)",
     [](CommandLine& line, const std::string& seconds) { line.limit = Duration(seconds); }},
    {"--child", "KIND", "right, wrong, silent, random or two-hands plays (headless: right)", SetChild},
    {"--seed", "N", "for the course's and the child's chance", SetSeed},
    {"--shots", "DIR", "pictures of what the child sees",
     [](CommandLine& line, const std::string& folder) { line.shots = MadeFolder(folder); }},
    {"--every", "SECONDS", "between two pictures (5)",
     [](CommandLine& line, const std::string& seconds) { line.every = Duration(seconds); }},
    {"--size", "WxH", "of the window and the pictures (1280x720)", SetSize},
    {"--trace", "FILE", "the traffic with the host, one JSON line each",
     [](CommandLine& line, const std::string& file) { line.trace = file; }},
    {"--camera", "SOURCE", "drawn, none, a video device, a picture or a video file", SetCamera},
    {"--serve", "PORT", "plays nothing: the samples and their web service for other hosts",
     [](CommandLine& line, const std::string& port) { line.serve = Port(port); }},
    {"--verbose", "", "the whole log (else its last errors)",
     [](CommandLine& line, const std::string&) { line.verbose = true; }},
    {"--help", "", "this text", [](CommandLine& line, const std::string&) { line.help = true; }},
};
// clang-format on

std::filesystem::path XdgFolder(const char* variable, const char* belowHome) {
  const char* named = std::getenv(variable);
  // A relative path in the variable is ignored. XDG_DATA_HOME=/data gives /data/nimbra; unset,
  // with HOME=/home/me, the result is /home/me/.local/share/nimbra.
  if (named && named[0] == '/') return std::filesystem::path(named) / "nimbra";
  const char* home = std::getenv("HOME");
  if (!home || !home[0]) Refuse("there is no home folder: name one with --home");
  return std::filesystem::path(home) / belowHome / "nimbra";
}

// Beside the build, unless that is somebody else's.
std::filesystem::path FolderForPictures() {
  const std::filesystem::path folder = InstallFolder().parent_path() / "lesson";
  if (MakeFolder(folder) && access(folder.c_str(), W_OK) == 0) return folder;
  // The user's number in the name keeps two users of one machine out of each other's folder.
  return MadeFolder(std::filesystem::temp_directory_path() / Format("nimbra-lesson-{0}", getuid()));
}

// Also marks the run as unseen, which --headless does not: an unseen run gets no XDG folders from
// FillDefaults.
void DoWithoutDisplay(CommandLine& line) {
  constexpr double kSecondsBetweenPictures = 20;
  line.headless = line.unseen = true;
  // The graphics library keeps its shaders in the person's home, or complains that there is none.
  setenv("MESA_SHADER_CACHE_DISABLE", "true", /*replace=*/false);
  // A folder named with --shots stays, and so does --every. Without one, --every can't have been
  // given, as FillDefaults has refused that by now, so the line below overwrites no choice.
  if (!line.shots.empty()) return;
  line.shots = FolderForPictures();
  line.every = kSecondsBetweenPictures;
}

void FillDefaults(CommandLine& line) {
  // Must come before DoWithoutDisplay, which fills in a folder and would hide that --shots is
  // missing.
  if (line.every && line.shots.empty()) Refuse("--every needs --shots");
  if (line.startRecord.empty()) {
    const char* sample = line.open ? "lessons/playground.json,6;0" : "lessons/animals.json,1;0";
    line.startRecord = StandInHost::RecordFor(SampleServer::Address(sample));
  }
  // Comes before the two blocks below because they depend on what it sets: unseen skips the
  // folders, and headless brings the limit of an hour and the child that plays right.
  if (!line.headless && !line.serve && !HasDisplay()) DoWithoutDisplay(line);
  if (line.data.empty() && !line.unseen) {
    line.data = MadeFolder(XdgFolder("XDG_DATA_HOME", ".local/share"));
    line.cache = MadeFolder(XdgFolder("XDG_CACHE_HOME", ".cache"));
  }
  if (line.headless) {
    line.limit = line.limit.value_or(kHour);
    line.child = line.child.value_or(ChildKind::Right);
  }
}

}  // namespace

// Expects the arguments without the program's name. They are taken in order, so for most options
// given twice the later one holds.
CommandLine CommandLine::Read(std::span<char* const> arguments) {
  CommandLine line;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string name = arguments[i];
    const Option* option = std::ranges::find(kOptions, name, &Option::name);
    if (option == std::end(kOptions)) Refuse("there is no option " + name + "; try --help");
    const bool takesValue = !option->value.empty();
    // The increment steps over the value, so the loop goes on with the next option. At the end of
    // the line the value stays empty and is refused below, as is "--shots --verbose", where the
    // folder is missing.
    const std::string value = takesValue && ++i < arguments.size() ? arguments[i] : "";
    if (takesValue && (value.empty() || value.starts_with("--"))) {
      Refuse(Format("{0} needs {1}", name, option->value));
    }
    // Puts the option before the reason, as in "--serve: 70000 is no port".
    try {
      option->take(line, value);
    } catch (const std::invalid_argument& error) {
      Refuse(name + ": " + error.what());
    }
  }
  // Help needs neither a course nor folders, so --help also works where no home folder is known.
  if (!line.help) FillDefaults(line);
  return line;
}

std::string CommandLine::Help() {
  constexpr size_t kColumn = 29;
  std::string text =
      "usage: nimbra [OPTION]...\nRuns one course in a stand-in for the host app.\n\n";
  for (const Option& option : kOptions) {
    std::string usage = Format("  {0} {1}", option.name, option.value);
    // Pads up to the column, but would also cut a longer usage: "  --course COURSE" has 17
    // characters and gets 12 spaces.
    usage.resize(kColumn, ' ');
    text += Format("{0}{1}\n", usage, option.help);
  }
  return text +
         "\nWithout a display a simulated child plays, and you get pictures of it.\n"
         "In a window, tap with the mouse. Escape is the back key: it pauses a lesson or the\n"
         "challenge, and asks whether to leave a video class. While the microphone is open,\n"
         "Space says it right, X says it wrong and a digit picks an answer.\n\n"
         "The last line is \"exit code: CODE\". The status is 0 when a code came, 1 when none\n"
         "came and 2 for a wrong option.\n";
}

}  // namespace desktop
