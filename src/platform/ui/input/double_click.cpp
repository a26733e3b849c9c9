/*
 * Remembers the last finished click and tells whether a new press is its second half, aimed at
 * something that has gone since. A press goes from `held` to `first` when it ends near where it
 * began; all pointers share these two. EventSystem asks IsMeantForAnother before BeginsAt, and
 * calls EndsAt before the click is told, so CountsOnce marks that very click.
 */
#include "platform/ui/input/double_click.h"

#include <optional>
#include <utility>

#include "platform/draw/window.h"
#include "platform/loop/frame.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/input/selectable.h"

namespace platform {

namespace {

struct Half {
  Vector2 position;
  Ref<SceneObject> control;  // has perhaps gone by now
  bool wasOverUi = false, countsOnce = false;
  double endedAt = 0;

  // At 160 dots per inch this allows less than 10 dots.
  bool IsThere(Vector2 place) const { return Distance(place, position) < Window::DotsPerInch() / 16; }
};
std::optional<Half> held, first;

SceneObject* ControlAround(SceneObject* hit) {
  const Ref<Selectable> control = hit ? hit->FindAbove<Selectable>() : nullptr;
  return control ? &control->Object() : nullptr;
}

}  // namespace

void DoubleClick::BeginsAt(Vector2 position, SceneObject* hit) {
  held = Half{.position = position, .control = ControlAround(hit), .wasOverUi = hit != nullptr};
}

void DoubleClick::EndsAt(Vector2 position) {
  const std::optional<Half> ended = std::exchange(held, std::nullopt);
  if (!ended || !ended->IsThere(position)) return;  // it was a drag
  first = ended;
  first->endedAt = UnscaledGameTime();
}

void DoubleClick::CountsOnce() {
  if (first) first->countsOnce = true;
}

bool DoubleClick::IsMeantForAnother(Vector2 position) {
  constexpr double longest = 0.5;  // seconds
  if (!first || UnscaledGameTime() - first->endedAt >= longest || !first->IsThere(position)) return false;
  std::vector<Graphic*> hits;
  EventSystem::HitAll(position, hits);
  if (hits.empty()) return first->wasOverUi;
  const SceneObject* const control = ControlAround(&hits.front()->Object());
  // Without a control in front nothing is held back.
  return control && (first->countsOnce || first->control != control);
}

}  // namespace platform
