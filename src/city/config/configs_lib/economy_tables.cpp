/*
 * Ties the structs of the economy header to the element and attribute names of their XML files.
 * Each DESCRIBE covers only the direct children of its struct, and nested structs bring
 * descriptions of their own, so reading descends from the root struct one level at a time. A text
 * name comes from the member itself, from its small-letter form or from Named, so renaming a
 * member that has no Named also changes the name expected in the file.
 */
#include "city/config/configs_lib/economy_tables.h"

#include "platform/object/described.h"

namespace ConfigsLib {

DESCRIBE(DbSkipCosts::DbConstants) {
  FIELDS(askPrice, friendItemPrice, firePrice, energyPrice, timeCostList, orderPrice, transportPrice);
}
DESCRIBE(DbSkipCosts::DbCurrencyCoefficient) { FIELDS(coefDiscount, maxPrice); }
// The small-letter rule matters for Constants only, which becomes "constants"; the other two
// already begin with a small letter.
DESCRIBE(DbSkipCosts) {
  SMALL_FIRST_LETTERS();
  FIELDS(Constants, collectGoodsSkip, collectMoneySkip);
}

// The text shortens the last word to "Lvl", which no rule about first letters could produce.
DESCRIBE(DbSpeedupCosts::DbConstants) { FIELD(BuildingFreeSpeedUpLevel).Named("buildingFreeSpeedUpLvl"); }
DESCRIBE(DbSpeedupCosts::DbTimeInfo) {
  SMALL_FIRST_LETTERS();
  FIELDS(To, FlushTimer);
}
DESCRIBE(DbSpeedupCosts::DbTimeTable) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(Times).Elements("time");
}
// Two levels of lists: "timeTable" wraps entries called "times", and each of those holds its
// "time" elements directly, without another wrapper.
DESCRIBE(DbSpeedupCosts) {
  FIELD(Constants).Named("constants");
  FIELD(TimeTable).Items("timeTable", "times");
}

DESCRIBE(DbDisaster::DbConditions::DbHaveBuilding) { FIELD(BuildingId).Named("buildingId"); }
DESCRIBE(DbDisaster::DbConditions) { FIELD(HaveBuilding).Named("haveBuilding"); }
DESCRIBE(DbDisaster::DisasterOptions) {
  SMALL_FIRST_LETTERS();
  FIELDS(ActiveTime, MinDelayTime, MaxDelayTime, DayLimit, ProgressTime);
}
DESCRIBE(DbDisaster) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Conditions, Options);
  FIELD(NeedResources).Items("needResources", "resource");
  FIELD(Awards).Items("awards", "resource");
}
DESCRIBE(DbDisasters) { FIELD(Id).Named("id").AsAttribute(); }
// BASE adds the id attribute of the common part. The list is described here and not in the base
// because its elements are called "fire" in one kind and "flood" in the other.
DESCRIBE(DbFireDisasters) {
  BASE(DbDisasters);
  FIELD(Disasters).Elements("fire");
}
DESCRIBE(DbFloodDisasters) {
  BASE(DbDisasters);
  FIELD(Disasters).Elements("flood");
}
DESCRIBE(DbDifferentDisasters) {
  SMALL_FIRST_LETTERS();
  FIELDS(Fires, Flooding);
}

DESCRIBE(DbRestoration::RestorationOptions) { FIELD(ProgressTime).Named("progressTime"); }
DESCRIBE(DbRestoration) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(Options);
  FIELD(NeedResources).Items("needResources", "resource");
}
DESCRIBE(DbDifferentRestorations) {
  SMALL_FIRST_LETTERS();
  FIELDS(Fires, Flooding);
}
DESCRIBE(DbDisastersRoot) {
  FIELD(DifferentDisasters).Named("disasters");
  FIELD(DifferentRestorations).Named("restoration");
}

// The two names in capitals differ from their members in more than the first letter, so they are
// spelled out; the remaining fields follow the small-letter rule.
DESCRIBE(DbBank::DbCash::DbRates::DbGroup::DbRate) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(IapName).Named("IAP_NAME");
  FIELD(Iap).Named("IAP");
  FIELDS(BasePack, Discount, Icon, Info);
}
DESCRIBE(DbBank::DbCash::DbRates::DbGroup) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(ComfortPayment).Named("comfortPayment");
  FIELD(Rates).Elements("rate");
}
DESCRIBE(DbBank::DbCash::DbRates) { FIELD(Groups).Elements("group"); }
DESCRIBE(DbBank::DbCash) { FIELD(Rates).Named("rates"); }
DESCRIBE(DbBank) { FIELD(Cash).Named("cash"); }
// Both stores share one layout and add no fields; they differ only in the file that their Config
// names.
DESCRIBE(DbBankAndroid) { BASE(DbBank); }
DESCRIBE(DbBankIos) { BASE(DbBank); }

DESCRIBE(DbResourceExchange::DbPackage) {
  FIELD(id).AsAttribute();
  FIELDS(packageName, basePack, discount, cash);
}
DESCRIBE(DbResourceExchange::DbResource) {
  // The id of a resource is a value of AwardType, such as energy, and not a number as in the
  // packages below it.
  FIELD(Type).Named("id").AsAttribute();
  FIELD(Packages).Elements("package");
}
DESCRIBE(DbResourceExchange) { FIELD(Resources).Elements("resource"); }

// Without the small-letter rule USD keeps its capitals in the text. The product ids are child
// elements here, though one of them is called "id".
DESCRIBE(Db::DbMarketData::DbInApp) {
  FIELD(ProductIdIos).Named("id");
  FIELD(ProductIdAndroid).Named("ad");
  FIELD(USD);
}
DESCRIBE(Db::DbMarketData) { FIELD(Elements).Elements("iap"); }

}  // namespace ConfigsLib
