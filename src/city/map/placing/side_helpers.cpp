/*
 * Draws the signs around an entity on the map: arrows while it is held, plus and minus signs while
 * a row is placed or selected, and frames around selected pieces. A helper is made from a prefab
 * as a child of the entity's object, then arranges itself and listens to the continuous placing
 * and selecting. When a row starts, the arrows hide and the entity's view makes the plus and minus
 * helper instead. A tap on a sign goes to placing or selecting, and their events come back here to
 * redraw the signs. Arrays of the four sides run rt, rb, lb, lt, because the value of EntitySide
 * is used as the index.
 */
#include "city/map/placing/side_helpers.h"

#include "city/config/entities/entity_data.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/rendering/renderer_kinds.h"
#include "city/entities/views/border_views.h"
#include "city/map/map_controller.h"
#include "city/map/placing/continuous_placing.h"
#include "city/map/sorting_layers.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;
using Vestra::Vector2i;

// The references listed under FIELDS are assigned nowhere in these classes and are used without a
// null check, so they must be set before the methods run. Members that the code fills itself, such
// as entity or activeSelector, are not listed.
DESCRIBE(PlusMinusArrow) {
  BASE(Component);
  FIELDS(Plus, Minus, Arrow);
  OPERATIONS(SetPlus, Hide, SetVisible);
}
DESCRIBE(SideArrow) {
  BASE(Component);
  FIELDS(LT, RT, RB, LB);
}
DESCRIBE(ContinuousSideElement) {
  BASE(Component);
  FIELDS(placing, selecting, rendererHolder, plus, plusFence, minus, minusFence);
  FIELDS(bigSelector, smallSelector, selectorPlus, selectorMinus);
}
DESCRIBE(ContinuousSideHelper) {
  BASE(Component);
  FIELDS(rt, rb, lb, lt);
}
DESCRIBE(ContinuousSelectItem) {
  BASE(Component);
  FIELDS(rt, rb, lb, lt, glow);
}
DESCRIBE(ContinuousSelectHelper) {
  BASE(Component);
  FIELDS(smallSelector, bigSelector);
}

namespace {

// Needs an entity that already has a behaviour and a view, since neither is checked.
EntityView& ViewUnder(const Entity& entity) { return *entity.EntityBehaviour->EntityView; }

bool IsFence(const Entity& entity) {
  return entity.Data->MapData.SmartConnectionId == EntityMapData::SmartConnectionType::Fence;
}
// Tells placing from selecting throughout the plus and minus helpers. It is asked anew each time,
// so the answer follows the entity's current action.
bool IsHeadOfRow(const Entity& entity) {
  return entity.IsometricData->Action == MoveEntityAction::ContinuousPlacingCore;
}

template <class Helper>
Helper& MakeAround(const Entity& entity, std::string_view path) {
  return *ResourcesManagerExt::InstantiatePrefab<Helper>(*ResourcesManager::Instance, path,
                                                         &entity.EntityBehaviour->Object());
}

// The remainder of the size moves the origin to the middle of an odd footprint, and the step then
// reaches the side. With size 1x1 and a step of (1, 0) this gives (1 + 1, 1 + 0) / 2 = (1, 0.5);
// with 2x2 and a step of (2, 0) it gives (1, 0). The halving comes after the change to floats, or
// the half tiles would be lost.
Vector3 MiddleOfSide(const Entity& entity, EntitySide side) {
  const Vector2i size = entity.IsometricData->Size();
  return MapUtils::MakePixelsFromFloatIsometric(
      (Vector2i(size.x % 2, size.y % 2) + StepTo(side, size)).ToVector2() / 2);
}

// From the farthest side to the nearest.
constexpr int DepthOf(EntitySide side) {
  // Indexed by side: lt is 0, rt 1, lb 2 and rb 3, so nearer sides are drawn over farther ones.
  constexpr int kDepths[] = {1, 3, 2, 0};
  return kDepths[static_cast<int>(side)];
}

}  // namespace

// --- Arrows

void PlusMinusArrow::SetPlus(bool val) {
  Plus->Object().SetActive(val);
  Minus->Object().SetActive(!val);
}

// Switches off the objects and not the renderers, so SetVisible(true) does not bring the signs
// back; SetPlus does.
void PlusMinusArrow::Hide() {
  for (const auto& sign : {Plus, Minus}) sign->Object().SetActive(false);
}

void PlusMinusArrow::SetVisible(bool v) {
  for (const auto& part : {Plus, Minus, Arrow}) part->SetEnabled(v);
}

