/*
 * Turns a task into the sentences that quest screens show: what is asked, and what to do next.
 * GetDescriptionText and GetActionHintText look up the kind of the task's type, whose ExerciseText
 * either fills a key with a value or hands the whole task to a wording. The functions of
 * ExerciseTexts are those values and wordings. They read the entity, item and event tables at the
 * moment of the call and keep nothing between calls, so the tables have to be loaded before a text
 * is asked for.
 */
#include "city/config/quests/exercise_texts.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/hud/hints/hint_text_factory.h"
#include "city/quests/exercises/exercise_kinds.h"
#include "savedata/tables/rows/quests.h"
#include "savedata/tables/static_tables.h"
#include "telemetry/report.h"

// What the screens of quests say about a task.
namespace Ostrel {

using namespace platform;

namespace {

// --- What a task is about

std::string EntityTag(const ExerciseDescription& exercise) {
  return Localization::GetEntityNameTag(exercise.EntityId());
}

// Empty for an unknown entity, for one without building data and for a building that replaces no
// other. Callers treat the three alike.
std::optional<int> UpgradesFrom(int entityId) {
  const Ptr<EntityData> entity = TheDataBase().GetEntityData(entityId);
  return entity && entity->BuildingData ? entity->BuildingData->UpgradesFrom : std::nullopt;
}
// The building that stands there before the upgrade. When ItemId is no upgrade, its own name is
// used, so the text still has a building to show.
std::string OldBuildingTag(const ExerciseDescription& exercise) {
  return Localization::GetEntityNameTag(UpgradesFrom(exercise.ItemId).value_or(exercise.ItemId));
}

// Splits the production id in ItemId into a building and an item of that building; 9801, for
// example, belongs to building 98. The building number is set even if no such entity exists, while
// isFarm and name then keep their defaults.
struct AskedProduction {
  explicit AskedProduction(const ExerciseDescription& exercise)
      : building(Production::GetBuildingIdFromProductionId(exercise.ItemId)) {
    const Ptr<EntityData> entity = TheDataBase().GetEntityData(building);
    if (!entity || !entity->BuildingData) return;
    // Set before the production is looked up, so a farm keeps its farm wording even when the item
    // is not among its productions.
    isFarm = entity->BuildingData->IsFarm;
    const int id = Production::GetItemIdFromProductionId(exercise.ItemId);
    if (const auto production = entity->BuildingData->Productions.Find(id)) name = production->LocKey;
  }

