/*
 * Plays a short scene of speech, either in a window or as a bubble over the expedition character,
 * then gives its award and may lead into a tutorial. A scene is initialised with its trigger, from
 * which phrases, award and tutorial are read, and each way of ending it leads to CutScene::Close.
 * The window version holds its tutorial back until the window has closed, while the bubble version
 * starts it at once and also handles the camera, the talking animation and the reading time.
 */
#include "city/tutorials/cutscenes/cut_scene.h"

#include "city/config/languages/localization.h"
#include "city/hud/map_places.h"
#include "city/hud/ui_controller.h"
#include "city/map/expeditions/expedition_character.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_controller.h"
#include "city/profile/award_controller.h"
#include "city/tutorials/cutscenes/cut_scene_manager.h"
#include "city/tutorials/cutscenes/cut_scene_window.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/resource_tutorials.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "core/widgets/city_texts.h"
#include "platform/data/text_encoding.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// What follows is only looked for when the window has closed.
struct GeneralCutSceneTutorial final : BaseTutorial {
  explicit GeneralCutSceneTutorial(Ptr<CutSceneData> data) {
    CloseWindowsAutomaticly = false;
    // The callback keeps the data itself, not the scene, which may be over by then. If no tutorial
    // fits, no steps are added and closing the window was the only one.
    const Vestra::Callback<> goOn{this, [this, data] {
                                    const Ptr<BaseTutorial> next = CutScene::SelectTutor(*data);
                                    if (next && !next->IsEmpty()) AddSteps(*next->CurrentSteps);
                                  }};
    Step(New<CloseWindowStep>(GeneralCutSceneWindow::PREFAB_PATH,
                              TutorialStepOptions{.callbackFinished = goOn, .canPass = false}));
  }
};

}  // namespace

void CutScene::Init(CutSceneTrigger& trigger) { scene = trigger; }

// Init must have set the trigger before this is called.
const CutSceneData& CutScene::Data() const { return *scene->Data; }

// The flag is set before anything else, so a second call, even one made while the first is still
// running, cannot give the award twice.
void CutScene::Close() {
  if (std::exchange(isClosed_, true)) return;
  if (!Data().Award.empty()) AwardController::Instance->GiveAwards(Data().Award);
  OnClose();
}

// An entity goes before an item: if the data names both, the item is ignored.
Ptr<BaseTutorial> CutScene::SelectTutor(const CutSceneData& data) {
  if (!data.Tutorial) return {};
  if (data.Tutorial->EntityId) return New<EntityShowTutorial>(*data.Tutorial->EntityId);
  if (data.Tutorial->ItemId) return New<ResourceTutorial>(AwardType::item, *data.Tutorial->ItemId, false);
  return {};
}

// For a scene in a window the result is true as soon as the waiting tutorial starts, even if
// SelectTutor later finds nothing to follow it.
bool CutScene::StartTutor() {
  if (!Data().Tutorial) return false;
  const Ptr<BaseTutorial> tutorial = Data().ExpeditionStyle
                                         ? SelectTutor(Data())
                                         : Ptr<BaseTutorial>(New<GeneralCutSceneTutorial>(scene->Data));
  if (tutorial) TheTutorials().StartTutorial(tutorial);
  return tutorial != nullptr;
}

void GeneralCutScene::Init(CutSceneTrigger& trigger) {
  CutScene::Init(trigger);
  // The window is opened before the tutorial starts, since that tutorial's first step waits for
  // this window to close.
  TheWindows().OpenWindowOnTop(GeneralCutSceneWindow::PREFAB_PATH,
                               GeneralCutSceneWindow::Data{trigger.Phrases(), {this, &CutScene::Close}});
  StartTutor();
}

// --- On an expedition

DESCRIBE(ExpeditionCharacterTooltip) {
  BASE(AnimatedTooltip);
  FIELDS(text, pipka, closeButton);
}

