#include "merge/economy/effects/effect_texts.h"

#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/pass_marks.h"
#include "merge/economy/get_effect.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/ui/canvas.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EffetcText) {
  BASE(Component);
  FIELDS(_text);
}
DESCRIBE(EffectText_LobbyEvent) {
  BASE(EffetcText);
  FIELDS(_goMultiple, _lobbyEvent);
}
DESCRIBE(EffectText_LobbyEventPass) { BASE(EffectText_LobbyEvent); }

void GetEffectController::ShowText(std::string_view templateName, std::string text, const Place& fromPos) {
  if (const auto effect = Take(templateName.empty() ? "EffetcText" : templateName))
    effect->Find<EffetcText>()->SetEffectAsync(std::move(text), fromPos);
}

void GetEffectController::ShowText_LobbyEvent(std::string_view templateName, std::string text,
                                              const Place& fromPos, bool applyMultiple) {
  if (const auto effect = Take(templateName))
    effect->Find<EffectText_LobbyEvent>()->SetEffectAsync(std::move(text), fromPos, applyMultiple);
}

void EffetcText::SetEffectAsync(std::string text, const Vector3& fromPos) {
  _text->SetText(std::move(text));
  // Points that come from nowhere in particular rise from the middle of the screen.
  if (fromPos != Vector3()) Object().SetPosition(fromPos);
  Float().WhileActive(this);
}

Task<> EffetcText::Float() {
  constexpr float beat = TotalDuration / 4;
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  group->SetAlpha(0);
  FadeTo(*group, 1, beat);
  co_await ScaleTo(Object(), 1.2f, beat).Ended();
  co_await ScaleTo(Object(), 1, beat).Ended();
  const Tween rise = MoveLocalBy(Object(), {0, 100, 0}, 2 * beat);
  co_await Seconds(beat);
  co_await FadeTo(*group, 0, beat).Ended();
  rise.Kill();
  GiveBack(Object());
}

void EffectText_LobbyEvent::SetEffectAsync(std::string text, const Vector3& fromPos, bool applyMultiple) {
  const bool isMultiplying =
      LobbyEventController::CanMultiplePoint() &&
      LobbyEventController::Instance->GetCurrentMultipleType(_lobbyEvent) != MultipleType::Free;
  ShowIf(_goMultiple, applyMultiple && isMultiplying);
  EffetcText::SetEffectAsync(std::move(text), fromPos);
}

void EffectText_LobbyEventPass::OnEnable() {
  LobbyEventPassIsVipView::SetAllBelow(Object(), LobbyEventController::Instance->IsVip(_lobbyEvent));
}

}  // namespace Vestra
