/*
 * Moves the saucer over the city one curved flight at a time and decides what it does next. A
 * flight is a tween that feeds SetFlyProgress, and when a wandering flight completes, ChooseTask
 * starts another, so wandering goes on by itself. Club events, a level reached, the player's
 * steering and the end of building break in by starting another flight or killing the current one.
 * One tween and one timer serve all of this, so a later request replaces an earlier one.
 * Subscriptions made while it is shown hang on listening_.
 */
#include "city/entities/ufo/ufo_isometric_data.h"

#include "city/config/progress/events_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/level.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/states/timer_states.h"
#include "city/entities/surroundings.h"
#include "city/entities/views/entity_view.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map_utils.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/behaviours/game_load.h"
#include "platform/draw/window.h"
#include "platform/draw/world/camera.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using enum ControlPointOffset;

namespace {

// Only the end of a flight is kept within these bounds; the control point is not, so the curve
// itself may leave them.
constexpr Vector2 skyMin{-5000, -5000}, skyMax{5000, -500};  // in pixels

Vector2 CellAt(const Vector3& pixels) { return MapUtils::MakeFloatIsometricFromPixels(pixels.XY()); }
Vector3 PixelsAt(Vector2 cell) { return MapUtils::MakePixelsFromFloatIsometric(cell, false); }
Vector2 RandomPoint() { return {RandomShare(), RandomShare()}; }

struct Listening final : Counted {};

}  // namespace

SceneObject* UFOIsometricData::Saucer() const {
  return entity->EntityBehaviour ? &entity->EntityBehaviour->Object() : nullptr;
}

Vestra::Vector2i UFOIsometricData::Position() const {
  return Saucer() ? MapUtils::MakeIsometricFromPixels(Saucer()->LocalPosition().XY()) : m_position;
}

void UFOIsometricData::SetPixelsPosition() {
  if (Saucer()) Saucer()->SetLocalPosition(PixelsAt(START_POSITION));
}

void UFOIsometricData::SetState(UFOState value) {
  state = value;
  OnChangeState.Raise(value);
}

// --- While it is shown

bool UFOIsometricData::Enable() {
  if (!EntityIsometricData::Enable()) return false;
  listening_ = New<Listening>();
  TutorialController& tutorials = TheTutorials();
  if (tutorials.firstStartTutorialFinished) {
    StartFlyUfo();
  } else {
    ValuesOf(tutorials.OnStartTutorFinished, tutorials).First().Subscribe(*listening_, [self = Ref(*this)] {
      self->StartFlyUfo();
    });
  }
  return true;
}

bool UFOIsometricData::Disable() {
  if (!EntityIsometricData::Disable()) return false;
  listening_->Untie();
  tween.Kill();
  // The timer's action is bound to this object and not to listening_, so untying alone would leave
  // it waiting.
  if (timer) timer->Cancel();
  return true;
}

void UFOIsometricData::StartFlyUfo() {
  const auto listen = [this](auto& event, auto member) {
    event.Add(*listening_, Vestra::Callback<>(this, member));
  };
  listen(entity->As<BuildingEntity>()->OnBuildStepFinished, &UFOIsometricData::OnBuildStepFinished);
  listen(TheWindows().OnCameraStop, &UFOIsometricData::PauseOnWindowOpen);
  listen(TheWindows().OnCameraStart, &UFOIsometricData::ResumeOnWindowOpen);
  TheEvents().OnStartEvent.Add(*listening_, Vestra::Callback<int>(this, &UFOIsometricData::OnStartEvent));
  if (TheProfile().Level->Value.Get() < LEVEL_TO_ACTION)
    TheProfile().Level->OnLevelChanged.Add(*listening_,
                                           Vestra::Callback<int>(this, &UFOIsometricData::OnLevelChanged));
  ChooseTask();
}

// --- Flights

