#include "city/hud/widgets/calling_mark.h"

#include <vector>

#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CallingMark) {
  BASE(Component);
  FIELD(alone);
}

namespace {

std::vector<Ref<CallingMark>>& Calling() {
  static std::vector<Ref<CallingMark>> marks;  // the newest last
  return marks;
}

void ShowNewest() {
  std::erase_if(Calling(), [](const Ref<CallingMark>& mark) { return !mark; });
  for (const Ref<CallingMark>& mark : Calling())
    mark->Object().FindOrAdd<CanvasGroup>().SetAlpha(mark == Calling().back() ? 1 : 0);
}

}  // namespace

void CallingMark::OnEnable() {
  if (!alone) return;
  Calling().emplace_back(*this);
  ShowNewest();
}

void CallingMark::OnDisable() {
  std::erase(Calling(), this);
  ShowNewest();
}

}  // namespace Ostrel
