#include "lobby/map/camera/map_positions.h"

#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"
#include "scene/game_log.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MapPosition) { BASE(Component); }
DESCRIBE(MapCameraPos) {
  BASE(MapPosition);
  FIELDS(index);
}
DESCRIBE(CharacterDoAnim) { FIELDS(CharacterKey, TriggerKey); }
DESCRIBE(MapCharacterPos) {
  BASE(MapPosition);
  FIELDS(targetCharacterList, fromPositionList, _characterDoAnims, _needToCompleteQuests);
}

bool AreQuestsCleared(const std::vector<int>& ids) {
  const Ref<UserData> save = UserData::Instance;
  return std::ranges::all_of(ids, [&](int id) { return save && save->Quest->Completed.Contains(id); });
}

Vector3 MapPosition::GetPos() const { return HasObject() ? Object().Position() : Vector3(); }

int MapCharacterPos::GetIndex() const { return Object().SiblingIndex(); }
bool MapCharacterPos::IsCompletedQuestCondition() const { return AreQuestsCleared(_needToCompleteQuests); }

bool MapCharacterPos::IsCharPos(std::string_view key) const {
  return (targetCharacterList.empty() || Contains(targetCharacterList, key)) && IsCompletedQuestCondition();
}

std::vector<DialogueExpressionType> MapCharacterPos::GetExpressions(std::string_view characterKey) const {
  std::vector<DialogueExpressionType> expressions;
  for (const CharacterDoAnim& animation : _characterDoAnims) {
    if (animation.CharacterKey == characterKey) expressions.push_back(animation.TriggerKey);
  }
  return expressions;
}

Vector3 MapCharacterPos::GetPosition(int index) const {
  if (index < 0 || index >= GetTotalCount()) {
    AppUtils::Error("fromPositionList Count 翻倒");
    index = 0;
  }
  const int fromTheMark = GetTotalCount() - 1 - index;
  return fromTheMark == 0 ? GetPos() : fromPositionList[fromTheMark - 1]->Position();
}

}  // namespace Vestra
