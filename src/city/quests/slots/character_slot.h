#pragma once

#include "city/net/objects/quest_data.h"

namespace Ostrel {

class CharacterData;
class UnitBehaviourBase;

// Who brings the quest of one slot, what he says, and his figure in the streets.
class CharacterSlot final : public platform::Counted {
 public:
  platform::Ref<UnitBehaviourBase> Unit;  // empty while he is not seen

  const std::string& Id() const { return character.Id; }
  std::optional<std::string> Name() const;  // the key of a text; none for one who is not in the tables
  std::optional<PromotionParameters::Message> Message() const;
  PromotionVars::Character GetVars() const { return {promotionStage, Id(), messageIndex}; }

  // With a negative index he says his next line. He remembers which one it was.
  void SetCharacter(PromotionParameters::Character& chosen, int stage, int index, bool walks);
  void CreateUnit();
  void DestroyUnit(bool fadeOut);

 private:
  int messageIndex = 0, promotionStage = 0;
  platform::Ptr<CharacterData> characterData;
  PromotionParameters::Character character;
  bool showCivilian = false;
};

}  // namespace Ostrel