void PlusMinusArrow::SetSorting(SortingLayers layer, int order) {
  SortInto(*Arrow, layer, order);
  for (const auto& sign : {Plus, Minus}) SortInto(*sign, layer, order + 2);
}

SideArrow& SideArrow::Create(Entity& entity) {
  SideArrow& arrow = MakeAround<SideArrow>(entity, "Prefabs/Other/SideArrow");
  arrow.Init(entity);
  return arrow;
}

void SideArrow::Init(Entity& moved) {
  entity = moved;
  // Stays null for a view of another kind, which is why the row handlers check it before use.
  connectedEntityView = dynamic_cast<ConnectedDecorEntityView*>(&ViewUnder(moved));
  Arrange();
  moved.IsometricData->OnDirectionChanged.Add(this, &SideArrow::Arrange);
  // Entities without a smart connection are not drawn in rows, so they need none of the row
  // events.
  if (!moved.Data->MapData.SmartConnectionId) return;
  TheContinuousPlacing().OnStart.Add(this, &SideArrow::OnRowStart);
  TheContinuousPlacing().OnEnd.Add(this, &SideArrow::RemoveSideHelper);
  TheContinuousSelecting().OnInit.Add(this, &SideArrow::OnRowStart);
  TheContinuousSelecting().OnSelectionEnd.Add(this, &SideArrow::OnSelectionEnd);
}

void SideArrow::Arrange() {
  const EntityView& view = ViewUnder(*entity);
  const std::array arrows = {RT, RB, LB, LT};
  for (const EntitySide side : kEntitySides) {
    PlusMinusArrow& arrow = *arrows[static_cast<std::size_t>(side)];
    arrow.Object().SetLocalPosition(MiddleOfSide(*entity, side));
    arrow.SetSorting(view.SortingLayerName(), view.SortingOrder() + SignOf(side));
  }
}

void SideArrow::OnRowStart() {
  if (connectedEntityView) connectedEntityView->CreateContinuousSideHelper();
  Object().SetActive(false);
}

// Unlike the end of placing, which only removes the plus and minus helper, the end of a selection
// also brings the arrows back, arranged anew.
void SideArrow::OnSelectionEnd() {
  RemoveSideHelper();
  Arrange();
  Object().SetActive(true);
}

void SideArrow::RemoveSideHelper() {
  if (connectedEntityView) connectedEntityView->RemoveContinuousSideHelper();
}

void SideArrow::Remove() {
  // Destroying the object leads to OnDestroy, which calls Remove again; the flag makes that second
  // call return at once.
  if (std::exchange(destroyed, true)) return;
  Untie();
  RemoveSideHelper();
  Object().Destroy();
}

// --- Plus and minus

void ContinuousSideElement::Init(Entity& head, EntitySide onSide) {
  entity = head;
  side = onSide;
  isFence = IsFence(head);
  // The ghost needs entity, side and isFence, so they are set first. While selecting there is no
  // ghost and entityRenderer stays null.
  if (IsHeadOfRow(head)) MakeGhost();
  placing->SetActive(IsHeadOfRow(head));
  selecting->SetActive(!IsHeadOfRow(head));
  const Vector2i size = head.IsometricData->Size();
  smallSelector->Object().SetActive(size.x == 1);
  bigSelector->Object().SetActive(size.x != 1);
  if (size.y != 1 || isFence) return;
  for (const auto& sign : {plus, minus})
    sign->Object().SetLocalPosition({0, OFFSET - MapUtils::TileHalfSizeY});
}

void ContinuousSideElement::MakeGhost() {
  const EntityView& view = ViewUnder(*entity);
  // The suffix picks the model piece that runs along the side's axis. Along x both kinds share one
  // suffix; along the other axis fences and roads name it differently.
  const std::string suffix = AxisOf(side) == AxisToMove::x ? "_nw_se" : isFence ? "_ne_sw" : "_sw_ne";
  if (isFence) {
    const auto fence = New<EntityChildrenMeshesRenderer>(*entity, *rendererHolder, nullptr, true);
    fence->UpdateView({.model = view.ModelPrefix() + view.Model, .smartConectionDir = suffix});
    entityRenderer = fence;
  } else {
    const auto road = New<RoadsMeshRenderer>(*entity, *rendererHolder, nullptr, true);
    road->UpdateView(view.ModelPrefix(), view.Model, true, suffix);
    entityRenderer = road;
  }
  entityRenderer->OnCullingVisible(true);  // it goes wherever the player's finger goes
  entityRenderer->SetColor({0, 1, 0, .5f});
}

