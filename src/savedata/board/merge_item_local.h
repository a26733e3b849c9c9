#pragma once

#include <optional>

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "platform/stream/collections.h"

namespace Vestra {

// What the features of an item have done so far. An item has only those that its table row names. Times are
// in seconds.

// A generator that is tapped, or that produces by itself.
class ReachingItemProductLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<ReachingItemProductLocal>);

  float CumulativeTime = 0;  // towards the next charge
  int NumberGenerations = 0;
  ObscuredIntReactiveProperty ProductAmount;  // charges at hand
  int OrderCharging = 0;                      // the next one of the row's charge amounts
};

class DisposableItemProductLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<DisposableItemProductLocal>);

  float CumulativeTime = 0;
  int NumberGenerations = 0;
  std::optional<int> ProductAmount;  // items left
};

class ChestLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<ChestLocal>);

  float CumulativeTime = 0;  // of opening
  int NumberGenerations = 0;
  std::optional<int> ProductAmount;  // items left, once it has opened
  platform::Property<ChestState> State;
};

class BoosterLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<BoosterLocal>);

  platform::DateTime StartTime = platform::DateTime::Now();
  platform::DateTime LastProcess = platform::DateTime::Now();
};

class TimerChangeLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<TimerChangeLocal>);

  float CumulativeTime = 0;
};

class MixerLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<MixerLocal>);

  platform::ReactiveMap<ItemType, int> MixerItem;  // what was put in
  platform::ReactiveMap<ItemType, int> NeedItem;
};

// One item, wherever it lies: on a board, in its stack, in the bag. It moves between them without being
// copied, and only the very same record is equal to it.
class MergeItemLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<MergeItemLocal>);

  MergeItemLocal() = default;
  MergeItemLocal(Vestra::ItemType itemType, platform::DateTime createTime, ItemVisibility visibility,
                 bool insideBubble, bool isLock, bool isSpeedAd);

  Vestra::ItemType ItemType = Vestra::ItemType::None;
  bool InsideBubble = false;
  bool Lock = false;
  ItemVisibility Visibility = ItemVisibility::Visible;
  platform::DateTime CreateTime;
  platform::Ptr<ReachingItemProductLocal> ReachingItemProduct;
  platform::Ptr<ReachingItemProductLocal> SelfReachingItemProduct;
  platform::Ptr<DisposableItemProductLocal> DisposableItemProduct;
  platform::Ptr<ChestLocal> Chest;
  platform::Ptr<BoosterLocal> Booster;
  platform::Ptr<TimerChangeLocal> TimerChange;
  platform::Ptr<MixerLocal> Mixer;
  bool PossibleBoard = true;  // it lies in a row that can be used
  bool Stored = false;        // in the bag
  bool FromStored = false;    // just taken out of the bag
  bool IsSpeedAd = false;     // watching an ad opens its bubble

  std::int64_t CreateTimeTicks() const { return CreateTime.ToUtc().Ticks(); }
  // From it follow the picks of generators and chests, and the look of a hidden item. It changes with every
  // production.
  int RandomSeed() const;

 private:
  void ApplyRules();
};

// What a new item is to be like.
struct ItemLocalInfo {
  ItemType Type = ItemType::None;
  platform::DateTime CreateTime;
  ItemVisibility Visible = ItemVisibility::Visible;
  bool Bubble = false;
  bool IsLock = false;
  bool SpeedAd = false;

  static ItemLocalInfo CreateDefault();  // created now
};

namespace MergeItemLocalFactory {
platform::Ptr<MergeItemLocal> Create(const ItemLocalInfo& info);
platform::Ptr<MergeItemLocal> CreateDefault(ItemType type);
}  // namespace MergeItemLocalFactory

namespace MergeItemLocalAssistant {
// Free to be used by the player, and of the kind asked for; None means any.
bool IsNormal(const platform::Ptr<MergeItemLocal>& item, ItemType target);
int RandomSeedMerge(const MergeItemLocal& a, const MergeItemLocal& b);
}  // namespace MergeItemLocalAssistant

}  // namespace Vestra
