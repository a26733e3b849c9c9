#pragma once

#include "merge/board/items/item_content.h"

// The features by which an item becomes another one.
namespace Vestra {

class GDEItemData;
class GDEItemMixerData;
class TimeSkipRewardAdController;

// Diamonds free it.
class ItemLock final : public ItemFeature {
 public:
  int Jewel() const;
  void TryUnlock();
};

// A copy of what was just merged, for a minute. Unless it is freed by then, it bursts into a little
// experience.
class ItemBubble final : public platform::Extends<ItemFeature, IHandlerProcess, IItemSpeedUpAd> {
 public:
  platform::TimeSpan Left() const;
  int Jewel() const;
  bool SpeedAd() const;
  void TryUnlock();
  void TrySpeedUpAd() override;
  void SpeedUp() { RemoveAndCreate(itemLocal_->ItemType, true); }
  void HandlerProcess(float) override;

 private:
  void RemoveAndCreate(ItemType type, bool isUnlock);

  platform::Need<TimeSkipRewardAdController> ads_;
};

// Grows while it lies on the board. After a long absence it skips stages.
class ItemTimerChange final : public platform::Extends<ItemFeature, IHandlerProcess, IHandlerLateProcess> {
 public:
  explicit ItemTimerChange(TimerChangeLocal& saved) : saved_(saved) {}
  static bool IsInstantiate(const GDEItemData& data);
  static int ChangeTimeSecond(ItemType type);
  static platform::TimeSpan LevelUpTime(ItemType type) {
    return platform::TimeSpan::Seconds(ChangeTimeSecond(type));
  }
  static ItemType NextItem(ItemType type, float seconds);  // what it has become after so long

  platform::Property<float> Progress;
  void HandlerProcess(float deltaTime) override;
  void HandlerLateProcess() override;

 private:
  const platform::Ref<TimerChangeLocal> saved_;
};

// The points of a lobby event turn into coins once it takes none any more.
class ItemEndEventReplace final : public platform::Extends<ItemFeature, IHandlerProcess> {
 public:
  explicit ItemEndEventReplace(LobbyEvent event) : event_(event) {}

  void HandlerProcess(float) override;

 private:
  const LobbyEvent event_;
};

// Asks for one or two kinds of items, and becomes its product when it has them all.
class ItemMixer final : public ItemFeature {
 public:
  static constexpr int MaxCount = 2;
  explicit ItemMixer(GDEItemMixerData& row);

  struct Ingredient {
    ItemType type;
    int given, asked;
  };
  std::vector<Ingredient> GetInfo() const;
  ItemType MergeItemType() const;
  bool PossibleMixer(ItemType itemType) const;

  struct Result {
    bool isAccepted = false, isComplete = false;
  };
  Result TryMixer(ItemType type);

 private:
  void DrawNeeds();

  const platform::Ref<GDEItemMixerData> row_;
};

}  // namespace Vestra
