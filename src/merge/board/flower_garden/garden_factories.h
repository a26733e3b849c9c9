#pragma once

#include <optional>

#include "core/constants/items.h"
#include "platform/container/container.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"

namespace Vestra {

class FlowerGardenFactoryLocal;
class UserData;

// A factory beside the flower garden's board. It asks for two items, works on them by the clock, and then
// holds up to three bags of seeds; when these are taken it asks anew.
class FlowerGardenFactoryContent final : public platform::Counted {
 public:
  static constexpr int InvalidJewel = 0;
  explicit FlowerGardenFactoryContent(FlowerGardenFactoryLocal& saved);
  void Process();

  static int GetOpenJewel() { return 80; }
  const platform::Property<bool>& IsOpen() const;
  bool TryOpen();

  const platform::ReactiveList<ItemType>& QuestItems() const;
  platform::Property<bool> PossibleQuest;  // it is open and idle
  int NumberProgress() const;
  void Complete();  // the items were handed in

  platform::Property<int> ObservableRemainTime;  // seconds
  platform::Property<bool> InProduction;
  platform::Property<int> TimeSkipJewel;
  bool TrySpeedUp();

  const platform::Property<int>& ObservableProductAmount() const;
  std::optional<ItemType> TabProduct();  // the caller finds room for it

 private:
  bool IsWorking() const;
  void ProductComplete();
  void DrawQuest();

  const platform::Ref<FlowerGardenFactoryLocal> saved_;
};

// The factories, while the flower garden is shown.
class FlowerGardenFactoryContentController final : public platform::Implements<platform::IFixedStep> {
 public:
  void Init();
  void Clear() { factories_.Clear(); }
  // Those that are made from now on for this place.
  platform::Stream<platform::Ref<FlowerGardenFactoryContent>> ObservableGetContainer(int index) const;
  void FixedStep(float) override;

 private:
  platform::Need<UserData> userData_;
  platform::ReactiveList<platform::Ptr<FlowerGardenFactoryContent>> factories_;
};

}  // namespace Vestra
