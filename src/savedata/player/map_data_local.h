#pragma once

#include <string>

#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

// The look that was chosen for an object of the lobby.
class ChangeableObjData final : public platform::Counted {
 public:
  static void Describe(platform::Description<ChangeableObjData>);
  ChangeableObjData() = default;
  ChangeableObjData(std::string dataKey, int imageIndex);  // chosen now

  std::string DataKey;
  int ImageIndex = 0;
  platform::DateTime SaveTime;

  bool IsDefault() const { return ImageIndex == -1; }
};

// One area of the lobby. Its objects are known by their index.
class MapSaveData final : public platform::Counted {
 public:
  static void Describe(platform::Description<MapSaveData>);
  MapSaveData() = default;
  explicit MapSaveData(std::string key) : key(std::move(key)) {}

  std::string key;
  platform::OrderedMap<int, bool> Get;  // on or off
  platform::OrderedMap<int, Record<ChangeableObjData>> ChangeableObjDatas;

  void AddData(int index, bool onOff) { Get[index] = onOff; }
  bool GetData(int index) const;
  void RemoveData(int index) { Get.erase(index); }
  void SetChangeable(int index, std::string dataKey, int imageIndex);
  void RemoveChangeable(int index) { ChangeableObjDatas.erase(index); }
  platform::Ref<ChangeableObjData> GetChangeable(int index) const { return Find(ChangeableObjDatas, index); }
};

// Further values of objects in the lobby, by name.
class MapAdditionalDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<MapAdditionalDataLocal>);

  platform::ReactiveMap<std::string, int> ETCDatas;

  bool CheckValue(const std::string& key, int value);  // stores 0 when there is none yet
  void SetValue(std::string key, int value) { ETCDatas.Set(std::move(key), value); }
};

// The areas of the lobby. Every change of an area is told as its replacement.
class MapDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<MapDataLocal>);

  platform::ReactiveMap<std::string, Record<MapSaveData>> MapSaveDatas;
  Record<MapAdditionalDataLocal> MapAdditionalData;

  Record<MapSaveData> GetMapSaveData(const std::string& key);  // made when it is missing
  void SetMapSaveData(const std::string& key, int index, bool onOff);
  void SetChangeable(const std::string& key, int index, std::string dataKey, int imageIndex);
  void RemoveChangeable(const std::string& key, int index);
  platform::Ref<ChangeableObjData> GetChangeable(const std::string& key, int index);
  bool CheckMapChanged(const std::string& key, int index, bool onOff) const;  // never
};

}  // namespace Vestra
