/*
 * Shows how far a story event has come: as a percentage on its button, as a slider with an object
 * that follows its value, as ticks on rewards already reached, and as a badge when no next quest
 * is left. Each view subscribes when it is injected and reads the story controller anew at each
 * signal, so none of them stores progress itself.
 */
#include "lobby/story_events/dialogue/dialogue_progress_views.h"

#include "lobby/story_events/local_event_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/guide/guide_controller.h"
#include "platform/object/described.h"
#include "savedata/events/event_data_local.h"
#include "ui/popups/ui_view_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(EventDialogueButton) {
  BASE(Component);
  FIELDS(_localEvent, _textProgress);
}
DESCRIBE(LocalEventDialogueRedBadget) {
  BASE(Component);
  FIELDS(_localEvent);
}
DESCRIBE(EventDialogueSliderView) {
  BASE(Component);
  FIELDS(_rectPos, _rectObj);
}
DESCRIBE(EventDialogueProgressRewardItemView) {
  BASE(Component);
  FIELDS(index, _goCheck);
}

std::string_view DialogueViewOf(LocalEvent event) {
  // Other events give an empty name, which the button checks before it opens a view.
  return event == LocalEvent::CityMan    ? "CityManDialogue"
         : event == LocalEvent::Fortress ? "FortressDialogue"
                                         : "";
}

// Progress depends on the current quest as well as on the highest id, so a change of either has to
// redraw.
static SignalStream StepsOf(const LocalEventDialogueController& story) {
  return Merge(story.Saved().DialogueQuestID.Values().Signal(), story.MaxDialogueID().Changes().Signal());
}

void EventDialogueButton::OnInjected() {
  Object().Find<Button>()->OnClick.Add(this, [this] {
    if (!DialogueViewOf(_localEvent).empty()) UIViewController::ShowView(DialogueViewOf(_localEvent));
  });
  // The cast cuts off the fraction: a share of 0.996 reads 99%, and 100% appears only when the
  // share is full.
  StepsOf(*story_).Subscribe(
      this, [this] { _textProgress->SetText(Format("{}%", static_cast<int>(story_->Share() * 100))); });
  guide_->ObsPossibleQuestButton().Subscribe(this,
                                             [this](bool isPossible) { Object().SetActive(isPossible); });
  boards_->BoardIdent().Subscribe(this, [this](MergeBoardIdent board) {
    Object().SetActive(!story_->Saved().EventKey.Get().empty() &&
                       LocalEventController::GetEventKey(board) == NameOf(_localEvent));
  });
}

void LocalEventDialogueRedBadget::OnInjected() {
  const EventDataLocal& saved = story_->Saved();
  Merge(saved.NextDialogueQuestID.Values().Signal(), saved.EventKey.Changes().Signal())
      .Subscribe(this, [this] {
        // The event key is checked too, so the badge stays off while a different event is saved.
        Object().SetActive(!story_->GetNextQuestData() && story_->Saved().CheckEventKey(_localEvent));
      });
}

void EventDialogueSliderView::OnInjected() {
  StepsOf(*story_).Subscribe(this, &EventDialogueSliderView::SetValue);
}

void EventDialogueSliderView::SetValue() {
  Object().Find<Slider>()->SetValue(story_->Share());
  // Anchoring at the share with no offset puts the marker at that part of its parent's width, a
  // quarter of the way for 0.25. The other object then copies the world position, which works even
  // under a different parent.
  _rectPos->SetAnchors({story_->Share(), 0.5f}, {story_->Share(), 0.5f});
  _rectPos->SetAnchoredPosition({});
  _rectObj->Object().SetPosition(_rectPos->Object().Position());
}

void EventDialogueProgressRewardItemView::OnInjected() {
  // The index counts from 0: with two reward quests passed, the items 0 and 1 are ticked and 2 is
  // not.
  StepsOf(*story_).Subscribe(this,
                             [this] { CheckGet(index < std::ssize(story_->GetPreviousAddRewardQuests())); });
}

void EventDialogueProgressRewardItemView::CheckGet(bool onOff) {
  constexpr float grey = 0x9F / 255.0f;
  Object().Find<Image>()->SetColor(onOff ? Color(grey, grey, grey, 1) : Color::White);
  _goCheck->SetActive(onOff);
}

}  // namespace Vestra
