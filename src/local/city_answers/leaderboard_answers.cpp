#include <algorithm>

#include "local/city/city.h"
#include "local/city/population.h"
#include "local/city_answers/promotions/listed_promotion.h"

// Contests of a group. One begins when the player first asks for it, and ends with its event: nobody is
// overtaken who can no longer score. Its rivals are residents, who score by the clock.
namespace Vestra {

using namespace platform;

namespace {

void RankPlayers(LocalCity& city, const JsonObject& board) {
  const std::int64_t seconds =
      std::min(ServerSeconds(), board.GetLong("awardTime", 0)) - board.GetLong("start", 0);
  std::vector<std::pair<int, int>> scores{{city.Player().GetInt("player_id", 0), board.GetInt("score", 0)}};
  for (const JsonObject& resident : Residents::All()) {
    if (const auto pace = resident.GetInt("scorePerDay"))
      scores.emplace_back(resident.GetNonNullInt("player_id"),
                          *pace * std::max<std::int64_t>(0, seconds) / 86400);
  }
  std::ranges::stable_sort(scores, std::greater(), &std::pair<int, int>::second);
  const JsonArray ranked;
  for (const auto& [id, score] : scores)
    ranked.Add(JsonObject{{"playerId", id}, {"rank", ranked.Size() + 1}, {"score", score}});
  board.Set("scores", ranked);
}

std::optional<ListedPromotion> EventOf(LocalCity& city, int groupId) {
  for (const ListedPromotion& event : ListedPromotion::All(city)) {
    if (event.Vars().GetInt("groupId") == groupId) return event;
  }
  return {};
}

// However late he joins, the rivals are only a few hours ahead of him.
JsonObject BeginContest(LocalCity& city, int groupId) {
  const JsonObject board = ServerContent("leaderboard.json");
  const auto seconds = [&](std::string_view hours) { return 3600 * board.GetNonNullInt(hours); };
  const std::int64_t now = ServerSeconds();
  std::int64_t end = now + seconds("mostHours");
  if (const auto event = EventOf(city, groupId)) end = std::min(end, event->EndTime());
  board.Set("id", groupId);
  board.Set("start", now - seconds("hoursAhead"));
  board.Set("awardTime", end);
  board.Set("expire", end + seconds("hoursShown"));
  city.List("leaderboards").Add(board);
  return board;
}

JsonObject GetGroupInfo(LocalCity& city, const JsonObject& question) {
  const int id = question.GetNonNullInt("group_id");
  const auto running = FindIn(city.List("leaderboards"), "id", id);
  const JsonObject board = running ? *running : BeginContest(city, id);
  RankPlayers(city, board);
  return board;
}

JsonObject GetGroupScores(LocalCity& city, const JsonObject& question) {
  return {{"scores", GetGroupInfo(city, question)["scores"]}};
}

// The first tier that reaches down to the player's rank, or else the last.
JsonObject GetGroupAward(LocalCity& city, const JsonObject& question) {
  const JsonObject board = GetGroupInfo(city, question);
  if (board.GetBool("awarded", false) || ServerSeconds() < board.GetLong("awardTime", 0))
    return city.Give({});
  board.Set("awarded", true);
  const auto own = FindIn(ListOf(board, "scores"), "playerId", city.Player().GetInt("player_id", 0));
  JsonArray awards;
  for (const JsonValue& tier : ListOf(board, "awardTiers")) {
    awards = ListOf(tier.AsObject(), "awards");
    if (tier.AsObject().GetInt("rank") >= own->GetInt("rank")) break;
  }
  return city.Give(awards);
}

// An award waits for the player, however long he stays away. While its event goes on, nobody joins the same
// contest again.
void FollowContests(LocalCity& city) {
  const JsonArray listed;
  for (const JsonValue& entry : city.List("leaderboards")) {
    const JsonObject board = entry.AsObject();
    if (board.GetBool("awarded", false) && board.GetLong("expire", 0) <= ServerSeconds() &&
        !EventOf(city, board.GetNonNullInt("id")))
      continue;
    RankPlayers(city, board);
    listed.Add(board);
  }
  city.Profile().Set("leaderboards", listed);
}

const SessionSteps leaderboardSteps{{"leaderboards", FollowContests}};

const CityAnswers leaderboardAnswers{
    {"Leaderboards\\GetGroupInfo", GetGroupInfo},
    {"Leaderboards\\GetGroupScores", GetGroupScores},
    {"Leaderboards\\GetAward", GetGroupAward},
};

}  // namespace
}  // namespace Vestra
