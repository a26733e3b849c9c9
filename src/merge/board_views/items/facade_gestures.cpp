/*
 * Handles touch on the items of the merge board: dragging, dropping, selecting and tapping, with
 * the marks and the hint that go along. A drag follows the finger, tells the zone under it to
 * light up and on release offers the item to that zone, which merges it, trades it with the bag or
 * moves items about; an item that is refused goes back where it came from. The begin and end
 * signals of the drag also steer selection, marks and hint. A click selects first and then reports
 * whether the item had been selected before, which separates choosing an item from using it.
 */
#include "merge/board_views/items/facade_gestures.h"

#include "core/constants/environment.h"
#include "core/resources/atlas_config.h"
#include "merge/board/board_cells.h"
#include "merge/board/board_messages.h"
#include "merge/board/item_inventory_controller.h"
#include "merge/board/item_merge_hint_controller.h"
#include "merge/board/item_select_controller.h"
#include "merge/board/items/item_quest_notice.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board/merge_controller.h"
#include "merge/board_views/board/board_layout.h"
#include "merge/board_views/board/board_slots.h"
#include "merge/board_views/board/in_out_effect.h"
#include "merge/board_views/items/facade_moves.h"
#include "platform/input/input.h"
#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "telemetry/analytics/events/board_events.h"

