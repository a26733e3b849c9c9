#include "backend/saves/purchase_history.h"
#include "city/offer_windows/billing_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "merge/economy/level_rewards.h"
#include "merge/shop/shop_controller.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/shop/data_shop.h"
#include "social/guilds/guild_controller.h"
#include "social/profile/town_profile.h"
#include "ui/game_messages.h"

// Gives back what the player has bought but the save has lost.
namespace Vestra {

using namespace platform;

namespace {

constexpr std::string_view energyBooster = "EnergyBooster_0";

template <class Service>
auto Present() {
  return Until([] { return static_cast<bool>(Service::Instance); });
}

// A purchase without a date is one that a developer gives back.
bool IsOfThisSeason(DateTime bought) {
  const auto season = SeasonPassData::GetData();
  return bought == DateTime() || (season && bought >= season->GetStartDate());
}

}  // namespace

// Some goods are there for good, and the server may have given them back already. Of a guild's pack its
// members have had their share, and the diamonds are the city's.
static bool IsStillMissing(const UserData& save, const BaseShopData& pack) {
  if (pack.TabID == "GuildPack") return false;
  if (pack.Key == "WinterSeasonPass_0") return !save.SeasonPass->IsVip.Get();
  const bool isForGood = pack.Key == "BoardExpand_0" || pack.Key == "AreaMysteryIsland_0";
  return !isForGood || !save.Shop->HasBought(pack.Key);
}

// What he has paid for in a game that has given way to this one.
static void HandOverPurchases(UserData& save) {
  for (StorePurchase& purchase : save.Shop->StorePurchases) {
    const auto pack = DataShop::GetData(purchase.ShopKey);
    if (!pack || !std::exchange(purchase.IsDue, false)) continue;
    if (IsStillMissing(save, *pack)) ShopController::Instance->RestorePurchase(pack->Key);
  }
}

// The program may have been stopped before the city's server had booked a change of the purse, before the
// boards had got what a new level brings them, or before a new name or guild was paid.
static Task<> FinishLastDeeds(Ref<UserData> save) {
  co_await NextOf(
      Receive<ManagerInitialized>().Filter([](const ManagerInitialized& m) { return m.Key == "All"; }));
  co_await NextFrame();
  save->RewardHistory->Purse->Resume();
  GiveLevelRewards();
  if (ShopController::Instance) HandOverPurchases(*save);
  TownProfile::FinishRenaming();
  // None when the game is being loaded anew.
  if (const auto guilds = GuildController::Instance) guilds->FinishFounding().OwnedBy(guilds);
}

void UserData::StartRestorePurchase() {
  FinishLastDeeds(*this).OwnedBy(this);
  RestorePurchases().OwnedBy(this);
}

Task<> UserData::RestorePurchases() {
  // These two versions did not count the booster.
  const bool hasUncountedBooster = FirstInstallVersion == 1004 || FirstInstallVersion == 1005;
  if (hasUncountedBooster && EnergyBoosterEndTime.Get() != DateTime() && !Shop->HasBought(energyBooster)) {
    Shop->AddPurchaseCount(energyBooster);
    EnergyBoosterEndTime.Set(Shop->GetEnergyBoosterExpiredTime());
  }
  std::optional<std::vector<IPurchaseHistory::Purchase>> purchases;
  if (const auto history = IPurchaseHistory::Instance) purchases = co_await history->GetPurchases();
  if (Shop->CheckEnergyBooster()) EnergyBoosterEndTime.Set(Shop->GetEnergyBoosterExpiredTime());
  if (!purchases) co_return;
  for (const auto& purchase : *purchases) PurchaseData->Add(purchase.product_id, purchase.wdate);
  PurchaseData->CalcVip();
  // Only once each: it may be used up since, as a pass ends with its season.
  for (const auto& purchase : PurchaseData->NotRestored()) {
    co_await Restore(purchase.ProductID, purchase.Date);
    PurchaseData->SetRestored(purchase);
  }
}

Task<> UserData::Restore(std::string productID, DateTime utc) {
  constexpr int mysteryIslandQuest = 22000;
  const auto entry = DataShop::GetDataByProductId("sh_" + productID);
  if (!entry) co_return;
  const std::string shopKey = entry->Key;
  if (shopKey == energyBooster) {
    if (Shop->HasBought(shopKey) && EnergyBoosterEndTime.Get() != DateTime()) co_return;
    Shop->AddPurchaseCount(shopKey);
    EnergyBoosterEndTime.Set(Shop->GetEnergyBoosterExpiredTime());
  } else if (shopKey == "BoardExpand_0" || shopKey == "EventBoardExpand_0") {
    co_await CompletePurchaseOnce(shopKey);
  } else if (shopKey == "AreaMysteryIsland_0") {
    const bool isKnown =
        Quest->Opened.Contains(mysteryIslandQuest) || Quest->Completed.Contains(mysteryIslandQuest);
    if (Shop->HasBought(shopKey) && !isKnown) Quest->Opened.Add(mysteryIslandQuest);
    co_await CompletePurchaseOnce(shopKey);
  } else if (shopKey == "WinterSeasonPass_0" && !SeasonPass->IsVip.Get() && IsOfThisSeason(utc)) {
    co_await Present<SeasonPassController>();
    SeasonPassController::Instance->SetVip();
  }
}

Task<> UserData::CompletePurchaseOnce(std::string shopKey) {
  if (Shop->HasBought(shopKey)) co_return;
  co_await Present<ShopController>();
  // The server lists a purchase as soon as it is paid. If the game was stopped then, the store still brings
  // it.
  co_await Until([] { return Ostrel::BillingController::Instance->HasDeliveredAll(); });
  if (!Shop->HasBought(shopKey)) ShopController::Instance->RestorePurchase(shopKey);
}

}  // namespace Vestra
