/*
 * Builds the player's promotions from the server's lists and follows each from waiting to its end.
 * The constructor reads the ended ids and then builds the listings; StartTracking later starts
 * them and lets the backlog out, and ShowWindows opens the way for windows. From then on
 * OnStatusChanged drives the rest: it announces, retires, tells the listeners and has a repeatable
 * promotion fetched again, which returns through the same parsing. Live promotions lie in one list
 * and those retired in another, while the marks of ended ids are kept apart for the lookups and
 * triggers.
 */
#include "city/promotions/promotions_controller.h"

#include "city/economy/actions_events_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/quest_chain_promotion.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/promotion_factory.h"
#include "city/quests/consumers_manager.h"
#include "city/windows/window_manager.h"
#include "core/time/time_manager.h"
#include "devtools/debug_controller.h"
#include "telemetry/report.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/screens/attention.h"

namespace Ostrel {

using namespace platform;

namespace {

// A missing key reads as an empty object, so callers can search or walk the result without a
// check.
JsonObject PartOf(const JsonObject& whole, std::string_view key) {
  return whole.GetObject(key).value_or(JsonObject());
}

// The order decides when an id is listed more than once: an end outweighs a start, and a start
// outweighs a showing. An id under both started and showed, with canTakeAward set in its
// variables, gives canTakeAward; one listed nowhere gives waitToStart.
PromotionStatus StatusIn(const JsonObject& states, const std::string& id, const JsonObject& vars) {
  using enum PromotionStatus;
  const auto isListedAs = [&](PromotionStatus status) { return PartOf(states, NameOf(status)).Contains(id); };
  if (isListedAs(failed)) return failed;
  if (isListedAs(finished)) return finished;
  if (isListedAs(started)) return vars.GetBool("canTakeAward", false) ? canTakeAward : started;
  return isListedAs(showed) ? showed : waitToStart;
}

bool IsWaiting(const Promotion& promotion) { return promotion.Status() == PromotionStatus::waitToStart; }

// Narrower than "no longer waits": once the award can be taken, or the promotion has ended, it is
// not on offer.
bool IsOnOffer(const Promotion& promotion) {
  return promotion.Status() == PromotionStatus::showed || promotion.Status() == PromotionStatus::started;
}

// An award to take stays news even after the window has been shown, while an active promotion is
// news only until WindowShowed is set.
bool HasNews(const Promotion& promotion) {
  return promotion.Status() == PromotionStatus::canTakeAward ||
         (promotion.IsActive() && !promotion.WindowShowed);
}

Task<> WaitForGarden() {
  co_await Until([] {
    // Without a popup controller there is nothing to wait for, so the wait ends instead of
    // hanging.
    const auto popups = Vestra::UIViewController::Instance;
    return !popups || popups->IsEmpty();
  });
}

// What he has earned comes after the window that is open, an event or a gift in its turn. An offer has its
// button until then, and he may have looked at it. The town sells daily, so it lets the garden go first.
Task<> Announce(Ref<Promotion> promotion) {
  if (!promotion->IsAutoShowEnabled) co_return;
  // An offer whose award can be taken is no longer selling, so it waits as the other kinds do.
  const bool sells = IsOffer(promotion->Type) && promotion->Status() != PromotionStatus::canTakeAward;
  co_await (sells                     ? Vestra::Attention::OffersTurn(3)
            : promotion->WindowShowed ? WaitForGarden()
                                      : Vestra::Attention::Turn());
  // The status or WindowShowed may have changed during the wait, so the news is checked again
  // before anything opens.
  if (!HasNews(*promotion)) co_return;
  // Taken only after the second check, so an offer that has lost its news leaves the turn alone.
  if (sells) Vestra::Attention::TakeOffersTurn();
  if (promotion->AutoShowBanner) {
    promotion->ShowBanner();
  } else {
    promotion->ShowWindow();
  }
}

}  // namespace

PromotionsController& ThePromotions() { return *ProfileController::Instance->PromotionsController; }

// --- Building them

PromotionsController::PromotionsController(const JsonObject& promotionsData) {
  // The lists stay empty and both limits stay 0, so the backlog has no place to give either.
  if (DebugController::Instance->SkipAllPromo) return;
  ParseAvailablePromotions(promotionsData, {});
  const JsonObject backlog = promotionsData["backlog"].AsObject(), limit = backlog["limit"].AsObject();
  // Kept on the client's clock, because the backlog subtracts it from DateTime::Now().
  lastTimeQuestPromotionFinished =
      Vestra::TheTime().ServerTimestampToClientTime(backlog["last_quest_promotion"].ToLong());
  questPromotionDelay = TimeSpan::Seconds(limit["QUEST_PROMOTION_DELAY"].ToInt());
  activePromotionsLimit = limit["ACTIVE_PROMOTIONS_LIMIT"].ToInt();
  questPromotionsLimit = limit["QUEST_PROMOTIONS_LIMIT"].ToInt();
}

// With an id only that listing is built, without one all are. The ended ids are read in both cases
// and merged into those already known.
void PromotionsController::ParseAvailablePromotions(const JsonObject& promotionsData,
                                                    std::optional<int> promotionId) {
  ReadEnded(promotionsData["states"].AsObject());
  for (const auto& [key, value] : PartOf(promotionsData, "available")) {
    try {
      const JsonObject listing = value.AsObject();
      if (!promotionId || listing["id"].ToInt() == promotionId) Build(listing, promotionsData);
    } catch (const Error&) {
      Vestra::Report::Error(std::current_exception(), Format("The promotion {} cannot be built", key));
    }
  }
}

// Adds and overwrites but never removes, so whoever wants a mark gone must erase it first. The ids
// are keys, hence text, and become numbers through JsonValue.
void PromotionsController::ReadEnded(const JsonObject& states) {
  for (const auto& [id, _] : PartOf(states, "finished")) finishedPromotions.insert(JsonValue(id).ToInt());
  for (const auto& [id, time] : PartOf(states, "failed"))
    failedPromotions[JsonValue(id).ToInt()] = time.ToLong();
  for (const auto& [id, log] : PartOf(states, "failedLog"))
    failedPromotionLogs[JsonValue(id).ToInt()] = {log.AsObject()["level"].ToInt()};
}

// What the server says of one promotion is spread over several objects under the same id as text:
// its state, its variables and its quests. They are gathered here before the factory is called,
// because the status has to be known at creation.
void PromotionsController::Build(const JsonObject& listing, const JsonObject& promotionsData) {
  const int id = listing["id"].ToInt();
  const std::string key = std::to_string(id);
  const JsonObject states = promotionsData["states"].AsObject();
  const JsonObject vars = PartOf(PartOf(promotionsData, "vars"), key);
  if (const JsonValue* quests = PartOf(promotionsData, "promotion_quests").Find(key))
    listing.Set("additional_promotionQuests", *quests);

  const Ptr<Promotion> promotion =
      PromotionFactory::CreatePromotion({id, listing, StatusIn(states, key, vars), vars});
  // A listing for which the factory gives nothing is dropped without a report; only one that
  // raises is reported.
  if (!promotion) return;
  promotion->OnStatusChanged.Add(this, [this, changed = Ref(promotion)] { OnStatusChanged(*changed); });
  if (promotion->Type == PromotionType::total_pay_gift && promotion->Status() == PromotionStatus::started)
    promotion->As<TotalPayGiftPromotion>().UpdateStartTime(PartOf(states, "started")[key].ToLong());
  promotions.push_back(promotion);
  // Undone in Retire. The constructor comes through here too, so the profile's ConsumersManager
  // must exist before this controller is made.
  if (auto* consumer = dynamic_cast<IConsumer*>(promotion.Get()))
    TheProfile().ConsumersManager->AddConsumers({consumer});
  // During construction this is still false and StartTracking starts all of them later. One
  // rebuilt by FetchAgain after that would otherwise never be started.
  if (IsInitialized) promotion->StartTracking();
}

void PromotionsController::StartTracking() {
  ForEach([](Promotion& promotion) { promotion.StartTracking(); });
  // Comes after the tracking, so that a promotion which has just left waitToStart already counts
  // against the limits.
  TryToStartPromotionsFromBacklog();
  IsInitialized = true;
}

void PromotionsController::InitNews() {
  ForEach([](Promotion& promotion) { promotion.InitNews(); });
}

void PromotionsController::FillBundles(BundleSet& bundleSet) const {
  ForEach([&](const Promotion& promotion) { promotion.FillBundles(bundleSet); });
}

// To be called from within a catch block, since std::current_exception() is empty elsewhere.
void PromotionsController::ReportFaulty(const Promotion& promotion) {
  Vestra::Report::Error(std::current_exception(), "In the promotion " + promotion.ToString());
}

// Until the flag is set OnStatusChanged announces nothing. With onlySetFlag the list stays empty,
// so what is due now is passed over, but later changes are announced.
void PromotionsController::ShowWindows(bool onlySetFlag) {
  List due = onlySetFlag ? List() : promotions;
  // Sorts a copy, highest ShowPriority first, and keeps the list's order among equals: priorities
  // 1, 5, 5 give both fives as they stood, then the 1.
  std::ranges::stable_sort(due, std::ranges::greater(), [](const auto& one) { return one->ShowPriority; });
  for (const Ptr<Promotion>& promotion : due) {
    if (HasNews(*promotion)) Announce(promotion).OwnedBy(promotion);
  }
  windowsShowed = true;
}

// --- Following them

void PromotionsController::OnStatusChanged(Promotion& promotion) {
  // Read once, so that every step below goes by the same status even if a listener changes it in
  // between.
  const PromotionStatus status = promotion.Status();
  const bool hasNews = status == PromotionStatus::showed || status == PromotionStatus::canTakeAward;
  if (hasNews && windowsShowed && !TheWindows().IsWindowInQueueOrOpen(promotion.WindowPrefabPath()))
    Announce(promotion).OwnedBy(&promotion);
  // Must precede the listeners: triggers such as FailedAfterTriggle answer the event by asking for
  // the time of failure, which Retire writes.
  if (PromotionStatusExt::HasEnded(status)) Retire(promotion);
  OnPromotionStatusChanged(promotion);
  changes_.Send(promotion);
  // Comes last, because the answer wipes the marks of the ending that the listeners look at.
  if (PromotionStatusExt::HasEnded(status) && promotion.Againable) FetchAgain(promotion.Id);
}

void PromotionsController::Retire(Promotion& promotion) {
  const ProfileController& player = TheProfile();
  if (promotion.Status() == PromotionStatus::finished) {
    finishedPromotions.insert(promotion.Id);
  } else {
    // In the server's seconds, like the times read from the server, so that readers convert both
    // in the same way.
    failedPromotions[promotion.Id] = Vestra::TheTime().ClientTimeToServerTimestampSec(DateTime::Now());
    failedPromotionLogs[promotion.Id] = {player.Level->Value.Get()};
  }
  // Taken before the erase lets go of the live list's reference, as the promotion is still used
  // below and by OnStatusChanged.
  retired_.emplace_back(promotion);
  // ForEach and ShowWindows walk copies of this list, so a promotion may end in the midst of
  // either.
  std::erase(promotions, &promotion);
  if (auto* consumer = dynamic_cast<IConsumer*>(&promotion))
    player.ConsumersManager->RemoveConsumers({consumer});
}

void PromotionsController::FetchAgain(int id) {
  ActionsEventsController& uses = *TheProfile().ActionsEventsController;
  // The uses are captured when the request is sent, not when the answer comes, and Renew gets them
  // together with the new awards.
  const Vestra::Callback<JsonObject> rebuild(
      this, [=, this, &uses, then = uses.Uses()](const JsonObject& promotionsData) {
        uses.Renew(promotionsData.GetObject("awards"), then);
        // The marks go before the parsing: if the server still lists the id as ended, ReadEnded
        // sets them again, and erasing afterwards would lose that.
        finishedPromotions.erase(id);
        failedPromotions.erase(id);
        failedPromotionLogs.erase(id);
        ParseAvailablePromotions(promotionsData, id);
      });
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::GetPromotionsRequest(rebuild));
}

