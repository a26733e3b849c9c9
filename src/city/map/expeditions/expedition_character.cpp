/*
 * Moves a character over the cells of an expedition and plays his animations from a queue of
 * actions. The front action is the one that runs; Start prepares it, OnUpdate advances it, and
 * once it is Finished OnUpdate removes it and starts the next. An obstacle takes two actions, a
 * walk and then the work on it. His cell is kept as an index into the map array, with Indent
 * added, while the saved and drawn positions are without it.
 */
#include "city/map/expeditions/expedition_character.h"

#include <cmath>

#include "city/config/entities/entity_data.h"
#include "city/economy/client_vars.h"
#include "city/entities/entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/surroundings.h"
#include "city/map/expeditions/expedition_path_manager.h"
#include "city/map/expeditions/zone_manager.h"
#include "city/map/map_sorting_data.h"
#include "city/map/map_utils.h"
#include "core/constants/city_game.h"
#include "platform/draw/world/renderer.h"
#include "platform/loop/frame.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;
using namespace Surroundings;
using Vestra::Vector2i;

namespace {

constexpr float TILETIME = 0.4f, secondsPerPicture = 0.033f, idleDelay = 10;
constexpr std::ptrdiff_t mostStepsShown = 3;

std::string PositionVar() { return "CHARACTER_POS" + TheMap().CurrentLocation->Id; }

Direction GetDirectionByVector(Vector2i delta) {
  // x decides before y, and a zero delta gives sw.
  if (delta.x != 0) return delta.x < 0 ? Direction::nw : Direction::se;
  return delta.y < 0 ? Direction::ne : Direction::sw;
}

}  // namespace

DESCRIBE(ExpeditionAnimDir) { FIELDS(Name, Type, Se, Sw); }
DESCRIBE(ExpeditionAnim) { FIELDS(idleSpriteSW, idleSpriteNE, Anims); }
DESCRIBE(ExpeditionCharacter) {
  BASE(Component);
  FIELDS(spriteRenderer, anim);
}

Vector2i ExpeditionCharacter::GetStartPosition(const ExpeditionData& expeditionData,
                                               const ZoneManager* zones) {
  const JsonObject saved = TheClientVars().GetObject(PositionVar()).value_or(JsonObject());
  const Vector2i tile(saved.GetInt("x", 0), saved.GetInt("y", 0));
  // Nothing saved reads as (0, 0), so that tile stands for no position and leads to the spawn
  // point, as does a tile in a locked zone. Without zones the lock is not checked.
  if (tile == Vector2i::zero || (zones && zones->IsLocked(tile.x, tile.y)))
    return {expeditionData.spawnX, expeditionData.spawnY};
  return tile;
}

void ExpeditionCharacter::SavePosition() const {
  const Vector2i tile = GetPosition() - Indent;
  TheClientVars().SaveVar(PositionVar(), JsonObject{{"x", tile.x}, {"y", tile.y}});
}

void ExpeditionCharacter::Init(Vector2i pos, ZoneManager& zones,
                               std::optional<ExpeditionCharacterData> data) {
  // Indent is needed before StandAt, which subtracts it again to draw him.
  Indent = TheMap().Indent;
  zoneManager = zones;
  expeditionCharacterData = std::move(data);
  if (!expeditionCharacterData)
    Vestra::Report::Error("ExpeditionCharacter: Init: missing 'character' section in location config");
  StandAt((pos + Indent).ToVector2());
  Show(anim.idleSpriteSW);
}

Vector2i ExpeditionCharacter::GetPosition() const {
  // In the middle of a step the cell is a fraction, so the nearest whole one is given.
  return {int(std::lround(cell_.x)), int(std::lround(cell_.y))};
}

void ExpeditionCharacter::StandAt(Vector2 cell) {
  cell_ = cell;
  const Vector2 tile = cell - Indent.ToVector2();
  Object().SetPosition(MapUtils::MakePixelsFromFloatIsometric(tile));
  spriteRenderer->SetSortingOrder(MapSortingData::GetSimpleSortingOrder(tile) + 2);
  spriteRenderer->SetSortingLayer(
      Consts::GetSortingLayerName(MapSortingData::GetOrder(Vector2i(tile), TheMap().CurrentLocation->Id)));
}

