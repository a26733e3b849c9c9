#pragma once

#include <vector>

#include "platform/loop/task.h"
#include "platform/object/enum.h"
#include "platform/object/math.h"
#include "platform/scenes/component.h"
#include "platform/stream/stream.h"

namespace Vestra {

class ChangeablePressInteractionObj;
class ChangeableShowAppearEffect;
class MapCameraPos;
class MapCharacterPos;
class PlaceableObjFacade;
class QuestDialogueOnObjVisible;
class RewardAdsInteractionObj;

struct MapAreaContent {
  static void Describe(platform::Description<MapAreaContent>);
  std::string name;            // in the save, in the orders and in the catalogue
  platform::Vector3 localPos;  // where it is put when it is loaded
};

// One corner of the garden. Orders and saves know its things by their places in these lists; a place beyond
// the end of a list means its last one.
class MapAreaFacade final : public platform::Component {
 public:
  static void Describe(platform::Description<MapAreaFacade>);

  const std::string& GetName() const { return mapAreaContainer.name; }
  void SetName(std::string name) { mapAreaContainer.name = std::move(name); }
  const platform::Vector3& GetPos() const { return mapAreaContainer.localPos; }
  void SetLocalPos();

  platform::Ref<PlaceableObjFacade> GetPlaceableItem(int index) const;
  void SetPlaceableItem(bool onOff, int index) const;  // at once
  // With its animation; placeableObjCount objects change together.
  platform::Task<> StartPlaceableItemAsync(bool onOff, int index, int placeableObjCount) const;

  platform::Ref<ChangeablePressInteractionObj> GetChangeableItem(int index) const;  // a place may be empty
  void SetChangeableItemOff(int index) const;
  platform::Ref<ChangeableShowAppearEffect> GetChangeableShowAppearEffect(int index) const;

  using CharacterPositions = std::vector<platform::Ref<MapCharacterPos>>;
  const CharacterPositions& GetAllCharacterPos() const { return mapCharacterPosList; }
  CharacterPositions GetAllCharacterPos(std::string_view characterKey) const;
  platform::Ref<MapCharacterPos> GetCharacterPos(int index) const;

  void StartShowAdsObj();  // never the same spot twice in a row

  std::vector<platform::Ref<PlaceableObjFacade>> placeableObjList;
  std::vector<platform::Ref<ChangeablePressInteractionObj>> changeableObjList;
  std::vector<platform::Ref<RewardAdsInteractionObj>> adsInteractionObjList;
  std::vector<platform::Ref<MapCameraPos>> mapCameraPosList;
  platform::Ref<platform::SceneObject> areaOpenObj;  // stands for the whole area

 private:
  void OnWake() override;

  MapAreaContent mapAreaContainer;
  CharacterPositions mapCharacterPosList;
  std::vector<platform::Ref<platform::SceneObject>> objAlwaysEnable;
  std::vector<platform::Ref<ChangeableShowAppearEffect>> changeableShowAppearEffects;
  platform::Ref<QuestDialogueOnObjVisible> questDialogueOnObjVisible;
  int randomAdsObj = -1;  // the spot that was shown last
};

// In the order in which they came. An area that was destroyed leaves an empty entry.
class MapAreaList {
 public:
  static void Describe(platform::Description<MapAreaList>);
  using Areas = std::vector<platform::Ref<MapAreaFacade>>;

  const Areas& Get() const { return _data; }
  auto begin() const { return _data.begin(); }
  auto end() const { return _data.end(); }
  int Count() const { return static_cast<int>(_data.size()); }
  platform::Ref<MapAreaFacade> operator[](std::string_view name) const;  // the first of that name, or none
  bool Contains(std::string_view name) const;
  std::vector<std::string> GetNames() const;

  void Add(MapAreaFacade& area) { _data.push_back(area); }
  bool Remove(const MapAreaFacade& area);
  bool Remove(std::string_view areaKey);  // all of that name
  void Clear() { _data.clear(); }

 private:
  Areas _data;
};

ENUM(MapObjType, RewardAds, BoosterPack);

// An object of the garden tells that something has happened to it.
struct MapObjInteraction {
  MapObjType targetStatus{};
  std::string data;

  static void Publish(MapObjType type, std::string data);
  static platform::Stream<MapObjInteraction> Receive(MapObjType type);
};

// For those who lay out an area.
class MapAreaFacadePart final : public platform::Component {
 public:
  static void Describe(platform::Description<MapAreaFacadePart>);
  void Test_InitIndexes();  // sorts the placeable objects below it by their distance from the start

 private:
  platform::Ref<platform::SceneObject> startPos;
};

}  // namespace Vestra
