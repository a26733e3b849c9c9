/*
 * Describes how items and their features are stored, and keeps the rules that tie an item's flags
 * together. An item gets its flags from the constructor or from a save, and ApplyRules runs on
 * both paths. The factory functions lead to that constructor. The seed is computed anew on each
 * call from the creation time and the production counts, so it needs no field of its own.
 */
#include "savedata/board/merge_item_local.h"

#include "platform/object/described.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ReachingItemProductLocal) {
  FIELDS(CumulativeTime, NumberGenerations, ProductAmount, OrderCharging);
}
DESCRIBE(DisposableItemProductLocal) { FIELDS(CumulativeTime, NumberGenerations, ProductAmount); }
DESCRIBE(ChestLocal) { FIELDS(CumulativeTime, NumberGenerations, ProductAmount, State); }
DESCRIBE(BoosterLocal) { FIELDS(StartTime, LastProcess); }
DESCRIBE(TimerChangeLocal) { FIELDS(CumulativeTime); }
DESCRIBE(MixerLocal) {
  // Saves know these two maps only by the short keys, so a changed key would no longer match what
  // is already stored.
  FIELD(MixerItem).Named("1");
  FIELD(NeedItem).Named("2");
}

// The rules run once the fields marked to be read first are in. Visibility, InsideBubble and
// IsSpeedAd must be among them, because the rules use them; Lock must not, so that a stored value
// can replace the one the rules set.
DESCRIBE(MergeItemLocal) {
  FIELD(ItemType).ReadFirst();
  FIELD(InsideBubble).ReadFirst();
  FIELDS(Lock);
  FIELD(Visibility).ReadFirst();
  FIELD(CreateTime).ReadFirst();
  FIELDS(ReachingItemProduct, SelfReachingItemProduct, DisposableItemProduct, Chest, Booster, TimerChange,
         Mixer);
  FIELDS(PossibleBoard, Stored, FromStored);
  FIELD(IsSpeedAd).ReadFirst();
  AFTER_FIRST(ApplyRules);
}

MergeItemLocal::MergeItemLocal(Vestra::ItemType itemType, DateTime createTime, ItemVisibility visibility,
                               bool insideBubble, bool isLock, bool isSpeedAd)
    : ItemType(itemType),
      InsideBubble(insideBubble),
      Lock(isLock),
      Visibility(visibility),
      CreateTime(createTime),
      IsSpeedAd(isSpeedAd) {
  ApplyRules();
}

// Works in one direction: a visible item may still be locked, and an item in a bubble need not
// offer an ad. Later changes to the fields don't run it again.
void MergeItemLocal::ApplyRules() {
  if (Visibility != ItemVisibility::Visible) Lock = true;
  if (!InsideBubble) IsSpeedAd = false;
}

// Folds the 64 bits of the ticks into 32 and XORs in the count of each feature that exists. Ticks
// of 0x0000000500000003 give 3 ^ 5 = 6, and a chest that has yielded once makes it 7. Equal counts
// in two features cancel each other out.
int MergeItemLocal::RandomSeed() const {
  const std::int64_t ticks = CreateTimeTicks();
  auto seed = static_cast<std::uint32_t>(ticks) ^ static_cast<std::uint32_t>(ticks >> 32);
  const auto mixIn = [&seed](const auto& feature) {
    if (feature) seed ^= static_cast<std::uint32_t>(feature->NumberGenerations);
  };
  mixIn(ReachingItemProduct);
  mixIn(SelfReachingItemProduct);
  mixIn(DisposableItemProduct);
  mixIn(Chest);
  return static_cast<int>(seed);
}

ItemLocalInfo ItemLocalInfo::CreateDefault() { return {.CreateTime = DateTime::Now()}; }

Ptr<MergeItemLocal> MergeItemLocalFactory::Create(const ItemLocalInfo& info) {
  return New<MergeItemLocal>(info.Type, info.CreateTime, info.Visible, info.Bubble, info.IsLock,
                             info.SpeedAd);
}

Ptr<MergeItemLocal> MergeItemLocalFactory::CreateDefault(ItemType type) {
  ItemLocalInfo info = ItemLocalInfo::CreateDefault();
  info.Type = type;
  return Create(info);
}

// A null item is never normal, even when None asks for any kind, and it must be ruled out before
// its fields are read.
bool MergeItemLocalAssistant::IsNormal(const Ptr<MergeItemLocal>& item, ItemType target) {
  if (!item || (target != ItemType::None && target != item->ItemType)) return false;
  return !item->Lock && item->PossibleBoard && !item->InsideBubble &&
         item->Visibility == ItemVisibility::Visible;
}

// XOR makes the order of the two items irrelevant.
int MergeItemLocalAssistant::RandomSeedMerge(const MergeItemLocal& a, const MergeItemLocal& b) {
  return a.RandomSeed() ^ b.RandomSeed();
}

}  // namespace Vestra
