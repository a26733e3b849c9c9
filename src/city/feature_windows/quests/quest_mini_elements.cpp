/*
 * Draws the entries of the strip, one for a quest or an entity, and turns a click on an entry into
 * a change of the current quest or entity. Select only tells GlobalQuestManager; the highlight
 * moves in the handlers of its change events, so entries need not know each other. Init fills an
 * entry and subscribes it the first time, and may be repeated to redraw it. After OnClose an entry
 * is deaf until the next Init.
 */
#include "city/feature_windows/quests/quest_mini_elements.h"

#include "city/config/quests/regular_rnd_quests_db.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/states/timer_states.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_manager.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

namespace {

// Clearing comes first, so that a label used before keeps nothing of its old timer.
void ShowTimer(TimerBehaviour& label, const Ptr<Vestra::TimerManager::ITimer>& timer) {
  label.Clear();
  label.Object().SetActive(static_cast<bool>(timer));
  if (timer) label.SetTimer(*timer);
}

}  // namespace

// A quest without a deadline of its own has that of its promotion.
void ShowDeadline(TimerBehaviour& label, const Ptr<Quest>& quest) {
  // No quest hides the label. With neither a timer nor a promotion, the null timer is passed on,
  // which hides it too.
  if (!quest) return ShowTimer(label, nullptr);
  const Ptr<Promotion> chain = ThePromotions().GetPromotion(quest->PromotionId);
  ShowTimer(label, quest->Timer || !chain ? quest->Timer : chain->Timer());
}

// --- QuestMiniElementBase

DESCRIBE(QuestMiniElementBase) {
  BASE(Component);
  FIELDS(Icon, SelectedBg, UnselectedBg, UnViewedImage);
  OPERATIONS(Select);
}

void QuestMiniElementBase::Select() {
  CityAudioController::Instance->PlaySound(AudioClipType::QuestListSwitchQuest);
}

// The flag is dropped along with the handlers; left set, it would keep a later Init from
// subscribing again.
void QuestMiniElementBase::OnClose() {
  Untie();
  subscribed = false;
}

void QuestMiniElementBase::SetSelected(bool value) {
  selected = value;
  SelectedBg->SetActive(value);
  UnselectedBg->SetActive(!value);
}

void QuestMiniElementBase::SetViewed(bool value) {
  viewed = value;
  UnViewedImage->SetActive(!value);
}

// --- QuestMiniElement

DESCRIBE(QuestMiniElement) {
  BASE(QuestMiniElementBase);
  FIELDS(RegularRndIcon, FailTimer, Building, UnselectedFailBg, UnselectedRegularRndBg, TimerBehaviour,
         RegularRndTimerBehaviour, BuildingTimer);
}

// ShowMarks has to precede SetSelected, which picks the background from FailTimer and
// RegularRndTimed.
void QuestMiniElement::Init(int id, bool isViewed, bool isSelected) {
  Id = id;
  ShowMarks();
  SetViewed(isViewed);
  if (BeginsToListen()) Subscribe();
  SetSelected(isSelected);
}

void QuestMiniElement::ShowMarks() {
  const QuestDescription& row = *TheGlobalQuests().GetQuestDescription(Id);
  const Ptr<Quest> quest = TheGlobalQuests().GetQuestFromManager(Id);
  RegularRndTimed = dynamic_cast<const RegularRNDQuestDescription*>(&row) != nullptr;

  const bool isPlainRegular = RegularRndTimed && !row.Time;
  RegularRndIcon->Object().SetActive(isPlainRegular);
  Icon->Object().SetActive(!isPlainRegular);
  IconsManager::Instance->SetItemIconToImage(isPlainRegular ? *RegularRndIcon : *Icon, row.Icon);

  // Both labels are set on each call: the one that does not suit this kind of quest gets null and
  // is hidden.
  ShowDeadline(*TimerBehaviour, RegularRndTimed ? nullptr : quest);
  ShowDeadline(*RegularRndTimerBehaviour, RegularRndTimed ? quest : nullptr);
  // Stays -1 unless the quest is pending and not running, so that ShowBuildingMark and the entity
  // handler have nothing to match.
  entityId = !quest && TheGlobalQuests().IsQuestPending(Id) ? row.EventId.value_or(-1) : -1;
  Building->SetActive(quest ? !quest->Timer && row.EventType == QuestEventType::Special
                            : entityId >= 0 || row.IsQuestHolder);
  // Reads the state that Building has just been given: the building mark wins, and a failed quest
  // shows its mark only without it.
  FailTimer->SetActive(!Building->IsSwitchedOn() && TheQuests().IsQuestFailed(Id));
  ShowBuildingMark();
}

