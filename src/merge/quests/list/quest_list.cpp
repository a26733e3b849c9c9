/*
 * Builds the popup with the open orders, its rows, and the button and counter that stand outside
 * it. When the popup starts to show, it splits the groups into events and orders and has one
 * column reload for each; a column copies the first row kind that accepts a group, lets it fill
 * itself and adds up the heights. A press in a row goes up to GoTo of its area, which closes the
 * popup, leads to the lobby and opens the order's own popup there. Rows are not updated in place:
 * a change shows at the next reload.
 */
#include "merge/quests/list/quest_list.h"

#include "core/reactive/click_streams.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/map_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_controller.h"
#include "merge/guide/guide_hand.h"
#include "merge/presses.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "scene/localized_text.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(QuestListCell) { BASE(Component); }
DESCRIBE(QuestSummary) {
  BASE(Component);
  FIELDS(_dec, _listItem, _targetEventCellViews, CanEarnEventPointsObjView);
}
DESCRIBE(QuestGroupItemCellItemView) {
  BASE(Component);
  FIELDS(_buttonView, _buttonFind, line, tweenGroup);
}
DESCRIBE(QuestGroupScrollerCellItemView) {
  BASE(QuestListCell);
  FIELDS(_cell, _icon, _iconLocked, _areaName, _goOpened, _goLocked, _level, _eventLevel, _areaLockDesc,
         _buttonLocked, _buttonExpand, _buttonBookmark, expandMark, _goBookmarkOn, _goBookmarkOff);
  FIELDS(cellItemMinSize, cellItemSize, cellSpace, titleSize);
}
DESCRIBE(QuestEventBorderCellItemView) { BASE(QuestListCell); }
DESCRIBE(QuestScrollerViewController) {
  BASE(Component);
  FIELDS(_scroller, _cells);
}
DESCRIBE(QuestPopup) {
  BASE(BasePopup);
  FIELDS(_controller, _Activitiecontroller, _goEmpty);
}
DESCRIBE(QuestButton) { BASE(Component); }
DESCRIBE(QuestNoticeCompleteCountView) {
  BASE(Component);
  FIELDS(_textCount);
}

void QuestListCell::CloseList() const { Object().FindAbove<QuestPopup>()->Hide(); }

// --- One order

void QuestSummary::SetData(Ptr<IQuestProgress> data, SceneObject& handOn) {
  // A hand from an earlier order must go first, since the new one may be incomplete and return
  // before a hand is made.
  RemoveHand();
  _data = data;
  _dec->SetQuest(*data);
  ShowNeeds(_listItem, *data);
  const auto event = QuestFacts(*data).opens;
  // An order that opens nothing passes an empty key, not nullopt, so markers for Lemon show and
  // the others hide.
  ShowMarkers(_targetEventCellViews, event ? std::string_view(event->Key) : "");
  // This overload changes only the colours; the description set above stays.
  if (event) _dec->SetQuest(event);
  SetText(GetPoint());
  // The hand appears only on an order that can be handed in, and only until that guide step is
  // finished.
  if (!data->IsComplete() || guide_->IsFinish(TutorialStep::QuestClear1030)) return;
  GuideHandClick::Despawn();
  _goTutorialHand = Instantiate(*Template::Load("Tutorial/Hand"), &handOn);
  // Both anchors are the same point, so the hand is pinned at 85% of the button's width and 60% of
  // its height instead of stretching with it.
  RectTransform::Of(*_goTutorialHand).SetAnchors({0.85f, 0.6f}, {0.85f, 0.6f});
  RectTransform::Of(*_goTutorialHand).SetAnchoredPosition({});
  _goTutorialHand->SetActive(true);
}

void QuestSummary::RemoveHand() {
  if (_goTutorialHand) _goTutorialHand->Destroy();
}

void QuestGroupItemCellItemView::OnWake() {
  // Only one of the two buttons is active at a time, and both do the same; _data is read at the
  // press, so it is the order last set.
  Merge(OnClickSoundAsObservable(*_buttonView), OnClickSoundAsObservable(*_buttonFind))
      .OncePer(0.5f)
      .Subscribe(this, [this] { Object().FindAbove<QuestGroupScrollerCellItemView>()->GoTo(_data); });
}

