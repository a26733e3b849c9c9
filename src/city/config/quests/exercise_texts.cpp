#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/config/quests/exercise_description.h"
#include "city/hud/hints/hint_text_factory.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/static_tables.h"
#include "telemetry/report.h"

// What the screens of quests say about a task.
namespace Ostrel {

using namespace platform;

namespace {

using Exercise = ExerciseDescription;

// --- What a task is about

int EntityOf(const Exercise& exercise) {
  const int named = BuildingNamedBy(exercise.Type);
  return named ? named : exercise.ItemId;
}
std::string EntityTag(const Exercise& exercise) { return Localization::GetEntityNameTag(EntityOf(exercise)); }

std::optional<int> UpgradesFrom(int entityId) {
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(entityId);
  return entity && entity->BuildingData ? entity->BuildingData->UpgradesFrom : std::nullopt;
}
std::string OldBuildingTag(const Exercise& exercise) {
  return Localization::GetEntityNameTag(UpgradesFrom(exercise.ItemId).value_or(exercise.ItemId));
}

struct AskedProduction {
  explicit AskedProduction(const Exercise& exercise)
      : building(Production::GetBuildingIdFromProductionId(exercise.ItemId)) {
    const Ptr<EntityData> entity = TheDataBase().GetEntityData(building);
    if (!entity || !entity->BuildingData) return;
    isFarm = entity->BuildingData->IsFarm;
    const int id = Production::GetItemIdFromProductionId(exercise.ItemId);
    if (const auto production = entity->BuildingData->Productions.Find(id)) name = production->LocKey;
  }

