/*
 * Holds the rules by which packs are offered, drawn from the shop's tables, the save and
 * ShopController, so that buttons and banners give the same answers. The small questions build on
 * each other: IsAvailable joins quests, follow-up, parts and end time. PayBonuses walks through
 * all entries after a purchase, records each bonus that is due, gives its items and shows them a
 * little later.
 */
#include "merge/shop/packs/pack_rules.h"

#include "lobby/events/lobby_event_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/shop/shop_controller.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/shop/goods.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

bool PackRules::AreQuestsDone(const BaseShopData& pack) {
  return LobbyEventController::AreCompleted(pack.AfterClearQuest);
}

bool PackRules::HasSomethingLeft(const BaseShopData& pack) {
  // A pack that isn't multiple, or lists no parts, counts as having something left. With three
  // parts listed, it is false only when neither the whole nor any of the three can be bought.
  const bool hasParts = pack.Has(SaleType::MultiplePack) && !pack.ShopKeyList.empty();
  return !hasParts || ShopController::Instance->IsPurchasable(pack) || !PartsOnSale(pack).empty();
}

bool PackRules::CanBuyFollowUp(const BaseShopData& pack) {
  return pack.ChangeToTargetKey.empty() || ShopController::Instance->IsPurchasable(pack.ChangeToTargetKey);
}

bool PackRules::IsAvailable(const BaseShopData& pack) {
  // For a triple pack the quests alone decide; neither an end time nor remaining parts are asked
  // for.
  if (pack.Has(SaleType::TriplePack)) return AreQuestsDone(pack);
  // An unset end means that the pack has not been opened yet. Whether a set end is already past
  // isn't compared here.
  return CanBuyFollowUp(pack) && HasSomethingLeft(pack) && EndTimeOf(pack) != DateTime();
}

std::vector<BaseShopData> PackRules::PartsOnSale(const BaseShopData& pack) {
  std::vector<BaseShopData> parts;
  for (const std::string& key : pack.ShopKeyList) {
    if (ShopController::Instance->IsPurchasable(key)) parts.push_back(DataShop::EntryOf(key));
  }
  return parts;
}

// Received bonuses are recorded by tab and not by key, so entries that share a TabID share the
// answer.
bool PackRules::IsBonusReceived(const BaseShopData& pack) {
  return TheSave().Shop->IsReceivedMultipleRewards(pack.TabID);
}

// Every purchase ends with it, also one that the store delivers late.
void PackRules::PayBonuses() {
  for (const BaseShopData& pack : DataShop::GetAllDatas()) {
    if (pack.MultipleRewardItemKey.empty() || IsBonusReceived(pack) || !PartsOnSale(pack).empty()) continue;
    // Recorded before anything is given, so that another call during the giving finds the bonus
    // received and skips it.
    TheSave().Shop->AddReceivedMultipleItems(pack.TabID);
    // The counts run parallel to the keys. A shorter list of counts would make at() throw.
    for (std::size_t i = 0; i < pack.MultipleRewardItemKey.size(); ++i)
      ShopDataUtils::TryGetItem(pack.MultipleRewardItemKey[i], pack.MultipleRewardItemCount.at(i));
    const auto bonus =
        RewardsInfoData::GetRewardsInfo(pack.MultipleRewardItemKey, pack.MultipleRewardItemCount);
    // The bonus is captured by copy, because this runs 1.5 seconds after the loop and its
    // variables are gone.
    InSeconds(1.5f, ShopController::Instance, [bonus] {
      constexpr int blueBox = 2;
      GetEffectController::Instance->SpawnDespawnEffect("FX_Paperconfetti");
      const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward");
      popup->SetViewDelayed(bonus, blueBox).OwnedBy(popup);
    });
  }
}

DateTime PackRules::EndTimeOf(const BaseShopData& pack) { return TheSave().Shop->GetEndTime(pack.Key); }

const BaseShopData* PackRules::FollowUpInPlaceOf(const BaseShopData& pack) {
  const DateTime end = EndTimeOf(pack);
  // Without a follow-up, without a set end, or up to and including the end itself, the pack keeps
  // its place.
  if (pack.ChangeToTargetKey.empty() || end == DateTime() || end >= AppUtils::GetGameTime()) return nullptr;
  return DataShop::GetData(pack.ChangeToTargetKey);
}

std::optional<LobbyEvent> PackRules::EventOf(const BaseShopData& pack) {
  LobbyEvent event{};
  return FromName(pack.LobbyEventShopOpenedEventKey, event) ? std::optional(event) : std::nullopt;
}

DateTime PackRules::ShopEndOf(LobbyEvent event) {
  const auto row = LobbyEventController::GetEventData(event);
  return row ? row->GetShopEndDate() : DateTime();
}

}  // namespace Vestra