void QuestGroupItemCellItemView::SetData(Ptr<IQuestProgress> data, int index) {
  _data = data;
  // Must be stored before SetExpandTweenValue, which reads it to tell the first order from the
  // rest.
  _index = index;
  SetExpandTweenValue(1);
  _buttonView->Object().SetActive(data->IsComplete());
  _buttonFind->Object().SetActive(!data->IsComplete());
  line->SetActive(index > 0);
  Object().Find<QuestSummary>()->SetData(data, _buttonView->Object());
}

void QuestGroupItemCellItemView::SetExpandTweenValue(float value) const {
  // The first order keeps its alpha whatever the value.
  if (_index > 0) tweenGroup->SetAlpha(value);
}

// --- One area

void QuestGroupScrollerCellItemView::OnWake() {
  OnClickSoundAsObservable(*_buttonLocked, 0.5f).Subscribe(this, [this] { GoTo(first_); });
}

float QuestGroupScrollerCellItemView::GetCellSize(int count) const {
  // There is one gap fewer than orders. With the default sizes, two orders give 100 + 446 + 10 =
  // 556, while one gives 323 and is raised to the minimum of 325.
  return std::max(cellItemMinSize, titleSize + cellItemSize * count + cellSpace * (count - 1));
}

void QuestGroupScrollerCellItemView::SetData(const QuestGroup& group) {
  constexpr float lockedHeight = 256;
  first_ = group.dataList.front();
  // This cast alone decides between the two looks: a first order that asks for a level makes the
  // whole row a locked one.
  const auto* level = first_->As<QuestProgressLevel>();
  _icon->SetIcon(*first_);
  _iconLocked->SetIcon(*first_);
  ShowTitle(group);
  ShowControls();
  // The length has to be set here, because the column reads the row's height right after SetData.
  RectTransform::Of(Object()).SetLength(Axis::Vertical, level ? lockedHeight : GetCellSize(group.Count()));
  _goLocked->SetActive(level);
  _goOpened->SetActive(!level);
  // Null is passed on purpose for an open area: it hides both level labels.
  _level->SetData(level);
  _eventLevel->SetData(level);
  if (level) return _areaLockDesc->SetText(AppUtils::I2Format("QuestTooltip_RequiredLevels"));
  int index = 0;
  _listItem.Show(*container_, *_cell, group.dataList,
                 [&](auto& cell, const auto& quest) { cell.SetData(quest, index++); });
}

void QuestGroupScrollerCellItemView::ShowTitle(const QuestGroup& group) {
  // Without a key the labels keep the text they have.
  if (group.AreaKey.empty()) return;
  // Only a custom group can have a title key of its own. If that is null or empty, the area key
  // takes its place, so an area "Pond" would look up "QuestTitle_Pond".
  const std::string_view* own =
      group.Type() == "Custom" ? QuestData::CustomQuestTitle(group.AreaKey) : nullptr;
  const std::string title =
      AppUtils::I2Format(Format("QuestTitle_{}", own && !own->empty() ? *own : group.AreaKey));
  for (const auto& label : _areaName) label->SetText(title);
}

// The saved folds and the bookmark only decide the order of the areas. In the list every row is unfolded and
// wears its ribbon, and neither control does anything.
void QuestGroupScrollerCellItemView::ShowControls() const {
  expandMark->SetActive(false);
  for (const auto& control : {_buttonExpand, _buttonBookmark}) control->SetInteractable(false);
  _goBookmarkOn->SetActive(true);
  _goBookmarkOff->SetActive(false);
}

// The popup of an order from the garden opens from the arrow over its object, so the player is led there.
static void ShowCustomQuest(const CustomQuestController::Quest& quest) {
  const Ref<CameraController> eye = CameraController::Instance;
  if (!eye || !MapController::Instance) return;
  eye->IsGardenShown.Set(true);
  eye->MoveTo(MapController::Instance->GetChangeableTransform(quest.MapArea, quest.Index));
  // The camera moves in either case, but the popup opens only if the order is open at this moment.
  if (CustomQuestController::IsOpenedQuest(quest)) CustomQuestController::Instance->ShowQuestInfoView(quest);
}

