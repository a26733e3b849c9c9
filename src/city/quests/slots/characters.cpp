/*
 * Picks the character who brings the quest of each slot, saves the choices through the api and
 * puts the figures on the map. CreateIfSpecified reads the lists of characters and the saved
 * choices; Init then restores those, fills slots that are left and creates the units.
 * CreateNewCharacter later chooses anew for one slot, and DestroyCharacters cuts the subscriptions
 * and removes the figures. The entries in charactersAtStages are shared by the slots, while each
 * CharacterSlot works on a copy.
 */
#include "city/config/database/data_base_controller.h"
#include "city/config/ground/locations_db.h"
#include "city/config/quests/characters_db.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/map/units/sprite_units.h"
#include "city/map/units/unit_factory.h"
#include "city/quests/slots/characters_controller.h"
#include "platform/data/json.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

// --- CharacterSlot

std::optional<std::string> CharacterSlot::Name() const {
  if (!characterData) return {};
  return characterData->FirstName;
}

std::optional<PromotionParameters::Message> CharacterSlot::Message() const {
  if (messageIndex >= std::ssize(character.Messages)) return {};
  return character.Messages[messageIndex];
}

void CharacterSlot::SetCharacter(PromotionParameters::Character& chosen, int stage, int index, bool walks) {
  // An index past the end starts over: with three lines, 2 stays 2 and 5 becomes 0. It is set in
  // the shared entry before the copy below is taken, so both agree.
  if (index >= 0) chosen.MessageIndex = index < std::ssize(chosen.Messages) ? index : 0;
  messageIndex = index >= 0 ? chosen.MessageIndex : chosen.RandomMessageIndex();
  character = chosen;
  promotionStage = stage;
  showCivilian = walks;
  characterData = TheDataBase().CharactersDB->GetCharacterData(chosen.Id);
}

void CharacterSlot::CreateUnit() {
  if (!showCivilian) return;
  if (!characterData) return Report::Error("No character data for " + Id());
  if (characterData->PedestrianTemplateName.empty())
    return Report::Error("No pedestrian template name for character " + Id());
  // Units are set up again at each loaded location, so an earlier figure has to go before Unit is
  // overwritten.
  DestroyUnit(true);
  Unit = UnitFactory::CreateUnit(characterData->PedestrianTemplateName, false);
  if (auto* pedestrian = dynamic_cast<PedestrianBehaviour*>(Unit.Get()))
    pedestrian->SetAllowEnteringBuildings(false);
}

void CharacterSlot::DestroyUnit(bool fadeOut) {
  // Unit is emptied first, so a second call finds nothing and does not despawn the same figure
  // twice.
  const Ref<UnitBehaviourBase> figure = std::exchange(Unit, nullptr);
  if (!figure) return;
  if (fadeOut) return figure->FadeOutAndDespawn();
  figure->Despawn();
}

// --- CharactersController

std::optional<CharactersControllerData> CharactersControllerData::CreateIfSpecified(
    const JsonObject& parameters, const std::optional<JsonObject>& vars) {
  const std::optional<JsonArray> stages = parameters.GetArray("characterMessages");
  if (!stages) return {};
  CharactersControllerData data;
  FromJson(stages->ToJson(), data.charactersAtStages);
  if (const std::string saved = vars ? vars->GetText("characters") : ""; !saved.empty())
    FromJson(saved, data.savedCharacters);
  // A list that is there but empty allows no location at all; only without a list are they all
  // allowed.
  if (const auto only = parameters.GetArray("showCharactersOnlyInLocations")) {
    for (const JsonValue& id : *only) data.allowedLocations.push_back(id.AsText());
  } else {
    for (const auto& [id, location] : TheDataBase().GetLocationDatas()) data.allowedLocations.push_back(id);
  }
  return data;
}

CharactersController::CharactersController(CharactersControllerData data, Ref<ICharactersApi> api,
                                           bool showCivilian)
    : data(std::move(data)), api(api), showCivilian(showCivilian) {}

auto CharactersController::GetCharacters(int stage) -> std::vector<Character>* {
  const auto found =
      std::ranges::find(data.charactersAtStages, stage, &PromotionParameters::StageCharacters::Stage);
  // An empty list counts as a missing one, so callers can pick from the result with RandomInt and
  // % without checking its size.
  if (found != data.charactersAtStages.end() && !found->Characters.empty()) return &found->Characters;
  Report::Error(Format("no characters defined for stage {}", stage));
  return nullptr;
}

auto CharactersController::GetCharacter(int stage, std::string_view id) -> Character* {
  std::vector<Character>* characters = GetCharacters(stage);
  if (!characters) return nullptr;
  const auto found = std::ranges::find(*characters, id, &Character::Id);
  return found == characters->end() ? nullptr : &*found;
}

