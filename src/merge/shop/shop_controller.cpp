#include "merge/shop/shop_controller.h"

#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/invalidate.h"
#include "savedata/document/user_data.h"
#include "telemetry/analytics/shop_view_events.h"

namespace Vestra {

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
      return 0;
  }
}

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
    if (energy_->Energy() <= 0 && board != MergeBoardIdent::None)
      AnalyticsController::LogEvent_ZERO_ENERGE(board, ItemType::None);
  }
}

}  // namespace Vestra
