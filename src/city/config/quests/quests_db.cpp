/*
 * Builds the table of usable quests from the raw rows and answers questions about it.
 * DbInitialized first finds the rows that are out of use, describes the rest, indexes the quest
 * holders and finally gives tasks the icon of what they ask for. That last step reads the entity
 * and item tables, so they must be filled earlier. The lookups further down rely on the checks
 * made while loading.
 */
#include "city/config/quests/quests_db.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/items_db.h"
#include "city/config/ground/locations_db.h"
#include "core/helpers/debug.h"

namespace Ostrel {

using namespace platform;
using ConfigsLib::DbQuest;

namespace {

// A quest that is out of use takes along all that lead back to it by their first parents.
class Ancestry {
 public:
  // Rows are grouped because an id may occur more than once. The map points into the vector, which
  // must therefore not grow or move while this object is in use.
  explicit Ancestry(const std::vector<DbQuest>& quests) {
    for (const DbQuest& quest : quests) quests_[quest.Id].push_back(&quest);
  }

  // Follows first parents until it meets a deprecated row, a quest without a deciding row or an
  // answer already known, then gives that answer to the whole path. If 3 follows 2, 2 follows 1
  // and 1 is deprecated, asking for 3 walks 3, 2, 1 and marks all of them, so later questions need
  // no walk.
  bool IsDeprecated(int quest) {
    std::vector<int> walked;
    bool isDeprecated = false;
    for (std::optional<int> at = quest; at;) {
      if (const auto known = known_.find(*at); known != known_.end()) {
        isDeprecated = known->second;
        break;
      }
      // If 4 and 5 are each other's first parent, the walk from 4 comes back to 4, finds this
      // false and leaves both in use.
      known_[*at] = false;  // so a circle ends here
      walked.push_back(*at);
      const DbQuest* row = Deciding(*at);
      isDeprecated = row && row->Deprecated;
      // A row that decides without being deprecated has at least one parent, so front() has
      // something to return.
      at = row && !isDeprecated ? std::optional(row->Parents.front()) : std::nullopt;
    }
    for (const int id : walked) known_[id] = isDeprecated;
    return isDeprecated;
  }

 private:
  // Of several rows with one id, the first that is deprecated or has a parent decides. Null means
  // that nothing leads further back, and the quest stays in use.
  const DbQuest* Deciding(int id) const {
    const auto rows = quests_.find(id);
    if (rows == quests_.end()) return nullptr;
    for (const DbQuest* row : rows->second)
      if (row->Deprecated || !row->Parents.empty()) return row;
    return nullptr;
  }

