/*
 * Holds the bingo as the server has told it, works out which lines are cleared, and sends the
 * player's requests. Each answer that brings a card goes through SetGuildBingoData, which checks
 * it, settles the claims and hand-ins still noted in the save, and only then replaces BingoData.
 * Submissions and claims of lines are noted in the save before they are sent, so that a later card
 * can settle them if the answer is lost. Pointers handed out by the lookups lead into BingoData or
 * RankData and must not be kept across an answer.
 */
#include "social/guilds/bingo/guild_bingo.h"

#include <algorithm>
#include <ranges>

#include "backend/api/net_work_controller.h"
#include "core/helpers/debug.h"
#include "core/time/time_util.h"
#include "merge/quests/quest_needs.h"
#include "platform/device/service_memory.h"
#include "platform/net/reachability.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/goods.h"
#include "scene/game_time.h"
#include "social/guilds/guild_controller.h"

namespace Vestra {

using namespace platform;

using PostResult = GuildBingo::PostResult;
using Claim = GuildLocal::GuildBingoData::Claim;
using HandIn = GuildLocal::GuildBingoData::HandIn;

// Any code that is not named here becomes Fail. Disconnected never comes from a code: it stands
// for a request that was not sent.
static PostResult ResultOfCode(int code) {
  switch (code) {
    case 200:
      return PostResult::Success;
    case 8000:
      return PostResult::EventEnd;
    case 8005:
      return PostResult::AlreadyRewarded;
    default:
      return PostResult::Fail;
  }
}

GuildLocal::GuildBingoData& GuildBingo::Saved() { return TheSave().Guild->BingoData; }

// The new record is complete before it is assigned, so the tutorial step is still read from the
// old one. Claims, hand-ins and flags are all dropped, so claims must be settled before this is
// called.
void GuildBingo::BeginSavedRecord(int bid) { Saved() = {.bid = bid, .tutorialStep = Saved().tutorialStep}; }

// After sorting, the steps must read exactly 0 to 8, so a missing, double or foreign step fails.
// When this holds, the index of a reward equals its step, and others look rewards up that way.
bool GuildBingo::PutInOrder(std::vector<GuildBingoData::RewardInfo>& prizes) {
  std::ranges::sort(prizes, {}, &GuildBingoData::RewardInfo::step);
  return std::ranges::equal(prizes, std::views::iota(0, WholeCard + 1), {},
                            &GuildBingoData::RewardInfo::step);
}

void GuildBingo::SetGuildBingoData(GuildBingoData data) {
  // A card without 16 missions and a full set of rewards is ignored, and the last good one stays.
  // Later code indexes by cell and step and relies on this.
  if (data.missionInfo.size() != Side * Side || !PutInOrder(data.rewardInfo)) return;
  // The first card after the start replaces nothing, so it does not count as the next one and
  // raises no event.
  const bool isNext = BingoData && BingoData->bid != data.bid;
  if (isNext) RankData.reset();
  // The remaining seconds become a moment on the game's clock, so the end is noticed without
  // another answer: 3600 seconds left at 12:00 give 13:00.
  BingoEndTime = AppUtils::GetGameTime() + TimeSpan::Seconds(static_cast<double>(data.remain_sec));
  // This has to come before the saved record is begun anew. It compares the old bid with the new
  // one, and the reset would wipe the claims unpaid.
  PayClaims(data);
  if (Saved().bid != data.bid) {
    BeginSavedRecord(data.bid);
    Debug::LogFormat("Bingo/Initialization ({})", data.bid);
  }
  // This comes after the reset, so that hand-ins of an earlier round are gone and are not measured
  // against cells of the new card.
  TakeHandIns(data);
  if (data.my_point > 0) Saved().isEventParticipated = true;  // also when the save has missed it
  BingoData = std::move(data);
  if (isNext) OnNextCard();
}

void GuildBingo::SetGuildBingoRankData(GuildBingoRankData data) {
  // The sort is stable, so players with equal points keep the order in which the server sent them.
  std::ranges::stable_sort(data.rankInfo, std::greater(), &GuildBingoRankData::RankInfo::my_point);
  RankData = std::move(data);
}

bool GuildBingo::IsEventPlayableTime() const { return BingoData && BingoEndTime > AppUtils::GetGameTime(); }
bool GuildBingo::IsBingoEnabled() const { return IsEventPlayableTime() && !PlayerGuildId().empty(); }

Stream<bool> GuildBingo::IsEventEnabled() {
  return TimeUtil::IntervalRemainTime().Map([](Nothing) { return Instance->IsBingoEnabled(); }).OnlyChanges();
}

bool GuildBingo::IsResultDue() const {
  // IsEventPlayableTime is also false when there is no card, so the card is asked for separately;
  // otherwise an unknown bingo would pass for one that is over.
  return BingoData && !IsEventPlayableTime() && Saved().isEventParticipated && !Saved().isEndPopupShowed;
}

const GuildBingo::Mission* GuildBingo::MissionFor(ItemType type) const {
  if (!IsBingoEnabled()) return nullptr;
  // If two missions ask for the same item, the first one is taken.
  const auto found = std::ranges::find(BingoData->missionInfo, NameOf(type), &Mission::goal_id);
  return found == BingoData->missionInfo.end() ? nullptr : &*found;
}

int GuildBingo::GetQuestPoint(ItemType type) const {
  const Mission* const mission = MissionFor(type);
  return mission ? PointsFor(*mission) : 0;
}

ItemType GuildBingo::ItemOf(const Mission& mission) {
  ItemType type = ItemType::None;
  FromName(mission.goal_id, type);
  return type;
}

int GuildBingo::PointsFor(const Mission& mission) {
  // The lower rung needs both a submission that counted and a cleared mission. With point 30 and
  // repeat_point 10, submissions bring 30 until the mission is cleared, and 10 from then on.
  return mission.submit_count < 1 || !IsMissionCleared(mission) ? mission.point : mission.repeat_point;
}

std::vector<int> GuildBingo::CellsOf(int step) {
  std::vector<int> cells;
  for (int cell = 0; cell < Side * Side; ++cell) {
    // Step 1 gives the cells 4 to 7, step 6 gives 2, 6, 10 and 14, and step 8 gives all 16. Other
    // numbers, such as RankStep, give none.
    if (step == cell / Side || step == Side + cell % Side || step == WholeCard) cells.push_back(cell);
  }
  return cells;
}

bool GuildBingo::IsBingoCleared(int step) const {
  const std::vector<int> cells = CellsOf(step);
  // all_of is true for an empty list, so without the test for empty a step that has no cells would
  // count as cleared.
  return BingoData && !cells.empty() &&
         std::ranges::all_of(cells, [&](int cell) { return IsMissionCleared(BingoData->missionInfo[cell]); });
}

bool GuildBingo::IsRewardEarned(int step) const {
  // Without a card every reward counts as earned, so none is offered.
  return !BingoData || std::ranges::count(BingoData->rewardedInfo, step) > 0;
}

const std::vector<GuildBingoRewardData>* GuildBingo::RewardsOfRank(int rank) const {
  if (!RankData) return nullptr;
  const auto found = std::ranges::find(RankData->rewardInfo, rank, &GuildBingoRankData::RewardInfo::rank);
  return found == RankData->rewardInfo.end() ? nullptr : &found->rewardInfo;
}

// A reward that the game does not know costs the player none of the others.
void GuildBingo::Grant(const std::vector<GuildBingoRewardData>& rewards) {
  for (const GuildBingoRewardData& reward : rewards)
    Fence([&] { ShopDataUtils::TryGetItem(reward.id, reward.cnt); });
}

// An earlier try may have been booked: who asks again does so under the same id.
std::string GuildBingo::ClaimId() { return Saved().claims.empty() ? NewGuid() : Saved().claims.front().id; }

void GuildBingo::RememberClaim(int step, const std::vector<GuildBingoRewardData>& rewards) {
  // The id is taken before the old claim is erased. If that claim was the only one, the list would
  // be empty afterwards and the retry would go out under a new id.
  const std::string id = ClaimId();
  std::erase_if(Saved().claims, [step](const Claim& claim) { return claim.step == step; });
  Saved().claims.push_back({id, step, rewards});
  SaveEverywhere();
}

// A claim is closed once the card lists its step or another round has begun, but paid only if it
// was booked under this save's id. A claim for step 3 is dropped unpaid when claimInfo names step
// 3 under another id only. A card without claimInfo gives nothing to compare, so the claim is
// paid.
void GuildBingo::PayClaims(const GuildBingoData& card) {
  // The server goes on to the next round only when nothing is owed of the last one.
  const auto isBooked = [&](const Claim& claim) {
    return Saved().bid != card.bid || std::ranges::count(card.rewardedInfo, claim.step) > 0;
  };
  const auto isBookedHere = [&](const Claim& claim) {
    return !card.claimInfo ||
           std::ranges::any_of(*card.claimInfo, [&](const GuildBingoData::ClaimInfo& known) {
             return known.id == claim.id && known.step == claim.step;
           });
  };
  for (const Claim& claim : Saved().claims) {
    if (isBooked(claim) && isBookedHere(claim)) Grant(claim.rewards);
  }
  // Closed claims leave the save right after they are paid, so the next card does not pay them
  // again. Those not yet booked wait for a later card.
  if (std::erase_if(Saved().claims, isBooked) > 0) SaveEverywhere();
}

void GuildBingo::RememberHandIn(const Mission& mission) {
  std::erase_if(Saved().handIns, [&](const HandIn& item) { return item.mid == mission.mid; });
  // submit_count is the number before this submission. If 2 is noted here and a card later says 3,
  // the hand-in has counted.
  Saved().handIns.push_back({mission.mid, mission.submit_count, mission.goal_id, mission.goal_cnt});
  SaveEverywhere();
}

// Before the card is shown, so that nobody hands them in again.
void GuildBingo::TakeHandIns(const GuildBingoData& card) {
  const auto counts = [&](const HandIn& item) {
    return std::ranges::any_of(card.missionInfo, [&](const Mission& mission) {
      return mission.mid == item.mid && mission.submit_count > item.submitted;
    });
  };
  for (const HandIn& item : Saved().handIns) {
    ItemType type = ItemType::None;
    if (counts(item) && FromName(item.item, type)) TakeUsableItems(MergeBoardIdent::Main, type, item.count);
  }
  if (std::erase_if(Saved().handIns, counts) > 0) SaveEverywhere();
}

// --- Requests

Task<PostResult> GuildBingo::PostForCard(const IRequest& request) {
  // This is a plain function, not a coroutine, because the request is a temporary of the caller
  // and is gone once this returns. It is used up here, and only the task is passed by value into
  // the coroutine.
  if (!IsNetworkReachable()) return TakeCard(std::nullopt);
  return TakeCard(NetWorkController::AsyncPost<GuildBingoInfoResponse>(request));
}

Task<PostResult> GuildBingo::TakeCard(std::optional<Task<GuildBingoInfoResponse>> exchange) {
  if (!exchange) co_return PostResult::Disconnected;
  const GuildBingoInfoResponse answer = co_await *exchange;
  // The card is taken whatever the code says, and before the caller gets the result, so he already
  // sees the new state.
  if (answer.data) SetGuildBingoData(*answer.data);
  co_return ResultOfCode(answer.code);
}

Task<PostResult> GuildBingo::PostGuildBingoSubmit(int mid, std::vector<std::string> items) {
  RememberHandIn(BingoData->missionInfo.at(mid));
  return PostForCard(GuildBingoSubmitRequest(mid, std::move(items)));
}

Task<PostResult> GuildBingo::PostGuildBingoReward(int step) {
  RememberClaim(step, BingoData->rewardInfo.at(step).rewardInfo);
  // RememberClaim has just put a claim into the list, so ClaimId returns a saved id here and never
  // a fresh one.
  return PostForCard(GuildBingoRewardBingoRequest(step, ClaimId()));
}

Task<PostResult> GuildBingo::PostGuildBingoRank() {
  if (!IsNetworkReachable()) co_return PostResult::Disconnected;
  const auto answer = co_await NetWorkController::AsyncPost<GuildBingoRankResponse>(GuildBingoRankRequest());
  if (answer.data) SetGuildBingoRankData(*answer.data);
  co_return ResultOfCode(answer.code);
}

Task<PostResult> GuildBingo::PostGuildSetBingo(int reportStep) {
  if (!IsNetworkReachable()) co_return PostResult::Disconnected;
  // IsBingoCleared is false without a card and for steps that have no cells, so the lookups below
  // find what they need.
  if (!IsBingoCleared(reportStep) || PlayerGuildId().empty()) co_return PostResult::Fail;
  const GuildBingoRewardData reward = BingoData->rewardInfo[reportStep].rewardInfo.at(0);
  const GuildSetBingoRequest request(PlayerGuildId(), BingoData->bid, reportStep, reward.id, reward.cnt,
                                     reportStep == WholeCard ? 1 : 0);
  co_return ResultOfCode((co_await NetWorkController::AsyncPost<GuildSetBingoResponse>(request)).code);
}

Task<std::pair<PostResult, GuildBingoRankRewards>> GuildBingo::PostGuildBingoRankReward(
    std::vector<int> step) {
  if (!IsNetworkReachable()) co_return {PostResult::Disconnected, {}};
  // With no claim in the save this id is new and is not kept. A caller who wants a lost answer to
  // be settled later has to call RememberClaim first.
  const GuildBingoRewardRankRequest request(std::move(step), ClaimId());
  const auto answer = co_await NetWorkController::AsyncPost<GuildBingoRewardRankResponse>(request);
  co_return {ResultOfCode(answer.code), answer.data.value_or(GuildBingoRankRewards())};
}

}  // namespace Vestra