Vector2 UFOIsometricData::ContrtolPoint(Vector2 from, Vector2 to, ControlPointOffset offset) {
  const Vector2 way = from - to;
  // The side is at right angles to the way: from (0, 0) to (3, 4) it is (1, -0.75), normalized to
  // (0.8, -0.6). A way along an axis takes the diagonal instead, which keeps a zero way.y out of
  // the division.
  const Vector2 side = Vector2(1, way.x == 0 || way.y == 0 ? 1 : -way.x / way.y).Normalized();
  const float share = offset == soft ? RandomFloat(0.25f, 1) : RandomFloat(0.75f, 2);
  const float bend = offset == none ? 0.1f : share * way.Length() * (RandomShare() >= 0.5f ? 1.0f : -1.0f);
  return (from + to) / 2 + side * bend;
}

Tween UFOIsometricData::FlyTo(Vector2 to, ControlPointOffset offset, float timeCoef,
                              bool chooseTaskOnComplete) {
  if (!Saucer()) return {};
  start = CellAt(Saucer()->LocalPosition());
  target = CellAt(Min(Max(PixelsAt(to).XY(), skyMin), skyMax));
  control = ContrtolPoint(start, target, offset);
  lastPos = Vector2i(start);
  flyProgress = 0;
  // The mean of the chord and the two legs through the control point approximates the length of
  // the curve. A nearly straight flight of 10 cells with timeCoef 1 takes (10 + 10 + 0.1) / 2 =
  // 10.05, and the 0.1 keeps the time above zero when start and target coincide.
  time =
      (Distance(start, control) + Distance(control, target) + Distance(target, start) + 0.1f) * timeCoef / 2;
  tween.Kill();
  tween = Animate(this, 0.0f, 1.0f, time, [this](float t) { SetFlyProgress(t); });
  if (chooseTaskOnComplete) tween.Eased(Ease::InOutQuad).OnCompleted(this, &UFOIsometricData::ChooseTask);
  return tween;
}

void UFOIsometricData::SetFlyProgress(float t) {
  flyProgress = t;
  if (!Saucer()) return;
  // A quadratic Bezier curve by repeated interpolation: at t = 0.5 it is a quarter of start, half
  // of control and a quarter of target.
  const Vector2 at = LerpFree(LerpFree(start, control, t), LerpFree(control, target, t), t);
  Saucer()->SetLocalPosition(PixelsAt(at));
  const Ptr<EntityView>& view = entity->EntityBehaviour->EntityView;
  // Culling is updated only when the saucer enters another whole cell, not at each step of the
  // tween.
  if (view && std::exchange(lastPos, Vector2i(at)) != Vector2i(at)) view->UpdateEntityCullingSystem();
}

void UFOIsometricData::ChooseTask() {
  constexpr float chanceOfLongFlight = 0.01f;
  if (RandomShare() >= chanceOfLongFlight) return FlySomewhere();
  const Map& map = TheMap();
  FlyTo(RandomPoint() * static_cast<float>(map.mapSize) - Vector2::One * static_cast<float>(map.XIndent),
        soft, 1, true);
}

// Each axis shifts by up to 6 cells either way from where the saucer is: (share - 0.5) * 12.
void UFOIsometricData::FlySomewhere() {
  constexpr float hop = 12;
  if (Saucer())
    FlyTo(CellAt(Saucer()->LocalPosition()) + (RandomPoint() - Vector2::One / 2) * hop, soft, 0.5f, true);
}

// The wait varies from half to one and a half times the given seconds, so 14 gives 7 to 21. A new
// wait cancels the one before, as there is only one timer.
void UFOIsometricData::RandomTimeAction(float seconds, Vestra::Callback<> action) {
  if (timer) timer->Cancel();
  timer = Vestra::GameLoad::Instance->TimerManager->MakeTimer(
      TimeSpan::Seconds((RandomShare() + 0.5f) * seconds));
  timer->OnTimer.Add(this, action);
}

// --- Parties

