#include "merge/board/flower_garden/garden_quests.h"

#include <algorithm>

#include "merge/board/board_messages.h"
#include "merge/board/flower_garden/garden_factories.h"
#include "merge/board/merge_board_controller.h"
#include "merge/presses.h"
#include "merge/quests/quest_controller.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_board_quest_local.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/tables/flower_tables.h"
#include "savedata/tables/items/data_item.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

// --- Factories

void FlowerGardenFactoryQuestViewController::Init(MergeBoardIdent ident) {
  _ident = ident == MergeBoardIdent::FlowerGarden ? ident : MergeBoardIdent::None;
  if (_ident == MergeBoardIdent::None) return;
  std::vector<SignalStream> changes{Receive<ItemSpawn>().Signal(), Receive<ItemRemove>().Signal()};
  for (const auto& factory : userData_->FlowerGardenLocal->Factories)
    changes.push_back(factory->QuestItems.SizeChanges().Signal());
  check_ = Merge(std::move(changes)).GatherPerFrame().Shared();
}

bool FlowerGardenFactoryQuestViewController::IsQuestItem(ItemType type) const {
  return std::ranges::any_of(userData_->FlowerGardenLocal->Factories, [&](const auto& factory) {
    const bool isIdle = factory->Start.Get() == DateTime() && factory->End.Get() == DateTime() &&
                        factory->ProductAmount.Get() < 1;
    return factory->IsOpen.Get() && isIdle && factory->QuestItems.Contains(type);
  });
}

Stream<bool> FlowerGardenFactoryQuestViewController::ObservableIsQuestItem(ItemType type) const {
  return check_.Map([self = Ref(*this), type](Nothing) { return self->IsQuestItem(type); });
}

Stream<bool> FlowerGardenFactoryQuestViewController::ObservableHasQuestItem(ItemType type) const {
  return check_.StartWith(Nothing()).Map(
      [self = Ref(*this), type](Nothing) { return self->HasQuestItem(type); });
}

Stream<bool> FlowerGardenFactoryQuestViewController::ObservableIsComplete(
    FlowerGardenFactoryContent& quest) const {
  return Merge(check_, quest.QuestItems().SizeChanges(true).Signal())
      .Map([self = Ref(*this), quest = Ref(quest)](Nothing) {
        return quest && quest->QuestItems().Size() == 2 &&
               std::ranges::all_of(quest->QuestItems(),
                                   [&](ItemType type) { return self->HasQuestItem(type); });
      });
}

std::vector<TakenItem> FlowerGardenFactoryQuestViewController::CompleteQuest(
    FlowerGardenFactoryContent& quest) {
  std::vector<std::pair<ItemType, int>> needs;
  for (const ItemType type : quest.QuestItems()) needs.emplace_back(type, 1);
  PlaySfx(SFX::QuestSuccess);
  quest.Complete();
  return RemoveBoardItem(needs);
}

int FlowerGardenFactoryQuestViewController::GetQuestEventPoints(const FlowerGardenFactoryContent& quest) {
  int points = 0;
  for (const ItemType type : quest.QuestItems())
    points += std::max(0, DataItem::GetData(type)->LobbyEventPoint);
  return points;
}

// --- Orders

FlowerBoardQuestController::FlowerBoardQuestController() {
  Instance = *this;
  Merge(screens_->ScreenState().Values().Signal(), boards_->BoardIdent().Values().Signal())
      .Subscribe(this, [this] {
        if (screens_->ScreenState().Get() == ScreenState::MissionGame &&
            boards_->BoardIdent().Get() == MergeBoardIdent::FlowerGarden)
          UpdateFlowerBoardQuests();
      });
}

std::vector<Ptr<DataFlowerBoard>> FlowerBoardQuestController::OpenOrders() const {
  auto orders = userData_->FlowerBoardQuestLocal->Opened.Get().Get();
  std::erase_if(orders, [](const auto& order) { return !order->HasData() || order->IsComplete; });
  return orders;
}

bool FlowerBoardQuestController::IsQuestItem(ItemType type) const {
  return std::ranges::any_of(OpenOrders(), [&](const auto& order) { return order->NeedItemType() == type; });
}

int FlowerBoardQuestController::GetAvailableQuestCount() const {
  return static_cast<int>(
      std::ranges::count_if(OpenOrders(), [](const auto& order) { return order->CanComplete(); }));
}

SignalStream FlowerBoardQuestController::ObservableChanged() {
  return Merge(Receive<FlowerBoardUpdate>().Signal(), Receive<ItemSpawn>().Signal(),
               Receive<ItemRemove>().Signal());
}

Stream<bool> FlowerBoardQuestController::ObservableIsQuestItem(ItemType type) const {
  return ObservableChanged().Map([self = Ref(*this), type](Nothing) { return self->IsQuestItem(type); });
}

Stream<int> FlowerBoardQuestController::ObservableAvailableQuestCount() const {
  return ObservableChanged().Map([self = Ref(*this)](Nothing) { return self->GetAvailableQuestCount(); });
}

void FlowerBoardQuestController::UpdateFlowerBoardQuests() {
  const DataFlowerBoardList& slots = userData_->FlowerBoardQuestLocal->Opened;
  for (int index = 0; index < slots.Count(); ++index) {
    const auto order = slots[index];
    if (!order) {
      SetNewQuest(index, 0, 0.5f);
    } else if (order->IsOver()) {
      SetNewQuest(index, order->QuestID, order->Rate);
    }
  }
}

DataFlowerBoard& FlowerBoardQuestController::SetNewQuest(int index, int beforeIndex, float rate) {
  const int id = FlowerBoardTaskDataUtils::GetNewQuestID(index, beforeIndex);
  userData_->FlowerBoardQuestLocal->SetOpenedQuest(index, id, rate);
  Publish(FlowerBoardUpdate{FlowerBoardUpdate::UpdateType::Open});
  passRates_->SetStatus(MergeBoardIdent::FlowerGarden, id, QuestPassRateController::QuestStatus::Start);
  return *userData_->FlowerBoardQuestLocal->Opened[index];
}

}  // namespace Vestra
