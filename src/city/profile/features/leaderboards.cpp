#include "city/profile/features/leaderboards.h"

#include "city/config/bundles/bundle_set.h"
#include "city/feature_windows/rewards/unknown_reward_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/net/network_controller.h"
#include "city/profile/profile_controller.h"
#include "city/social/leaderboards/leaderboard_views.h"
#include "city/social/social_controller.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/time/time_manager.h"
#include "ui/screens/attention.h"

namespace Ostrel {

using namespace platform;
namespace Requests = NetworkRequests::Leaderboards;

namespace {

void AskAtOnce(NetworkRequests::RequestPtr request) {
  NetworkController::Instance->SendRequest(request, true, true);
}

Ptr<Vestra::TimerManager::ITimer> TimerUntil(const JsonObject& board, std::string_view key) {
  Vestra::TimerManager& timers = *TheProfile().TimerManager;
  const std::int64_t time = board.GetLong(key, 0);
  if (time == 0) return timers.MakeTimer();
  return timers.MakeTimer(Vestra::TheTime().ServerTimestampToClientTime(time));
}

Ptr<Vestra::RequestResult<>> FetchNamesFor(const std::vector<PlayerScore>& scores) {
  const ProfileController& player = TheProfile();
  std::vector<int> ids;
  for (const PlayerScore& score : scores) {
    if (score.PlayerId != player.PlayerId) ids.push_back(score.PlayerId);
  }
  return player.SocialController->FetchPlayers(ids);
}

}  // namespace

AwardTierData::AwardTierData(const JsonObject& data)
    : Rank(data["rank"].ToInt()),
      Resources(NetworkRequests::AwardsOf(data)),
      Icon(data.GetText("icon")),
      AwardWindow(data.GetText("awardWindow")) {}

GroupLeaderboard::GroupLeaderboard(const JsonObject& data)
    : Id(data.GetInt("id", -1)),
      ScoreIcon(data.GetText("scoreIcon")),
      WindowPrefabPath(data.GetText("windowPrefabPath")),
      ButtonPrefabPath(data.GetText("buttonPrefabPath")),
      IsAwarded(data.GetBool("awarded", false)),
      AwardTimer(TimerUntil(data, "awardTime")),
      ExpireTimer(TimerUntil(data, "expire")) {
  for (const JsonValue& tier : data.GetArray("awardTiers").value_or(JsonArray()))
    AwardTiers.emplace_back(tier.AsObject());
  for (const JsonValue& score : data.GetArray("scores").value_or(JsonArray()))
    Scores.emplace_back(score.AsObject());
}

int GroupLeaderboard::GetRankByPlayerId(int playerId) const {
  const auto found = std::ranges::find(Scores, playerId, &PlayerScore::PlayerId);
  return found == Scores.end() ? 0 : found->Rank;
}

const AwardTierData& GroupLeaderboard::GetTierByRank(int rank) const {
  if (AwardTiers.empty()) Raise("Leaderboard {} has no awards", Id);
  const auto found = std::ranges::find_if(AwardTiers, [&](const auto& tier) { return tier.Rank >= rank; });
  return found == AwardTiers.end() ? AwardTiers.back() : *found;
}

Ptr<Vestra::RequestResult<>> GroupLeaderboard::FetchRivals() const { return FetchNamesFor(Scores); }

// The scores change only when there is a name for each.
void GroupLeaderboard::Refresh() {
  if (std::exchange(IsRefreshing, true)) return;
  const auto take = [this](const std::vector<PlayerScore>& scores) {
    FetchNamesFor(scores)->AddCompleted(this, [this, scores] {
      Scores = scores;
      IsRefreshing = false;
      RefreshTime = DateTime::Now();
      Refreshed();
    });
  };
  AskAtOnce(Requests::GetGroupScoresRequest(Id, {this, take}));
}

void GroupLeaderboard::FetchAwards(Vestra::Callback<Resources> callback) {
  IsAwarded = true;
  AskAtOnce(Requests::GetAwardRequest(Id, std::move(callback)));
}

void GroupLeaderboard::FillBundles(BundleSet& bundles) const {
  bundles.FillByAsset(ButtonPrefabPath);
  bundles.FillByAsset(WindowPrefabPath);
  bundles.FillByAsset(IconsManager::GetItemIconPathFromName(ScoreIcon));
  for (const AwardTierData& tier : AwardTiers) {
    bundles.FillByAsset(IconsManager::GetItemIconPathFromName(tier.Icon));
    bundles.FillByResources(tier.Resources);
  }
}

// --- All boards

LeaderboardsController::LeaderboardsController(const JsonArray& boards) {
  for (const JsonValue& board : boards) Leaderboards.push_back(New<GroupLeaderboard>(board.AsObject()));
}

void LeaderboardsController::Init() {
  for (const auto& board : Leaderboards) board->FetchRivals();
}

Ptr<GroupLeaderboard> LeaderboardsController::GetById(int groupId) const {
  return Vestra::FirstOr(Leaderboards, [&](const auto& board) { return board->Id == groupId; }, {});
}

Ptr<LeaderboardsController::Fetched> LeaderboardsController::Fetch(int groupId) {
  if (const auto known = GetById(groupId)) return New<Fetched>(known);
  if (fetching.contains(groupId)) return fetching[groupId];
  const auto result = fetching[groupId] = New<Fetched>();
  const auto take = [=, this](const JsonObject& answer) {
    const auto board = New<GroupLeaderboard>(answer);
    board->Refresh();
    fetching.erase(groupId);
    Leaderboards.push_back(board);
    result->OnResult(board);
    StartTracking(*board);
  };
  AskAtOnce(Requests::GetGroupInfoRequest(groupId, {this, take}));
  return result;
}

void LeaderboardsController::StartTracking() {
  for (const auto& board : std::vector(Leaderboards)) StartTracking(*board);
}

void LeaderboardsController::StartTracking(GroupLeaderboard& board) {
  if (!board.AwardTimer->IsActive()) return GiveAward(board);
  board.AwardTimer->OnTimer.Add(this, [this, board = Ref(board)] {
    OnLeaderboardAwardTime(*board);
    GiveAwardByLastScores(board).OwnedBy(this);
  });
}

// Rivals have scored since he last looked, and one may have overtaken him.
Task<> LeaderboardsController::GiveAwardByLastScores(Ref<GroupLeaderboard> board) {
  const auto isRefreshed = [board] { return !board->IsRefreshing; };
  co_await Until(isRefreshed);  // that look began before the end
  board->Refresh();
  co_await Until(isRefreshed);
  co_await Vestra::Attention::Turn();
  GiveAward(*board);
}

void LeaderboardsController::GiveAward(GroupLeaderboard& board) {
  if (board.IsAwarded || board.AwardTiers.empty()) return;
  const AwardTierData& tier = board.GetTierByRank(board.GetRankByPlayerId(TheProfile().PlayerId.value_or(0)));
  TheWindows().AddWindowToQueue(
      UnknownRewardWindow::Data(tier.AwardWindow, {board, &GroupLeaderboard::FetchAwards}));
  TheWindows().AddWindowToQueue(LeaderboardWindow::Data(board));
}

}  // namespace Ostrel
