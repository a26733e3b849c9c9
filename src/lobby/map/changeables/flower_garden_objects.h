#pragma once

#include "lobby/map/changeables/changeable_child.h"
#include "platform/loop/task.h"

namespace Vestra {

// A tick for each order of the flower board that can be handed in.
class ChangeableFlowerBoardCheckObj final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeableFlowerBoardCheckObj>);

 private:
  void OnStart() override { Follow().OwnedBy(this); }
  platform::Task<> Follow();
  void Show(int count) const;

  SceneObjects Go_Checkers;
};

// The flowers of one slot of their store. Its four rows of six stand here as six groups of two by two.
class ChangeableFlowerInventoryObj final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeableFlowerInventoryObj>);
  static int SlotIndex(int groupIndex, int index) {
    return index + (index > 1 ? 4 : 0) + 2 * groupIndex + (groupIndex >= 3 ? 6 : 0);
  }

 private:
  void OnStart() override { Follow().OwnedBy(this); }
  platform::Task<> Follow();
  void Show(const platform::Ptr<platform::Sprite>& flower, int count) const;

  int groupIndex = 0, index = 0;
  std::vector<platform::Ref<platform::SpriteRenderer>> mainRenderers;
};

// What an area shows for a while when one of its objects has got a new look.
class ChangeableShowAppearEffect final : public platform::Component {
 public:
  static void Describe(platform::Description<ChangeableShowAppearEffect>);

  // On: returns when its time is over; it stays until it is switched off.
  platform::Task<> ShowAppearEffect(bool on);
  bool IsEffectOn() const { return _on; }
  platform::Task<> Play();  // on and off again

 private:
  std::optional<ChangeableChildAppearFXData> appearFXData;
  bool _on = false;
};

}  // namespace Vestra