  int building;
  bool isFarm = false;
  std::string name;
};

Ptr<ItemData> ItemOf(const ExerciseDescription& exercise) {
  return TheDataBase().GetItemData(exercise.ItemId);
}

// --- Values for the texts

JsonValue CountOf(const ExerciseDescription& exercise, std::string_view object) {
  return JsonObject{{"count", exercise.Value}, {"object", object}};
}
JsonValue Accusative(const std::string& tag) { return Localization::InflectionClass{tag, "acc"}; }
JsonValue ShowBuilding(const std::string& tag) {
  return JsonObject{{"button", "#SHOW"}, {"building", Accusative(tag)}};
}

}  // namespace

JsonValue ExerciseTexts::Count(const ExerciseDescription& exercise) { return exercise.Value; }
JsonValue ExerciseTexts::CountOfEntity(const ExerciseDescription& exercise) {
  return CountOf(exercise, EntityTag(exercise));
}
JsonValue ExerciseTexts::OldBuilding(const ExerciseDescription& exercise) { return OldBuildingTag(exercise); }
JsonValue ExerciseTexts::QuestName(const ExerciseDescription& exercise) {
  // ItemId is the id of another quest here: 101 gives "#QUEST_101_NAME".
  return Format("#QUEST_{}_NAME", exercise.ItemId);
}
// Without a value the object has no "count" at all, unlike Count, which passes the optional on as
// it is.
JsonValue ExerciseTexts::OnlyCount(const ExerciseDescription& exercise) {
  return exercise.Value ? JsonObject{{"count", *exercise.Value}} : JsonObject();
}
JsonValue ExerciseTexts::EntityAccusative(const ExerciseDescription& exercise) {
  return Accusative(EntityTag(exercise));
}
JsonValue ExerciseTexts::ShowOldBuilding(const ExerciseDescription& exercise) {
  return ShowBuilding(OldBuildingTag(exercise));
}
JsonValue ExerciseTexts::ShowEntity(const ExerciseDescription& exercise) {
  return ShowBuilding(EntityTag(exercise));
}

// --- Tasks whose text depends on more than their type

std::string ExerciseTexts::Production(const ExerciseDescription& exercise) {
  const AskedProduction asked(exercise);
  // The key is put together from the verb and the kind of building, so four texts are needed.
  // StartProduction on a farm gives "#EXERCISE_START_PRODUCTION_FARM"; a type other than
  // StartProduction reads as MAKE.
  const std::string_view verb = exercise.Type == ExerciseType::StartProduction ? "START" : "MAKE";
  return Localization::LocEx(Format("#EXERCISE_{}_PRODUCTION{}", verb, asked.isFarm ? "_FARM" : ""),
                             CountOf(exercise, asked.name));
}

std::string ExerciseTexts::FillShop(const ExerciseDescription& exercise) {
  // An ItemId of 0 means any shop, and a general key then stands where the name of the entity
  // would.
  return Localization::LocEx("#EXERCISE_FILL_SHOP",
                             exercise.ItemId == 0 ? "#EXERCISE_FILL_SHOP_BASE" : EntityTag(exercise));
}

std::string ExerciseTexts::CollectFromBuilding(const ExerciseDescription& exercise) {
  const std::string from =
      exercise.ItemId == 0 ? "#EXERCISE_COLLECT_FROM_BUILDING_BASE" : EntityTag(exercise);
  return Localization::LocEx("#EXERCISE_COLLECT_FROM_BUILDING", CountOf(exercise, from));
}

std::string ExerciseTexts::ClearJunk(const ExerciseDescription& exercise) {
  if (exercise.ItemId == 0) return Localization::LocEx("#EXERCISE_CLEAR_JUNK", Count(exercise));
  // A given kind of junk has a key of its own and is named by its decor tag, so ItemId 12 becomes
  // "#DECOR_12".
  return Localization::LocEx("#EXERCISE_CLEAR_JUNK_CONCRETE",
                             CountOf(exercise, Format("#DECOR_{}", exercise.ItemId)));
}

std::string ExerciseTexts::Party(const ExerciseDescription& exercise) {
  const std::string_view verb = exercise.Type == ExerciseType::HaveParty ? "HAVE" : "LAUNCH";
  // The number of the party is part of the key: HaveParty with ItemId 3 reads
  // "#EXERCISE_HAVE_PARTY_3". A new party therefore needs a text for both verbs if both types are
  // used with it.
  return Localization::LocEx(Format("#EXERCISE_{}_PARTY_{}", verb, exercise.ItemId), Count(exercise));
}

// The count is told only when any friend will do. With an entity given, the text gets its name and
// no number.
std::string ExerciseTexts::HelpFriends(const ExerciseDescription& exercise) {
  if (exercise.ItemId == 0) return Localization::LocEx("#EXERCISE_HELP_FRIENDS_ANY", Count(exercise));
  return Localization::LocEx("#EXERCISE_HELP_FRIENDS", EntityTag(exercise));
}

std::string ExerciseTexts::Items(const ExerciseDescription& exercise) {
  const Ptr<ItemData> item = ItemOf(exercise);
  if (!item) return "";
  // Later lines win over earlier ones, so the source of the item outranks the type of the task. A
  // StudyStudent task whose item comes from tickets reads "#EXERCISE_FIND_TICKETS_X".
  std::string_view key = "#EXERCISE_COLLECT_ITEMS_X";
  if (exercise.Type == ExerciseType::StudyStudent) key = "#EXERCISE_STUDY_STUDENT";
  if (item->Source == ItemSource::Ask) key = "#EXERCISE_COLLECT_ITEMS";
  if (item->Source == ItemSource::Ticket) key = "#EXERCISE_FIND_TICKETS_X";
  return Localization::LocEx(key, CountOf(exercise, Localization::GetItem(exercise.ItemId)));
}

// A key of the merge game's own texts.
std::string ExerciseTexts::MergeQuest(const ExerciseDescription& exercise) {
  // Value holds the id of a merge quest here, not an amount. Without it, or without such a quest,
  // the text is empty.
  if (!exercise.Value) return "";
  const auto quest = Vestra::GDEDataManager::Get<Vestra::GDEMergeQuestData>(*exercise.Value);
  return quest ? quest->Title : "";
}

std::string ExerciseTexts::ProductionHint(const ExerciseDescription& exercise) {
  const AskedProduction asked(exercise);
  const JsonObject names{{"building", Accusative(Localization::GetEntityNameTag(asked.building))},
                         {"item", Accusative(asked.name)}};
  return Localization::LocEx(
      asked.isFarm ? "#EXERCISE_MAKE_PRODUCTION_FARM_HINT" : "#EXERCISE_MAKE_PRODUCTION_HINT", names);
}

// An upgrade is made from the building that already stands, so the button leads to the old one;
// otherwise it leads to the building itself. The lookup goes by EntityId(), since some types name
// their entity without ItemId.
std::string ExerciseTexts::BuildingHint(const ExerciseDescription& exercise) {
  if (const std::optional<int> old = UpgradesFrom(exercise.EntityId())) {
    return Localization::LocEx("#EXERCISE_BUILDING_UPGRADE_COMMON_HINT",
                               ShowBuilding(Localization::GetEntityNameTag(*old)));
  }
  return Localization::LocEx("#EXERCISE_BUILDING_COMMON_HINT", ShowEntity(exercise));
}

std::string ExerciseTexts::FillShopHint(const ExerciseDescription& exercise) {
  return Localization::LocEx("#EXERCISE_FILL_SHOP_HINT",
                             exercise.ItemId == 0 ? "#EXERCISE_FILL_SHOP_BASE" : EntityAccusative(exercise));
}

std::string ExerciseTexts::CollectFromBuildingHint(const ExerciseDescription& exercise) {
  if (exercise.ItemId == 0) return Localization::Loc("#EXERCISE_EARN_MONEY_HINT_MOBILE");
  return Localization::LocEx("#EXERCISE_COLLECT_FROM_BUILDING_HINT", EntityTag(exercise));
}

// ItemId is the id of an event, and the hint names the entity that the event belongs to. An
// unknown event falls back to the tag of entity 0.
std::string ExerciseTexts::PartyHint(const ExerciseDescription& exercise) {
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(exercise.ItemId);
  return Localization::LocEx("#EXERCISE_PARTY_COMMON_HINT",
                             Accusative(Localization::GetEntityNameTag(party ? party->EntityId : 0)));
}

std::string ExerciseTexts::HelpFriendsHint(const ExerciseDescription& exercise) {
  if (exercise.ItemId == 0) return Localization::Loc("#EXERCISE_HELP_FRIENDS_ANY_HINT");
  return Localization::LocEx("#EXERCISE_HELP_FRIENDS_HINT", EntityAccusative(exercise));
}

std::string ExerciseTexts::ItemsHint(const ExerciseDescription& exercise) {
  return HintTextFactory::GetCollectItemsHint(exercise.ItemId).value_or("");
}

// --- What a task says

std::string ExerciseText::operator()(const ExerciseDescription& exercise) const {
  // A text has either a key or a wording, as its constructors set no more than one of them. One
  // made from nullptr has neither, which is why callers test it as a bool first.
  if (wording_) return wording_(exercise);
  return value_ ? Localization::LocEx(key_, value_(exercise)) : Localization::Loc(key_);
}

std::string ExerciseDescription::GetDescriptionText() const {
  // A task's own key goes before the text of its type. With neither, the name of the type is shown
  // and an error is reported, so the screen still has something to print.
  if (!LocKey.empty()) return Localization::Loc(LocKey);
  const auto kind = ExerciseKind::Of(Type);
  if (kind && kind->text) return kind->text(*this);
  Vestra::Report::Error("ExerciseDescription: GetDescriptionText: no description for " + ToText(Type), 1);
  return ToText(Type);
}

ExerciseDescription::ActionHint ExerciseDescription::GetActionHintText() const {
  const auto kind = ExerciseKind::Of(Type);
  if (!kind || !kind->hint) return {};
  // For item tasks the hint tells where to get the item. There is none when the item is unknown or
  // is to be asked for from others.
  if (AsksForItem(Type)) {
    const Ptr<ItemData> item = ItemOf(*this);
    if (!item || item->Source == ItemSource::Ask) return {};
  }
  // The lambda captures nothing, so it fits the plain function pointer of ActionHint; the task
  // comes back as its argument and is kept alive by the hint's Ptr. Type is const, so the second
  // lookup asks for the same kind that was checked above. The text is built at each call and thus
  // follows a change of language.
  return {*this, [](const ExerciseDescription& exercise) {
            return ExerciseKind::Of(exercise.Type)->hint(exercise);
          }};
}

}  // namespace Ostrel