void ContinuousSideElement::OnDestroy() {
  if (entityRenderer) entityRenderer->Destroy();
}

// Of the four placing signs exactly one is on, and one of the two selector signs. For a fence with
// isPlus true these are plusFence and selectorPlus. The ghost shows only with a plus, since a
// minus adds no piece.
void ContinuousSideElement::Show(bool isPlus, bool visible) {
  const std::pair<Ref<SpriteRenderer>, bool> signs[] = {
      {plus, isPlus && !isFence},   {plusFence, isPlus && isFence},   {selectorPlus, isPlus},
      {minus, !isPlus && !isFence}, {minusFence, !isPlus && isFence}, {selectorMinus, !isPlus}};
  for (const auto& [sign, shown] : signs) sign->Object().SetActive(shown);
  Object().SetActive(visible);  // a hidden one takes no taps either
  rendererHolder->SetActive(isPlus);
}

// The ghost shares the order of the selectors, and the signs lie two above it.
void ContinuousSideElement::SetSorting(SortingLayers layer, int order) {
  for (const auto& selector : {bigSelector, smallSelector}) SortInto(*selector, layer, order);
  for (const auto& sign : {plus, plusFence, minus, minusFence, selectorPlus, selectorMinus}) {
    SortInto(*sign, layer, order + 2);
  }
  if (!entityRenderer) return;
  entityRenderer->SetSortingLayerName(layer);
  entityRenderer->SetSortingOrder(order);
}

// The step is as long as the entity is on that side, so the next piece lands right beside it and
// not on top of it.
void ContinuousSideElement::Click() {
  const Vector2i step = StepTo(side, entity->IsometricData->Size());
  if (IsHeadOfRow(*entity)) return TheContinuousPlacing().ProcessClick(step);
  TheContinuousSelecting().ProcessClick(step);
}

ContinuousSideHelper& ContinuousSideHelper::Create(Entity& entity) {
  ContinuousSideHelper& helper =
      MakeAround<ContinuousSideHelper>(entity, "Prefabs/Other/ContinuousSideHelper");
  helper.Init(entity);
  return helper;
}

void ContinuousSideHelper::Init(Entity& head) {
  entity = head;
  for (const EntitySide side : kEntitySides) {
    // Init must come before Show, which reads isFence, and before Arrange, which also sorts the
    // ghost made there.
    On(side).Init(head, side);
    On(side).Show(true, !IsHeadOfRow(head) || TheContinuousPlacing().CanPlace());
  }
  Arrange();
  head.IsometricData->OnDirectionChanged.Add(this, &ContinuousSideHelper::Arrange);
  // Both modes are listened to whatever the entity is doing. UpdatePlacing leaves unless the
  // entity heads a row, and UpdateSelection leaves until a piece has been selected.
  TheContinuousPlacing().OnAxisChange.Add(this, &ContinuousSideHelper::UpdatePlacing);
  TheContinuousSelecting().OnDragEnd.Add(this, &ContinuousSideHelper::UpdateSelection);
  TheContinuousSelecting().OnSelectionChange.Add(this, &ContinuousSideHelper::OnSelectionChange);
}

void ContinuousSideHelper::Remove() {
  Untie();
  Object().Destroy();
}

ContinuousSideElement& ContinuousSideHelper::On(EntitySide side) const {
  return *std::array{rt, rb, lb, lt}[static_cast<std::size_t>(side)];
}

std::array<Ptr<EntityRenderer>, 4> ContinuousSideHelper::Renderers() const {
  return {rt->Renderer(), rb->Renderer(), lb->Renderer(), lt->Renderer()};
}

// The signs of a row that is drawn stand where its next piece would go.
void ContinuousSideHelper::Arrange() {
  // With the depth added, the sides take orders 8 for lt up to 11 for rb, and their signs 10 to
  // 13.
  constexpr int kFirstOrder = 8;
  const SortingLayers layer =
      ViewUnder(lastSelectedEntity ? *lastSelectedEntity : *entity).SortingLayerName();
  for (const EntitySide side : kEntitySides) {
    const Vector3 nextPiece = MapUtils::MakePixelsFromIsometric(StepTo(side, entity->IsometricData->Size()));
    On(side).Object().SetLocalPosition(IsHeadOfRow(*entity) ? nextPiece : MiddleOfSide(*entity, side));
    On(side).SetSorting(layer, kFirstOrder + DepthOf(side));
  }
}

