#pragma once

#include <string>
#include <vector>

#include "lobby/dialogues/dialogue_types.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"

// Marks on the ground of the garden that nobody sees.
namespace Vestra {

class MapPosition : public platform::Component {
 public:
  static void Describe(platform::Description<MapPosition>);
  platform::Vector3 GetPos() const;  // zero when its object has gone
};

class MapCameraPos final : public MapPosition {
 public:
  static void Describe(platform::Description<MapCameraPos>);

 private:
  int index = 0;
};

struct CharacterDoAnim {
  static void Describe(platform::Description<CharacterDoAnim>);
  std::string CharacterKey;
  DialogueExpressionType TriggerKey{};
};

// Where a character can stand, and the way there.
class MapCharacterPos final : public MapPosition {
 public:
  static void Describe(platform::Description<MapCharacterPos>);

  int GetIndex() const;
  bool IsCharPos(std::string_view key) const;
  bool IsCompletedQuestCondition() const;
  std::vector<DialogueExpressionType> GetExpressions(std::string_view characterKey) const;  // on arrival

  // The way, from its beginning to the mark itself.
  int GetTotalCount() const { return static_cast<int>(fromPositionList.size()) + 1; }
  platform::Vector3 GetPosition(int index) const;

 private:
  std::vector<std::string> targetCharacterList;                        // empty: everybody
  std::vector<platform::Ref<platform::SceneObject>> fromPositionList;  // from the mark backwards
  std::vector<CharacterDoAnim> _characterDoAnims;
  std::vector<int> _needToCompleteQuests;
};

bool AreQuestsCleared(const std::vector<int>& ids);  // without a save only none are

}  // namespace Vestra
