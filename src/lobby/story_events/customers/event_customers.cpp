/*
 * Runs the customers of the lemon tree board from arrival to departure. The view controller
 * watches the screen and the board, and while both fit it starts one task for each opened quest;
 * the task waits for an empty slot, instantiates a customer there and gives it the quest's id. The
 * customer builds its need views, shows its button while the quest is complete, and on the first
 * valid click hands in the items, pays and destroys itself, which frees the slot for the next
 * task. When the board is left, the waits are cut and the slots cleared.
 */
#include "lobby/story_events/customers/event_customers.h"

#include "core/collections/sequences.h"
#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "savedata/tables/event_tables.h"
#include "scene/localized_text.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(EventNeedItemView) {
  BASE(Component);
  FIELDS(_goComplete, _imageIcon, _buttonInfo, _textCount);
}
DESCRIBE(EventCustomer) {
  BASE(Component);
  FIELDS(_textRewardCoin, _textDialog, _imageCustomer, _imageXP, _imageCoin, _imageBg, _imageArrow,
         _imageBgSprites, _imageArrowSprites);
  FIELDS(_needItem, _transformNeedItemParent, _transformQuest, _transformDialog, _buttonClick,
         CanEarnEventPointsObjView);
}
DESCRIBE(EventCustomerSlotView) { BASE(Component); }
DESCRIBE(EventCustomerViewController) {
  BASE(Component);
  FIELDS(_customer, _slots);
}

// --- A need

void EventNeedItemView::OnWake() {
  // Subscribed once, but type_ is read at the click, so a view that is filled again asks about its
  // newest item.
  OnClickSoundAsObservable(*_buttonInfo).Subscribe(this, [this] { ItemInfoPopup::CheckAndShow(type_); });
}

void EventNeedItemView::SetData(const EventBoardQuests& quests, Vestra::ItemType type, int count) {
  // Cuts the subscription of an earlier call first; otherwise a view filled twice would follow two
  // needs and its mark would jump between them.
  Dispose();
  type_ = type;
  AtlasConfig::SetItemIcon2(type, *_imageIcon);
  // A count of 3 is written as "x3", a count of 1 as an empty text.
  _textCount->SetText(count > 1 ? Format("x{}", count) : "");
  _disposable = quests.ObservableHasQuestItem(type, count).Subscribe(this, &EventNeedItemView::Complete);
}

void EventNeedItemView::Complete(bool complete) {
  SetActiveAll(_goComplete, complete);
  _buttonInfo->Object().SetActive(!complete);
}

void EventNeedItemView::Dispose() {
  // There is no tie before the first SetData, so an early call does nothing.
  if (_disposable) _disposable->Cut();
}

// --- A customer

bool EventCustomer::IsMan(std::string_view key) {
  // The keys are compared as text, and a key that is not listed counts as anybody else.
  static constexpr std::string_view men[] = {"30",  "50",  "60",  "90",  "100", "110", "130", "150",
                                             "170", "180", "200", "221", "250", "270", "300", "310",
                                             "330", "334", "335", "338", "339", "401", "402"};
  return Contains(men, key);
}

void EventCustomer::OnInjected() {
  // Clicks on an unfinished quest are passed over without using up the subscription. The first
  // click on a complete one ends it, so Complete cannot be started twice and pay twice.
  OnClickSoundAsObservable(*_buttonClick)
      .First([self = Ref(*this)](Nothing) {
        return self->_eventQuestController->IsQuestComplete(self->_eventQuestId);
      })
      .Subscribe(this, [this] { Complete().OwnedBy(this); });
}

void EventCustomer::OnStart() {
  Object().SetLocalScale({});
  ScaleTo(Object(), 1, 0.25f).Eased(Ease::OutBack);
  // The dialogue is switched on but stays at scale zero; it only becomes visible when Complete
  // lets it grow at the end.
  _transformDialog->SetLocalScale({});
  _transformDialog->SetActive(true);
}

void EventCustomer::SetEventId(int eventQuestId) {
  _eventQuestId = eventQuestId;
  Object().SetName(Format("{}_{}", Object().Name(), eventQuestId));
  const GDEEventQuestLemonTreeData& row = *EventQuestData::GetData(MergeBoardIdent::LemonTree, eventQuestId);
  _imageCustomer->SetSprite(AtlasConfig::Instance->GetEventCustomer(row.Actor));
  if (_imageBg && _imageArrow) {
    // Index 0 is the picture for a man and 1 the one for anybody else. For the actor "30" IsMan is
    // true, its negation is 0, and the first sprite is taken.
    _imageBg->SetSprite(_imageBgSprites.at(!IsMan(row.Actor)));
    _imageArrow->SetSprite(_imageArrowSprites.at(!IsMan(row.Actor)));
  }
  _textRewardCoin->SetText(std::to_string(row.RewardEventCoin));
  _textDialog->SetText(AppUtils::I2Format(row.CompleteDialogue));
  // The views are appended without clearing needs_, so this expects to run once per customer. They
  // are kept because HandIn later looks for them by item type.
  for (const auto& [type, count] : EventQuestData::GetNeedItem(MergeBoardIdent::LemonTree, eventQuestId)) {
    needs_.push_back(
        _diContainer->Instantiate(*_needItem, _transformNeedItemParent.Get()).Find<EventNeedItemView>());
    needs_.back()->SetData(*_eventQuestController, type, count);
  }
  SetText(GetPoint());
  _eventQuestController->ObservableQuestComplete(eventQuestId).Subscribe(this, [this](bool isComplete) {
    _buttonClick->Object().SetActive(isComplete);
  });
}

