/*
 * Holds the saved state of the flower garden: stacks of flowers, factories and the shop's
 * requests. FlowerGardenLocal owns the three parts and its constructor supplies the factories, so
 * a garden read from an empty save is complete. Values that change in play sit in reactive
 * properties and lists, while plain members change without telling anyone.
 */
#pragma once

#include "core/constants/items.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

class GDEFlowerGardenShopItemQuestData;

// A stack of flowers of one kind.
class FlowerGardenInventorySlotLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenInventorySlotLocal>);

  ItemType Type = ItemType::None;
  ObscuredIntReactiveProperty Count;

  // A stack is full from 10 on; 9 still leaves room for one.
  bool IsFull() const { return Count.Get() > 9; }
  // Returns a copy, so later changes of Count do not reach it.
  std::pair<ItemType, int> ValueTuple() const { return {Type, Count.Get()}; }
};

class FlowerGardenInventoryLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenInventoryLocal>);

  // The 24 places start as null pointers, so a place must be tested before its Type or Count is
  // read.
  std::vector<platform::Ptr<FlowerGardenInventorySlotLocal>> Slots =
      std::vector<platform::Ptr<FlowerGardenInventorySlotLocal>>(24);  // empty until a stack lies there
};

// A factory that works on flowers for a time.
class FlowerGardenFactoryLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenFactoryLocal>);
  static Record<FlowerGardenFactoryLocal> Create(bool isOpen);

  int Duration = 0;
  int NumberProgress = 0;
  platform::Property<bool> IsOpen;
  platform::Property<platform::DateTime> Start;
  platform::Property<platform::DateTime> End;
  platform::ReactiveList<ItemType> QuestItems;
  ObscuredIntReactiveProperty TimeSkipJewel;
  ObscuredIntReactiveProperty ProductAmount;
  ObscuredIntReactiveProperty ReservAmount;
};

// A delivery that the garden's shop asks for.
class FlowerGardenShopQuestItemLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenShopQuestItemLocal>);

  // The key by which Data() finds the row of this request.
  int TableId = 0;
  platform::DateTime RefreshStart;
  int Slot = 0;

  platform::Ref<GDEFlowerGardenShopItemQuestData> Data() const;
};

class FlowerGardenShopQuestLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenShopQuestLocal>);
  platform::ReactiveList<Record<FlowerGardenShopQuestItemLocal>> Items;
};

class FlowerGardenLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerGardenLocal>);
  FlowerGardenLocal();

  Record<FlowerGardenInventoryLocal> Inventory;
  // Filled by the constructor with three entries, closed ones included; a locked factory is marked
  // by IsOpen, not by its absence.
  std::vector<Record<FlowerGardenFactoryLocal>> Factories;
  Record<FlowerGardenShopQuestLocal> Quest;

  int GetOpenedFactoryCount() const;
};

}  // namespace Vestra
