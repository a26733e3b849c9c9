/*
 * Keeps the player's price group, works out how long the guild's shop is open and what it sells,
 * and lists an event's packs. The group lives both in Group and in the save: the getter fills
 * Group when it is unknown, and the setters write both. One table of moves serves the preview of
 * the next group as well as the change itself. The guild's list, once it has keys, is read from
 * the save for the rest of its week.
 */
#include "backend/api/net_work_controller.h"
#include "backend/api/player_packets.h"
#include "core/collections/sequences.h"
#include "merge/shop/shop_controller.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/offer_conditions.h"
#include "savedata/shop/purchase_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

// --- Price groups

int ShopController::GetCurrentMaxPurchasedPriceDaily() {
  constexpr int neverPaid = 7, hasPaid = 8;
  // Zero counts as unknown, just like empty, so after SetGroup(0) the group is worked out anew:
  // from the save if that holds more than 0, else 8 for a player who has paid and 7 for one who
  // has not.
  if (Group.value_or(0) != 0) return *Group;
  const Ref<UserData> save = UserData::Instance;
  const int known = save ? save->PurchaseGroupDataLocal->maxPurchasedPriceDaily : 0;
  SetGroup(known > 0 ? known : save && save->Shop->IsPayUser() ? hasPaid : neverPaid);
  return *Group;
}

void ShopController::SetCurrentMaxPurchasedPriceDaily(int group) {
  // SetGroup and GroupAfter both fill Group before this is reached; without a group there is
  // nothing to replace.
  if (!Group) return;
  Group = group;
  if (UserData::Instance) TheSave().PurchaseGroupDataLocal->SetCurrentMaxPurchasedPriceDaily(group);
}

void ShopController::SetGroup(int group) {
  Group = group;
  SetCurrentMaxPurchasedPriceDaily(group);
  SyncBeforeData();
}

void ShopController::SyncBeforeData() {
  // StartGroupChanged does not come through here, so its move leaves the earlier group in this
  // field.
  if (Group) maxPurchasedPriceDailyBefore = *Group;
}

// Where a step of the summer pack leads, when it is bought or runs out.
static std::optional<int> GroupAfter(const BaseShopData& entry, bool fromPurchase) {
  constexpr int any = std::numeric_limits<int>::max();
  static constexpr struct {
    bool isBought;
    // Both ends of the steps are included. In group 6 a purchase at step 0 leads to 5, at 1 to 3,
    // at 2 or 3 to 8, and from 4 on to 7. Running out moves only groups 5, 4 and 3, and only at
    // step 0.
    int group, firstStep, lastStep, next;
  } moves[] = {{true, 1, 0, any, 7}, {true, 2, 0, any, 7}, {true, 7, 0, any, 8}, {true, 6, 0, 0, 5},
               {true, 6, 1, 1, 3},   {true, 6, 2, 3, 8},   {true, 6, 4, any, 7}, {false, 5, 0, 0, 4},
               {false, 4, 0, 0, 3},  {false, 3, 0, 0, 8}};
  if (entry.TabID != "LobbySummerPack") return std::nullopt;
  const int group = ShopController::GetCurrentMaxPurchasedPriceDaily();
  const int step = TheSave().Shop->GetStepProgress(entry.Key);
  for (const auto& move : moves) {
    if (move.isBought == fromPurchase && move.group == group && move.firstStep <= step &&
        step <= move.lastStep)
      return move.next;
  }
  // No row fits, as for group 8: the group stays as it is.
  return std::nullopt;
}

void ShopController::StartGroupChanged(std::string_view key, bool fromPurchase) {
  const auto entry = DataShop::GetData(key);
  const auto next = entry ? GroupAfter(*entry, fromPurchase) : std::nullopt;
  if (!next) return;
  // The group changes here and in the save first; the post comes after, and its answer is not
  // used.
  SetCurrentMaxPurchasedPriceDaily(*next);
  if (!IsNullGroup()) TryPostChangeGroup(*next).OwnedBy(Process());
}

