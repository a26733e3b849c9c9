/*
 * Ties items, productions, club events and recipes to their XML names. Amounts reuse DbResource,
 * either as a wrapped list of "resource" entries or as a single element. Named marks where the
 * text departs from the small-letter rule.
 */
#include "city/config/configs_lib/item_tables.h"

#include "platform/object/described.h"

namespace ConfigsLib {

DESCRIBE(DbItem::DbBoost) { FIELD(Type).Named("type"); }

DESCRIBE(DbItem) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Hidden, Type, Source);
  FIELD(Group).Named("item_group");
  FIELDS(Limit, Money, Cash, SellingPrice, ItemScore, EntityId);
  // These elements stand directly in the item, one after another, while the bonus below has a
  // wrapping element.
  FIELD(Compensation).Elements("compensation");
  FIELDS(Model, Alias);
  FIELD(BonusResources).Items("bonus", "resource");
  FIELD(Boost);
}

DESCRIBE(DbProduction) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(IncomingResources).Items("incoming", "resource");
  FIELD(OutcomingResources).Items("outcoming", "resource");
  FIELDS(Time, Level, LocKey, Icon, Animation, GrowAnimation, ProgressFrames);
}

DESCRIBE(DbProductionItem) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(Productions).Items("productions", "production");
}

// A step between "bonuses" or "paymentMethods" and the one "resource" inside; the plural names
// still lead to a single resource.
DESCRIBE(DbEventItem::DbOneResource) { FIELD(Resource).Named("resource"); }

DESCRIBE(DbEventItem::DbSlot) {
  FIELD(Cost).Named("cost");
  FIELD(Bonus).Named("bonuses");
}

DESCRIBE(DbEventItem) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(BuildingId);
  FIELD(Slots).Items("slots", "slot");
  FIELDS(Time, LocalizationId, UiMobileBackground, Animation);
  FIELD(Bonus).Named("bonuses");
  FIELD(PaymentMethod).Named("paymentMethods");
}

DESCRIBE(Db::DbCraftData) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(EntityId);
  FIELD(Items).Items("items", "item");
  FIELDS(Time, Production);
  FIELD(ProductionBonus).Items("productionBonus", "resource");
  FIELDS(Cash, Level);
  // The text goes into the string member. By the small-letter rule the private dateStart would
  // claim the same name, so it is kept out of the text below; dateFinish is handled alike.
  FIELD(DateStartString).Named("dateStart");
  FIELD(DateFinishString).Named("dateFinish");
  FIELD(dateStart).NotInText();
  FIELD(dateFinish).NotInText();
}

}  // namespace ConfigsLib