namespace Vestra {

using namespace platform;

DESCRIBE(FacadeFacadeDragAndDrop) { BASE(FacadePart); }
DESCRIBE(MonoFacadeDropZone) {
  BASE(DropZone);
  FIELDS(_effectMergeAble);
}
DESCRIBE(FacadeSelect) { BASE(FacadePart); }
DESCRIBE(MonoFacadeTap) { BASE(FacadePart); }
DESCRIBE(MonoFacadeSelectAnimation) { BASE(FacadePart); }
DESCRIBE(SelectionMark) { BASE(FacadePart); }
DESCRIBE(MonoFacadeSelectIndicator) {
  BASE(SelectionMark);
  FIELDS(ImageLeftUp, ImageLeftDown, ImageRightUp, ImageRightDown);
}
DESCRIBE(MonoFacadeMoveIndicator) {
  BASE(SelectionMark);
  FIELDS(obj);
}
DESCRIBE(FacadeHint) { BASE(FacadePart); }

// --- Dragging

void FacadeFacadeDragAndDrop::OnBeginDrag(const PointerEvent& event) {
  // A set finger_ means that a drag is running, so a second one cannot start on top of it. The
  // shelf place is noted before Lift, for the way back to the bag.
  if (finger_ || !CanMove()) return;
  finger_ = event.position;
  shelfPlace_ = Object().SiblingIndex();
  _facade->Get<MonoFacadeMove>().Lift();
  backKey_ = Input::OnBackInstead().Add(this, &FacadeFacadeDragAndDrop::GiveUp);
  Publish(ItemBeginMove{});
  DragBegin();
}

void FacadeFacadeDragAndDrop::OnDrag(const PointerEvent& event) {
  if (!finger_) return;
  finger_ = event.position;
  Publish(ItemOnTheMove{});
  Hover(GetRaycastTarget(event.position));
}

void FacadeFacadeDragAndDrop::OnUpdate() {
  // The item closes only part of the distance in each frame and is kept inside the zone, so it can
  // trail behind the finger.
  if (finger_)
    Object().SetPosition(
        slots_->Zone().Inner(Lerp(Object().Position(), Vector3(*finger_), FrameStep() * Speed)));
}

void FacadeFacadeDragAndDrop::OnPointerUp(const PointerEvent& event) {
  // Must be read before EndGesture, which empties finger_. The release of a plain press ends here
  // without a drop.
  const bool wasDragged = finger_.has_value();
  EndGesture();
  if (!wasDragged) return;
  // An item on the board has to be let go farther than kDragFrom from where it was pressed,
  // otherwise it returns home. One from the bag may be dropped at any distance.
  const bool isDrop = _facade->Item()->ItemLocal->Stored ||
                      Distance(event.position, event.pressPosition) > EventSystem::kDragFrom;
  DropOn(isDrop ? GetRaycastTarget(event.position) : nullptr);
  DragEnd();
}

// The back key means the item in hand, not the board.
void FacadeFacadeDragAndDrop::GiveUp() {
  EndGesture();
  DropOn(nullptr);
  DragEnd();
}

// Shared by release and back key. It runs before the drop, so the lit zone gets its Out before a
// merge or move changes the items.
void FacadeFacadeDragAndDrop::EndGesture() {
  isPressed_ = false;
  finger_.reset();
  if (const auto listening = std::exchange(backKey_, nullptr)) listening->Cut();
  Hover(nullptr);
}

// Pairs each In with one Out: staying over the same zone does nothing, and hovered_ already holds
// the new zone when the old one is left.
void FacadeFacadeDragAndDrop::Hover(Ref<DropZone> zone) {
  if (zone == hovered_) return;
  if (const auto left = std::exchange(hovered_, zone)) left->Out(*_facade);
  if (zone) zone->In(*_facade);
}

// A partner near the finger wins over whatever lies right under it.
Ref<DropZone> FacadeFacadeDragAndDrop::GetRaycastTarget(Vector2 pointer) const {
  // The first pass searches with half the item's width, 60 for an item 120 wide, and accepts only
  // zones that would merge. The second takes whatever is under the finger, or else under the item
  // itself, which may lag behind.
  const float size = ItemZone::GetWorldRect(RectTransform::Of(Object())).width / 2;
  for (const auto& zone : CanvasRaycastTools::Raycasts(pointer, size, Object())) {
    const auto* item = dynamic_cast<MonoFacadeDropZone*>(zone.Get());
    if (item && item->MergeAble(*_facade)) return zone;
  }
  for (const Vector2 place : {pointer, Object().Position().XY()}) {
    if (const auto zones = CanvasRaycastTools::Raycast(place, Object()); !zones.empty()) return zones.front();
  }
  return nullptr;
}

void FacadeFacadeDragAndDrop::DropOn(Ref<DropZone> zone) {
  // The reference is held here because a drop can take the item from its facade; the comparison
  // after Drop detects that.
  const Ref<ItemContent> item = _facade->Item();
  MergeItemLocal& saved = *item->ItemLocal;
  // Cleared first, so that a mark from an earlier trip out of the bag cannot mislead TradeWithBag.
  // A stored item is popped before the zone is asked to take it.
  saved.FromStored = false;
  if (zone && saved.Stored) _inventoryController->Pop(saved, true);
  const bool isTaken = zone && zone->Drop(*_facade);
  if (_facade->Item() != item) return;  // merged or thrown away
  // What is left to do depends on where the item is now. Still stored and refused, it returns to
  // its shelf place; without a cell it is pushed back into the bag; on a cell but refused, it
  // flies home. A taken item that has a cell needs nothing more.
  if (saved.Stored) {
    if (!isTaken) _facade->EnterBag(shelfPlace_);
  } else if (!item->Cell()) {
    _inventoryController->Push(*item, shelfPlace_);  // it came out of the bag and found no place
  } else if (!isTaken) {
    _facade->FlyHome();
    Publish(ItemMoveRestore{});
  }
}

// --- Being dropped on

bool MonoFacadeDropZone::MergeAble(const ItemFacade& dragged) const {
  const ItemContent& mine = *_facade->Item();
  return mine.Cell() && mine.IsUnlockArea() &&
         TheBoard().MergeController->PossibleMerge(*dragged.Item(), mine);
}

void MonoFacadeDropZone::In(ItemFacade& dragged) {
  if (_effectMergeAble && MergeAble(dragged)) _effectMergeAble->In();
}

void MonoFacadeDropZone::Out(ItemFacade&) {
  if (_effectMergeAble) _effectMergeAble->Out();
}

void MonoFacadeDropZone::OnDisable() {
  if (_effectMergeAble) _effectMergeAble->Object().SetActive(false);
}

// The bag is tried first, then a merge. If the two do not merge, a movable item gives up its cell,
// while a fixed one sends the newcomer to a free cell nearby.
bool MonoFacadeDropZone::Drop(ItemFacade& dragged) {
  if (TradeWithBag(dragged)) return true;
  ItemContent& mine = *_facade->Item();
  if (!mine.Cell() || !mine.IsUnlockArea()) return false;
  if (!MergeAble(dragged)) return mine.PossibleMove() ? MakeWay(dragged) : StandBeside(dragged);
  TheBoard().MergeController->Merge(*dragged.Item(), mine);
  return true;
}

bool MonoFacadeDropZone::TradeWithBag(ItemFacade& dragged) {
  ItemContent &mine = *_facade->Item(), &other = *dragged.Item();
  ItemInventoryController& bag = *_inventoryController;
  const bool isFromBag = other.ItemLocal->FromStored && !MergeAble(dragged);  // what was lit up is kept
  // Three trades. Dropped on a stored item, the dragged one joins the bag at that place. Coming
  // from the bag onto an item that fits in there, the two change places; the cell is read before
  // the push, as this item may have none afterwards. Coming from the bag onto a locked item that
  // cannot go in, the dragged one returns to the bag.
  if (mine.ItemLocal->Stored) {
    if (!bag.CheakToPush(other)) return false;
    bag.Push(other, Object().SiblingIndex());
  } else if (const auto cell = mine.Cell(); isFromBag && cell && bag.CheakToPush(mine)) {
    bag.Push(mine);
    dragged.MoveItemTo(*cell);
  } else if (isFromBag && mine.ItemLocal->Lock && bag.CheakToPush(other)) {
    bag.Push(other);
  } else {
    return false;
  }
  return true;
}

bool MonoFacadeDropZone::MakeWay(ItemFacade& dragged) {
  const MergeBoardSlotController& cells = *TheBoard().SlotManager;
  // An item from the board frees its own cell by moving in first, so on a full board the two
  // simply swap. One without a cell frees nothing and needs an empty cell beforehand.
  if (!dragged.Item()->Cell() && cells.GetEmptyCount() == 0) return false;
  const Coord cell = *_facade->Item()->Cell();
  dragged.MoveItemTo(cell);
  _facade->MoveItemTo(*cells.GetEmptyAnyCoord(cell));
  AnalyticsController::LogEvent_MissionGame_Moved(false);
  return true;
}

bool MonoFacadeDropZone::StandBeside(ItemFacade& dragged) {
  const Coord cell = *_facade->Item()->Cell();
  const auto home = dragged.Item()->Cell(), free = TheBoard().SlotManager->GetEmptyAnyCoord(cell);
  // The item moves only if the free cell is strictly nearer to the target than its home. With home
  // one step away (1) and the free cell diagonal (2) it is refused and flies back; from three
  // steps away (9) it moves. An item without a cell has no home to compare.
  if (!free || (home && Coord::SqrMagnitude(*home, cell) <= Coord::SqrMagnitude(*free, cell))) return false;
  dragged.MoveItemTo(*free);
  AnalyticsController::LogEvent_MissionGame_Moved(true);
  return true;
}

// --- Selecting and tapping

void FacadeSelect::OnWake() {
  _facade->Get<FacadeFacadeDragAndDrop>().DragBegin.Add(this, &FacadeSelect::Select);
  const auto isSelected = [](const Ref<ItemContent>& selected, const Ref<ItemContent>& mine) {
    return mine && mine == selected;
  };
  // PropSelect is derived from the shared selection and this facade's content, so it follows when
  // either changes. An empty facade never counts as selected.
  CombineLatest(isSelected, selection_->Select().Values(), _facade->PropItemContent().Values())
      .Subscribe(this, [this](bool is) { PropSelect.Set(is); });
}

// A stored or not fully visible item leaves the current selection as it is, and so does the board
// editor.
void FacadeSelect::Select() {
  const MergeItemLocal& saved = *_facade->Item()->ItemLocal;
  if (saved.Visibility == ItemVisibility::Visible && !saved.Stored && !GlobalVars::BoardEditor)
    selection_->SetSelect(_facade->Item());
}

void FacadeSelect::OnPointerClick(const PointerEvent&) {
  if (!_facade->Item()) return;
  if (const Ref<MergeItemLocal> saved = _facade->Item()->ItemLocal; saved->Stored) {
    InNextFrame(_facade->Use(), [this, saved] { bag_->Pop(*saved, false); });
    return;
  }
  // Read before Select changes it: a click on an unselected item reports false and only selects,
  // the next one reports true and lets MonoFacadeTap act.
  const bool wasSelected = PropSelect.Get();
  Select();
  OnClick(wasSelected);
}

void MonoFacadeTap::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  const auto tap = item.TryResolve<IItemTap>();
  if (!tap) return Object().SetActive(false);
  tap->PossibleTap.Subscribe(_facade->Use(), [this](bool possible) { Object().SetActive(possible); });
  _facade->Get<FacadeSelect>().OnClick.Add(_facade->Use(), [tap](bool wasSelected) {
    if (wasSelected) tap->Tap();
  });
}

