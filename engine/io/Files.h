#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files and folders. Nothing here throws or logs, and any thread may call it.
namespace engine {

std::optional<std::string> ReadFile(const std::filesystem::path& file);
bool FileExists(const std::filesystem::path& file);   // a folder is no file
int64_t FileSize(const std::filesystem::path& file);  // 0 for a missing one

// Replaces the file, or leaves it as it was. Missing folders are made.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);
// Puts a file in another's place, so that even after a power cut one of them is there, whole. It
// waits for the disk: some milliseconds, or many.
bool ReplaceForGood(const std::filesystem::path& file, const std::filesystem::path& by);
bool DeleteFile(const std::filesystem::path& file);  // true when it is gone, or was never there

bool MakeFolder(const std::filesystem::path& folder);
// The names of the files that lie directly in it, sorted.
std::vector<std::string> ListFiles(const std::filesystem::path& folder);

// `relative` below `folder`, for paths that come from outside: nothing if it is empty or has a ".."
// step. A leading "/" means the folder itself.
std::optional<std::filesystem::path> Below(const std::filesystem::path& folder,
                                           std::string_view relative);

// A file that is written beside its place and moves there only when it is whole.
class PendingFile {
 public:
  explicit PendingFile(std::filesystem::path place);
  PendingFile(const PendingFile&) = delete;
  ~PendingFile();  // throws away what was not committed

  bool Append(std::string_view bytes);
  bool Close();  // nothing more will be appended
  bool Commit();
  // Why a step failed; every later one fails as well.
  const std::string& Error() const { return error_; }
  // Where the bytes are; empty once they are in their place.
  const std::filesystem::path& Beside() const { return beside_; }

  // Deletes what killed processes have left in the folder.
  static void Sweep(const std::filesystem::path& folder);

 private:
  bool Check(bool succeeded);

  std::filesystem::path place_;
  std::filesystem::path beside_;
  int descriptor_ = -1;
  std::string error_;
};

// The app's own folders, for the frame's thread. The cache's folder is the host's to name.
std::filesystem::path PersistentFolder();  // the stage's home; without one, the scratch folder
std::filesystem::path ScratchFolder();     // goes with the stage

}  // namespace engine
