#pragma once

#include "lobby/map/conditions/conditions.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"
#include "ui/sound/sounds.h"

namespace platform {
class Animator;
}

// Things of the garden that move at a moment of the story.
namespace Vestra {

class AnimateObj : public platform::Component {
 public:
  static void Describe(platform::Description<AnimateObj>);

 protected:
  virtual void TriggerStart();

 private:
  std::string triggerStr;
  platform::Ref<platform::Animator> _animator;
};

// Each time that the garden's values change and are as it wants them.
class AnimateByMapAdditionalObj final : public AnimateObj {
 public:
  static void Describe(platform::Description<AnimateByMapAdditionalObj>);

 private:
  void OnStart() override { Follow().OwnedBy(this); }
  platform::Task<> Follow();
  void CheckChange();

  bool _onEnableForceCheck = false;
  std::vector<ActiveByMapAdditionalData> mapAdditionalDatas;
};

// Once, at its line.
class AnimateByDialogueObj : public AnimateObj {
 public:
  static void Describe(platform::Description<AnimateByDialogueObj>);

 protected:
  void OnStart() override;
  void TriggerStart() override;
  template <class Deed>
  void Later(float seconds, Deed deed);  // in place of what was to come

 private:
  DialogueMoment line;
  SFX playedSFX{};
  platform::Ptr<platform::Tie> timer;
};

// A scene within a dialogue: the words step aside while it plays, the garden remembers it, and then the
// dialogue goes on.
class StoryScene : public AnimateByDialogueObj {
 public:
  static void Describe(platform::Description<StoryScene>);

  // Called by its animation.
  void OnAnimateEnd();
  void OnAnimateHaptic() const;

 protected:
  struct Story {
    const char* key;
    int played;  // its value then; lower ones say that it has not ended
    int quest;   // after this one it counts as played in any case
  };
  explicit StoryScene(Story story) : story_(story) {}
  void Remember(int value) const;

 private:
  void OnStart() override;

  const Story story_;
};

class AnimateByDialogueMazeGardenObj final : public StoryScene {
 public:
  static void Describe(platform::Description<AnimateByDialogueMazeGardenObj>);
  AnimateByDialogueMazeGardenObj() : StoryScene({"MazeBluebirdFly", 1, 47940}) {}

 private:
  void TriggerStart() override;
};

class AnimateByDialogueMysteryObj final : public StoryScene {
 public:
  static void Describe(platform::Description<AnimateByDialogueMysteryObj>);
  AnimateByDialogueMysteryObj() : StoryScene({"ReceivedTimeCapsule", 1, 23520}) {}

 private:
  void TriggerStart() override;
};

class AnimateByDialogueReservoirObj final : public StoryScene {
 public:
  static void Describe(platform::Description<AnimateByDialogueReservoirObj>);
  AnimateByDialogueReservoirObj() : StoryScene({"ReservoirWaterFall", 2, 62600}) {}

 private:
  void TriggerStart() override;
};

// They live on the pond from one order to another, in a mood of their own.
class CustomDuckFamily final : public platform::Component {
 public:
  static void Describe(platform::Description<CustomDuckFamily>);
  INNER_ENUM(StateParent, Idle, Sad);
  INNER_ENUM(StateBaby, Idle, Sad, Happy);

  void SetEnable();

 private:
  void OnStart() override { Follow().OwnedBy(this); }
  void OnEnable() override;
  platform::Task<> Follow();

  platform::Ref<platform::Animator> anim_dad, anim_mom;
  std::vector<platform::Ref<platform::Animator>> anim_baby;
  StateParent state_dad{}, state_mom{};
  StateBaby state_baby{};
  int enableQuest = 0, disableQuest = 0;  // 0: none
};

}  // namespace Vestra