void MonoFacadeSelectAnimation::OnWake() {
  _facade->Get<FacadeSelect>().OnClick.Add(this, [this] {
    if (!_facade->Get<FacadeSelect>().PropSelect.Get()) return;
    StopTweens(Object());
    // Back to full size first, or a punch cut off midway would leave its scale as the base of the
    // next one.
    Object().SetLocalScale(Vector3::One);
    PunchScale(Object(), Vector3::One * 0.25f, 0.7f, 5, 0.5f);
  });
}

// --- Marks

void SelectionMark::OnWake() {
  // Marks vanish while the item is carried and are worked out anew from the selection when it is
  // put down.
  const auto refresh = [this] { Select(_facade->Get<FacadeSelect>().PropSelect.Get()); };
  auto& drag = _facade->Get<FacadeFacadeDragAndDrop>();
  drag.DragBegin.Add(this, [this] { Select(false); });
  drag.DragEnd.Add(this, refresh);
  Receive<ForceDirtyItemSelectIndicator>().Subscribe(this, refresh);
}

void MonoFacadeSelectIndicator::OnWake() {
  SelectionMark::OnWake();
  _facade->Get<FacadeSelect>().PropSelect.Subscribe(this, [this](bool value) { Select(value); });
}

void MonoFacadeSelectIndicator::Select(bool value) {
  Object().SetActive(value && _facade->Item()->Cell());
  if (!Object().IsSwitchedOn()) return;
  // Puts the frame on its cell at once, so it does not start to grow at the place of its last use.
  OnLateUpdate();
  Object().SetLocalScale(Vector3::One * 0.25f);
  ScaleTo(Object(), 1, 0.3f).Eased(Ease::OutBack).For(*this);

  const bool merges = _facade->Item()->PossibleMerge();
  const auto corner = [](std::string_view name) {
    return AtlasConfig::Instance->GetSprite(AtlasType::AtlasUI, name);
  };
  for (const auto& upper : {ImageLeftUp, ImageRightUp})
    upper->SetSprite(corner(merges ? "Ui_Selected_Merger_01" : "Ui_Selected_Not_Merger_01"));
  for (const auto& lower : {ImageLeftDown, ImageRightDown})
    lower->SetSprite(corner(merges ? "Ui_Selected_Merger_02" : "Ui_Selected_Not_Merger_02"));
  Image& frame = *Object().Find<Image>();
  frame.SetColor(merges ? Color(1, 1, 1, 0) : Color(0.5f, 0.5f, 0.5f, 0));
  FadeTo(frame, 1, 0.2f).For(*this);
}

