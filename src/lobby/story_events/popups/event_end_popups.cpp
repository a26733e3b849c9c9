/*
 * Ends a story event in one of two ways and pays for it. When time is up, the failed popup offers
 * more of it; a player who declines is paid the first level's rewards at once, and a second popup
 * then only shows them. When the story is told to its end, the reward popup shows the last level's
 * rewards, pays them on the button and may play a scene, whose clips call back through the
 * animator components. In both cases FinishEvent pays before the event is closed, and the flying
 * rewards are only for show.
 */
#include "lobby/story_events/popups/event_end_popups.h"

#include "lobby/events/lobby_event_controller.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/presses.h"
#include "merge/shop/island/island_popups.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/localized_text.h"
#include "ui/popups/dialog_popups.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;
using namespace AnalyticsController;
using AppUtils::I2Format;

DESCRIBE(EventFailedPopup) {
  BASE(BasePopup);
  FIELDS(_btnHide, shopItems, _targetKeys);
}
DESCRIBE(EventCityManFailedPopup) { BASE(EventFailedPopup); }
DESCRIBE(EventFortressFailedPopup) { BASE(EventFailedPopup); }
DESCRIBE(EventRewardPopup) {
  BASE(BasePopup);
  FIELDS(_localEvent, _uiItemRewardViews, _btnGetReward);
}
DESCRIBE(EventFailRewardPopup) { BASE(EventRewardPopup); }
DESCRIBE(EventSuccessRewardPopup) {
  BASE(EventRewardPopup);
  FIELDS(_btnHide, _goContent, _goBG, _goNew, _textTitle, _textDesc, _animatorScene);
}
DESCRIBE(EventCityManRewardPopup) { BASE(EventSuccessRewardPopup); }
DESCRIBE(EventFortressRewardPopup) {
  BASE(EventSuccessRewardPopup);
  OPERATIONS(SetEffectingOff);
}
DESCRIBE(EventCityManAnimator) {
  BASE(Component);
  OPERATIONS(OnSceneEnd, OnAnimateEnd);
}
// The clips call these methods, so a rename here has to be followed in the clips.
DESCRIBE(EventFortressAnimator) {
  BASE(Component);
  OPERATIONS(OnSceneEnd, OnAnimateEnd, SetEffectingOff);
}
DESCRIBE(TutorialEventStartPopup) {
  BASE(BasePopup);
  FIELDS(_localEvent, _textLevel, _textDescription);
}

// --- Time is up

constexpr std::string_view failedEventKey = "CityMan";  // the analytics know no other

using Rewards = std::vector<RewardItemInfo>;

// GiveUp pays by this level and EventFailRewardPopup shows by it, so both have to use the same
// one.
constexpr int consolationLevel = 1;

// Reward and RewardCount are parallel lists: entry i of one belongs to entry i of the other, and
// at() throws if the counts run short. The row is used without a test, so the event and level must
// exist in the table.
static Rewards RewardsOf(std::string_view event, int level) {
  const GDELocalEventLevelData& row = *EventLevelData::GetData(event, level);
  Rewards rewards;
  for (std::size_t i = 0; i < row.Reward.size(); ++i)
    rewards.emplace_back(row.Reward[i], row.RewardCount.at(i));
  return rewards;
}

// The end of an event saves what it has paid. Whoever shows the rewards afterwards may never get to it.
static void FinishEvent(LocalEventController& events, const Rewards& rewards) {
  // Paid first, and with no wait before the event is closed, so the two steps cannot be torn apart
  // by a popup that goes away.
  for (const RewardItemInfo& reward : rewards) reward.GetReward(EarnedBy::ETC);
  events.CheckEventFinished();
}

void EventFailedPopup::Construct() {
  _btnHide->OnClick.Add(this, &EventFailedPopup::OnTryHideButtonClicked);
  // Button i stands for _targetKeys[i] and for buttons[i] in OnPurchaseButtonClicked, so the three
  // lists must keep the same order.
  for (int index = 0; index < std::ssize(shopItems); ++index)
    shopItems[index]->GetPurchaseButton()->OnClick.Add(
        this, [this, index] { OnPurchaseButtonClicked(index).OwnedBy(this); });
}

void EventFailedPopup::OnStartShow() {
  // Counts as closed without a purchase until an offer is pressed; OnStartHide logs whatever
  // stands here last.
  _cityEventButton = CityEventButton::CLOSE;
  ResetShopItems();
  SetShopItems();
  BasePopup::OnStartShow();
}

void EventFailedPopup::OnStartHide() {
  BasePopup::OnStartHide();
  LogEvent_CITYEVENT_ENDPOPUP(failedEventKey, _cityEventButton);
}

