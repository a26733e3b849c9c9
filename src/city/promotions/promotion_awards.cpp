// What a promotion pays, and its way through its stages.

#include "city/config/languages/localization.h"
#include "city/economy/actions_events_controller.h"
#include "city/economy/inventory.h"
#include "city/feature_windows/message_window.h"
#include "city/feature_windows/rewards/reward_window.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion.h"
#include "city/promotions/triggers/conditions.h"
#include "city/promotions/triggers/triggers.h"
#include "city/windows/window_manager.h"
#include "ui/screens/attention.h"

namespace Ostrel {

using namespace platform;

// With three awards, a staged promotion that does not repeat gives false at stages 0 and 1 and
// true at 2. A repeatable one stays false even at its last stage, so the claim never asks the
// server to stop it. std::ssize is signed: with no awards the bound is -1, where an unsigned size
// would wrap around.
bool Promotion::EndsWithThisAward() const {
  return !Staged || (Stage >= std::ssize(Awards) - 1 && !Repeatable);
}

// The one way to the server for staged claims and for those outside the stages, so a single
// GettingAward flag keeps either from starting while the other awaits its answer.
void Promotion::Claim(int awardId, bool stop, Ostrel::ShowAwardType showType, Vestra::Callback<> onGranted) {
  if (std::exchange(GettingAward, true)) Raise("GettingAward == true");
  OnStartGettingAward();
  CityServer().GetAward(awardId, Id, stop, showType, {this, [this, onGranted] {
                                                        GettingAward = false;
                                                        // Runs after the flag is down, so that onGranted may
                                                        // itself begin the next claim.
                                                        onGranted();
                                                      }});
  TheProfile().ActionsEventsController->Use(awardId);
}

// The id and the stop flag are read before the claim goes out, because OnStageAwardGot moves Stage
// on, and BeginGetAward must get the id that was claimed.
void Promotion::GetAward(Ostrel::ShowAwardType showType) {
  const int awardId = GetCurrentAward();
  Claim(awardId, EndsWithThisAward(), showType, {this, &Promotion::OnStageAwardGot});
  BeginGetAward(awardId);
}

// The server has moved its own count of the stages with the claim.
void Promotion::OnStageAwardGot() {
  // Counted before Stage moves. In the other order, the step onto the last stage would already
  // count as a repeat.
  if (Staged && IsLastStage() && Repeatable) ++StageRepeatCount;
  // Stage halts at the last index: with three awards it goes 0, 1, 2 and stays at 2, where a
  // repeatable promotion gathers its repeats.
  if (Staged && Stage < std::ssize(Awards) - 1) ++Stage;
  awardGotTrigger->Trigger();
  OnCompleteGettingAward();
}

// --- At its end

Task<> Promotion::ClaimDue() { co_return; }

// Asks for all in one request with ShowAwardType::none, since GiveDue opens a single window for
// the whole list.
void Promotion::ClaimDueAwards(const std::vector<int>& awardIds) {
  if (awardIds.empty()) return;
  const NetworkRequest::Answered onGranted(
      this, [](const JsonObject& answer) { GiveDue(Resource::DeserializeAwardListsFromJsonObj(answer)); });
  CityServer().GetAwardList(awardIds, Id, false, ShowAwardType::none, onGranted);
}

// One by one the gifts of a whole season have no room. Chests and skins would lose their names in a sum.
static Resources AddedUp(Resources gifts) {
  // Gives back the tail of chests and skins, both groups in their old order. Cash, chest, cash
  // becomes cash, cash, chest: the two cash gifts are merged and the chest follows them unmerged.
  const auto named = std::ranges::stable_partition(gifts, [](const Ptr<Resource>& gift) {
    return gift->Type != AwardType::chest && gift->Type != AwardType::skin;
  });
  Resources sums = Resource::MergeResources({gifts.begin(), named.begin()});
  std::ranges::move(named, std::back_inserter(sums));
  return sums;
}

// The profile receives the list as it came; only the window shows the sums.
void Promotion::GiveDue(const Resources& awards, std::string_view text) {
  if (awards.empty()) return;
  TheProfile().AddResources(awards);
  TheWindows().AddWindowToQueue(
      RewardWindow::PromotionData(AddedUp(awards), {.Desc = Localization::Loc(text)}));
}

// The text is taken by value because the coroutine waits for its turn before it reads it, and a
// view could be dangling by then.
Task<> Promotion::SayGoodbye(std::string text, int reached) {
  co_await Vestra::Attention::Turn();
  MessageWindow::Data goodbye(Localization::LocEx(reached > 0 ? text : "#EVENT_OVER", reached),
                              MessageButtons::OK);
  goodbye.HeaderText = Localization::Loc(HeaderKey);
  TheWindows().AddWindowToQueue(goodbye);
}

// --- Outside the order of the stages

bool Promotion::IsAwardClaimed(int awardId) const { return std::ranges::count(ClaimedAwards, awardId) > 0; }

void Promotion::GetAwardWithoutStage(int awardId, Vestra::Callback<int> callback) {
  GetAwardSWithoutStage(awardId, ShowAwardType, std::move(callback));
}

// Leaves Stage alone and never asks the server to stop. The id joins ClaimedAwards before
// OnCompleteGettingAward and the callback run, so both already find it claimed.
void Promotion::GetAwardSWithoutStage(int awardId, Ostrel::ShowAwardType showType,
                                      Vestra::Callback<int> callback) {
  const Vestra::Callback<> onGranted(this, [this, awardId, callback] {
    ClaimedAwards.push_back(awardId);
    OnCompleteGettingAward();
    callback(awardId);
  });
  Claim(awardId, false, showType, onGranted);
}

// Stages are looked up by their number, not by their place in stagesData. Once a repeat has been
// counted, finished quests no longer open the award.
void Promotion::OnNewStage(bool) {
  if (StageRepeatCount != 0) return AddCondition(PromotionStatus::canTakeAward, Condition::Never());
  const auto stage = std::ranges::find(stagesData, Stage, &PromoStageData::Stage);
  if (stage == stagesData.end()) Raise("The promotion {} has no record of its stage {}", ToString(), Stage);
  AddTrigger(PromotionStatus::canTakeAward, New<QuestFinishedTrigger>(stage->LockedByQuests));
}

void Promotion::ResetRoundPromotion() {
  MakeTriggersAndConditions();
  if (Staged) OnNewStage(true);
  startNewStage();
}

// The emptiness test comes first, so the flag is not set when there was nothing to give. Otherwise
// the exchange lets the gifts through once.
void Promotion::GiveStartGifts() {
  if (startGifts.empty() || std::exchange(isStartGiftsGiven, true)) return;
  TheProfile().AddResources(startGifts);
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::GiveStartGiftsRequest(Id));
}

void Promotion::RemoveItemsAtShowedIfNeed() {
  if (RemoveItemsAtShowed.empty() || std::exchange(hasRemoveItemsAtShowed, true)) return;
  RemoveAllOf(RemoveItemsAtShowed);
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::RemoveItemsAtShowedRequest(Id));
}

// Takes away the whole stock of each id: a count of 7 becomes AddItem(id, -7), and a count of 0
// makes no call.
void Promotion::RemoveAllOf(const std::vector<int>& itemIds) {
  Inventory& inventory = TheInventory();
  for (const int id : itemIds) {
    if (const int count = inventory.GetItemCount(id)) inventory.AddItem(id, -count);
  }
}

}  // namespace Ostrel
