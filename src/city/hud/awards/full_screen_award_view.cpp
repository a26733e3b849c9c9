/*
 * Shows one award on the screen and takes it away again. Create instantiates the prefab and hands
 * the award to Init, which chooses the picture by the award's concrete type and keeps the button
 * dead. OnAnimReadyToHide then starts the timer and frees the button. Whichever of the two comes
 * first reaches Hide, which sets the animator's trigger, and OnAnimHideComplete ends in Destroy.
 * In a friend's city an energy award also borrows the thanks message of that HUD, and StopWaiting
 * gives it back.
 */
#include "city/hud/awards/full_screen_award_view.h"

#include "city/hud/effects/tween_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/panels/hud_friend.h"
#include "city/hud/ui_controller.h"
#include "city/profile/awards/full_screen_awards.h"
#include "core/behaviours/game_load.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

std::string FullScreenIconName(const Resource& resource) {
  if (resource.Type == AwardType::energy) return "Energy";
  // An item resource without an id is looked up as item 0. GetItemIconName answers an unknown item
  // with an empty name, not with an error.
  if (resource.Type == AwardType::item)
    return IconsManager::GetItemIconName(resource.ResourceType().Id.value_or(0));
  return ToText(resource.Type);
}

}  // namespace

DESCRIBE(FullScreenAwardView) {
  BASE(Component);
  FIELDS(iconImage, countTextField, button, fade, animator);
  OPERATIONS(OnAnimReadyToHide, OnAnimHideComplete);
}

FullScreenAwardView& FullScreenAwardView::Create(Ptr<IFullScreenAward> award, bool isFadeEnabled) {
  auto& view = *ResourcesManagerExt::InstantiatePrefab<FullScreenAwardView>(
      *ResourcesManager::Instance, "Prefabs/UI/FullScreenAwardView", &UIController::FrontUI());
  view.Init(std::move(award), isFadeEnabled);
  return view;
}

void FullScreenAwardView::Init(Ptr<IFullScreenAward> award, bool isFadeEnabled) {
  award_ = std::move(award);
  // Hide is connected here, but a tap has no effect until OnAnimReadyToHide makes the button
  // interactable.
  button->SetInteractable(false);
  button->OnClick.Add(this, &FullScreenAwardView::Hide);
  fade->SetActive(isFadeEnabled);

  if (const auto* sticker = dynamic_cast<const FullScreenStickerAward*>(award_.Get())) {
    countTextField->Object().SetActive(false);
    IconsManager::Instance->SetStickerIconToImage(*iconImage, sticker->StickerId);
  } else if (const auto* resource = dynamic_cast<const FullScreenResourceAward*>(award_.Get())) {
    ShowResource(*resource->Resource);
  } else {
    Raise("Unknown drop type {}", ToText(award_->DropType()));
  }
}

void FullScreenAwardView::ShowResource(const Resource& resource) {
  const bool isEnergy = resource.Type == AwardType::energy;
  countTextField->SetText(Format("+{}", resource.Count()));
  // A single piece needs no number, except for energy: one item hides the text, five items show
  // "+5", and one energy still shows "+1".
  countTextField->Object().SetActive(isEnergy || resource.Count() > 1);
  IconsManager::Instance->SetIconToImage(*iconImage, std::string(ICON_PATH) + FullScreenIconName(resource),
                                         true);
  if (isEnergy) ShowThanks();
}

// The friend whose city this is thanks first, and then gives.
void FullScreenAwardView::ShowThanks() {
  const Ref<HudBase> hud = UIController::Instance->Hud();
  const auto* visit = hud ? dynamic_cast<const HUDFriend*>(&*hud) : nullptr;
  if (!visit) return;
  friendHudMessage = visit->ThanksMessage;
  // StopWaiting of an earlier award may have left a fade running on this same message. It would
  // pull the alpha down again after the next line sets it to 1.
  TweenController::Instance->AbortAllTweens(*friendHudMessage);
  friendHudMessage->Find<CanvasGroup>()->SetAlpha(1);
  friendHudMessage->SetActive(true);
  // The award's own animation stands still while the message grows to 1.2 and shrinks back, 0.2 +
  // 0.2 = 0.4 in all. It goes on once the sequence is killed.
  animator->SetEnabled(false);
  Sequence()
      .Append(ScaleTo(*friendHudMessage, 1.2f, 0.2f))
      .Append(ScaleTo(*friendHudMessage, 1, 0.2f))
      .OnKilled(this, [this] { animator->SetEnabled(true); });
}

void FullScreenAwardView::OnAnimReadyToHide() {
  timer = Vestra::GameLoad::Instance->TimerManager->MakeTimer(TimeSpan::Seconds(HIDE_DELAY));
  timer->OnTimer.Add(this, &FullScreenAwardView::Hide);
  button->SetInteractable(true);
}

void FullScreenAwardView::Hide() {
  // Timer and tap can both arrive here. The first call sets the flag and goes on, and later ones
  // return, so the trigger is set once.
  if (std::exchange(isHiding, true)) return;
  StopWaiting();
  button->SetInteractable(false);
  animator->SetTrigger(HIDE);
}

void FullScreenAwardView::StopWaiting() {
  if (timer) timer->Cancel();
  // Both Hide and Destroy come through here. Emptying the reference makes the second pass find no
  // message, so the fade is not started twice.
  const Ref<SceneObject> thanks = std::exchange(friendHudMessage, {});
  if (!thanks) return;
  // The fade is tied to the message and not to this view, as the message belongs to the HUD and
  // the view may be destroyed before the fade ends.
  const Tween fading = FadeTo(*thanks->Find<CanvasGroup>(), 0, 0.4f).OnCompleted(thanks, [thanks] {
    thanks->SetActive(false);
  });
  TweenController::Instance->AddTween(fading, thanks);
}

void FullScreenAwardView::Destroy() {
  if (Object().IsDoomed()) return;
  Object().Destroy();
  OnDestroyed();
  // Covers a Destroy that comes without Hide before it: the timer must not call a view that is
  // gone, and the thanks must not stay on the screen.
  StopWaiting();
}

}  // namespace Ostrel