void ExpeditionCharacter::Show(const Ptr<Sprite>& sprite) {
  spriteRenderer->SetSprite(sprite);
  // The direction must be set before a picture is shown, so OnUpdate runs Walk ahead of Animate.
  spriteRenderer->SetFlipped(direction_ == Direction::nw || direction_ == Direction::se);
}

// --- His actions

void ExpeditionCharacter::AddObstacleInQueue(Entity& entity, Work work) {
  const auto walk = New<Action>(), dig = New<Action>();
  walk->animationName = "walk";
  walk->isWalk = true;
  walk->obstacle = dig->obstacle = entity;
  const auto& decor = entity.Data->DecorData;
  dig->animationName =
      decor && !decor->DemolishAnimationModel.empty() ? decor->DemolishAnimationModel : "dig";
  // The work hangs on the second action, so it starts when the walk is over. That action ends when
  // the work calls the callback it was given.
  dig->work = std::move(work);
  Enqueue(walk);
  Enqueue(dig);
}

bool ExpeditionCharacter::IsObstacleInQueue(const Entity& entity) const {
  return std::ranges::any_of(queue, [&](const Ptr<Action>& action) {
    return !action->Finished && action->obstacle.Get() == &entity;
  });
}

// The work that waits has been paid for, so it is put off and not dropped.
void ExpeditionCharacter::ShowTalkingAnimation(std::string animationName, Work talk) {
  // An idle or a talk in front has no obstacle and is dropped. A walk or a dig stays behind the
  // talk and is started again after it, with a walk planned anew from where he stands.
  if (!queue.empty() && !queue.front()->obstacle) queue.pop_front();
  const auto action = New<Action>();
  action->animationName = std::move(animationName);
  action->work = std::move(talk);
  queue.push_front(action);
  Start(*action);
}

void ExpeditionCharacter::Enqueue(Ptr<Action> action) {
  queue.push_back(action);
  if (queue.size() == 1) Start(*action);
}

void ExpeditionCharacter::Start(Action& action) {
  action.animTime = 0;
  if (action.isWalk) PlanWalk(action);
  // The work is taken out of the action before it is called, so an action that is started twice
  // does not run it twice.
  if (const Work work = std::exchange(action.work, {}))
    work({action, [action = &action] { action->Finished = true; }});
}

void ExpeditionCharacter::PlanWalk(Action& walk) const {
  // If the obstacle is gone, the walk is over at once and OnUpdate moves on to the next action.
  walk.Finished = !walk.obstacle;
  if (walk.Finished) return;
  const CellList goals = ExpeditionPathManager::GetEntityTiles(*walk.obstacle, Indent.x);
  walk.path = zoneManager->pathManager->RouteTo(goals, GetPosition());
  if (walk.path.empty()) {
    // There is no way: he turns up beside it, and steps onto it.
    walk.destinationPoint = goals.front();
    const Vector2 way = (goals.front() - GetPosition()).ToVector2().Normalized();
    // From (2, 2) to a goal at (6, 3) the direction rounds to (1, 0), so he appears at (5, 3) and
    // takes one step.
    walk.path = {goals.front() - Vector2i(int(std::lrint(way.x)), int(std::lrint(way.y))), goals.front()};
    return;
  }
  walk.destinationPoint = walk.path.back();
  walk.path.pop_back();
  // Only the last four cells before the obstacle are kept, which is three steps. On a route of ten
  // cells he therefore jumps ahead and walks for 1.2 seconds.
  walk.path.erase(walk.path.begin(), walk.path.end() - std::min(std::ssize(walk.path), mostStepsShown + 1));
}

void ExpeditionCharacter::Walk(Action& walk) {
  const float steps = walk.animTime / TILETIME;
  // After 1 second steps is 2.5, so he is halfway from path[2] to path[3].
  const auto step = static_cast<std::size_t>(steps);
  if (step + 1 < walk.path.size()) {
    const Vector2i from = walk.path[step], way = walk.path[step + 1] - from;
    direction_ = GetDirectionByVector(way);
    return StandAt(from.ToVector2() + way.ToVector2() * (steps - float(step)));
  }
  StandAt(walk.path.back().ToVector2());
  // He turns towards the obstacle for the work that follows. The position is saved here and not on
  // the way, so a new start finds him where he last arrived.
  direction_ = GetDirectionByVector(walk.destinationPoint - walk.path.back());
  SavePosition();
  walk.Finished = true;
}

