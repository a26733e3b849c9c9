#pragma once

#include <unordered_map>

#include "city/map/ground/ground_parts.h"

namespace Ostrel {

class Entity;

// Wild flowers. They go when something is put on one of their cells.
class Decals final : public platform::Component, public IGroundPart {
 public:
  struct DecalObjectList {
    static void Describe(platform::Description<DecalObjectList>);
    std::vector<platform::Ref<platform::SceneObject>> Decals;
  };
  static void Describe(platform::Description<Decals>);

  // Array cells, and what grows on each. One flower may cover several.
  void SetData(std::vector<Vestra::Vector2i> cells, std::vector<DecalObjectList> lists);
  void Lay(std::string_view location) override;  // sows some on each expansion

 private:
  void OnWake() override;
  void OnEntityPlaced(Entity& entity, Vestra::Vector2i cell);

  std::vector<Vestra::Vector2i> positions;
  std::vector<DecalObjectList> decals;
  std::vector<std::string> pictures;  // of the location
  int perExpansion = 0;

  std::unordered_multimap<Vestra::Vector2i, platform::Ref<platform::SceneObject>> decalsMap;
};

}  // namespace Ostrel
