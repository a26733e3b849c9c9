/*
 * Runs whatever takes time in finished buildings: starting it, collecting it and cutting its wait
 * short. Each wait is an end time in server seconds, kept under a scene id or party id as
 * "timeleft", "endTime" or "cdTimeStep". A click and a friend's help both end in Harvest or
 * EndParty, which check ripeness themselves and clear or renew the timer. Paid haste first works
 * out the price from the wait that is left and then moves the end time. Timers and queues are
 * changed in place in the city's sections.
 */
#include <algorithm>

#include "city/config/configs_lib/economy_tables.h"
#include "city/config/configs_lib/item_tables.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/tutorials/track_code.h"
#include "core/collections/sequences.h"
#include "local/city/city_tables.h"
#include "local/city/population.h"
#include "local/city_answers/buildings/buildings.h"
#include "local/city_answers/quests/quest_store.h"
#include "local/city_answers/social/social_life.h"
#include "local/shipped_table.h"

// What finished buildings make: rent, products, crafts and parties.
namespace Vestra {

using namespace platform;
using namespace Buildings;
using ConfigsLib::DbResource;
using Ostrel::SpeedUpCostType;

namespace {

constexpr int graceSeconds = 5;  // the clocks of the game and the server differ a little
constexpr int mostBonusPercent = 500;

// The result refers into the given rows, so these must outlive it. An unknown id raises an error
// instead of giving an empty row.
template <class Rows>
const std::ranges::range_value_t<Rows>& RowWithId(const Rows& rows, int id) {
  const auto found = std::ranges::find_if(rows, [id](const auto& row) { return row.Id == id; });
  if (found == rows.end()) Raise("the server has no row {} in this table", id);
  return *found;
}

bool IsRipe(const JsonObject& timer, std::string_view end = "timeleft") {
  // An end of 1000 counts as reached from 995 on. A timer without an end reads as 0 and is ripe.
  return timer.GetLong(end, 0) <= ServerSeconds() + graceSeconds;
}

// --- Houses, factories and businesses

// The state that holds its "timeleft". A house without that is ripe.
std::optional<JsonObject> TimerAt(LocalCity& city, int sceneId) {
  const bool isHouse = CityTables::ProducesByItself(RowAt(city, sceneId).Id);
  // Empty for a factory that is idle and for a house that is not ready, as neither has a record in
  // its section.
  return city.Section(isHouse ? "readyBuildings" : "productions").GetObject(std::to_string(sceneId));
}

JsonObject StartProduction(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("buildingSceneId"),
            productionId = question.GetNonNullInt("productionId");
  // Both lookups raise an error for an unknown id, and they come before the charge, so that a
  // failed start costs nothing.
  const auto& offered = RowWithId(ShippedTable<ConfigsLib::DbProductions>(), RowAt(city, sceneId).Id);
  const ConfigsLib::DbProduction& production = RowWithId(offered.Productions.value(), productionId);
  if (production.IncomingResources) Charge(city, *production.IncomingResources);
  city.Section("productions")
      .Set(std::to_string(sceneId),
           JsonObject{{"productionId", productionId}, {"timeleft", ServerSeconds() + production.Time}});
  return {};
}

// The bonus of decorations counts for coins only. Houses go on by themselves.
JsonObject Harvest(LocalCity& city, int sceneId, int bonusPercent) {
  const auto timer = TimerAt(city, sceneId);
  if (!timer || !IsRipe(*timer)) return city.Give({});
  // A house's record has no "productionId", so it falls back to production 1. Without a matching
  // production the yield is empty, and the reward is the experience alone.
  auto produced = CityTables::ProductionOf(RowAt(city, sceneId).Id, timer->GetInt("productionId", 1))
                      .value_or(CityTables::Production());
  for (DbResource& part : produced.yield) {
    if (part.Type == Ostrel::AwardType::money)
      part.Count += (part.Count * std::clamp(bonusPercent, 0, mostBonusPercent) + 99) / 100;
  }
  // Rent has no production id and is not counted here.
  if (const auto made = timer->GetInt("productionId")) CountProduction(city, RowAt(city, sceneId).Id, *made);
  // For a factory the removal makes it idle and BeginRent does nothing; for a house the removal
  // finds nothing and BeginRent starts the next round.
  city.Section("productions").Remove(std::to_string(sceneId));
  BeginRent(city, sceneId);
  return Reward(city, CityTables::Drop(produced.yield));
}

// A disaster is named by its kind and its id.
JsonObject EndDisaster(LocalCity& city, const JsonArray& named) {
  const auto& known = ShippedTable<ConfigsLib::DbDisastersRoot>().DifferentDisasters.value();
  // Kind 0 looks among the fires, every other kind among the floodings; ids are searched within
  // the one kind.
  const auto& disasters =
      named[0].ToInt() == 0 ? known.Fires.value().Disasters : known.Flooding.value().Disasters;
  const ConfigsLib::DbDisaster& disaster = RowWithId(disasters, named[1].ToInt());
  if (disaster.NeedResources) Charge(city, *disaster.NeedResources);
  return city.Give(disaster.Awards ? CityTables::Drop(*disaster.Awards) : JsonArray());
}

JsonObject ClickBuilding(LocalCity& city, const JsonObject& question) {
  // A question that names a disaster ends just that and leaves the harvest for another click.
  if (const auto disaster = question.GetArray("disaster")) return EndDisaster(city, *disaster);
  return Harvest(city, question.GetNonNullInt("sceneId"), question.GetInt("bonus", 0));
}

// --- Crafts: a queue in which each begins when the one before it ends

JsonArray QueueAt(LocalCity& city, int sceneId) {
  // The callers add, remove and shift slots in the returned list itself, without setting it again.
  return ListOf(city.Section("craft"), std::to_string(sceneId));
}
const ConfigsLib::Db::DbCraftData& CraftRow(int id) {
  return RowWithId(ShippedTable<ConfigsLib::Db::DbCraft>(), id);
}

JsonObject CraftItem(LocalCity& city, const JsonObject& question) {
  const auto& craft = CraftRow(question.GetNonNullInt("id"));
  const JsonArray queue = QueueAt(city, question.GetNonNullInt("sceneId"));
  // A craft starts at the latest end in the queue, but not before now. At time 100, with the last
  // end at 150, a craft of 30 ends at 180; if the last end was 80, it ends at 130.
  std::int64_t start = ServerSeconds();
  for (const JsonValue& slot : queue) start = std::max(start, slot.AsObject().GetLong("endTime", 0));
  if (craft.Items) Charge(city, *craft.Items);
  queue.Add(JsonObject{{"productionId", craft.Id}, {"endTime", start + craft.Time}});
  return {};
}

void HandOutCraft(LocalCity& city, const JsonObject& slot) {
  city.AddAwards(CityTables::Drop({CraftRow(slot.GetNonNullInt("productionId")).Production.value()}));
}

JsonObject CraftAward(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const JsonArray queue = QueueAt(city, sceneId);
  // A negative index turns into a huge number here and fails the size check below, like one past
  // the end.
  const auto slot = static_cast<std::size_t>(question.GetNonNullInt("slotIndex"));
  if (slot < queue.Size() && IsRipe(queue[slot].AsObject(), "endTime")) {
    HandOutCraft(city, queue[slot].AsObject());
    queue.RemoveAt(slot);
  }
  // An empty queue leaves no key behind in the section, also when the slot asked for did not
  // exist.
  if (queue.IsEmpty()) city.Section("craft").Remove(std::to_string(sceneId));
  return {};
}

// The one that is being made is done, and those behind it move up.
void HurryCraft(LocalCity& city, int sceneId, std::int64_t itsEnd) {
  const std::int64_t now = ServerSeconds();
  // All open ends move by the same amount, which keeps the order and length of the crafts. At time
  // 100, with ends 130 and 160 and the first one hurried, both lose 30 and become 100 and 130.
  // Ends already past stay.
  for (const JsonValue& slot : QueueAt(city, sceneId)) {
    const std::int64_t end = slot.AsObject().GetLong("endTime", 0);
    if (end > now) slot.AsObject().Set("endTime", end - (itsEnd - now));
  }
}

JsonObject BuyProductionSlot(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const auto building = FindIn(city.List("entities"), "sceneId", sceneId);
  const auto& slots = RowAt(city, sceneId).ProductionSlots;
  // Slots without a price belong to the building from the start, and their number holds until a
  // first purchase stores its own count.
  const auto free =
      std::ranges::count_if(slots, [](const auto& slot) { return slot.PriceResources.empty(); });
  const int owned = building ? building->GetInt("productionSlotsCount", int(free)) : 0;
  // Nothing left to buy. This also covers a scene where nothing stands: its row is empty, 0 >= 0
  // returns, and the missing building below is not touched.
  if (owned >= std::ssize(slots)) return {};
  // The count of owned slots is also the index of the next one: with 2 owned, the third slot's
  // price is due. That relies on the free slots standing first in the table.
  Charge(city, slots[std::size_t(owned)].PriceResources);
  building->Set("productionSlotsCount", owned + 1);
  return {};
}

// --- Parties. Their "friends" are the guests, without the player.

const ConfigsLib::DbEventItem& PartyRow(int id) {
  return RowWithId(ShippedTable<ConfigsLib::DbEvents>(), id);
}
std::optional<JsonObject> PartyOf(LocalCity& city, int id) {
  return city.Section("events").GetObject(std::to_string(id));
}

JsonObject StartEvent(LocalCity& city, const JsonObject& question) {
  const auto& party = PartyRow(question.GetNonNullInt("partyId"));
  Charge(city, {party.PaymentMethod.value().Resource.value()});
  // The record replaces an earlier one of the same party and starts with an empty guest list.
  city.Section("events").Set(std::to_string(party.Id), JsonObject{{"timeleft", ServerSeconds() + party.Time},
                                                                  {"friends", JsonArray()}});
  return {};
}

JsonObject HireBot(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("eventId");
  const auto party = PartyOf(city, id);
  if (!party) return {};
  const JsonArray guests = ListOf(*party, "friends");
  const auto& slots = PartyRow(id).Slots.value();
  // The number of guests picks the slot to pay for, so a full party must be turned away before the
  // index is used.
  if (guests.Size() >= slots.size()) return {};
  city.Add("cash", -slots[guests.Size()].Cost);
  // It is the same resident each time, so the id may stand in the list repeatedly; for the bonus
  // just the number of guests matters.
  guests.Add(Residents::All().front().GetNonNullInt("player_id"));
  return {};
}

// Who has accepted the invitation is there, whether or not the player has read it.
void SeatWaitingGuests(LocalCity& city, int partyId) {
  const JsonObject answers = city.Section("requestsAccepted");
  // The ids are gathered first and removed after the loop, as removing them on the way would
  // change the object being walked.
  std::vector<std::string> seated;
  for (const auto& [id, answer] : answers) {
    if (answer.AsObject().GetInt("eventId", 0) != partyId) continue;
    SocialLife::SeatGuest(city, answer.AsObject());
    seated.push_back(id);
  }
  for (const std::string& id : seated) answers.Remove(id);
}

JsonObject EndParty(LocalCity& city, int id) {
  const auto party = PartyOf(city, id);
  if (!party || !IsRipe(*party)) return city.Give({});
  // Waiting guests must be seated before the list is counted below, or their share of the bonus
  // would be missing.
  SeatWaitingGuests(city, id);
  const auto& row = PartyRow(id);
  DbResource bonus = row.Bonus.value().Resource.value();
  // Each guest adds the bonus of the slot at his place: a base of 100 and slots of 10, 20 and 30
  // give 130 with two guests. Guests beyond the slots of the table add nothing.
  const std::size_t guests = std::min(ListOf(*party, "friends").Size(), row.Slots.value().size());
  for (std::size_t i = 0; i < guests; ++i)
    bonus.Count += (*row.Slots)[i].Bonus.value().Resource.value().Count;
  city.Section("events").Remove(std::to_string(id));
  return city.Give(CityTables::Drop({bonus}));
}

JsonObject FinishEvent(LocalCity& city, const JsonObject& question) {
  return EndParty(city, question.GetNonNullInt("partyId"));
}

// --- Saving time

int LeastPrice(std::int64_t end, SpeedUpCostType tariff) {
  // The grace is taken off the wait in the player's favour: an end 65 seconds away is priced as 60
  // seconds.
  return ShippedHandler<Ostrel::SpeedUpCostDB>()->GetSpeedUpCost(
      TimeSpan::Seconds(static_cast<double>(end - ServerSeconds() - graceSeconds)), tariff);
}

// When the craft that the player hurries is over. The game begins each a moment later: a price too low for
// the one at work is meant for the last seconds of the one before, which is done here.
std::optional<std::int64_t> EndOfHurriedCraft(LocalCity& city, const JsonObject& question) {
  const std::int64_t now = ServerSeconds();
  bool hasJustEnded = false;
  // The walk relies on the queue's order, where ends rise. With now at 100 and ends at 97 and 400,
  // the first counts as just ended; a price below that of the second then means the first, and
  // nothing remains to be hurried.
  for (const JsonValue& slot : QueueAt(city, question.GetNonNullInt("sceneId"))) {
    const std::int64_t end = slot.AsObject().GetLong("endTime", 0);
    if (end <= now) {
      hasJustEnded = end >= now - graceSeconds;
    } else if (hasJustEnded && question.GetInt("cash", 0) < LeastPrice(end, SpeedUpCostType::craft)) {
      return {};
    } else {
      return end;
    }
  }
  return {};
}

// When the wait that the question names is over, and which tariff holds for it.
std::pair<std::int64_t, SpeedUpCostType> WaitNamedBy(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const std::string type = question.GetText("type");
  // An end of 0 stands for no wait at all, here and for the other kinds.
  if (type == "craft") return {EndOfHurriedCraft(city, question).value_or(0), SpeedUpCostType::craft};
  if (type == "flushStepCd") {
    const auto site = city.Section("notReadyBuildings").GetObject(std::to_string(sceneId));
    return {site ? site->GetLong("cdTimeStep", 0) : 0, SpeedUpCostType::building_steps};
  }
  const bool isParty = type == "flushEvent";
  const auto timer = isParty ? PartyOf(city, question.GetNonNullInt("eventId")) : TimerAt(city, sceneId);
  // What is neither a craft, a step nor a party is taken as the building's own timer, at the
  // tariff of productions.
  return {timer ? timer->GetLong("timeleft", 0) : 0,
          isParty ? SpeedUpCostType::events : SpeedUpCostType::production};
}

// The player saw his price a moment ago, when there was more to wait. Less than it is now he never pays.
int PriceOfSpeedUp(LocalCity& city, const JsonObject& question) {
  const int asked = question.GetInt("cash", 0);
  const auto [end, tariff] = WaitNamedBy(city, question);
  // Just the wait of a building step can be free, depending on the player's level.
  const bool isFree =
      tariff == SpeedUpCostType::building_steps &&
      ShippedHandler<Ostrel::SpeedUpCostDB>()->IsBuildingSpeedUpFree(city.Player().GetInt("level", 1) - 1);
  const int least = isFree ? 0 : LeastPrice(end, tariff);
  // With 10 asked and 8 due, the player pays the 10 he saw. With 5 asked and 8 due, he pays 8 and
  // the difference is logged.
  if (asked >= least) return asked;
  LogError("The game pays {} diamonds for a wait that costs {}", asked, least);
  return least;
}

// The city's first tutorial shows how to save time, at no price.
bool PlaysFirstTutorial(LocalCity& city) {
  using enum Ostrel::TrackCode;
  const auto hasCome = [steps = city.List("tutorialSteps")](Ostrel::TrackCode step) {
    return Contains(steps, JsonValue(static_cast<int>(step)));
  };
  // The step that marks it as passed ends the free haste for good; before that, either the mark of
  // a new player or the finished administration step is needed.
  return !hasCome(first_start_tutor_passed) &&
         (city.Profile().GetBool("new_player", false) || hasCome(set_administratoin_finished));
}

JsonObject FlushTimer(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const std::string type = question.GetText("type");
  // The question's own word is not enough; the state of the city must agree.
  const bool isFree = question.GetBool("free_tutor", false) && PlaysFirstTutorial(city);
  // The price comes from the wait that is left, so it must be taken before the timers below are
  // moved.
  if (!isFree) city.Add("cash", -PriceOfSpeedUp(city, question));
  if (type == "craft") {
    if (const auto end = EndOfHurriedCraft(city, question)) HurryCraft(city, sceneId, *end);
  } else if (type == "flushStepCd") {
    HurryCooldown(city, sceneId);
  } else if (const auto timer = type == "flushEvent" ? PartyOf(city, question.GetNonNullInt("eventId"))
                                                     : TimerAt(city, sceneId)) {
    // An end of now is ripe at once, but nothing is collected here; that takes a question of its
    // own.
    timer->Set("timeleft", ServerSeconds());
  }
  return {};
}

// A film that has just been seen helps once, like a friend.
bool TakeHelpOfFilm(LocalCity& city) {
  if (city.Section("lastFilm").GetText("place") != "ad_accelerate") return false;
  // Removing the note is what makes the help count once, so ask this just when the help will be
  // used.
  city.Profile().Remove("lastFilm");
  return true;
}

// Finds the wait that help for a building applies to: a running party if the building hosts one,
// otherwise its own production or rent. If several of its parties run, the last in the table is
// taken. It holds no timer where nothing is running, and then it is neither over nor can it be
// shortened.
struct HelpedWait {
  std::optional<int> partyId;  // of a club
  std::optional<JsonObject> timer;

