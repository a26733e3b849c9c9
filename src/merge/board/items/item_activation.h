#pragma once

#include "merge/board/items/item_content.h"

namespace Vestra {

class BoardEffectController;
class GDEItemTapData;
class ItemSelectController;

// A reward in the form of an item: a tap gives what it holds.
class ItemActivation final : public platform::Extends<ItemFeature, IItemTap> {
 public:
  ItemActivation() { PossibleTap.Set(ProcessAble()); }
  void Tap() override;

 private:
  void HandOut(const GDEItemTapData& holds);
  void HandOutEventPoints(const GDEItemTapData& holds) const;
  void GetEffect(ItemType given) const;
};

// Once it is tapped, the producers around it work twice as fast, until its time is up and it goes.
class ItemBooster final : public platform::Extends<ItemFeature, IHandlerProcess> {
 public:
  explicit ItemBooster(platform::TimeSpan duration) : ObservableActive(IsActive()), duration_(duration) {}

  void Active();
  bool IsActive() const { return static_cast<bool>(itemLocal_->Booster); }
  platform::Property<bool> ObservableActive;
  platform::TimeSpan Left() const;
  void HandlerProcess(float deltaTime) override;

 private:
  const platform::TimeSpan duration_;
  platform::Need<ItemSelectController> selection_;
  platform::Need<BoardEffectController> effects_;
};

}  // namespace Vestra
