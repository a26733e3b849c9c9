#include "lobby/map/map_controller.h"

#include "app/downloads/addressable_controller.h"
#include "core/collections/sequences.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/camera/map_positions.h"
#include "lobby/map/camera/pan_and_zoom_extension.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/changeables/flower_garden_objects.h"
#include "lobby/map/changeables/lobby_object_controller.h"
#include "lobby/map/characters/character_manager.h"
#include "lobby/map/interactions/map_download_obj.h"
#include "lobby/map/interactions/reward_ads.h"
#include "lobby/map/marks/quest_arrow_controller.h"
#include "merge/board/board_messages.h"
#include "platform/object/described.h"
#include "platform/scenes/pool.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/quest_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/reward_data.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/quests.h"
#include "scene/game_log.h"
#include "scene/game_time.h"
#include "scene/helpers/collections.h"
#include "scene/placeables/placeable_obj_facade.h"
#include "ui/title/title_views.h"

namespace Vestra {

using namespace platform;

DESCRIBE(MapController) {
  BASE(Component);
  FIELDS(mapAreaList, mapParent, mapDownloadObjs, settings);
  OPERATIONS(TestSpawn, SetAllPlaceables);
}

namespace {

// What an order switches on and off in its area.
std::vector<std::pair<int, bool>> ChangesOf(const GDEQuestData& row) {
  std::vector<std::pair<int, bool>> changes;
  const auto& states = row.CompleteObjOnOff;
  for (std::size_t i = 0; i < row.CompleteObjIndexes.size(); ++i) {
    if (row.CompleteObjIndexes[i] == -1) continue;
    if (states.empty()) {
      AppUtils::Error(Format("Quest {} does not say whether its objects come or go", row.Id));
      break;
    }
    changes.emplace_back(row.CompleteObjIndexes[i], states[i < states.size() ? i : 0]);
  }
  return changes;
}

void RestorePlaceables(const MapAreaFacade& area) {
  for (int index = 0; const auto& placeable : area.placeableObjList) {
    if (placeable) {
      area.SetPlaceableItem(placeable->CheckOnOff(), index);
    } else {
      AppUtils::Error(Format("placeableObj is null! {}, {}", area.GetName(), index));
    }
    ++index;
  }
}

void ApplyCompletedQuests(const MapAreaFacade& area) {
  for (const int id : TheSave().Quest->Completed) {
    const auto row = QuestData::GetData(id);
    if (!row || row->CompleteAreaKey != area.GetName()) continue;
    for (const auto& [index, onOff] : ChangesOf(*row)) {
      area.SetPlaceableItem(onOff, index);
      TheSave().MapData->SetMapSaveData(area.GetName(), index, onOff);
    }
  }
}

void RestoreLooks(const MapAreaFacade& area) {
  for (int index = 0; index < std::ssize(area.changeableObjList); ++index) {
    const auto changeable = area.changeableObjList[index];
    if (!changeable) continue;
    if (const auto choice = TheSave().MapData->GetMapSaveData(area.GetName())->GetChangeable(index)) {
      changeable->TryChange(*choice, false);
    } else {
      changeable->Rollback(true);
    }
  }
}

Ref<MapCharacterPos> Nearest(MapController::Positions candidates, const Vector3& pos,
                             const MapController::Positions& exceptPos) {
  std::erase_if(candidates, [&](const auto& place) { return !place || Contains(exceptPos, place); });
  const auto nearest = std::ranges::min_element(
      candidates, {}, [&](const auto& place) { return Distance(place->GetPos().XY(), pos.XY()); });
  return nearest == candidates.end() ? nullptr : *nearest;
}

bool HasVisited(const std::string& areaKey) { return TheSave().MapData->MapSaveDatas.Contains(areaKey); }

bool MayEnter(const GDECharacterData& character, const std::string& areaKey) {
  const auto& areas = character.MovableAreas;
  if (areas.empty()) return true;
  const auto place = static_cast<std::size_t>(std::ranges::find(areas, areaKey) - areas.begin());
  if (place == areas.size()) return false;
  const auto& conditions = character.MovableAreasClearCondition;
  const bool mustBeVisited = place < conditions.size() && conditions[place] == 1;
  return !mustBeVisited || !UserData::Instance || HasVisited(areaKey);
}

}  // namespace

// --- The start

void MapController::LayOut(SceneObject& sceneRoot) {
  Instantiate(*Template::Load("SceneGame/Garden/Garden"), &sceneRoot).SetName("Garden");
  Instance->Init().OwnedBy(Instance);
}

void MapController::OnWake() {
  Instance = *this;
  rewardAds_ = New<RewardAdsSchedule>(*this);
  for (const Ref<MapAreaFacade>& area : mapAreaList) {
    if (area) AddAreaKey(area->GetName());
  }
}

Task<> MapController::Init() {
  co_await NextFrame();
  co_await UserData::WaitUntilInstance();
  rewardAds_->Init_InteractionAsync().OwnedBy(this);
  Init_After220510();
  for (const Ref<MapAreaFacade>& area : mapAreaList) {
    if (area) Restore(*area);
  }
  isInitialized_ = true;
  if (StartGameCanvas::Instance) StartGameCanvas::Instance->TryDestroy();

  TheSave().Quest->Completed.Additions().Subscribe(this, [this](const ListChange<int>& added) {
    unseenQuests_.push_back(added.value);
    leadsCamera_ = true;
  });
  const Ref<CameraController> eye = CameraController::Instance;
  eye->IsGardenShown.Subscribe(this, [this] { leadsCamera_ = true; });
  eye->Extension()->OnTouched.Add(this, &MapController::LeaveCamera);
  ShowCompletedQuests().OwnedBy(this);
}

// Two passes were once sold for longer than their events ran. Who bought one gets all its rewards.
void MapController::Init_After220510() {
  for (const LobbyEvent event : {LobbyEvent::Easter_0, LobbyEvent::Spring_0}) {
    const auto saved = TheSave().LobbyEventLocal->GetLobbyEventData(NameOf(event));
    const auto row = GDEDataManager::Get<GDELobbyEventData>(NameOf(event));
    if (!saved || !row || !saved->IsVip.Get().value_or(false)) continue;
    const DateTime shopEnd = row->GetShopEndDate();
    if (shopEnd >= AppUtils::GetGameTime() || saved->EventEndTime <= shopEnd) continue;
    for (const RewardData& reward : LobbyEventController::Instance->AcceptEveryRewards(event)) {
      if (reward.RewardType == RewardType::LobbyItem)
        LobbyObjectController::Instance->StartChange(reward.LobbyItem);
    }
  }
}

void MapController::Restore(MapAreaFacade& area) {
  RestorePlaceables(area);
  ApplyCompletedQuests(area);
  RestoreLooks(area);
}

// --- What an order does, it does before the player's eyes.

Task<> MapController::ShowCompletedQuests() {
  for (;;) {
    co_await Until([&] { return HasChangesToShow() && CameraController::IsGardenInFront(); });
    co_await ShowCompletedQuest(QuestData::GetData(unseenQuests_.front()));
    unseenQuests_.pop_front();
  }
}

// Whoever touches the garden meanwhile looks around by himself: the rest comes without the camera.
void MapController::LeaveCamera() {
  if (!HasChangesToShow() || !std::exchange(leadsCamera_, false)) return;
  const Ref<CameraController> eye = CameraController::Instance;
  eye->MoveTo(eye->Camera().Object());
}

Task<> MapController::ShowCompletedQuest(Ref<GDEQuestData> row) {
  if (!row || !ContainsArea(row->CompleteAreaKey)) co_return;
  const std::string area = row->CompleteAreaKey;
  const auto changes = ChangesOf(*row);
  if (changes.empty()) co_return;
  // Who has much to catch up on is not kept waiting for each piece.
  const bool isInHurry = unseenQuests_.size() > 4;
  if (leadsCamera_) CameraController::Instance->MoveTo(GetPlaceable(area, changes.back().first));
  co_await Seconds(isInHurry ? 0.3f : 0.9f);
  for (const auto& [index, onOff] : changes) {
    co_await Until(&CameraController::IsGardenInFront);
    co_await StartChangePlaceableAsync(area, index, onOff, static_cast<int>(changes.size()));
  }
  co_await Seconds(isInHurry ? 0.2f : 1.1f);
}

// --- Areas that are not part of the scene

Task<bool> MapController::Init_MapAreaAsync(std::string areaKey, Callback<float> onDownloadProgress) {
  const Ref<AddressableController> content = AddressableController::Instance;
  if (!co_await content->DownloadResources({areaKey, content->GetAtlasDownloadKey(areaKey)}, {},
                                           std::move(onDownloadProgress))) {
    AppUtils::Error(areaKey + " 区域可寻址下载失败!");
    co_return false;
  }
  Init_MapArea(areaKey, false);
  co_return ContainsArea(areaKey);
}

void MapController::Init_MapArea(const std::string& areaKey, bool fromObj) {
  const Ptr<Template> original = AddressableController::Instance->LoadAsset<Template>(areaKey);
  const Ref<MapAreaFacade> stored = original ? original->Root().Find<MapAreaFacade>() : nullptr;
  if (!stored) return AppUtils::Error(areaKey + " 无法运用区域可寻址!");
  MapAreaFacade& area = TakeCopy(*stored, mapParent.Get());
  area.Object().SetLocalPosition(area.GetPos());
  Restore(area);
  mapAreaList.Add(area);
  SpawnQuestArrows(areaKey);
  if (!fromObj) UpdateMapDownloadObj(areaKey);
  AddAreaKey(areaKey);
}

void MapController::SpawnQuestArrows(std::string_view areaKey) {
  for (const int id : std::vector(TheSave().Quest->Opened.Get())) {
    const auto row = QuestData::GetData(id);
    if (!row || row->CompleteAreaKey != areaKey) continue;
    QuestArrowController::SpawnQuestArrow(*row);
    Publish(QuestOpenEventEnd{id});
  }
}

bool MapController::ContainsArea_Download(const std::string& areaKey) {
  if (ContainsArea(areaKey)) return true;
  if (AddressableController::Instance->GetDownloadSize({areaKey}) > 0) return false;
  Init_MapArea(areaKey, false);
  return ContainsArea(areaKey);
}

void MapController::TestSpawn(std::string areaKey) { Init_MapAreaAsync(std::move(areaKey)).OwnedBy(this); }

void MapController::RemoveArea(std::string_view areaKey) {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  if (!area) return;
  mapAreaList.Remove(*area);
  GiveBack(area->Object());
}

void MapController::UpdateMapDownloadObj(std::string_view key) const {
  for (const Ref<MapDownloadObj>& cloud : mapDownloadObjs) {
    if (cloud && (key.empty() || cloud->GetMapKey() == key) && ContainsArea(cloud->GetMapKey()))
      cloud->CheckObject(false);
  }
}

void MapController::AddAreaKey(std::string key) { AppCommonUtils::TryAdd(_allAreaList, std::move(key)); }

// --- Looking things up

Ref<SceneObject> MapController::GetArea(std::string_view areaKey) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  return area ? Ref(area->Object()) : nullptr;
}

