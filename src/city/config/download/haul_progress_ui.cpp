/*
 * Draws download progress as a bar whose colour encodes the total size. Each state from
 * HaulProgressor goes through Show, which activates the object and restarts a countdown; OnUpdate
 * hides it again when no news comes in time.
 */
#include "city/config/download/haul_progress_ui.h"

#include "platform/draw/draw_list.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HaulProgressUi) { BASE(Graphic); }

namespace {

// Red for the kibibytes that are left over from whole mebibytes, green for those.
Color ColorOf(std::uint64_t bytes) {
  const auto scaled = [](std::uint64_t value) {
    return static_cast<int>(static_cast<float>(value) / 1023 * 255);
  };
  // 5.5 MiB are 5632 KiB: red is 512 / 1023 * 255 = 127, green is 5 / 1023 * 255 = 1.
  const std::uint64_t kibibytes = bytes / 1024;
  return Color::Bytes(scaled(kibibytes % 1024), scaled(kibibytes / 1024), 127);
}

}  // namespace

void HaulProgressUi::OnWake() {
  Object().SetActive(false);
  if (HaulProgressor::Instance) {
    HaulProgressor::Instance->StateObservable().Subscribe(this, &HaulProgressUi::Show);
  }
}

void HaulProgressUi::Show(const std::optional<HaulProgressor::State>& state) {
  lastState = state;
  Changed();
  // Without a state the countdown runs on, and Draw paints nothing.
  if (!state) return;
  enabledTime = ShowEnabledTime;
  progress = state->TotalRequiredBytes == 0 ? 0
                                            : static_cast<float>(state->TotalDownloadedBytes) /
                                                  static_cast<float>(state->TotalRequiredBytes);
  Object().SetActive(true);
}

void HaulProgressUi::OnUpdate() {
  enabledTime -= FrameStep();
  if (enabledTime <= 0) Object().SetActive(false);
}

void HaulProgressUi::Draw(DrawList& list, const Rect& rect) const {
  if (!lastState) return;
  const Color color = ColorOf(lastState->TotalRequiredBytes);
  // This strip shows even while progress is zero.
  list.Fill({rect.x, rect.y, AlwaysVisibleSizeWidth, rect.height}, color);
  list.Fill({rect.x, rect.y, rect.width * progress, rect.height}, color);
}

}  // namespace Ostrel
