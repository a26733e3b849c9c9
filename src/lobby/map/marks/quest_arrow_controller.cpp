#include "lobby/map/marks/quest_arrow_controller.h"

#include <charconv>

#include "city/config/entities/entity_data.h"
#include "city/entities/buildings/building_entity.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ui_controller.h"
#include "city/map/map.h"
#include "city/profile/profile_controller.h"
#include "city/quests/quest_manager.h"
#include "lobby/map/changeables/changeable_press_interaction_obj.h"
#include "lobby/map/marks/marks.h"
#include "merge/quests/custom_quest_controller.h"
#include "merge/quests/quest_controller.h"
#include "platform/object/described.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/quest_tables.h"
#include "savedata/tables/rows/events.h"
#include "savedata/tables/rows/quests.h"
#include "scene/game_log.h"
#include "scene/pools/ui_pools_manager.h"

namespace Vestra {

using namespace platform;

DESCRIBE(QuestArrowController) { BASE(Component); }

namespace {

int BuildingOf(const GDELocalEventData& event) {
  const std::string& text = event.MarkCityEntityId;
  int id = 0;
  std::from_chars(text.data(), text.data() + text.size(), id);
  return id;
}

bool MayBegin(const GDEQuestData& order) {
  const auto city = Ostrel::ProfileController::Instance;
  return QuestArrowController::IsEventOpen(order) && order.NeedCityCompleteQuest > 0 && city &&
         city->QuestManager && city->QuestManager->IsQuestFinished(order.NeedCityCompleteQuest);
}

void InviteToNextEvent() {
  for (const int id : TheOrders().GetOpenedIds()) {
    const auto order = QuestData::GetData(id);
    if (order && MayBegin(*order)) return QuestArrowController::SpawnQuestArrow(*order);
  }
}

// Only in the player's own city.
void MarkBuilding(const GDELocalEventData& event, bool isOpen, std::string eventKey, int questId) {
  const auto tooltips = Ostrel::TooltipController::Instance;
  const auto hud = Ostrel::UIController::Instance;
  if (!tooltips || !hud || hud->IsFriend()) return;
  tooltips->CreateMergeEventOpenTooltip(isOpen, BuildingOf(event), event.EnterEventMark, std::move(eventKey),
                                        questId);
}

std::string ArrowKey(const ChangeablePressInteractionObj& obj, const GDECustomQuestData& data) {
  return CustomQuestController::GetKey({data.Id, obj.mapArea, obj.index});
}

}  // namespace

// --- Orders of the story

void QuestArrowController::OnStart() {
  const auto city = Ostrel::ProfileController::Instance;
  if (!city) return;
  // Signs go with their building's view, and all of these may call for another one.
  const auto renew = [this] { CheckEventEntranceArrow(TheSave().EventDataLocal->EventKey.Get()); };
  city->EventManager->OnBuildingFinished.Add(this, renew);
  city->QuestManager->OnQuestFinished.Add(this, renew);
  Ostrel::TheMap().OnLocationLoaded.Add(this, renew);
}

bool QuestArrowController::IsEventOpen(const GDEQuestData& data) {
  return data.Type == "EventOpen" && data.LocalEvent;
}

void QuestArrowController::SpawnQuestArrow(const GDEQuestData& data) {
  if (MayBegin(data)) MarkBuilding(*data.LocalEvent, true, "", data.Id);
}

Ref<QuestArrow> QuestArrowController::GetQuestArrow(SceneObject& parent, const GDEQuestData& data) {
  std::string_view name = QuestController::IsEventCoinQuest(data) ? "EventQuestArrow" : "QuestArrow";
  if (IsEventOpen(data)) name = data.LocalEvent->OpenQuestArrow;
  return UIPoolsManager::Instance->Spawn<QuestArrow>(name, true, &parent);
}

// --- Orders of the garden's objects

void QuestArrowController::SpawnCustomQuestArrow(ChangeablePressInteractionObj& obj,
                                                 const GDECustomQuestData& data,
                                                 const Stream<bool>& observableNotice, Callback<> onClicked,
                                                 bool isOpened) {
  const std::string key = ArrowKey(obj, data);
  Ref<QuestArrow>& arrow = questMarkList[key];
  if (!arrow) arrow = UIPoolsManager::Instance->Spawn<QuestArrow>("QuestArrow", true);
  if (!arrow) return;
  arrow->Init_OnDespawn();
  // Beside the object, so that it does not bounce with it.
  arrow->Object().SetParent(obj.Object().Parent(), Keep::Local);
  arrow->Object().SetLocalPosition(obj.Object().LocalPosition());
  arrow->Object().SetLocalScale(Vector3::One);
  arrow->Init(observableNotice, data.Id, std::move(onClicked));
  arrow->SetKey(key);
  arrow->SetLevelLock(data.NeedItem.empty() && data.NeedLevel > 1);
  if (isOpened) arrow->StartOpened();
}

void QuestArrowController::DespawnCustomQuestArrow(const ChangeablePressInteractionObj& obj,
                                                   const GDECustomQuestData& data) const {
  DespawnQuestArrow(ArrowKey(obj, data));
}

void QuestArrowController::DespawnQuestArrow(const std::string& areaKey, int index) const {
  DespawnQuestArrow(areaKey + std::to_string(index));
}

void QuestArrowController::DespawnQuestArrow(const std::string& key) const {
  const auto found = questMarkList.find(key);
  if (found == questMarkList.end()) return;
  if (const Ref<QuestArrow> arrow = found->second) arrow->StartDespawn();
}

// --- Story events

void QuestArrowController::CheckEventEntranceArrow(const std::string& eventKey) const {
  const bool hasEvent = !TheSave().EventDataLocal->EventKey.Get().empty();
  for (const auto& [key, arrow] : eventEnterMarkList) {
    if (!hasEvent || key != eventKey) DespawnEventEntranceArrow(key);
  }
  if (const auto tooltips = Ostrel::TooltipController::Instance) tooltips->RemoveMergeEventOpenTooltips();
  if (!hasEvent) return InviteToNextEvent();
  const auto event = GDEDataManager::Get<GDELocalEventData>(eventKey);
  if (!event) return AppUtils::Error(Format("There is no story event {}", eventKey));
  MarkBuilding(*event, false, eventKey, 0);
}

Ref<EventEntranceArrow> QuestArrowController::GetEventEntranceArrow(SceneObject& parent,
                                                                    const GDELocalEventData& data) {
  return UIPoolsManager::Instance->Spawn<EventEntranceArrow>(data.EnterEventMark, true, &parent);
}

void QuestArrowController::DespawnEventEntranceArrow(const std::string& key) const {
  const auto found = eventEnterMarkList.find(key);
  if (found != eventEnterMarkList.end() && found->second) found->second->StartDespawn();
}

}  // namespace Vestra
