/*
 * Shows the bingo on the HUD as a button that follows the controller's status, and as a note with
 * the waiting time and the price of skipping it. Create builds the button from a prefab and calls
 * Init, which subscribes to the controller. From then on OnMainStatusChanged sets the whole look,
 * UpdateProgressIndicator decides on the mark, and ShowTooltipMessage speaks up. The note closes
 * when its timer ends or its button is clicked.
 */
#include "city/quests/bingo/bingo_button.h"

#include "city/config/languages/localization.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_window.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(BingoButton) {
  BASE(Component);
  FIELDS(tooltipMessageController, timer, progressIndicator, button, spinner, defaultImg, withTimeImg);
}

BingoButton& BingoButton::Create(SceneObject& parent) {
  const auto shop = BingoController::BingoShop();
  // The look is chosen once, here: a shop with the prefix "Gold" would load "GoldBingoButton", and
  // no shop gives "DefaultBingoButton".
  const auto made = ResourcesManagerExt::InstantiatePrefab<BingoButton>(
      *ResourcesManager::Instance,
      Format("Prefabs/UI/HUD/BingoButtons/{}BingoButton", shop ? shop->PrefabsPrefix : "Default"), &parent);
  made->Object().SetName("BingoButton");
  made->Init(static_cast<bool>(shop));
  return *made;
}

void BingoButton::Init(bool isBingoShop) {
  IsBingoShop = isBingoShop;
  BingoController& bingo = TheBingo();
  bingo.OnMainStatusChanged.Add(this, &BingoButton::OnMainStatusChanged);
  bingo.OnQuestReady.Add(this, [this](BingoQuest&, bool completed) {
    if (completed) ShowTooltipMessage(PROGRESS_TOOLTIP);
    UpdateProgressIndicator();
  });
  bingo.OnQuestStarted.Add(this, [this] {
    ShowTooltipMessage(NEW_TOOLTIP);
    UpdateProgressIndicator();
  });
  bingo.OnQuestsViewed.Add(this, &BingoButton::UpdateProgressIndicator);
  bingo.OnQuestFinished.Add(this, &BingoButton::UpdateProgressIndicator);
  // ShowTooltipMessage keeps silent while the bingo window is open, so a reward that still waits
  // is announced when it closes.
  TheWindows().OnWindowClosed.Add(this, [this](BaseWindow& window) {
    if (dynamic_cast<BingoWindow*>(&window) && TheBingo().MainBingoStatus() == MainBingoStatus::ReadyToReward)
      ShowTooltipMessage(BINGO_TOOLTIP);
  });
  // The event reports only later changes, so the present status is applied by hand.
  OnMainStatusChanged(bingo.MainBingoStatus());
}

void BingoButton::ClearMessageTooltips() {
  if (TheWindows().IsWindowOpen(BingoWindow::CurrentPath())) return tooltipMessageController->ClearAll();
  tooltipMessageController->ClearActive(true);
}

void BingoButton::OnMainStatusChanged(MainBingoStatus status) {
  using enum MainBingoStatus;
  button->SetInteractable(status != UpdatingData);
  spinner->SetActive(status == UpdatingData);
  if (status == Choosing) ShowTooltipMessage(NEW_TOOLTIP);
  if (status == ReadyToReward) {
    // Old messages go first; cleared afterwards, the new one would go with them.
    tooltipMessageController->ClearAll();
    ShowTooltipMessage(BINGO_TOOLTIP);
  }
  UpdateProgressIndicator();
  timer->Object().SetActive(status == Waiting);
  withTimeImg->SetActive(status == Waiting);
  defaultImg->SetActive(status != Waiting);
  // The timer is dereferenced only while waiting, so the other statuses may leave it empty.
  if (status == Waiting) timer->SetTimer(*TheBingo().Timer);
}

void BingoButton::UpdateProgressIndicator() {
  using enum MainBingoStatus;
  const BingoController& bingo = TheBingo();
  const MainBingoStatus status = bingo.MainBingoStatus();
  // Waiting hides the mark whatever else holds. While updating, for example, it shows only if
  // quests are unviewed or completed.
  progressIndicator->SetActive(status != Waiting && (status == Choosing || status == ReadyToReward ||
                                                     !bingo.QuestsViewed() || bingo.HaveCompletedQuests()));
}

void BingoButton::ShowTooltipMessage(std::string_view key) {
  // The sound is held back together with the message.
  if (TheTutorials().IsActive() || TheWindows().IsWindowInQueueOrOpen(BingoWindow::CurrentPath())) return;
  tooltipMessageController->Show({Localization::Loc(key), {this, [] { TheBingo().ShowWindow(); }}});
  CityAudioController::Instance->PlaySound(AudioClipType::QuestNew);
}

// --- HUDBingoWaitingObject

DESCRIBE(HUDBingoWaitingObject) {
  BASE(TooltipPanel);
  FIELDS(Cost, TimerBehaviour);
  OPERATIONS(OnSpeedUpClick);
}

HUDBingoWaitingObject& HUDBingoWaitingObject::Create(Vestra::TimerManager::IReadOnlyTimer& timer,
                                                     SceneObject& openButton) {
  const auto note = ResourcesManagerExt::InstantiatePrefab<HUDBingoWaitingObject>(
      *ResourcesManager::Instance, PATH, &UIController::Instance->UI());
  note->Init(timer, openButton);
  // Set after Init, which may move the note under the HUD's button layout; an anchored position
  // counts from the parent.
  RectTransform::Of(note->Object()).SetAnchoredPosition({180, 0});
  return *note;
}

void HUDBingoWaitingObject::Init(Vestra::TimerManager::IReadOnlyTimer& timer, SceneObject& openButton) {
  // This is the base's Init, visible only through the using declaration in the class; the overload
  // here would otherwise hide it.
  Init(OpenButtons{openButton});
  if (const auto* hud = OwnHud()) Object().SetParent(&*hud->bingoButtonLayout, Keep::Local);
  TimerBehaviour->SetTimer(timer);
  timer.OnTimer.Add(this, &TooltipPanel::Close);
  // Worked out once, so the price shown does not fall as the time runs down.
  Cost->SetText(Localization::LocNumber(BingoController::SpeedUpCost(timer)));
  CityAudioController::Instance->PlaySound(AudioClipType::BuildingSpeedUpOpen);
}

void HUDBingoWaitingObject::OnSpeedUpClick() {
  // The wait may have ended while the note was open; then the click only closes it.
  if (TheBingo().MainBingoStatus() == MainBingoStatus::Waiting) TheBingo().SpeedUpGetTable();
  Close();
}

}  // namespace Ostrel
