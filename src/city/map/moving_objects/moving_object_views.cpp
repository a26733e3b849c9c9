/*
 * Shows moving objects on the map. Init ties a view to the events of one object, chooses its
 * layer, order and mirroring by kind and direction, and lets the subclass set up its pictures in
 * Begin; from then on the events move it, until OnDestroy switches it off and leaves it free for
 * the next object of that kind. The pictures must be loaded before Init, since Begin uses the
 * renderers or the animator made there. Cars and the valley's trains also change layers on the
 * way, to pass behind or in front of the city.
 */
#include "city/map/moving_objects/moving_object_views.h"

#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/map/sorting_layers.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using enum SortingLayers;

DESCRIBE(MObjectBehaviour) { BASE(Component); }
DESCRIBE(MObjectBehaviourSingle) { BASE(MObjectBehaviour); }
DESCRIBE(MObjectBehaviourMulti) { BASE(MObjectBehaviour); }
DESCRIBE(MObjectBehaviourAnimation) { BASE(MObjectBehaviour); }

namespace {

constexpr Vector2 wagonOffset{208, -115};
constexpr int firstRowInFront = 33;  // where the cars at home come out from behind the city

// Where each wagon of the valley's train passes from one layer to the other.
struct LayerChange {
  // The index of the segment on which the change takes place; the thresholds are shares of that
  // segment, one for each wagon.
  int segment;
  SortingLayers layer;
  float thresholds[3];
};
constexpr LayerChange goingNorthEast{1, delimiter_2, {.23f, .29f, .34f}};
constexpr LayerChange goingElsewhere{0, delimiter_b, {.715f, .645f, .6f}};

Ptr<Sprite> PictureAt(std::string_view path) {
  return ResourcesManager::Instance->TryLoadAsset<Sprite>(path);
}

}  // namespace

bool MObjectBehaviour::IsFreeFor(Ostrel::VectorType type) const {
  // The kind has to match because the pictures loaded into a view are kept from one run to the
  // next.
  return VectorType == type && !Object().IsSwitchedOn();
}

void MObjectBehaviour::Init(MovingObject& mObj) {
  VectorType = mObj.vtType;
  Object().SetActive(true);
  mObj.OnUpdatePosition.Add(this, &MObjectBehaviour::UpdatePos);
  mObj.OnUpdateDirection.Add(this, &MObjectBehaviour::UpdateDirection);
  mObj.OnDestroy.Add(this, &MObjectBehaviour::OnObjectDestroy);

  const Placing placing = PlacingOf(mObj);
  // Comes before Begin, because the animated view sets its own mirroring there and that has to
  // win.
  SetMirrored(placing.isMirrored);
  Begin(mObj, placing);
  // Places the view at once instead of at the next event. It has to follow Begin, which resets the
  // wagon count and sets the first layer that this call may already change.
  UpdatePos(mObj);
}

void MObjectBehaviour::OnObjectDestroy() {
  // Init adds its handlers anew on every use, so those of the finished run are let go here.
  Untie();
  Object().SetActive(false);
}

void MObjectBehaviour::UpdatePos(const MovingObject& obj) { Object().SetPosition(obj.curPos()); }

void MObjectBehaviour::SetMirrored(bool isMirrored) {
  Object().SetLocalScale({isMirrored ? -1.f : 1.f, 1, 1});
}

MObjectBehaviour::Placing MObjectBehaviour::PlacingOf(const MovingObject& mObj) {
  using enum Ostrel::VectorType;
  using enum DirectionsFull;
  const DirectionsFull dir = mObj.CurDirection();
  // In cells sw is towards +x and ne towards -x. Cars on these two get the mirrored picture, and a
  // car keeps its first direction, so the choice holds for the whole run.
  const bool isAlongX = dir == ne || dir == sw;  // the pictures of cars run along y
  switch (mObj.vtType) {
    case defTrain:
      return {delimiter_2};
    case defSki:
      return {delimiter_b};
    case defWaterBike:
      return {Road};
    case defCar:
      return {delimiter_b, dir == nw ? 30996 : 30995, isAlongX};
    case valleyCar:
      return {delimiter_2, dir == se ? 25011 : dir == sw ? 25013 : 25012, isAlongX};
    case valleyTrain:
      return {dir == ne ? delimiter_b : delimiter_2};
    case nagorCar:
      return {isAlongX ? delimiter_1 : delimiter_a, 0, isAlongX};
    default:
      // Kinds without a case of their own, such as defSnowBoard and winterTrain, get the defaults
      // of Placing.
      return {};
  }
}

// --- Cars

void MObjectBehaviourSingle::LoadPicture(std::string basePicture) {
  render = Object().Find<SpriteRenderer>();
  basePicture_ = std::move(basePicture);
}

