/*
 * Plays the windows that announce an event and then hand the player on. The bubble scene moves by
 * presses: a shown frame stores its index in currentFrameIndex, a press takes it out, and the next
 * frame stores its own once the old bubble has gone. The craft scene puts rules before the frames
 * and leads to a citizen after them, while the picture windows lead to the promotion's window.
 */
#include "city/quests/events/cut_scenes.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/quests/characters_db.h"
#include "city/hud/icons/icons_manager.h"
#include "city/net/requests/statistics_requests.h"
#include "city/quests/events/citizens/citizen_list.h"
#include "city/quests/events/random_quest_promotion.h"
#include "city/windows/window_parts.h"
#include "platform/input/input.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;

EventCutSceneData::EventCutSceneData(RandomQuestPromotion& promotion, int frameIndex)
    : DefaultWindowInitializer(promotion.CutScenePrefabPath()),
      Promotion(promotion),
      FrameIndex(frameIndex) {}

DESCRIBE(CutSceneWindow::FrameData) { FIELDS(CharacterId, MessageLocTag, GoToNextFrame); }

DESCRIBE(CutSceneWindow) {
  BASE(BaseWindow);
  FIELDS(personageImage, nameTextField, messageTextField, bubbleAnimator, frames);
}

// Both checks come before any change, so on false the picture and currentFrameIndex stay as they
// were. With three frames, 3 is refused, and ChangeFrameTo takes that as the end of the scene.
bool CutSceneWindow::SetFrame(int index) {
  if (index < 0 || index >= std::ssize(frames)) return false;
  const Ptr<CharacterData> speaker = TheDataBase().CharactersDB->GetCharacterData(frames[index].CharacterId);
  if (!speaker) return false;
  currentFrameIndex = index;
  IconsManager::Instance->SetPersonageIconToImage(*personageImage, speaker->Id);
  nameTextField->SetAsLangKey(speaker->FirstName);
  messageTextField->SetAsLangKey(frames[index].MessageLocTag);
  bubbleAnimator->SetFlag("show", true);
  return true;
}

void CutSceneWindow::OnUpdate() {
  if (Input::PointerWentDown()) OnClickNext();
}

void CutSceneWindow::OnClickNext() {
  if (!currentFrameIndex) return;
  // With the index taken out, further presses return above until SetFrame stores a new one, so a
  // quick double press cannot skip a frame.
  const int shown = *std::exchange(currentFrameIndex, std::nullopt);
  PlayCitySound(AudioClipType::GenericClick);
  if (!frames[shown].GoToNextFrame) return OnCloseLastFrame();
  ChangeFrameTo(shown + 1).WhileActive(this);
}

Task<> CutSceneWindow::ChangeFrameTo(int index) {
  bubbleAnimator->SetFlag("show", false);
  // Gives the animator a frame to take up the flag; otherwise the finished state of the old bubble
  // could end the wait below at once.
  co_await NextFrame();
  co_await Until(
      [this] { return !bubbleAnimator->IsInTransition() && bubbleAnimator->NormalizedTime() >= 1; });
  if (!SetFrame(index)) OnCloseLastFrame();
}

DESCRIBE(CraftCutSceneWindow) {
  BASE(CutSceneWindow);
  FIELDS(rulesContainer, framesContainer, rulesCloseButtons);
}

// No frame is set yet, so currentFrameIndex is empty and presses on the rules move nothing on
// until a close button shows frame 0.
void CraftCutSceneWindow::Init(const Ptr<Promotion>& announced) {
  promotion = announced->As<RandomQuestPromotion>();
  rulesContainer->SetActive(true);
  framesContainer->SetActive(false);
  for (const auto& button : rulesCloseButtons) button->OnClick.Add(this, [this] { ShowFrames(0); });
}

void CraftCutSceneWindow::Init(const Data& data) {
  promotion = data.Promotion;
  ShowFrames(data.FrameIndex);
}

void CraftCutSceneWindow::ShowFrames(int first) {
  rulesContainer->SetActive(false);
  framesContainer->SetActive(true);
  SetFrame(first);
}

// The tutorial closes the window.
void CraftCutSceneWindow::OnCloseLastFrame() {
  if (!LeadToCitizen(promotion->QuestManager->GetSlot(0), false)) Close();
}

DESCRIBE(CinemaCarCutSceneWindow) {
  BASE(BaseWindow);
  OPERATIONS(ClickHandler);
}

// The cast gives null for a promotion that is no chain, and ClickHandler then just closes.
void CinemaCarCutSceneWindow::Init(const Ptr<Promotion>& announced) {
  promotion = dynamic_cast<RandomQuestChainPromotion*>(announced.Get());
}

void CinemaCarCutSceneWindow::ClickHandler() {
  Close();
  if (promotion) promotion->ShowWindow();
}

DESCRIBE(StaticCutSceneWindow) { BASE(BaseWindow); }

void StaticCutSceneWindow::Init(const Ptr<Promotion>& promotion) { promo = promotion; }

void StaticCutSceneWindow::Init(IOwner&) {
  Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Opened);
}

// Records the closing under the same object name as the opening, so that the two can be matched.
void StaticCutSceneWindow::OnClose() {
  Analytics::Instance->TrackWindow(Object().Name(), Analytics::WindowEvent::Closed);
  if (promo) promo->ShowWindow();
}

}  // namespace Ostrel
