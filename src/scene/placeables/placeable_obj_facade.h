#pragma once

#include "lobby/map/placeable_child_facade.h"

namespace Vestra {

// Parts of a map area that are placed and taken away together, as when a quest restores a corner of the
// garden.
class PlaceableObjFacade final : public platform::Component {
 public:
  static void Describe(platform::Description<PlaceableObjFacade>);

  const std::vector<platform::Ref<PlaceableChildFacade>>& GetChildList() const { return placeableChildList; }
  bool CheckOnOff() const { return currentOnOff; }
  bool InitOnOff() const { return initOnOff; }
  int Index() const { return index; }

  void SetPlaceable(std::string_view areaName, bool onOff);              // at once
  platform::Task<> StartPlaceableAsync(bool onOff, bool isMin = false);  // part by part
  // Between two parts, in seconds. They all begin at once, whether the change is a short one or not.
  static constexpr float GetDelay(bool /*isMin*/, std::size_t /*count*/) { return 0; }

  // "12_Fence_After" is "Fence", and a part "Fence_After" is "Fence", too.
  static std::string RemoveNameAdditional(std::string_view name, bool isChild);

 private:
  void OnWake() override;

  int index = 0;                                                        // in its area
  std::vector<platform::Ref<PlaceableChildFacade>> placeableChildList;  // all, unless some are named
  bool currentOnOff = false;
  bool initOnOff = false;  // when the map is first built

  // Notes of those who lay out the map.
  bool IsOverwrite = false, forceOnOff = false;
  platform::Ref<PlaceableObjFacade> OverwriteTarget;
};

}  // namespace Vestra
