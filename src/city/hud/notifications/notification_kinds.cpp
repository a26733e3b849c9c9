/*
 * Decides what a reminder can say about a moment that lies a given delay ahead, judging by the
 * present state of the city, the quests and the profile. Each row of the timetable joins a
 * function to a settings switch, and the function returns no text when it has nothing to tell for
 * that moment. ItemsWantedByQuests has to run first, because the production, club and craft rows
 * speak only of items that unfinished quest tasks need. The functions share no state of their own,
 * so a row can be asked again with another delay.
 */
#include "city/hud/notifications/notification_kinds.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/goods/craft_db.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/events_db.h"
#include "city/config/quests/exercise_description.h"
#include "city/economy/energy.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/states/production_queue_state.h"
#include "city/entities/states/timer_states.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/exercises/exercise.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "core/constants/city_game.h"

namespace Ostrel {

using namespace platform;

namespace {

using Wanted = const WantedItems&;

NotificationText TextIf(bool isReady, std::string_view key) {
  return isReady ? NotificationText(Localization::Loc(key)) : std::nullopt;
}

// About the first building for which the rule holds.
template <class Rule>
NotificationText AboutBuilding(std::string_view key, Rule isReady) {
  for (const auto& entity : OwnCity().Entities) {
    const auto* building = entity->template As<BuildingEntity>();
    // Entities that are not buildings, and buildings without a state, never reach the rule. The
    // first match ends the search, so the order of Entities decides which building is named.
    if (building && building->State() && isReady(*building))
      return Localization::LocEx(key, Localization::GetEntityNameTag(building->Id()));
  }
  return {};
}

// --- Gifts

NotificationText ComeBackGiftReady(Wanted, TimeSpan delay) {
  const Ptr<Promotion> gift = ThePromotions().GetPromotionWithType(PromotionType::come_back);
  if (!gift) return {};
  // A started promotion counts once its timer would run out within the delay: with 3 hours left, a
  // delay of 2 gives nothing and one of 4 does.
  const bool isDue = gift->Status() == PromotionStatus::started && gift->Timer()->TimeLeft() < delay;
  return TextIf(isDue || gift->Status() == PromotionStatus::canTakeAward, "#MOBILE_NOTIF_SB_GIFT");
}

NotificationText DailyBonusReady(Wanted, TimeSpan delay) {
  const Ptr<DailyRoll>& roll = TheProfile().DailyRoll;
  // Speaks only when exactly one day is left: with a total of 7, DaySessionStarted would have to
  // be 6.
  if (!roll || DailyRoll::DaysTotal - roll->DaySessionStarted != 1) return {};
  const DateTime then = DateTime::Now() + delay;
  // The moment must fall within one day from the end of the roll. If that is 10:00 tomorrow, 10:00
  // the day after is already too late.
  return TextIf(then >= roll->EndRollDateTime && then < roll->EndRollDateTime.AddDays(1),
                DailyRoll::CanHaveMoreCasino() ? "#MOBILE_NOTIF_DAILY_GIFT" : "#MOBILE_NOTIF_DAILY_GIFT_1");
}

NotificationText CasinoReady(Wanted, TimeSpan delay) {
  return AboutBuilding("#MOBILE_NOTIF_CASINO", [&](const BuildingEntity& casino) {
    if (casino.Id() != EntityID::CASINO) return false;
    // Loot means there is something to collect already; otherwise the running timer must end
    // before the delay does.
    return casino.IsIn(EntityStateType::Loot) ||
           (casino.IsIn(EntityStateType::Timer) && casino.StateAs<TimerState>()->TimeLeft() < delay);
  });
}

// --- Construction

NotificationText StepDone(std::string_view key, bool isLastStep, TimeSpan delay) {
  return AboutBuilding(key, [&](const BuildingEntity& site) {
    const auto* step = site.StateAs<CooldownState>();
    // Step numbers count from zero, so of 3 steps number 2 is the last. The flag splits the sites
    // between two rows of the timetable, one for finished buildings and one for new stages.
    return step && step->TimeLeft() <= delay &&
           (site.CurrentBuildStepNumber() + 1 == site.BuildStepsCount()) == isLastStep;
  });
}

// --- Energy

NotificationText Recharged(const Energy& energy, std::string_view key, TimeSpan delay) {
  // The recovery time is in seconds for each missing unit: 120 seconds and 20 missing units make
  // 40 minutes.
  const TimeSpan untilFull =
      TimeSpan::Seconds(double(energy.Data.RecoveryTime) * (energy.MaxEnergy() - energy.Value()));
  // Energy that is full, or will be within 10 minutes, is not worth a reminder. The 40 minutes
  // above give no text for a delay of half an hour, but do for 2 hours.
  return TextIf(untilFull > TimeSpan::Minutes(10) && untilFull < delay, key);
}

// A timer that is not active does not count as ended here, unlike in FreeEnergyReady, which looks
// at the time left alone.
bool EndsWithin(const Vestra::TimerManager::IReadOnlyTimer& timer, TimeSpan delay) {
  return timer.IsActive() && timer.TimeLeft() <= delay;
}

// Also while it waits already.
NotificationText FreeEnergyReady(Wanted, TimeSpan delay) {
  const auto& gift = TheProfile().DayliExpeditionFreeEnergy;
  return TextIf(gift && gift->NextFreeenergyTimer && gift->NextFreeenergyTimer->TimeLeft() <= delay,
                "#VR_DESERT_EXPEDITION_PUSH_NOTIF_2");
}

// --- Quests

NotificationText QuestRunsOut(Wanted, TimeSpan delay) {
  constexpr int maxHours = 3;
  NotificationText text;
  for (const auto& [id, quest] : TheQuests().ActiveQuests) {
    // Quests without a timer, or already over by then, are passed over.
    if (!quest->Timer || quest->Timer->TimeLeft() <= delay) continue;
    // Whole hours left at the moment of delivery. With 5.5 hours to go, a delay of 2 leaves 3.5,
    // cut to 3, which is too early to hurry; a delay of 4 leaves 1.5, cut to 1 and shown as 2.
    const auto hours = static_cast<int>((quest->Timer->TimeLeft() - delay).TotalHours());
    if (hours < maxHours)
      text =
          Localization::LocEx("#MOBILE_NOTIF_HURRY_UP_1",
                              JsonObject{{"hours", hours + 1}, {"name", TheGlobalQuests().GetQuestName(id)}});
  }
  // A later quest overwrites the text of an earlier one, so the last that fits is the one named.
  return text;
}

// --- What quests wait for

constexpr int TAKE_FIRST_PRODUCTION_ID = -1;

// Tells which production can be collected after the delay, or none. States that know their
// production are asked first; the plain loot and timer states below can only answer with the
// marker for the first production.
std::optional<int> ProductionDoneAfter(const Entity& entity, TimeSpan delay) {
  if (const auto* queue = entity.StateAs<ProductionQueueState>()) {
    // If the current production will not be done in time, the last completed one is given instead.
    return queue->InProgress() && queue->TimeLeft() <= delay ? queue->CurrentProductionId()
                                                             : queue->LastCompleteProductionId();
  }
  if (const auto* loot = entity.StateAs<ProductionLootState>()) return loot->ProductionId;
  if (entity.IsIn(EntityStateType::Loot)) return TAKE_FIRST_PRODUCTION_ID;
  if (!entity.IsIn(EntityStateType::Timer) || entity.StateAs<TimerState>()->TimeLeft() > delay) return {};
  const auto* running = entity.StateAs<ProductionState>();
  return running ? running->CurrentProductionId : TAKE_FIRST_PRODUCTION_ID;
}

NotificationText DropReady(std::string_view key, bool ofFactory, const std::set<int>& items, TimeSpan delay) {
  return AboutBuilding(key, [&](const BuildingEntity& building) {
    const EntityBuildingData& kind = *building.Data->BuildingData;
    const std::optional<int> id = ProductionDoneAfter(building, delay);
    // Rejecting an empty list here is what allows the first production to be read below. With
    // ofFactory false, buildings of all other types pass.
    if (!id || kind.Productions.empty() || (kind.Type == BuildingType::Factory) != ofFactory) return false;
    const Ptr<Production> production =
        *id == TAKE_FIRST_PRODUCTION_ID ? kind.Productions.begin()->second : kind.Productions.Find(*id);
    // An id that is not in the list gives a null production and so no match. The item id is read
    // only after the type has proved to be an item.
    return production && std::ranges::any_of(production->Outcoming, [&](const Loot& loot) {
             return loot.Resource->Type == AwardType::item &&
                    items.contains(*loot.Resource->ResourceType().Id);
           });
  });
}

NotificationText CraftReady(std::string_view key, const std::set<int>& items, TimeSpan delay) {
  for (const auto& entity : OwnCity().Entities) {
    // This loop takes all entities, not just buildings, and the text names the item instead of the
    // place.
    const std::optional<int> id = ProductionDoneAfter(*entity, delay);
    if (!id) continue;
    for (const Ptr<CraftData>& recipe : TheDataBase().GetEntityCrafts(entity->Id())) {
      const int itemId = recipe->Production->ItemId;
      // The marker for the first production is not translated here as it is in DropReady, but
      // compared with the recipe ids as it stands.
      if (recipe->Id == id && items.contains(itemId))
        return Localization::LocEx(key, Localization::GetItem(itemId));
    }
  }
  return {};
}

NotificationText PartyOver(std::string_view key, int itemId, Wanted wanted, TimeSpan delay) {
  // Leaves before walking the city when no quest waits for this item.
  if (!wanted.earned.contains(itemId)) return {};
  return AboutBuilding(key, [&](const BuildingEntity& club) {
    const auto* party = club.StateAs<EventState>();
    // A running party must end within the delay; without one, the club must be holding loot.
    const bool isOver = party ? party->TimeLeft() <= delay : club.IsIn(EntityStateType::Loot);
    if (!isOver || club.Data->BuildingData->Type != BuildingType::Club) return false;
    // Without a party state there is no event to read from it, so the event is looked up by the
    // building.
    const Ptr<ClubEvent> event = party ? party->ClubEvent : TheDataBase().GetEventDataByBuildingId(club.Id());
    return event && event->Bonus->ItemId == itemId;
  });
}

constexpr auto gifts = &Vestra::SettingsLocal::OptionNotification_DailyDeals;
constexpr auto energy = &Vestra::SettingsLocal::OptionNotification_Energy;

// The order matters: earlier rows choose their delivery time first, and later ones may find none
// left. A row without a switch obeys OptionNotification. The lambdas must capture nothing, or they
// would not convert to the plain function pointer in textAt.
constexpr NotificationKind timetable[] = {
    {ComeBackGiftReady, gifts},
    {DailyBonusReady, gifts},
    {CasinoReady},
    {[](Wanted, TimeSpan delay) { return StepDone("#MOBILE_NOTIF_CONSTRUCTION_FINISH", true, delay); }},
    {[](Wanted, TimeSpan delay) { return StepDone("#MOBILE_NOTIF_CONSTRUCTION_NEW_STAGE", false, delay); }},
    {[](Wanted, TimeSpan delay) {
       return Recharged(*TheProfile().ExpeditionEnergy, "#VR_DESERT_EXPEDITION_PUSH_NOTIF_1", delay);
     },
     energy},
    {[](Wanted, TimeSpan delay) {
       return TextIf(EndsWithin(TheProfile().ExpeditionEnergy->NextAdTimer(), delay),
                     "#VR_DESERT_EXPEDITION_PUSH_NOTIF_3");
     },
     energy},
    {FreeEnergyReady, energy},
    {[](Wanted, TimeSpan delay) { return Recharged(*TheProfile().Energy, "#MOBILE_NOTIF_ENERGY", delay); },
     energy},
    {[](Wanted, TimeSpan delay) {
      const auto nextCard = TheBingo().Timer;
      return TextIf(nextCard && EndsWithin(*nextCard, delay), "#MOBILE_NOTIF_BINGO");
    }},
    {QuestRunsOut},
    {[](Wanted wanted, TimeSpan delay) {
      return DropReady("#MOBILE_NOTIF_PRODUCTION_READY", true, wanted.dropped, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return PartyOver("#MOBILE_NOTIF_STARS_READY", ItemID::STAR_ITEM, wanted, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return PartyOver("#MOBILE_NOTIF_CUPS_READY", ItemID::CUP_ITEM, wanted, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return PartyOver("#MOBILE_NOTIF_HEARTS_READY", ItemID::HEART_ITEM, wanted, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return DropReady("#MOBILE_NOTIF_BUSINESS_READY", false, wanted.dropped, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return CraftReady("#MOBILE_NOTIF_COLLEGE_READY", wanted.studied, delay);
    }},
    {[](Wanted wanted, TimeSpan delay) {
      return CraftReady("#MOBILE_NOTIF_CARGO_PORT_READY", wanted.crafted, delay);
    }},
};

}  // namespace

std::span<const NotificationKind> NotificationTimetable() { return timetable; }

WantedItems ItemsWantedByQuests() {
  using enum ItemSource;
  WantedItems wanted;
  for (const auto& [id, quest] : TheQuests().ActiveQuests) {
    for (const Ptr<Exercise>& task : quest->Exercises) {
      const Ptr<ItemData> item = TheDataBase().GetItemData(task->Description->ItemId);
      // Tasks whose item is unknown to the database are left out, as are those finished or ready
      // to be removed.
      if (!item || task->State == ExerciseState::Finished || task->CanRemove()) continue;
      // An item with a source not named in these lines enters no set. Two tasks for the same item
      // leave one entry.
      if (item->Source == Drop || item->Source == FriendDrop) wanted.dropped.insert(item->Id);
      if (item->Source == Earn) wanted.earned.insert(item->Id);
      if (item->Source == Colledge || item->Source == University) wanted.studied.insert(item->Id);
      if (item->Source == Craft) wanted.crafted.insert(item->Id);
    }
  }
  return wanted;
}

}  // namespace Ostrel
