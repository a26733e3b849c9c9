/*
 * Puts the customer of a story event beside its merge board, with his portrait, the items he wants
 * and a button to complete his quest. StoryQuestFollower listens to the quest only while the
 * mission game shows its own board, and hands each quest to SetData() of the derived class. One of
 * these builds a new customer for each quest; the other shows its object when there is no quest
 * and the next one can be chosen. Completing moves the saved dialogue to the quest and leaves the
 * rest to the dialogue popup.
 */
#include "lobby/story_events/customers/dialogue_customers.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/story_events/dialogue/dialogue_progress_views.h"
#include "lobby/story_events/dialogue/event_dialogue_popup.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "merge/board/merge_board_controller.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/event_tables.h"
#include "scene/game_log.h"
#include "scene/localized_text.h"
#include "ui/screens/screen_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EventDialogueQuestNeedItemView) { BASE(EventNeedItemView); }
DESCRIBE(EventDialogueQuestCustomerProfileView) {
  BASE(Component);
  FIELDS(_imageIllust, _imageProfile);
}
DESCRIBE(EventDialogueQuestCustomer) {
  BASE(Component);
  FIELDS(_textTitle, _arrNeedItems, _buttonComplete, _goComplete, _goNotComplete,
         _eventDialogueQuestCustomerProfile, _localEvent);
}
DESCRIBE(StoryQuestFollower) {
  BASE(Component);
  FIELDS(_targetBoard);
}
DESCRIBE(EventDialogueQuestCustomerViewController) {
  BASE(StoryQuestFollower);
  FIELDS(_customer, _parent);
}
DESCRIBE(EventDialogueQuestSelectableOnOff) { BASE(StoryQuestFollower); }

// --- The speaker

static int MoodOf(const GDELocalEventDialogueQuestData& row) {
  // IDLE is the start value for a name the enum doesn't know. That is logged, and the speaker is
  // still drawn.
  auto expression = DialogueExpressionType::IDLE;
  if (!FromName(row.Expression, expression))
    AppUtils::Error(Format("{} expression {} matching!, {}", row.Key, row.Expression, "no such name"));
  const int mood = static_cast<int>(expression);
  // In this one event the actor wears other clothes, whose moods follow DRESSED_IDLE in the same
  // order: mood 3 becomes DRESSED_IDLE + 3. Moods from 10 on are not shifted, so the order of the
  // enum matters here.
  const bool isDressed =
      row.LocalEventKey == NameOf(LocalEvent::CityMan) && row.Actor == "Zudovi" && mood < 10;
  return isDressed ? static_cast<int>(DialogueExpressionType::DRESSED_IDLE) + mood : mood;
}

void EventDialogueQuestCustomerProfileView::SetData(const GDELocalEventDialogueQuestData& data) {
  // A row without an actor hides the whole profile, and a later one with an actor brings it back.
  Object().SetActive(!data.Actor.empty());
  if (data.Actor.empty()) return;
  const auto character = GDEDataManager::Get<GDECharacterData>(data.Actor);
  if (!character) return AppUtils::Error(data.Actor + " does not exist in character table!");
  const int mood = MoodOf(data);
  // Moods count from 0 but the names of the figures from 1, so mood 0 looks for the name ending in
  // "_1".
  const Ptr<Sprite> figure =
      AtlasConfig::Instance->GetSceneGameIcon(Format("{}_{}", character->Illust, mood + 1));
  // Exactly one of the two pictures is on: the large figure if the atlas has it, otherwise the
  // small portrait. Both are set each time, so a profile can change from one to the other.
  _imageIllust->Object().SetActive(static_cast<bool>(figure));
  _imageProfile->Object().SetActive(!figure);
  if (!figure) return _imageProfile->SetSprite(PortraitOf(character->ProfileIcon, mood));
  const float scale = data.Actor == "Helena" || data.Actor == "Arthur" ? 1
                      : data.Actor == "Conti"                          ? 0.9f
                                                                       : 0.7f;
  _imageIllust->SetSprite(figure);
  // The negative x mirrors the figure, while its size stays the same in both directions.
  _imageIllust->Object().SetLocalScale({-scale, scale, scale});
}