void MObjectBehaviourSingle::LoadPictureByDirection(DirectionsFull dir) {
  // Up the screen is away from the viewer. These two pictures and their mirror images cover all
  // four diagonals.
  const bool drivesAway = dir == DirectionsFull::nw || dir == DirectionsFull::ne;
  render->SetSprite(PictureAt(basePicture_ + (drivesAway ? "_02" : "_01")));
}

void MObjectBehaviourSingle::Begin(const MovingObject& mObj, const Placing& placing) {
  LoadPictureByDirection(mObj.CurDirection());
  SortInto(*render, placing.layer, placing.order);
}

void MObjectBehaviourSingle::UpdatePos(const MovingObject& obj) {
  MObjectBehaviour::UpdatePos(obj);
  if (obj.vtType != Ostrel::VectorType::defCar) return;
  if (TheMap().CurrentLocation->Id != "def") return;
  // Worked out afresh from the position on each update, so it holds in both directions of travel.
  // Pixels (0, -1560) are row 32.5, floored to 32 and behind; (0, -1584) is row 33 and in front.
  const bool isBehind = MapUtils::MakeIsometricFromPixels(obj.curPos()).y < firstRowInFront;
  const std::string_view layer = NameOf(isBehind ? delimiter_a : delimiter_b);
  if (render->SortingLayer() != layer) render->SetSortingLayer(layer);
}

// --- Trains

void MObjectBehaviourMulti::LoadPicture(std::span<const std::string> pictures) {
  for (const std::string& picture : pictures) {
    SceneObject& wagon = SceneObject::Make(Format("Sprite{}", renderers.size()), &Object());
    wagon.SetLayer(Object().Layer());
    // The count is taken before the renderer is added, so the first wagon sits at the origin and
    // the third at (416, -230). A second call would append further wagons after these.
    wagon.SetLocalPosition(wagonOffset * float(renderers.size()));
    renderers.emplace_back(wagon.Add<SpriteRenderer>())->SetSprite(PictureAt(picture));
  }
}

void MObjectBehaviourMulti::Begin(const MovingObject&, const Placing& placing) {
  // The view is reused, so the count of the last run must not carry over, or the first wagons
  // would never change layer.
  changedWagons = 0;
  // Each wagon gets an order one higher than the wagon before it, so within the layer it is drawn
  // over that one.
  for (int order = placing.order; const Ref<SpriteRenderer>& wagon : renderers) {
    SortInto(*wagon, placing.layer, order++);
  }
}

void MObjectBehaviourMulti::UpdatePos(const MovingObject& obj) {
  MObjectBehaviour::UpdatePos(obj);
  if (obj.vtType == Ostrel::VectorType::valleyTrain) ChangeLayerOfNextWagon(obj);
}

void MObjectBehaviourMulti::ChangeLayerOfNextWagon(const MovingObject& train) {
  const LayerChange& change = train.CurDirection() == DirectionsFull::ne ? goingNorthEast : goingElsewhere;
  // Moves at most one wagon per call, in the order in which they were loaded. Towards ne the first
  // changes once the share on segment 1 passes .23, the second after .29 and the third after .34.
  // The bound is the number of thresholds, so a valley train needs at least three wagons.
  if (changedWagons >= std::size(change.thresholds) || train.CurIndex() != change.segment) return;
  if (train.CurPercent() <= change.thresholds[changedWagons]) return;
  renderers.at(changedWagons++)->SetSortingLayer(NameOf(change.layer));
}

// --- Skiers and water bikes

void MObjectBehaviourAnimation::PreLoadPictures(std::string_view model) {
  // Switched off from the start, so that IsFreeFor can offer the view before its first run.
  Object().SetActive(false);
  animator = ResourcesManagerExt::InstantiatePrefab<Animator>(*ResourcesManager::Instance, model, &Object());
}

void MObjectBehaviourAnimation::Begin(const MovingObject& mObj, const Placing& placing) {
  SortInto(*animator->Object().Find<SpriteRenderer>(), placing.layer, placing.order);
  // The view hears only of turns made after Init tied it, so the direction the object already has
  // is applied here.
  UpdateDirection(mObj.CurDirection());
}

void MObjectBehaviourAnimation::UpdateDirection(DirectionsFull dir) {
  struct Side {
    std::string_view trigger;
    bool isMirrored;
  };
  // In the order of the directions: n, s, w, e, ne, nw, se, sw.
  constexpr Side sides[] = {{"top", false},     {"bot", false},    {"side", true},     {"side", false},
                            {"sideTop", false}, {"sideTop", true}, {"sideBot", false}, {"sideBot", true}};
  // The enum value is the index, so reordering DirectionsFull without this table would show wrong
  // pictures. For example w is 2 and gives "side" mirrored, while e is 3 and gives the same
  // picture as drawn.
  const Side& side = sides[static_cast<int>(dir)];
  animator->SetTrigger(side.trigger);
  SetMirrored(side.isMirrored);
}

}  // namespace Ostrel
