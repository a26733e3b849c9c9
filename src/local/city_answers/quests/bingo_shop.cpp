#include "local/city_answers/quests/bingo_shop.h"

#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

using namespace platform;

namespace {

bool IsShop(const ListedPromotion& promotion) {
  return promotion.Is(Ostrel::PromotionType::bingoShop) || promotion.Is(Ostrel::PromotionType::shop);
}

void AddFreeChests(LocalCity& city, const ListedPromotion& promotion, Ostrel::PromotionStatus state) {
  if (state != Ostrel::PromotionStatus::started || !IsShop(promotion)) return;
  const JsonObject free = SectionOf(city.Section("chests"), "freeChests");
  for (const JsonValue& gift : ListOf(promotion.Parameters(), "freeChests")) {
    const std::string id = std::to_string(gift.AsObject().GetNonNullInt("chestId"));
    free.Set(id, free.GetInt(id, 0) + gift.AsObject().GetNonNullInt("count"));
  }
}

const PromotionSteps bingoShopSteps{{"free chests", AddFreeChests}};

}  // namespace

JsonObject BingoShopTermsOf(LocalCity& city, const JsonObject& purchase) {
  if (!purchase.GetInt("promotion_id")) return {};
  const ListedPromotion shop = ListedPromotion::Asked(city, purchase);
  if (!IsShop(shop)) return {};
  for (const JsonValue& entry : ListOf(shop.Parameters(), "offers")) {
    const JsonObject offer = entry.AsObject();
    if (offer.GetText("type") == "entity" && offer.GetInt("id") == purchase.GetInt("entityId")) return offer;
  }
  Raise("The shop does not sell the entity {}", purchase.GetNonNullInt("entityId"));
}

}  // namespace Vestra