// Each offer can be bought once in a run.
void EventFailedPopup::ResetShopItems() {
  // The tab is found through the first offer, so the others have to lie on the same tab.
  ShopItemDailyCollection& tab = *userData_->Shop->GetDailyItems(DataShop::EntryOf(_targetKeys.at(0)).TabID);
  const DateTime end = _localEventManager->Saved().EndTime.Get();
  // exchange stores the new end and hands back the old one. Shown again with the same end, the
  // popup leaves the counts alone; a later end clears them. With day 5 stored and day 9 as the new
  // end, 5 >= 9 fails and the loop runs.
  if (std::exchange(tab.End, end) >= end) return;
  for (const auto& [key, bought] : tab.Items) {
    // Keys without a row in the table are passed over, and so are offers that lack TimeRefresh.
    if (const auto offer = DataShop::GetData(key); offer && offer->Has(SaleType::TimeRefresh))
      bought->ResetPurchaseCount();
  }
}

void EventFailedPopup::SetShopItems() {
  ShowEach(shopItems, _targetKeys, [](ShopItemView& view, const std::string& key) {
    view.SetView(DataShop::EntryOf(key));
    view.SetButtonEnable(false);
  });
  // The buy buttons stay off for the first half second of each showing, so a hasty tap buys
  // nothing.
  InSeconds(0.5f, this, [this] {
    for (const auto& view : shopItems) view->SetButtonEnable(true);
  });
}

Task<> EventFailedPopup::OnPurchaseButtonClicked(int index) {
  static constexpr CityEventButton buttons[] = {CityEventButton::ADS, CityEventButton::Oneday,
                                                CityEventButton::Threeday};
  PlayClick();
  _cityEventButton = buttons[index];
  const BaseShopData offer = DataShop::EntryOf(_targetKeys.at(index));
  // When TryPurchase gives false, the popup stays open with its offers and nothing below runs.
  if (!co_await _shopManager->TryPurchase(offer, View->ViewName())) co_return;
  LobbyEventController::Instance->ShowEventPointAddFX(
      offer.LobbyEventPoint, offer.InAppKey, shopItems[index]->GetPurchaseButton()->Object().Position(),
      EventPointEarnedCategory::Shop);
  shopItems[index]->SetButtonEnable(false);
  Close();  // unless another purchase did
  SaveEverywhere();
}

void EventFailedPopup::OnTryHideButtonClicked() {
  if (!IsShown()) return;
  PlayClick();
  // With nothing left to buy there is nothing to ask, so the popup hides and gives up straight
  // away. Otherwise a second dialog asks first: one answer only logs and leaves this popup open,
  // the other hides it and gives up.
  if (std::ranges::none_of(
          _targetKeys, [&](const std::string& key) { return _shopManager->GetPurchasableCount(key) > 0; })) {
    Hide();
    return GiveUp();
  }
  const auto stays = [] { LogEvent_CITYEVEMT_ONCEPOPUP(failedEventKey, CityEventOncePopup::GREEN); };
  UIViewController::GetView<RequestPopup>("Request")->DialogForgetNo(
      "UIEventCityManFailedSecond_Desc", "UIEventCityManFailedSecond_Title", "Popup_btn_BacktoGame",
      "Dialog_OK", {this, stays}, {this, [this] {
                                     LogEvent_CITYEVEMT_ONCEPOPUP(failedEventKey, CityEventOncePopup::RED);
                                     PlayClick();
                                     HideForce();
                                     GiveUp();
                                   }});
}

// Both ways of declining end here. Unless a reward is due, nothing is paid and no consolation is
// shown.
void EventFailedPopup::GiveUp() {
  if (!_localEventManager->Saved().CheckGetReward()) return;
  // The rewards are looked up by the present key before FinishEvent runs, as the key may be gone
  // once the event is finished.
  FinishEvent(*_localEventManager, RewardsOf(_localEventManager->Key().Get(), consolationLevel));
  UIViewController::ShowView(consolationView_);
}

// --- Rewards

void EventRewardPopup::Construct() {
  _btnGetReward->OnClick.Add(this, [this] {
    // The flag goes up before anything is paid, so only the first tap after ShowRewardsOf counts
    // and a second one cannot pay again.
    if (std::exchange(isTaken_, true)) return;
    PlayClick();
    OnGetRewardButtonClicked();
  });
}

void EventRewardPopup::ShowRewardsOf(int level) {
  isTaken_ = false;
  _rewardItemDatas = RewardsOf(EventKey(), level);
  ShowEach(_uiItemRewardViews, _rewardItemDatas,
           [](auto& view, const RewardItemInfo& reward) { view.SetView(reward); });
}

void EventRewardPopup::FlyRewards() const {
  for (const auto& view : _uiItemRewardViews) {
    if (view->IsActive()) view->GetEffect();
  }
}

void EventFailRewardPopup::OnStartShow() {
  ShowRewardsOf(consolationLevel);
  BasePopup::OnStartShow();
}

// Nothing is paid here: GiveUp paid the same rewards before it opened this popup.
void EventFailRewardPopup::OnGetRewardButtonClicked() {
  FlyRewards();
  Hide();
}

// --- The story's end

