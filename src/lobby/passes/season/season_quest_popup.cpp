/*
 * Shows the season's next step and its orders in one list, and completes an order from its cell.
 * Refresh copies the current state into nextStep_ and _datas, and the list's callbacks then read
 * those copies, with the step, if there is one, in row 0. A tap on a ready order goes to the quest
 * controller, lets the rewards fly and refreshes the popup, which lays out the rows again.
 */
#include "lobby/passes/season/season_quest_popup.h"

#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_quest_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/quests/list/quest_parts.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "ui/behaviours/reward_image.h"

namespace Vestra {

using namespace platform;

DESCRIBE(SeasonQuestScrollerCellItemView) {
  BASE(ListCell);
  FIELDS(_items, _rewardItems, _buttonComplete, face, faces);
}
DESCRIBE(SeasonQuestPopup) {
  BASE(BasePopup);
  FIELDS(_scroller, _questCell, _stepCell, _buttonSeasonStep, _goEmpty, _goOver);
}

static ItemType FlyingFormOf(const RewardData& reward) {
  if (reward.RewardType == RewardType::MissionGameItem) return reward.Item;
  // What is neither an item nor coins shares one flying form.
  return reward.Currency == Currencies::Coin ? ItemType::Gold_01 : ItemType::jijie_muban_jingyanzhi_05;
}

void SeasonQuestScrollerCellItemView::OnWake() {
  OnPassTap(*this, _buttonComplete, {this, [this] { Complete(); }});
}

void SeasonQuestScrollerCellItemView::SetData(const SeasonQuestProgress& data) {
  _quest = data;
  // The id picks the face, so an order looks the same after a reload: with 5 faces, order 12 gets
  // face 2. The test for an empty list also prevents a division by zero.
  if (face && !faces.empty()) face->SetSprite(faces.at(data.Id % faces.size()));
  ShowIf(_buttonComplete, data.IsComplete());
  ShowSeasonNeeds(_items, data.Items);
  // Cut to the number of images, so that here and in Complete one index fits both lists. Of 4
  // rewards with 3 images, the fourth is neither drawn nor flown.
  _quest.Rewards.resize(std::min(data.Rewards.size(), _rewardItems.size()));
  ShowIf(_rewardItems, false);
  for (std::size_t i = 0; i < _quest.Rewards.size(); ++i) {
    ShowIf(_rewardItems[i], true);
    _rewardItems[i]->SetIcon(_quest.Rewards[i]);
  }
}

void SeasonQuestScrollerCellItemView::Complete() {
  SeasonPassQuestController& quests = *SeasonPassQuestController::Instance;
  // CompleteQuest does not look at the items itself, and the board may have changed since the
  // button was shown, so the order is checked again first.
  if (!quests.IsQuestComplete(_quest.Id) || !quests.CompleteQuest(_quest.Id)) return;
  for (std::size_t i = 0; i < _quest.Rewards.size(); ++i) {
    const RewardData& reward = _quest.Rewards[i];
    GetEffectController::Instance->Get(FlyingFormOf(reward), _rewardItems[i]->Object().Position(),
                                       reward.RewardType == RewardType::MissionGameItem);
  }
  // Comes last, because the reload may give this cell another order, while the loop above still
  // needs the old rewards and positions.
  Object().FindAbove<SeasonQuestPopup>()->Refresh();
}

void SeasonQuestPopup::Construct() {
  OnPassTap(*this, _buttonSeasonStep, {this, [this] {
                                         Close();
                                         UIViewController::ShowView(SeasonPassStepController::ViewName);
                                       }});
  _seasonPassManager->IsEnableSeasonPass().Changes().Subscribe(this, [this] {
    if (IsShown()) Refresh();
  });
}

void SeasonQuestPopup::OnStartShow() {
  BasePopup::OnStartShow();
  Refresh();
}

void SeasonQuestPopup::Refresh() {
  const bool isOver = !_seasonPassManager->IsEnableSeasonPass().Get();
  nextStep_ = isOver ? std::nullopt : _seasonPassStepManager->GetProgresses();
  _datas = isOver ? std::vector<SeasonQuestProgress>() : _questManager->GetSortProgresses();
  ShowIf(_goOver, isOver);
  ShowIf(_goEmpty, !isOver && !nextStep_ && _datas.empty());
  const int count = _questManager->CompleteCount();
  // The exchange stands first so that the count is stored even when the list has no source yet.
  // From 2 ready orders to 2 the place is kept; from 2 to 3 or to 1 the list starts at the top.
  const bool keepsPlace = std::exchange(completeCount_, count) == count && _scroller->HasSource();
  _scroller->SetSource(*this);
  _scroller->ReloadData(keepsPlace ? _scroller->NormalizedScrollPosition() : 0);
}

int SeasonQuestPopup::GetNumberOfCells(RecyclingList&) {
  return static_cast<int>(_datas.size()) + nextStep_.has_value();
}

float SeasonQuestPopup::GetCellViewSize(RecyclingList&, int row) {
  // Heights come from the two templates, so a row can be measured before it has a cell.
  return RectTransform::Of(IsStepRow(row) ? _stepCell->Object() : _questCell->Object()).Size().y;
}

ListCell& SeasonQuestPopup::GetCellView(RecyclingList& list, int row) {
  if (IsStepRow(row)) {
    ListCell& cell = list.TakeCell(_stepCell);
    cell.Object().Find<SeasonStepMissionView>()->SetData(nextStep_->NextStep);
    return cell;
  }
  auto& cell = list.TakeCell(_questCell);
  // The step row shifts the orders by one: with it, row 1 shows _datas[0]; without it, row 0 does.
  cell.SetData(_datas.at(row - nextStep_.has_value()));
  return cell;
}

}  // namespace Vestra
