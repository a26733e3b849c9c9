#include "merge/quests/board_task_popup.h"

#include "city/hud/icons/icons_manager.h"
#include "city/windows/controls/faders.h"
#include "core/resources/atlas_config.h"
#include "merge/board/item_stack_controller.h"
#include "merge/city_link.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "merge/quests/merge_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/events.h"
#include "scene/text_binding.h"
#include "telemetry/ads/show_ad_manager.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(BoardTaskItemInfo) {
  BASE(Component);
  FIELDS(btnComplete, adDoubleBtn, BGInComplete, NoEmptyCell, EmptyCell, _eventMarkers, _cells, _coinReward,
         _character);
}
DESCRIBE(BoardTaskPopup) {
  BASE(Component);
  FIELDS(_row, _scroller, _touches, activePosDic, inActivePosDic, activeSize, inActiveSize, _stackPlace,
         stackOffset, fader);
}

// --- A card

BoardTaskPopup& BoardTaskItemInfo::Strip() const { return *BoardTaskPopup::Instance; }

void BoardTaskItemInfo::OnWake() {
  for (const auto& button : {btnComplete, Object().Find<Button>()})
    button->OnClick.Add(this, &BoardTaskItemInfo::OnClickView);
  adDoubleBtn->OnClick.Add(this, &BoardTaskItemInfo::ShowAd);
}

void BoardTaskItemInfo::SetItem(Ptr<IQuestProgress> quest, std::string_view charactor) {
  _quest = quest;
  NoEmptyCell->SetActive(static_cast<bool>(quest));
  EmptyCell->SetActive(!quest);
  BGInComplete->SetActive(!quest || !quest->IsComplete());
  const auto* task = quest ? quest->As<CityMergeQuestProgressItem>() : nullptr;
  ShowPicture(charactor);
  if (!quest) return;

  const auto& needs = quest->As<QuestItems>()->Items;
  ShowEach(_cells, needs, [&](QuestNeedView& cell, const QuestItem& need) {
    const bool handsIn = quest->IsComplete() && (task || &need == &needs.back());
    cell.SetData(need, handsIn ? Callback<>(this, [this] { OnClickView(); }) : Callback<>());
  });
  const int coins = task ? 0 : QuestFacts(*quest).coins;
  btnComplete->Object().SetActive(quest->IsComplete());
  const auto label = btnComplete->Object().FindBelow<Text>(Inactive::Include);
  AppUtils::I2Format(label, task ? "Board_ShowTask" : "Board_Deliver");
  RectTransform::Of(label->Object()).SetAnchoredPosition({0, coins > 0 ? -4.0f : -20.0f});  // over the pay
  adDoubleBtn->Object().SetActive(!task && quest->IsComplete() && QuestFacts(*quest).isDouble);
  _coinReward->Object().SetActive(coins > 0);
  _coinReward->SetData(ItemType::Gold_01);
  _coinReward->SetCount(coins);
}

void BoardTaskItemInfo::ShowPicture(std::string_view charactor) {
  const Ostrel::IconsManager& icons = *Ostrel::IconsManager::Instance;
  const auto* task = _quest ? _quest->As<CityMergeQuestProgressItem>() : nullptr;
  const auto event = _quest && !task ? QuestFacts(*_quest).opens : nullptr;
  ShowMarkers(_eventMarkers, event ? std::optional<std::string_view>(event->Key) : std::nullopt);
  _character->Object().SetActive(task || (!event && !charactor.empty()));
  if (!task) return icons.SetPersonageIconToImage(*_character, charactor);
  if (!task->CityEventId || !icons.SetEntityThumbToImage(*_character, *task->CityEventId))
    icons.SetItemIconToImage(*_character, task->Icon);
}

void BoardTaskItemInfo::OnClickView() {
  if (!_quest) return;
  if (const auto* task = _quest->As<CityMergeQuestProgressItem>())
    return CityLink::OpenQuestsWindow(task->CityQuestId);
  if (_quest->IsComplete()) {
    OnClickComplete(_quest, false).OwnedBy(this);
    return;
  }
  PlayClick();
  UIViewController::ShowView("Quest");
}

// The card may show another order by the time that the film is over.
void BoardTaskItemInfo::ShowAd() {
  Ostrel::ShowAdManager& ads = Ostrel::TheAds();
  if (!ads.IsReady()) return ShowToast("UNABLE_TO_WATCH");
  constexpr auto placement = Ostrel::AdPlacementType::DoubleAward_Quest;
  ads.EndsOf(placement).First().Subscribe(this, [this, quest = _quest](ShowResult result) {
    if (result != ShowResult::Finished) return ShowToast("UNABLE_TO_WATCH");
    OnClickComplete(quest, true).OwnedBy(this);
  });
  ads.ShowAd(placement);
}

Task<> BoardTaskItemInfo::OnClickComplete(Ptr<IQuestProgress> quest, bool adClick) {
  std::vector<TakenItem> taken;
  if (!HandIn(*quest, btnComplete->Object().Position(), adClick, &taken)) co_return;
  PlaySfx(SFX::xu_shiming_wanquande);
  Strip().SetBusy(true);
  const auto& needs = quest->As<QuestItems>()->Items;
  std::vector<Task<>> flights;
  for (const auto& [type, position] : taken) {
    const auto& cell = _cells.at(std::ranges::find(needs, type, &QuestItem::Type) - needs.begin());
    flights.push_back(GetEffectController::Instance->GetAsync(AtlasConfig::Instance->GetItemIcon(type),
                                                              position, cell->Object()));
  }
  for (const Task<>& flight : flights) co_await flight;
  if (_coinReward->IsActive()) _coinReward->EffectReward();
  for (const ItemType reward : QuestFacts(*quest).rewards) {
    if (DataItem::GetCategory(reward) == DataItem::GetCategory(ItemType::XP_01))
      GetEffectController::Instance->Get(reward, _coinReward->Object().Position());
  }
  Strip().SetBusy(false);
}

