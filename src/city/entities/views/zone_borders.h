#pragma once

#include <vector>

#include "core/geometry/vector2i.h"
#include "platform/scenes/component.h"

// Areas around entities that are marked on the ground.
namespace Ostrel {

class Entity;

class ZoneBorder : public platform::Component {
 public:
  static void Describe(platform::Description<ZoneBorder>);

  void Add(const Entity& entity, int radius);  // its footprint and so many cells around; nothing for 0

 protected:
  // Along the outer edges of all areas together.
  void MakeOutline(std::string_view piece);

  std::vector<Vestra::IntRect> radiusBounds;

 private:
  platform::Vector3 upOffset{24, -12}, botOffset{-24, -12};  // from a cell's top to the middles of its edges
};

// How far the bonus of a decoration reaches.
class DecorBorderView final : public ZoneBorder {
 public:
  static constexpr std::string_view SE_PATH = "Prefabs/Map/decorBorder";
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Map/DecorBorderView";
  static void Describe(platform::Description<DecorBorderView>);

  void Init() { MakeOutline(SE_PATH); }
};

// Where a building may not stand.
class FrobiddenZoneView final : public ZoneBorder {
 public:
  static constexpr std::string_view SE_PATH = "Prefabs/Map/forbiddenBorder";
  static constexpr std::string_view PATH_PREFAB = "Prefabs/Map/ForbiddenZoneView";
  static void Describe(platform::Description<FrobiddenZoneView>);

  bool Init();  // false when there is nothing to show

 private:
  platform::Color fill;
};

}  // namespace Ostrel
