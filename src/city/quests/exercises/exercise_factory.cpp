#include "city/quests/exercises/exercise_factory.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/quests/exercises/city_exercises.h"
#include "city/quests/exercises/economy_exercises.h"
#include "city/quests/exercises/signal_exercise.h"
#include "city/quests/exercises/switch_zoom.h"
#include "telemetry/report.h"

namespace Ostrel::ExerciseFactory {

using namespace platform;

namespace {

using Type = ExerciseType;
using Signal = SignalExercise;
using Maker = Ptr<Exercise> (*)(const ExerciseOrigin& origin);

template <class Class, auto... arguments>
Ptr<Exercise> Make(const ExerciseOrigin& origin) {
  return New<Class>(origin, arguments...);
}

constexpr Signal::Priced byUnit = Signal::Priced::ByUnit;
template <Signal::Track track, Signal::Priced priced = Signal::Priced::No>
constexpr Maker counted = Make<Signal, track, Exercise::Tally::Kept, priced>;
template <Signal::Track track, Signal::Priced priced = Signal::Priced::No>
constexpr Maker once = Make<Signal, track, Exercise::Tally::None, priced>;

constexpr bool keepsPrice = true;  // the unit price that the server has stored holds

struct Kind {
  Type type;
  std::string_view name;
  Maker make;
  bool takesUnitCost = false;
};

constexpr Kind kinds[] = {
    {Type::CollectItems, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::FindItems, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::OlympicCollectItems, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::CollectSpecialist, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::FindTickets, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::StudyStudent, "CollectItems", Make<CollectItems>, keepsPrice},
    {Type::CollectWending, "CollectWending", Make<CollectItems>, keepsPrice},
    {Type::CollectGoods, "CollectCurrency", Make<CollectCurrency, AwardType::material, false>},
    {Type::EarnGoods, "CollectCurrency", Make<CollectCurrency, AwardType::material, true>},
    {Type::CollectMoney, "CollectCurrency", Make<CollectCurrency, AwardType::money, false>},
    {Type::EarnMoney, "CollectCurrency", Make<CollectCurrency, AwardType::money, true>},
    {Type::HaveMoney, "HaveCurrency", Make<HaveCurrency, AwardType::money>},
    {Type::MakeProduction, "MakeProduction", Make<MakeProduction>, keepsPrice},
    {Type::FillShop, "FillShop", counted<&Signal::FillShop, byUnit>, keepsPrice},
    {Type::MergeQuest, "CompleteMergeQuest", Make<CompleteMergeQuest>},

    {Type::HaveBuilding, "HaveBuilding", Make<HaveBuilding>},
    {Type::HaveColliseum, "HaveBuilding", Make<HaveBuilding, BuildingNamedBy(Type::HaveColliseum)>},
    {Type::HavePyramid, "HaveBuilding", Make<HaveBuilding, BuildingNamedBy(Type::HavePyramid)>},
    {Type::HaveSpas, "HaveBuilding", Make<HaveBuilding, BuildingNamedBy(Type::HaveSpas)>},
    {Type::BuildBuilding, "BuildBuilding", counted<&Signal::BuildBuilding>, keepsPrice},
    {Type::BuildBuildingProduction, "BuildBuilding", counted<&Signal::BuildBuilding>, keepsPrice},
    {Type::BuildDecoration, "BuildBuilding", counted<&Signal::BuildBuilding, byUnit>, keepsPrice},
    {Type::HaveEntity, "HaveEntity", Make<HaveEntity>},
    {Type::HaveDecoration, "HaveEntity", Make<HaveEntity>},
    {Type::UpgradeBuilding, "UpgradeBuilding", Make<HaveEntity>},
    {Type::HaveBuildingStep, "HaveBuildingStep", once<&Signal::HaveBuildingStep>},
    {Type::HaveExpansion, "HaveExpansion", Make<HaveExpansion>},
    {Type::ClearJunk, "ClearJunk", Make<ClearJunk>, keepsPrice},

    {Type::SwitchZoom, "SwitchZoom", Make<SwitchZoom>},
    {Type::SwitchMusic, "SwitchMusic", once<&Signal::SwitchMusic>},
    {Type::FullScreen, "Fullscreen", once<&Signal::Fullscreen>},

    {Type::CollectFromBuilding, "CollectFromBuilding", counted<&Signal::CollectFromBuilding, byUnit>,
     keepsPrice},
    {Type::CollectFromHouse, "CollectFromHouse", counted<&Signal::CollectFromHouse, byUnit>, keepsPrice},
    {Type::StartProduction, "StartProduction", counted<&Signal::StartProduction>},
    {Type::CraftStart, "CraftStart", counted<&Signal::CraftStart>},
    {Type::FireExtinguish, "FireExtinguish", counted<&Signal::FireExtinguish, byUnit>, keepsPrice},
    {Type::RemoveSpecificObstacle, "RemoveSpecificObstacle", Make<RemoveSpecificObstacle>},
    {Type::RotateEntity, "RotateEntity", once<&Signal::RotateEntity>},
    {Type::MoveEntity, "MoveEntity", once<&Signal::MoveEntity>},
    {Type::HaveParty, "HaveParty", once<&Signal::HaveParty, byUnit>, keepsPrice},
    {Type::LaunchParty, "HaveParty", counted<&Signal::HaveParty, byUnit>, keepsPrice},
    {Type::MakePopulation, "MakePopulation", Make<MakePopulation>},

    {Type::ExpeditionLocationOpened, "ExpeditionLocationOpened", counted<&Signal::ExpeditionLocationOpened>},
    {Type::OpenExpeditionZone, "OpenExpeditionZone", counted<&Signal::OpenExpeditionZone>},
    {Type::ObstaclePathAwailable, "ObstaclePathAwailable", counted<&Signal::ObstaclePathAwailable>},
    {Type::CharacterAnimation, "CharacterAnimation", counted<&Signal::CharacterAnimation>},
    {Type::OpenLocation, "OpenLocation", once<&Signal::OpenLocation>},

    {Type::AddFriend, "AddRandomFriend", counted<&Signal::AddRandomFriend, byUnit>, keepsPrice},
    {Type::HelpFriends, "HelpFriends", counted<&Signal::HelpFriends, byUnit>, keepsPrice},
    {Type::VisitFriends, "VisitFriends", counted<&Signal::VisitFriends, byUnit>, keepsPrice},

    {Type::CompleteQuest, "CompleteQuest", once<&Signal::CompleteQuest>},
    {Type::CompleteQuestInLocation, "CompleteQuest", once<&Signal::CompleteQuest>},
    {Type::CompleteOrder, "CompleteOrder", once<&Signal::CompleteOrder>},
    {Type::QuestReady, "QuestReady", counted<&Signal::QuestReady>},
    {Type::QuestShowed, "QuestShowed", counted<&Signal::QuestShowed>},
    {Type::LevelReached, "LevelReached", counted<&Signal::LevelReached>},
    {Type::EnergyMaxReached, "EnergyMaxReached", counted<&Signal::EnergyMaxReached>},
    {Type::ItemLimitReached, "ItemLimitReached", counted<&Signal::ItemLimitReached>},
};

Ptr<Exercise> MakeKind(Type type, ExerciseOrigin origin) {
  const auto kind = std::ranges::find(kinds, type, &Kind::type);
  if (kind == std::end(kinds)) return {};
  origin.Kind = kind->name;
  if (!kind->takesUnitCost) origin.ItemPrice.reset();
  return kind->make(origin);
}

template <class Enum>
Enum Named(const JsonObject& object, std::string_view key) {
  const std::string name = object.GetNonEmptyString(key);
  Enum value{};
  if (!FromName(name, value)) Raise("A task has the unknown {} \"{}\"", key, name);
  return value;
}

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
  return {.type = Type::MakeProduction,
          .itemId = entity * 100 + production,
          .remove = remove,
          .icon = building.BuildingData.value().Productions.Get(production).Icon};
}

MadeUpRow ItemRow(const JsonObject& parameters) {
  const int id = parameters.GetNonNullInt("item_id");
  const Ptr<ItemData> item = TheDataBase().GetItemData(id);
  if (!item) Raise("A task asks for the item {}, which is not in the tables", id);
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
  if (description->Value == origin.ActualCount) origin.State = ExerciseState::Finished;
  return MakeKind(description->Type, origin);
}

std::vector<Ptr<Exercise>> ParseExercises(const JsonObject& quest, bool makeProductionTypeRemove) {
  std::vector<Ptr<Exercise>> exercises;
  for (const JsonValue& entry : quest["exercises"].AsArray()) {
    const JsonObject task = entry.AsObject();
    const ExerciseState state = task.GetObject("state") ? StateOf(task) : ExerciseState::Started;
    exercises.push_back(ParseExercise(task, quest.GetObject("state"), state, makeProductionTypeRemove));
  }
  return exercises;
}

Ptr<Exercise> ParseExercise(const JsonObject& exerciseData, const std::optional<JsonObject>& questStateJson,
                            ExerciseState exerciseState, bool makeProductionTypeRemove) {
  const Type type = Named<Type>(exerciseData, "type");
  const int need = exerciseData.GetNonNullInt("need"), collected = exerciseData.GetNonNullInt("collected");
  const auto make = [&](const MadeUpRow& row, int count) {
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
  const bool isOfPromotion =
      data.Source == ItemSource::Orderboard || data.Source == ItemSource::PromotionCraft;
  return !isOfPromotion || data.CashPrice != 0;
}

}  // namespace Ostrel::ExerciseFactory
