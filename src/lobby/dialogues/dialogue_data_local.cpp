#include "lobby/dialogues/dialogue_data_local.h"

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(DialogueDataLocal) { FIELDS(CompletedOneTime, DialogueCompleteTime, SkippedOpenQuestDialogue); }

void DialogueDataLocal::AddCompletedOneTime(int group) {
  if (!IsCompletedOneTime(group)) CompletedOneTime.Add(group);
}

void DialogueDataLocal::AddCompletedCoolTime(int group) {
  DialogueCompleteTime.Set(group, AppUtils::GetGameTime());
}

bool DialogueDataLocal::IsCompletedCoolTime(int group, int coolTimeHours) const {
  const DateTime* time = DialogueCompleteTime.Find(group);
  return time && (AppUtils::GetGameTime() - *time).TotalHours() < coolTimeHours;
}

void DialogueDataLocal::AddSkippedOpenQuestDialogue(std::string areaKey, int group) {
  SkippedOpenQuestDialogue.Set(std::move(areaKey), group);
}

int DialogueDataLocal::GetSkippedOpenQuestDialogue(const std::string& areaKey) const {
  const int* group = SkippedOpenQuestDialogue.Find(areaKey);
  return group ? *group : 0;
}

bool DialogueDataLocal::HaveSkippedDialogueArea(const std::string& areaKey) const {
  return SkippedOpenQuestDialogue.Contains(areaKey);
}

bool DialogueDataLocal::HaveSkippedDialogueArea(int groupID) const {
  return Contains(SkippedOpenQuestDialogue, groupID, [](const auto& entry) { return entry.second; });
}

void DialogueDataLocal::RemoveSkippedDialogueArea(int groupID) {
  for (const auto& [area, group] : SkippedOpenQuestDialogue) {
    if (group != groupID) continue;
    SkippedOpenQuestDialogue.Remove(std::string(area));
    return;
  }
}

}  // namespace Vestra
