/*
 * Turns the "type" text of a promotion's data into an object of the matching class.
 * CreatePromotion walks a table that pairs each enum value with a function building one class, and
 * hands the source on to the first row whose name equals the text. Two failures are kept apart:
 * the retired random_quests raises, while a name without a row is reported and gives an empty
 * pointer.
 */
#include "city/promotions/promotion_factory.h"

#include "city/promotions/bank_sales/bank_sale_promotions.h"
#include "city/promotions/kinds/award_sale_chain_promotion.h"
#include "city/promotions/kinds/discount_promotions.h"
#include "city/promotions/kinds/level_pack_sale_promotion.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/kinds/store_offer_promotions.h"
#include "city/promotions/kinds/task_promotions.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/pass_card/quest_pass_card_promotion.h"
#include "city/promotions/pass_card/settlement_promotions.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "city/quests/events/craft_chain_promotion.h"
#include "city/quests/events/simple_gift.h"
#include "telemetry/report.h"

namespace Ostrel::PromotionFactory {

using namespace platform;

namespace {

// A constructor has no address to store, so each kind gets a plain function of one common
// signature that the table can point to.
template <class Kind>
Ptr<Promotion> Make(const PromotionSource& source) {
  return New<Kind>(source);
}

// One row of the table, with the value whose name is matched and the function that builds its
// class.
struct Maker {
  PromotionType type;
  Ptr<Promotion> (*make)(const PromotionSource&);
};

using enum PromotionType;
// A new PromotionType needs a row here, or its promotions are reported as not implemented. Several
// values may share a class, as the four of SingleOfferPromotion do. Of the enum's values only
// random_quests has no row, as it is turned away before the search.
constexpr Maker makers[] = {
    // Packs of the store
    {first_payment_promotion, Make<FirstPaymentPromotion>},
    {cash_sale, Make<CashSalePromotion>},
    {special_offer, Make<SingleOfferPromotion>},
    {item_bonus_offer, Make<SingleOfferPromotion>},
    {targeted_promotion, Make<SingleOfferPromotion>},
    {item_offer, Make<SingleOfferPromotion>},

    // Sales of the bank, the pass and the lotteries
    {bank_cash_sale, Make<BankCashSalePromotion>},
    {daily_cash_sale, Make<DailyCashSalePromotion>},
    {cash_month_card, Make<CashMonthCardPromotion>},
    {quests_passcard, Make<QuestPassCardPromotion>},
    {quests_passcard_settlement, Make<QuestPassCardSettlementPromotion>},
    {passcard_cash_sale, Make<PassCardCashSalePromotion>},
    {lottery_stamps, Make<LotteryStampsPromotion>},
    {scratch_cards, Make<ScratchCardPromotion>},

    // Several offers
    {sale_chain, Make<SaleChainPromotion>},
    {newbie_offer, Make<NewbieOfferPromotion>},
    {level_pack_sale, Make<LevelPackSalePromotion>},
    {award_sale_chain, Make<AwardSaleChainPromotion>},
    {total_pay_gift, Make<TotalPayGiftPromotion>},

    // Shops with a currency of their own
    {bingoShop, Make<BingoShopPromotion>},
    {shop, Make<ShopPromotion>},

    // Discounts
    {expansionSale, Make<ExpansionSalePromotion>},
    {quest_discount, Make<QuestDiscountPromotion>},

    // Gifts, tasks and events
    {simple_gift, Make<SimpleGiftPromotion>},
    {random_quests_chain, Make<RandomQuestChainPromotion>},
    {craft_chain, Make<CraftChainPromotion>},
    {come_back, Make<ComeBackPromotion>},
    {connect_fb, Make<ConnectFBPromotion>},
    {build_entity, Make<BuildEntityPromotion>},
    {item_exchange, Make<ItemExchangePromotion>},
    {quest_chain, Make<QuestChainPromotion>},
};

}  // namespace

Ptr<Promotion> CreatePromotion(const PromotionSource& source) {
  const std::string type = source.Data.GetText("type");
  // Tested before the search, so that data of this type raises with advice on its replacement
  // instead of ending in the general report below.
  if (type == NameOf(random_quests)) {
    Raise(
        "This type of promotion is not working for a long time. See if {} with 1 stage will suite your needs",
        NameOf(random_quests_chain));
  }
  // Names are compared as text, so the data must spell the type exactly as the enum does:
  // "bingoShop" finds its row, "bingo_shop" does not.
  for (const Maker& maker : makers) {
    if (NameOf(maker.type) == type) return maker.make(source);
  }
  // Callers must be ready for the empty pointer that follows the report.
  Vestra::Report::Error(Format("promotion type not implemented id = {} type = {}", source.Id, type));
  return {};
}

}  // namespace Ostrel::PromotionFactory
