#pragma once

#include "city/config/database/config_db_handler.h"
#include "city/config/quests/quest_description.h"
#include "city/config/table.h"

namespace Ostrel {

class EntityData;

// The quests of the city, without those that are out of use or only for developers.
class QuestsDB final : public ConfigDbHandler<ConfigsLib::DbQuests> {
 public:
  Table<int, QuestDescription> Quests;

  platform::Ptr<QuestDescription> GetQuestDescription(int questId) const { return Quests.Find(questId); }

  // A quest holder stands at a building or a location until it is finished.
  std::optional<int> GetQuestHolderIdByEntityId(int entityId) const;
  platform::Ptr<QuestDescription> GetQuestHolderDescriptionByEntityId(int entityId) const;
  platform::Ptr<QuestDescription> GetQuestHolderDescriptionByLocation(const std::string& location) const;
  // The building or the number of the location. A quest that does not exist raises.
  std::optional<int> GetQuestTargetIdByQuestHolder(int questId) const;

  std::vector<int> GetQuestsByEntityId(int entityId) const;  // that the building itself starts

  // Logs whatever leads nowhere. False when anything of it keeps a quest from being finished.
  bool Check(const Table<int, EntityData>& entities) const;
  void Validate() const;

 protected:
  void DbInitialized(bool validate) override;

 private:
  void FindQuestHolders();

  platform::OrderedMap<int, int> QuestHolderIdByEntityId;
  platform::OrderedMap<std::string, int> QuestHolderIdByLocation;
};

// What can be had at all: the buildings, clubs and helping friends that yield an item.
bool HasItemDrop(int itemId, const Table<int, EntityData>& entities);

}  // namespace Ostrel
