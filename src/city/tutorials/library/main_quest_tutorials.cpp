/*
 * Builds the chain from the first start to the first main quests: finish a site, buy and place the
 * administration, collect the quest, then go to the merge board. Constructors queue steps, while
 * callbacks on their start and finish prepare shared state such as the shop's page and the place
 * finders, so the order of steps matters. Later tutorials hand over to one another through queued
 * windows: one queues the quests window, and the next waits for it to open or close. Overridden
 * End methods undo the shared state and report the finish.
 */
#include "city/tutorials/library/main_quest_tutorials.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/direction.h"
#include "city/entities/entity_behaviour.h"
#include "city/feature_windows/quests/quest_complete_window.h"
#include "city/feature_windows/quests/quests_window.h"
#include "city/feature_windows/rewards/level_up_window.h"
#include "city/feature_windows/shop/shop_window.h"
#include "city/feature_windows/tutorial/tutorial_windows.h"
#include "city/map/map.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/profile/award_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/hands.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "telemetry/analytics/events/quest_events.h"
#include "ui/screens/screen_controller.h"

namespace Ostrel {

using namespace platform;
using Vestra::GuideHandClick;
using Vestra::AnalyticsController::LogEvent_Tutorial_Finish;

namespace {

// The id 303 serves three steps that must agree: it picks the shop's page, marks the offer to buy
// and finds the placed building to tap.
constexpr int kFirstSite = 1, kAdministration = 303;
constexpr Vestra::Vector2i placeAdministrativeBuilding{134, 112};
constexpr float kBelowQuests = 250;  // the window of quests is only as high as its list

// Only the height varies: a lift of 459 becomes the offset {0, 459}, and a negative lift moves the
// bubble the other way.
Ptr<TutorialAssistData> MayorSays(std::string key, AssistDataPosition position, float lift) {
  return Bubble(std::move(key), {position, HoleType::NoVisual, {0, lift}});
}

// What a step of the first start reports of itself.
class StepEditor {
 public:
  // The step joins the tutorial at once, and the editor keeps a pointer to the same object. That
  // is why the chained calls can still change a step that is already queued.
  StepEditor(BaseTutorial& tutorial, Ptr<TutorialStep> step) : step(step) { tutorial.Step(step); }

  StepEditor& Track(TrackCode onStart, TrackCode onFinished) {
    step->OnStart.Add(step, [onStart] { TutorialLibraryHelper::Track(onStart); });
    step->OnFinished.Add(step, [onFinished] { TutorialLibraryHelper::Track(onFinished); });
    return *this;
  }
  StepEditor& Assist(Ptr<TutorialAssistData> assistData) {
    // Replaces the assist data as a whole, so a second call would discard the first bubble.
    step->AssitData = std::move(assistData);
    return *this;
  }
  StepEditor& LogEvent_Tutorial(std::string_view tutorial) {
    // The lambda keeps a view, so the name has to outlive the step; the callers pass literals.
    step->OnFinished.Add(step, [tutorial] { LogEvent_Tutorial_Finish(tutorial); });
    return *this;
  }

