/*
 * Lets the player try a decoration of an event's shop at its place in the garden, then buy it or
 * turn it down. SetView looks the decoration up once into target_, and both buttons work on that
 * target while isChoosing_ is true. Turning it down puts the saved look back. Buying pays, records
 * the decoration and a group reward it may have reached, saves, and then starts a coroutine that
 * closes the popup and plays the effects and dialogues.
 */
#include "lobby/events/shop/decoration_popup.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/dialogues/text_writer.h"
#include "lobby/events/shop/shop_popups.h"
#include "lobby/events/shop/shop_progress.h"
#include "lobby/events/story_waits.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_controller.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/map/map_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/presses.h"
#include "platform/draw/sprite.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/shop/goods.h"
#include "scene/localized_text.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(LobbyEventChangeObjectPopup) {
  BASE(BasePopup);
  FIELDS(_sliderLobbyEventShop, _uiItemLobbyEventShop, _textEffectPos, _goTutorial, _btnOK, _btnCancel,
         Text_TutorialDesc, priceIcon);
}

void LobbyEventChangeObjectPopup::Construct() {
  OnClickSoundAsObservable(*_btnOK).Subscribe(this, &LobbyEventChangeObjectPopup::OnPurchaseButtonClicked);
  OnClickSoundAsObservable(*_btnCancel).Subscribe(this, &LobbyEventChangeObjectPopup::OnCancelButtonClicked);
  // When a dialogue sweeps it away, what was only tried must not stay.
  View->OnHideStart.Add(this, [this] {
    // Cleared first, so that neither button does anything more once the popup is on its way out.
    isChoosing_ = false;
    TryHide(false);
  });
}

// --- Looking

void LobbyEventChangeObjectPopup::Open(const std::string& shopKey) {
  UIViewController::GetView<LobbyEventChangeObjectPopup>(ViewName, false)->SetView(shopKey);
}

// The first row that lists the decoration among its NeedLobbyObjects decides the look, and the
// position in that list is its index: with A, B and C in the list, B has look 1. If no row lists
// it, looks stays empty and look stays -1.
LobbyEventChangeObjectPopup::Target LobbyEventChangeObjectPopup::TargetOf(const std::string& shopKey) {
  Target target{.good = GDEDataManager::Get<GDELobbyEventShopData>(shopKey)};
  if (!FromName(target.good->LobbyEvent, target.event))
    Raise("there is no event {}", target.good->LobbyEvent);
  const GDELobbyObjectData& decoration = *target.good->LobbyObject;
  for (GDEChangeableObjectData& row : GDEDataManager::GetAllItems<GDEChangeableObjectData>()) {
    const auto found = std::ranges::find(row.NeedLobbyObjects, decoration.Key);
    if (found == row.NeedLobbyObjects.end()) continue;
    target.looks = row;
    target.look = static_cast<int>(found - row.NeedLobbyObjects.begin());
    break;
  }
  const auto object = MapController::Instance->GetChangeable(decoration.MapArea, decoration.ChangeableIndex);
  // The object is only kept if it has a picture for this look. The other methods take an empty
  // object to mean that there is nothing to show, flash or restore.
  if (object && target.looks && object->HasImageIdx(target.look)) target.object = object;
  return target;
}

// The order matters: ShowChoice hides the tutorial, which SetTutorialView may then show again, and
// target_ must be filled before the steps that read it.
void LobbyEventChangeObjectPopup::SetView(const std::string& key) {
  Publish(UIViewPush{View});
  target_ = TargetOf(key);
  _uiItemLobbyEventShop->SetView(DataLobbyEventShop(*target_.good));
  priceIcon->SetSprite(Sprite::Load("event_point_" + target_.good->LobbyEvent));
  _sliderLobbyEventShop->SetGroup(target_.good->GroupKey);
  _sliderLobbyEventShop->SetSlider(target_.event);
  ShowChoice(true);
  // Read before ShowTarget, which turns the garden on; otherwise cancelling could not bring back
  // the former state.
  wasGardenShown_ = CameraController::Instance->IsGardenShown.Get();
  ShowTarget();
  TryShow();
  SetTutorialView();
}

// While the player chooses, the item and the buttons are shown. Afterwards the group's progress
// slider takes their place, but only for goods that belong to a group.
void LobbyEventChangeObjectPopup::ShowChoice(bool isOpen) {
  isChoosing_ = isOpen;
  ShowIf(_uiItemLobbyEventShop, isOpen);
  ShowIf(std::vector{_btnOK, _btnCancel}, isOpen);
  ShowIf(_sliderLobbyEventShop, !isOpen && !target_.good->GroupKey.empty());
  ShowIf(_goTutorial, false);
}

void LobbyEventChangeObjectPopup::ShowTarget() const {
  if (!target_.object) return;
  CameraController::Instance->IsGardenShown.Set(true);
  CameraController::Instance->MoveTo(target_.object->Object());
  target_.object->TryChange(target_.look, false, target_.object->dataType, false,
                            target_.good->LobbyObject->Key);
  target_.object->TryFlashLoop(target_.look, true);
}

