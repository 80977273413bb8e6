#include "nimbra/developer/diagnostics/OutLog.h"

#include <dlfcn.h>
#include <unwind.h>

#include <array>
#include <cstdio>
#include <fstream>
#include <vector>

#include "engine/core/Stage.h"
#include "engine/io/Files.h"

namespace nimbra {
namespace {

constexpr size_t kErrorsKept = 21;

constexpr size_t kDeepestTrace = 24;

// The calls that led here, the innermost first.
std::vector<void*> Calls() {
  std::vector<void*> calls;
  calls.reserve(kDeepestTrace);
  _Unwind_Backtrace(
      [](_Unwind_Context* call, void* list) {
        auto& calls = *static_cast<std::vector<void*>*>(list);
        calls.push_back(reinterpret_cast<void*>(_Unwind_GetIP(call)));
        return calls.size() < kDeepestTrace ? _URC_NO_REASON : _URC_END_OF_STACK;
      },
      &calls);
  return calls;
}

// On one line; `addr2line` turns the offsets into places in the source.
std::string StackTrace() {
  std::string trace = "  at";
  for (void* call : Calls()) {
    Dl_info library;
    if (!dladdr(call, &library)) continue;
    std::array<char, 24> offset;
    std::snprintf(offset.data(), offset.size(), "+0x%tx",
                  static_cast<char*>(call) - static_cast<char*>(library.dli_fbase));
    trace += " " + std::filesystem::path(library.dli_fname).filename().string() + offset.data();
  }
  return trace;
}

void Note(Severity severity, std::string_view text) {
  OutLog::Lines& lines = OutLog::Kept();
  for (const std::string& line : {std::string(text), StackTrace()}) {
    lines.mWriteTxt.push_back(line);
    if (severity != Severity::Error) continue;
    if (lines.mLines.size() == kErrorsKept) lines.mLines.pop_front();
    lines.mLines.push_back(line);
  }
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
