#pragma once

#include "platform/container/need.h"
#include "platform/stream/property.h"

namespace Vestra {

class ItemChest;
class ItemContent;
class MergeBoardController;

// The item that the panel below the board tells of. It is never one that has left the board.
class ItemSelectController final : public platform::Counted {
 public:
  ItemSelectController();

  const platform::Property<platform::Ref<ItemContent>>& Select() const { return _select; }
  void SetSelect(platform::Ref<ItemContent> item) { _select.Set(std::move(item)); }
  void SetForceSelect(platform::Ref<ItemContent> item) { _select.SetAndTell(std::move(item)); }
  void Clear() { SetSelect(nullptr); }

 private:
  platform::Need<MergeBoardController> boards_;
  platform::Property<platform::Ref<ItemContent>> _select;
};

// Only one chest opens at a time.
class ItemChestController final : public platform::Counted {
 public:
  ItemChestController();

  const platform::Property<platform::Ref<ItemChest>>& OpeningChest() const { return _openingChest; }
  void SetOpeningChest(ItemChest& chest);
  void ClearIf(const ItemChest& chest);
  void Clear() { _openingChest.Set(nullptr); }

 private:
  platform::Property<platform::Ref<ItemChest>> _openingChest;
};

}  // namespace Vestra