void ContinuousSideHelper::UpdatePlacing() {
  if (!IsHeadOfRow(*entity)) return;
  float lastDir = 0;
  AxisToMove lastAxis = AxisToMove::none;
  const AxisToMove fixedAxis = TheContinuousPlacing().GetMoveAxis(lastDir, lastAxis);
  // While no axis is fixed, the axis of the last move stands in for it, so that the way back can
  // still be told.
  const AxisToMove rowAxis = fixedAxis == AxisToMove::none ? lastAxis : fixedAxis;
  for (const EntitySide side : kEntitySides) {
    // A side leads back when it lies on the row's axis and points against the last move. With
    // lastDir 1 on x, the x side of sign -1 gets the minus and that of sign 1 keeps the plus. A
    // row of the core alone has nothing to take back.
    const bool leadsBack = !TheContinuousPlacing().IsCoreOnly() && AxisOf(side) == rowAxis &&
                           (SignOf(side) < 0) == (lastDir > 0);
    const bool isOpen = fixedAxis == AxisToMove::none || AxisOf(side) == fixedAxis;
    // A minus stays on an open side even when no further piece can be placed, so the row can still
    // be shortened.
    On(side).Show(!leadsBack, isOpen && (leadsBack || TheContinuousPlacing().CanPlace()));
  }
  Arrange();
}

void ContinuousSideHelper::OnSelectionChange(Ref<Entity> last) {
  // Without a last piece the helper stays where it was.
  if (!last) return;
  lastSelectedEntity = last;
  // Keeping the local position moves the helper over to the new piece. Arrange follows because the
  // sorting layer is taken from that piece's view.
  Object().SetParent(&last->EntityBehaviour->Object(), Keep::Local);
  Arrange();
  UpdateSelection();
}

void ContinuousSideHelper::UpdateSelection() {
  if (!lastSelectedEntity) return;
  const ContinuousSelecting& selection = TheContinuousSelecting();
  for (const EntitySide side : kEntitySides) {
    const Ref<Entity> neighbour =
        selection.GetNeighborEntity(*lastSelectedEntity, AxisOf(side), SignOf(side));
    const bool isOpen = selection.DragAxis() == AxisToMove::none || selection.DragAxis() == AxisOf(side);
    // The neighbour is checked for null before it is looked at. A side off the drag axis, without
    // a neighbour or with an unsuitable one is hidden.
    const bool counts = isOpen && neighbour && selection.IsCorrectEntity(*neighbour);
    const bool isSelected = counts && selection.IsSelected(*neighbour);
    // A selected neighbour gets a minus, but only if it can be deselected; one not yet selected
    // gets a plus.
    On(side).Show(!isSelected, counts && (!isSelected || selection.CanBeDeselected(*neighbour)));
  }
}

// --- Frames

void ContinuousSelectItem::UpdateView(EntitySide side, bool value) {
  std::array{rt, rb, lb, lt}[static_cast<std::size_t>(side)]->SetEnabled(value);
}

void ContinuousSelectItem::UpdateOrder(SortingLayers layer, int parentOrder, bool isFence) {
  // The glow lies two orders below a fence but one above any other piece. The borders ignore the
  // piece's order and take 4 for lt up to 7 for rb in the action layer.
  SortInto(*glow, layer, parentOrder + (isFence ? -2 : 1));
  int order = 4;
  for (const auto& border : {lt, rt, lb, rb}) SortInto(*border, SortingLayers::ActionLayer, order++);
}

ContinuousSelectHelper& ContinuousSelectHelper::Create(Entity& entity) {
  auto& helper = MakeAround<ContinuousSelectHelper>(entity, "Prefabs/Other/ContinuousSelectHelper");
  const bool isSmall = entity.IsometricData->Size().x == 1;
  helper.entity = entity;
  // Must be set before UpdateOrder, which works on the active selector only, as UpdateView does.
  helper.activeSelector = isSmall ? helper.smallSelector : helper.bigSelector;
  helper.smallSelector->Object().SetActive(isSmall);
  helper.bigSelector->Object().SetActive(!isSmall);
  helper.UpdateOrder();
  return helper;
}

void ContinuousSelectHelper::UpdateOrder() {
  const EntityView& view = ViewUnder(*entity);
  activeSelector->UpdateOrder(view.SortingLayerName(), view.SortingOrder(), IsFence(*entity));
}

void ContinuousSelectHelper::Remove() { Object().Destroy(); }

}  // namespace Ostrel
