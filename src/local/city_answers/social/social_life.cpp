/*
 * Lets the residents act towards the player over time. Other code queues a deed with Plan, and
 * Advance later carries out those that have come due, then starts the day's round of help and
 * requests if the day has changed. All of it works on shared state: the section "social" holds
 * relations, planned deeds, gifts and a running number, while requests, assistance and wake-up
 * lists sit in sections of their own. At the start of a session the same Advance runs first, and
 * the weekly gift and the welcome after a long absence build on its results.
 */
#include "local/city_answers/social/social_life.h"

#include <algorithm>

#include "local/city/city_tables.h"
#include "local/city/player_calendar.h"
#include "local/city/population.h"
#include "local/city_answers/buildings/buildings.h"

namespace Vestra::SocialLife {

using namespace platform;

namespace {

using Messages = std::vector<JsonObject>;

constexpr int asleepAfterDays = 5;

// The object comes back by value, yet what is set on it lands in the city: callers write through
// such temporaries throughout.
JsonObject Life(LocalCity& city) { return city.Section("social"); }
int IdOf(const JsonObject& resident) { return resident.GetNonNullInt("player_id"); }

// One counter serves requests, help keys and gifts alike, so a number is not used twice among
// them. The first one given is 1.
int NextNumber(LocalCity& city) {
  const int number = Life(city).GetInt("lastNumber", 0) + 1;
  Life(city).Set("lastNumber", number);
  return number;
}

JsonObject NewsOf(std::string_view type, int playerId) { return {{"type", type}, {"friend_id", playerId}}; }

// A request of his ("create"), or his answer to one of the player's ("accept").
JsonObject Post(LocalCity& city, std::string_view type, int playerId, const JsonObject& about) {
  // An item takes precedence: only without an "itemId" is the subject an event. So {"itemId": 7}
  // with "create" is stored in "requests" as type "request" with status 0, and with "accept" in
  // "requestsAccepted" with status 1.
  const bool isAnswer = type == "accept", isItem = about.Contains("itemId");
  const char* const subject = isItem ? "itemId" : "eventId";
  const char* const kind = isItem ? "request" : "event";
  const int id = NextNumber(city);
  const std::int64_t time = ServerSeconds();
  // The resident's id goes under a different name in each of the two sections, and the number
  // serves as the key.
  city.Section(isAnswer ? "requestsAccepted" : "requests")
      .Set(std::to_string(id), JsonObject{{isAnswer ? "game_friend_id" : "game_player_id", playerId},
                                          {"type", kind},
                                          {subject, about[subject]},
                                          {"status", isAnswer ? 1 : 0},
                                          {"createdAt", time}});
  return {{"type", type},    {"request_id", id}, {"friend_id", playerId},
          {"subtype", kind}, {"adInfo", about},  {"createdAt", time}};
}

// --- Deeds

void AnswerFriendRequest(LocalCity& city, const JsonObject& resident, Messages& told) {
  const std::string answer = resident.GetText("answers", "yes");
  // The relation is checked again because it may have changed since the deed was planned. "never"
  // leaves the request standing as "asked"; an answer other than "yes" and "never" declines it.
  if (RelationTo(city, resident) != "asked" || answer == "never") return;
  SetRelation(city, IdOf(resident), answer == "yes" ? "friend" : "stranger");
  told.push_back(NewsOf(answer == "yes" ? "accepted_request" : "decline_request", IdOf(resident)));
}

void Return(LocalCity& city, int playerId, Messages& told) {
  const std::int64_t time = ServerSeconds();
  const JsonObject wakeUp = city.Section("wake_up");
  // RecordOf reads this time, and through it the resident counts as awake again.
  SectionOf(Life(city), "returnedAt").Set(std::to_string(playerId), time);
  // The list is built anew without him and then replaces the old one, so nothing is removed from a
  // list while it is being walked.
  const JsonArray stillAway;
  for (const JsonValue& called : ListOf(wakeUp, "not_awakened_friends"))
    if (called.AsObject().GetInt("playerId") != playerId) stillAway.Add(called);
  wakeUp.Set("not_awakened_friends", stillAway);
  ListOf(wakeUp, "awakened_friends").Add(JsonObject{{"playerId", playerId}, {"time", time}});
  told.emplace_back(NewsOf("wake_up", playerId)).Set("time", time);
}

// It counts from when the player can see it: what came due long ago, while he was away, would have lapsed by
// now.
void Do(LocalCity& city, const JsonObject& deed, Messages& told) {
  const int playerId = IdOf(deed);
  const auto resident = Residents::Find(playerId);
  // A deed of an unknown resident is dropped, for Advance does not put it back in the queue.
  if (!resident) return;
  switch (static_cast<Deed>(deed.GetNonNullInt("deed"))) {
    case Deed::AnswersFriendRequest:
      return AnswerFriendRequest(city, *resident, told);
    case Deed::AnswersRequest:
      return told.push_back(Post(city, "accept", playerId, SectionOf(deed, "details")));
    case Deed::Returns:
      return Return(city, playerId, told);
  }
}

// --- Every day

std::vector<int> ActiveFriends(LocalCity& city) {
  std::vector<int> ids;
  // Residents marked as "bot" neither help nor ask, even if they are friends.
  for (const JsonObject& resident : ResidentsWho(city, "friend"))
    if (!resident.Contains("bot") && IsAwake(city, resident)) ids.push_back(IdOf(resident));
  return ids;
}

// Factories and shops that are at work first, then houses.
std::vector<std::string> BuildingsAtWork(LocalCity& city) {
  // The order matters: Help serves the list from the front and may not reach its end.
  std::vector<std::string> sceneIds;
  for (const auto& [sceneId, _] : city.Section("productions")) sceneIds.push_back(sceneId);
  for (const auto& [sceneId, _] : city.Section("readyBuildings"))
    if (CityTables::ProducesByItself(Buildings::RowAt(city, JsonValue(sceneId).ToInt()).Id))
      sceneIds.push_back(sceneId);
  return sceneIds;
}

// Help that still waits is not piled up.
void Help(LocalCity& city, const std::vector<int>& friends, Messages& told) {
  constexpr std::size_t helpers = 2, buildingsEach = 3;
  const JsonObject available = SectionOf(city.Section("assistance"), "available");
  if (!available.IsEmpty()) return;
  const std::vector<std::string> buildings = BuildingsAtWork(city);
  // With three friends and ten buildings, min(10, 2 * 3) gives 6 turns: buildings 0 to 2 go to
  // friends[0] and 3 to 5 to friends[1]. The same bound keeps i / buildingsEach within the
  // friends.
  for (std::size_t i = 0; i < std::min(buildings.size(), std::min(helpers, friends.size()) * buildingsEach);
       ++i) {
    const int helper = friends[i / buildingsEach];
    const std::string key = Format("help{}", NextNumber(city));
    SectionOf(available, buildings[i]).Set(key, helper);
    // FriendRecord in the visit answers shows this time as "lastReceived".
    SectionOf(Life(city), "helpedAt").Set(std::to_string(helper), ServerSeconds());
    told.push_back(
        {{"assist_key", key}, {"friend_id", helper}, {"scene_id", JsonValue(buildings[i]).ToInt()}});
  }
}

void BeginDay(LocalCity& city, std::int64_t day, Messages& told) {
  std::vector<int> friends = ActiveFriends(city);
  // Besides having nobody to act, an empty list would make the remainder below a division by zero.
  if (friends.empty()) return;
  // Each day another friend comes first: with three friends, day 20000 gives 20000 % 3 = 2, so the
  // third one leads.
  std::ranges::rotate(friends, friends.begin() + day % std::ssize(friends));
  Help(city, friends, told);
  // New requests are made only when none is left open, so they don't pile up either.
  if (!city.Section("requests").IsEmpty()) return;
  const JsonObject rules = ServerContent("friendship.json");
  const auto todays = [&](const char* list) {
    // The day picks the entry, and the list starts over at its end. The list must not be empty.
    return ListOf(rules, list)[static_cast<std::size_t>(day) % ListOf(rules, list).Size()];
  };
  told.push_back(Post(city, "create", friends.front(), {{"itemId", todays("wishes")}}));
  // The party comes from the last friend in the rotated order, who is the same as the first if
  // there is only one.
  told.push_back(Post(city, "create", friends.back(), {{"eventId", todays("parties")}}));
}

bool IsLeftAlone(LocalCity& city) {
  return city.Profile().GetBool("new_player", false) || Life(city).GetBool("isQuiet", false);
}

// --- Every session

void GiveWeeksGift(LocalCity& city) {
  const PlayerCalendar calendar(city);
  // Week tells whether a gift is due, WeekOfYear which one: in week 30 with four gifts, 30 % 4 = 2
  // picks the third.
  if (Life(city).GetInt("giftWeek", -1) == calendar.Week()) return;
  const JsonArray gifts = ListOf(ServerContent("friendship.json"), "weeklyGifts");
  Life(city).Set("giftWeek", calendar.Week());
  ListGift(city, gifts[static_cast<std::size_t>(calendar.WeekOfYear()) % gifts.Size()].ToInt());
}

// One who has stayed away has been called back by his friends.
void WelcomeBack(LocalCity& city) {
  const std::int64_t now = ServerSeconds();
  // Without a stored session the difference is 0, so a first session is no comeback.
  if (now - Life(city).GetLong("lastSession", now) < asleepAfterDays * kDay) return;
  const JsonArray callers;
  for (const int id : ActiveFriends(city)) callers.Add(JsonObject{{"playerId", id}, {"time", now}});
  city.Section("wake_up").Set("wake_up", !callers.IsEmpty());
  city.Section("wake_up").Set("wake_up_friends", callers);
}

void CatchUpWithFriends(LocalCity& city) {
  // This must come first: a friend whose return is due is then awake and can be among the callers.
  // The messages go unused here, but what they tell of is already in the city.
  Advance(city);
  if (IsLeftAlone(city)) return;
  GiveWeeksGift(city);
  WelcomeBack(city);
  // Written only after WelcomeBack, which needs the time of the session before.
  Life(city).Set("lastSession", ServerSeconds());
}

const SessionSteps socialSteps{{"friends", CatchUpWithFriends}};

}  // namespace

std::string RelationTo(LocalCity& city, const JsonObject& resident) {
  // What the city has stored wins over the relation that the resident begins with.
  return SectionOf(Life(city), "relations")
      .GetText(std::to_string(IdOf(resident)), resident.GetText("relation", "stranger"));
}

void SetRelation(LocalCity& city, int playerId, std::string_view relation) {
  SectionOf(Life(city), "relations").Set(std::to_string(playerId), relation);
}

std::vector<JsonObject> ResidentsWho(LocalCity& city, std::string_view relation) {
  std::vector<JsonObject> residents = Residents::All();
  std::erase_if(residents,
                [&](const JsonObject& resident) { return RelationTo(city, resident) != relation; });
  return residents;
}

JsonObject RecordOf(LocalCity& city, const JsonObject& resident) {
  const JsonObject record = Residents::PlayerRecord(resident);
  const std::int64_t returned =
      SectionOf(Life(city), "returnedAt").GetLong(std::to_string(IdOf(resident)), 0);
  // The later time counts, so a return never makes him seem less recently active.
  record.Set("lastActivity", std::max(record.GetLong("lastActivity", 0), returned));
  return record;
}

bool IsAwake(LocalCity& city, const JsonObject& resident) {
  // Exactly five days already count as asleep, as does a record without any activity.
  return ServerSeconds() - RecordOf(city, resident).GetLong("lastActivity", 0) < asleepAfterDays * kDay;
}

void Plan(LocalCity& city, Deed deed, int playerId, const JsonObject& details) {
  // Indexed by the value of Deed: 20 seconds for a friend request, 30 for a request, 60 for a
  // return. A new deed needs its entry here, and as the number is stored with the deed, the order
  // must stay.
  static constexpr int secondsFor[] = {20, 30, 60};
  const int kind = static_cast<int>(deed);
  ListOf(Life(city), "deeds")
      .Add(JsonObject{{"deed", kind},
                      {"player_id", playerId},
                      {"due", ServerSeconds() + secondsFor[kind]},
                      {"details", details}});
}

Messages Advance(LocalCity& city) {
  Messages told;
  const JsonArray planned = ListOf(Life(city), "deeds"), later;
  for (const JsonValue& deed : planned) {
    if (deed.AsObject().GetLong("due", 0) > ServerSeconds())
      later.Add(deed);
    else
      Do(city, deed.AsObject(), told);
  }
  // This replaces the whole queue, so nothing that Do calls may plan a deed: it would be lost
  // here.
  Life(city).Set("deeds", later);
  if (later.Size() != planned.Size()) city.HasChanged();

  const std::int64_t day = ServerSeconds() / kDay;
  // For a new player the day is not stored, so his first round begins as soon as he is no longer
  // new. Days that passed without a call are not made up for; one round follows, however many
  // there were.
  if (Life(city).GetLong("day", 0) == day || city.Profile().GetBool("new_player", false)) return told;
  Life(city).Set("day", day);
  city.Profile().Set("requestedPlayers", JsonArray());
  // A quiet city still has its day stored and its "requestedPlayers" emptied, but gets no help or
  // requests.
  if (!IsLeftAlone(city)) BeginDay(city, day, told);
  city.HasChanged();
  return told;
}

bool TakeHelp(LocalCity& city, int sceneId, std::string_view key) {
  const JsonObject available = SectionOf(city.Section("assistance"), "available");
  const JsonObject helps = SectionOf(available, std::to_string(sceneId));
  const bool wasThere = helps.Remove(key);
  // An empty entry must not stay behind: Help brings nothing while "available" has any entry, even
  // one without helpers.
  if (helps.IsEmpty()) available.Remove(std::to_string(sceneId));
  return wasThere;
}

void SeatGuest(LocalCity& city, const JsonObject& answer) {
  constexpr std::size_t mostGuests = 5;
  const auto party = city.Section("events").GetObject(std::to_string(answer.GetNonNullInt("eventId")));
  // A fifth guest still gets in; for a sixth, or for a party that is gone, nothing happens.
  if (party && ListOf(*party, "friends").Size() < mostGuests)
    ListOf(*party, "friends").Add(answer["game_friend_id"]);
}

JsonObject ListGift(LocalCity& city, int originId) {
  const int id = NextNumber(city);
  const JsonObject gift{{"id", id}, {"originId", originId}, {"createdAt", ServerSeconds()}};
  SectionOf(Life(city), "gifts").Set(std::to_string(id), gift);
  return gift;
}

}  // namespace Vestra::SocialLife
