/*
 * Turns orders for speech, sounds, pictures and films into files whose names depend on what goes
 * into them. The public methods each fill an Order, and Take digests it, files it under its name
 * and answers with the address; nothing is made yet. Deliver then has several threads run Make for
 * the orders and clears the folder of the rest. The maps have no lock, so all ordering must be
 * over before Deliver starts, whose workers only read them.
 */
#include "tools/course/Workshop.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <future>
#include <regex>
#include <set>
#include <sstream>

#include "tools/WriteFile.h"
#include "tools/course/Outline.h"
#include "tools/sound/Recipe.h"

namespace course {
namespace {

namespace fs = std::filesystem;

constexpr int kWorkers = 4;  // the build runs other things beside us
constexpr size_t kLongestTitle = 32;
// posix_spawn doesn't search PATH, so what isn't given by its full path is started through env,
// which can also set a variable for it.
constexpr char kFinder[] = "/usr/bin/env";
constexpr char kDecoded[] = "recording.wav";
constexpr float kLeastCut = 0.5f;        // seconds that a recording must lack to be cut short
constexpr char kBench[] = "unfinished";  // a file leaves this folder only when it is whole

// The size plus one takes in the closing zero byte, which parts the texts: "ab", "c" and "a", "bc"
// give different digests.
unsigned long Digest(unsigned long before, const std::string& text) {
  return crc32_z(before, reinterpret_cast<const Bytef*>(text.c_str()), text.size() + 1);
}

// "Good job!" gives "good-job-".
std::string Slug(const std::string& title) {
  std::string slug;
  // The added blank ends each slug that isn't empty with one dash, to which the digest is joined.
  // The letter is unsigned because isalnum must not get a negative number.
  for (const unsigned char letter : title.substr(0, kLongestTitle) + ' ') {
    if (std::isalnum(letter)) {
      slug += static_cast<char>(std::tolower(letter));
    } else if (!slug.empty() && slug.back() != '-') {
      slug += '-';
    }
  }
  return slug;
}

// A tool's complaint names a file of ours. Its line counts where that is a copy: of a recipe.
std::string PlainWords(const std::string& complaint) {
  static const std::regex kOfRecipe(R"(^.*\.sound:(\d+): )"), kOfOurs(R"(^.*\.poses:\d+: )");
  return std::regex_replace(std::regex_replace(complaint, kOfRecipe, "line $1: "), kOfOurs, "");
}

// What the command complains of goes into that file.
bool Run(std::vector<std::string> command, const std::string& complaints) {
  // The pointers lead into `command`, which must stay unchanged until the child has started. A
  // null pointer ends the list.
  std::vector<char*> arguments;
  for (std::string& argument : command) arguments.push_back(argument.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, complaints.c_str(),
                                   O_WRONLY | O_CREAT | O_TRUNC, 0644);
  pid_t child = 0;
  int status = 0;
  // The status is 0 only after a normal exit with code 0, so a tool that a signal has ended counts
  // as failed too.
  const bool ran =
      posix_spawn(&child, arguments[0], &actions, nullptr, arguments.data(), environ) == 0 &&
      waitpid(child, &status, 0) == child && status == 0;
  posix_spawn_file_actions_destroy(&actions);
  return ran;
}

// The time, such as "00:01:02.50", behind the last such mark in what ffmpeg has told.
float SecondsAfter(const std::string& told, const std::string& mark) {
  // Without the mark, or with no time behind it, the answer is 0. "00:01:02.50" gives 62.5.
  int hours = 0, minutes = 0;
  float seconds = 0;
  if (const size_t at = told.rfind(mark); at != told.npos)
    std::sscanf(told.c_str() + at + mark.size(), "%d:%d:%f", &hours, &minutes, &seconds);
  return 3600 * hours + 60 * minutes + seconds;
}

// Whether a phone's .m4a ends before the time that it names. Of other files ffmpeg guesses that.
// It may hold less sound than that: where a call came between, or its sound begins late.
bool BreaksOff(const std::string& told) {
  // With a duration of 10 s and a start at 0, sound up to 9.4 s breaks off, since 9.4 < 9.5. If
  // the sound starts at 1 s, 8.6 s of it are enough.
  float start = 0;
  if (const size_t at = told.find(", start: "); at != told.npos)
    std::sscanf(told.c_str() + at, ", start: %f", &start);
  return told.find("Input #0, mov,") != told.npos &&
         start + SecondsAfter(told, " time=") < SecondsAfter(told, "\n  Duration: ") - kLeastCut;
}

// Courses are made side by side, and none may find half a file in the store.
void Keep(const fs::path& file, const fs::path& store) {
  // The process number keeps two course builds from writing the same file. The rename stays inside
  // the store, so a reader finds the whole file or none.
  const fs::path beside = store / (file.filename().string() + "." + std::to_string(getpid()));
  fs::create_directories(store);
  fs::copy_file(file, beside, fs::copy_options::overwrite_existing);
  fs::rename(beside, store / file.filename());
}

}  // namespace

Workshop::Workshop(fs::path tools, fs::path folder, std::string address)
    : tools_(std::move(tools)), folder_(std::move(folder)), address_(std::move(address)) {}

// Each manner is passed on to the tool; "slow" and the names of voices also describe the speaker,
// where the last name counts. Without an own recording the line goes into `lines`, so that Take
// digests what `recordings` has for it.
std::string Workshop::Speech(const std::string& text, const std::vector<std::string>& manners,
                             const Outline& asker, const Recording& own) {
  Order order{"nimbra-say", {text, "@"}, {}, {".ogg", ".bytes"}, &asker};
  tools::Speaker speaker;
  for (const std::string& manner : manners) {
    order.arguments.push_back(manner);
    if (manner == "slow") speaker.slow = true;
    if (tools::Speaker::Named(manner)) speaker.name = manner;
  }
  if (own.content.empty()) {
    order.lines = {{text, speaker}};
  } else {
    order.recording = own;
    // Three columns: voice, "slow" or nothing, and text. Prepare adds the fourth, the name of the
    // decoded file.
    order.row = speaker.name + (speaker.slow ? "\tslow\t" : "\t\t") + text;
  }
  return Take(text, std::move(order));
}

std::string Workshop::Sound(const std::string& title, const std::string& recipe,
                            const Outline& asker) {
  // The lines found in the recipe count in the digest and appear in what Lines returns.
  std::istringstream steps(recipe);
  return Take(title, {"nimbra-sound",
                      {"@.sound", "@.wav"},
                      {{".sound", recipe}},
                      {".wav"},
                      &asker,
                      tools::LinesOf(steps)});
}

std::string Workshop::Picture(const std::string& title, const std::string& svg,
                              const Outline& asker) {
  return Take(title, {"nimbra-svg", {"@.svg", "@.png"}, {{".svg", svg}}, {".png"}, &asker});
}

std::string Workshop::Skeleton(const std::string& title, const std::string& svg,
                               const std::string& poses, const Outline& asker) {
  // The command names only the .poses file and the bare stem; the .svg is written beside them
  // under the same stem.
  return Take(title, {"nimbra-skeleton",
                      {"@.poses", "@"},
                      {{".svg", svg}, {".poses", poses}},
                      {".json", ".atlas", ".png"},
                      &asker});
}

std::string Workshop::Copy(const std::string& title, const Recording& own, const Outline& asker) {
  // Without a tool, Prepare alone writes the output, and it runs only if `own.namedBy` is set. So
  // a copied recording goes through the same checks as one that is heard in a film.
  return Take(title, {"", {}, {}, {own.ending}, &asker, {}, own}) + own.ending;
}

std::string Workshop::Film(const std::string& title, const std::string& script,
                           const std::string& subtitles, std::vector<tools::SpokenLine> lines,
                           const Recording& music, const Outline& asker) {
  Order order{"nimbra-film",
              {"@.json", "@.mp4"},
              {{".json", script}, {".srt", subtitles}},
              {".mp4", ".srt"},
              &asker,
              std::move(lines)};
  if (!music.content.empty()) {
    // This is where Prepare puts the decoded music, so it must agree with the folder's name there.
    order.arguments.push_back(std::string("@.heard/") + kDecoded);
    order.recording = music;
  }
  return Take(title, std::move(order));
}

std::string Workshop::Take(const std::string& title, Order order) {
  // Each tool is read once. The empty name has its digest from the start, so Copy reads no file
  // here.
  if (!toolDigests_.contains(order.tool)) {
    toolDigests_[order.tool] = Digest(0, ReadText(tools_ / order.tool));
  }
  unsigned long digest = toolDigests_[order.tool];
  for (const std::string& argument : order.arguments) digest = Digest(digest, argument);
  for (const auto& [ending, content] : order.inputs) digest = Digest(digest, content);
  if (order.recording.namedBy) digest = Digest(digest, order.recording.content);
  for (const auto& line : order.lines) digest = Digest(digest, recordings.ContentOf(line));

  char digits[17];
  // At least eight digits, so 0x1a2b gives "00001a2b". The buffer has room for the sixteen of a
  // 64-bit long and the closing zero.
  std::snprintf(digits, sizeof digits, "%08lx", digest);
  // What is the same is one file, by which the app knows that two words have one picture.
  const std::string& name = names_.try_emplace(digits, Slug(title) + digits).first->second;
  // An order that is there already stays, with its first asker, who is then the one to hear of a
  // failure.
  orders_.try_emplace(name, std::move(order));
  return address_ + "/" + name;
}

// Looks in the course's folder, then in the store, and only then runs the tool. One missing
// output, such as .bytes without its .ogg, has all of them made again.
void Workshop::Make(const std::string& name, const Order& order) const {
  const auto liesIn = [&](const fs::path& folder) {
    return std::ranges::all_of(order.outputs, [&](const std::string& ending) {
      return fs::exists(folder / (name + ending));
    });
  };
  if (liesIn(folder_)) return;

  // The bench lies inside the folder, so the last step is a rename within it, and a half-written
  // file never bears its final name there.
  const std::string piece = folder_ / kBench / name;
  const bool stored = !store.empty() && liesIn(store);
  if (!stored) RunTool(piece, order);
  for (const std::string& ending : order.outputs) {
    if (stored) {
      fs::copy_file(store / (name + ending), piece + ending, fs::copy_options::overwrite_existing);
    } else if (!store.empty()) {
      // This must come before the rename, which takes the file off the bench.
      Keep(piece + ending, store);
    }
    fs::rename(piece + ending, folder_ / (name + ending));
  }
}

void Workshop::Prepare(const std::string& piece, const Order& order) {
  const auto& [ending, content, namedBy] = order.recording;
  tools::WriteFile(piece + ending, content);
  const fs::path folder = piece + ".heard";
  fs::create_directories(folder);
  const std::string complaints = piece + ".errors";
  // What ffmpeg tells is read below by BreaksOff. That has to happen before the tool runs, since
  // RunTool sends the tool's complaints to the same file.
  if (!Run({kFinder, "ffmpeg", "-nostats", "-y", "-i", piece + ending, "-vn", folder / kDecoded},
           complaints))
    namedBy->Fail("this recording can't be played: is it a sound, and does it play elsewhere?");
  // The checks build on each other: `heard` is dereferenced right after the test for its absence,
  // so Fail must not return.
  const auto heard = tools::ReadRecording(folder / kDecoded);
  if (!heard) namedBy->Fail("this recording is empty, or longer than ten minutes");
  if (!heard->IsHeard()) namedBy->Fail("this recording is silent; was the microphone on?");
  if (BreaksOff(ReadText(complaints)))
    namedBy->Fail("this recording breaks off before its end; copy it from the phone again");
  // The app believes what a WAV file says of its length.
  if (ending == ".wav")
    fs::copy_file(folder / kDecoded, piece + ending, fs::copy_options::overwrite_existing);
  // Makes the folder a list with a single recording, which the tool is pointed to by
  // NIMBRA_VOICES.
  if (!order.row.empty())
    tools::WriteFile(folder / "lines.tsv", order.row + "\t" + kDecoded + "\n");
}

void Workshop::RunTool(const std::string& piece, const Order& order) const {
  for (const auto& [ending, content] : order.inputs) tools::WriteFile(piece + ending, content);
  // The recording comes before the tool, whose arguments or environment name the decoded file.
  if (order.recording.namedBy) Prepare(piece, order);
  if (order.tool.empty()) return;
  std::vector<std::string> command{tools_ / order.tool};
  // The variable is set for this child alone; setenv would change it for the other workers as
  // well.
  if (!order.row.empty())
    command.insert(command.begin(), {kFinder, "NIMBRA_VOICES=" + piece + ".heard"});
  for (const std::string& argument : order.arguments) {
    // "@.wav" becomes the piece's path with ".wav", and a bare "@" the path itself.
    command.push_back(argument.starts_with('@') ? piece + argument.substr(1) : argument);
  }
  const std::string complaints = piece + ".errors";
  if (!Run(std::move(command), complaints)) {
    const std::vector<std::string> lines = Pieces(ReadText(complaints), "\n");
    order.asker->Fail(lines.empty() ? order.tool + " can't make this" : PlainWords(lines.back()));
  }
}

// In the order of the files' names. A line that is heard in two orders appears twice.
std::vector<tools::SpokenLine> Workshop::Lines() const {
  std::vector<tools::SpokenLine> lines;
  for (const auto& [name, order] : orders_)
    lines.insert(lines.end(), order.lines.begin(), order.lines.end());
  return lines;
}

void Workshop::Deliver() const {
  fs::create_directories(folder_ / kBench);
  std::atomic<size_t> taken = 0;
  const auto work = [&] {
    // The counter hands each index to one worker, so no two make the same file. With five orders,
    // a worker stops when it draws 5 or more.
    for (size_t next; (next = taken++) < orders_.size();) {
      const auto& [name, order] = *std::next(orders_.begin(), next);
      Make(name, order);
    }
  };
  std::vector<std::future<void>> workers(kWorkers);
  for (auto& worker : workers) worker = std::async(std::launch::async, work);
  // get() throws again what a worker has thrown, so after a failure the clearing below isn't
  // reached.
  for (auto& worker : workers) worker.get();

  // The entries are gathered first, because removing files while the iterator runs could upset it.
  // The bench's name is no order's, so it goes too, with all that is left on it.
  for (const fs::path& file : std::set<fs::path>(fs::directory_iterator(folder_), {})) {
    if (!orders_.contains(file.stem())) fs::remove_all(file);
  }
}

}  // namespace course