// --- The strip

void BoardTaskPopup::OnWake() {
  Instance = *this;
  quests_->ObservableQuest().Subscribe(this, [this] {
    if (IsActive() && _touches->BlocksTouches()) ShowData();
  });
  stack_->StackItem().Subscribe(this, [this](const Ref<MergeItemLocal>& waiting) {
    isBesideStack_ = static_cast<bool>(waiting);
    FitWindow();
  });
}

// A wide window lets it stand out over the board as far as its cards need. The stack hangs to its left, so
// the cards stay where they are when a parcel comes or goes. Only a narrow window makes them move aside.
void BoardTaskPopup::FitWindow() {
  const Rect alone = Rect::Around(ForThisScreen(inActivePosDic), inActiveSize);
  const Rect besideStack = Rect::Around(ForThisScreen(activePosDic), activeSize);
  const float window = std::max(Canvas::Around(Object())->Size().x, alone.width);
  const float wished = std::clamp(_scroller->Content()->Width(), alone.width, window);
  const float afterStack = std::max(-wished / 2, besideStack.x - alone.x - window / 2);

  Rect area = alone;
  area.x = isBesideStack_ ? afterStack : -wished / 2;
  area.width = std::min(wished, window / 2 - area.x);
  RectTransform& view = RectTransform::Of(_scroller->Object());
  if (view.Size() != area.Size()) view.SetSize(area.Size());
  if (view.Object().LocalPosition() != Vector3(area.Center())) view.Object().SetLocalPosition(area.Center());
  const Vector3 stackPlace(afterStack + stackOffset.x, area.Center().y + stackOffset.y, 0);
  if (_stackPlace->LocalPosition() != stackPlace) _stackPlace->SetLocalPosition(stackPlace);
}

void BoardTaskPopup::SetBusy(bool isBusy) {
  _touches->SetBlocksTouches(!isBusy);
  if (!isBusy && IsActive()) InNextFrame(TiesWhileActive(), [this] { ShowData(); });
}

void BoardTaskPopup::ShowData() {
  constexpr std::size_t leastRows = 4;
  const int first = _dataQuestItems.empty() || !_dataQuestItems[0] ? 0 : _dataQuestItems[0]->Id;
  _dataQuestItems.clear();
  for (const QuestGroup& group : quests_->GetQuestGroupDatas()) {
    std::ranges::copy_if(group.dataList, std::back_inserter(_dataQuestItems), [](const auto& record) {
      return record->template As<QuestProgressItem>() != nullptr;
    });
  }
  for (const auto& task : cityTasks_->GetProgressItems()) _dataQuestItems.push_back(task);
  SortByOrder(_dataQuestItems);
  _dataQuestItems.resize(std::max(_dataQuestItems.size(), leastRows));
  FindWaitingCharactors(std::ranges::count_if(_dataQuestItems, [](const auto& quest) { return !quest; }));

  rows_.Show(*container_, *_row, _dataQuestItems,
             [&](BoardTaskItemInfo& row, const Ptr<IQuestProgress>& quest) {
               if (!quest) return row.SetItem(nullptr, _tempCharactors.at(&_dataQuestItems.back() - &quest));
               if (quest->As<CityMergeQuestProgressItem>()) return row.SetItem(quest, {});
               const std::string* known = TheSave().QuestCharactorLocal.Find(quest->Id);
               row.SetItem(quest, known ? *known : quests_->RandomQuestCharactor(quest->Id));
             });
  fader->Init();
  if (_dataQuestItems[0] && _dataQuestItems[0]->Id != first)
    _scroller->SetNormalizedPosition(0, Axis::Horizontal);
}

// Nobody waits twice, nor beside an order of his own.
void BoardTaskPopup::FindWaitingCharactors(std::size_t count) {
  std::vector<std::string> seen;
  for (const auto& quest : _dataQuestItems) {
    const std::string* orders = quest ? TheSave().QuestCharactorLocal.Find(quest->Id) : nullptr;
    if (orders) seen.push_back(*orders);
  }
  std::erase_if(_tempCharactors, [&](const std::string& one) { return std::ranges::count(seen, one) > 0; });
  seen.insert(seen.end(), _tempCharactors.begin(), _tempCharactors.end());
  while (_tempCharactors.size() < count) {
    const std::string next = QuestController::RandomQuestCharactor();
    if (std::ranges::count(seen, next) > 0) continue;
    seen.push_back(next);
    _tempCharactors.push_back(next);
  }
}

void BoardTaskPopup::JumpTo(int questId) {
  ShowData();
  const auto found =
      std::ranges::find_if(_dataQuestItems, [&](const auto& quest) { return quest && quest->Id == questId; });
  if (found == _dataQuestItems.end()) return;
  const float share = static_cast<float>(found - _dataQuestItems.begin()) / (_dataQuestItems.size() - 1);
  InNextFrame(this, [this, share] { _scroller->SetNormalizedPosition(share, Axis::Horizontal); });
}

}  // namespace Vestra
