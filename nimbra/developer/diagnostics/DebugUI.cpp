#include "nimbra/developer/diagnostics/DebugUI.h"

#include <malloc.h>

#include <numeric>

#include "engine/core/Stage.h"
#include "engine/io/Format.h"
#include "engine/screen/Screen.h"
#include "engine/ui/Text.h"
#include "nimbra/framework/Extends.h"
#include "nimbra/framework/Settings.h"

namespace nimbra {
namespace {

constexpr int kPixelsForASample = 5;  // of the screen's width
constexpr float kShortestFrame = 0.001f;

int64_t MiB(size_t bytes) { return static_cast<int64_t>(bytes >> 20); }

template <class T>
void KeepLatest(std::deque<T>& samples, T sample, size_t most) {
  samples.push_back(sample);
  if (samples.size() > most) samples.pop_front();
}

}  // namespace

void DebugUI::OnStart() {
  if (Setting("SHOW_DEBUG_UI") == "true") overlay_ = Instantiate("UI/DebugUI", object);
  if (!overlay_) return Destroy();
  samplesKept_ = Stage::Current().ScreenSize().x / kPixelsForASample;
}

void DebugUI::OnUpdate() {
  SampleMemory();
  KeepLatest(frameSeconds, Now().realDelta, samplesKept_);
  ShowRate("Now", "{0:0.0}FPS", Now().realDelta);
  ShowRate("Mean", "{0:0.0}AvgFPS",
           std::reduce(frameSeconds.begin(), frameSeconds.end()) / frameSeconds.size());
}

void DebugUI::OnDestroy() {
  if (overlay_) overlay_->Destroy();
}

void DebugUI::SampleMemory() {
  const auto heap = mallinfo2();
  reserved = MiB(heap.arena + heap.hblkhd);
  used = MiB(heap.uordblks + heap.hblkhd);
  totalunused = MiB(heap.fordblks);
  max = std::max(max, used);
  KeepLatest(memory, {static_cast<float>(used), static_cast<float>(reserved)}, samplesKept_);
}

void DebugUI::ShowRate(const char* label, const char* pattern, float seconds) {
  FindChild<Text>(overlay_, label)->SetText(Format(pattern, 1 / std::max(seconds, kShortestFrame)));
}

}  // namespace nimbra