  int building;
  bool isFarm = false;
  std::string name;
};

Ptr<ItemData> ItemOf(const Exercise& exercise) { return TheDataBase().GetItemData(exercise.ItemId); }

// --- Values for the texts

JsonValue Count(const Exercise& exercise) { return exercise.Value; }
JsonValue CountOf(const Exercise& exercise, std::string_view object) {
  return JsonObject{{"count", exercise.Value}, {"object", object}};
}
JsonValue CountOfEntity(const Exercise& exercise) { return CountOf(exercise, EntityTag(exercise)); }
JsonValue OldBuilding(const Exercise& exercise) { return OldBuildingTag(exercise); }
JsonValue QuestName(const Exercise& exercise) { return Format("#QUEST_{}_NAME", exercise.ItemId); }
JsonValue OnlyCount(const Exercise& exercise) {
  return exercise.Value ? JsonObject{{"count", *exercise.Value}} : JsonObject();
}

JsonValue Accusative(const std::string& tag) { return Localization::InflectionClass{tag, "acc"}; }
JsonValue EntityAccusative(const Exercise& exercise) { return Accusative(EntityTag(exercise)); }
JsonValue ShowBuilding(const std::string& tag) {
  return JsonObject{{"button", "#SHOW"}, {"building", Accusative(tag)}};
}
JsonValue ShowOldBuilding(const Exercise& exercise) { return ShowBuilding(OldBuildingTag(exercise)); }
JsonValue ShowEntity(const Exercise& exercise) { return ShowBuilding(EntityTag(exercise)); }

// --- Tasks whose text depends on more than their type

std::string ProductionText(const Exercise& exercise) {
  const AskedProduction asked(exercise);
  const std::string_view verb = exercise.Type == ExerciseType::StartProduction ? "START" : "MAKE";
  return Localization::LocEx(Format("#EXERCISE_{}_PRODUCTION{}", verb, asked.isFarm ? "_FARM" : ""),
                             CountOf(exercise, asked.name));
}

std::string FillShopText(const Exercise& exercise) {
  return Localization::LocEx("#EXERCISE_FILL_SHOP",
                             exercise.ItemId == 0 ? "#EXERCISE_FILL_SHOP_BASE" : EntityTag(exercise));
}

std::string CollectFromBuildingText(const Exercise& exercise) {
  const std::string from =
      exercise.ItemId == 0 ? "#EXERCISE_COLLECT_FROM_BUILDING_BASE" : EntityTag(exercise);
  return Localization::LocEx("#EXERCISE_COLLECT_FROM_BUILDING", CountOf(exercise, from));
}

std::string ClearJunkText(const Exercise& exercise) {
  if (exercise.ItemId == 0) return Localization::LocEx("#EXERCISE_CLEAR_JUNK", Count(exercise));
  return Localization::LocEx("#EXERCISE_CLEAR_JUNK_CONCRETE",
                             CountOf(exercise, Format("#DECOR_{}", exercise.ItemId)));
}

std::string PartyText(const Exercise& exercise) {
  const std::string_view verb = exercise.Type == ExerciseType::HaveParty ? "HAVE" : "LAUNCH";
  return Localization::LocEx(Format("#EXERCISE_{}_PARTY_{}", verb, exercise.ItemId), Count(exercise));
}

std::string HelpFriendsText(const Exercise& exercise) {
  if (exercise.ItemId == 0) return Localization::LocEx("#EXERCISE_HELP_FRIENDS_ANY", Count(exercise));
  return Localization::LocEx("#EXERCISE_HELP_FRIENDS", EntityTag(exercise));
}

std::string ItemsText(const Exercise& exercise) {
  const Ptr<ItemData> item = ItemOf(exercise);
  if (!item) return "";
  std::string_view key = "#EXERCISE_COLLECT_ITEMS_X";
  if (exercise.Type == ExerciseType::StudyStudent) key = "#EXERCISE_STUDY_STUDENT";
  if (item->Source == ItemSource::Ask) key = "#EXERCISE_COLLECT_ITEMS";
  if (item->Source == ItemSource::Ticket) key = "#EXERCISE_FIND_TICKETS_X";
  return Localization::LocEx(key, CountOf(exercise, Localization::GetItem(exercise.ItemId)));
}

// A key of the merge game's own texts.
std::string MergeQuestText(const Exercise& exercise) {
  if (!exercise.Value) return "";
  const auto quest = Vestra::GDEDataManager::Get<Vestra::GDEMergeQuestData>(*exercise.Value);
  return quest ? quest->Title : "";
}

std::string ProductionHint(const Exercise& exercise) {
  const AskedProduction asked(exercise);
  const JsonObject names{{"building", Accusative(Localization::GetEntityNameTag(asked.building))},
                         {"item", Accusative(asked.name)}};
  return Localization::LocEx(
      asked.isFarm ? "#EXERCISE_MAKE_PRODUCTION_FARM_HINT" : "#EXERCISE_MAKE_PRODUCTION_HINT", names);
}

std::string BuildingHint(const Exercise& exercise) {
  if (const std::optional<int> old = UpgradesFrom(EntityOf(exercise))) {
    return Localization::LocEx("#EXERCISE_BUILDING_UPGRADE_COMMON_HINT",
                               ShowBuilding(Localization::GetEntityNameTag(*old)));
  }
  return Localization::LocEx("#EXERCISE_BUILDING_COMMON_HINT", ShowEntity(exercise));
}

std::string FillShopHint(const Exercise& exercise) {
  return Localization::LocEx("#EXERCISE_FILL_SHOP_HINT",
                             exercise.ItemId == 0 ? "#EXERCISE_FILL_SHOP_BASE" : EntityAccusative(exercise));
}

std::string CollectFromBuildingHint(const Exercise& exercise) {
  if (exercise.ItemId == 0) return Localization::Loc("#EXERCISE_EARN_MONEY_HINT_MOBILE");
  return Localization::LocEx("#EXERCISE_COLLECT_FROM_BUILDING_HINT", EntityTag(exercise));
}

std::string PartyHint(const Exercise& exercise) {
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(exercise.ItemId);
  return Localization::LocEx("#EXERCISE_PARTY_COMMON_HINT",
                             Accusative(Localization::GetEntityNameTag(party ? party->EntityId : 0)));
}

std::string HelpFriendsHint(const Exercise& exercise) {
  if (exercise.ItemId == 0) return Localization::Loc("#EXERCISE_HELP_FRIENDS_ANY_HINT");
  return Localization::LocEx("#EXERCISE_HELP_FRIENDS_HINT", EntityAccusative(exercise));
}

std::string ItemsHint(const Exercise& exercise) {
  return HintTextFactory::GetCollectItemsHint(exercise.ItemId).value_or("");
}

// --- The texts by type

struct Rule {
  ExerciseType type;
  std::string_view key;
  JsonValue (*parameter)(const Exercise& exercise) = nullptr;  // null: the text has no places
  std::string (*text)(const Exercise& exercise) = nullptr;     // instead of the key

