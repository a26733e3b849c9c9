/*
 * Declares the views that show a speaker for the story's next quest beside a board. The base class
 * keeps the subscription and the injected controllers, and leaves to its subclasses how a story
 * row is shown and how it is taken away again. One subclass puts up a customer from a template,
 * the other only switches its own object on and off. The customer holds its need views, a profile
 * view and a button for completing the quest.
 */
#pragma once

#include "lobby/story_events/customers/event_customers.h"

// Beside the boards of the city man and the fortress stands the speaker of the story's next quest.
namespace Vestra {

class EventCityBoardQuestController;
class MergeBoardController;

// It can be asked about also when it is there.
class EventDialogueQuestNeedItemView final : public EventNeedItemView {
 public:
  static void Describe(platform::Description<EventDialogueQuestNeedItemView>);

 private:
  // Reached through the subscription that EventNeedItemView::SetData makes. It does not call the
  // base, so the info button is not switched off when the need is met.
  void Complete(bool complete) override { SetActiveAll(_goComplete, complete); }
};

class EventDialogueQuestCustomerProfileView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueQuestCustomerProfileView>);

  void SetData(const GDELocalEventDialogueQuestData& data);

 private:
  platform::Ref<platform::Image> _imageIllust, _imageProfile;  // the second stands in for the first
};

class EventDialogueQuestCustomer final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueQuestCustomer>);

  void SetData(const StoryRow& data);

 private:
  void Complete();

  platform::Ref<platform::Text> _textTitle;
  std::vector<platform::Ref<EventDialogueQuestNeedItemView>> _arrNeedItems;
  platform::Ref<platform::Button> _buttonComplete;
  platform::Ref<platform::SceneObject> _goComplete, _goNotComplete;
  platform::Ref<EventDialogueQuestCustomerProfileView> _eventDialogueQuestCustomerProfile;
  LocalEvent _localEvent{};

  platform::Need<EventCityBoardQuestController> _questManager;
  platform::Need<LocalEventDialogueController> _localEventDialogueController;
};

// Hears of the next quest while its board is shown.
class StoryQuestFollower : public platform::Component {
 public:
  static void Describe(platform::Description<StoryQuestFollower>);

 protected:
  // Both are pure: a subclass has to say how a row is shown and also how it goes away.
  virtual void SetData(const StoryRow& data) = 0;
  virtual void Dispose() = 0;

 private:
  void OnInjected() override;

  MergeBoardIdent _targetBoard{};

  platform::Need<EventCityBoardQuestController> _eventBoardQuestController;
  platform::Need<ScreenController> screens_;
  platform::Need<MergeBoardController> boards_;
  // Kept as a member so that the subscription can still be cut after the call that made it.
  platform::Ptr<platform::Tie> _disposable;
};

class EventDialogueQuestCustomerViewController final : public StoryQuestFollower {
 public:
  static void Describe(platform::Description<EventDialogueQuestCustomerViewController>);

 private:
  void SetData(const StoryRow& data) override;
  void Dispose() override { DestroyCustomer(); }
  void DestroyCustomer();

  platform::Ptr<platform::Template> _customer;
  platform::Ref<platform::SceneObject> _parent;

  platform::Need<platform::Container> _container;
  platform::Ref<platform::SceneObject> shown_;
};

// Stands there instead while a choice waits.
class EventDialogueQuestSelectableOnOff final : public StoryQuestFollower {
 public:
  static void Describe(platform::Description<EventDialogueQuestSelectableOnOff>);

 private:
  void SetData(const StoryRow& data) override;
  // Hides the object without destroying it, so the same one is still there for a later row.
  void Dispose() override { Object().SetActive(false); }

  platform::Need<LocalEventDialogueController> _localEventDialogueController;
};

}  // namespace Vestra
