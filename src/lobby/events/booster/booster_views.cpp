/*
 * Shows how many beds of the flower garden hold an event's flower, and leads the player to the
 * garden to plant more. BedsWith gives the number to both the bar and the popup. The bar counts
 * again when it is enabled, when the garden changes and when the booster's popup closes. The popup
 * compares the number with the one saved at its last showing, plays the difference mark by mark
 * and then saves the new one.
 */
#include "lobby/events/booster/booster_views.h"

#include "core/reactive/click_streams.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/map_controller.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/text_binding.h"
#include "ui/game_messages.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(LobbyEventChangeableItemView) {
  BASE(Component);
  FIELDS(img_IsAchieved);
}
DESCRIBE(LobbyEventChangeableSliderView) {
  BASE(Component);
  FIELDS(_lobbyEvent, _goList, _uiShiny, _textCount, _goCleared);
}
DESCRIBE(LobbyEventChangeablePopup) {
  BASE(BasePopup);
  FIELDS(_lobbyEvent, _uiItemLobbyEventChangeables, _btnPlay, _btnInfo, _goBoosterOn, _textButton);
}
DESCRIBE(HalloweenBoosterPopup) { BASE(LobbyEventChangeablePopup); }
DESCRIBE(ChristmasBoosterPopup) { BASE(LobbyEventChangeablePopup); }
DESCRIBE(LobbyEventChangeablesButton) { BASE(LobbyEventButton); }

namespace {

// Beds are numbered from 0 to 10. The popup's marks are counted by their own list, so the two must
// be kept in step.
constexpr int beds = 11;
constexpr const char* flowerGarden = "FlowerGardenCustom";

// Empty for an event without a booster. Its help page is "Tutorial" and this.
std::string BoosterViewOf(LobbyEvent event) {
  if (event == LobbyEvent::Halloween_0) return "HalloweenBooster";
  if (event == LobbyEvent::Christmas_0) return "ChristmasBooster";
  return event == LobbyEvent::Spring_0 ? "SpringBooster" : "";
}

std::string FlowerOf(LobbyEvent event) {
  const auto row = LobbyEventController::GetEventData(event);
  return row ? row->FlowerItemKey : "";
}

int BedsWith(const ChangeObjectController& garden, std::string_view flower) {
  int count = 0;
  // The check counts as 0 or 1, so the sum is the number of matching beds.
  for (int bed = 0; bed < beds; ++bed) count += garden.IsObjectItem(flowerGarden, bed, flower);
  return count;
}

}  // namespace

// --- A mark

void LobbyEventChangeableItemView::SetOnOff(bool onOff) {
  CurrentOnOff = onOff;
  img_IsAchieved[0]->SetActive(!onOff);
  img_IsAchieved[1]->SetActive(onOff);
  InitScale();
  // A fade that was cut short would leave the picture half transparent, so its tweens are stopped
  // and the alpha is set outright.
  for (const auto& image : img_IsAchieved[1]->FindAllBelow<Image>(Inactive::Include)) {
    StopTweens(image);
    image->SetAlpha(onOff ? 1 : 0);
  }
}

Task<> LobbyEventChangeableItemView::SetOnOff_FX(bool onOff) {
  CurrentOnOff = onOff;
  const ObjectRef blooming = img_IsAchieved[1];
  InitScale();
  // Both pictures stay visible during the change, so that the blooming one fades over the empty
  // one; SetOnOff hides the spare one at the end.
  ShowIf(img_IsAchieved, true);
  // Blooming shrinks from 1.2 to 1 while it fades in; withering grows from 1 to 1.2 while it fades
  // out.
  if (onOff) blooming->SetLocalScale(Vector3::One * 1.2f);
  FadeOnPicture(onOff ? 1 : 0, 0.2f);
  co_await ScaleTo(*blooming, onOff ? 1 : 1.2f, 0.4f).Ended();
  // Reads the field and not the argument, so a state set during the wait is the one that stays.
  SetOnOff(CurrentOnOff);
}

Task<> LobbyEventChangeableItemView::SetImages(int index) {
  co_await ScaleTo(*img_IsAchieved.at(index), 1.2f, 0.25f).Ended();
  co_await ScaleTo(*img_IsAchieved.at(index), 1, 0.25f).Ended();
}

// Stops the scaling as well as resetting it, or a running tween would overwrite the size again.
// OnDisable relies on this to leave no swollen picture behind.
void LobbyEventChangeableItemView::InitScale() const {
  for (const ObjectRef& picture : img_IsAchieved) {
    if (!picture) continue;
    StopTweens(picture);
    picture->SetLocalScale(Vector3::One);
  }
}

void LobbyEventChangeableItemView::FadeOnPicture(float alpha, float seconds) const {
  for (const auto& image : img_IsAchieved[1]->FindAllBelow<Image>(Inactive::Include))
    FadeTo(*image, alpha, seconds);
}

// --- The bar

void LobbyEventChangeableSliderView::OnWake() {
  const auto planted = Receive<ChangeLobbyObjectMsg>().Filter(
      [](const ChangeLobbyObjectMsg& change) { return change.AreaKey == flowerGarden; });
  // The view's name is worked out once, on waking, and kept in the filter.
  const auto closed = Receive<UIViewPop>().Filter(
      [view = BoosterViewOf(_lobbyEvent)](const UIViewPop& pop) { return pop.View->ViewName() == view; });
  Merge(planted.Signal(), closed.Signal()).Subscribe(this, &LobbyEventChangeableSliderView::SetSlider);
}

