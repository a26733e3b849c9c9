/*
 * Keeps the characters of the garden by key, makes them on demand from a pool and sends them to
 * places on the map. Init collects who may appear and makes one pass over them; GetCharacterAsync
 * is the one way in and shares a load between callers who ask at the same time. Walks and
 * teleports are handed to the character, and moveCoolTime is stamped afterwards so that he then
 * counts as staying for a short while.
 */
#include "lobby/map/characters/character_manager.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/map/camera/map_positions.h"
#include "lobby/map/characters/ai_character_facade.h"
#include "lobby/map/map_controller.h"
#include "platform/device/services.h"
#include "platform/object/described.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/chance.h"
#include "scene/scene_game.h"
#include "ui/screens/screen_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(CharacterManager) {
  BASE(Component);
  FIELDS(CharacterOnOff, characterSpeed, characterRunSpeed, characterSortingOrder, cameraPosOffset);
  OPERATIONS(Test_MoveCharacterToNearestCamera);
}

// Keeps only x and y, so that the depth of a map point does not carry over to the character.
static Vector3 OnGround(const Vector3& pos) { return pos.XY(); }

// --- Who is there

Task<> CharacterManager::Init() {
  if (!CharacterOnOff) co_return;
  co_await Until(MapController::IsInitialized);
  for (const GDECharacterData& row : GDEDataManager::GetAllItems<GDECharacterData>()) {
    if (row.SpawnCharacter) CharacterList.push_back(row.Prefab);
  }
  constexpr int megabytesForTheCat = 2048;
  // With 1536 megabytes the cat leaves the list, with 2048 he stays. Only the list is changed:
  // GetCharacterAsync would still make him if asked.
  if (TheDevice().memoryMegabytes < megabytesForTheCat) std::erase(CharacterList, CatKey);
  co_await MoveCharactersOnUpdate();
}

CharacterManager::Character CharacterManager::GetMainChar() const {
  const auto found = characters.find(MainCharacterKey);
  return found == characters.end() ? nullptr : found->second;
}

Task<CharacterManager::Character> CharacterManager::GetCharacterAsync(std::string key) {
  if (!CharacterOnOff) co_return nullptr;
  if (characters.contains(key)) {  // somebody else may have called him, and his model is still on its way
    // Ends in two ways: the model is loaded, or the first caller's load has failed and removed the
    // entry, which gives null here.
    co_await Until([this, key] { return !characters.contains(key) || characters.at(key)->isLoaded; });
    co_return characters.contains(key) ? characters.at(key) : nullptr;
  }
  const Character character =
      SceneGame::Instance()->gamePools->Spawn<AICharacterFacade>("AICharacter", true, &Object());
  if (!character) co_return nullptr;
  // Entered before the load is awaited, so a second call in the meantime finds him and waits
  // instead of spawning a twin.
  characters[key] = character;
  if (!co_await character->LoadModelAsync(key)) {
    // Taking him out of the map also ends the wait of other callers.
    DespawnCharacter(key);
    co_return nullptr;
  }
  character->walkSpeed = characterSpeed;
  character->runSpeed = characterRunSpeed;
  character->GetCharacterModel()->SetSortingOrder(characterSortingOrder);
  co_return character;
}

std::vector<CharacterManager::Place> CharacterManager::GetCharacterPosList() const {
  std::vector<Place> places;
  for (const auto& [key, place] : _characterMapPos) places.push_back(place);
  return places;
}

void CharacterManager::DespawnCharacter(const std::string& key) {
  // The key must be present, since at() throws otherwise. The local reference keeps him at hand
  // while he goes back to the pool and then out of the map.
  const Character character = characters.at(key);
  character->OnDespawn();
  SceneGame::Instance()->gamePools->Despawn(character->Object());
  characters.erase(key);
}

void CharacterManager::DespawnExceptMain() {
  // Walks over a copy, because DespawnCharacter erases from characters; the copy also keeps the
  // key valid during the erase.
  for (const auto& [key, character] : std::map(characters)) {
    if (key != MainCharacterKey) DespawnCharacter(key);
  }
}

void CharacterManager::DisposeCheckCamera() {
  if (changeChecker) std::exchange(changeChecker, nullptr)->Cut();
}

// --- Whether they are to stay

bool CharacterManager::CheckMoveCoolTime(DateTime coolTime) {
  // Exactly two seconds are not enough yet; the difference has to be greater.
  return DateTime::Now() - coolTime > TimeSpan::Seconds(2);
}

bool CharacterManager::MustStay(const Character& character) {
  // The order matters: a missing character is caught before his moveCoolTime is read, and Exist is
  // asked before Instance is used. One who moved 1.5 seconds ago must stay; after 3 seconds this
  // no longer holds him.
  return !character || DialogueController::IsProgress() || !SceneGame::Exist() ||
         SceneGame::Instance()->DoingQuest || !CheckMoveCoolTime(character->moveCoolTime);
}

