#pragma once

#include "city/map/expeditions/cell_search.h"
#include "platform/object/counted.h"

namespace platform {
class SpriteRenderer;
}

namespace Ostrel {

class Entity;

bool IsStaticDecor(const Entity& entity);  // a landmark: seen from afar, and never cleared

// Covers the unknown with square clouds. What stands under them is not seen, or near the known only dimly.
class ExpeditionCloudsManager final : public platform::Counted {
 public:
  using Entities = std::vector<platform::Ref<Entity>>;

  ExpeditionCloudsManager(int mapSize, int indent);
  void ShowClouds(CellArray<bool> clouded, const Entities& opened, const Entities& nearest,
                  const CellList& riverTiles);
  void UpdateClouds(const Entities& newOpened, const Entities& nearest, const CellList& newOpenedTiles);
  void Dispose();

 private:
  struct Cloud final : platform::Counted {
    platform::Ref<platform::SpriteRenderer> picture;
    Vestra::IntRect cells;
  };

  platform::Ptr<Cloud> FitCloud(Vestra::Vector2i corner, int largestSize);  // none when no cell needs one
  void RemoveClouds(const CellList& tiles);

  int indent;
  CellArray<bool> cloudsMap;
  CellArray<platform::Ptr<Cloud>> cloudsByPosition;
};

}  // namespace Ostrel
