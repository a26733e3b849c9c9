/*
 * Hands out what a shop entry holds and reads or spends the player's currencies. The granting
 * methods turn an entry into goods through GoodsOf and pass these to Grant, which sorts them by
 * key into funds, energy, lobby objects or, through GrantItems, board items. ProvideItems also
 * lets pictures fly from where the goods are shown, while JustProvideItems and ProvideCurrencies
 * grant without them. An entry with chances is drawn anew on each GoodsOf call, so one purchase
 * should go through a single granting call.
 */
#include "city/offer_windows/bank/bank_window.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/reward_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/tabs/shop_item_view.h"
#include "platform/draw/sprite.h"
#include "savedata/document/user_data.h"
#include "savedata/player/reward_history_local.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/chance.h"
#include "scene/game_log.h"
#include "telemetry/analytics/events/shop_view_events.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

namespace {

// All that the entry holds, or the one good that is drawn from it.
std::vector<ShopController::Good> GoodsOf(const BaseShopData& data) {
  if (!data.ItemRandomChance.empty()) {
    // The drawn index selects key and count together. If ItemCountRandom is as long as ItemCount,
    // the count is drawn too: 2 there and 5 in ItemCountRandom draw between 2 and 5. Otherwise it
    // stays 2.
    const int drawn = AppUtils::RandomWeightedList(data.ItemRandomChance);
    const int least = data.ItemCount.at(drawn);
    const bool isCountDrawn = data.ItemCount.size() == data.ItemCountRandom.size();
    return {{data.ItemKey.at(drawn),
             isCountDrawn ? AppUtils::RandomRange(least, data.ItemCountRandom[drawn]) : least}};
  }
  std::vector<ShopController::Good> goods;
  // A key without a count, or a count without a key, is left out.
  for (std::size_t i = 0; i < std::min(data.ItemKey.size(), data.ItemCount.size()); ++i)
    goods.emplace_back(data.ItemKey[i], data.ItemCount[i]);
  return goods;
}

Ref<Ostrel::BankWindow> BankInFront() {
  const auto windows = Ostrel::WindowManager::Instance;
  const auto window = windows ? windows->CurrentWindow() : nullptr;
  return dynamic_cast<Ostrel::BankWindow*>(window.Get());
}

// In the bank, else on the foremost popup that shows it.
Vector3 PlaceOnScreen(std::string_view shopKey, int index) {
  if (const auto bank = BankInFront()) {
    const auto view = bank->GetItem(shopKey);
    if (const auto place = view ? view->PlaceOfGood(index) : std::nullopt) return *place;
  }
  const auto& stack = UIViewController::Instance->AllStack();
  // From the top of the stack down, so the popup in front answers first. A popup may ignore the
  // key, as PiggyBankPopup does.
  for (auto view = stack.rbegin(); view != stack.rend(); ++view) {
    const auto goods = *view ? (*view)->Object().Find<IShownGoods>() : nullptr;
    if (const auto place = goods ? goods->PlaceOfGood(shopKey, index) : std::nullopt) return *place;
  }
  // Shown nowhere: the picture then starts from a default position.
  return {};
}

bool IsKeptInHistory(ItemType type) {
  using enum ItemType;
  return Contains(
      std::array{zongsede_xiongbu_01, zongsede_xiongbu_02, lansede_xiongbu_01, lansede_xiongbu_02}, type);
}

}  // namespace

// --- Granting

ShopController::Good ShopController::ProvideItems(const BaseShopData& data, const Places& positions) {
  const auto bank = BankInFront();
  // The store may deliver what he bought elsewhere while he looks into the shop of another board.
  const bool toCurrentBoard = bank && bank->IsFromMissionGame() && bank->GetItem(data.Key);
  const std::vector<Good> goods = GoodsOf(data);
  for (int i = 0; const Good& good : goods)
    Grant(good, data.Key, toCurrentBoard, positions.empty() ? PlaceOnScreen(data.Key, i++) : positions[0]);
  return goods.empty() ? Good() : goods.back();
}

ShopController::Good ShopController::JustProvideItems(const BaseShopData& data) {
  const std::vector<Good> goods = GoodsOf(data);
  for (const Good& good : goods) {
    // Goods with a count below 1 are passed over here, though the last good is returned whether or
    // not it was granted.
    if (good.second >= 1) Grant(good, data.Key, false, std::nullopt);
  }
  return goods.empty() ? Good() : goods.back();
}

ShopController::Good ShopController::ProvideItems(std::string_view key, const Places& positions) {
  return ProvideItems(DataShop::EntryOf(key), positions);
}

ShopController::Good ShopController::JustProvideItems(std::string_view key) {
  return JustProvideItems(DataShop::EntryOf(key));
}

