/*
 * Reads, writes and replaces files so that a reader finds a file whole or not at all. Writing goes
 * through PendingFile, which collects the bytes under a passing name in the same folder and
 * renames it into place at Commit. Passing files and scratch folders carry their process's number,
 * by which a later Sweep tells leftovers from what is still in use. Failures come back as false,
 * zero or nothing, and PendingFile also keeps the reason of its first one.
 */
#include "engine/io/Files.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <system_error>

#include "engine/core/Stage.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// The process and a serial number: short, since the file's own name may be as long as names get.
constexpr char kPendingName[] = ".pending-%d-%u";
// Atomic, so that two threads of one process never write to the same name at once.
std::atomic<unsigned> nextPending;

// Others may keep files beside the app's own, under names that begin like these: only a name that
// comes out the same again is one of them.
template <class... Numbers>
std::string NameOf(const char* pattern, Numbers... numbers) {
  // The longest name has 31 characters: ".pending-", an int of up to 11, a dash and a serial of up
  // to 10.
  char name[40];
  std::snprintf(name, sizeof name, pattern, numbers...);
  return name;
}

// Signal 0 sends nothing: kill only checks that the process exists and may be signalled.
bool Lives(int process) { return kill(process, 0) == 0; }

// Not every device has a folder for temporary files, but all have a home for the app.
struct Scratch {
  Scratch() {
    const fs::path& home = Stage::Current().Options().home;
    home.empty() ? MakeAnywhere() : MakeBelow(home);
  }
  ~Scratch() {
    std::error_code ignored;
    fs::remove_all(folder, ignored);
  }

  fs::path folder;

 private:
  static constexpr char kName[] = "nimbra-scratch-%d";

  void MakeAnywhere() {
    std::error_code ignored;
    std::string pattern = fs::temp_directory_path(ignored) / "nimbra-XXXXXX";
    // mkdtemp writes the name it chose over the X's; if it fails, the folder stays empty.
    if (mkdtemp(pattern.data())) folder = pattern;
  }

  void MakeBelow(const fs::path& home) {
    // Must come before the folder is made, since it also deletes one that bears this process's own
    // number.
    Sweep(home);
    folder = home / NameOf(kName, getpid());
    MakeFolder(folder);
  }

  // Deletes what killed processes have left.
  static void Sweep(const fs::path& home) {
    std::error_code error, ignored;
    // Gathered first and deleted after the walk, so that the folder doesn't change under the
    // iterator.
    std::vector<fs::path> left;
    for (fs::directory_iterator entry(home, error), end; !error && entry != end;
         entry.increment(error)) {
      const std::string name = entry->path().filename();
      int owner = 0;
      // "nimbra-scratch-12x" scans as 12 but is written back without the "x", so it is left alone.
      const bool isScratch =
          std::sscanf(name.c_str(), kName, &owner) == 1 && name == NameOf(kName, owner);
      // Process numbers are used again: a folder with ours is from an earlier process, as this one
      // has yet to make its own.
      if (isScratch && (owner == getpid() || !Lives(owner))) left.push_back(entry->path());
    }
    for (const fs::path& folder : left) fs::remove_all(folder, ignored);
  }
};

}  // namespace

std::optional<std::string> ReadFile(const fs::path& file) {
  // Without O_NONBLOCK, opening a pipe would wait for its other end.
  const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
  if (descriptor < 0) return {};
  std::optional<std::string> bytes;
  // Only a regular file has a size to read up to; a folder or a pipe gives nothing.
  if (struct stat facts; fstat(descriptor, &facts) == 0 && S_ISREG(facts.st_mode)) {
    bytes.emplace(facts.st_size, '\0');
  }
  // One read may bring fewer bytes than asked for. An end before the expected size means that the
  // file has shrunk, and then nothing is returned instead of a text padded with zeros.
  for (size_t done = 0; bytes && done < bytes->size();) {
    const ssize_t count = read(descriptor, bytes->data() + done, bytes->size() - done);
    if (count > 0) {
      done += count;
    } else if (count == 0 || errno != EINTR) {
      bytes.reset();
    }
  }
  close(descriptor);
  return bytes;
}

bool FileExists(const fs::path& file) {
  std::error_code ignored;
  return fs::is_regular_file(file, ignored);
}

int64_t FileSize(const fs::path& file) {
  std::error_code error;
  const uintmax_t size = fs::file_size(file, error);
  return error ? 0 : size;
}

bool WriteFile(const fs::path& file, std::string_view bytes) {
  // If a step fails, the destructor deletes the passing file and the old one stays untouched.
  PendingFile pending(file);
  return pending.Append(bytes) && pending.Commit();
}

