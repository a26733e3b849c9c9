#pragma once

#include <string>

#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

// Which dialogues have played, by their group.
class DialogueDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<DialogueDataLocal>);

  platform::ReactiveList<int> CompletedOneTime;  // those that play only once
  platform::ReactiveMap<int, platform::DateTime> DialogueCompleteTime;
  platform::ReactiveMap<std::string, int> SkippedOpenQuestDialogue;  // by area

  void AddCompletedOneTime(int group);
  bool IsCompletedOneTime(int group) const { return CompletedOneTime.Contains(group); }
  void AddCompletedCoolTime(int group);
  bool IsCompletedCoolTime(int group, int coolTimeHours) const;  // it played within these hours
  void AddSkippedOpenQuestDialogue(std::string areaKey, int group);
  int GetSkippedOpenQuestDialogue(const std::string& areaKey) const;  // 0 when there is none
  bool HaveSkippedDialogueArea(const std::string& areaKey) const;
  bool HaveSkippedDialogueArea(int groupID) const;
  void RemoveSkippedDialogueArea(int groupID);  // of the first area that has it
};

}  // namespace Vestra
