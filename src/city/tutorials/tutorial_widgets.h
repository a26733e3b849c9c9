#pragma once

#include "platform/scenes/scene_object.h"

namespace platform {
class Animator;
class Button;
class Text;
}  // namespace platform

// What templates can put on a button to start a tutorial, and the piggy bank of the tutorial's gift.
namespace Ostrel {

class TutorialGiftWindow;

class EntityShowTutorialWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<EntityShowTutorialWidget>);
  void ShowTutor();  // the first entity to which there is a way

 private:
  void OnStart() override;

  std::vector<int> entitiesIds;
  platform::Ref<platform::Button> button;
};

class ResourceTutorialWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<ResourceTutorialWidget>);
  void ShowTutor();

 private:
  void OnStart() override;

  platform::Ref<platform::Button> button;
  int itemId = 0;
};

// For the button beside it. It does not look among the awards of quests and chests.
class ItemResourceTutorialWidget final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemResourceTutorialWidget>);

 private:
  void OnWake() override;

  int itemId = 0;
};

// Over one state of the piggy bank's animator the count rises by its length.
struct CountAnimatorBehaviour {
  static void Describe(platform::Description<CountAnimatorBehaviour>);
  std::string State;
  int Start = 0, Length = 0;
};

class PigBehaviour final : public platform::Component {
 public:
  static void Describe(platform::Description<PigBehaviour>);

  void HandlePigTap();
  void OnCountingFinish();

 private:
  void OnWake() override;
  const CountAnimatorBehaviour* CountingOf(std::string_view state) const;
  void OnCountStep();
  void OnCountUpdate(int count);

  platform::Ref<platform::Text> BucksCounter;
  platform::Ref<TutorialGiftWindow> PigWindow;
  std::vector<CountAnimatorBehaviour> countingStates;
  platform::Ref<platform::Animator> anim;
  int countStep = 0;
};

}  // namespace Ostrel
