#pragma once

#include "city/config/configs_lib/quest_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/quests/quest_description.h"
#include "platform/object/ordered_map.h"

namespace Ostrel {

// Who gives the small quests of the citizens, and how many of them there may be.
class RegularRNDQuestsDB final : public ConfigDbHandler<ConfigsLib::DbRegularRndQuest> {
 public:
  static constexpr std::string_view DED = "ded_vitya";  // his quests follow rules of their own

  platform::OrderedMap<std::string, ConfigsLib::Character> Characters;

  // Null: no limits are given for that level.
  const ConfigsLib::QuestLimit* GetLimitByLevel(int level) const;

 protected:
  void DbInitialized(bool validate) override;
};

// A small quest, as the server hands it out.
class RegularRNDQuestDescription final : public QuestDescription {
 public:
  RegularRNDQuestDescription(int id, int regularId, Ostrel::Exercises exercises, Resources awards,
                             std::optional<platform::TimeSpan> time, std::string icon, std::string personage,
                             int messageId);

  int MessageId;  // of its character
  int RegularId;

  int StatisticId() const override { return RegularId; }
};

}  // namespace Ostrel
