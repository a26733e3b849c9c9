#pragma once

#include "core/constants/merge_game.h"
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// How far a story has come.
namespace Vestra {

class GuideController;
class LocalEventController;
class MergeBoardController;

std::string_view DialogueViewOf(LocalEvent event);  // empty for one without a story

// Opens the story from its board.
class EventDialogueButton final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueButton>);

 private:
  void OnInjected() override;

  LocalEvent _localEvent{};
  platform::Ref<platform::Text> _textProgress;

  platform::Need<LocalEventDialogueController> story_;
  platform::Need<GuideController> guide_;
  platform::Need<MergeBoardController> boards_;
};

// Shown while there is no quest to work for: the story itself waits for the player.
class LocalEventDialogueRedBadget final : public platform::Component {
 public:
  static void Describe(platform::Description<LocalEventDialogueRedBadget>);

 private:
  void OnInjected() override;

  LocalEvent _localEvent{};
  platform::Need<LocalEventDialogueController> story_;
};

class EventDialogueSliderView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueSliderView>);

  void SetValue();

 private:
  void OnInjected() override;
  void OnEnable() override { SetValue(); }

  platform::Ref<platform::RectTransform> _rectPos, _rectObj;  // the second stands where the first is
  platform::Need<LocalEventDialogueController> story_;
};

// A gift beside that bar.
class EventDialogueProgressRewardItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueProgressRewardItemView>);

  void CheckGet(bool onOff);

 private:
  void OnInjected() override;

  int index = 0;
  platform::Ref<platform::SceneObject> _goCheck;
  platform::Need<LocalEventDialogueController> story_;
};

}  // namespace Vestra