// The frame keeps to the cell and not to the item, and stays put while the item has no cell.
void MonoFacadeSelectIndicator::OnLateUpdate() {
  const auto cell = _facade->Item()->Cell();
  if (!cell) return;
  const Vector3 place = _boardSlotManager->PositionOf(*cell);
  if (!Near(place, Object().Position())) Object().SetPosition(place);
}

void MonoFacadeSelectIndicator::OnDisable() { StopTweens(*this); }

void MonoFacadeMoveIndicator::Initialize(ItemContent& item, const ItemSpawnInfo&) {
  _isOnMain = false;
  Select(false);
  // The notice is only remembered here. It becomes visible at the next Select(true), after a drag
  // or a ForceDirtyItemSelectIndicator, and a change of selection hides the mark again.
  ItemQuestNotice(item).Notice.Subscribe(_facade->Use(), [this](bool isNeeded) { _isOnMain = isNeeded; });
  _facade->Get<FacadeSelect>().PropSelect.Changes().Subscribe(_facade->Use(), [this] { Select(false); });
}

void MonoFacadeMoveIndicator::Select(bool value) {
  Object().SetActive(value && _isOnMain && _facade->Item()->Cell());
  if (obj) obj->SetActive(Object().IsSwitchedOn());
}

// --- The hint

bool FacadeHint::IsHinted() const { return _hintManager->ItemHint().Contains(_facade->Item()); }

void FacadeHint::Initialize(ItemContent&, const ItemSpawnInfo&) {
  // Only a real change gets through, so other changes to the hint do not restart a running pulse.
  // Dragging a hinted item clears the hint, and the end of a drag looks for one again.
  _hintManager->ItemHintChange()
      .Map([this](Nothing) { return IsHinted(); })
      .OnlyChanges()
      .Subscribe(_facade->Use(), [this](bool is) { SetHint(is); });
  auto& drag = _facade->Get<FacadeFacadeDragAndDrop>();
  drag.DragBegin.Add(_facade->Use(), [this] {
    if (IsHinted()) _hintManager->Clear();
  });
  drag.DragEnd.Add(_facade->Use(), [this] { _hintManager->CheckHint(); });
}

void FacadeHint::SetHint(bool value) {
  // Without a running pulse there is nothing to undo, and the scale is left alone. Otherwise the
  // pulse is stopped and the size reset, so it cannot freeze half grown. One round takes 0.4 +
  // 1.25 + 1.5 = 3.15 seconds.
  if (!value && !_tween.IsActive()) return;
  _tween.Kill();
  SceneObject& visual = _facade->Visual();
  visual.SetLocalScale(Vector3::One);
  if (!value) return;
  _tween = Sequence()
               .Append(ScaleTo(visual, 1.15f, 0.4f).Eased(Ease::InOutSine))
               .Append(ScaleTo(visual, 1, 1.25f).Eased(Ease::OutElastic, 2))
               .AppendPause(1.5f)
               .Repeated(kEndless);
}

}  // namespace Vestra
