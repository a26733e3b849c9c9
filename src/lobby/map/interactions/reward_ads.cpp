#include "lobby/map/interactions/reward_ads.h"

#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/text_view.h"
#include "lobby/map/map_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/shop/shop_controller.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "savedata/counters/app_event_data_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/chance.h"
#include "scene/game_time.h"
#include "scene/helpers/collections.h"
#include "scene/scene_game.h"
#include "scene/wrong_clock.h"
#include "telemetry/analytics/events/ad_events.h"

namespace Vestra {

using namespace platform;
using AnalyticsController::RewardAdsType;

DESCRIBE(RewardAdsInteractionObj) {
  BASE(ShopInteractionObj);
  FIELDS(mapKey);
}

// --- One place

void RewardAdsInteractionObj::OnWake() {
  Object().SetLocalScale({});
  Object().SetActive(false);
}

void RewardAdsInteractionObj::StartShow() {
  SetOnOff(true);
  if (stay_) stay_->Stop();
  stay_ = LeaveInTime().OwnedBy(this);
}

// Not in the middle of its film, which would go unpaid.
Task<> RewardAdsInteractionObj::LeaveInTime() {
  co_await Seconds(60.0f * static_cast<float>(ShopSetting("LobbyInteractionAD_ChangeTime")));
  co_await Until([&] { return !isWatching_; });
  Leave();
}

void RewardAdsInteractionObj::Leave() {
  SetOnOff(false);
  sendAppEvent = false;
  view_.Leave();
  MapObjInteraction::Publish(MapObjType::RewardAds, mapKey);
}

void RewardAdsInteractionObj::SetOnOff(bool value) {
  if (std::exchange(isOnOff, value) == value) return;
  StopTweens(Object());
  Object().SetActive(true);
  Sequence()
      .Append(ScaleTo(Object(), 1.2f, 0.25f))
      .Append(ScaleTo(Object(), value ? 1.0f : 0.0f, 0.25f))
      .AppendCall(this, [this] { Object().SetActive(isOnOff); });
}

void RewardAdsInteractionObj::OnFixedStep() {
  if (!isOnOff || !view_.Follow(*this) || !view_.IsView.Get() || std::exchange(sendAppEvent, true)) return;
  TheSave().AppEventData->LobbyRewardAds_AddExposeCount();
  AnalyticsController::LogEvent_LOBBY_AD_ICON_EXPOSED();
}

Task<bool> RewardAdsInteractionObj::InteractableFuncAsync() {
  if (!isOnOff) co_return false;
  isWatching_ = true;
  const Finally over([this] { isWatching_ = false; });
  co_return co_await ShopController::Instance->CheckCanPurchase(
      PurchaseType::AD, 0, {std::string(NameOf(RewardAdsType::Lobby_Ads))});
}

void RewardAdsInteractionObj::OnClicked() {
  if (!isOnOff) return;
  stay_->Stop();
  UserData& save = TheSave();
  ShopController::Instance->DeductCost(PurchaseType::AD, 0, {});
  const auto [item, count] = ShopController::Instance->JustProvideItems(targetKey);
  save.Shop->AddPurchaseCount(targetKey);
  save.AppEventData->LobbyRewardAds_AddClickCount();
  SaveEverywhere();
  if (const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward"))
    popup->SetView(New<RewardsInfoData>(item, count));
  AnalyticsController::LogEvent_LOBBY_AD_ICON_EXPOSED();
  AnalyticsController::LogEvent_REWARD_AD_WATCHING_COMPLETED(RewardAdsType::Lobby_Ads, item, count);
  FloatUp(count);
  Leave();
}

void RewardAdsInteractionObj::FloatUp(int count) {
  const Ref<SceneGame> root = SceneGame::Instance();
  const auto text = root->gamePools->Spawn<TextView>("TextView", true, &root->SceneGameCanvas->Object());
  if (!text) return;
  text->Object().SetPosition(Object().Position());
  text->SetText(Format("x{}", count), 2).OwnedBy(text);
}

// --- All of them

RewardAdsSchedule::RewardAdsSchedule(MapController& map) : map_(map) {}

Task<> RewardAdsSchedule::Init_InteractionAsync() {
  appearableMaxCount = ShopSetting("LobbyInteractionAD_AppearableCount");
  dailyMaxCount = ShopSetting("LobbyInteractionAD_DailyMaxCount");
  co_await WaitUntilCleared(ShopSetting("LobbyInteractionAD_AppearQuest"));
  co_await StartCheckInteraction();
}

Task<> RewardAdsSchedule::StartCheckInteraction() {
  co_await Seconds(1.4f);
  co_await DialogueController::WaitUntilFinished();
  BeginDay();
  TimeUtil::IntervalDay().Subscribe(this, [this] { BeginDay(); });
  MapObjInteraction::Receive(MapObjType::RewardAds).Subscribe(this, [this](const MapObjInteraction& ended) {
    UpdateRewardInteraction(ended.data).OwnedBy(this);
  });
}

void RewardAdsSchedule::BeginDay() {
  ShopLocal& shop = *TheSave().Shop;
  shop.SetEndTime(ShopInteractionObj::AdsKey,
                  AppUtils::NoFurtherAhead(shop.GetEndTime(ShopInteractionObj::AdsKey)));
  if (AppUtils::GetFlooredDiffDays(shop.GetEndTime(ShopInteractionObj::AdsKey)) >= 1) {
    shop.SetEndTime(ShopInteractionObj::AdsKey, AppUtils::GetGameTime());
    shop.SetPurchaseCount(ShopInteractionObj::AdsKey, 0);
  }
  UpdateRewardInteraction();
}

int RewardAdsSchedule::LeftToday() const {
  return dailyMaxCount - TheSave().Shop->GetPurchaseCount(ShopInteractionObj::AdsKey) - Shown();
}

void RewardAdsSchedule::UpdateRewardInteraction() {
  const int most = std::min(appearableMaxCount - Shown(), LeftToday());
  if (most < 1) return;
  const Areas quest = GetCurrentQuestAreas();
  for (int appearableCount = AppUtils::RandomRange(1, most + 1); appearableCount > 0; --appearableCount)
    AddItem(quest);
}

Task<> RewardAdsSchedule::UpdateRewardInteraction(std::string map) {
  std::erase(currentAdsInteractionArea, map);
  const Areas quest = GetCurrentQuestAreas();
  co_await Seconds(static_cast<float>(ShopSetting("LobbyInteractionAD_CoolTime")));
  const auto atOrders = std::ranges::count_if(currentAdsInteractionArea,
                                              [&](const std::string& area) { return Contains(quest, area); });
  const int count =
      AppUtils::RandomItem(Replacements(Shown(), static_cast<int>(atOrders), appearableMaxCount));
  for (int added = 0; added < count && LeftToday() > 0 && Shown() < appearableMaxCount; ++added)
    AddItem(quest);
}

std::vector<int> RewardAdsSchedule::Replacements(int shown, int shownAtOrders, int most) {
  if (shownAtOrders == 0 && shown < most) return {1};
  if (shown == 0) return {2, 1};
  if (shown + 1 >= most) return {1, 0};
  return {2, 1, 0};
}

void RewardAdsSchedule::AddItem(const Areas& quest) {
  const auto without = [&](Areas areas) {
    std::erase_if(areas, [&](const std::string& key) {
      const auto area = map_->GetAllAreaDataList()[key];
      return !area || area->adsInteractionObjList.empty() || Contains(currentAdsInteractionArea, key);
    });
    return areas;
  };
  Areas free = without(quest);
  if (free.empty()) free = without(map_->GetAllAreaDataList().GetNames());
  if (free.empty()) return;
  currentAdsInteractionArea.push_back(AppUtils::RandomItem(free));
  map_->GetAllAreaDataList()[currentAdsInteractionArea.back()]->StartShowAdsObj();
}

RewardAdsSchedule::Areas RewardAdsSchedule::GetCurrentQuestAreas() const {
  Areas areas;
  if (!UserData::Instance) return areas;
  for (const int id : TheSave().Quest->Opened) {
    const auto row = QuestData::GetData(id);
    if (row && map_->ContainsArea(row->CompleteAreaKey)) AppCommonUtils::TryAdd(areas, row->CompleteAreaKey);
  }
  return areas;
}

}  // namespace Vestra