 private:
  const Ptr<TutorialStep> step;
};

// The options take the finish callback before the start callback, the reverse of the parameters
// here, so keep the swap when changing either. The closing false forbids passing the step.
TutorialStepOptions Compulsory(Vestra::Callback<> onStart = {}, Vestra::Callback<> onFinished = {}) {
  return {std::move(onFinished), std::move(onStart), false};
}

// Hides the hole's own visual and puts the guide's hand on the target. The hand is captured by
// copy, because the lambda runs after this function has returned.
HolePreparation HandInstead(Vestra::HandOptions hand) {
  return {Process(), [hand](Hole& hole, SceneObject& target) {
            hole.SetHoleType(HoleType::NoVisual);
            GuideHandClick::Spawn(target, hand);
          }};
}

// Without the site or its behaviour no hand appears, but the step that called this goes on.
void PointAtFirstSite() {
  const Ref<BuildingEntity> site = TStepBuild::FindSite(kFirstSite);
  if (site && site->EntityBehaviour)
    GuideHandClick::Spawn(site->EntityBehaviour->Object(), Hands::OnBuilding());
}

// The page is a static of the window, so it has to be set before the shop opens; the shop step
// does it in its start callback. The entity must have shop data, since value() does not accept an
// empty one.
void OfferAdministration() {
  ShopWindow::initPage = TheDataBase().GetEntityData(kAdministration)->ShopData.value().ShopPage;
}

// These finders sit in the map's shared place manager and ignore which entity asks: whatever is
// offered lands on cell 134, 112 facing se. They must therefore be cleared by OfferAsUsual as soon
// as the purchase is over.
void OfferOnFixedPlace() {
  EntityPlaceManager& placing = *TheMap().EntityPlaceManager;
  placing.SetPlaceFinderMethod(
      {placing, [](Entity&, Vestra::Vector2i& cell) { cell = placeAdministrativeBuilding; }});
  placing.SetRotationFinderMethod({placing, [](Direction& direction) { direction = Direction::se; }});
}

// Empty finders take the fixed ones away. Calling it twice does no harm, which lets both the shop
// step and End do it.
void OfferAsUsual() {
  TheMap().EntityPlaceManager->SetPlaceFinderMethod({});
  TheMap().EntityPlaceManager->SetRotationFinderMethod({});
}

// Null while nothing is selected. It is passed as a function, because the building does not exist
// yet when the constructor queues the step.
Ptr<Entity> EntityInHand() {
  const Ref<EntityBehaviour> held = TheEntityActions().SelectedEntity();
  return held ? held->Entity : nullptr;
}

// Used twice in a row with different texts; each step ends on its own click, so the player taps
// once per message.
Ptr<TutorialStep> MainQuestPanelStep() {
  return New<HudTutorialStep>(HudPath::MainQuest, HudStepOptions{.endCallbackType = EndCallbackType::onClick,
                                                                 .isBuildingModeSupported = true,
                                                                 .sizeScale = 1,
                                                                 .maskColor = Color{0, 0, 0, 0.5f},
                                                                 .canClickMask = true});
}

// The caller decides whether the step may be passed: the first start and the second main quest
// insist on the tap, ThreeMainQuestTutorial does not.
Ptr<TutorialStep> HandOnHudStep(std::string_view way, Vestra::HandOptions hand, bool canPass) {
  return New<HudTutorialStep>(way, HudStepOptions{.endCallbackType = EndCallbackType::onClick,
                                                  .canPass = canPass,
                                                  .isBuildingModeSupported = true,
                                                  .sizeScale = 1,
                                                  .hand = std::move(hand)});
}

// Leads to the board if the window that closes after the skipped ones is the quests window. With
// earlierWindows at 1, the first closing is ignored and the second is judged; with 0, the first is
// judged. Another window closing in that place ends the wait for good.
Task<> LeadToBoardAfterQuests(int earlierWindows) {
  const Ref<BaseWindow> closed = co_await NextOf(TheWindows().WindowClosedObservable().Skip(earlierWindows));
  if (!dynamic_cast<const QuestsWindow*>(closed.Get())) co_return;
  // Whatever the closing sets off gets five frames to begin. If a tutorial is active by then, this
  // one gives way instead of replacing it.
  for (int frame = 0; frame < 5; ++frame) co_await NextFrame();
  if (!TheTutorials().IsActive()) TheTutorials().StartTutorial(New<ThreeMainQuestTutorial>(), true);
}

// Who has outgrown the quest gains no level by it, and who has quit meanwhile has seen his. Then the quests
// open by themselves when the tutorial ends.
void ShowQuestsAfterNewLevel() {
  WindowManager& windows = TheWindows();
  // A level window that is open or queued closes before the quests do, so its closing has to be
  // left out of the count: 1 with it, 0 without.
  const bool isLevelShown = windows.IsWindowInQueueOrOpen(LevelUpWindow::PATH_PREFAB);
  windows.AddWindowToQueue(QuestsWindow::PREFAB_PATH);
  // Owned by the controller and not by the tutorial, because the wait has to outlast the tutorial
  // that starts it.
  LeadToBoardAfterQuests(isLevelShown ? 1 : 0).OwnedBy(TutorialController::Instance);
}

// In a state other than MissionGame it finishes at once. Otherwise it holds the tutorial until the
// lobby is really reached, so that the next step does not open its window during the transition.
Task<> LeaveBoard() {
  using Vestra::ScreenState;
  const Ref<Vestra::ScreenController> screens = Vestra::ScreenController::Instance;
  if (screens->ScreenState().Get() != ScreenState::MissionGame) co_return;
  screens->Transition(ScreenState::Lobby);
  co_await Until([&] { return screens->ScreenState().Get() == ScreenState::Lobby; });
}

// The button travels as a plain number in the step's id argument. isCompulsory counts twice:
// negated as canPass, and again as the last argument.
Ptr<TutorialStep> MainQuestButtonStep(QuestsWindow::MainButton button, bool isCompulsory) {
  return New<WindowedTutorialStep>(QuestsWindow::PREFAB_PATH, TutorialStepOptions{.canPass = !isCompulsory},
                                   static_cast<int>(button), TutorialStepInfo::none, isCompulsory);
}

}  // namespace

// The order is a chain of needs. The shop's page is set before the shop opens, the fixed place
// before the purchase, the purchase puts a building in hand, accepting it gives a building to tap,
// and that leads to the completed quest. Moving a step breaks the one that relies on it.
FirstStartTutorial::FirstStartTutorial() {
  using enum AssistDataPosition;
  using enum TrackCode;
  const auto step = [&](Ptr<TutorialStep> next) { return StepEditor(*this, std::move(next)); };

  step(New<CloseWindowStep>(TutorialInfoWindow::PATH_PREFAB,
                            Compulsory(Doing(&TutorialLibraryHelper::StartFirstStep))))
      .Track(welcome_started, welcome_finished);

  step(New<TStepBuild>(Compulsory(Doing(&PointAtFirstSite)), kFirstSite, true,
                       Doing([] { TutorialLibraryHelper::Track(finish_building_progress); })))
      .Assist(MayorSays("#MOBILE_TUTORIAL_FINISH_BUILDING_DESC", Bottom, 459))
      .Track(finish_building_started, finish_building_finished)
      .LogEvent_Tutorial("first_building_tutorial");

  // Ends when the window opens and not at the click, so the purchase step that follows has a shop
  // to point into.
  step(New<HudTutorialStep>(HudPath::Shop, HudStepOptions{.callbackStart = Doing(&OfferAdministration),
                                                          .endCallbackType = EndCallbackType::onWindowOpen,
                                                          .canPass = false,
                                                          .isBuildingModeSupported = true,
                                                          .hand = Hands::FromAboveRight()}))
      .Assist(MayorSays("#ARCHITECTURAL_GUIDANCE", Bottom, 455))
      .Track(to_shop_started, to_shop_finished);

  // The fixed cell and direction hold just while this step runs: its start sets them and its
  // finish clears them.
  step(New<WindowedTutorialStep>(ShopWindow::PREFAB_PATH,
                                 Compulsory(Doing(&OfferOnFixedPlace), Doing(&OfferAsUsual)), kAdministration,
                                 TutorialStepInfo::shopBuy, true))
      .Assist(Bubble("#ARCHITECTURAL_GUIDANCE_2", {CenterRight, HoleType::Arrow, {0, -500}}))
      .Track(buy_administratoin_started, buy_administratoin_finished);

  step(New<TStepActionWithObject>(Compulsory(Doing(&TutorialLibraryHelper::HideSideArrows)), &EntityInHand,
                                  MoveActionTutorialType::accept, false, std::nullopt,
                                  HandInstead({.offset = {15, 10}})))
      .Track(set_administratoin_started, set_administratoin_finished);

  step(New<TStepToClickBuilding>(kAdministration,
                                 ClickBuildingOptions{.step = Compulsory(),
                                                      .offsetCam = {-4, -4},
                                                      .callbackInitHole = HandInstead(Hands::OnBuilding())}))
      .Track(build_administratoin_started, build_administratoin_finished);

  // The window may come some time after the tap on the building, so its opening is awaited before
  // the player is asked to close it.
  step(New<WaitWindowOpen>(QuestCompleteWindow::PREFAB_PATH));
  step(New<CloseWindowStep>(QuestCompleteWindow::PREFAB_PATH, Compulsory()))
      .Track(collect_profits_quest_complete_window_started, collect_profits_quest_complete_window_finished)
      .LogEvent_Tutorial("first_building_shop_tutorial");

  step(MainQuestPanelStep())
      .Assist(MayorSays("#TASK_GUIDANCE", Bottom, 457))
      .Track(main_quest_started_tap1, main_quest_finished_tap1);
  step(MainQuestPanelStep())
      .Assist(MayorSays("#TASK_GUIDANCE_2", BottomRight, 457))
      .Track(main_quest_started_tap2, main_quest_finished_tap2);
  step(HandOnHudStep(HudPath::MainBoard, Hands::FromAboveLeft(), false))
      .Assist(MayorSays("#TASK_GUIDANCE_3", Bottom, 457))
      .Track(main_quest_started_tap3, main_quest_finished_tap3);
}

// The finders are cleared here once more, in case the tutorial ends while the shop step still
// holds them; otherwise later buildings would be offered on the fixed cell. The finished flag is
// set without asking how many steps were done.
void FirstStartTutorial::End() {
  BaseTutorial::End();
  OfferAsUsual();
  TutorialLibraryHelper::ShowQuestButton();
  LogEvent_Tutorial_Finish("first_start_tutorial");
  TutorialLibraryHelper::Track(TrackCode::first_start_tutor_passed);
  TheTutorials().SetFirstStartTutorialFinished(true);
}

SecondMainQuestTutorial::SecondMainQuestTutorial() {
  // Marked as done on construction and not at the end, so creating the object already uses the
  // tutorial up, even if it is then broken off.
  InTimeTutorialController::SetCompleted(InTimeTutorialController::SECOND_MAIN_QUEST);
  Step(HandOnHudStep(HudPath::MainQuest, Hands::FromBelow(), false),
       MayorSays("#MAIN_TASK_GUIDANCE_3", AssistDataPosition::Top, -530));
  // The experience of the quest is still flying.
  Step(New<WaitWindowOpen>(LevelUpWindow::PATH_PREFAB,
                           [] { return AwardController::Instance->IsAnyOnItsWay(); }));
  // The callback runs at the step's start, not its finish: it has to see whether the level window
  // is still open or queued, and after the closing that could no longer be told.
  Step(New<CloseWindowStep>(LevelUpWindow::PATH_PREFAB, Compulsory(Doing(&ShowQuestsAfterNewLevel))));
}

void SecondMainQuestTutorial::End() {
  BaseTutorial::End();
  LogEvent_Tutorial_Finish("second_main_quest_tutorial");
}

// Started by LeadToBoardAfterQuests once the quests window has closed. It has a single step, which
// the player may pass.
ThreeMainQuestTutorial::ThreeMainQuestTutorial() {
  Step(HandOnHudStep(HudPath::MainBoard, Hands::FromAboveLeft(), true),
       TutorialAssistData::PointerOnly(HoleType::NoVisual));
}

FirstQuestCompleteTutorial::FirstQuestCompleteTutorial() {
  // The steps work inside windows that the tutorial did not open itself, so the base's own closing
  // of windows is switched off.
  CloseWindowsAutomaticly = false;
  Step(MainQuestButtonStep(QuestsWindow::MainButton::Use, true),
       MayorSays("#MAIN_TASK_GUIDANCE", AssistDataPosition::Bottom, kBelowQuests));
  Step(New<WaitWindowOpen>(QuestCompleteWindow::PREFAB_PATH));
  Step(New<CloseWindowStep>(
      QuestCompleteWindow::PREFAB_PATH,
      Compulsory({}, Doing([] {
                   // Runs when the completion window has been closed. Without a production
                   // tutorial the chain ends here.
                   if (!QuestsWindow::HasProductionTutorial()) return;
                   // The quests window is queued before the next tutorial is tried, as that one
                   // begins by waiting for it to open. It is queued even if the one-shot start is
                   // declined.
                   TheWindows().AddWindowToQueue(QuestsWindow::PREFAB_PATH);
                   InTimeTutorialController::TryStartOneShotTutorial<FirstQuestStartProductionTutorial>(
                       InTimeTutorialController::FIRST_QUEST_START_PRODUCTION);
                 }))));
}

FirstQuestStartProductionTutorial::FirstQuestStartProductionTutorial() {
  CloseWindowsAutomaticly = false;
  Step(New<WaitWindowOpen>(QuestsWindow::PREFAB_PATH));
  Step(MainQuestButtonStep(QuestsWindow::MainButton::Help, true),
       MayorSays("#MAIN_TASK_GUIDANCE_2", AssistDataPosition::Bottom, kBelowQuests));
}

// Works from the city as well as from a board: LeaveBoard returns at once where there is no board
// to leave. The quests window is then opened on top instead of being queued, and its button step
// may be passed.
MainQuestShowTutorial::MainQuestShowTutorial() {
  Step(New<CoroutineStep>(&LeaveBoard));
  Step(New<TStepDelayed>([] { TheWindows().OpenWindowOnTop(QuestsWindow::PREFAB_PATH); }));
  Step(MainQuestButtonStep(QuestsWindow::MainButton::HelpAgain, false));
}

// The first step ends on the click, and the second picks the quest with this id in the window.
ShowQuestTutorial::ShowQuestTutorial(int id) {
  Step(New<HudTutorialStep>(HudPath::Quests, HudStepOptions{.endCallbackType = EndCallbackType::onClick}));
  Step(New<QuestsWindow::Step>(id, QuestsWindow::Step::Request::ShowQuest));
}

}  // namespace Ostrel
