/*
 * Keeps the state of the lobby's areas: which objects are on and which look they have. The setters
 * of MapDataLocal fetch or make the area, change it in place and store it again under its key,
 * which is what tells listeners. Changing a MapSaveData directly skips that notice.
 */
#include "savedata/player/map_data_local.h"

#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

DESCRIBE(ChangeableObjData) { FIELDS(DataKey, ImageIndex, SaveTime); }
DESCRIBE(MapSaveData) { FIELDS(key, Get, ChangeableObjDatas); }
DESCRIBE(MapAdditionalDataLocal) { FIELDS(ETCDatas); }
DESCRIBE(MapDataLocal) { FIELDS(MapSaveDatas, MapAdditionalData); }

ChangeableObjData::ChangeableObjData(std::string dataKey, int imageIndex)
    : DataKey(std::move(dataKey)), ImageIndex(imageIndex), SaveTime(AppUtils::GetGameTime()) {}

bool MapSaveData::GetData(int index) const {
  // Uses find, so asking does not add an entry; an unknown index reads as off.
  const auto found = Get.find(index);
  return found != Get.end() && found->second;
}

void MapSaveData::SetChangeable(int index, std::string dataKey, int imageIndex) {
  ChangeableObjDatas[index] = Record(New<ChangeableObjData>(std::move(dataKey), imageIndex));
}

bool MapAdditionalDataLocal::CheckValue(const std::string& key, int value) {
  // The entry made here stays, so a first check against 0 is true and leaves the key behind.
  if (!ETCDatas.Contains(key)) ETCDatas.Set(key, 0);
  return *ETCDatas.Find(key) == value;
}

Record<MapSaveData> MapDataLocal::GetMapSaveData(const std::string& key) {
  if (const auto* area = MapSaveDatas.Find(key)) return *area;
  const Record area(New<MapSaveData>(key));
  // A new area is stored at once, so that later calls share the same record.
  MapSaveDatas.Set(key, area);
  return area;
}

void MapDataLocal::SetMapSaveData(const std::string& key, int index, bool onOff) {
  const auto area = GetMapSaveData(key);
  area->AddData(index, onOff);
  // The area is already changed; setting it again is needed for the map to report a replacement.
  MapSaveDatas.Set(key, area);
}

void MapDataLocal::SetChangeable(const std::string& key, int index, std::string dataKey, int imageIndex) {
  const auto area = GetMapSaveData(key);
  area->SetChangeable(index, std::move(dataKey), imageIndex);
  MapSaveDatas.Set(key, area);
}

void MapDataLocal::RemoveChangeable(const std::string& key, int index) {
  const auto area = GetMapSaveData(key);
  area->RemoveChangeable(index);
  MapSaveDatas.Set(key, area);
}

Ref<ChangeableObjData> MapDataLocal::GetChangeable(const std::string& key, int index) {
  // Asking about an unknown area creates it, which is why this method is not const.
  return GetMapSaveData(key)->GetChangeable(index);
}

bool MapDataLocal::CheckMapChanged(const std::string&, int, bool) const { return false; }

}  // namespace Vestra
