#pragma once

#include "core/constants/items.h"
#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

class GDEFlowerBoardQuestData;

// One order for flowers. Its row gives ranges; where in them the order's values lie was drawn when it opened.
class DataFlowerBoard final : public platform::Counted {
 public:
  static void Describe(platform::Description<DataFlowerBoard>);
  DataFlowerBoard() = default;
  explicit DataFlowerBoard(int questID);

  int Index = 0;  // its slot, 0 to 8
  int QuestID = 0;
  bool IsComplete = false;
  platform::DateTime OpenTime;
  platform::DateTime NextQuestTime;  // when the slot may offer another one
  bool isAdsCoolTime = false;        // an ad replaces it, not diamonds
  float Rate = 0;
  ItemType RewardItemType = ItemType::None;  // the seed that it pays

  platform::Ref<GDEFlowerBoardQuestData> GetData() const;
  bool HasData() const { return static_cast<bool>(GetData()); }
  bool IsOver() const;  // its slot wants another one
  ItemType NeedItemType() const;
  int NeedItemCount() const;
  int RewardXP() const;
  int RewardCoin() const;
  int RewardSeed() const;
  int Cooltime() const;  // minutes
  int RefreshCost() const;
  int GetValue(const std::vector<int>& list) const;  // of [least, most]

  void SetAdsType(bool adsType) { isAdsCoolTime = adsType; }
  bool IsRefreshJewel() const { return !isAdsCoolTime; }
  int Complete();  // how many flowers were delivered
  bool CanComplete() const;
  int GetQuestEventPoints() const;
  int GetQuestPeriodicalEventPoints() const;
};

// The open orders, one for each slot.
class DataFlowerBoardList final {
 public:
  static void Describe(platform::Description<DataFlowerBoardList>);

  using Orders = platform::ReactiveList<platform::Ptr<DataFlowerBoard>>;
  const Orders& Get() const { return orders_; }
  platform::Ptr<DataFlowerBoard> operator[](int index) const;  // none in an empty slot
  void Set(int index, platform::Ptr<DataFlowerBoard> value);
  void Add(platform::Ptr<DataFlowerBoard> data) { orders_.Add(std::move(data)); }
  void Clear() { orders_.Clear(); }
  template <class Match>
  platform::Ptr<DataFlowerBoard> Find(Match match) const {
    for (const auto& order : orders_) {
      if (match(*order)) return order;
    }
    return nullptr;
  }
  bool Contains(int index) const { return static_cast<bool>((*this)[index]); }
  int Count() const { return static_cast<int>(orders_.Size()); }

 private:
  Orders orders_;
};

// The board of orders for flowers.
class FlowerBoardQuestLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<FlowerBoardQuestLocal>);

  ObscuredIntReactiveProperty Level{1};
  ObscuredIntReactiveProperty SendCount;  // flowers delivered since the board began anew
  platform::Property<bool> IsNew;         // it has begun anew and nobody has looked yet
  platform::Property<int> OpenType;
  platform::DateTime CompleteTime;
  DataFlowerBoardList Opened;
  int PlayCount = 0;
  platform::DateTime AdsSeenLatestTime;  // when the present period for ads began
  int AdsSeenCount = 0;

  void SetOpenedQuest(int index, int questId, float rate);  // the rate is always drawn
  void CompleteQuest(int index);
  void SetOpenType(int value);
  int GetCurrentAdsQuests() const;
  int GetCurrentAdsQuests(int index) const;  // or far too many, when the slot's group has its share
  bool CanSeeAds() const;
  void AddAdsCount();
  void ResetAdsTime();

 private:
  bool IsAdsPeriodOver() const;
};

}  // namespace Vestra
