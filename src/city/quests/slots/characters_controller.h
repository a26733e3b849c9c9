#pragma once

#include "city/quests/slots/quest_apis.h"
#include "city/quests/slots/quest_slots.h"

namespace Ostrel {

struct CharactersControllerData {
  std::vector<PromotionParameters::StageCharacters> charactersAtStages;
  SavedCharacters savedCharacters;
  std::vector<std::string> allowedLocations;  // in which they walk the streets

  // None for a promotion without characters.
  static std::optional<CharactersControllerData> CreateIfSpecified(
      const platform::JsonObject& parameters, const std::optional<platform::JsonObject>& vars);
};

// Decides who brings the quest of each slot, has the server remember it, and lets them walk the streets.
class CharactersController final : public platform::Counted {
 public:
  using Slots = IQuestSlots<RandomPromotionQuest>;

  CharactersController(CharactersControllerData data, platform::Ref<ICharactersApi> api, bool showCivilian);

  platform::Event<Slots::Slot&> OnCanShowTooltip;
  int currentStage = 0;  // new ones are taken from its list

  void Init(Slots& slots, int stage, bool populateFreeSlots);
  void CreateNewCharacter(int slotIndex);  // for a slot that has come free
  void DestroyCharacters();
  bool IsCreateUnitAllowed() const;

 private:
  using Character = PromotionParameters::Character;

  // Each is null when there is none.
  std::vector<Character>* GetCharacters(int stage);
  Character* GetCharacter(int stage, std::string_view id);
  Character* GetFreeCharacter(std::vector<Character>& characters) const;

  void Restore();
  bool Populate(bool freeSlotsToo);  // whether anybody has come
  void UpdateCharacters() const;
  void SetupUnits();
  void DestroyUnits(bool fadeOut) const;

  CharactersControllerData data;
  const platform::Ref<ICharactersApi> api;
  const bool showCivilian;
  platform::Ref<Slots> slotsController;  // empty before Init
  std::vector<platform::Ptr<platform::Tie>> subscriptions;
};

}  // namespace Ostrel