// --- His quest

void EventDialogueQuestCustomer::SetData(const StoryRow& data) {
  // Meant to be called once for each customer: a second call would add its subscriptions to the
  // first ones. The view controller keeps to this by making a new customer for every quest.
  ShowEach(_arrNeedItems, LocalEventDialogueQuestData::GetNeedItem(data),
           [&](auto& view, const auto& need) { view.SetData(*_questManager, need.first, need.second); });
  _eventDialogueQuestCustomerProfile->SetData(*data);
  _questManager->ObservableHasAllQuestItem(data).Subscribe(this, [this](bool hasAll) {
    _goComplete->SetActive(hasAll);
    _goNotComplete->SetActive(!hasAll);
  });
  UniRxAssistant::OnClickSoundAsObservable(*_buttonComplete)
      .Subscribe(this, &EventDialogueQuestCustomer::Complete);
  _textTitle->SetText(AppUtils::I2Format(data->TitleKey));
}

// The story leaps to the quest, and its popup does the rest.
void EventDialogueQuestCustomer::Complete() {
  // The quest is asked for again at the tap, since the one given to SetData() may no longer be
  // current or its items may be gone.
  const StoryRow quest = _localEventDialogueController->GetCurrentQuestData();
  if (!quest || !LocalEventDialogueController::IsCompletableQuest(*quest)) return;
  const std::string_view view = DialogueViewOf(_localEvent);
  // Saved before the popup opens, so that the story already stands at the quest when the popup
  // reads it. This holds even if the event has no dialogue view and the method ends below.
  _localEventDialogueController->Saved().SetDialogueID(quest->Index);
  PlaySfx(SFX::xu_shiming_wanquande);
  if (view.empty()) return;
  // The completion is tied to the popup and not to this customer, who may be destroyed when the
  // quest changes.
  if (const auto popup = UIViewController::ShowView<EventDialoguePopup>(view))
    popup->CompleteWhenShown(quest).OwnedBy(popup);
}

// --- Coming and going with the board

void StoryQuestFollower::OnInjected() {
  // The board is copied into the test, so it is the one set when the object was injected.
  const auto isShown = [board = _targetBoard](ScreenState screen, MergeBoardIdent current) {
    return screen == ScreenState::MissionGame && current == board;
  };
  // Screen and board change separately, and only a change of the combined answer counts. Moving
  // between two other screens therefore neither cuts nor renews anything.
  CombineLatest(isShown, screens_->ScreenState().Values(), boards_->BoardIdent().Values())
      .OnlyChanges()
      .Subscribe(this, [this](bool isThere) {
        // The old subscription is cut before Dispose(), so that no quest can come through it after
        // the clearing up. Only then is a new one made, and only if the board is in view.
        if (_disposable) _disposable->Cut();
        Dispose();
        if (isThere)
          _disposable = _eventBoardQuestController->Quest().Subscribe(this, &StoryQuestFollower::SetData);
      });
}

void EventDialogueQuestCustomerViewController::SetData(const StoryRow& data) {
  // The former customer goes first in any case, so an empty quest leaves the place empty.
  DestroyCustomer();
  if (!data) return;
  // Made through the container, because SetData() on the next line already uses the customer's
  // _questManager, which he does not set himself.
  shown_ = _container->Instantiate(*_customer, _parent.Get());
  shown_->Find<EventDialogueQuestCustomer>()->SetData(data);
}

void EventDialogueQuestCustomerViewController::DestroyCustomer() {
  if (shown_) shown_->Destroy();
}

void EventDialogueQuestSelectableOnOff::SetData(const StoryRow& data) {
  // The object hides itself here and must still hear of the next quest, so OnInjected() subscribes
  // with the component itself and not just for the time it is active.
  Object().SetActive(!data && _localEventDialogueController->IsNextSelectable());
}

}  // namespace Vestra