void QuestGroupScrollerCellItemView::GoTo(Ptr<IQuestProgress> quest) const {
  CloseList();
  // The lambda holds the order itself and nothing of this row, which the next reload destroys.
  LeadToLobby({QuestController::Instance, [quest] {
                 if (const auto* custom = quest->As<ICustomQuestProgress>())
                   return ShowCustomQuest({quest->Id, custom->AreaKey, custom->ObjIndex});
                 const auto row = QuestData::GetData(quest->Id);
                 // Checked on arrival and not at the press, as the order may have left the opened
                 // ones during the way to the lobby.
                 if (row && TheOrders().GetOpenedIds().Contains(row->Id)) TheOrders().ShowQuestInfoView(*row);
               }});
}

// --- The lists

float QuestScrollerViewController::Reload(const std::vector<QuestGroup>& groups) {
  // The exchange empties rows_ before the loop, so the old rows are no longer listed while they
  // are destroyed.
  for (const auto& row : std::exchange(rows_, {})) {
    row->SetActive(false);
    row->Destroy();
  }
  SceneObject& column = _scroller->Content()->Object();
  float height = 0;
  for (const QuestGroup& group : groups) {
    // The order of _cells matters: where two kinds accept the same group, the earlier one wins.
    const auto kind = std::ranges::find_if(_cells, [&](const auto& cell) { return cell->CanShow(group); });
    // Each group needs a row kind; one that nobody accepts raises an error instead of being left
    // out.
    if (kind == _cells.end())
      Raise("the list of orders has no row for quest {}, \"{}\"", group.Id(), group.Type());
    QuestListCell& cell = container_->Instantiate(**kind, &column);
    cell.Object().SetActive(true);
    cell.SetData(group);
    rows_.push_back(cell.Object());
    // Must come after SetData, where a row may set its own length. Spacing is counted once for
    // every row, the last included: two rows of 325 with a spacing of 10 give 670. No groups give
    // 0.
    height += RectTransform::Of(cell.Object()).Height() + column.Find<VerticalGroup>()->Spacing();
  }
  _scroller->Content()->SetAnchoredPosition({});
  return height;
}

void QuestPopup::OnStartShow() {
  constexpr float width = 922, tallestStrip = 1040;  // three stories and a pass, with an order below them
  BasePopup::OnStartShow();
  std::vector<QuestGroup> events, orders;
  for (QuestGroup& group : _questManager->GetQuestGroupDatas()) {
    // Must be worked out before the push_back below, which moves the group away.
    const bool isEvent = group.First().As<PeriodicalEventProgressVisible>() || group.Type() == "EventOpen" ||
                         group.Type() == "OpenedEvent";
    (isEvent ? events : orders).push_back(std::move(group));
  }
  // The strip is as tall as its rows up to the limit: rows of 700 give 700, rows of 1300 give 1040
  // and the rest is reached by scrolling.
  const float strip = std::min(_Activitiecontroller->Reload(events), tallestStrip);
  RectTransform::Of(_Activitiecontroller->Object()).SetSize({width, strip});
  RectTransform& below = RectTransform::Of(_controller->Object());
  // Only the top edge moves, down by the strip's height, so the orders begin where the events end.
  below.SetOffsets(below.OffsetMin(), {below.OffsetMax().x, -strip});
  _controller->Reload(orders);
  // Depends on the orders alone: the sign also shows when there are events but no orders.
  _goEmpty->SetActive(orders.empty());
}

// --- Its button

void QuestButton::OnWake() {
  OnClickSoundAsObservable(*Object().Find<Button>()).Subscribe(this, [] {
    // The same button stands in the lobby and on the board, so the press is counted under the
    // screen that is current.
    ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby ? CountPress(LobbyPress::Quest)
                                                                          : CountPress(BoardPress::Quest);
    UIViewController::ShowView("Quest");
  });
  guide_->ObsPossibleQuestButton().Subscribe(this,
                                             [this](bool isPossible) { Object().SetActive(isPossible); });
  boards_->BoardIdent().Subscribe(this, [this](MergeBoardIdent board) {
    Object().SetActive(board == MergeBoardIdent::Main || board == MergeBoardIdent::None);
  });
}

void QuestNoticeCompleteCountView::OnWake() {
  // Either count changing gives a new sum: 2 and 3 show "5". A sum of 0 hides the whole object,
  // and the subscription goes on, so a later order brings it back.
  CombineLatest(std::plus(), quests_->CompleteCount.Values(), customQuests_->CompleteCount.Values())
      .Subscribe(this, [this](int count) {
        Object().SetActive(count > 0);
        if (_textCount) _textCount->SetText(std::to_string(count));
      });
}

}  // namespace Vestra
