#pragma once

#include <deque>
#include <map>

#include "core/results/callback.h"
#include "lobby/map/map_area_facade.h"
#include "platform/loop/task.h"
#include "platform/stream/property.h"
#include "scene/placeables/placeable_content.h"

namespace Vestra {

class GDEQuestData;
class MapDownloadObj;
class RewardAdsSchedule;

// The garden: its areas, each as the save and the orders that were handed in have left it.
class MapController final : public platform::Component {
 public:
  static void Describe(platform::Description<MapController>);
  static inline platform::Ref<MapController> Instance;  // empty without the scene root
  static bool IsInitialized() { return Instance && Instance->isInitialized_; }

  static void LayOut(platform::SceneObject& sceneRoot);  // it is ready a frame later
  bool HasChangesToShow() const { return !unseenQuests_.empty(); }

  // --- Areas that are not part of the scene
  platform::Task<bool> Init_MapAreaAsync(std::string areaKey, Callback<float> onDownloadProgress = {});
  void Init_MapArea(const std::string& areaKey, bool fromObj);
  bool ContainsArea_Download(const std::string& areaKey);  // loads one of which nothing is missing
  void TestSpawn(std::string areaKey);
  void RemoveArea(std::string_view areaKey);
  void UpdateMapDownloadObj(std::string_view key = {}) const;  // of all loaded areas, or of this one

  // --- Looking things up. An area that is not loaded has nothing.
  bool ContainsArea(std::string_view areaKey) const { return mapAreaList.Contains(areaKey); }
  platform::Ref<platform::SceneObject> GetArea(std::string_view areaKey) const;
  const MapAreaList& GetAllAreaDataList() const { return mapAreaList; }
  const std::vector<std::string>& GetAllAreaList() const {
    return _allAreaList;
  }  // all that ever were loaded
  void AddAreaKey(std::string key);

  // Place -1 is the area as a whole.
  platform::Ref<platform::SceneObject> GetPlaceable(std::string_view areaKey, int index) const;
  bool GetPlaceableOnOff(std::string_view areaKey, int index) const;
  void SetAllPlaceables(bool onOff) const;
  // Saves it, too. placeableObjCount objects change together.
  platform::Task<> StartChangePlaceableAsync(std::string areaKey, int index, bool onOff,
                                             int placeableObjCount) const;

  platform::Ref<ChangeablePressInteractionObj> GetChangeable(std::string_view areaKey, int index) const;
  platform::Ref<platform::SceneObject> GetChangeableTransform(std::string_view areaKey, int index) const;
  void SetChangeableOff(std::string_view areaKey, int index) const;
  platform::Ref<ChangeableShowAppearEffect> GetChangeableShowAppearEffect(std::string_view areaKey,
                                                                          int index) const;

  // --- Where characters can stand
  using Positions = MapAreaFacade::CharacterPositions;
  platform::Ref<MapCharacterPos> GetMapCharPos(std::string_view area, int index) const;
  platform::Ref<MapCharacterPos> GetNearestMapCharPos(const platform::Vector3& pos,
                                                      const Positions& exceptPos = {});
  platform::Ref<MapCharacterPos> GetNearestMapCharPos(std::string_view areaName,
                                                      const platform::Vector3& pos) const;
  platform::Ref<MapCharacterPos> GetNearestMapCharPos_Character(const std::string& characterKey,
                                                                const platform::Vector3& pos,
                                                                const Positions& exceptPos = {});

  const AppearSettings& Settings() const { return settings; }
  const RewardAdsSchedule& RewardAds() const { return *rewardAds_; }

 private:
  void OnWake() override;
  platform::Task<> Init();
  static void Init_After220510();
  static void Restore(MapAreaFacade& area);
  static void SpawnQuestArrows(std::string_view areaKey);
  platform::Task<> ShowCompletedQuests();
  platform::Task<> ShowCompletedQuest(platform::Ref<GDEQuestData> row);
  void LeaveCamera();
  template <class Test>
  Positions PositionsOf(std::string_view characterKey, Test mayEnter) const;

  MapAreaList mapAreaList;
  platform::Ref<platform::SceneObject> mapParent;
  std::vector<platform::Ref<MapDownloadObj>> mapDownloadObjs;
  AppearSettings settings;

  platform::Ptr<RewardAdsSchedule> rewardAds_;
  std::vector<std::string> _allAreaList;
  Positions _allCharacterPosList;
  std::map<std::string, Positions> _charactersPosDict;
  std::deque<int> unseenQuests_;  // handed in since the player last looked at the garden
  bool leadsCamera_ = true;       // to each of them
  bool isInitialized_ = false;
};

}  // namespace Vestra
