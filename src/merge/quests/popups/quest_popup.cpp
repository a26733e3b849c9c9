/*
 * Lists the open orders and leads from each of them to its own popup in the lobby. QuestPopup asks
 * for fresh groups on each show, flattens them into rows and gives each row to a cell. The cell
 * keeps its record, and a press hides the popup before the way to the lobby starts. The other two
 * components stand outside the list: one opens it, the other shows the sum of two completion
 * counts.
 */
#include "merge/quests/popups/quest_popup.h"

#include "core/reactive/click_streams.h"
#include "merge/board/merge_board_controller.h"
#include "merge/presses.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "savedata/tables/quest_tables.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(QuestGroupItemCellItemView) {
  BASE(Component);
  FIELDS(_areaName, _dec, _level, _listItem, _buttonView, _buttonFind, _goLocked);
}
DESCRIBE(QuestPopup) {
  BASE(BasePopup);
  FIELDS(_cell);
}
DESCRIBE(QuestButton) { BASE(Component); }
DESCRIBE(QuestNoticeCompleteCountView) {
  BASE(Component);
  FIELDS(_textCount);
}

static Task<> ShowInLobby(Ptr<IQuestProgress> quest) {
  const Ref<SceneGame> lobby = SceneGame::Instance();
  // Clears the flag on the early co_return too. The reference is tested again because the waits
  // below lie between taking it and using it here.
  const Finally shown([lobby] {
    if (lobby) lobby->SetShowingQuest(false);
  });
  lobby->SetShowingQuest(true);
  ScreenController::Instance->Transition(ScreenState::Lobby);
  co_await ScreenController::Instance->WaitUntilScreen(ScreenState::Lobby);
  co_await Seconds(0.4f);
  // Asked only after the waits, since the order may have left the opened list meanwhile. A custom
  // order ends in the lobby without a popup from here.
  if (quest->As<ICustomQuestProgress>() || !QuestController::Instance->GetOpenedIds().Contains(quest->Id))
    co_return;
  QuestController::Instance->ShowQuestInfoView(*QuestData::GetData(quest->Id));
}

void QuestGroupItemCellItemView::OnWake() {
  // Both buttons feed one stream, so they share the half-second limit.
  Merge(OnClickSoundAsObservable(*_buttonView), OnClickSoundAsObservable(*_buttonFind))
      .OncePer(0.5f)
      .Subscribe(this, [this] {
        Object().FindAbove<QuestPopup>()->Hide();
        ShowInLobby(_data).OwnedBy(this);
      });
}

// A record that is not a level order must carry QuestItems, because its items are read below
// without a test.
void QuestGroupItemCellItemView::SetData(Ptr<IQuestProgress> data, std::string_view areaKey, bool isFirst) {
  _data = data;
  const auto* level = data->As<QuestProgressLevel>();
  const auto* customTitle = data->As<ICustomQuestProgress>() ? QuestData::CustomQuestTitle(areaKey) : nullptr;
  // Only the first row of an area carries the title. Without a custom title, an areaKey of "Farm"
  // looks up "QuestTitle_Farm".
  _areaName->SetText(isFirst && !areaKey.empty()
                         ? AppUtils::I2Format(Format("QuestTitle_{}", customTitle ? *customTitle : areaKey))
                         : "");
  _dec->SetText(AppUtils::I2Format(level ? "QuestTooltip_RequiredLevels" : QuestFacts(*data).description));
  _goLocked->SetActive(level);
  if (level) _level->SetText(std::to_string(level->LevelGoal));
  ShowEach(_listItem, level ? std::vector<QuestItem>() : data->As<QuestItems>()->Items,
           [](auto& view, const QuestItem& need) { view.SetData(need); });
  _buttonView->Object().SetActive(data->IsComplete());
  _buttonFind->Object().SetActive(!data->IsComplete());
}

void QuestPopup::OnStartShow() {
  BasePopup::OnStartShow();
  const std::vector<QuestGroup> groups = _questManager->GetQuestGroupDatas();
  // The rows point into groups, which therefore has to outlive them and must not be changed until
  // the cells are filled.
  std::vector<std::pair<const QuestGroup*, Ptr<IQuestProgress>>> rows;
  for (const QuestGroup& group : groups) {
    for (const auto& record : group.dataList) {
      if (record->As<QuestLobbyDatas>()) rows.emplace_back(&group, record);
    }
  }
  cells_.Show(*container_, *_cell, rows, [](auto& cell, const auto& row) {
    cell.SetData(row.second, row.first->AreaKey, row.second == row.first->dataList[0]);
  });
}

void QuestButton::OnWake() {
  OnClickSoundAsObservable(*Object().Find<Button>()).Subscribe(this, [] {
    ScreenController::Instance->ScreenState().Get() == ScreenState::Lobby ? CountPress(LobbyPress::Quest)
                                                                          : CountPress(BoardPress::Quest);
    UIViewController::ShowView("Quest");
  });
  boards_->BoardIdent().Subscribe(this, [this](MergeBoardIdent board) {
    Object().SetActive(board == MergeBoardIdent::Main || board == MergeBoardIdent::None);
  });
}

void QuestNoticeCompleteCountView::OnWake() {
  // Each change of either count adds both anew: 2 and 1 show 3, and 0 hides the object. The text
  // is optional.
  CombineLatest(std::plus(), quests_->CompleteCount.Values(), customQuests_->CompleteCount.Values())
      .Subscribe(this, [this](int count) {
        Object().SetActive(count > 0);
        if (_textCount) _textCount->SetText(std::to_string(count));
      });
}

}  // namespace Vestra