Task<bool> CharacterManager::CheckAndMoveMainChar() {
  // Only answers and does not move him, but asking makes him if he is missing.
  co_return MustStay(co_await GetCharacterAsync(MainCharacterKey));
}

Task<bool> CharacterManager::CheckAndMoveChar(std::string key) {
  if (key == MainCharacterKey) co_return false;
  const auto row = GDEDataManager::Get<GDECharacterData>(key);
  // Checked before he is fetched, so nobody is spawned for quests that are still open.
  if (!row || !AreQuestsCleared(row->NeedCompleteQuets)) co_return false;
  const Character character = co_await GetCharacterAsync(row->Prefab);
  if (!character) {
    // MoveCharactersOnUpdate may still be looping over CharacterList when this is reached; erasing
    // in the same frame would invalidate its iterator.
    co_await NextFrame();
    std::erase(CharacterList, key);
  }
  co_return MustStay(character);
}

Task<> CharacterManager::MoveCharactersOnUpdate() {
  const auto hud = TopHudController::Instance;
  const auto screens = ScreenController::Instance;
  // Nobody is fetched without a game scene, while the scene at the fortress holds its key in the
  // top bar, or during a mission game.
  if (!SceneGame::Exist() || (hud && hud->ContainsKey(CustomBrown::HudKey)) ||
      (screens && screens->ScreenState().Get() == ScreenState::MissionGame))
    co_return;
  co_await CheckAndMoveMainChar();
  // The main character is awaited first; the others load side by side, and their answers are not
  // used.
  for (const std::string& key : CharacterList) CheckAndMoveChar(key).OwnedBy(this);
}

// --- Sending them

void CharacterManager::FadeInAt(AICharacterFacade& character, const MapCharacterPos& posData) {
  // Fades him in only when the target differs from the last one. The new target is stored in the
  // same step, so a second sending to the same place leaves his alpha alone.
  if (std::exchange(character.finalPos, posData.GetPos()) != posData.GetPos())
    character.StartFade(false, 2).OwnedBy(&character);
}

Task<> CharacterManager::StartCharMove(Character character, Place posData, DialogueExpressionType action,
                                       Callback<> onComplete) {
  if (!character || !posData) co_return;
  _characterMapPos[character->Key()] = posData;
  FadeInAt(*character, *posData);
  // IDLE stands for no particular wish: one of the place's expressions for this character is
  // picked.
  if (action == DialogueExpressionType::IDLE)
    action = AppUtils::RandomItem(posData->GetExpressions(character->Key()));

  // Must come before the queue is filled, because TeleportTo clears it.
  character->TeleportTo(OnGround(posData->GetPosition(0)));
  if (posData->GetTotalCount() == 1) {
    // Turns a 3D model towards one step right and down: from (4, 2) he looks at (5, 1).
    if (character->Is3DModel()) character->RotateTo(character->Object().Position() + Vector3(1, -1, 0));
    character->DoAnimation(action);
  } else {
    // With four points he starts at 0, is sent to 1 by MoveTo below, and finds 2 and 3 in the
    // queue. The gesture and onComplete come only after the last.
    for (int i = 2; i < posData->GetTotalCount(); ++i)
      character->AddMovePosQueue(OnGround(posData->GetPosition(i)));
    const Callback<> arrive{character, [character, action, onComplete] {
                              character->DoAnimation(action);
                              onComplete();
                            }};
    co_await character->MoveTo(OnGround(posData->GetPosition(1)), true, arrive);
  }
  // Asked again because he may have gone during the walk. A walk that was cut short gets here too,
  // though its callback has not run.
  if (character) character->moveCoolTime = DateTime::Now();
}

void CharacterManager::StartCharTeleport(AICharacterFacade& character, const MapCharacterPos& posData,
                                         DialogueExpressionType action) {
  FadeInAt(character, posData);
  character.TeleportTo(OnGround(posData.GetPos()));
  character.DoAnimation(action);
  // Replaces the 7 seconds that DoAnimation has just set by the shorter 5.
  character.DOIntervalAnimation(true);
  character.moveCoolTime = DateTime::Now();
}

void CharacterManager::StartCharRotate(const AICharacterFacade& character, const Vector3& pos) {
  character.RotateTo(pos);
}

Task<> CharacterManager::StartMainCharMoveAsync(std::string areaKey, int charIndex, Callback<> onComplete) {
  const Character character = co_await GetCharacterAsync(MainCharacterKey);
  if (!character) co_return;
  // When the area has no such place, StartCharMove returns at once and onComplete is not called.
  co_await StartCharMove(character, MapController::Instance->GetMapCharPos(areaKey, charIndex),
                         DialogueExpressionType::IDLE, std::move(onComplete));
}

}  // namespace Vestra
