#pragma once

#include "city/map/expansions/expansions.h"
#include "city/map/files/default_map_data.h"

namespace platform {
class Renderer;
}

namespace Ostrel {

// Shows one entity of a location's file while that is being worked on.
class EditorEntity final : public platform::Component {
 public:
  static void Describe(platform::Description<EditorEntity>);

  DefaultMapData::MapEntityData Data;
  platform::Vector3 Offset;  // of its object from the corner of its cell
  Vestra::Callback<DefaultMapData::MapEntityData> OnEntityDestroy;

  // Each writes what it has found into the map.
  void Attach(const DefaultMapData::MapEntityData& entityData, DefaultMapData& mapData);
  void CheckValid(DefaultMapData& mapData);      // it turns red where it may not stand
  void UpdatePosition(DefaultMapData& mapData);  // it snaps to the nearest cell
  void UpdateSorting(std::string_view loc);
  void Remove() { std::exchange(OnEntityDestroy, {})(Data); }

 private:
  platform::Ref<platform::Renderer> MeshRenderer;
};

// One expansion, as those tools list it.
struct ExpansionsData {
  ExpansionsData(int id, Expansions::ExpansionType type, bool extraData, int cash, int money, int level);

  std::string Location;
  int Id;
  bool Extra;
  int Cash, Money, Level;
  Expansions::ExpansionType Type;
  platform::Vector2 LogicPos;  // in whole squares
};

// Named places of a location's template.
class LocationPrefabHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<LocationPrefabHelper>);

  std::vector<std::string> namesList;
  std::vector<platform::Rect> vectorsList;
};

}  // namespace Ostrel