  OrderedMap<int, std::vector<const DbQuest*>> quests_;
  OrderedMap<int, bool> known_;
};

// Quests in test mode are kept in debug builds only.
bool IsNeeded(const DbQuest& quest) {
  return !quest.Deprecated && !quest.DeprecatedByParent && (Vestra::Debug::isDebugBuild || !quest.TestMode);
}

// Given raises when the awards or exercises are absent from the row, whereas an empty list is
// accepted. A time of 0 becomes no time limit.
Ptr<QuestDescription> Describe(const DbQuest& row) {
  return New<QuestDescription>(QuestContent{
      .Id = row.Id,
      .Parents = row.Parents,
      .Awards = Resource::CreateAll(Given(row.AwardResources, "awards")),
      .Level = row.Level,
      .Exercises = CreateExercises(Given(row.Exercises, "exercises")),
      .Time = row.Time == 0 ? std::nullopt : std::optional(TimeSpan::Seconds(row.Time)),
      .EventType = row.Event.value_or(QuestEventType::None),
      .EventId = row.EventId,
      .IgnoreEvent = row.IgnoreEvent,
      .Icon = row.Icon,
      .Personage = row.Personage,
      .Restartable = row.MayRestart,
      .IsQuestHolder = row.QuestHolder,
      .IsQuestWindowHidden = row.QuestWindowHidden,
      .CompleteWindowType = row.QuestCompleteWindowType,
      .QuestGroupType = row.QuestGroupType,
  });
}

// Null when the building is unknown, has no building data or does not make this item.
Ptr<Production> ProductionOf(const Table<int, EntityData>& entities, int productionId) {
  const Ptr<EntityData> building = entities.Find(Production::GetBuildingIdFromProductionId(productionId));
  if (!building || !building->BuildingData) return {};
  return building->BuildingData->Productions.Find(Production::GetItemIdFromProductionId(productionId));
}

// Tasks show what they ask for. Olympic items and specialists have icons of their own. Empty: none is known.
std::string IconOfWhatIsAsked(const ExerciseDescription& exercise) {
  const Ref<DataBaseController> tables = DataBaseController::Instance;
  if (exercise.Type == ExerciseType::MakeProduction) {
    const Ptr<Production> production = ProductionOf(tables->EntitiesDB, exercise.ItemId);
    return production ? production->Icon : "";
  }
  const bool hasItsOwn =
      exercise.Type == ExerciseType::OlympicCollectItems || exercise.Type == ExerciseType::CollectSpecialist;
  if (!AsksForItem(exercise.Type) || hasItsOwn) return "";
  const Ptr<ItemData> item = tables->GetItemData(exercise.ItemId);
  return item ? item->Model : "";
}

}  // namespace

void QuestsDB::DbInitialized(bool) {
  Quests.clear();
  Ancestry ancestry(Db.Quests);
  // Not const, since the verdict on the parents is written into the row, where IsNeeded reads it
  // on the next line.
  for (DbQuest& row : Db.Quests) {
    row.DeprecatedByParent = ancestry.IsDeprecated(row.Id);
    if (IsNeeded(row)) Quests.Add(row.Id, Describe(row));
  }
  FindQuestHolders();
  for (const auto& [id, quest] : Quests) {
    for (Ptr<ExerciseDescription>& exercise : quest->Exercises) {
      // A known icon replaces the configured one; otherwise the configured one stays. Tasks are
      // immutable, so the quest gets a changed copy in place of the old pointer.
      if (const std::string icon = IconOfWhatIsAsked(*exercise); !icon.empty())
        exercise = exercise->WithIcon(icon);
    }
  }
}

void QuestsDB::FindQuestHolders() {
  QuestHolderIdByEntityId.clear();
  QuestHolderIdByLocation.clear();
  // Serves both maps, whose keys are numbers and strings. A place can have one holder, so a second
  // quest there raises and names both.
  const auto add = [](auto& holders, const auto& place, int quest) {
    if (holders.contains(place))
      Raise("quests {} and {} hold the same place {}", holders[place], quest, place);
    holders[place] = quest;
  };
  for (const auto& [id, quest] : Quests) {
    if (!quest->IsQuestHolder) continue;
    // Makes sure that the first exercise exists, here and in GetQuestTargetIdByQuestHolder. That
    // exercise alone tells where the holder stands; if it is of another type, the quest is indexed
    // nowhere.
    if (quest->Exercises.empty()) Raise("quest holder {} has no exercises", id);
    const ExerciseDescription& first = *quest->Exercises.front();
    if (first.Type == ExerciseType::HaveBuilding) add(QuestHolderIdByEntityId, first.ItemId, id);
    if (first.Type == ExerciseType::OpenLocation) {
      // The config gives locations by number but they are looked up by name, so the number is
      // converted for the key.
      add(QuestHolderIdByLocation, std::string(IntToLocationId(first.ItemId)), id);
    }
  }
}

std::optional<int> QuestsDB::GetQuestHolderIdByEntityId(int entityId) const {
  const auto found = QuestHolderIdByEntityId.find(entityId);
  if (found == QuestHolderIdByEntityId.end()) return {};
  return found->second;
}
Ptr<QuestDescription> QuestsDB::GetQuestHolderDescriptionByEntityId(int entityId) const {
  const std::optional<int> quest = GetQuestHolderIdByEntityId(entityId);
  return quest ? GetQuestDescription(*quest) : Ptr<QuestDescription>();
}
Ptr<QuestDescription> QuestsDB::GetQuestHolderDescriptionByLocation(const std::string& location) const {
  const auto found = QuestHolderIdByLocation.find(location);
  return found == QuestHolderIdByLocation.end() ? Ptr<QuestDescription>()
                                                : GetQuestDescription(found->second);
}

// For a location this gives its number, not the name used as key in QuestHolderIdByLocation.
std::optional<int> QuestsDB::GetQuestTargetIdByQuestHolder(int questId) const {
  const QuestDescription& quest = Quests.Get(questId);
  if (!quest.IsQuestHolder) return {};
  const ExerciseDescription& first = *quest.Exercises.front();
  const bool hasTarget = first.Type == ExerciseType::HaveBuilding || first.Type == ExerciseType::OpenLocation;
  return hasTarget ? std::optional(first.ItemId) : std::nullopt;
}

// An event id alone is not enough: the quest must also be of the Special type. Ids come in the
// order of the table.
std::vector<int> QuestsDB::GetQuestsByEntityId(int entityId) const {
  std::vector<int> started;
  for (const auto& [id, quest] : Quests) {
    if (quest->EventType == QuestEventType::Special && quest->EventId == entityId) started.push_back(id);
  }
  return started;
}

}  // namespace Ostrel