void ExpeditionCharacterTooltip::Init(ExpeditionCharacter& character, const CutSceneTrigger& scene,
                                      Vestra::Callback<> onEndPrintAction) {
  AnimatedTooltip::Init();
  speaker_ = character;
  // The bubble has room for one phrase, the first; at() throws if the trigger has none.
  phrase_ = Localization::Loc(scene.Phrases().at(0).LocKey);
  // Placing the bubble now keeps it from standing in the wrong spot until the next late update.
  OnLateUpdate();
  AllowClosing().OwnedBy(this);
  Print(std::move(onEndPrintAction)).OwnedBy(this);
}

// Each letter adds two letter times: a phrase of 40 letters stays for DEF_DURATION plus 80 of
// them. The count begins after printing has ended, so this is all reading time.
float ExpeditionCharacterTooltip::GetDuration() const {
  return DEF_DURATION + static_cast<float>(LettersIn(phrase_)) * CutScene::ONE_LETTER_TIME * 2;
}

void ExpeditionCharacterTooltip::OnLateUpdate() {
  constexpr Vector3 overHisHead{0, 55, 0};
  // The bubble cannot outlive its speaker, whose position it needs on each update.
  if (!speaker_) return Close();
  pipka->SetActive(HoverOnScreen(Object(), speaker_->Object().Position() + overHisHead));
}

Task<> ExpeditionCharacterTooltip::Print(Vestra::Callback<> onEnd) {
  co_await Utils::ShowTextCoroutine(text, phrase_, CutScene::ONE_LETTER_TIME);
  onEnd();
}

// The tap that has started the scene is not to end it.
Task<> ExpeditionCharacterTooltip::AllowClosing() {
  co_await Seconds(0.5f);
  Log("UnlockScene");
  closeButton->OnClick.Add(this, [this] { Close(); });
}

void ExpeditionCharacterCutScene::Init(CutSceneTrigger& trigger) {
  CutScene::Init(trigger);
  ExpeditionCharacter& character = *TheMap().ExpeditionCharacter;
  tooltip = ResourcesManagerExt::InstantiatePrefab<ExpeditionCharacterTooltip>(
      *ResourcesManager::Instance, ExpeditionCharacterTooltip::PREFAB_PATH,
      &UIController::Instance->ActionTooltips());
  // Connected before the bubble's Init, so that no closing can be missed.
  tooltip->OnClosed.Add(this, &CutScene::Close);
  tooltip->Init(character, trigger, {this, [this] { CloseWhenRead().OwnedBy(this); }});
  // When a tutorial has started, the camera is left to it.
  if (Data().Camera && !StartTutor()) LookAt(character);
  if (Data().Animation.empty()) return;
  // The animation hands over a function that ends it. It is called at once if the bubble is gone
  // or closing, and otherwise when closing starts, so the talking stops with the bubble.
  character.ShowTalkingAnimation(Data().Animation, {character, [bubble = tooltip](Vestra::Callback<> end) {
                                                      if (!bubble || bubble->ClosingStarted()) return end();
                                                      bubble->OnStartClose.Add(bubble, [end] { end(); });
                                                    }});
}

void ExpeditionCharacterCutScene::LookAt(const ExpeditionCharacter& character) {
  CameraBehaviour& camera = TheCamera();
  const Vector3 place = character.Object().Position();
  // Input stays blocked until the scroll reports its end. That callback is bound to the camera,
  // not to this scene, which may close sooner.
  MapInput().SetBlockInput(true);
  camera.Stop();
  camera.ScrollCameraTo(place.x, place.y, 0.5f, {camera, [] { MapInput().SetBlockInput(false); }});
}

// The time behind a window does not count.
Task<> ExpeditionCharacterCutScene::CloseWhenRead() {
  // With a duration of 4 seconds and a window open for 3 of them, the bubble closes after about 7.
  for (float left = tooltip->GetDuration(); left > 0;) {
    co_await NextFrame();
    if (!TheWindows().IsAnyWindowOpen()) left -= FrameStep();
  }
  Close();
}

// This is reached from the reading timer and from the bubble's own OnClosed. Closing the bubble
// here may lead back into this method, where the closed flag and the ClosingStarted check stop the
// round.
void ExpeditionCharacterCutScene::Close() {
  CutScene::Close();
  if (tooltip && !tooltip->ClosingStarted()) tooltip->Close();
}

}  // namespace Ostrel
