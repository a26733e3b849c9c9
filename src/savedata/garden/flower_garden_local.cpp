/*
 * Names the saved fields of the flower garden's records and builds a new garden with three
 * factories, the first of them open. The short numbers are the names under which the fields are
 * saved.
 */
#include "savedata/garden/flower_garden_local.h"

#include "platform/object/described.h"
#include "savedata/tables/flower_tables.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FlowerGardenInventorySlotLocal) {
  FIELD(Type).Named("1");
  FIELD(Count).Named("2");
}
DESCRIBE(FlowerGardenInventoryLocal) { FIELD(Slots).Named("1"); }
DESCRIBE(FlowerGardenFactoryLocal) {
  // The numbers do not follow the order of this list; they must stay unique within a record and
  // keep their field, or older saves no longer match.
  FIELD(Duration).Named("8");
  FIELD(NumberProgress).Named("9");
  FIELD(IsOpen).Named("1");
  FIELD(Start).Named("2");
  FIELD(End).Named("3");
  FIELD(QuestItems).Named("4");
  FIELD(TimeSkipJewel).Named("5");
  FIELD(ProductAmount).Named("6");
  FIELD(ReservAmount).Named("7");
}
DESCRIBE(FlowerGardenShopQuestItemLocal) {
  FIELD(TableId).Named("1");
  FIELD(RefreshStart).Named("2");
  FIELD(Slot).Named("3");
}
DESCRIBE(FlowerGardenShopQuestLocal) { FIELD(Items).Named("1"); }
DESCRIBE(FlowerGardenLocal) {
  FIELD(Inventory).Named("1");
  FIELD(Factories).Named("2");
  FIELD(Quest).Named("3");
}

Record<FlowerGardenFactoryLocal> FlowerGardenFactoryLocal::Create(bool isOpen) {
  Record<FlowerGardenFactoryLocal> factory;
  // A fresh Record already holds its object, so it can be used at once.
  factory->IsOpen.Set(isOpen);
  return factory;
}

Ref<GDEFlowerGardenShopItemQuestData> FlowerGardenShopQuestItemLocal::Data() const {
  // The row is looked up on each call, as just its id is saved.
  return FlowerGardenShopItemQuestData::GetData(TableId);
}

FlowerGardenLocal::FlowerGardenLocal() {
  for (const bool isOpen : {true, false, false})
    Factories.push_back(FlowerGardenFactoryLocal::Create(isOpen));
}

int FlowerGardenLocal::GetOpenedFactoryCount() const {
  return static_cast<int>(
      std::ranges::count_if(Factories, [](const auto& factory) { return factory->IsOpen.Get(); }));
}

}  // namespace Vestra