// --- The backlog

// One whose conditions keep it back makes way for the next.
void PromotionsController::TryToStartPromotionsFromBacklog() {
  constexpr int backlogLevel = 30;
  if (TheProfile().Level->Value.Get() < backlogLevel) return;
  // A promotion that still waits after Show would be picked again for ever without this set.
  std::set<int> tried;
  // The limits are counted afresh in each round. With a limit of 2 and one already out, a single
  // successful start ends the loop.
  while (const Ptr<Promotion> next = GetNextPromotionFromBacklog(tried)) {
    tried.insert(next->Id);
    next->Show();
  }
}

Ptr<Promotion> PromotionsController::GetNextPromotionFromBacklog(const std::set<int>& tried) const {
  const auto countOut = [&](auto counts) {
    return std::ranges::count_if(promotions,
                                 [&](const auto& one) { return !IsWaiting(*one) && counts(*one); });
  };
  const auto isChain = [](const Promotion& one) { return one.Type == PromotionType::quest_chain; };
  if (countOut([](const Promotion& one) { return one.IsBackLog; }) >= activePromotionsLimit) return {};
  // A chain needs both the delay to have passed and a place among the chains, where those from
  // outside the backlog count as well. Other kinds ignore this.
  const bool mayChainBegin = DateTime::Now() - lastTimeQuestPromotionFinished >= questPromotionDelay &&
                             countOut(isChain) < questPromotionsLimit;

  // Pairs compare by Priority first, then by fewer restarts: (5, -1) beats (5, -3), and both beat
  // (4, 0).
  const auto rankOf = [](const Promotion& one) { return std::pair(one.Priority, -one.RestartedCount); };
  Ptr<Promotion> best;
  for (const Ptr<Promotion>& candidate : promotions) {
    if (!candidate->IsBackLog || !IsWaiting(*candidate) || tried.contains(candidate->Id)) continue;
    if (isChain(*candidate) && !mayChainBegin) continue;
    // Strictly greater, so among equals the one earlier in the list stays.
    if (!best || rankOf(*candidate) > rankOf(*best)) best = candidate;
  }
  return best;
}

