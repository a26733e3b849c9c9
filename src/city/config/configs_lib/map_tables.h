#pragma once

#include "city/config/configs_lib/db_resource.h"

// The ground of the city: its locations, and what can be bought of it.
namespace ConfigsLib {

struct DbLocation {
  static void Describe(platform::Description<DbLocation>);

  std::string Id;
  int IdNum = 0;
  std::string LocKeyName;
  std::optional<int> Level, UnlockCost, QuestHolderOpen, ObjectUnlockBuildingMode;
  bool ComingSoon = false;
  std::vector<int> Quests;
  std::string NeedForBuildingLocKey, GoToLocKey;
  std::optional<int> RightWidth, LeftWidth, TopHeight, BottomHeight;  // in expansions
  bool IsExpedition = false;
  std::vector<int> ChestIds;
};
struct DbLocations : std::vector<DbLocation> {
  static constexpr ClientConfig Config{"locations.xml", "locations", "location"};
};

struct DbExpansions {
  static constexpr ClientConfig Config{"expansions.xml", "expansions"};
  static void Describe(platform::Description<DbExpansions>);

  // What the purchase of that number costs.
  struct DbExpansion {
    static void Describe(platform::Description<DbExpansion>);
    int Id = 0;
    int Cash = 0, Money = 0, Level = 0;
  };
  struct DbList {
    static void Describe(platform::Description<DbList>);
    std::vector<DbExpansion> Expansions;
  };
  struct DbExpansionLevel {
    static void Describe(platform::Description<DbExpansionLevel>);
    int LevelId = 0;
    int Cash = 0;
  };
  struct DbLevelList {
    static void Describe(platform::Description<DbLevelList>);
    std::vector<DbExpansionLevel> LevelConfig;
  };

  std::optional<DbList> Basic, Extra;
  std::optional<std::vector<int>> Exceptions;  // open from the start
  std::optional<DbLevelList> UnlockLevel;
};

// The group and location of one expansion of the map.
struct ExpansionData {
  static void Describe(platform::Description<ExpansionData>);
  int Id = 0;
  int Group = 0;
  std::string Location;
};

// The layout of the map.
struct DbMap {
  static constexpr ClientConfig Config{"map.json"};
  static void Describe(platform::Description<DbMap>);
  void LoadDb(std::string_view content);

  // Stretches of one line of cells: from Start to the Finish at the same place.
  struct LinePathData {
    static void Describe(platform::Description<LinePathData>);
    int Line = 0;
    std::vector<int> Start, Finish;
  };
  struct PathData {
    static void Describe(platform::Description<PathData>);
    std::string Location;
    std::vector<LinePathData> ClosePaths;
    std::optional<std::vector<LinePathData>> PartialPaths;
  };
  // Where an item lies.
  struct SpecPositonData {
    static void Describe(platform::Description<SpecPositonData>);
    int Id = 0;
    int X = 0, Y = 0;
    std::string Location;
  };

  // The ways of trains, cars and others.
  INNER_ENUM(VectorType, empty, defTrain, defSki, defSnowBoard, defCar, defWaterBike, valleyCar, valleyTrain,
             nagorCar, winterTrain);
  struct Vector2i {
    static void Describe(platform::Description<Vector2i>);
    int X = 0, Y = 0;
    bool operator==(const Vector2i&) const = default;
  };
  struct VectorData {
    static void Describe(platform::Description<VectorData>);
    VectorType Type = VectorType::empty;
    std::vector<Vector2i> Vectors;  // in units of the map
  };

  std::vector<ExpansionData> Expansions;
  std::vector<PathData> PathDatas;
  std::vector<SpecPositonData> SpecPositions;
  std::vector<VectorData> VectorDatas;
};

}  // namespace ConfigsLib