void QuestMiniElement::ShowBuildingMark() {
  const Ptr<BuildingEntity> building = entityId >= 0 ? FindPlayersBuilding(entityId) : nullptr;
  const auto* cooldown = building ? building->StateAs<CooldownState>() : nullptr;
  ShowTimer(*BuildingTimer, cooldown ? cooldown->Timer : nullptr);
}

void QuestMiniElement::Subscribe() {
  const ProfileController& profile = TheProfile();
  GlobalQuestManager& list = TheGlobalQuests();
  list.OnCurrentQuestChanged.Add(this, [this] {
    if (const Ptr<QuestInfo> current = TheGlobalQuests().CurrentQuest) SetSelected(current->Id == Id);
  });
  list.OnCurrentEntityChanged.Add(this, [this] { SetSelected(false); });
  // A viewed entry stays viewed, whichever quest the event names.
  list.OnQuestViewed.Add(this, [this](int id) { SetViewed(Viewed() || id == Id); });
  list.OnQuestEvent.Add(this, [this](int id) {
    if (id == Id && !Selected()) SetViewed(false);
  });
  // Both events change what ShowMarks finds, so the entry is filled again with its viewed and
  // selected state kept. BeginsToListen is false by then, so no handler is added twice.
  for (Event<int>* change : {&profile.QuestManager->OnQuestRestarted, &profile.QuestManager->OnQuestFailed}) {
    change->Add(this, [this](int id) {
      if (id == Id) Init(Id, Viewed(), Selected());
    });
  }
  profile.EventManager->OnEntityStateChanged.Add(this, [this](Entity& entity) {
    if (entity.Id() == entityId) ShowBuildingMark();
  });
}

// Leaves exactly one of the four backgrounds on. The base has switched UnselectedBg by the
// selection alone, and it is narrowed here: an unselected regular quest gets its own background
// even when failed, and a failed one of another kind gets UnselectedFailBg.
void QuestMiniElement::SetSelected(bool value) {
  QuestMiniElementBase::SetSelected(value);
  const bool hasFailed = FailTimer->IsSwitchedOn();
  UnselectedBg->SetActive(!value && !RegularRndTimed && !hasFailed);
  UnselectedFailBg->SetActive(!value && !RegularRndTimed && hasFailed);
  UnselectedRegularRndBg->SetActive(!value && RegularRndTimed);
}

void QuestMiniElement::Select() {
  if (Selected()) return;
  TheGlobalQuests().UpdateCurrent(Id);
  QuestMiniElementBase::Select();
}

// --- EntityMiniElement

DESCRIBE(EntityMiniElement) { BASE(QuestMiniElementBase); }

void EntityMiniElement::Init(Ptr<Ostrel::EntityData> entityData, bool isViewed, bool isSelected) {
  EntityData = std::move(entityData);
  IconsManager::Instance->SetEntityThumbToImage(*Icon, EntityData->Id);
  // Comes before SetSelected, which marks a selected entry as viewed; the other way round, a false
  // isViewed would undo that.
  SetViewed(isViewed);
  if (BeginsToListen()) {
    TheGlobalQuests().OnCurrentQuestChanged.Add(this, [this] { SetSelected(false); });
    TheGlobalQuests().OnCurrentEntityChanged.Add(this, [this] {
      // Compares with the EntityData held at the time of the event, so a repeated Init with
      // another entity needs no new handler.
      if (const auto current = TheGlobalQuests().CurrentEntity) SetSelected(current->Id == EntityData->Id);
    });
  }
  SetSelected(isSelected);
}

void EntityMiniElement::SetSelected(bool value) {
  QuestMiniElementBase::SetSelected(value);
  if (value) SetViewed(true);
}

void EntityMiniElement::Select() {
  if (Selected()) return;
  TheGlobalQuests().UpdateCurrentEntity(EntityData);
  QuestMiniElementBase::Select();
}

}  // namespace Ostrel
