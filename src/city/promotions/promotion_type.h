/*
 * Holds the kinds of promotions and the statuses they pass through, with small constexpr tests
 * that sort them. The names of the values are data as well as code, since the factory matches them
 * against the text it is sent.
 */
#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// The server knows both by the names of their values.
ENUM(PromotionStatus, waitToStart, showed, started, canTakeAward, finished, failed);
// Renaming a value changes the text it is matched by, so its promotions would no longer be
// recognised.
ENUM(PromotionType, first_payment_promotion, come_back, connect_fb, quest_chain, cash_sale, simple_gift,
     random_quests, build_entity, special_offer, random_quests_chain, sale_chain, bingoShop, expansionSale,
     bank_cash_sale, craft_chain, scratch_cards, shop, daily_cash_sale, item_bonus_offer, targeted_promotion,
     level_pack_sale, award_sale_chain, total_pay_gift, lottery_stamps, item_offer, quest_discount,
     item_exchange, newbie_offer, quests_passcard, quests_passcard_settlement, passcard_cash_sale,
     cash_month_card);

// Those that sell something. All others are events, and gifts.
constexpr bool IsOffer(PromotionType type) {
  using enum PromotionType;
  switch (type) {
    case first_payment_promotion:
    case cash_sale:
    case special_offer:
    case sale_chain:
    case expansionSale:
    case bank_cash_sale:
    case daily_cash_sale:
    case item_bonus_offer:
    case targeted_promotion:
    case level_pack_sale:
    case award_sale_chain:
    case total_pay_gift:
    case item_offer:
    case quest_discount:
    case newbie_offer:
    case passcard_cash_sale:
    case cash_month_card:
      return true;
    // A new type counts as not selling until it is listed above.
    default:
      return false;
  }
}

namespace PromotionStatusExt {

constexpr bool HasEnded(PromotionStatus status) {
  return status == PromotionStatus::finished || status == PromotionStatus::failed;
}
// waitToStart is neither active nor ended, so this is not the opposite of HasEnded. Active are
// showed, started and canTakeAward.
constexpr bool IsActive(PromotionStatus status) {
  return status != PromotionStatus::waitToStart && !HasEnded(status);
}

}  // namespace PromotionStatusExt
}  // namespace Ostrel