void UFOIsometricData::OnStartEvent(int eventId) {
  const Ptr<ClubEvent> party = TheDataBase().GetEventDataById(eventId);
  if (!party || party->Type != ClubEventType::Club) return;
  club = OwnCity().GetEntityByEntityId(party->EntityId);
  if (club) FlyToClub();
}

void UFOIsometricData::FlyToClub() {
  constexpr Vector3 aboveRoof{0, 400};
  // EndLightShow tests club again before it plans another show, so a club that is gone cannot make
  // the two call each other in a circle.
  if (!club) return EndLightShow();
  const Vector2 above = CellAt(PixelsAt(club->IsometricData->Position().ToVector2()) + aboveRoof);
  FlyTo(above, hard, 0.3f, false).OnCompleted(this, [this] {
    SetState(UFOState::lightShow);
    RandomTimeAction(WAIT_LIGHTSHOW_TIME_SEC, {this, &UFOIsometricData::EndLightShow});
  });
}

void UFOIsometricData::EndLightShow() {
  SetState(UFOState::flying);
  FlySomewhere();
  if (club && club->StateAs<EventState>() && RandomShare() < CHANCE_NEXT_SHOW_0_1)
    RandomTimeAction(BETWEEN_LIGHTSHOW_TIME_SEC, {this, &UFOIsometricData::FlyToClub});
}

void UFOIsometricData::OnLevelChanged(int level) {
  // The level is tested first, so a rise to 3 does not use up the single visit that centerFlight
  // allows.
  if (level < LEVEL_TO_ACTION || std::exchange(centerFlight, true)) return;
  const Vector2 seen = CellAt(TheCamera().Object().LocalPosition());
  FlyTo(seen, soft, 1, true).OnCompleted(this, [this] {
    RandomTimeAction(WAIT_TIME_SEC, {this, [this] { FlyTo(START_POSITION, soft, 1, true); }});
  });
}

// --- Steering

void UFOIsometricData::SetControllable() {
  tween.Kill();
  SetState(UFOState::controllingByUser);
}

void UFOIsometricData::UpdatePressed(const Vector3& mousePosition) {
  constexpr float stepSeconds = 0.1f, nearSquared = 150000, reach = 1000;
  if (state != UFOState::controllingByUser || !Saucer() || GameTime() < nextTimeMove) return;
  nextTimeMove = GameTime() + stepSeconds;
  const Vector2 at = Saucer()->Position().XY();
  const Vector2 way = TheCamera().Object().Find<Camera>()->ScreenToWorld(mousePosition).XY() - at;
  // A pointer within about 387 units, the square root of 150000, starts no new flight.
  if (way.SquaredLength() > nearSquared) FlyTo(CellAt(at + way.Normalized() * reach), none, 0.12f, false);
}

void UFOIsometricData::InpulseTo(const Vector3& acceleraion) {
  constexpr float reach = 1045;
  if (state == UFOState::controllingByUser || !Saucer()) return;
  // Only the direction of the acceleration counts, as it is normalized; the flight goes against it
  // and then back to wandering.
  FlyTo(CellAt(Saucer()->LocalPosition() - acceleraion.Normalized() * reach), none, 0.13f, true);
}

// --- Going home

void UFOIsometricData::OnBuildStepFinished() {
  if (!entity->As<BuildingEntity>()->IsBuildingFinished()) return;
  WindowManager& windows = TheWindows();
  ValuesOf(windows.OnLastWindowClosed, windows).First().Subscribe(*listening_, [self = Ref(*this)] {
    self->OnFlyAway();
  });
}

void UFOIsometricData::OnFlyAway() {
  if (!Saucer()) return;
  tween.Kill();
  // A waiting action could otherwise start a flight, and FlyTo would kill the ascent before
  // DestroyView is reached.
  if (timer) timer->Cancel();
  tween = MoveLocalYTo(*Saucer(), Saucer()->LocalPosition().y + 1.7f * Window::Size().y, 2)
              .OnCompleted(this, [this] { entity->DestroyView(); });
}

}  // namespace Ostrel
