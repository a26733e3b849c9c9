#pragma once

#include "platform/scenes/component.h"

namespace platform {
class Image;
}

// The strip above a quest's details, in which the player chooses another one.
namespace Ostrel {

class EntityData;
class Quest;
class TimerBehaviour;

// Shows how long a quest has left, or hides the label when it has all the time.
void ShowDeadline(TimerBehaviour& label, const platform::Ptr<Quest>& quest);

class QuestMiniElementBase : public platform::Component {
 public:
  static void Describe(platform::Description<QuestMiniElementBase>);

  virtual void Select();
  void OnClose();  // it hears nothing more

  bool Selected() const { return selected; }
  virtual void SetSelected(bool value);
  bool Viewed() const { return viewed; }
  void SetViewed(bool value);

 protected:
  bool BeginsToListen() { return !std::exchange(subscribed, true); }

  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::SceneObject> SelectedBg, UnselectedBg;

 private:
  platform::Ref<platform::SceneObject> UnViewedImage;
  bool selected = false, viewed = false, subscribed = false;
};

class QuestMiniElement final : public QuestMiniElementBase {
 public:
  static void Describe(platform::Description<QuestMiniElement>);

  void Init(int id, bool isViewed, bool isSelected);
  int Id = 0;

  void Select() override;
  void SetSelected(bool value) override;

 private:
  void Subscribe();
  void ShowMarks();
  void ShowBuildingMark();

  platform::Ref<platform::Image> RegularRndIcon;
  platform::Ref<platform::SceneObject> FailTimer, Building, UnselectedFailBg, UnselectedRegularRndBg;
  platform::Ref<Ostrel::TimerBehaviour> TimerBehaviour, RegularRndTimerBehaviour, BuildingTimer;
  int entityId = -1;  // the building that a pending quest waits for
  bool RegularRndTimed = false;
};

class EntityMiniElement final : public QuestMiniElementBase {
 public:
  static void Describe(platform::Description<EntityMiniElement>);

  void Init(platform::Ptr<Ostrel::EntityData> entityData, bool isViewed, bool isSelected);
  platform::Ptr<Ostrel::EntityData> EntityData;

  void Select() override;
  void SetSelected(bool value) override;
};

}  // namespace Ostrel
