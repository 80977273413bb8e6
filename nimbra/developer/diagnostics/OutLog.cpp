#include "nimbra/developer/diagnostics/OutLog.h"

#include <fstream>

#include "engine/core/Stage.h"
#include "engine/io/Files.h"

namespace nimbra {
namespace {

constexpr size_t kErrorsKept = 21;

void Note(Severity severity, std::string_view line) {
  OutLog::Lines& lines = OutLog::Kept();
  lines.mWriteTxt.emplace_back(line);
  if (severity != Severity::Error) return;
  if (lines.mLines.size() == kErrorsKept) lines.mLines.pop_front();
  lines.mLines.emplace_back(line);
}

}  // namespace

OutLog::Lines& OutLog::Kept() { return Service<Lines>(); }

void OutLog::OnStart() {
  outpath = PersistentFolder() / "outLog.txt";
  DeleteFile(outpath);
  Stage::Current().logged.Add(this, Note);
}

void OutLog::OnUpdate() {
  std::deque<std::string>& waiting = Kept().mWriteTxt;
  if (waiting.empty()) return;
  std::ofstream file(outpath, std::ios::app | std::ios::binary);
  while (!waiting.empty() && file << waiting.front() << std::endl) waiting.pop_front();

  // Said once, since the complaint itself waits for the file.
  const bool failedBefore = std::exchange(failing_, !waiting.empty());
  if (failing_ && !failedBefore) LogError("Can't write " + outpath.string());
}

}  // namespace nimbra
