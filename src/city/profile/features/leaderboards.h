#pragma once

#include <map>

#include "city/net/requests/social_requests.h"
#include "core/results/request_result.h"
#include "core/time/timer_manager.h"
#include "platform/loop/task.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

class BundleSet;
using NetworkRequests::PlayerScore;

struct AwardTierData {
  explicit AwardTierData(const platform::JsonObject& data);
  int Rank;  // the lowest that gets it
  Ostrel::Resources Resources;
  std::string Icon, AwardWindow;
};

// A few players who compete for a score until the time of the award.
class GroupLeaderboard final : public platform::Counted {
 public:
  explicit GroupLeaderboard(const platform::JsonObject& data);

  const int Id;
  const std::string ScoreIcon, WindowPrefabPath, ButtonPrefabPath;
  std::vector<AwardTierData> AwardTiers;
  std::vector<PlayerScore> Scores;
  bool IsAwarded;
  // Idle when the server names no such time.
  const platform::Ptr<Vestra::TimerManager::ITimer> AwardTimer, ExpireTimer;

  int GetRankByPlayerId(int playerId) const;           // 0 without a score
  const AwardTierData& GetTierByRank(int rank) const;  // raises when there are no tiers

  platform::Ptr<Vestra::RequestResult<>> FetchRivals() const;  // whom he may have unfriended since
  void Refresh();
  bool IsRefreshing = false;
  platform::DateTime RefreshTime;
  platform::Event<> Refreshed;

  void FetchAwards(Vestra::Callback<Resources> callback);  // which gives them
  void FillBundles(BundleSet& bundles) const;
};
using ILeaderboard = GroupLeaderboard;

// The boards of the player: those that the session lists, and those that promotions ask for.
class LeaderboardsController final : public platform::Counted {
 public:
  using Fetched = Vestra::RequestResult<platform::Ptr<GroupLeaderboard>>;

  explicit LeaderboardsController(const platform::JsonArray& boards);
  void Init();           // asks for the names of the rivals
  void StartTracking();  // awards that are due are offered, now and later

  std::vector<platform::Ptr<GroupLeaderboard>> Leaderboards;
  platform::Ptr<GroupLeaderboard> GetById(int groupId) const;  // empty for an unknown one
  platform::Ptr<Fetched> Fetch(int groupId);
  platform::Event<GroupLeaderboard&> OnLeaderboardAwardTime;

 private:
  void StartTracking(GroupLeaderboard& board);
  platform::Task<> GiveAwardByLastScores(platform::Ref<GroupLeaderboard> board);
  void GiveAward(GroupLeaderboard& board);

  std::map<int, platform::Ptr<Fetched>> fetching;
};

}  // namespace Ostrel