Ref<SceneObject> MapController::GetPlaceable(std::string_view areaKey, int index) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  if (!area) return {};
  if (index == -1) return area->areaOpenObj;
  const auto placeable = area->GetPlaceableItem(index);
  return placeable ? Ref(placeable->Object()) : nullptr;
}

bool MapController::GetPlaceableOnOff(std::string_view areaKey, int index) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  if (!area || index >= std::ssize(area->placeableObjList)) return false;
  const auto placeable = area->GetPlaceableItem(index);
  return index == -1 || (placeable && placeable->CheckOnOff());
}

void MapController::SetAllPlaceables(bool onOff) const {
  for (const Ref<MapAreaFacade>& area : mapAreaList) {
    for (int index = 0; area && index < std::ssize(area->placeableObjList); ++index)
      area->SetPlaceableItem(onOff, index);
  }
}

Task<> MapController::StartChangePlaceableAsync(std::string areaKey, int index, bool onOff,
                                                int placeableObjCount) const {
  TheSave().MapData->SetMapSaveData(areaKey, index, onOff);
  SaveEverywhere();
  if (const auto area = mapAreaList[areaKey])
    co_await area->StartPlaceableItemAsync(onOff, index, placeableObjCount);
}

Ref<ChangeablePressInteractionObj> MapController::GetChangeable(std::string_view areaKey, int index) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  return area ? area->GetChangeableItem(index) : nullptr;
}