bool ReplaceForGood(const fs::path& file, const fs::path& by) {
  const int descriptor = open(by.c_str(), O_RDWR | O_CLOEXEC);
  if (descriptor < 0) return errno == ENOENT;  // another process has just put it there
  // The bytes must be on the disk before the rename is, or a power cut could leave the final name
  // on a file without its content.
  const bool onDisk = fdatasync(descriptor) == 0;
  close(descriptor);
  return onDisk && (std::rename(by.c_str(), file.c_str()) == 0 || errno == ENOENT);
}

bool DeleteFile(const fs::path& file) { return unlink(file.c_str()) == 0 || errno == ENOENT; }

bool MakeFolder(const fs::path& folder) {
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  // Asked afresh because create_directories also returns false for a folder that was there before.
  return fs::is_directory(folder, ignored);
}

std::vector<std::string> ListFiles(const fs::path& folder) {
  std::vector<std::string> names;
  std::error_code error, ignored;
  for (fs::directory_iterator entry(folder, error), end; !error && entry != end;
       entry.increment(error)) {
    if (entry->is_regular_file(ignored)) names.push_back(entry->path().filename());
  }
  std::sort(names.begin(), names.end());
  return names;
}

std::optional<fs::path> Below(const fs::path& folder, std::string_view relative) {
  // The system takes paths as C strings and would cut this one off at the null.
  if (relative.find('\0') != relative.npos) return {};
  // Without its root "/a/b" is "a/b"; joining an absolute path would drop the folder altogether.
  const fs::path steps = fs::path(relative).relative_path();
  // Whole steps are compared: "a..b" passes, while "a/../b" is refused although it would end up
  // inside.
  if (folder.empty() || steps.empty() || std::count(steps.begin(), steps.end(), "..")) return {};
  return folder / steps;
}

// The passing file lies in the same folder because a rename can't cross from one file system to
// another.
PendingFile::PendingFile(fs::path place)
    : place_(std::move(place)),
      beside_(place_.parent_path() / NameOf(kPendingName, getpid(), nextPending++)) {
  DeleteFile(beside_);  // a killed process of the same number may have left it
  const auto create = [this] {
    // In a folder that others write to, a link to any file may have been laid there since.
    descriptor_ = open(beside_.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    return descriptor_ >= 0;
  };
  Check(create() || (errno == ENOENT && MakeFolder(place_.parent_path()) && create()));
}

PendingFile::~PendingFile() {
  if (descriptor_ >= 0) close(descriptor_);
  if (!beside_.empty()) DeleteFile(beside_);
}

bool PendingFile::Check(bool succeeded) {
  // Saved first, since building the message may change errno.
  const int reason = errno;
  if (!succeeded && error_.empty()) {
    error_ = "Can't write " + place_.string() + ": " + std::generic_category().message(reason);
  }
  // Not `succeeded`: after one failure, even a step that went well reports false.
  return error_.empty();
}

bool PendingFile::Append(std::string_view bytes) {
  while (error_.empty() && !bytes.empty()) {
    // May take only a part; the loop goes on with the rest, and after EINTR with the same bytes.
    const ssize_t count = write(descriptor_, bytes.data(), bytes.size());
    Check(count >= 0 || errno == EINTR);
    if (count > 0) bytes.remove_prefix(count);
  }
  return error_.empty();
}

bool PendingFile::Close() {
  if (descriptor_ < 0) return error_.empty();
  // The descriptor is forgotten even if close fails: closing it again could hit a file that
  // another thread has just opened under that number.
  return Check(close(std::exchange(descriptor_, -1)) == 0);
}

bool PendingFile::Commit() {
  if (beside_.empty()) return true;
  // Closed before the rename, because close can still report a write that failed late.
  if (!Close() || !Check(std::rename(beside_.c_str(), place_.c_str()) == 0)) return false;
  beside_.clear();
  return true;
}

void PendingFile::Sweep(const fs::path& folder) {
  for (const std::string& name : ListFiles(folder)) {
    int writer = 0;
    unsigned serial = 0;
    const bool isPending = std::sscanf(name.c_str(), kPendingName, &writer, &serial) == 2 &&
                           name == NameOf(kPendingName, writer, serial);
    // Files of living processes stay, this one's included: another thread may be writing them.
    if (isPending && !Lives(writer)) DeleteFile(folder / name);
  }
}

fs::path PersistentFolder() {
  const fs::path& home = Stage::Current().Options().home;
  return home.empty() ? ScratchFolder() : home;
}

fs::path ScratchFolder() { return Service<Scratch>().folder; }

}  // namespace engine
