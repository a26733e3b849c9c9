#pragma once

#include <map>
#include <vector>

#include "core/results/callback.h"
#include "lobby/dialogues/dialogue_types.h"
#include "platform/loop/task.h"
#include "platform/loop/time.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"

namespace Vestra {

class AICharacterFacade;
class MapCharacterPos;

// The people of the story who walk about in the garden. They are switched off: nobody comes unless a template
// sets CharacterOnOff.
class CharacterManager final : public platform::Component {
 public:
  static void Describe(platform::Description<CharacterManager>);
  static constexpr const char *MainCharacterKey = "Orlisa", *CatKey = "Brown";
  using Character = platform::Ref<AICharacterFacade>;
  using Place = platform::Ref<MapCharacterPos>;

  bool CharacterOnOff = false;
  platform::Task<> Init();

  const std::map<std::string, Character>& GetCharacters() const { return characters; }
  Character GetMainChar() const;
  platform::Task<Character> GetCharacterAsync(std::string key);  // made when he is missing
  std::vector<Place> GetCharacterPosList() const;                // where they were last sent
  void DespawnCharacter(const std::string& key);
  void DespawnExceptMain();

  // --- The camera has no say in where they go; whoever gives it one keeps his watch in changeChecker.
  void CheckCameraChange(bool /*onOff*/) {}
  void DisposeCheckCamera();

  // --- Whether they are to stay where they are; true while the story runs, or they have just moved
  static bool CheckMoveCoolTime(platform::DateTime coolTime);
  platform::Task<bool> CheckAndMoveMainChar();
  platform::Task<bool> CheckAndMoveChar(std::string key);
  platform::Task<> MoveCharactersOnUpdate();
  void Test_MoveCharacterToNearestCamera() { CheckAndMoveMainChar().OwnedBy(this); }

  // --- Sending them. Only a walk tells of its end.
  platform::Task<> StartCharMove(Character character, Place posData, DialogueExpressionType action,
                                 Callback<> onComplete = {});
  void StartCharTeleport(AICharacterFacade& character, const MapCharacterPos& posData,
                         DialogueExpressionType action);
  static void StartCharRotate(const AICharacterFacade& character, const platform::Vector3& pos);
  platform::Task<> StartMainCharMoveAsync(std::string areaKey, int charIndex, Callback<> onComplete = {});

 private:
  void OnStart() override { Init().OwnedBy(this); }
  static bool MustStay(const Character& character);
  static void FadeInAt(AICharacterFacade& character, const MapCharacterPos& posData);

  float characterSpeed = 0.7f, characterRunSpeed = 2.8f;
  int characterSortingOrder = 7;
  platform::Vector3 cameraPosOffset{0, 2, 0};
  platform::Ptr<platform::Tie> changeChecker;
  std::map<std::string, Character> characters;
  std::vector<std::string> CharacterList;  // beside the main one
  std::map<std::string, Place> _characterMapPos;
};

}  // namespace Vestra