Ref<SceneObject> MapController::GetChangeableTransform(std::string_view areaKey, int index) const {
  const auto changeable = GetChangeable(areaKey, index);
  return changeable ? Ref(changeable->Object()) : nullptr;
}

void MapController::SetChangeableOff(std::string_view areaKey, int index) const {
  if (const auto area = mapAreaList[areaKey]) area->SetChangeableItemOff(index);
}

Ref<ChangeableShowAppearEffect> MapController::GetChangeableShowAppearEffect(std::string_view areaKey,
                                                                             int index) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaKey];
  return area ? area->GetChangeableShowAppearEffect(index) : nullptr;
}

// --- Where characters can stand

Ref<MapCharacterPos> MapController::GetMapCharPos(std::string_view area, int index) const {
  const Ref<MapAreaFacade> found = mapAreaList[area];
  return found ? found->GetCharacterPos(index) : nullptr;
}

template <class Test>
MapController::Positions MapController::PositionsOf(std::string_view characterKey, Test mayEnter) const {
  Positions all;
  for (const std::string& name : _allAreaList) {
    const Ref<MapAreaFacade> area = mapAreaList[name];
    if (area && mayEnter(name)) std::ranges::copy(area->GetAllCharacterPos(characterKey), back_inserter(all));
  }
  return all;
}

Ref<MapCharacterPos> MapController::GetNearestMapCharPos(const Vector3& pos, const Positions& exceptPos) {
  if (_allCharacterPosList.empty()) {
    _allCharacterPosList = PositionsOf(CharacterManager::MainCharacterKey, [](const std::string& name) {
      return name == "CH_Hall" || HasVisited(name);
    });
  }
  return Nearest(_allCharacterPosList, pos, exceptPos);
}

Ref<MapCharacterPos> MapController::GetNearestMapCharPos(std::string_view areaName,
                                                         const Vector3& pos) const {
  const Ref<MapAreaFacade> area = mapAreaList[areaName];
  return area ? Nearest(area->GetAllCharacterPos(CharacterManager::MainCharacterKey), pos, {}) : nullptr;
}

Ref<MapCharacterPos> MapController::GetNearestMapCharPos_Character(const std::string& characterKey,
                                                                   const Vector3& pos,
                                                                   const Positions& exceptPos) {
  const auto character = GDEDataManager::Get<GDECharacterData>(characterKey);
  if (!character) return {};
  Positions& known = _charactersPosDict[characterKey];
  if (known.empty())
    known = PositionsOf(characterKey, [&](const std::string& name) { return MayEnter(*character, name); });
  return Nearest(known, pos, exceptPos);
}

}  // namespace Vestra