  HelpedWait(LocalCity& city, int sceneId) {
    const int entityId = RowAt(city, sceneId).Id;
    for (const auto& party : ShippedTable<ConfigsLib::DbEvents>()) {
      if (party.BuildingId == entityId && PartyOf(city, party.Id)) partyId = party.Id;
    }
    timer = partyId ? PartyOf(city, *partyId) : TimerAt(city, sceneId);
  }
  bool IsOver() const { return timer && IsRipe(*timer); }
  void Shorten() const {
    if (timer)
      timer->Set("timeleft",
                 timer->GetLong("timeleft", 0) - ShippedTable<ConfigsLib::DbConstants>().FriendHelpTimeSec);
  }
};

// A friend collects what is ripe, or shortens the wait.
JsonObject UseAssistance(LocalCity& city, const JsonObject& question) {
  const int sceneId = question.GetNonNullInt("sceneId");
  const std::string key = question.GetText("assistKey");
  const bool wasHelped =
      key == "ad_accelerate" ? TakeHelpOfFilm(city) : SocialLife::TakeHelp(city, sceneId, key);
  // The help has been used up by now, so "delete" discards it without any effect on the building.
  if (!wasHelped || question.GetText("type") == "delete") return city.Give({});
  const HelpedWait wait(city, sceneId);
  // A ripe wait is collected right away. One that becomes ripe through the shortening below is
  // left for the next click or help.
  if (wait.IsOver())
    return wait.partyId ? EndParty(city, *wait.partyId) : Harvest(city, sceneId, question.GetInt("bonus", 0));
  wait.Shorten();
  return city.Give({});
}

// The game notes for which building he sees a film, since it may end between the film and its help.
void UseHelpOfFilm(LocalCity& city) {
  // The film is taken first, so without one no wait is looked up. The building comes from the
  // noted variable, as no question names it here.
  if (TakeHelpOfFilm(city))
    HelpedWait(city, city.Section("clientVars").GetInt("filmForBuilding", 0)).Shorten();
}

const SessionSteps productionSteps{{"film for a building", UseHelpOfFilm}};
const CityAnswers productionAnswers{
    {"Building\\ClickBuilding", ClickBuilding},
    {"Building\\StartProduction", StartProduction},
    {"Building\\BuyProductionSlot", BuyProductionSlot},
    {"Craft\\CraftItem", CraftItem},
    {"Craft\\CraftAward", CraftAward},
    {"Event\\StartEvent", StartEvent},
    {"Event\\FinishEvent", FinishEvent},
    {"HireBot", HireBot},
    {"FlushTimer", FlushTimer},
    {"Assistance\\UseAssistance", UseAssistance},
};

}  // namespace

void Buildings::HandOutCrafts(LocalCity& city, int sceneId) {
  // No end time is checked, so unfinished crafts are paid in full. The queue is removed
  // afterwards, which keeps them from being handed out again.
  for (const JsonValue& slot : QueueAt(city, sceneId)) HandOutCraft(city, slot.AsObject());
  city.Section("craft").Remove(std::to_string(sceneId));
}

void Buildings::BeginRent(LocalCity& city, int sceneId) {
  const ConfigsLib::DbEntity& row = RowAt(city, sceneId);
  if (!CityTables::ProducesByItself(row.Id)) return;
  // The end is added to the ready record beside its scene id. It counts the full time from now, so
  // rent left lying for long does not pile up.
  SectionOf(city.Section("readyBuildings"), std::to_string(sceneId))
      .Set("timeleft", ServerSeconds() + row.ProductionTime);
}

}  // namespace Vestra
