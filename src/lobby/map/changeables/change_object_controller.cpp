#include "lobby/map/changeables/change_object_controller.h"

#include "lobby/dialogues/dialogue_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/map/camera/camera_controller.h"
#include "lobby/map/changeables/change_object_popup.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/map_controller.h"
#include "lobby/passes/periodical/periodical_event_controller.h"
#include "merge/quests/quest_needs.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/player/map_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/items/item_data_utils.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "scene/helpers/collections.h"
#include "scene/helpers/counting.h"
#include "scene/localized_text.h"
#include "scene/scene_game.h"
#include "ui/game_messages.h"
#include "ui/popups/interactable_controller.h"
#include "ui/screens/lobby_ui_controller.h"
#include "ui/screens/screen_controller.h"
#include "ui/screens/top_hud_controller.h"

namespace Vestra {

using namespace platform;

namespace {

// What a list of a row says for a look; nothing beyond its ends.
template <class List>
typename List::value_type ForLook(const List& list, std::ptrdiff_t look) {
  return look >= 0 && look < std::ssize(list) ? list[look] : typename List::value_type();
}

std::string KeyOrFirst(const std::vector<std::string>& keys, int look) {
  const std::string own = ForLook(keys, look);
  return AppCommonUtils::IsAvailableKey(own) ? own : ForLook(keys, 0);
}

Ref<GDEChangeableObjectData> RowOfKind(ChangeableType dataType) {
  const auto row = GDEDataManager::Get<GDEChangeableObjectData>(NameOf(dataType));
  if (!row) AppUtils::Error(Format("{} GDEChangeableObjectData does not exist", NameOf(dataType)));
  return row;
}

ItemType FlowerOf(const GDEChangeableObjectData& row, std::size_t look) {
  return AppCommonUtils::ToEnumString<ItemType>(row.NeedItemTypes.at(look));
}

}  // namespace

ChangeObjectController::ChangeObjectController() { Instance = *this; }

bool ChangeObjectController::IsInLobby() const {
  return _screenManager->ScreenState().Get() == ScreenState::Lobby;
}

// --- A change

void ChangeObjectController::TryChange(ChangeablePressInteractionObj& obj, bool fromTutorial) {
  if (!IsInLobby()) return;
  _changeType = ChangeType::LobbyObject;
  _changeablePressInteractionObj = obj;
  _currentMapKey = obj.mapArea;
  _currentIndex = obj.index;
  shownLook_ = -1;
  obj.TryStartChange();
  _currentData = RowOfKind(obj.dataType);
  if (!_currentData) return;
  const auto popup = UIViewController::GetView<ChangeObjectPopup>(ViewName, false);
  if (!popup) return;
  LookAbovePopup(obj.Object());
  popup->SetView(*_currentData, fromTutorial);
}

void ChangeObjectController::LookAbovePopup(SceneObject& place) {
  CameraController& eye = *CameraController::Instance;
  eye.MoveTo(place, {0, -eye.CameraSize() * 0.3f, 0});
}

int ChangeObjectController::GetCurrentIndex() const {
  const auto saved = userData_->MapData->GetChangeable(_currentMapKey, _currentIndex);
  return saved ? saved->ImageIndex : -1;
}

void ChangeObjectController::SetChangeableInfo(int imageIdx) {
  ChangeablePressInteractionObj& obj = *_changeablePressInteractionObj;
  shownLook_ = imageIdx;
  if (imageIdx == -1) {
    obj.Rollback(false);
  } else {
    ApplyChange(*New<ChangeableObjData>(_currentData->Key, imageIdx), false);
  }
  obj.TryChangeFX(std::max(imageIdx, 0), imageIdx == -1);
}

void ChangeObjectController::ApplyChange(const ChangeableObjData& data, bool fromInit) const {
  ApplyChange(*_changeablePressInteractionObj, data, fromInit);
}

void ChangeObjectController::ApplyChange(ChangeablePressInteractionObj& obj, const ChangeableObjData& data,
                                         bool fromInit) {
  if (obj.HasImageIdx(data.ImageIndex)) obj.TryChange(data.ImageIndex, fromInit);
}

bool ChangeObjectController::IsFlowerShown() const {
  return shownLook_ >= 0 && shownLook_ < std::ssize(_currentData->NeedItemTypes);
}

bool ChangeObjectController::CanChange() const {
  if (shownLook_ == -1) return true;
  if (IsFlowerShown()) return GetLackCount() <= 0;
  return userData_->LobbyObjectData->HaveObject(ForLook(_currentData->NeedLobbyObjects, shownLook_));
}

int ChangeObjectController::GetLackCount() const {
  if (!IsFlowerShown()) return 0;
  return _currentData->NeedItemCounts.at(shownLook_) -
         ItemDataUtils::GetTotalUsableItemCount(FlowerOf(*_currentData, shownLook_));
}

void ChangeObjectController::Change() {
  ChangeablePressInteractionObj& obj = *_changeablePressInteractionObj;
  obj.FinishChanged();
  if (shownLook_ == -1) {
    userData_->MapData->RemoveChangeable(_currentMapKey, _currentIndex);
    obj.StopTimer();
    obj.SetCanChangeables(true);
  } else {
    Keep();
  }
  SaveEverywhere();
  ClosePopup(true);
  Publish(ChangeLobbyObjectMsg{_currentMapKey, _currentIndex, _currentData->Key, shownLook_});
}

void ChangeObjectController::Keep() {
  MapDataLocal& map = *userData_->MapData;
  map.SetChangeable(_currentMapKey, _currentIndex, _currentData->Key, shownLook_);
  _changeablePressInteractionObj->StartTimer(_currentData, *map.GetChangeable(_currentMapKey, _currentIndex));
  if (IsFlowerShown()) return PayFlowers();
  if (_changeablePressInteractionObj->dataType != ChangeableType::BotanicalGarden_Plant_0) return;
  const auto season = PeriodicalEventController::Instance->GetEventData();
  ReportPlanting(season ? season->LastItemType : "zhiwu_lianhua_12", 0);
}

void ChangeObjectController::PayFlowers() {
  const ItemType flower = FlowerOf(*_currentData, shownLook_);
  const int count = _currentData->NeedItemCounts.at(shownLook_);
  if (!ItemDataUtils::RemoveTotalUsableItems(flower, count)) return;
  const Vector3 place = CameraController::Instance->WorldToScreenPoint(
      _changeablePressInteractionObj->Object().Position());
  LobbyEventController::Instance->AddCurrentFlowerEventPoint(EventPointsOf(flower), count, flower,
                                                             _currentIndex, place,
                                                             EventPointEarnedCategory::FlowerPlanting);
  PeriodicalEventController::Instance->AddPassEXP(LeavesOf(flower) * count, place);
  ReportPlanting(NameOf(flower), count);
}

int ChangeObjectController::EventPointsOf(ItemType flower) {
  const auto row = DataItem::GetData(flower);
  return row ? std::max(row->LobbyEventPoint, 0) : 0;
}

int ChangeObjectController::LeavesOf(ItemType flower) {
  const auto row = DataItem::GetData(flower);
  return row ? std::max(row->PeriodicalEventPoint, 0) : 0;
}

void ChangeObjectController::ReportPlanting(std::string_view item, int count) const {
  const auto season = PeriodicalEventController::Instance;
  AnalyticsController::LogEvent_EVENT_FLOWER_PLANT(_currentMapKey, _currentIndex, item, count,
                                                   ForLook(LobbyEventController::GetCurrentEvents(), 0),
                                                   season ? season->GetEventKey() : "");
}

void ChangeObjectController::CancelChange() {
  if (_changeType == ChangeType::LobbyObject && _changeablePressInteractionObj) {
    if (const auto saved = userData_->MapData->GetChangeable(_currentMapKey, _currentIndex)) {
      ApplyChange(*saved, true);
    } else {
      _changeablePressInteractionObj->Rollback(true);
    }
  }
  if (_changeType == ChangeType::LobbyObjectList)
    CameraController::Instance->IsGardenShown.Set(wasGardenShown_);
  ClosePopup(false);
}

void ChangeObjectController::CancelChangeOf(const ChangeablePressInteractionObj& obj) {
  if (_changeType == ChangeType::LobbyObject && _changeablePressInteractionObj.Get() == &obj) CancelChange();
}

void ChangeObjectController::ClosePopup(bool isChanged) {
  _changeType = ChangeType::None;
  if (const auto popup = UIViewController::CheckView<ChangeObjectPopup>(ViewName)) popup->TryHide(isChanged);
}

bool ChangeObjectController::StartPreview(const std::vector<std::string>& list) {
  if (!IsInLobby()) return false;
  std::string description;
  Ref<SceneObject> place;
  for (const std::string& key : list) {
    const auto row = GDEDataManager::Get<GDELobbyObjectData>(key);
    if (!row) {
      AppUtils::Error("Lobby object conversion failed");
      return false;
    }
    if (!row->PreviewKey.empty() && AppUtils::CheckI2Key(row->PreviewKey)) description = row->PreviewKey;
    place = MapController::Instance->GetChangeableTransform(row->MapArea, row->ChangeableIndex);
  }
  _changeType = ChangeType::LobbyObjectList;
  if (const auto popup = UIViewController::GetView<ChangeObjectPopup>(ViewName, false))
    popup->SetView(description);
  wasGardenShown_ = CameraController::Instance->IsGardenShown.Get();
  if (!place) return true;
  CameraController::Instance->IsGardenShown.Set(true);
  LookAbovePopup(*place);
  return true;
}

// --- Questions

bool ChangeObjectController::IsObjectItem(const std::string& areaKey, int index,
                                          std::string_view itemKey) const {
  const auto area = Find(userData_->MapData->MapSaveDatas.Get(), areaKey);
  const auto choice = area ? area->GetChangeable(index) : nullptr;
  const auto row = choice ? GDEDataManager::Get<Row>(choice->DataKey) : nullptr;
  return row && ForLook(row->ItemDurations, choice->ImageIndex) != 0 &&
         !ChangeablePressInteractionObj::IsExpired(choice) &&
         ForLook(row->NeedItemTypes, choice->ImageIndex) == itemKey;
}

Stream<bool> ChangeObjectController::ObservableChangeable(std::string areaKey, int index,
                                                          std::string itemKey) const {
  const auto isThere = [=](const ChangeLobbyObjectMsg& m) {
    return m.AreaKey == areaKey && m.ObjIndex == index;
  };
  return Merge(EveryFrame().First(), Receive<ChangeLobbyObjectMsg>().Filter(isThere).Signal())
      .Map([=, self = Ref(*this)](Nothing) { return self->IsObjectItem(areaKey, index, itemKey); });
}

bool ChangeObjectController::OffersFlower(const Row& row, std::size_t look) const {
  return ForLook(row.ShowAlways, look) || ItemDataUtils::GetTotalUsableItemCount(FlowerOf(row, look)) > 0;
}

bool ChangeObjectController::OffersDecoration(const Row& row, std::size_t look) const {
  return ForLook(row.ShowAlways, look) ||
         userData_->LobbyObjectData->HaveObject(row.NeedLobbyObjects.at(look));
}

int ChangeObjectController::GetChangeableCount(const Ref<const ChangeablePressInteractionObj>& obj) const {
  return obj ? GetChangeableCount(obj->dataType) : 0;
}

int ChangeObjectController::GetChangeableCount(ChangeableType dataType) const {
  const auto row = RowOfKind(dataType);
  if (!row) return 0;
  int count = 0;
  for (std::size_t look = 0; look < row->NeedItemTypes.size(); ++look) count += OffersFlower(*row, look);
  for (std::size_t look = 0; look < row->NeedLobbyObjects.size(); ++look)
    count += OffersDecoration(*row, look);
  return count;
}

std::string ChangeObjectController::GetAfterImage(const Row& row, int index) {
  return KeyOrFirst(row.DefaultAfterImages, index);
}

std::string ChangeObjectController::GetAfterFX(const Row& row, int index) {
  return KeyOrFirst(row.AfterFX, index);
}

int ChangeObjectController::GetAfterCustomQuest(const Row& row, int index) {
  const int own = ForLook(row.AfterCustomQuest, index);
  return own != 0 ? own : ForLook(row.AfterCustomQuest, 0);
}

// --- What follows a choice

bool ChangeObjectController::TryShowDialogue(const Row& row, int imageIdx) {
  const int group = ForLook(row.AfterFirstSetDialogue, imageIdx);
  if (group != 0) DialogueController::Play(group);
  return group != 0;
}

Task<bool> ChangeObjectController::TryShowDialogueAsync(Ref<Row> row, int imageIdx) {
  if (!TryShowDialogue(*row, imageIdx)) co_return false;
  co_await DialogueController::WaitUntilFinished();
  co_return true;
}

// The whole summer manor makes the HUDs take their places anew.
Task<> ChangeObjectController::ShowGroupEffect(LobbyEvent lobbyEvent, std::string groupKey) {
  constexpr std::size_t wholeManor = 32;
  if (lobbyEvent != LobbyEvent::Summer_0 || groupKey != "Mansion") co_return;
  const auto saved = userData_->LobbyEventLocal->GetLobbyEventData(NameOf(lobbyEvent));
  if (!saved || saved->GetLobbyObjectShopDatas(NameOf(lobbyEvent), groupKey).size() != wholeManor) co_return;
  const auto ui = _interactableManager->LockUI();
  const auto map = _interactableManager->LockPanAndZoom();
  const std::string tag = "ChangeObjectEffect";
  TopHudController::Instance->Push(tag, TopUIType::Empty);
  LobbyUIController::Instance->Push(tag, LobbyBtnType::Default);
  TopHudController::Instance->Pop(tag);
  LobbyUIController::Instance->Pop(tag);
}

}  // namespace Vestra
