/*
 * Leads a promotion through its states and rounds, and keeps its times, stages and contests in the
 * city's "promotions" section. List begins a round, Enter moves it from state to state and tells
 * the registered steps, and an "againable" one goes back to waiting through WaitAgain. The objects
 * hold just the id and a reference to the city, so several for one promotion see the same data,
 * and the city must outlive them.
 */
#include "local/city_answers/promotions/listed_promotion.h"

namespace Vestra {

using namespace platform;

namespace {

using enum Ostrel::PromotionStatus;
using Ostrel::PromotionStatusExt::HasEnded;

// The other two states have no section: State() derives canTakeAward from a variable, and
// waitToStart is the absence of a mark. The order here decides which mark State() finds first.
constexpr Ostrel::PromotionStatus keptStates[] = {failed, finished, started, showed};

// Wherever a kind names its actions.
void CollectActions(const JsonValue& value, std::string_view name, std::vector<int>& ids) {
  // Elements of an array go by the array's name, members of an object by their own. So {"awards":
  // [5, {"count": 2}]} gives 5 but not 2, and {"type": "award", "id": 9} gives 9, though a plain
  // "id" is passed over.
  const bool namesAction = name == "awards" || name == "actions" || name == "actionId" || name == "awardId" ||
                           name.ends_with("Awards") || name.ends_with("ActionId");
  if (value.Kind() == JsonKind::Whole && namesAction) ids.push_back(value.ToInt());
  if (value.Kind() == JsonKind::Array) {
    for (const JsonValue& element : value.AsArray()) CollectActions(element, name, ids);
  }
  if (value.Kind() == JsonKind::Object) {
    const bool isShopOffer = value.AsObject().GetText("type") == "award";
    for (const auto& [key, member] : value.AsObject())
      CollectActions(member, isShopOffer && key == "id" ? "actionId" : key, ids);
  }
}

void ForgetQuest(LocalCity& city, int id) {
  const JsonObject quests = city.Section("quests");
  // "complete" holds bare ids, the other two lists hold objects with an "id", hence the two ways
  // of removing.
  RemoveId(ListOf(quests, "complete"), id);
  for (const char* name : {"active", "failed"}) {
    const JsonArray others;
    for (const JsonValue& quest : ListOf(quests, name)) {
      if (quest.AsObject().GetInt("id") != id) others.Add(quest);
    }
    quests.Set(name, others);
  }
}

}  // namespace

ListedPromotion ListedPromotion::Asked(LocalCity& city, const JsonObject& question) {
  return {city, question.GetNonNullInt("promotion_id")};
}

std::vector<ListedPromotion> ListedPromotion::All(LocalCity& city) {
  // A list apart from the section, so a caller may list or unlist promotions while going through
  // it.
  std::vector<ListedPromotion> all;
  for (const auto& [id, _] : SectionOf(city.Section("promotions"), "available"))
    all.emplace_back(city, JsonValue(id).ToInt());
  return all;
}

std::optional<ListedPromotion> ListedPromotion::Running(LocalCity& city, Ostrel::PromotionType type) {
  for (const ListedPromotion& promotion : All(city)) {
    if (promotion.Is(type) && Ostrel::PromotionStatusExt::IsActive(promotion.State())) return promotion;
  }
  return {};
}

JsonObject ListedPromotion::Listing() const {
  return Part("available").GetObject(key_).value_or(JsonObject());
}

bool ListedPromotion::IsOffer() const {
  Ostrel::PromotionType type;
  // The type has no value until FromName succeeds, so the order of the two conditions matters.
  return FromName(Listing().GetText("type"), type) && Ostrel::IsOffer(type);
}

// --- Its state

ListedPromotion::Status ListedPromotion::State() const {
  for (const Status state : keptStates) {
    if (!SectionOf(Part("states"), NameOf(state)).Contains(key_)) continue;
    return state == started && Vars().GetBool("canTakeAward", false) ? canTakeAward : state;
  }
  return waitToStart;
}

// Each state is kept with the time at which it began. The game starts a promotion anew for each stage.
void ListedPromotion::Enter(Status state) const {
  const JsonObject states = Part("states");
  // canTakeAward is never stored, and entering the present state again neither renews its time nor
  // runs the steps a second time.
  if (state == canTakeAward || SectionOf(states, NameOf(state)).Contains(key_)) return;
  for (const Status other : keptStates) SectionOf(states, NameOf(other)).Remove(key_);
  // Going back to waiting just clears the marks. The steps hear of waitToStart from BeginRound
  // instead.
  if (state == waitToStart) return;
  SectionOf(states, NameOf(state)).Set(key_, ServerSeconds());

  if (state == failed)
    SectionOf(states, "failedLog").Set(key_, JsonObject{{"level", city_.Player()["level"]}});
  if (!HasEnded(state)) StartClock();
  if (HasEnded(state)) RemoveItems("removeItemsAtEnd");
  if (state == failed) ForgetQuests();
  if (HasEnded(state) && Is(Ostrel::PromotionType::quest_chain))
    Part("backlog").Set("last_quest_promotion", ServerSeconds());
  // Has to come before WaitAgain, which clears the variables that the steps may still need and
  // then tells them of waitToStart.
  Tell(state);
  if (HasEnded(state) && Parameters().GetBool("againable", false)) WaitAgain();
}

void ListedPromotion::Tell(Status state) const {
  for (const auto& [_, step] : PromotionSteps::Entries()) step(city_, *this, state);
}

// --- Its rounds

void ListedPromotion::List(const JsonObject& listing) const {
  // Set first, because BeginRound reads from the listing which actions and quests to forget.
  Part("available").Set(key_, listing);
  BeginRound();
}

void ListedPromotion::Unlist() const {
  for (const char* part : {"available", "vars", "promotion_quests"}) Part(part).Remove(key_);
}

void ListedPromotion::BeginRound() const {
  // The variables, award counts and quests go before the steps are told, so these find a fresh
  // round.
  Part("vars").Remove(key_);
  std::vector<int> actions;
  CollectActions(Listing(), "", actions);
  for (const int id : actions) {
    for (const char* period : {"today", "total"})
      SectionOf(Part("awards"), period).Remove(std::to_string(id));
  }
  ForgetQuests();
  Tell(waitToStart);
}

void ListedPromotion::ForgetQuests() const {
  for (const JsonValue& quest : Listing().GetArray("quests").value_or(JsonArray()))
    ForgetQuest(city_, quest.AsObject().GetNonNullInt("id"));
}

void ListedPromotion::WaitAgain() const {
  // This also clears the "failedLog" entry, which is kept among the states.
  for (const auto& [_, ofState] : Part("states")) ofState.AsObject().Remove(key_);
  const JsonObject listing = Listing();
  // With "until" left in place, StartClock would take the clock for running and give the new round
  // no time of its own.
  for (const char* name : {"from", "until", "actual", "isStartGiftsGiven", "hasRemoveItemsAtShowed"})
    listing.Remove(name);
  listing.Set("restarted", listing.GetInt("restarted", 0) + 1);
  BeginRound();
}

// The game never lets a promotion run past its "actual", so one that can be prolonged has none.
void ListedPromotion::StartClock() const {
  const JsonObject listing = Listing();
  const int length = listing.GetInt("length", 0);
  // The clock starts with the first state that calls for it, and a later one doesn't extend it.
  // With a length of 3600 and a start at 1000, "until" becomes 4600.
  if (length == 0 || listing.Contains("until")) return;
  listing.Set("from", ServerSeconds());
  listing.Set("until", ServerSeconds() + length);
  if (!listing.Contains("prolongations")) listing.Set("actual", ServerSeconds() + length);
}

bool ListedPromotion::HasRunOut() const { return ServerSeconds() >= Listing().GetLong("until", INT64_MAX); }

std::int64_t ListedPromotion::EndTime() const {
  // The "endTime" among the variables goes before the listing's "until". With neither, the end is
  // never reached.
  return Vars().GetLong("endTime", Listing().GetLong("until", INT64_MAX));
}

void ListedPromotion::JoinContest() const {
  const auto contest = Parameters().GetObject("leaderboards");
  if (!contest || Vars().GetInt("stage", 0) < contest->GetNonNullInt("stage") || ServerSeconds() >= EndTime())
    return;
  const JsonObject promotions = city_.Section("promotions");
  // The counter gives each contest a new group number: after 3 contests the next is group 4.
  promotions.Set("contests", promotions.GetInt("contests", 0) + 1);
  Vars().Set("groupId", promotions["contests"]);
}

// --- What it gives and takes

void ListedPromotion::CountAward(int actionId, bool stop) const {
  const JsonObject listing = Listing(), vars = Vars();
  const JsonArray awards = listing.GetArray("awards").value_or(JsonArray());
  const std::size_t stage = vars.GetInt("stage", 0);
  // With awards [5, 7, 9] and stage 1, action 7 belongs to the stage. It moves the stage to 2 if
  // the listing has "quests_stages"; otherwise it is noted as claimed. At the last stage the
  // repeat count rises instead, so the stage never points past the list.
  const bool isOfStage = stage < awards.Size() && awards[stage].ToInt() == actionId;
  if (isOfStage) vars.Remove("canTakeAward");
  if (stop) return Enter(finished);
  if (!isOfStage || !listing.Contains("quests_stages")) return AddId(ListOf(vars, "claimedAwards"), actionId);
  const char* counter = stage + 1 < awards.Size() ? "stage" : "stageRepeatCount";
  vars.Set(counter, vars.GetInt(counter, 0) + 1);
  // Comes after the stage has moved on, since JoinContest compares it with the stage at which
  // contests begin.
  if (!vars.Contains("groupId")) JoinContest();
}

void ListedPromotion::RemoveItems(std::string_view parameter) const {
  // Adds the negative of what the player holds: 3 held means -3, which leaves none.
  for (const JsonValue& id : Parameters().GetArray(parameter).value_or(JsonArray()))
    city_.Add("item", -city_.Holds(id.ToInt()), id.ToInt());
}

}  // namespace Vestra
