/*
 * Keeps three maps of settings in memory and brings them to disk as one JSON file. Setters only
 * mark a change; at cleanup the marked state is written to a second file, and a background task
 * then puts that in the place of the first. Settle collects the task's result, and a failure marks
 * the state as changed again. Without a home folder nothing is loaded or saved.
 */
#include "engine/io/Preferences.h"

#include "engine/core/Stage.h"
#include "engine/io/Files.h"
#include "engine/io/Json.h"

namespace engine {
namespace {

constexpr char kFileName[] = "preferences.json";
constexpr double kSecondsBetweenTries = 5;

template <class T>
T Get(const std::map<std::string, T>& entries, const std::string& key, const T& otherwise) {
  const auto found = entries.find(key);
  return found == entries.end() ? otherwise : found->second;
}

// True when that changes something.
template <class T>
bool Set(std::map<std::string, T>& entries, const std::string& key, const T& value) {
  const auto [entry, isNew] = entries.try_emplace(key, value);
  // For a new key the exchange finds the value just inserted, hence isNew: storing 0 under a
  // missing key has to count as a change.
  return std::exchange(entry->second, value) != value || isNew;
}

template <class T>
Json ToTree(const std::map<std::string, T>& entries) {
  return Json::object_t(entries.begin(), entries.end());
}

}  // namespace

Preferences::Preferences() {
  Stage& stage = Stage::Current();
  if (stage.Options().home.empty()) return;
  file_ = stage.Options().home / kFileName;
  newer_ = file_.string() + ".new";
  PendingFile::Sweep(stage.Options().home);
  Load();
  stage.At(Phase::Cleanup).Add(this, [this] {
    // Settle would block on a task that still runs, so this frame passes and the change waits for
    // a later one.
    const bool busy = settling_.valid() &&
                      settling_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (busy) return;
    Settle();
    if (changed_ && Now().realTime >= nextTry_) Save();
  });
  // An app in the background may be killed without another frame.
  stage.backgroundChanged.Add(this, [this](bool) { Save(); });
}

Preferences::~Preferences() {
  Save();
  // Waits for the task that Save may just have started, and logs its failure.
  Settle();
}

void Preferences::Load() {
  // What a killed app has left is the newest; after a power cut it may be no whole text.
  std::optional<std::string> text = ReadFile(newer_);
  std::optional<Json> tree = text ? ParseJson(*text) : std::nullopt;
  if (tree && tree->is_object()) {
    ReplaceForGood(file_, newer_);
  } else {
    text = ReadFile(file_);
    if (!text) return;
    tree = ParseJson(*text);
  }
  if (!tree || !tree->is_object()) {
    const std::string copy = file_.string() + ".broken";
    WriteFile(copy, *text);
    LogError("The preferences can't be read and start empty; their text is kept as " + copy);
    return;
  }
  for (const auto& entry : Member(*tree, "int").items()) ints_[entry.key()] = IntOf(entry.value());
  for (const auto& entry : Member(*tree, "float").items()) {
    floats_[entry.key()] = FloatOf(entry.value());
  }
  for (const auto& entry : Member(*tree, "text").items()) {
    texts_[entry.key()] = TextOf(entry.value());
  }
}

void Preferences::Save() {
  // One task at a time, since two would work on the same pair of files.
  Settle();
  if (!changed_ || file_.empty()) return;
  // A list of pairs that each begin with a string becomes an object, not an array.
  const Json tree = {{"int", ToTree(ints_)}, {"float", ToTree(floats_)}, {"text", ToTree(texts_)}};
  const bool written = WriteFile(newer_, WriteJson(tree));
  // Cleared even when the write failed: the task then returns false, and Settle sets it again.
  changed_ = false;
  // The task gets copies of the paths, so it touches no member while the frames go on.
  settling_ = std::async(std::launch::async, [written, file = file_, newer = newer_] {
    return written && ReplaceForGood(file, newer);
  });
}

void Preferences::Settle() {
  if (!settling_.valid() || settling_.get()) return;
  changed_ = true;
  nextTry_ = Now().realTime + kSecondsBetweenTries;
  LogError("Can't write " + file_.string());
}

int Preferences::GetInt(const std::string& key, int otherwise) const {
  return Get(ints_, key, otherwise);
}

float Preferences::GetFloat(const std::string& key, float otherwise) const {
  return Get(floats_, key, otherwise);
}

std::string Preferences::GetString(const std::string& key, const std::string& otherwise) const {
  return Get(texts_, key, otherwise);
}

void Preferences::SetInt(const std::string& key, int value) { changed_ |= Set(ints_, key, value); }

void Preferences::SetFloat(const std::string& key, float value) {
  changed_ |= Set(floats_, key, value);
}

void Preferences::SetString(const std::string& key, const std::string& value) {
  changed_ |= Set(texts_, key, value);
}

bool Preferences::HasKey(const std::string& key) const {
  // The maps are independent: one key can hold an int, a float and a text at once.
  return ints_.contains(key) || floats_.contains(key) || texts_.contains(key);
}

void Preferences::DeleteAll() {
  ints_.clear();
  floats_.clear();
  texts_.clear();
  changed_ = true;
}

Preferences& Prefs() { return Service<Preferences>(); }

}  // namespace engine