// One who has no slot, or else one whose slot rests.
auto CharactersController::GetFreeCharacter(std::vector<Character>& characters) const -> Character* {
  const auto isHeld = [&](const Character& character, bool byRestingSlot) {
    return std::ranges::any_of(slotsController->Slots(), [&](const auto& slot) {
      return slot->Character && slot->Character->Id() == character.Id &&
             (!byRestingSlot || slot->IsCooldown());
    });
  };
  const int count = static_cast<int>(characters.size()), start = RandomInt(0, count);
  // The first round looks for someone whom no slot holds, the second for one held by a slot on
  // cooldown. With three characters and a start of 2, each round tries 2, 0, 1.
  for (const bool mayRest : {false, true}) {
    for (int i = 0; i < count; ++i) {
      Character& character = characters[(start + i) % count];
      if (mayRest ? isHeld(character, true) : !isHeld(character, false)) return &character;
    }
  }
  return nullptr;
}

void CharactersController::Init(Slots& slots, int stage, bool populateFreeSlots) {
  slotsController = slots;
  currentStage = stage;
  // Restore runs first because Populate fills only slots that are still without a character. The
  // api is called only if somebody new has come.
  Restore();
  if (Populate(populateFreeSlots)) UpdateCharacters();
  SetupUnits();
  Map& map = TheMap();
  subscriptions = {slots.OnTimerSet.Add(this, &CharactersController::UpdateCharacters),
                   map.OnLocationLoaded.Add(this, &CharactersController::SetupUnits),
                   map.OnLocationStartLoad.Add(this, [this] { DestroyUnits(false); })};
}

void CharactersController::Restore() {
  // There may be more saved entries than slots, or fewer; with five saved and three slots, three
  // are read.
  const int count = std::min(static_cast<int>(data.savedCharacters.size()), slotsController->SlotsCount());
  for (int i = 0; i < count; ++i) {
    const auto& saved = data.savedCharacters[i];
    // A saved character who is no longer in the list of his stage is passed over, and his slot is
    // left to Populate.
    if (Character* character = saved ? GetCharacter(saved->Stage, saved->Id) : nullptr)
      slotsController->GetSlot(i).SetCharacter(*character, saved->Stage, saved->MessageIndex, showCivilian);
  }
}

bool CharactersController::Populate(bool freeSlotsToo) {
  bool hasAnyCome = false;
  for (const auto& slot : slotsController->Slots()) {
    if (slot->Character || !(slot->IsActive() || (freeSlotsToo && slot->IsFree()))) continue;
    std::vector<Character>* characters = GetCharacters(currentStage);
    // The list depends on the stage alone, so the next slots would fare no better.
    if (!characters) break;
    Character* free = GetFreeCharacter(*characters);
    slot->SetCharacter(free ? *free : (*characters)[RandomInt(0, std::ssize(*characters))], currentStage, -1,
                       showCivilian);
    hasAnyCome = true;
  }
  return hasAnyCome;
}

void CharactersController::CreateNewCharacter(int slotIndex) {
  std::vector<Character>* characters = slotsController ? GetCharacters(currentStage) : nullptr;
  if (!characters) return;
  Slots::Slot& slot = slotsController->GetSlot(slotIndex);
  Character* free = GetFreeCharacter(*characters);
  // Only when nobody is free may the present character stay. His line is chosen anew, but
  // CreateUnit is skipped for him.
  Character* staying = !free && slot.Character ? GetCharacter(currentStage, slot.Character->Id()) : nullptr;
  Character* next = free ? free : staying ? staying : &(*characters)[RandomInt(0, std::ssize(*characters))];
  slot.SetCharacter(*next, currentStage, -1, showCivilian);
  UpdateCharacters();
  if (!IsCreateUnitAllowed()) return;
  if (!staying) slot.Character->CreateUnit();
  OnCanShowTooltip(slot);
}

void CharactersController::UpdateCharacters() const {
  SavedCharacters chosen(slotsController->SlotsCount());
  // Entries are placed by slot id, which is how Restore reads them back. A resting slot stays
  // empty, so its character is not saved.
  for (const auto& slot : slotsController->Slots())
    if (slot->Character && !slot->IsResting()) chosen[slot->Id] = slot->Character->GetVars();
  api->SetCharacters(chosen);
}

bool CharactersController::IsCreateUnitAllowed() const {
  const Map& map = TheMap();
  return map.CurrentLocation && !map.IsFriend &&
         std::ranges::count(data.allowedLocations, map.CurrentLocation->Id) > 0;
}

void CharactersController::SetupUnits() {
  if (!IsCreateUnitAllowed()) return;
  for (const auto& slot : slotsController->Slots()) {
    if (!slot->Character) continue;
    slot->Character->CreateUnit();
    if (!slot->IsCooldown()) OnCanShowTooltip(*slot);
  }
}

void CharactersController::DestroyUnits(bool fadeOut) const {
  for (const auto& slot : slotsController->Slots())
    if (slot->Character) slot->Character->DestroyUnit(fadeOut);
}

void CharactersController::DestroyCharacters() {
  if (!slotsController) return;
  // The ties are cut before the units go, so that no location event can create them again. A
  // second call finds the list empty.
  for (const Ptr<Tie>& subscription : std::exchange(subscriptions, {})) subscription->Cut();
  DestroyUnits(true);
}

}  // namespace Ostrel
