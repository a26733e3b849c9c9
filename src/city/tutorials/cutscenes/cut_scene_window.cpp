/*
 * Plays a dialogue between a left and a right character, phrase by phrase. Init prepares both
 * sides, and StartDialog runs once the window has opened. For each phrase it shares a request with
 * ShowPhrase, which completes it after typing and a pause for reading, unless Next does so
 * earlier. The characters move by animator triggers, and the dialogue goes on when the matching
 * end event comes back.
 */
#include "city/tutorials/cutscenes/cut_scene_window.h"

#include <algorithm>

#include "city/config/languages/localization.h"
#include "city/hud/icons/icons_manager.h"
#include "city/tutorials/cutscenes/cut_scene.h"
#include "core/widgets/city_texts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CutSceneCharacter) {
  BASE(Component);
  FIELDS(text, character, animator, bubble);
  OPERATIONS(OnBubbleShowEnd, OnBubbleHideEnd, OnCharacterShowEnd, OnCharacterHideEnd);
}

DESCRIBE(GeneralCutSceneWindow) {
  BASE(BaseWindow);
  FIELDS(characterLeft, characterRight, NextButton, SkipButton);
}

void CutSceneCharacter::SetPersonage(const std::string& personage) {
  IconsManager::SetWaitAssetToImage(*character,
                                    Format("{}{}", IconsManager::CHARACTERS_BIG_ICONS, personage));
  CurrentPersonage = personage;
}

Task<> CutSceneCharacter::Play(AnimationsEvents animation) {
  animator->SetTrigger(ToText(animation));
  // Ends of other animations are filtered out. If the awaited end is not reported, the caller
  // stays suspended.
  co_await NextOf(
      Stream<AnimationsEvents>(onAnimationEventSubject).Filter([animation](AnimationsEvents ended) {
        return ended == animation;
      }));
}

Task<> CutSceneCharacter::Enter(std::string personage, bool showCharacter) {
  text->SetText("");
  bubble->SetActive(true);
  SetPersonage(personage);
  co_await Play(showCharacter ? AnimationsEvents::CharacterShow : AnimationsEvents::BubbleShow);
}

Task<> CutSceneCharacter::Type(std::string key, Ptr<Vestra::CustomWait> request) {
  co_await Utils::ShowTextCoroutine(text, Localization::Loc(key), CutScene::ONE_LETTER_TIME, request);
}

Task<> CutSceneCharacter::Hide() {
  co_await Play(AnimationsEvents::BubbleHide);
  // The bubble stays active until its hiding animation is over, or it would vanish at once.
  bubble->SetActive(false);
}

// --- GeneralCutSceneWindow

void GeneralCutSceneWindow::Init(const Data& data) {
  phrases = data.Phrases;
  OnOpened.Add(this, [this] { StartDialog().OwnedBy(this); });
  // The callback is copied, as data is just a reference. It hangs on the start of closing, so
  // skipping and reaching the end both lead to it.
  OnStartClose.Add(this, [close = data.OnCloseCallback] { close(); });
  NextButton->OnClick.Add(this, &GeneralCutSceneWindow::Next);
  SkipButton->OnClick.Add(this, [this] { Close(); });

  const auto firstOnTheRight = std::ranges::find(phrases, false, &CutScenePhrase::LeftSide);
  onlyOneSide = firstOnTheRight == phrases.end();
  characterRight->Object().SetActive(!onlyOneSide);
  if (!onlyOneSide) characterRight->SetPersonage(firstOnTheRight->Personage);
  const auto firstOnTheLeft = std::ranges::find(phrases, true, &CutScenePhrase::LeftSide);
  characterLeft->Object().SetActive(firstOnTheLeft != phrases.end());
  if (firstOnTheLeft != phrases.end()) characterLeft->SetPersonage(firstOnTheLeft->Personage);
}

void GeneralCutSceneWindow::Next() {
  // A tap before the first phrase, or a second one on the same request, has no effect.
  if (currentRoutineResult && !currentRoutineResult->Done) currentRoutineResult->OnResult();
}

CutSceneCharacter& GeneralCutSceneWindow::SpeakerOf(std::size_t phrase) const {
  return phrases[phrase].LeftSide ? *characterLeft : *characterRight;
}

bool GeneralCutSceneWindow::GoesOnTalking(std::size_t phrase) const {
  // Needs a following phrase. StartDialog tests for the last one first, and ShowPhrase asks about
  // the previous one only from the second phrase on.
  return phrases[phrase].LeftSide == phrases[phrase + 1].LeftSide &&
         phrases[phrase].Personage == phrases[phrase + 1].Personage;
}

Task<> GeneralCutSceneWindow::StartDialog() {
  for (std::size_t phrase = 0; phrase < phrases.size(); ++phrase) {
    // A fresh request per phrase keeps them apart: after an early tap the old ShowPhrase may still
    // be running, but it can complete nothing except its own request.
    currentRoutineResult = New<Vestra::RequestResult<>>();
    ShowPhrase(phrase, currentRoutineResult).OwnedBy(this);
    co_await *currentRoutineResult;
    // For phrases by A, A and B, the first hides just the bubble, the second sends A away, and the
    // last hides just the bubble again.
    const bool stays = phrase + 1 == phrases.size() || GoesOnTalking(phrase);
    co_await (stays ? SpeakerOf(phrase).Hide() : SpeakerOf(phrase).HidePersonage());
  }
  Close();
}

Task<> GeneralCutSceneWindow::ShowPhrase(std::size_t phrase, Ptr<Vestra::RequestResult<>> request) {
  // No tap through the button can end the phrase while its speaker is still entering.
  NextButton->SetInteractable(false);
  co_await SpeakerOf(phrase).Enter(phrases[phrase].Personage, phrase > 0 && !GoesOnTalking(phrase - 1));
  NextButton->SetInteractable(true);
  co_await SpeakerOf(phrase).Type(phrases[phrase].LocKey, request);
  constexpr float timeToRead = 4;
  co_await Seconds(timeToRead);
  if (!request->Done) request->OnResult();
}

}  // namespace Ostrel
