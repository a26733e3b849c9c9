#include "lobby/map/map_area_facade.h"

#include "lobby/map/camera/map_positions.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/flower_garden_objects.h"
#include "lobby/map/conditions/visible_objects.h"
#include "lobby/map/interactions/reward_ads.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/broker.h"
#include "scene/chance.h"
#include "scene/game_log.h"
#include "scene/placeables/placeable_obj_facade.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MapAreaContent) { FIELDS(name, localPos); }
DESCRIBE(MapAreaFacade) {
  BASE(Component);
  FIELDS(mapAreaContainer, placeableObjList, changeableObjList, adsInteractionObjList, areaOpenObj);
  FIELDS(mapCameraPosList, mapCharacterPosList, objAlwaysEnable, changeableShowAppearEffects,
         questDialogueOnObjVisible);
  OPERATIONS(SetLocalPos);
}
DESCRIBE(MapAreaList) { FIELDS(_data); }
DESCRIBE(MapAreaFacadePart) {
  BASE(Component);
  FIELDS(startPos);
  OPERATIONS(Test_InitIndexes);
}

template <class T>
static Ref<T> AtOrLast(const std::vector<Ref<T>>& list, int index) {
  if (list.empty() || index < 0) return {};
  return list[std::min<std::size_t>(index, list.size() - 1)];
}

// --- An area

void MapAreaFacade::OnWake() {
  for (const Ref<SceneObject>& object : objAlwaysEnable) {
    if (object) object->SetActive(true);
  }
}

void MapAreaFacade::SetLocalPos() { mapAreaContainer.localPos = Object().LocalPosition(); }

Ref<PlaceableObjFacade> MapAreaFacade::GetPlaceableItem(int index) const {
  return AtOrLast(placeableObjList, index);
}

void MapAreaFacade::SetPlaceableItem(bool onOff, int index) const {
  if (const auto placeable = GetPlaceableItem(index)) placeable->SetPlaceable(GetName(), onOff);
}

Task<> MapAreaFacade::StartPlaceableItemAsync(bool onOff, int index, int placeableObjCount) const {
  if (index == -1) co_return;
  if (index >= std::ssize(placeableObjList))
    AppUtils::Error(Format("StartPlaceableItemAsync 索引很大 {}<={}", placeableObjList.size(), index));
  if (const auto placeable = GetPlaceableItem(index))
    co_await placeable->StartPlaceableAsync(onOff, placeableObjCount > 4);
}

Ref<ChangeablePressInteractionObj> MapAreaFacade::GetChangeableItem(int index) const {
  return AtOrLast(changeableObjList, index);
}

void MapAreaFacade::SetChangeableItemOff(int index) const {
  if (const auto changeable = GetChangeableItem(index)) changeable->SetChangeableItemOff();
}

Ref<ChangeableShowAppearEffect> MapAreaFacade::GetChangeableShowAppearEffect(int index) const {
  return AtOrLast(changeableShowAppearEffects, index);
}

MapAreaFacade::CharacterPositions MapAreaFacade::GetAllCharacterPos(std::string_view characterKey) const {
  CharacterPositions positions = mapCharacterPosList;
  std::erase_if(positions, [&](const auto& place) { return !place || !place->IsCharPos(characterKey); });
  return positions;
}

Ref<MapCharacterPos> MapAreaFacade::GetCharacterPos(int index) const {
  if (mapCharacterPosList.empty()) AppUtils::Error(Format("MapCharacterPos 缺乏位置 {}", index));
  return AtOrLast(mapCharacterPosList, index);
}

void MapAreaFacade::StartShowAdsObj() {
  std::vector<int> excluded;
  if (randomAdsObj >= 0) excluded.push_back(randomAdsObj);
  if (excluded.size() == adsInteractionObjList.size())
    return AppUtils::Error(GetName() + " 区域只有 1 个广告位置");
  randomAdsObj = AppUtils::GetNewIndex(static_cast<int>(adsInteractionObjList.size()), excluded);
  adsInteractionObjList[randomAdsObj]->StartShow();
  AppUtils::Log(Format("MapInteraction RewardAds 展示广告: {} _ {}", GetName(), randomAdsObj));
}

// --- All of them

Ref<MapAreaFacade> MapAreaList::operator[](std::string_view name) const {
  const auto found = std::ranges::find_if(_data, [&](const auto& a) { return a && a->GetName() == name; });
  return found == _data.end() ? nullptr : *found;
}

bool MapAreaList::Contains(std::string_view name) const { return static_cast<bool>((*this)[name]); }

std::vector<std::string> MapAreaList::GetNames() const {
  std::vector<std::string> names;
  for (const Ref<MapAreaFacade>& area : _data) names.push_back(area ? area->GetName() : "");
  return names;
}

bool MapAreaList::Remove(const MapAreaFacade& area) {
  return std::erase_if(_data, [&](const auto& listed) { return listed.Get() == &area; }) > 0;
}

bool MapAreaList::Remove(std::string_view areaKey) {
  return std::erase_if(_data, [&](const auto& area) { return area && area->GetName() == areaKey; }) > 0;
}

void MapObjInteraction::Publish(MapObjType type, std::string data) {
  platform::Publish(MapObjInteraction{type, std::move(data)});
}

Stream<MapObjInteraction> MapObjInteraction::Receive(MapObjType type) {
  return platform::Receive<MapObjInteraction>().Filter(
      [type](const MapObjInteraction& message) { return message.targetStatus == type; });
}

void MapAreaFacadePart::Test_InitIndexes() {
  auto placeables = Object().FindAllBelow<PlaceableObjFacade>(Inactive::Include);
  std::ranges::stable_sort(placeables, {}, [&](const auto& placeable) {
    return Distance(placeable->Object().Position().XY(), startPos->Position().XY());
  });
  for (const auto& placeable : placeables) placeable->Object().MoveLast();
}

}  // namespace Vestra
