#pragma once

#include <optional>
#include <vector>

#include "city/config/resource.h"
#include "platform/loop/time.h"

// Quests and promotions as the server describes them.
namespace Ostrel {

// A member of an answer that is a moment, in the time of this device. None when it is missing.
std::optional<platform::DateTime> ReadServerTime(const platform::JsonObject& json, std::string_view name);

ENUM(QuestState, NotStarted, InProgress, Finished, Failed, Dropped);  // of the story's quests
ENUM(RandomQuestsState, Started, Completed, Finished, Skipped, Deleted);

// How long a slot stays empty after its quest, and what it costs not to wait.
struct CooldownData {
  platform::TimeSpan Timeout;
  int SkipCost = 0;  // diamonds
};
class QuestCooldowns {
 public:
  QuestCooldowns() = default;
  explicit QuestCooldowns(const platform::JsonObject& json);
  // The player waits longer for another quest when he has dropped one.
  const CooldownData& GetCooldown(RandomQuestsState state) const {
    return state == RandomQuestsState::Deleted ? onRemove : common;
  }

 private:
  CooldownData common, onRemove;
};

struct RandomQuestData {
  RandomQuestData() = default;
  explicit RandomQuestData(const platform::JsonObject& json);

  int Id = 0;
  RandomQuestsState State = RandomQuestsState::Started;
  platform::JsonObject Exercises;  // the whole quest, in which its tasks are found

  static RandomQuestsState GetState(std::string_view name);
};

// One that sits in a slot.
struct RandomPromotionQuestData : RandomQuestData {
  RandomPromotionQuestData() = default;
  explicit RandomPromotionQuestData(const platform::JsonObject& json);
  static RandomPromotionQuestData PromoParse(const platform::JsonObject& json);
  static RandomPromotionQuestData OrderBoardParse(const platform::JsonObject& json) {
    return RandomPromotionQuestData(json);
  }

  int SlotId = 0;
  std::optional<platform::DateTime> CooldownStartedTime;
  Resources Award;
  bool CanRemove = true;
  QuestCooldowns Cooldowns;
};

// --- Parameters of promotions

struct PromoStageData {
  static void Describe(platform::Description<PromoStageData>);
  int Stage = 0;
  std::vector<int> LockedByQuests;  // no award before these are finished
};

// From this level of the city on, the port has so many slots.
struct SlotsCountPerLevel {
  static void Describe(platform::Description<SlotsCountPerLevel>);
  int Level = 0, SlotsCount = 0;
};

struct TooltipPageData {
  static void Describe(platform::Description<TooltipPageData>);
  std::vector<int> ItemIds;
};

// Who brings the citizens' quests, and what he says.
namespace PromotionParameters {
struct Message {
  static void Describe(platform::Description<Message>);
  std::string Start, Finish, Delete;
};
struct Character {
  static void Describe(platform::Description<Character>);
  std::string Id;
  std::vector<Message> Messages;
  int MessageIndex = -1;  // none was used yet

  int RandomMessageIndex();  // the next one; the first is a matter of chance
};
struct StageCharacters {
  static void Describe(platform::Description<StageCharacters>);
  int Stage = 0;
  std::vector<Character> Characters;
};
}  // namespace PromotionParameters

namespace PromotionVars {
struct Character {
  static void Describe(platform::Description<Character>);
  int Stage = 0;
  std::string Id;
  int MessageIndex = 0;
  std::string ToString() const;
};
}  // namespace PromotionVars

}  // namespace Ostrel