// Goods that are not currencies are dropped without notice, so an entry that mixes both kinds is
// granted in part.
void ShopController::ProvideCurrencies(const BaseShopData& data) {
  for (const Good& good : GoodsOf(data)) {
    if (CurrenciesData::CheckCurrency(good.first)) Grant(good, data.Key, false, std::nullopt);
  }
}

void ShopController::Grant(const Good& good, const std::string& shopKey, bool toCurrentBoard,
                           const std::optional<Vector3>& flyFrom) {
  using CoinEarnedBy = FundController::CoinEarnedBy;
  const auto& [key, count] = good;
  const auto fly = [&flyFrom](const Ptr<Sprite>& icon) {
    if (flyFrom) GetEffectController::Instance->Get(icon, *flyFrom);
  };
  ShopDataUtils::PlayGetSound(key);
  if (key == CurrenciesData::Diamond) {
    funds_->AddJewel(count, FundController::JewelEarnedBy::Purchased_with_Money, {shopKey});
    fly(CurrenciesData::GetDiamondShopIcon(count));
  } else if (key == CurrenciesData::Coin) {
    // The source is told by the shop key: this one entry is booked as earned from ads, the others
    // as bought with money.
    funds_->AddGold(
        count, shopKey == "AdsInteraction_0" ? CoinEarnedBy::LobbyAds : CoinEarnedBy::Purchased_with_Money);
    fly(CurrenciesData::GetCoinShopIcon(count));
  } else if (key == CurrenciesData::Energy) {
    energy_->AddEnergy(count);
    AnalyticsController::LogEvent_CHARGE_ENERGY(MergeBoardController::Current(), shopKey, count);
    fly(CurrenciesData::GetEnergyIcon(count));
  } else if (key == CurrenciesData::huoli_wuqiong) {
    energy_->Addhuoli_wuqiongTime(count);
  } else if (LobbyObjectController::IsLobbyObject(key)) {
    // The object is added once, whatever the count says.
    LobbyObjectController::Instance->AddLobbyObject(key);
  } else {
    GrantItems(good, shopKey, toCurrentBoard, flyFrom);
  }
}

void ShopController::GrantItems(const Good& good, const std::string& shopKey, bool toCurrentBoard,
                                const std::optional<Vector3>& flyFrom) {
  const auto& [key, count] = good;
  ItemType type = ItemType::None;
  if (!FromName(key, type) || type == ItemType::None) {
    // A key that names no item is logged and skipped, so the remaining goods of the entry are
    // still granted.
    return AppUtils::LogException(
        std::make_exception_ptr(Error(Format("{} sells {}, which is no item", shopKey, key))));
  }
  for (int i = 0; i < count; ++i) {
    rewards_->GetReward(type, {.isCurrentBoardItemForce = toCurrentBoard, .toLastStack = true});
    if (IsKeptInHistory(type)) userData_->RewardHistory->AddShopItemQueueHistory(key, shopKey);
  }
  // One picture flies for the whole good, while the loop above gives a reward for each piece.
  if (flyFrom) GetEffectController::Instance->Get(type, *flyFrom, toCurrentBoard);
}

// --- Currencies

int ShopController::GetCurrentCurrency(Currencies currency) const {
  switch (currency) {
    case Currencies::Coin:
      return userData_->GetGold();
    case Currencies::Diamond:
      return userData_->GetJewel();
    case Currencies::XP:
      return userData_->Exp.Get();
    case Currencies::Energy:
      return userData_->GetEnergy();
    case Currencies::EventCoin:
      return userData_->EventCoin.Get();
    default:
      // A currency without a case reads as 0, so a price in it looks unaffordable.
      return 0;
  }
}

// The balance is not compared with the amount here, so callers should look at GetCurrentCurrency
// first. The spending comes before Publish, so that whoever redraws reads the new amount. XP can
// be read above but is not spent here: the call does nothing for it.
void ShopController::ConsumeCurrency(Currencies currency, int amount) {
  using enum Invalidate::TargetType;
  if (currency == Currencies::Coin) {
    funds_->UseGold(amount, FundController::CoinSpent::ETC);
    Invalidate::Publish(Gold);
  } else if (currency == Currencies::Diamond) {
    funds_->UseJewel(amount, {}, FundController::JewelSpent::Etc);
    Invalidate::Publish(Jewel);
  } else if (currency == Currencies::EventCoin) {
    funds_->UseEventCoin(amount);
    Invalidate::Publish(EventCoin);
  } else if (currency == Currencies::Energy) {
    energy_->UseEnergy(amount, AnalyticsController::EnergySpent::Etc);
    Invalidate::Publish(Energy);
    const MergeBoardIdent board = MergeBoardController::Current();
    // Checked after the spending, so the event is logged when this use leaves no energy on a
    // current board.
    if (energy_->Energy() <= 0 && board != MergeBoardIdent::None)
      AnalyticsController::LogEvent_ZERO_ENERGE(board, ItemType::None);
  }
}

}  // namespace Vestra
