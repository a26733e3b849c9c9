/*
 * Builds the guided steps that lead a player to the bingo and, later, from a won building to its
 * place on the map. Constructors queue the steps in the order in which they run. Two things are
 * settled late: the bingo button is looked up through a getter, and the steps after placing are
 * added only when the accept step has finished, since they depend on which window came up. The
 * steps inside the bingo window name a TutorialStepInfo, by which BingoWindow::SetTutorial()
 * chooses what to point at.
 */
#include "city/quests/bingo/bingo_tutorials.h"

#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/views/entity_view.h"
#include "city/feature_windows/paying/remove_obstacles_window.h"
#include "city/feature_windows/warehouse/warehouse_window.h"
#include "city/hud/panels/def_hud.h"
#include "city/hud/ui_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/map.h"
#include "city/map/placing/entity_action_manager.h"
#include "city/map/placing/entity_place_finder.h"
#include "city/net/network_controller.h"
#include "city/net/requests/wire_values.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo/bingo_button.h"
#include "city/quests/bingo/bingo_window.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/steps/flow_steps.h"
#include "city/tutorials/steps/tooltip_steps.h"
#include "city/tutorials/steps/ui_steps.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "platform/stream/timing.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Ostrel {

using namespace platform;

namespace {

void TrackBingo(BingoTrackName source, int event) {
  NetworkController::Instance->SendRequest(NetworkRequests::Call(
      NetworkRequestStatistics::LogEvent,
      {{"type", NameOf(MainTrackType::bingo)}, {"source", NameOf(source)}, {"event", event}}));
}

// Sends nothing yet: the event goes out when a step calls the callback, at its start or its end.
Vestra::Callback<> TrackingBingoStep(int event) {
  return Doing([event] { TrackBingo(BingoTrackName::tutorial, event); });
}

// Changes the step it is given and returns the same one, so a call can wrap the making of a step.
// Skipping is switched on here for every bubble, whatever the look says.
Ptr<TutorialStep> WithBingoBubble(Ptr<TutorialStep> step, std::string key, AssistLook look) {
  look.SkipTutorialEnabled = true;
  step->AssitData = Bubble(std::move(key), look);
  return step;
}

// Null while there is no own HUD, or no bingo button on it.
Ref<SceneObject> ButtonOfBingo() {
  const auto* hud = OwnHud();
  return hud && hud->BingoButton ? Ref(hud->BingoButton->Button().Object()) : nullptr;
}

Ref<EntityBehaviour> BeingPlaced() { return TheEntityActions().SelectedEntity(); }

// Not everything brings workers: a tree just stands there.
Task<> WorkersHaveLeft(Ref<EntityBehaviour> building) {
  constexpr float longestWork = 4;
  // Without a building there is nothing to wait for, and its view could not be asked.
  if (!building) co_return;
  // Whichever comes first ends the wait: the workers finish, the view is destroyed, or the one
  // delayed value of the last stream arrives. That last one keeps a building without workers from
  // holding up the tutorial for good.
  co_await NextOf(Merge(building->EntityView->OnWorkersAnimEndObservable(),
                        building->Entity->DestroyViewObservable().Signal(),
                        Silent().StartWith(Nothing()).Delay(longestWork)));
}

}  // namespace

// --- The introduction

BingoTutorialShow::BingoTutorialShow(bool first, bool canPass) : first(first) {
  // Both kinds of tutorial share this step. Only the first one reports its end, as event 2; the
  // window steps go on with 3 and 4.
  const auto toButton = New<HudTutorialStep>(
      Getter<Ref<SceneObject>>(ButtonOfBingo),
      HudStepOptions{.callbackFinished = first ? TrackingBingoStep(2) : Vestra::Callback<>(),
                     .canPass = canPass,
                     .arrowAngle = -45,
                     .hand = Vestra::HandOptions{.offset = {54, 0}, .moveTo = {{270, 96}}, .angle = 75}});
  // A later run has this one step, with no bubble.
  if (!first) {
    Step(toButton);
    return;
  }
  Step(WithBingoBubble(toButton, "#LUCKY_GOLD_COIN_GUIDANCE",
                       {AssistDataPosition::Bottom, HoleType::NoVisual, {0, 600}}));
  AddWindowSteps();
  MarkSeen();
}

// Looks at the status once, while the tutorial is being built. The steps for choosing a card are
// queued only while there is a choice to make, because BingoWindow::LeadToChoice() ends the step
// with an assertion in any other status. The step about the reward comes in both cases.
void BingoTutorialShow::AddWindowSteps() {
  const auto inWindow = [](TutorialStepInfo info, const TutorialStepOptions& options) {
    return New<WindowedTutorialStep>(BingoWindow::CurrentPath(), options, 0, info);
  };
  if (TheBingo().MainBingoStatus() == MainBingoStatus::Choosing) {
    Step(WithBingoBubble(inWindow(TutorialStepInfo::bingoShowChooseCard,
                                  {.callbackStart = TrackingBingoStep(3), .canPass = false}),
                         "#LUCKY_GOLD_COIN_GUIDANCE_2",
                         {AssistDataPosition::Bottom, HoleType::NoVisual, {0, 150}}));
    // Needs no bubble: the window opens its own panel of rules for this step, and a click on that
    // panel finishes it.
    Step(inWindow(TutorialStepInfo::bingoShowRule, {}));
  }
  Step(WithBingoBubble(
      inWindow(TutorialStepInfo::bingoShowReward, {.callbackStart = TrackingBingoStep(4), .canPass = false}),
      "#LUCKY_GOLD_COIN_GUIDANCE_3", {AssistDataPosition::Bottom, HoleType::Arrow, {0, 630}}));
}

