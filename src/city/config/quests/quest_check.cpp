/*
 * Goes through the loaded quests and logs settings that cannot work, such as unknown items,
 * missing buildings or events without an id. Validate runs Check on the global entity table and
 * throws if it returns false; Check looks at the events first and then makes one ExerciseCheck for
 * each exercise. Some findings are only logged, others also make the result false. Nothing stops
 * at the first finding, so one run lists them together.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/quests/quests_db.h"
#include "city/config/validation/friend_help_drop.h"
#include "city/config/validation/source_xml.h"

// Finds quests that nobody could finish.
namespace Ostrel {

using namespace platform;

// Compares the resource type of the item with the loot of each building's productions, then asks
// the friend help drops and the club events. Entities without building data are passed over.
bool HasItemDrop(int itemId, const Table<int, EntityData>& entities) {
  for (const auto& [id, entity] : entities) {
    if (!entity->BuildingData) continue;
    for (const auto& [number, production] : entity->BuildingData->Productions) {
      for (const Loot& drop : production->Outcoming)
        if (drop.Resource->ResourceType() == ItemResourceType(itemId)) return true;
    }
  }
  return ValidateFriendHelpDrop::ExistItemId(itemId) || TheDataBase().GetEventDataByBuildingItem(itemId);
}

namespace {

// Items from other sources are not searched for, as they need no drop to be had.
bool MustDrop(ItemSource source) {
  return source == ItemSource::Drop || source == ItemSource::Earn || source == ItemSource::Ticket ||
         source == ItemSource::FriendDrop;
}

// One exercise of one quest.
class ExerciseCheck {
 public:
  // Keeps references to the exercise and the entities, so it must not outlive them; Check uses it
  // as a temporary. The index counts from 0, in the messages too.
  ExerciseCheck(int quest, std::size_t index, const ExerciseDescription& exercise,
                const Table<int, EntityData>& entities)
      : name_(Format("Quest {}. Exercise {}", quest, index)),
        source_{"quests_mob.xml", quest, "exercise", {}, index},
        exercise_(exercise),
        entities_(entities) {}

  bool IsValid() {
    // A task without a value passes; 0 and negative numbers do not.
    if (exercise_.Value && *exercise_.Value < 1) Fault("Value is equal or less than 0.");
    if (AsksForItem(exercise_.Type)) CheckItem();
    switch (exercise_.Type) {
      case ExerciseType::Unknown:
        LogError("{} type is unknown.", Named());
        isValid_ = false;
        break;
      case ExerciseType::CollectGoods:
      case ExerciseType::EarnGoods:
      case ExerciseType::CollectMoney:
      case ExerciseType::EarnMoney:
        // Just a warning: a needless id leaves the quest valid.
        if (exercise_.ItemId != 0) LogWarning("{}. {} has ItemId.", Named(), ToText(exercise_.Type));
        break;
      case ExerciseType::MakeProduction:
        CheckProduction();
        break;
      case ExerciseType::CollectWending:
        CheckHasNoCash();
        break;
      default:
        break;
    }
    return isValid_;
  }

 private:
  // Logs and makes the result false, while Note logs an error and leaves the result as it is.
  void Fault(const std::string& what) {
    Note(what);
    isValid_ = false;
  }
  void Note(const std::string& what) const { LogError("{}. {}", Named(), what); }
  std::string Named() const { return source_.Place() + name_; }

  void CheckHasNoCash() {
    if (exercise_.Cash) Fault("Has \"cash\" field.");
  }

  void CheckProduction() {
    // Fault returns nothing, so this reports and leaves in one step, skipping the checks that need
    // an id.
    if (exercise_.ItemId == 0) return Fault(ToText(exercise_.Type) + " hasn't ItemId.");
    const int building = Production::GetBuildingIdFromProductionId(exercise_.ItemId);
    const int production = Production::GetItemIdFromProductionId(exercise_.ItemId);
    const Ptr<EntityData> entity = entities_.Find(building);
    if (!entity) {
      // A missing building makes the quest invalid, but a missing production of a known building
      // is only noted. With 9801 the building is 98, and the message names that number.
      Fault(Format("Described entity {}, doesn't exist.", building));
    } else if (!entity->BuildingData || !entity->BuildingData->Productions.contains(production)) {
      Note(Format("Described production {} for entity {}, doesn't exist.", production, building));
    }
    CheckHasNoCash();
  }

  void CheckItem() {
    const Ptr<ItemData> item = TheDataBase().GetItemData(exercise_.ItemId);
    // The checks below read the item, so an unknown one ends here.
    if (!item) return Fault(Format("Unknown itemId {}.", exercise_.ItemId));
    if (MustDrop(item->Source) && !HasItemDrop(item->Id, entities_)) {
      Note(Format("Item {} has bad drop.", item->Id));
    }
    CheckHasNoCash();
  }

  const std::string name_;
  const SourceElement source_;
  const ExerciseDescription& exercise_;
  const Table<int, EntityData>& entities_;
  bool isValid_ = true;
};

}  // namespace

bool QuestsDB::Check(const Table<int, EntityData>& entities) const {
  bool isValid = true;
  const auto fault = [&](int quest, std::string_view what) {
    LogError("{}Quest {} error: EventType is Special but {}",
             SourceElement{"quests_mob.xml", quest, "event"}.Place(), quest, what);
    isValid = false;
  };
  for (const auto& [id, quest] : Quests) {
    // Only Special quests are held to these rules: they need an event id and must not ignore the
    // event. A quest that breaks both is logged twice.
    if (quest->EventType != QuestEventType::Special) continue;
    if (!quest->EventId) fault(id, "EventId hasn't value");
    if (quest->IgnoreEvent) fault(id, "IgnoreEvent is true.");
  }
  for (const auto& [id, quest] : Quests) {
    // The &= calls IsValid even after an earlier failure; a && with isValid in front would leave
    // later exercises unlogged.
    for (std::size_t i = 0; i < quest->Exercises.size(); ++i)
      isValid &= ExerciseCheck(id, i, *quest->Exercises[i], entities).IsValid();
  }
  return isValid;
}

void QuestsDB::Validate() const {
  // Reads the global entity table, which has to be filled by now. The details are in the log by
  // the time this throws.
  if (!Check(TheDataBase().EntitiesDB)) throw ValidateException("Fix quests.xml before continue.");
}

}  // namespace Ostrel