// A look saved in MapData is applied again. Without one the player has not changed this place yet,
// so the object itself rolls back what was tried.
void LobbyEventChangeObjectPopup::RestoreTarget() const {
  if (!target_.object) return;
  const auto saved = _userData->MapData->GetChangeable(target_.object->mapArea, target_.object->index);
  if (saved) return ChangeObjectController::ApplyChange(*target_.object, *saved, true);
  target_.object->Rollback(true);
}

void LobbyEventChangeObjectPopup::SetTutorialView() {
  if (!_lobbyEventManager->IsFreeTutorialShopItem(target_.good->Key)) return;
  ShowIf(_goTutorial, true);
  // The writer is made at the first tutorial and used again for later ones.
  if (!_textWriter) _textWriter = New<TextWriter>();
  const std::string words =
      AppUtils::I2Format("UILobbyEventChangeObject_Tutorial0_" + target_.good->LobbyEvent);
  _textWriter->StartWriter(*Text_TutorialDesc, words, 30);
}

void LobbyEventChangeObjectPopup::TryShow() {
  Show();
  Object().MoveLast();
  OnStartShow();
}

// May be called more than once: when the popup is no longer shown, it does nothing, so the view is
// popped once for each showing. With isChanged the new look stays in the garden; without it
// RestoreTarget undoes the trial.
void LobbyEventChangeObjectPopup::TryHide(bool isChanged) {
  if (!IsShown()) return;
  OnStartHide();
  if (target_.object) target_.object->TryFlashLoop(target_.look, false);
  if (!isChanged) RestoreTarget();
  Close();
  Publish(UIViewPop{View});
}

void LobbyEventChangeObjectPopup::OnCancelButtonClicked() {
  // The exchange lets only the first press through.
  if (!std::exchange(isChoosing_, false)) return;
  TryHide(false);
  CameraController::Instance->IsGardenShown.Set(wasGardenShown_);
  ShowPopup();
}

void LobbyEventChangeObjectPopup::ShowPopup() const {
  if (target_.event == LobbyEvent::Summer_0) UIViewController::ShowView("SummerCalendar", true);
  if (target_.event == LobbyEvent::Christmas_0)
    UIViewController::GetView<ChristmasShopPopup>(ChristmasShopPopup::ViewName)->TryShowAsync(false);
  if (target_.event == LobbyEvent::Halloween_0)
    UIViewController::GetView<HalloweenShopPopup>(HalloweenShopPopup::ViewName)->TryShowAsync(false);
}

// --- Buying

void LobbyEventChangeObjectPopup::OnPurchaseButtonClicked() {
  // When Pay refuses, nothing has changed and the player can still choose. PutUp records the
  // purchase before GrantRewardLevel asks for the level, and both are saved before the
  // celebration, which takes a while and can be cut short.
  if (!isChoosing_ || !Pay()) return;
  PutUp();
  const Ref<Level> reached = GrantRewardLevel();
  SaveEverywhere();
  Celebrate(target_, reached).OwnedBy(this);
  PlaySfx(SFX::xu_changjiande_zhizhu_anzhuang);
}

// A free tutorial item passes before the points are looked at and costs none. For the others the
// points are checked first, then taken, and a cost of 30 floats up as "-30".
bool LobbyEventChangeObjectPopup::Pay() {
  const GDELobbyEventShopData& good = *target_.good;
  if (_lobbyEventManager->IsFreeTutorialShopItem(good.Key)) return true;
  if (!EventShopGrid::CanAfford(good, "LobbyObject")) return false;
  _lobbyEventManager->UseEventPoint(good.LobbyEvent, good.Cost, good.Key,
                                    EventPointSpentCategory::Decorate_Lobby);
  _getEffectManager->ShowText_LobbyEvent("EffetcText_" + good.LobbyEvent, Format("-{}", good.Cost),
                                         _textEffectPos->Position(), false);
  return true;
}

void LobbyEventChangeObjectPopup::PutUp() {
  const GDELobbyEventShopData& good = *target_.good;
  _userData->LobbyEventLocal->PurchaseItem(good.LobbyEvent, good.Key);
  if (target_.object) {
    target_.object->TryFlashLoop(target_.look, false);
    target_.object->TryFlash(target_.look);
  }
  Publish(PurchaseLobbyObjectMsg{good.LobbyEvent, good.Key});
  // Without a row there is neither a key nor a valid look to save. The garden's object is not
  // needed here: the place comes from the tables, so the choice is saved even when the object is
  // lacking.
  if (!target_.looks) return;
  _userData->MapData->SetChangeable(good.LobbyObject->MapArea, good.LobbyObject->ChangeableIndex,
                                    target_.looks->Key, target_.look);
}