int ShopController::GetNextGroup(std::string_view key, bool fromPurchase) {
  const auto entry = DataShop::GetData(key);
  const auto next =
      entry && entry->Has(SaleType::StepProgress) ? GroupAfter(*entry, fromPurchase) : std::nullopt;
  return next ? *next : GetCurrentMaxPurchasedPriceDaily();
}

Task<bool> ShopController::TryPostChangeGroup(int group) {
  co_return (co_await NetWorkController::AsyncPost<ChangeUserGroupResponse>(ChangeUserGroupRequest(group)))
      .result();
}

// --- The guild's shop

DateTime ShopController::GetGuildShopEndDate() {
  const auto setting = GDEDataManager::Get<GDEShop_BaseData>("GuildShop_DayOfWeek");
  if (!setting) return {};
  const std::vector<int>& days = setting->Var_2;
  const DateTime today = AppUtils::GetFlooredGameTime_Day();
  const auto first = std::ranges::find(days, static_cast<int>(today.DayOfWeek()));
  if (first == days.end()) return {};
  // The run goes on while the next day in the list follows the one before, and 0 follows 6. With
  // 5, 6, 0 and today 5 it is three days long, so the end is today plus three days less a second.
  // The end of the list is not joined to its start.
  auto end = first + 1;
  while (end != days.end() && *end == (end[-1] + 1) % 7) ++end;
  return today.AddDays(static_cast<int>(end - first)) - TimeSpan::Seconds(1);
}

std::optional<std::vector<BaseShopData>> ShopController::GetGuildShopItems() {
  if (GuildIdController::Instance->EmptyId()) return std::nullopt;
  std::vector<std::string> keys = Saved().GetGuildPackageList();
  // A list stamped in a later week than the clock now shows is kept too. An empty one is drawn
  // again at each call.
  const bool isOfThisWeek =
      !keys.empty() && AppUtils::GetFlooredTime_Week(Saved().GetGuildPackageSettingTime()) >=
                           AppUtils::GetFlooredGameTime_Week();
  if (!isOfThisWeek) {
    keys.clear();
    for (const GDEShop_InAppData& row : DataShop::GetShopInAppDatas()) {
      if (row.TabID == "GuildPack" && CheckCanOpen(ShopDataUtils::GetConditionData(row.Key, 0)))
        keys.push_back(row.Key);
    }
    Saved().SetGuildPackageDatas(keys);
  }
  std::vector<BaseShopData> packs;
  for (const std::string& key : keys) {
    if (const auto entry = DataShop::GetData(key)) packs.push_back(*entry);
  }
  return packs;
}

bool ShopController::CanBuyGuildShopItems() {
  // Asked first, so that on a closed day no list is drawn and saved from here.
  if (GetGuildShopEndDate() == DateTime()) return false;
  const auto packs = GetGuildShopItems();
  return packs && std::ranges::any_of(*packs, [&](const BaseShopData& pack) { return IsPurchasable(pack); });
}

// --- The packs of events

std::vector<std::string> ShopController::GetCurrentSeasonalPackageKeys(LobbyEvent event) const {
  std::vector<std::string> keys = Saved().GetAdvancedAppearedKeys();
  std::erase_if(keys, [event](const std::string& key) {
    const auto offer = GDEDataManager::Get<Offer>(key);
    return !offer || offer->LobbyEventEnd != NameOf(event);
  });
  return keys;
}

std::vector<std::string> ShopController::GetCurrentSeasonalBannerKeys(LobbyEvent event) const {
  static constexpr std::string_view bannerTabs[] = {"LobbySummerPack", "LobbySummerPack_Fountain",
                                                    "LobbySummerPack_Mansion", "LobbySummerPack_Terrarium"};
  if (event != LobbyEvent::Summer_0) return {};
  std::vector<std::string> keys = GetCurrentSeasonalPackageKeys(event);
  std::erase_if(keys, [](const std::string& key) {
    const auto entry = DataShop::GetData(key);
    return !entry || std::ranges::count(bannerTabs, entry->TabID) == 0;
  });
  return keys;
}

}  // namespace Vestra
