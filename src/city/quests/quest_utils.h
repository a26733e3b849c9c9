#pragma once

#include "city/config/quests/exercise_description.h"
#include "platform/text/format.h"

namespace Ostrel::QuestUtils {

// The keys of a quest's texts.
inline std::string GetNameTag(int id) { return platform::Format("#QUEST_{}_NAME", id); }
inline std::string GetCompleteTag(int id) { return platform::Format("#QUEST_{}_COMPLETE", id); }
inline std::string GetDialogTag(int id) { return platform::Format("#QUEST_{}_DIALOG", id); }
inline std::string GetExpiredTag(int id) { return platform::Format("#QUEST_{}_EXPIRED", id); }
inline std::string GetTextTag(int id) { return platform::Format("#QUEST_{}_TEXT", id); }

// The price of the whole task, shared out over its units.
inline std::optional<float> GetDefaultItemPrice(const ExerciseDescription& exercise) {
  if (!exercise.Cash) return {};
  const int need = exercise.Value.value_or(1);
  return *exercise.Cash / static_cast<float>(need > 0 ? need : 1);
}

}  // namespace Ostrel::QuestUtils