void EventSuccessRewardPopup::Construct() {
  EventRewardPopup::Construct();
  // The hide button is optional; a popup without one skips the hookup.
  if (!_btnHide) return;
  _btnHide->OnClick.Add(this, [this] {
    if (CanHide()) Hide();
  });
}

bool EventSuccessRewardPopup::IsNew() const {
  // New means that the saved level for this event is below the table's last one: with 10 levels, a
  // saved 7 is new and a saved 10 is not.
  return _localEventManager->Saved().GetReachMaxLevel(EventKey()) < EventLevelData::GetMaxLevel(EventKey());
}

void EventSuccessRewardPopup::OnStartShow() {
  _isEffecting = false;
  _animatorScene->Object().SetActive(false);
  // It also comes back from under another popup, and the prize may have been taken by then.
  const bool isDue = _localEventManager->Saved().CheckEventKey(_localEvent);
  ContentOnOff(isDue);
  BasePopup::OnStartShow();
  if (!isDue) {
    // Hiding waits a frame, since the popup is still in the middle of being shown.
    InNextFrame(this, [this] { Hide(); });
    return;
  }
  ShowRewardsOf(EventLevelData::GetMaxLevel(EventKey()));
  _goNew->SetActive(IsNew());
  SetText(IsNew());
}

void EventSuccessRewardPopup::OnStartHide() {
  BasePopup::OnStartHide();
  // A scene that is still on may have silenced the music in PlayScene, so it is started again. The
  // test has to come before the object is switched off, or it would find nothing.
  if (_animatorScene->IsActive()) GameSoundController::Instance->PlayBGM();
  _animatorScene->Object().SetActive(false);
}

void EventSuccessRewardPopup::ContentOnOff(bool onOff) {
  _goContent->SetActive(onOff);
  _goBG->SetActive(onOff);
}

void EventSuccessRewardPopup::SetText(bool isNew) {
  _textTitle->SetText(I2Format(isNew ? "UIEventCityManReward_NewTitle" : "UIEventCityManReward_Title"));
  _textDesc->SetText(I2Format(isNew ? "UIEventCityManReward_NewDesc0" : "UIEventCityManReward_Desc0"));
}

void EventSuccessRewardPopup::OnGetRewardButtonClicked() {
  LogEvent_CITYEVENT_ENDLOG(EventKey());
  // Asked before FinishEvent, while the saved progress is still what the popup showed. The
  // fortress plays its scene at every ending, the city man only at a new one.
  const bool hasScene = IsNew() || _localEvent == LocalEvent::Fortress;
  FinishEvent(*_localEventManager, _rewardItemDatas);
  FlyRewards();
  if (!hasScene) return Hide();
  ShowFX().OwnedBy(TiesWhileActive());
}

// The trigger is taken by value, so the coroutine owns its text across the wait. The task ends
// with the sound, not with the scene; the calls from the clip do the rest.
Task<> EventSuccessRewardPopup::PlayScene(std::string trigger, float untilSound, SFX sound) {
  _animatorScene->Object().SetActive(true);
  _animatorScene->SetTrigger(trigger);
  GameSoundController::StopAllBGM();
  co_await Seconds(untilSound);
  PlaySfx(sound);
}

Task<> EventCityManRewardPopup::ShowFX() { return PlayScene("FX_airplane", 1, SFX::xu_feiji_changjing); }

// The content goes at once, the scene starts after 0.8 s and its sound 0.32 s later, so 1.12 s
// after the tap. Hiding is blocked from the start until SetEffectingOff is called.
Task<> EventFortressRewardPopup::ShowFX() {
  ContentOnOff(false);
  _isEffecting = true;
  co_await Seconds(0.8f);
  co_await PlayScene("FX_Fortress", 0.32f, SFX::xu_bei_baolei_guochangdonghua);
}

// Takes the content away so that it does not show again behind the ending scene, and brings back
// the music that PlayScene stopped. The city man's content is still on until this point.
static void EndScene(const Component& scene) {
  scene.Object().FindAbove<EventSuccessRewardPopup>()->ContentOnOff(false);
  GameSoundController::Instance->PlayBGM();
}

void EventCityManAnimator::OnSceneEnd() { EndScene(*this); }
void EventCityManAnimator::OnAnimateEnd() { Object().FindAbove<EventSuccessRewardPopup>()->HideForce(); }
void EventFortressAnimator::OnSceneEnd() { EndScene(*this); }

// --- Before it begins

void TutorialEventStartPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const bool isCityMan = _localEvent == LocalEvent::CityMan;
  // The quest row is used without a test, so both ids must exist in the table. An event other than
  // CityMan is treated as the fortress.
  const int level = QuestData::GetData(isCityMan ? 23999 : 67999)->NeedLevel;
  _textLevel->SetText(std::to_string(level));
  _textDescription->SetText(
      I2Format(isCityMan ? "Desc_Tutorial_CitymanOpen1" : "Desc_Tutorial_FortressOpen1", level));
}

}  // namespace Vestra