bool EventCustomer::IsClear() const { return _eventQuestController->IsClear(_eventQuestId); }

int EventCustomer::GetPoint() {
  // Points are offered only while an event of this category is running; otherwise the badge gets
  // 0.
  const bool earns = !LobbyEventController::GetCurrentEvents(EventPointEarnedCategory::Lemon_Task).empty();
  return earns ? _eventQuestController->GetQuestEventPoints(_eventQuestId) : 0;
}

void EventCustomer::HandIn() {
  // The views must stop following the board before CompleteQuest runs, or their marks could change
  // while the items are handed in.
  for (const auto& need : needs_) need->Dispose();
  for (const auto& [type, position] : _eventQuestController->CompleteQuest(_eventQuestId)) {
    // Each item handed in flies to the first need view of its type; an item without such a view
    // gets no flight.
    const auto need = std::ranges::find(needs_, type, [](const auto& view) { return view->ItemType(); });
    if (need != needs_.end()) GetEffectController::Instance->Get(type, position, (*need)->Object());
  }
  LobbyEventController::Instance->AddCurrentEventPoint(
      _eventQuestController->GetQuestEventPoints(_eventQuestId), _eventQuestId,
      _buttonClick->Object().Position(), EventPointEarnedCategory::Lemon_Task);
  PlaySfx(SFX::xu_qingqiao_jingyan);
}

// All is paid before the first wait: who leaves the board meanwhile loses nothing.
Task<> EventCustomer::Complete() {
  // Runs however the coroutine ends, whether at its last line or cut off early. The check is
  // needed because clearing the slot may already have destroyed the object.
  const Finally leaves([object = Ref(Object())] {
    if (object) object->Destroy();
  });
  HandIn();
  co_await Seconds(1);
  GetEffectController& flights = *GetEffectController::Instance;
  flights.Get(_imageXP->GetSprite(), _imageXP->Object().Position(), levelButton_->Object());
  flights.Get(_imageCoin->GetSprite(), _imageCoin->Object().Position(), coinCounter_->Object(),
              Invalidate::TargetType::EventCoin);
  // The order matters to the eye: the quest shrinks away first, then the dialogue grows from the
  // zero scale set in OnStart, and last the whole customer shrinks.
  co_await ScaleTo(*_transformQuest, 0, 0.25f).Eased(Ease::InBack).Ended();
  co_await ScaleTo(*_transformDialog, 1, 0.25f).Eased(Ease::OutBack).Ended();
  co_await Seconds(1);  // for his thanks
  co_await ScaleTo(Object(), 0, 0.25f).Eased(Ease::InBack).Ended();
}

// --- The queue

void EventCustomerSlotView::Clear() {
  // Nothing resets _customer, here or when a customer leaves by itself. IsEmpty relies on the
  // reference turning empty once its object is destroyed.
  if (_customer) _customer->Object().Destroy();
}

// The list of orders leads from one board to another without a change of the screen.
void EventCustomerViewController::OnInjected() {
  const auto isShown = [](ScreenState screen, MergeBoardIdent board) {
    return screen == ScreenState::MissionGame && board == MergeBoardIdent::LemonTree;
  };
  // Both conditions are joined into one flag, and repeats are dropped. Going from one foreign
  // board to another is false twice and causes no second clean-up.
  CombineLatest(isShown, screens_->ScreenState().Values(), boards_->BoardIdent().Values())
      .OnlyChanges()
      .Subscribe(this, [this](bool isThere) {
        Dispose();
        // The deferred start is kept in _cts too, so leaving the board within the same frame
        // cancels it.
        if (isThere) _cts.push_back(AtEndOfFrame(this, [this] { InitQuest(); }));
      });
}

void EventCustomerViewController::InitQuest() {
  const ReactiveList<int>* opened = _eventQuestController->QuestOpened();
  if (!opened) return;
  // Quests that are already open send their customers after half a second, those opened later
  // after five.
  for (const int id : *opened) _cts.push_back(AddQuest(id, 0.5f).OwnedBy(this));
  _cts.push_back(opened->Additions().Subscribe(this, [this](const ListChange<int>& added) {
    _cts.push_back(AddQuest(added.value, 5).OwnedBy(this));
  }));
}

Task<> EventCustomerViewController::AddQuest(int eventQuestId, float delay) {
  co_await Seconds(delay);
  // Once found, the slot is filled without another delay, because until Set it still looks empty
  // to the other waiting tasks. SetEventId comes last since it uses what the container has
  // injected.
  const Ref<EventCustomerSlotView> slot = co_await EmptySlot();
  EventCustomer& customer = *_container->Instantiate(*_customer, &slot->Object()).Find<EventCustomer>();
  slot->Set(customer);
  customer.SetEventId(eventQuestId);
}

Task<Ref<EventCustomerSlotView>> EventCustomerViewController::EmptySlot() const {
  for (;;) {
    // Looks again every 0.2 seconds until a place is free, and takes the first empty one in list
    // order. With all slots taken it waits until its task is cut.
    const auto slot = std::ranges::find_if(_slots, [](const auto& one) { return one->IsEmpty(); });
    if (slot != _slots.end()) co_return *slot;
    co_await Seconds(0.2f);
  }
}

void EventCustomerViewController::Dispose() {
  // The waits are cut before the slots are cleared, or a waiting task could move into a slot just
  // freed. The exchange empties the list first, so nothing that happens during the cutting works
  // on the list being walked.
  for (const Ptr<Tie>& waiting : std::exchange(_cts, {})) waiting->Cut();
  for (const auto& slot : _slots) slot->Clear();
}

}  // namespace Vestra
