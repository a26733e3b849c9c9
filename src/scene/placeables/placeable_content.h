#pragma once

#include <string>
#include <vector>

#include "platform/object/enum.h"
#include "platform/object/math.h"
#include "ui/sound/sounds.h"

// How the things on the lobby's map come and go, as the map's content says it for each.
namespace Vestra {

ENUM(PlaceableSetterType, UpToDown = 1, Scale, ScaleUp, DownToUp, Animation, CutOffFromUp, CutOffFromDown,
     CutOffFromLeft, CutOffFromRight, Effect, Fade, Immediate, ScaleYoyo);

ENUM(PlaceableItemType, Grass = 1, Tree, Stone, Rock, Water, Tile, Light, Machine, Dust, Flower, Leaves,
     Branches, Bushes, FallenTrees, Soil);

// Particles beside it.
struct EffectSpawnType {
  static void Describe(platform::Description<EffectSpawnType>);

  float delay = 0.47f;
  bool isFront = true;       // before the object, else behind it
  bool isFollowing = false;  // moves along with the object
  std::string effectKey;     // empty: none
  platform::Vector3 localPos;
  float scaleValue = 1;
};

struct PlaceableChildContent {
  static void Describe(platform::Description<PlaceableChildContent>);

  PlaceableSetterType placeableAppearType{};
  PlaceableSetterType placeableDisappearType{};
  PlaceableItemType placeableItemType{};
  LobbySFX playSound{};       // when it appears
  bool effectCustom = false;  // a note of those who lay out the map
  bool orderCustom = false;   // the sprites of a placeable child keep the order in which they are drawn
  std::vector<EffectSpawnType> appearEffectList{1};
  std::vector<EffectSpawnType> disappearEffectList{1};
};

// Ways in units of the map, times in seconds.
struct AppearSettings {
  static void Describe(platform::Description<AppearSettings>);

  float appearOrderY = 1.5f;         // how far it drops or rises
  float appearOrderY_Repeat = 0.1f;  // how high it hops at the end
  float appearFadeTime = 0.2f;
  float appearScaleTime = 0.8f;
  float appearMoveTime = 0.5f;
  float appearCutOffTime = 0.7f;

  // It goes in two steps: smaller, then larger while it fades away.
  float disappearOrderY = 1.5f;
  float disappearScaleValue_Smaller = 0.5f;
  float disappearScaleTime_Smaller = 0.4f;
  float disappearScaleValue_Larger = 1.5f;
  float disappearScaleTime_Larger = 0.6f;
  float disappearFadeTime = 0.6f;
  float disappearCutOffTime = 0.7f;

  // Pauses between the parts of one thing, which all come at once today.
  float childPlaceableWaitTimeMinForce = 0.01f;
  float childPlaceableWaitTimeMin = 0.05f;
  float childPlaceableWaitTimeMax = 0.25f;
};

}  // namespace Vestra