void LobbyEventChangeableSliderView::SetSlider() {
  const int count = BedsWith(*_changeObjectManager, FlowerOf(_lobbyEvent));
  const bool isFinished = count == beds;
  // The cast keeps the fraction: 4 beds of 11 give about 0.36, where whole numbers would give 0
  // until the last bed.
  Object().Find<Slider>()->SetValue(static_cast<float>(count) / beds);
  ShowIf(_goList, isFinished);
  if (_uiShiny) _uiShiny->SetEnabled(isFinished);
  if (_textCount) _textCount->SetText(Format("{}/{}", count, beds));
  ShowIf(_goCleared, isFinished);
  // The number makes way for the cleared sign, but stays at 11/11 where there is no such sign.
  ShowIf(_textCount, !_goCleared || !isFinished);
}

// --- The popup

void LobbyEventChangeablePopup::Construct() {
  // Either button may be absent. The play button is connected first because the check for the
  // other one leaves the method.
  if (_btnPlay)
    OnClickSoundAsObservable(*_btnPlay).Subscribe(this, &LobbyEventChangeablePopup::OnPlayButtonClicked);
  if (!_btnInfo) return;
  OnClickSoundAsObservable(*_btnInfo).Subscribe(
      this, [this] { UIViewController::ShowView("Tutorial" + BoosterViewOf(_lobbyEvent)); });
}

std::string LobbyEventChangeablePopup::FlowerKey() const { return FlowerOf(_lobbyEvent); }
int LobbyEventChangeablePopup::GetAchieveCount() const {
  return BedsWith(*_changeObjectManager, FlowerKey());
}

void LobbyEventChangeablePopup::OnStartShow() {
  BasePopup::OnStartShow();
  const int count = GetAchieveCount();
  AppUtils::I2Format(_textButton, count == beds ? "Text_BeingApplied" : "Text_Decorate");
  ShowIf(_goBoosterOn, count == beds);
  const int shownLast = TheSave().LobbyEventLocal->GetFlowerCount(NameOf(_lobbyEvent));
  StartChangeCountEffect(shownLast, count).OwnedBy(this);
}

Task<> LobbyEventChangeablePopup::StartChangeCountEffect(int before, int after) {
  const auto marks = _uiItemLobbyEventChangeables;
  const int count = static_cast<int>(marks.size());
  // Puts the marks back to the state the player saw last, so that the loop below has a difference
  // to play.
  for (int i = 0; i < count; ++i) marks[i]->SetOnOff(i < before);
  for (int step = 0; step < count; ++step) {
    // Gains run from the front and losses from the back: from 3 to 5, marks 3 and 4 bloom in turn;
    // from 5 to 3, mark 4 withers before mark 3.
    const int i = before < after ? step : count - 1 - step;
    // Marks that are already right are passed over without a wait, so only changes cost 0.1
    // seconds each.
    if (marks[i]->CurrentOnOff == (i < after)) continue;
    co_await Seconds(0.1f);
    marks[i]->SetOnOff_FX(i < after).OwnedBy(marks[i]);
  }
  // Saved after the last mark has started; a run that is stopped earlier leaves the old number,
  // and the next showing plays the change again.
  TheSave().LobbyEventLocal->SetFlowerCount(LobbyEventKey(_lobbyEvent), after);
}

// The city covers the garden, so closing alone would not show the beds.
void LobbyEventChangeablePopup::OnPlayButtonClicked() {
  Close();
  // The middle bed, 11 / 2 = 5, so that the camera stands over the centre of the row.
  const auto bed = MapController::Instance->GetChangeableTransform(flowerGarden, beds / 2);
  // With all beds in bloom there is nothing left to plant, so the popup just closes and the camera
  // stays.
  if (!bed || GetAchieveCount() == beds) return;
  CameraController::Instance->IsGardenShown.Set(true);
  CameraController::Instance->MoveTo(bed);
}

void HalloweenBoosterPopup::OnStartShow() {
  LobbyEventChangeablePopup::OnStartShow();
  GameSoundController::Instance->PlayBGM(BGM::xu_wanshengjie_tanchu_huanxing);
}

void HalloweenBoosterPopup::OnStartHide() {
  BasePopup::OnStartHide();
  GameSoundController::Instance->PlayBGM();
}

// --- The button

bool LobbyEventChangeablesButton::CantEnable() {
  // The button needs both: points can still be earned, and the quest that restores the beds is
  // done.
  return !LobbyEventController::CanEarnEventPoint(_lobbyEvent) ||
         !LobbyEventController::AreCompleted({FlowerGardenQuest});
}

DateTime LobbyEventChangeablesButton::GetEndTime() {
  return LobbyEventController::GetEventData(_lobbyEvent)->GetPointEndDate();
}

void LobbyEventChangeablesButton::OnButtonClicked() {
  // An event without a booster has an empty name, and a tap on its button then does nothing.
  if (const std::string view = BoosterViewOf(_lobbyEvent); !view.empty()) UIViewController::ShowView(view);
}

}  // namespace Vestra
