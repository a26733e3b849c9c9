/*
 * Hands out views for moving objects and makes a new one when none in the list is free for the
 * asked type. The type decides the prefab: a row of pictures for trains, an animated model for
 * skiers and water bikes, a single picture for the rest. Pictures are loaded once, when the view
 * is made, so the list grows to the largest number of views in use together.
 */
#include "city/map/moving_objects/moving_objects_pull.h"

#include "city/map/map.h"
#include "city/map/moving_objects/moving_object_views.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr std::string_view PATH_BASE = "Prefabs/Map/MovingObjects/";
constexpr std::string_view SPRITE_BASE = "Sprite/Map/MovingObjects/";

struct PictureSet {
  std::string_view subFolder;
  int count;

  // Numbers are padded to two digits: number 3 of kCars gives
  // "Sprite/Map/MovingObjects/Cars/cars_x2_03".
  std::string Numbered(int number) const { return Format("{}{}{:02}", SPRITE_BASE, subFolder, number); }
  std::string Any() const { return Numbered(RandomInt(1, count + 1)); }
  std::vector<std::string> All() const {
    std::vector<std::string> all;
    for (int number = 1; number <= count; ++number) all.push_back(Numbered(number));
    return all;
  }
};
constexpr PictureSet kCars{"Cars/cars_x2_", 8}, kTrain{"Train/train_x2_", 3},
    kWaterBikes{"WaterBike/WaterBike_x2_", 4}, kSkiers{"Ski/Ski_x2_", 2};

template <class View>
View& MakeEmptyView(std::string_view name) {
  return *ResourcesManagerExt::InstantiatePrefab<View>(*ResourcesManager::Instance,
                                                       Format("{}{}", PATH_BASE, name), TheMap().Units.Get());
}

MObjectBehaviour& MakeView(VectorType type) {
  using enum VectorType;
  if (type == defTrain || type == valleyTrain || type == winterTrain) {
    auto& train = MakeEmptyView<MObjectBehaviourMulti>("BehaviourMutil");
    // A train takes its whole set in order, whereas the other kinds pick one of theirs at random.
    train.LoadPicture(kTrain.All());
    return train;
  }
  if (type == defSki || type == defWaterBike) {
    auto& model = MakeEmptyView<MObjectBehaviourAnimation>("BehaviourAnim");
    model.PreLoadPictures((type == defSki ? kSkiers : kWaterBikes).Any());
    return model;
  }
  auto& car = MakeEmptyView<MObjectBehaviourSingle>("BehaviourSingle");
  car.LoadPicture(kCars.Any());
  return car;
}

}  // namespace

MObjectBehaviour& MovingObjectsPull::GetBehaviour(VectorType type) {
  for (const Ref<MObjectBehaviour>& view : listOfObjects) {
    // An empty entry is passed over and stays in the list.
    if (view && view->IsFreeFor(type)) return *view;
  }
  return *listOfObjects.emplace_back(MakeView(type));
}

}  // namespace Ostrel
