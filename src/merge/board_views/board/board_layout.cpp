/*
 * Fits the board to its number of rows and to the shape of the screen. ItemZone, PivotCell and
 * BoardBGController each have a SetRow that looks up sizes and places in tables, by board, rows
 * and mostly screen shape, and applies them. A missing entry gives zero or an empty value, and
 * several of these cases are logged for played boards. The other components scale the stage, keep
 * the drawing order in step with the cells and show objects on their own board only.
 */
#include "merge/board_views/board/board_layout.h"

#include <algorithm>
#include <cmath>

#include "merge/board/board_messages.h"
#include "merge/board/items/item_content.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/board/item_contents_view.h"
#include "merge/board_views/items/item_facade.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/text.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BoardUIController) { BASE(Component); }
DESCRIBE(ItemZone) {
  BASE(Component);
  FIELDS(_width, _dictHeight, _dictItemScale);
}
DESCRIBE(PivotCell) {
  BASE(Component);
  FIELDS(_dictPos, dictSize);
}
DESCRIBE(BoardBGController) {
  BASE(Component);
  FIELDS(_imageBG, _dictSpriteBG, _dictPos, _dictSpriteHeight, _itemSelectRect, _lemonItemSelectRect,
         itemDetailSize);
  FIELDS(_buttonPanel, _mainExpandPanel, _lemonExpandPanel, expandView, mainExpandPos, lemonExpandPos);
  FIELDS(itemDetailPos8, itemDetailPos8WithExPand, itemDetailPos9, lemonItemDetailPos7, lemonItemDetailPos8);
  FIELDS(buttonOffset8, buttonOffset8WithExpand, buttonOffset9, buttonOffset7WithExpand, lemonButtonOffset8);
}
DESCRIBE(MergeItemSiblingSort) { BASE(Component); }
DESCRIBE(AreaLock) {
  BASE(Component);
  FIELDS(_areaId, _textUnlockLevel);
}
DESCRIBE(MissionGameModeActiveCtrl) {
  BASE(Component);
  FIELDS(_ident);
}

namespace {

// The boards of tests and of the editor need no layout.
bool IsPlayed(MergeBoardIdent board) { return static_cast<int>(board) <= 99; }

// Reads without adding an entry, as operator[] would. A missing key gives 0, a zero vector, a null
// sprite or an empty table, depending on the type.
template <class Key, class Value>
Value EntryOf(const std::map<Key, Value>& table, Key key) {
  const auto found = table.find(key);
  return found == table.end() ? Value() : found->second;
}

template <class T>
T EntryOf(const ByBoardAndRows<T>& table, MergeBoardIdent board, int rows) {
  // An unknown board yields an empty inner table, so the search by rows then ends in the default
  // too.
  return EntryOf(EntryOf(table, board), rows);
}

}  // namespace

Vector2 ForThisScreen(const BoardPositionScaleDict& table) {
  return EntryOf(table, PivotCell::GetScreenScale());
}

void BoardUIController::OnUpdate() {
  const RectTransform& stage = RectTransform::Of(Object());
  // For a parent of 800 by 1920 and a stage of 1000 by 2000 this gives 0.8 and 0.96, so the scale
  // becomes 0.8. The 1 in the list below keeps the stage from growing in a larger window.
  const Vector2 room = stage.ParentRect()->Size() / stage.Size();
  const Vector3 scale = Vector3::One * std::min({1.0f, room.x, room.y});
  // Runs on each update, so an unchanged scale is not set again.
  if (scale != Object().LocalScale()) Object().SetLocalScale(scale);
}

void ItemZone::SetRow(int row, MergeBoardIdent boardIdent) {
  float height = EntryOf(_dictHeight, boardIdent);
  // Boards of tests and of the editor keep the zero without a message.
  if (height == 0 && IsPlayed(boardIdent)) {
    LogError("not found item zone height : {}", ToText(boardIdent));
    height = 1450;
  }
  const auto found = _dictItemScale.find(row);
  const float scale = found == _dictItemScale.end() ? 1 : found->second;
  Object().SetLocalScale(Vector3::One * scale);
  // Dividing by the scale keeps the area on the screen the same: at a scale of 0.9, a width of
  // 1008 becomes 1120, which is drawn as 1008 again. Only what stands inside gets smaller.
  RectTransform::Of(Object()).SetSize(Vector2(_width, height) / scale);
}

Rect ItemZone::GetWorldRect(const RectTransform& rectangle) {
  // Two opposite corners are enough as long as the rectangle is not rotated.
  const auto corners = rectangle.WorldCorners();
  return Rect::Between(corners.bottomLeft.XY(), corners.topRight.XY());
}

Vector3 ItemZone::Inner(const Vector3& pos) const {
  const Rect zone = GetWorldRect(RectTransform::Of(Object()));
  // Limits x and y separately and leaves z alone. In a zone from 0 to 10, 12 becomes 10 and -3
  // becomes 0.
  return {Max(zone.Min(), Min(zone.Max(), pos.XY())), pos.z};
}

