/*
 * Turns server data and configuration rows into tasks. MakeExercise takes a row that exists and
 * adds the saved state, count and unit price; ParseExercise first makes up a row from the JSON of
 * a quest. Both end in MakeKind, which finds the maker in the table of kinds. Malformed data
 * raises, while a type without a maker gives an empty pointer, so callers must look before they
 * use a task.
 */
#include "city/quests/exercises/exercise_factory.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/quests/exercises/exercise_kinds.h"
#include "telemetry/report.h"

namespace Ostrel::ExerciseFactory {

using namespace platform;

namespace {

using Type = ExerciseType;

Ptr<Exercise> MakeKind(Type type, ExerciseOrigin origin) {
  const auto kind = ExerciseKind::Of(type);
  if (!kind || !kind->counting.make) return {};
  origin.Kind = kind->counting.name;
  // Init then works the price out anew, as it leaves alone a price that is already there.
  if (!kind->counting.keepsPrice) origin.ItemPrice.reset();
  return kind->counting.make(origin);
}

template <class Enum>
Enum Named(const JsonObject& object, std::string_view key) {
  const std::string name = object.GetNonEmptyString(key);
  Enum value{};
  if (!FromName(name, value)) Raise("A task has the unknown {} \"{}\"", key, name);
  return value;
}

// The state comes either as an object with a name or as a bare number; without one the task counts
// as started.
ExerciseState StateOf(const JsonObject& task) {
  if (const auto named = task.GetObject("state")) return Named<ExerciseState>(*named, "name");
  return static_cast<ExerciseState>(task.GetInt("state", static_cast<int>(ExerciseState::Started)));
}

std::optional<float> UnitCostOf(const JsonObject& task) {
  const JsonValue* cost = task.Find("unit_cost");
  if (!cost || cost->IsNull()) return {};
  return static_cast<float>(cost->AsNumber());
}

// The row of a task that the server has made up.
struct MadeUpRow {
  Type type;
  int itemId = 0;
  std::optional<float> cash = {};
  bool remove = false;
  std::string icon = {};
  bool canSkip = true;

  Ptr<ExerciseDescription> Asking(int need) const {
    return New<ExerciseDescription>(type, need, itemId, cash, remove, "", icon, canSkip, "", false);
  }
};

MadeUpRow ProductionRow(const JsonObject& parameters, bool remove) {
  const int entity = parameters.GetNonNullInt("entity_id"),
            production = parameters.GetNonNullInt("production_id");
  const EntityData& building = TheDataBase().EntitiesDB.Get(entity);
  // MakeProduction takes the two ids from this one number: building 12 with production 3 gives
  // 1203. Production ids must stay below 100, or two pairs could share a number.
  return {.type = Type::MakeProduction,
          .itemId = entity * 100 + production,
          .remove = remove,
          .icon = building.BuildingData.value().Productions.Get(production).Icon};
}

MadeUpRow ItemRow(const JsonObject& parameters) {
  const int id = parameters.GetNonNullInt("item_id");
  const Ptr<ItemData> item = TheDataBase().GetItemData(id);
  if (!item) Raise("A task asks for the item {}, which is not in the tables", id);
  // The cash price serves only while no unit price is known; an item that cannot be skipped gets
  // none at all.
  const bool canSkip = CheckCanSkipWithoutConfigs(*item);
  return {.type = Type::CollectItems,
          .itemId = id,
          .cash = canSkip ? std::optional(static_cast<float>(item->CashPrice)) : std::nullopt,
          .remove = true,
          .icon = item->Model,
          .canSkip = canSkip};
}

}  // namespace

Ptr<Exercise> MakeExercise(Ptr<ExerciseDescription> description,
                           const std::optional<JsonObject>& exerciseInfo) {
  ExerciseOrigin origin{description};
  if (exerciseInfo) {
    origin.State = StateOf(*exerciseInfo);
    origin.ItemPrice = UnitCostOf(*exerciseInfo);
    if (const JsonValue* collected = exerciseInfo->Find("collected")) origin.ActualCount = collected->ToInt();
  }
  // A full count outweighs the saved state: with a need of 5 and 5 collected the task is finished.
  // A row without a value never matches, not even at 0.
  if (description->Value == origin.ActualCount) origin.State = ExerciseState::Finished;
  return MakeKind(description->Type, origin);
}

std::vector<Ptr<Exercise>> ParseExercises(const JsonObject& quest, bool makeProductionTypeRemove) {
  std::vector<Ptr<Exercise>> exercises;
  for (const JsonValue& entry : quest["exercises"].AsArray()) {
    const JsonObject task = entry.AsObject();
    const ExerciseState state = task.GetObject("state") ? StateOf(task) : ExerciseState::Started;
    // Empty tasks are kept too, so that places in the list match those in the quest.
    exercises.push_back(ParseExercise(task, quest.GetObject("state"), state, makeProductionTypeRemove));
  }
  return exercises;
}

Ptr<Exercise> ParseExercise(const JsonObject& exerciseData, const std::optional<JsonObject>& questStateJson,
                            ExerciseState exerciseState, bool makeProductionTypeRemove) {
  const Type type = Named<Type>(exerciseData, "type");
  const int need = exerciseData.GetNonNullInt("need"), collected = exerciseData.GetNonNullInt("collected");
  const auto make = [&](const MadeUpRow& row, int count) {
    // The maker follows the type that was sent, not the one in the row: EarnGoods gets a row of
    // CollectGoods and is still made to count what is earned.
    return MakeKind(type, {row.Asking(need), exerciseState, count, UnitCostOf(exerciseData)});
  };
  switch (type) {
    case Type::CollectGoods:
    case Type::CollectMoney:
    case Type::HaveMoney:
    case Type::MergeQuest:
      if (!questStateJson) Raise("A quest with a task {} has no state", NameOf(type));
      return make({type}, questStateJson->GetInt("count", 0));
    case Type::EarnGoods:
      return make({Type::CollectGoods}, 0);
    case Type::EarnMoney:
      return make({Type::CollectMoney}, 0);
    case Type::MakeProduction:
      return make(ProductionRow(exerciseData["parameters"].AsObject(), makeProductionTypeRemove), collected);
    case Type::CollectItems:
      return make(ItemRow(exerciseData["parameters"].AsObject()), 0);
    default:
      Vestra::Report::Error("not implemented exercise type: " + ToText(type));
      return {};
  }
}

// What only orders and promotions bring has no other price than its own.
bool CheckCanSkipWithoutConfigs(const ItemData& data) {
  // An Orderboard or PromotionCraft item at 0 cash cannot be skipped, at 5 it can; items of other
  // sources can at either price.
  const bool isOfPromotion =
      data.Source == ItemSource::Orderboard || data.Source == ItemSource::PromotionCraft;
  return !isOfPromotion || data.CashPrice != 0;
}

}  // namespace Ostrel::ExerciseFactory
