/*
 * Answers the game's questions about friends and their towns, and pays for help given there. Towns
 * and records are put together from the residents' data for each question, while the city keeps
 * which buildings the player has helped, per friend and for the current day. The friend list, the
 * visit and the help itself all read that same list, so the number left and the limit agree.
 */
#include "core/collections/sequences.h"
#include "local/city/city.h"
#include "local/city/city_clock.h"
#include "local/city/city_tables.h"
#include "local/city/population.h"
#include "local/city/resident_towns.h"
#include "local/city_answers/social/social_life.h"

// Friends and their cities. The player may help five buildings of each in a day.
namespace Vestra {

using namespace platform;

namespace {

constexpr int helpsPerDay = SocialLife::kHelpsPerDay;

// The scene ids, of today.
JsonArray HelpsGivenTo(LocalCity& city, int friendId) {
  // Even a mere look starts the new day: a list from another day is cleared before today's number
  // is set. The returned list belongs to the city, so what Assist adds to it is kept.
  const JsonObject helps = SectionOf(city.Section("helpsGiven"), std::to_string(friendId));
  const std::int64_t today = DayOf(ServerSeconds());
  if (helps.GetLong("day", 0) != today) helps.Clear();
  helps.Set("day", today);
  return ListOf(helps, "sceneIds");
}

JsonObject FriendRecord(LocalCity& city, const JsonObject& resident) {
  const int id = resident.GetNonNullInt("player_id");
  const JsonObject record = SocialLife::RecordOf(city, resident);
  // After two helps today, 5 - 2 leaves 3.
  const JsonObject help{{"left", helpsPerDay - static_cast<int>(HelpsGivenTo(city, id).Size())}};
  // Written by the daily help in SocialLife; the field is absent until this friend has helped
  // once.
  if (const JsonValue* last = SectionOf(city.Section("social"), "helpedAt").Find(std::to_string(id)))
    help.Set("lastReceived", *last);
  record.Set("assistance", help);
  return record;
}

// With a network: those of its members who play.
JsonObject GetFriends(LocalCity& city, const JsonObject& question) {
  const JsonArray friends;
  for (const JsonObject& resident : Residents::All()) {
    if (!question.Contains("network_id")) {
      if (SocialLife::RelationTo(city, resident) == "friend") friends.Add(FriendRecord(city, resident));
    } else if (Contains(ListOf(question, "friends"), JsonValue(resident.GetText("facebook")))) {
      const JsonObject record = FriendRecord(city, resident);
      record.Set("source", "0");
      friends.Add(record);
    }
  }
  return {{"friends", friends}};
}

JsonObject GetFriendsShortInfo(LocalCity&, const JsonObject& question) {
  const JsonObject info;
  for (const JsonValue& id : ListOf(question, "friends")) {
    // Unknown ids are left out of the answer, whereas GetFriendInfo raises an error for one.
    if (const auto resident = Residents::Find(id.ToInt()))
      info.Set(std::to_string(id.ToInt()), Residents::PlayerRecord(*resident));
  }
  return {{"info", info}};
}

// Every other one is ripe.
JsonObject ProductionsIn(const JsonObject& visited) {
  const JsonObject productions;
  for (const JsonValue& placed : ListOf(visited, "entities")) {
    const int sceneId = placed.AsObject().GetNonNullInt("sceneId");
    const auto production = CityTables::ProductionOf(placed.AsObject().GetNonNullInt("entityId"), 1);
    // Only buildings that are listed as ready and have a production 1 get an entry.
    if (!production || !SectionOf(visited, "readyBuildings").Contains(std::to_string(sceneId))) continue;
    // Despite its name, "timeleft" holds a point in time. For scene 8 it lies a full production
    // ahead; for scene 9 it was a second ago, so that one is done.
    const std::int64_t end = ServerSeconds() + (sceneId % 2 == 0 ? production->seconds : -1);
    productions.Set(std::to_string(sceneId), JsonObject{{"productionId", 1}, {"timeleft", end}});
  }
  return productions;
}

// Other friends wait to help nearly everywhere. They leave him the oldest houses, or a large town would be
// full of bubbles.
JsonObject HelpsOfOthers(const JsonObject& visited) {
  constexpr int leftToHim = 12, helpersAtOnce = 5;  // more don't find work at one building
  const JsonObject helps;
  int houses = 0;
  for (const auto& [sceneId, ready] : SectionOf(visited, "readyBuildings")) {
    // Counts in the order of the section: of 15 buildings the first 12 get no entry, and the 13th
    // to 15th get five helpers each.
    if (++houses > leftToHim) helps.Set(sceneId, JsonObject{{"available", helpersAtOnce}, {"used", 0}});
  }
  return helps;
}

JsonObject GetFriendInfo(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("game_friend_id");
  const auto resident = Residents::Find(id);
  if (!resident) Raise("There is no player {}", id);
  const JsonObject visited = TownOfResident(*resident);
  // ProductionsIn reads the entities and ready buildings of this same town, so it needs the town
  // first.
  visited.Set("productions", ProductionsIn(visited));
  visited.Set("greetingMessage", InGameLanguage(SectionOf(*resident, "greeting")));
  // "player" lists the scene ids that he has helped today, "friend" the help that others offer.
  visited.Set("assistance",
              JsonObject{{"player", HelpsGivenTo(city, id)}, {"friend", HelpsOfOthers(visited)}});
  return visited;
}

// The last help of the day brings energy.
JsonObject Assist(LocalCity& city, const JsonObject& question) {
  const JsonArray helped = HelpsGivenTo(city, question.GetNonNullInt("game_friend_id"));
  const int sceneId = question.GetNonNullInt("sceneId");
  // A sixth help, or a second one at the same building, is neither recorded nor paid, but still
  // gets a regular answer.
  if (helped.Size() >= helpsPerDay || Contains(helped, JsonValue(sceneId))) return city.Give({});
  // Must come before the awards are chosen: the fifth help brings the size to 5, and only then
  // does the comparison below pick "lastHelpAwards".
  helped.Add(sceneId);
  const JsonObject pay = ServerContent("population.json");
  return city.Give(ListOf(pay, helped.Size() == helpsPerDay ? "lastHelpAwards" : "helpAwards"));
}

// Friends and bots share one handler, and so the same daily limit for each resident.
const CityAnswers visitAnswers{
    {"Friend\\GetFriends", GetFriends},       {"Friend\\GetFriendsShortInfo", GetFriendsShortInfo},
    {"Friend\\GetFriendInfo", GetFriendInfo}, {"Assistance\\AssistFriend", Assist},
    {"Assistance\\AssistBot", Assist},
};

}  // namespace
}  // namespace Vestra
