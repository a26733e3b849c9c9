#pragma once

#include <optional>
#include <string>
#include <vector>

#include "city/config/ground/expedition_data.h"
#include "core/constants/city_game.h"
#include "core/geometry/vector2i.h"
#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"

namespace platform {
class Texture;
}

namespace Ostrel {

class HighWayManager;
class LocationData;

// What lies under the entities of a location: its landscape, snow, river, wild flowers and highway.
class Background final : public platform::Component {
 public:
  static void Describe(platform::Description<Background>);

  platform::Rect Rect;  // of the world: the camera stays inside it
  platform::Ptr<Ostrel::HighWayManager> HighWayManager;

  platform::Task<> LoadNewLocation(platform::Ptr<LocationData> loc,
                                   std::optional<ExpeditionData> expeditionData);
  static platform::Rect RectOf(const LocationData& loc, const std::optional<ExpeditionData>& expeditionData);
  SurfaceType GetSurfaceTypeAtPoint(Vestra::Vector2i point) const;  // a pixel of the world

  void MakeHighWay();
  void MakeHighWayExtended(const std::string& loc, platform::SceneObject& parent, platform::Vector2 pivot,
                           std::optional<std::vector<Vestra::Vector2i>> availablePositions);
  void DestroyHighWay();

  // The ground of another location, for a window. It borrows the highway from the map.
  platform::SceneObject& LocationBuildingWindowLoadBackground(
      const std::string& loc, const platform::Vector3& pivot,
      std::vector<Vestra::Vector2i> availablePositions, Vestra::Callback<> handler);
  void CloseLocationBuildingWindow(platform::SceneObject& backgroundGo);

  // Whether the point lies within the box on that axis, and whether a corner of one box lies in the other.
  static bool InX(const platform::Rect& bound, platform::Vector2 point);
  static bool InY(const platform::Rect& bound, platform::Vector2 point);
  static bool In(const platform::Rect& bound1, const platform::Rect& bound2);

 private:
  void OnWake() override;
  void InstantiateBackground(const LocationData& location);
  void ShowSnow(const LocationData& location);
  void InstantiateDecals(platform::SceneObject& parent, const std::string& location);
  void InstantiateExpeditionRiver(const LocationData& location);
  SurfaceType GetMappedSurface(Vestra::Vector2i point) const;

  platform::Ptr<platform::Texture> surfaceTypeMap;
  platform::Ref<platform::SceneObject> decals, background, river;
};

}  // namespace Ostrel