// --- Lookups

std::optional<std::int64_t> PromotionsController::GetFailedPromotionTimestamp(int id) const {
  if (!IsPromotionFailed(id)) return {};
  return failedPromotions.at(id);
}

std::optional<PromotionFailedLogData> PromotionsController::GetFailedPromotionLog(int id) const {
  // Times and logs are read from separate lists, so a missing log does not mean that the promotion
  // has not failed.
  if (!failedPromotionLogs.contains(id)) return {};
  return failedPromotionLogs.at(id);
}

bool PromotionsController::HaveActivePromotionWithType(PromotionType type) const {
  return static_cast<bool>(
      Find([type](const Promotion& one) { return one.Type == type && !IsWaiting(one); }));
}

// The signal carries no promotion, so a listener has to look it up; one that has ended has already
// left the list by then.
SignalStream PromotionsController::Changes(PromotionType type) const {
  return changes_.Values()
      .Filter([type](const Ref<Promotion>& changed) { return changed->Type == type; })
      .Signal();
}

// Finds waiting ones too, unlike HaveActivePromotionWithType.
Ptr<Promotion> PromotionsController::GetPromotionWithType(PromotionType type) const {
  return Find([type](const Promotion& one) { return one.Type == type; });
}

PromotionsController::List PromotionsController::GetPromotionsWithType(PromotionType type) const {
  List found = promotions;
  std::erase_if(found, [type](const auto& one) { return one->Type != type; });
  return found;
}

Ptr<Promotion> PromotionsController::GetPromotionByPrefabsPrefix(std::string_view prefix) const {
  return Find([prefix](const Promotion& one) { return one.PrefabsPrefix == prefix; });
}

Ptr<Promotion> PromotionsController::GetActivePromotionWithEntityOffer(int entityId) const {
  return Find([entityId](const Promotion& one) {
    const auto* seller = dynamic_cast<const IPromotionWithEntityOffer*>(&one);
    return seller && IsOnOffer(one) && seller->HasEntityOffer(entityId);
  });
}

Ptr<Promotion> PromotionsController::GetActivePromotionWithCurrencyTutorial(
    const std::vector<int>& itemIds) const {
  return Find([&](const Promotion& one) {
    const auto* source = dynamic_cast<const IPromotionWithCurrency*>(&one);
    return source && IsOnOffer(one) && source->HaveCurrencyTutorial(itemIds);
  });
}

// The chain need not be active; a waiting one that contains the quest is found as well.
int PromotionsController::GetPromotionIdWithQuest(int questId) const {
  const auto chain =
      Find<QuestChainPromotion>([questId](const auto& one) { return one.ContainsQuest(questId); });
  return chain ? chain->Id : 0;
}

}  // namespace Ostrel