void BingoTutorialShow::MarkSeen() const {
  InTimeTutorialController::FinishShowBingoTutorial();
  Vestra::AnalyticsController::LogEvent_Tutorial_Finish("bingo_show_tutorial");
}

void BingoTutorialShow::End() {
  if (first) MarkSeen();
}

// Reported for the first run only, under a source of its own instead of the one that the steps
// use.
void BingoTutorialShow::Skip() {
  if (first) TrackBingo(BingoTrackName::skip_tutorial, 0);
}

// --- Putting up what was won

PlaceFromWarehouseTutorial::PlaceFromWarehouseTutorial(int entityId) {
  // The two steps follow the player's way: first the warehouse button on the HUD, then the entity
  // inside the warehouse window.
  Step(WithBingoBubble(
      New<HudTutorialStep>(HudPath::Warehouse, HudStepOptions{.isBuildingModeSupported = true}),
      "#BINGO_TUTORIAL_6", {AssistDataPosition::Top, HoleType::Arrow}));
  Step(WithBingoBubble(New<WarehouseWindow::Step>(entityId, false, TutorialStepOptions()),
                       "#BINGO_TUTORIAL_8", {AssistDataPosition::Top, HoleType::Hand}));
}

RateAppPlaceFromWarehouseTutorial::RateAppPlaceFromWarehouseTutorial(int entityId, Vestra::Callback<> onEnd)
    : PlaceFromWarehouseTutorial(entityId), onEnd(std::move(onEnd)) {
  // Third in the queue, after the two steps of the base class. The entity is looked up by a
  // function, since nothing is selected for placing yet when the tutorial is built.
  const auto accept = New<TStepActionWithObject>(
      TutorialStepOptions{
          .callbackFinished = {this, &RateAppPlaceFromWarehouseTutorial::AddStepsAfterPlacing}},
      []() -> Ptr<Entity> { return BeingPlaced() ? Ptr<Entity>(*BeingPlaced()->Entity) : nullptr; },
      MoveActionTutorialType::accept, false);
  accept->OnStart.Add(this, [this, step = Ref(*accept)] { OnPlacingBegun(*step); });
  Step(accept);
}

// A window that comes instead asks about obstacles, or money.
void RateAppPlaceFromWarehouseTutorial::OnPlacingBegun(TutorialStep& step) {
  constexpr int wholeMap = 300;
  // Kept for the steps after placing, which compare it with the selection of that moment to learn
  // whether the building was put down.
  placed = BeingPlaced();
  if (!placed) return;
  const Entity& entity = *placed->Entity;
  // Moves the building to the spot that the search finds from where it stands now, with a range of
  // 300.
  entity.IsometricData->SetPosition(
      New<EntityPlaceFinder>(TheMap())->Search(entity, entity.IsometricData->Position(), wholeMap));
  // The first window to be queued finishes the step, as the player would not get to accept while
  // it is up. The subscription belongs to the step.
  TheWindows().EnqueredWindowObservable().First().Subscribe(step,
                                                            [waiting = Ref(step)] { waiting->Finish(); });
}

void RateAppPlaceFromWarehouseTutorial::AddStepsAfterPlacing() {
  constexpr std::string_view obstacles = "Prefabs/UI/Windows/RemoveObstaclesWindow";
  if (TheWindows().IsWindowInQueueOrOpen(obstacles)) {
    // Runs when the obstacles window has closed. If the same building is still selected, it was
    // not placed, and if another window is queued, the way is blocked again; either way the
    // tutorial ends. The building is captured by value, so the callback does not reach into this
    // object.
    const auto endUnlessPlaced = Doing([building = placed] {
      if (TheWindows().IsAnyWindowInQueue() || BeingPlaced() == building) TheTutorials().EndCurrentTutorial();
    });
    Step(New<WaitWindowOpen>(obstacles));
    Step(New<CloseWindowStep>(obstacles,
                              TutorialStepOptions{.callbackFinished = endUnlessPlaced, .canPass = false}));
  }
  // Queued with or without the obstacles window, so it comes last in both cases.
  Step(New<CoroutineStep>([building = placed] { return WorkersHaveLeft(building); }));
}

void RateAppPlaceFromWarehouseTutorial::End() {
  // The question waits until no window is queued or open. The profile controller owns the
  // subscription and the callback is copied, because this tutorial is ending and must not be
  // needed by then.
  TheWindows().NoWindowsInQueueOrOpenObservable().Subscribe(ProfileController::Instance,
                                                            [ask = onEnd] { ask(); });
  BaseTutorial::End();
}

}  // namespace Ostrel
