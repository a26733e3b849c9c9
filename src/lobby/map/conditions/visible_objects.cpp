/*
 * Starts sounds and dialogues when their object comes into the player's view. The base sound
 * component follows the view frame by frame and calls the virtual PlaySound or StopSound, so its
 * variants change little more than these two: one adds a second effect and looks when it is
 * enabled instead of in each frame, the other merely notes whether its animation may sound. The
 * dialogue component holds back while the garden is busy, and its quest variant takes the group
 * from the save.
 */
#include "lobby/map/conditions/visible_objects.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/dialogues/dialogue_data_local.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/map_controller.h"
#include "platform/object/described.h"
#include "platform/sound/sound_items.h"
#include "savedata/document/user_data.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(PlaySoundOnObjVisible) {
  BASE(Component);
  FIELDS(playBGM, playSFX, playLobbySFX);
  OPERATIONS(PlaySound);
}
DESCRIBE(PlaySoundOnObjEnableVisible) {
  BASE(PlaySoundOnObjVisible);
  FIELDS(playSubSFX);
}
DESCRIBE(PlaySoundOnAnimVisObjible) {
  BASE(PlaySoundOnObjVisible);
  OPERATIONS(TriggerPlaySound);
}
DESCRIBE(DialogueOnObjVisible) {
  BASE(Component);
  FIELDS(group);
}
DESCRIBE(QuestDialogueOnObjVisible) {
  BASE(DialogueOnObjVisible);
  FIELDS(MapArea);
}

// --- Sounds

void PlaySoundOnObjVisible::OnUpdate() {
  if (!view_.Follow(*this)) return;
  if (view_.IsView.Get()) return PlaySound();
  StopSound();
}

void PlaySoundOnObjVisible::OnDisable() {
  if (view_.Leave()) StopSound();
}

// The first field that is set wins, so an object with music and an effect plays the music alone.
// StopSound goes through the fields in the same order and thus ends what was begun here.
void PlaySoundOnObjVisible::PlaySound() {
  const Ref<GameSoundController> sounds = GameSoundController::Instance;
  if (!sounds) return;
  if (playBGM != BGM::None) return sounds->PlayBGM(playBGM);
  if (playSFX != SFX::None) return sounds->PlaySfx(playSFX);
  if (playLobbySFX != LobbySFX::None) sounds->PlaySfx(playLobbySFX);
}

void PlaySoundOnObjVisible::StopSound() {
  const Ref<GameSoundController> sounds = GameSoundController::Instance;
  if (!sounds) return;
  if (playBGM != BGM::None) return sounds->PlayBGM();
  if (playSFX != SFX::None) return sounds->StopSfx(playSFX);
  if (playLobbySFX != LobbySFX::None) sounds->StopSfx(playLobbySFX);
}

void PlaySoundOnObjVisible::Test_PlaySound(BGM bgm) { SoundItems::Instance()->Play(NameOf(bgm)); }
void PlaySoundOnObjVisible::Test_PlaySound(SFX sfx) { SoundItems::Instance()->Play(NameOf(sfx)); }

void PlaySoundOnObjEnableVisible::OnEnable() {
  // Before the start OnStart makes the check itself; without this test the first enabling could
  // sound twice.
  if (HasStarted()) CheckOnEnable();
}

void PlaySoundOnObjEnableVisible::CheckOnEnable() {
  if (ViewTracker::IsSeen(*this)) return PlaySound();
  StopSound();
}

void PlaySoundOnObjEnableVisible::PlaySound() {
  PlaySoundOnObjVisible::PlaySound();
  if (const auto sounds = GameSoundController::Instance; sounds && playSubSFX != SFX::None)
    sounds->PlaySfx(playSubSFX);
}

void PlaySoundOnObjEnableVisible::StopSound() {
  PlaySoundOnObjVisible::StopSound();
  if (const auto sounds = GameSoundController::Instance; sounds && playSubSFX != SFX::None)
    sounds->StopSfx(playSubSFX);
}

void PlaySoundOnAnimVisObjible::TriggerPlaySound() {
  // Names the base version, because the override in this class just sets the flag.
  if (_canPlay) PlaySoundOnObjVisible::PlaySound();
}

// --- Dialogues

void DialogueOnObjVisible::OnUpdate() {
  if (!ViewTracker::IsSeen(*this)) {
    view_.Leave();
    return;
  }
  // Follow is asked last: a busy garden leaves the tracker untouched, so the dialogue is put off
  // until the garden is free and not lost.
  const bool isBusy = !CameraController::IsGardenInFront() || MapController::Instance->HasChangesToShow();
  if (!isBusy && view_.Follow(*this)) PlayDialogue();
}

void DialogueOnObjVisible::PlayDialogue() const {
  if (Group() != 0) DialogueController::Play(Group());
}

Task<> QuestDialogueOnObjVisible::TryInitialize() {
  co_await UserData::WaitUntilInstance();
  Object().SetActive(TheSave().DialogueData->HaveSkippedDialogueArea(MapArea));
}

int QuestDialogueOnObjVisible::Group() const {
  // Before the save is there this gives 0, which PlayDialogue takes as no dialogue.
  const Ref<UserData> save = UserData::Instance;
  return save ? save->DialogueData->GetSkippedOpenQuestDialogue(MapArea) : 0;
}

}  // namespace Vestra