// Without pictures of that name he stands still, and what plays once is over at once.
void ExpeditionCharacter::Animate(Action& action) {
  const auto film = std::ranges::find(anim.Anims, action.animationName, &ExpeditionAnimDir::Name);
  const auto* pictures = film == anim.Anims.end()                  ? nullptr
                         : IsSeenFromBehind() && !film->Sw.empty() ? &film->Sw
                                                                   : &film->Se;
  const std::size_t count = pictures ? pictures->size() : 0;
  const auto shown = static_cast<std::size_t>(action.animTime / secondsPerPicture);
  // Passing the last picture ends what plays once; other animations begin again through the
  // remainder below.
  if (action.playsOnce && shown >= count) action.Finished = true;
  if (count > 0) Show((*pictures)[shown % count]);
}

void ExpeditionCharacter::TryStartIdleAction() {
  secondsUntilIdle_ -= FrameStep();
  if (secondsUntilIdle_ > 0) return;
  // Set before the search, so without idle films the next try comes after the full delay and not
  // in each frame.
  secondsUntilIdle_ = idleDelay;
  std::vector<std::string> idles;
  for (const ExpeditionAnimDir& film : anim.Anims) {
    if (film.Type == ExpeditionCharacterAnimationType::idle) idles.push_back(film.Name);
  }
  if (idles.empty()) return;
  const auto idle = New<Action>();
  idle->animationName = idles[std::size_t(RandomInt(0, int(idles.size())))];
  idle->playsOnce = true;
  Enqueue(idle);
}

void ExpeditionCharacter::OnUpdate() {
  if (!zoneManager) return;
  if (queue.empty()) return TryStartIdleAction();
  // The local pointer keeps the action alive after it leaves the queue, as its name is still
  // needed for the event. The next action has started by then, so work added by a listener lines
  // up behind it.
  if (const Ptr<Action> over = queue.front(); over->Finished) {
    queue.pop_front();
    if (!queue.empty()) Start(*queue.front());
    if (expeditionCharacterData) {
      const auto& known = expeditionCharacterData->Animations;
      const auto row = std::ranges::find(known, over->animationName, &ExpeditionCharacterAnimation::Name);
      if (row != known.end()) TheEvents().ExpeditionCharaterAnimationFinished(row->Id);
    }
  }
  if (queue.empty()) {
    secondsUntilIdle_ = idleDelay;
    return Show(IsSeenFromBehind() ? anim.idleSpriteNE : anim.idleSpriteSW);
  }
  const Ptr<Action> action = queue.front();
  // Start may have finished the action already; it is removed in the next update.
  if (action->Finished) return;
  action->animTime += FrameStep();
  if (action->isWalk) Walk(*action);
  Animate(*action);
}

// What has been paid for is done all the same.
void ExpeditionCharacter::OnDestroy() {
  for (const Ptr<Action>& action : std::exchange(queue, {})) {
    // Work that has begun is no longer in its action, so only what was still waiting runs here.
    // Walks are left out, and without a profile nothing is done.
    if (!action->isWalk && ProfileController::Instance) Start(*action);
  }
}

// Gives one cell, as an array index, and may move him as a side effect: he is put on the last cell
// but one of the route to the edge of the known land. This jump is not saved.
Vector2i ExpeditionCharacter::GetTutorPath(const Entity& entity) {
  const ExpeditionPathManager& paths = *zoneManager->pathManager;
  const CellList toTheKnown = paths.RouteFromTheUnknown(entity);
  if (!toTheKnown.empty()) {
    const Ref<Entity> inTheWay = TheMap().Grid->GetEntityByPositionInfo(toTheKnown.back());
    const CellList edge =
        inTheWay ? ExpeditionPathManager::GetEntityTiles(*inTheWay, Indent.x) : CellList{toTheKnown.back()};
    const CellList route = paths.RouteTo(edge, GetPosition());
    if (route.size() >= 2) StandAt(route[route.size() - 2].ToVector2());
  }
  return toTheKnown.size() > 2 ? toTheKnown[toTheKnown.size() - 2]
                               : entity.IsometricData->Position() + Indent;
}

}  // namespace Ostrel
