#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// The server knows both by the names of their values.
ENUM(PromotionStatus, waitToStart, showed, started, canTakeAward, finished, failed);
ENUM(PromotionType, first_payment_promotion, come_back, connect_fb, quest_chain, cash_sale, simple_gift,
     random_quests, build_entity, special_offer, random_quests_chain, sale_chain, bingoShop, expansionSale,
     bank_cash_sale, craft_chain, scratch_cards, shop, daily_cash_sale, item_bonus_offer, targeted_promotion,
     level_pack_sale, award_sale_chain, total_pay_gift, lottery_stamps, item_offer, quest_discount,
     item_exchange, newbie_offer, quests_passcard, quests_passcard_settlement, passcard_cash_sale,
     cash_month_card);

namespace PromotionStatusExt {

constexpr bool HasEnded(PromotionStatus status) {
  return status == PromotionStatus::finished || status == PromotionStatus::failed;
}
constexpr bool IsActive(PromotionStatus status) {
  return status != PromotionStatus::waitToStart && !HasEnded(status);
}

}  // namespace PromotionStatusExt
}  // namespace Ostrel
