/*
 * Takes over the content of a quest and raises when its windows could not show it.
 */
#include "city/config/quests/quest_description.h"

#include "platform/object/errors.h"

namespace Ostrel {

using platform::Raise;

QuestDescription::QuestDescription(QuestContent content) : QuestContent(std::move(content)) {
  const bool isFullScreen = CompleteWindowType == QuestCompleteWindowType::FullScreenAward;
  if (isFullScreen && Awards.size() > 1) {
    Raise("Multiple awards not supported in FullScreenAward window for quest {}", Id);
  }
  // The personage may be missing only if both windows do without it; the icon needs just the
  // hidden quest window.
  if (Personage.empty() && !(IsQuestWindowHidden && isFullScreen)) Raise("No personage for quest {}", Id);
  if (Icon.empty() && !IsQuestWindowHidden) Raise("No icon for quest {}", Id);
}

}  // namespace Ostrel
