#pragma once

#include <unordered_map>
#include <vector>

#include "city/entities/rendering/cullable.h"
#include "city/map/map_utils.h"
#include "platform/object/counted.h"

namespace Ostrel {

class Entity;

// Hides what the camera does not see. Things are filed in large squares, so that a move of the camera visits
// only the squares that come into view or leave it.
class Culling final : public platform::Counted {
 public:
  static constexpr int CullingTileSize = 256;

  Culling();  // for the ground and the camera as they are now
  void Dispose() { Untie(); }

  // Each is told at once whether it is seen. One without bounds is not taken.
  void AddToCulling(platform::Ref<ICullable> cullable);
  bool RemoveFromCulling(const platform::Ref<ICullable>& cullable);  // whether it was there
  // Its bounds have changed. With the check, only if it is known here.
  void UpdateCulling(platform::Ref<ICullable> cullable, bool check);

  void Drag();  // the camera has moved or zoomed
  bool CheckIsInVision(const Entity& entity) const;
  bool CheckIsInVision(const ICullable& cullable) const;

 private:
  struct Filed {
    platform::Ref<ICullable> cullable;
    Vestra::IntRect squares;
  };

  Vestra::IntRect GetMinMax() const;
  Vestra::IntRect GetBaseMinMax(const MinMax& bounds) const;
  std::vector<const ICullable*>& At(Vestra::Vector2i square);
  bool Forget(const ICullable* cullable);
  void Tell(const std::vector<const ICullable*>& concerned);
  void SetVisible(bool value);

  platform::Vector2 corner_;  // of the first square: the upper left one
  int culledMapWidth, culledMapHeight;
  std::vector<std::vector<const ICullable*>> culledMap;
  std::unordered_map<const ICullable*, Filed> cullables;
  Vestra::IntRect view_;
  bool visible = true;  // not while a window shows a still of the map
};

}  // namespace Ostrel