// Returns the level only when it is granted now, and nothing when none is reached or it was
// granted before. Celebrate relies on this to choose between the rewards and the next group's
// opening.
Ref<GDELobbyEventShopRewardData> LobbyEventChangeObjectPopup::GrantRewardLevel() {
  const GDELobbyEventShopData& good = *target_.good;
  const Ref<Level> level = _lobbyEventManager->IsShopRewardLevel(good.LobbyEvent, good.GroupKey);
  LobbyEventData& saved = *_userData->LobbyEventLocal->TryAddLobbyEventData(good.LobbyEvent);
  if (!level || saved.IsGetReward(good.GroupKey, level->Level)) return {};
  saved.AddGetReward(good.GroupKey, level->Level);
  // Stops at the shorter list, so an item without a count is not handed out here. Decorations are
  // left to ShowRewards, which marks them as chosen.
  for (std::size_t i = 0; i < std::min(level->ItemKey.size(), level->ItemCount.size()); ++i) {
    if (LobbyObjectController::IsLobbyObject(level->ItemKey[i])) continue;
    ShopDataUtils::TryGetItem(level->ItemKey[i], level->ItemCount[i],
                              AnalyticsController::EarnedBy::LobbyEventShopProgression);
  }
  return level;
}

// --- Afterwards

Task<> LobbyEventChangeObjectPopup::Celebrate(Target target, Ref<Level> reached) {
  // The target comes by value because target_ may already hold another decoration when this
  // resumes after a wait.
  co_await StartEffectAsync();
  TryHide(true);
  if (_userData->LobbyObjectData->IsNewObject(target.good->LobbyObject->Key)) {
    MarkChosen(target.good->LobbyObject->Key);
    co_await TryShowEffect(target);
  }
  if (!reached) {
    _lobbyEventManager->TryShowNextShopGroupOpenFX(target.event, target.good->GroupKey);
    co_return;
  }
  // The reward popup waits until the effects and dialogues are over, so that it does not cover
  // them.
  co_await Until([this] { return !IsShowingEffect; });
  ShowRewards(*reached);
}

// The popup stays open for 1.25 seconds in all, so that the player sees the slider move before it
// closes.
Task<> LobbyEventChangeObjectPopup::StartEffectAsync() {
  ShowChoice(false);
  co_await Seconds(0.25f);
  _sliderLobbyEventShop->UpdateSlider();
  co_await Seconds(1);
}

void LobbyEventChangeObjectPopup::MarkChosen(const std::string& lobbyObject) const {
  LobbyObjectDataLocal& owned = *_userData->LobbyObjectData;
  if (!owned.IsNewObject(lobbyObject)) return;
  owned.SelectObject(lobbyObject);
  owned.ChooseObject(lobbyObject);
}

// One celebration at a time: a second purchase waits here until the first has finished its
// effects.
Task<> LobbyEventChangeObjectPopup::TryShowEffect(Target target) {
  co_await Until([this] { return !IsShowingEffect; });
  IsShowingEffect = true;
  // Clears the flag on every way out, also when a step throws. If it stayed set, later
  // celebrations would wait forever.
  const Finally ends([this] { IsShowingEffect = false; });
  const std::string group = target.good->GroupKey;

  co_await _changeObjectManager->ShowEffect(target.good->LobbyObject, target.look);
  co_await _changeObjectManager->ShowGroupEffect(target.event, group);
  if (target.looks) co_await ChangeObjectController::TryShowDialogueAsync(target.looks, target.look);
  const auto header = LobbyEventController::GetShopGroupData(target.event, group);
  // The group's closing dialogue comes only when no decoration of the group is left to buy.
  if (header && _lobbyEventManager->GetPurchasableLobbyObjectCount(target.event, group) == 0)
    co_await StartDialogue(header->GroupCompleteDialogue);
  co_await WaitForDialogue();
  co_await _changeObjectManager->ShowEffectOff(target.good->LobbyObject, target.look);
}

// Only shows what GrantRewardLevel has already handed out, and marks new decorations as chosen.
void LobbyEventChangeObjectPopup::ShowRewards(const Level& level) {
  const auto rewards = New<RewardsInfoData>();
  for (std::size_t i = 0; i < level.ItemKey.size(); ++i) {
    const bool hasCount = i < level.ItemCount.size();
    // With three keys and two counts, the third is shown only if it is a decoration, and then as
    // one piece. Other items without a count were not granted either.
    if (!hasCount && !LobbyObjectController::IsLobbyObject(level.ItemKey[i])) continue;
    const int count = hasCount ? level.ItemCount[i] : 1;
    rewards->Add(ShopDataUtils::TryGetSprite(level.ItemKey[i], count), count);
    MarkChosen(level.ItemKey[i]);
  }
  const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward");
  // Owned by the reward popup, since this one is already closed and its end should not stop the
  // delayed showing.
  popup->SetViewDelayed(rewards, level.Level).OwnedBy(popup);
}

}  // namespace Vestra