ScreenScaleType PivotCell::GetScreenScale() {
  using enum ScreenScaleType;
  // Width by height: 1080 by 2400 is 0.45 and gives Scale9_20, while 1080 by 2340 is about 0.462,
  // matches none within 0.001 and falls to Scale3_4.
  const float ratio = Canvas::Screen().x / Canvas::Screen().y;
  for (const auto& [shape, known] : {std::pair(Scale9_16, 0.5625f), {Scale9_18, 0.5f}, {Scale9_20, 0.45f}}) {
    if (std::abs(ratio - known) < 0.001f) return shape;
  }
  return Scale3_4;
}

void PivotCell::SetRow(int row, MergeBoardIdent boardIdent) {
  Object().SetLocalPosition(ForThisScreen(EntryOf(_dictPos, boardIdent, row)));
  RectTransform::Of(Object()).SetSize(ForThisScreen(EntryOf(dictSize, boardIdent, row)));
  if (IsPlayed(boardIdent) && !_dictPos.contains(boardIdent))
    LogError("not found game slot pos : {}, row {}", ToText(boardIdent), row);
}

void BoardBGController::SetRow(int row, MergeBoardIdent boardIdent) {
  _imageBG->SetSprite(EntryOf(_dictSpriteBG, boardIdent, row));
  if (IsPlayed(boardIdent) && !_imageBG->GetSprite())
    LogError("not found game bg : {}, row {}", ToText(boardIdent), row);
  const Vector2 place = ForThisScreen(EntryOf(_dictPos, boardIdent, row));
  _imageBG->Object().SetLocalPosition(place);
  RectTransform::Of(_imageBG->Object()).SetSize(ForThisScreen(EntryOf(_dictSpriteHeight, boardIdent, row)));

  if (boardIdent == MergeBoardIdent::Main && row == Define::BoardRowExpand) {
    PlacePanels(_itemSelectRect, itemDetailPos9, buttonOffset9);
  } else if (boardIdent == MergeBoardIdent::Main) {
    // Asked only at this moment. If expandView is shown or hidden later, the panels keep their
    // places until SetRow runs again.
    const bool offers = expandView->IsShow();
    PlacePanels(_itemSelectRect, offers ? itemDetailPos8WithExPand : itemDetailPos8,
                offers ? buttonOffset8WithExpand : buttonOffset8);
    _mainExpandPanel->SetLocalPosition(ForThisScreen(mainExpandPos));
  } else if (boardIdent == MergeBoardIdent::LemonTree && row == Define::BoardEventRowExpand) {
    PlacePanels(_lemonItemSelectRect, lemonItemDetailPos8, lemonButtonOffset8);
  } else if (boardIdent == MergeBoardIdent::LemonTree) {
    PlacePanels(_lemonItemSelectRect, lemonItemDetailPos7, buttonOffset7WithExpand);
    // This panel is optional, unlike the one of the main board.
    if (_lemonExpandPanel) _lemonExpandPanel->SetLocalPosition(ForThisScreen(lemonExpandPos));
  }
  // Zero is read as a missing entry, so no played board may really have its place there.
  if (IsPlayed(boardIdent) && place == Vector2::Zero)
    LogError("not found game slot pos : {}, row {}", ToText(boardIdent), row);
}

void BoardBGController::PlacePanels(const Rectangles& details, const BoardPositionScaleDict& detail,
                                    const BoardPositionScaleDict& buttons) const {
  _buttonPanel->SetLocalPosition(ForThisScreen(buttons));
  for (const auto& panel : details) {
    panel->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // The height comes from the table, but x is that of the first panel, which lines up all the
    // others with it. An empty list never gets here.
    panel->SetAnchoredPosition({details.front()->AnchoredPosition().x, ForThisScreen(detail).y});
    panel->SetSize(itemDetailSize);
  }
}

void MergeItemSiblingSort::OnStart() {
  // Any of these messages can change which view stands where. They are gathered into one sort for
  // each frame, and StartWith brings a first sort without waiting for a message.
  Merge(Receive<ItemMerge>().Signal(), Receive<ItemRemove>().Signal(), Receive<ItemMove>().Signal(),
        Receive<ItemMoveTweenComplete>().Signal(), Receive<ItemSpawn>().Signal())
      .StartWith(Nothing())
      .GatherPerFrame()
      .Subscribe(this, &MergeItemSiblingSort::Sort);
}

void MergeItemSiblingSort::Sort() {
  std::vector<std::pair<int, SceneObject*>> views;
  for (const auto& child : Object().Children()) {
    const auto view = child->Find<ItemFacade>();
    // Children without an item are left out. They end up behind the sorted views, which all move
    // to the end.
    if (view && view->Item()) views.emplace_back(view->Item()->Index(), child.Get());
  }
  // In the usual case nothing has changed, and the children are left untouched.
  if (std::ranges::is_sorted(views)) return;
  std::ranges::sort(views);
  // Moving each to the end in rising order leaves them sorted: 5, 2, 9 becomes 2, 5, 9.
  for (const auto& [index, view] : views) view->MoveLast();
}

void MissionGameModeActiveCtrl::OnWake() {
  // Tied to the component and not to its active time, because this subscription also has to switch
  // the hidden object on again.
  boards_->ObservableIsIdent(_ident).Subscribe(this, [this](bool isShown) { Object().SetActive(isShown); });
}

}  // namespace Vestra
