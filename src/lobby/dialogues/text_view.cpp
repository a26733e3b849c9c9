/*
 * Shows a label that swells in, rests, swells out and returns to the pool as its last step.
 */
#include "lobby/dialogues/text_view.h"

#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(TextView) {
  BASE(Component);
  FIELDS(BG, Text);
}

Task<> TextView::SetText(std::string text, float fadeTime) {
  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  Text->SetText(std::move(text));
  // The three parts add up to fadeTime: 2 seconds give 0.5 in, 1 of rest and 0.5 out.
  co_await Pop(1, fadeTime / 4);
  co_await Seconds(fadeTime / 2);
  co_await Pop(0, fadeTime / 4);
  UIPoolsManager::Instance->Despawn(Object());
}

Task<> TextView::Pop(float to, float seconds) {
  constexpr float swollen = 1.2f;
  // Not awaited, so the fade runs beside both scalings.
  FadeTo(*Text, to, seconds);
  co_await ScaleTo(Object(), swollen, seconds / 2).Ended();
  co_await ScaleTo(Object(), to, seconds / 2).Ended();
}

}  // namespace Vestra