  std::string TextOf(const Exercise& exercise) const {
    if (text) return text(exercise);
    return parameter ? Localization::LocEx(key, parameter(exercise)) : Localization::Loc(key);
  }
};

using enum ExerciseType;

constexpr Rule descriptions[] = {
    {HaveBuilding, "#EXERCISE_HAVE_BUILDING", CountOfEntity},
    {HaveColliseum, "#EXERCISE_HAVE_BUILDING", CountOfEntity},
    {HavePyramid, "#EXERCISE_HAVE_BUILDING", CountOfEntity},
    {HaveSpas, "#EXERCISE_HAVE_BUILDING", CountOfEntity},
    {BuildBuilding, "#EXERCISE_BUILD_BUILDING", CountOfEntity},
    {BuildBuildingProduction, "#EXERCISE_BUILD_BUILDING", CountOfEntity},
    {BuildDecoration, "#EXERCISE_BUILD_BUILDING", CountOfEntity},
    {HaveEntity, "#EXERCISE_HAVE_ENTITY", CountOfEntity},
    {HaveDecoration, "#EXERCISE_HAVE_ENTITY", CountOfEntity},
    {MakeProduction, "", {}, ProductionText},
    {StartProduction, "", {}, ProductionText},
    {FillShop, "", {}, FillShopText},
    {UpgradeBuilding, "#EXERCISE_UPGRADE_BUILDING", OldBuilding},
    {CollectFromBuilding, "", {}, CollectFromBuildingText},
    {ClearJunk, "", {}, ClearJunkText},
    {HaveParty, "", {}, PartyText},
    {LaunchParty, "", {}, PartyText},
    {HelpFriends, "", {}, HelpFriendsText},
    {CompleteQuest, "#EXERCISE_COMPLETE_QUEST", QuestName},
    {CompleteQuestInLocation, "#EXERCISE_COMPLETE_QUEST", QuestName},
    {CollectItems, "", {}, ItemsText},
    {FindItems, "", {}, ItemsText},
    {OlympicCollectItems, "", {}, ItemsText},
    {CollectSpecialist, "", {}, ItemsText},
    {FindTickets, "", {}, ItemsText},
    {StudyStudent, "", {}, ItemsText},
    {AddFriend, "#EXERCISE_ADD_FRIEND", OnlyCount},
    {MergeQuest, "", {}, MergeQuestText},
    {CollectGoods, "#EXERCISE_COLLECT_GOODS", Count},
    {EarnGoods, "#EXERCISE_EARN_GOODS", Count},
    {VisitFriends, "#EXERCISE_VISIT_FRIENDS", Count},
    {CollectFromHouse, "#EXERCISE_COLLECT_FROM_HOUSE", Count},
    {CollectMoney, "#EXERCISE_COLLECT_MONEY", Count},
    {HaveMoney, "#EXERCISE_COLLECT_MONEY", Count},
    {EarnMoney, "#EXERCISE_EARN_MONEY", Count},
    {MakePopulation, "#EXERCISE_MAKE_POPULATION", Count},
    {MakeOrder, "#DAILY_ACTIVITIES_DO_ORDERS", Count},
    {FinishContract, "#DAILY_ACTIVITIES_COMPLETE_CONTRACTS", Count},
    {HaveExpansion, "#EXERCISE_HAVE_EXPANSION"},
    {RotateEntity, "#EXERCISE_ROTATE_ENTITY"},
    {MoveEntity, "#EXERCISE_MOVE_ENTITY"},
    {FullScreen, "#EXERCISE_FULL_SCREEN"},
    {SwitchZoom, "#EXERCISE_SWITCH_ZOOM"},
    {CompleteOrder, "#EXERCISE_COMPLETE_ANY_ORDER"},
    {FireExtinguish, "#EXERCISE_FIRE_EXTINGUISH"},
    {SwitchMusic, "#EXERCISE_SWITCH_MUSIC"},
    {CollectWending, "#EXERCISE_COLLECT_WENDING"},
    {RemoveSpecificObstacle, "#EXERCISE_DESTROY_EXPEDITION_OBSTACKLE_MOBILE"},
    {OpenExpeditionZone, "#EXERCISE_UNLOCK_EXPEDITION_ZONE_MOBILE"},
    {ExpeditionLocationOpened, "#MOBILE_LEE_EXPEDITION_GO_TO_NEXT_ISLAND"},
};

constexpr Rule hints[] = {
    {HaveBuilding, "", {}, BuildingHint},
    {HaveColliseum, "", {}, BuildingHint},
    {HavePyramid, "", {}, BuildingHint},
    {HaveSpas, "", {}, BuildingHint},
    {BuildBuilding, "#EXERCISE_BUILD_BUILDING_HINT", EntityAccusative},
    {BuildBuildingProduction, "#EXERCISE_BUILD_BUILDING_HINT", EntityAccusative},
    {BuildDecoration, "#EXERCISE_BUILD_BUILDING_HINT", EntityAccusative},
    {HaveEntity, "#EXERCISE_BUILD_BUILDING_HINT_MOBILE", EntityAccusative},
    {HaveDecoration, "#EXERCISE_BUILD_BUILDING_HINT_MOBILE", EntityAccusative},
    {MakeProduction, "", {}, ProductionHint},
    {StartProduction, "", {}, ProductionHint},
    {FillShop, "", {}, FillShopHint},
    {UpgradeBuilding, "#EXERCISE_BUILDING_UPGRADE_COMMON_HINT", ShowOldBuilding},
    {CollectFromBuilding, "", {}, CollectFromBuildingHint},
    {HaveParty, "", {}, PartyHint},
    {LaunchParty, "", {}, PartyHint},
    {HelpFriends, "", {}, HelpFriendsHint},
    {HaveBuildingStep, "#EXERCISE_BUILDING_COMMON_HINT", ShowEntity},
    {CollectItems, "", {}, ItemsHint},
    {FindItems, "", {}, ItemsHint},
    {OlympicCollectItems, "", {}, ItemsHint},
    {CollectSpecialist, "", {}, ItemsHint},
    {FindTickets, "", {}, ItemsHint},
    {StudyStudent, "", {}, ItemsHint},
    {CollectGoods, "#EXERCISE_EARN_GOODS_HINT_MOBILE_SHORT"},
    {EarnGoods, "#EXERCISE_EARN_GOODS_HINT_MOBILE_SHORT"},
    {HaveExpansion, "#EXERCISE_HAVE_EXPANSION_HINT"},
    {VisitFriends, "#EXERCISE_VISIT_FRIENDS_HINT"},
    {RotateEntity, "#EXERCISE_ROTATE_ENTITY_HINT"},
    {MoveEntity, "#EXERCISE_MOVE_ENTITY_HINT"},
    {ClearJunk, "#EXERCISE_CLEAR_JUNK_HINT_MOBILE"},
    {CollectFromHouse, "#EXERCISE_COLLECT_FROM_HOUSE_HINT"},
    {FullScreen, "#EXERCISE_FULL_SCREEN_HINT"},
    {CollectMoney, "#EXERCISE_EARN_MONEY_HINT"},
    {EarnMoney, "#EXERCISE_EARN_MONEY_HINT"},
    {SwitchZoom, "#EXERCISE_SWITCH_ZOOM_HINT"},
    {MakePopulation, "#EXERCISE_MAKE_POPULATION_HINT"},
    {FireExtinguish, "#EXERCISE_FIRE_EXTINGUISH_HINT_MOBILE"},
    {SwitchMusic, "#EXERCISE_SWITCH_MUSIC_HINT"},
    {CollectWending, "#EXERCISE_COLLECT_WENDING_HINT"},
    {MakeOrder, "#DAILY_ACTIVITIES_DO_ORDERS_HINT"},
    {FinishContract, "#DAILY_ACTIVITIES_COMPLETE_CONTRACTS_HINT"},
    {RemoveSpecificObstacle, "#HINT_DESTROY_EXPEDITION_OBSTACKLE_MOBILE"},
    {OpenExpeditionZone, "#HINT_UNLOCK_EXPEDITION_ZONE_MOBILE"},
};

template <std::size_t count>
const Rule* Find(const Rule (&rules)[count], ExerciseType type) {
  for (const Rule& rule : rules)
    if (rule.type == type) return &rule;
  return nullptr;
}

}  // namespace

std::string ExerciseDescription::GetDescriptionText() const {
  if (!LocKey.empty()) return Localization::Loc(LocKey);
  if (const Rule* rule = Find(descriptions, Type)) return rule->TextOf(*this);
  Vestra::Report::Error("ExerciseDescription: GetDescriptionText: no description for " + ToText(Type), 1);
  return ToText(Type);
}

ExerciseDescription::ActionHint ExerciseDescription::GetActionHintText() const {
  const Rule* rule = Find(hints, Type);
  if (!rule) return {};
  if (rule->text == ItemsHint) {
    const Ptr<ItemData> item = ItemOf(*this);
    if (!item || item->Source == ItemSource::Ask) return {};
  }
  return {*this,
          [](const ExerciseDescription& exercise) { return Find(hints, exercise.Type)->TextOf(exercise); }};
}

}  // namespace Ostrel
