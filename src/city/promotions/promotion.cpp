/*
 * Builds a promotion from the server's data and carries it from status to status. The constructor
 * reads the data and files triggers and conditions under the status they lead to; StartTracking()
 * then sets the cycle going. TrackNextStatus() picks the statuses that can follow, a fired trigger
 * reaches OnTriggered(), and if the conditions hold, SetStatus() applies the change, informs the
 * server and the listeners, and tracking begins again. Because a handler can cause a further
 * change in the middle of this, the steps compare statusChanges_ before they go on. Windows, news
 * and saved flags rest on the same client variables.
 */
#include "city/promotions/promotion.h"

#include "city/config/bundles/bundle_set.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/client_vars.h"
#include "city/map/map.h"
#include "city/net/network_controller.h"
#include "city/net/requests/promotion_requests.h"
#include "city/offer_windows/billing_controller.h"
#include "city/profile/award_controller.h"
#include "city/profile/features/news_controller.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/promotion_ui_paths_resolver.h"
#include "city/promotions/triggers/conditions.h"
#include "city/promotions/triggers/configured_triggers.h"
#include "city/promotions/triggers/triggers.h"
#include "city/windows/window_manager.h"
#include "core/codecs/json_util.h"
#include "platform/object/random.h"
#include "telemetry/analytics/events/purchase_events.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;

std::vector<int> IntsAt(const JsonObject& json, std::string_view key) {
  std::vector<int> numbers;
  for (const JsonValue& number : json.GetArray(key).value_or(JsonArray())) numbers.push_back(number.ToInt());
  return numbers;
}

std::vector<int> PromotionSource::AwardIds() const { return NetworkRequests::IntsOf(Data, "awards"); }

// A JsonObject can be changed even through a const, so the entries go into a fresh one; setting
// "awards" on Data itself would empty the list that the kind still has to read.
PromotionSource PromotionSource::WithoutAwards() const {
  const JsonObject copy;
  for (const auto& [key, value] : Data) copy.Add(key, value);
  copy.Set("awards", JsonArray());
  return {Id, copy, Status, Vars};
}

// --- Reading it

Promotion::Promotion(PromotionType type, const PromotionSource& source, Starts starts)
    : Type(type),
      Id(source.Id),
      Awards(source.AwardIds()),
      ShowAwardType(Ostrel::ShowAwardType::drop),
      clientVars(New<ClientVars>(source.Vars, source.Id)),
      status(source.Status) {
  Log("Promotion.ctor({}, {})", ToText(Type), Id);
  // The order matters. ReadVars() needs DailyShowWindow from the parameters, and
  // MakeTriggersAndConditions() needs Staged, Repeatable and Stage. It also empties the trigger
  // maps, so the custom and the listed triggers have to be added after it.
  ReadStages(source.Data);
  ReadListing(source.Data);
  ReadParameters(source.Parameters());
  ReadVars();
  ReadTiming(source);
  MakeTriggersAndConditions();
  // Without this trigger, and with no other one for started, TrackNextStatus() enters started as
  // soon as the promotion is showed.
  if (starts == Starts::ByItsWindow) startTrigger = AddCustomTrigger(PromotionStatus::started);
  if (IsBackLog) showTrigger = AddCustomTrigger(PromotionStatus::showed);
  ParseTriggers(source.Data["triggers"].AsArray());
}

Promotion::~Promotion() = default;

void Promotion::ReadStages(const JsonObject& data) {
  const auto stages = data.GetArray("quests_stages");
  if (!stages) return;
  Staged = true;
  stagesData = SimpleJsonHelper::DeserializeArray<PromoStageData>(*stages);
  // A mismatch, say 3 awards for 4 stages, is reported but doesn't stop the construction; a
  // craft_chain may differ.
  if (Type == PromotionType::craft_chain || Awards.size() == stagesData.size()) return;
  Vestra::Report::Error(Format("Promotion({}): ctor: Awards count ({}) must match stages count ({})", Id,
                               Awards.size(), stagesData.size()));
}

void Promotion::ReadListing(const JsonObject& data) {
  IsBackLog = data["backlog"].AsBool();
  Priority = data["sort"].ToInt();
  RestartedCount = data["restarted"].ToInt();
  ShowPriority = data.GetInt("showPriority", 0);
  usedItemIds = IntsAt(data, "usedItemIds");
  startGifts = Resource::DeserializeFromJsonArray(data.GetArray("startGifts").value_or(JsonArray()));
  isStartGiftsGiven = data.GetBool("isStartGiftsGiven", false);
  hasRemoveItemsAtShowed = data.GetBool("hasRemoveItemsAtShowed", false);
  // Without this block ProlongTime stays zero, which CanProlongOnTimeout() reads as no. The items
  // to remove on a restart come from the parameters, yet they are read only when the block is
  // there.
  if (const auto prolongations = data.GetObject("prolongations")) {
    ProlongTime = ParseTime(*prolongations, "time");
    ProlongCostSuperbacks = prolongations->GetInt("cost", 0);
    RemoveItemsAtRestart = IntsAt(data["parameters"].AsObject(), "removeItemsOnRestart");
  }
}

void Promotion::ReadParameters(const JsonObject& parameters) {
  PrefabsPrefix = parameters.GetText("prefabsPrefix");
  LinkedPromo = parameters.GetText("linkedPromo");
  IconKey = parameters.GetText("iconKey");
  HeaderKey = parameters.GetText("headerKey");
  if (parameters.GetBool("showNews", false)) NewsTextKey = parameters.GetText("news");
  RemoveItemsAtEnd = IntsAt(parameters, "removeItemsAtEnd");
  RemoveItemsAtShowed = IntsAt(parameters, "removeItemsAtShowed");
  for (const JsonValue& location : parameters.GetArray("travelLocations").value_or(JsonArray()))
    TravelLocations.push_back(location.AsText());
  DailyShowWindow = parameters.GetBool("dailyShowWindow", false);
  // The server names the exceptions: a missing "noAutoShow" or "noLaunchButton" leaves the feature
  // on.
  IsAutoShowEnabled = !parameters.GetBool("noAutoShow", false);
  AutoShowBanner = parameters.GetBool("autoShowBanner", false);
  IsHasLaunchButton = !parameters.GetBool("noLaunchButton", false);
  showInExpeditions = parameters.GetBool("showInExpeditions", false);
  Repeatable = parameters.GetBool("lastStageRepeat", false);
  Againable = parameters.GetBool("againable", false);
  FromName(parameters.GetText("showWindow"), ShowAwardType);
}

void Promotion::ReadVars() {
  Stage = clientVars->GetInt("stage");
  StageRepeatCount = clientVars->GetInt("stageRepeatCount");
  WindowShowed = clientVars->GetBool("windowShowed");
  RepeatableTooltipShown = clientVars->GetBool("repeatableTooltipShown");
  for (const JsonValue& id : clientVars->GetArray("claimedAwards").value_or(JsonArray()))
    ClaimedAwards.push_back(id.ToInt());

  // The date is saved per promotion, for Id 12 under "CurrentDate12". If it differs from today,
  // this is the first load of the day: the red icon is due again, and with DailyShowWindow so is
  // the window. CurrentDate keeps the earlier date, while today's is what gets saved.
  const std::string dateKey = Format("CurrentDate{}", Id), today = Analytics::GetTodayString();
  CurrentDate = clientVars->GetText(dateKey).value_or("");
  redIconShowed = clientVars->GetBool(RedIconId());
  firstLogin = CurrentDate != today;
  if (!firstLogin) return;
  redIconShowed = false;
  clientVars->SaveVar(RedIconId(), false);
  clientVars->SaveVar(dateKey, today);
  if (DailyShowWindow) WindowShowed = false;
}

// Listed triggers all lead to showed, and one of them firing is enough. With "needCondition" a
// trigger must also have fired itself: if A and B both carry it, A alone changes nothing, and the
// promotion is showed when B follows.
void Promotion::ParseTriggers(const JsonArray& list) {
  for (const JsonValue& value : list) {
    const JsonObject description = value.AsObject();
    const Ptr<ITrigger> trigger = ParseTrigger(description, *clientVars);
    if (!trigger) continue;
    AddTrigger(PromotionStatus::showed, trigger);
    if (description.GetBool("needCondition", false))
      AddCondition(PromotionStatus::showed, FuncCondition([trigger] { return trigger->Triggered; }));
  }
}

// --- Its status

void Promotion::AddTrigger(PromotionStatus target, Ptr<ITrigger> trigger) {
  trigger->OnTriggered.Add(this, [this, target] { OnTriggered(target); });
  triggers[target].push_back(std::move(trigger));
}

Ptr<CustomTrigger> Promotion::AddCustomTrigger(PromotionStatus target) {
  const auto trigger = New<CustomTrigger>();
  AddTrigger(target, trigger);
  return trigger;
}

void Promotion::AddCondition(PromotionStatus target, Ptr<ICondition> condition) {
  conditions[target].push_back(std::move(condition));
}

// Starts from empty maps, so it would also drop triggers that a kind has added; the constructor
// runs it before the kinds add theirs.
void Promotion::MakeTriggersAndConditions() {
  triggers.clear();
  conditions.clear();
  if (!Awards.empty()) {
    // The claim of an award leads on to the next round or to the end. With 3 awards, Stage 1 leads
    // to started and Stage 2 to finished, unless the last stage repeats.
    awardGotTrigger =
        AddCustomTrigger(IsLastNonRepeatableStage() ? PromotionStatus::finished : PromotionStatus::started);
    AddCondition(PromotionStatus::showed, New<AwardCanBeGotCondition>(Awards, Staged));
  }
  // One loaded while showed or started has its end running already, so its trigger is needed from
  // the beginning.
  if (IsRunning()) PrepareEndTimeTrigger();
}

// SetState() or OnNewStage() may already change the status, and OnTriggered() has then begun the
// tracking for the new one. The count tells, so that it isn't begun twice.
void Promotion::StartTracking() {
  const int changes = statusChanges_;
  if (Staged && !HasEnded()) OnNewStage(false);
  SetState(status, false);
  if (changes == statusChanges_) TrackNextStatus();
}

// Fires a trigger that exists only for a promotion from the backlog; for others this does nothing.
void Promotion::Show() {
  if (showTrigger) showTrigger->Trigger();
}

void Promotion::Start() {
  if (startTrigger) startTrigger->Trigger();
}

void Promotion::StartIfShown() {
  if (status == PromotionStatus::showed) Start();
}

void Promotion::TrackNextStatus() {
  using enum PromotionStatus;
  if (status == waitToStart) return StartTrackingStatus(showed);
  // After a claim the promotion either ends or goes back to started for another round; a
  // repeatable one goes round again even after its last award.
  if (status == canTakeAward)
    return StartTrackingStatus(EndsWithThisAward() && !Repeatable ? finished : started);
  if (!IsRunning()) return;

  const int changes = statusChanges_;
  if (status == showed) {
    StartTrackingStatus(started);
  } else if (!Awards.empty()) {
    // With awards, finished isn't tracked from here: the way there leads through canTakeAward.
    StartTrackingStatus(canTakeAward);
  } else if (!triggers[finished].empty()) {
    // An empty list would mean entering the status at once, so a promotion without a finish
    // trigger is left running instead. The same holds for failed below.
    StartTrackingStatus(finished);
  }
  // If the tracking above has already changed the status, the nested call has taken over, and
  // watching for failure here would belong to a status that is past.
  if (changes != statusChanges_ || triggers[failed].empty()) return;
  WarnOfPastEnd();
  StartTrackingStatus(failed);
}

// No trigger means nothing to wait for: the status is entered at once if its conditions hold. The
// list is copied because a trigger may fire while tracking starts, and the change can add to the
// map. The rest are then left alone, since OnTriggered() has just stopped them.
void Promotion::StartTrackingStatus(PromotionStatus target) {
  const auto tracked = triggers[target];
  if (tracked.empty()) return OnTriggered(target);
  const int changes = statusChanges_;
  for (const Ptr<ITrigger>& trigger : tracked) {
    if (changes == statusChanges_) trigger->StartTracking();
  }
}

// A window that waited in the queue, or a second trigger of the same purchase, comes too late for one that
// has ended.
void Promotion::OnTriggered(PromotionStatus target) {
  if (HasEnded()) return;
  // Unmet conditions leave the other triggers tracking, so a later one can try again.
  if (!std::ranges::all_of(conditions[target], [](const auto& condition) { return condition->Success(); }))
    return;
  // Triggers of all statuses are stopped before the change, or one meant for the old status could
  // fire in the new one.
  for (const auto& [_, ofStatus] : triggers) {
    for (const Ptr<ITrigger>& trigger : ofStatus) trigger->StopTracking();
  }
  // Suppose this is change 5 and a handler inside SetStatus() causes change 6. The inner call
  // begins tracking for its own status, and this one sees 6 instead of 5 and stays out.
  const int change = ++statusChanges_;
  SetStatus(target);
  if (change == statusChanges_) TrackNextStatus();
}

void Promotion::SetStatus(PromotionStatus next) {
  Note("SetStatus " + ToText(next));
  const int change = statusChanges_;
  // The status is replaced before the steps below, so whatever they call already reads the new
  // one.
  const PromotionStatus before = std::exchange(status, next);
  // Also when the only stage of a promotion repeats: it must be earned anew.
  if (next == PromotionStatus::started && (Stage > 0 || StageRepeatCount > 0)) ResetRoundPromotion();
  UpdateTimerForStatus();
  if (next == PromotionStatus::started) GiveStartGifts();

  SendStateToServer(next);
  // The kind is brought up to date before the listeners hear of it. If it moves the status on in
  // SetState(), the listeners aren't called for the status passed through.
  SetState(next, true);
  if (change == statusChanges_) OnStatusChanged();
  if (before == PromotionStatus::waitToStart && next == PromotionStatus::showed)
    Vestra::AnalyticsController::LogEvent_TRIGGER_OFFER(std::to_string(Id), "");
}

void Promotion::SendStateToServer(PromotionStatus state) {
  // That an award is ready is saved as a client variable, not sent as a status request. A failure
  // is left to Fail(), which reports it only after the due awards have been dealt with.
  if (state == PromotionStatus::canTakeAward) return clientVars->SaveVar("canTakeAward", true);
  if (state == PromotionStatus::finished && !Awards.empty()) return;  // the last claim has said so
  if (state == PromotionStatus::failed) {
    Fail().OwnedBy(this);
    return;
  }
  NetworkController::Instance->SendRequest(NetworkRequests::Promotion::PromotionStateRequest(Id, state));
}

// He may have paid as the game ended, or as this did. A game that ends while he waits for what is due begins
// with this again.
Task<> Promotion::Fail() {
  co_await ClaimDue();
  if (CountsPayments()) {
    // An open purchase can still add to what is due, so the second claim waits for billing to fall
    // idle. Kinds that don't count payments report the failure right after the first claim.
    co_await Until([] { return BillingController::Instance->IsIdle(); });
    co_await ClaimDue();
  }
  NetworkController::Instance->SendRequest(
      NetworkRequests::Promotion::PromotionStateRequest(Id, PromotionStatus::failed));
}

// --- Showing it

void Promotion::ShowWindow() { Queue(WindowPrefabPath()); }
void Promotion::ShowBanner() { Queue(BannerPrefabPath()); }

void Promotion::Queue(std::string_view path) {
  // The flag is set at once, so a second call doesn't start a second wait, but it is saved only
  // when the window has opened. The path is copied into a string because the coroutine outlives
  // this call, and with it perhaps the text behind the view.
  if (!std::exchange(WindowShowed, true)) SaveWhenShowed(std::string(path)).OwnedBy(this);
  TheWindows().AddWindowToQueue(path, Ptr<Promotion>(this));
  Analytics::Instance->TrackShowPromotiom(Id);
}

// Who leaves while it waits behind another window has not seen it, so it comes again.
Task<> Promotion::SaveWhenShowed(std::string path) {
  // The windows end first when the game is unloaded.
  co_await Until([&] { return WindowManager::Instance && TheWindows().IsWindowOpen(path); });
  clientVars->SaveVar("windowShowed", true);
}

// For windows that open without the queue: saves at once, and the first time only.
void Promotion::MarkWindowAsShowed() {
  if (!std::exchange(WindowShowed, true)) clientVars->SaveVar("windowShowed", true);
}

std::string Promotion::RedIconId() const { return Format("RedIconShowed{}", Id); }

void Promotion::MarkRedIconAsShowed() {
  redIconShowed = true;
  clientVars->SaveVar(RedIconId(), true);
}

void Promotion::MarkRepeatableTooltipShown() {
  if (!std::exchange(RepeatableTooltipShown, true)) clientVars->SaveVar("repeatableTooltipShown", true);
}

bool Promotion::IsAvailableInCurrentLocation() const { return showInExpeditions || !TheMap().IsExpedition(); }

std::string Promotion::MainWindowPath(std::string_view prefix) const {
  return PromotionUiPathsResolver::GetMainWindowPrefabPath(Type, prefix);
}

std::string Promotion::SideButtonPath(std::string_view prefix) const {
  return PromotionUiPathsResolver::GetSideButtonPath(Type, prefix);
}

std::string Promotion::ContentPath(std::string_view resource) const {
  return PromotionUiPathsResolver::GetContentResourcePath(Type, resource);
}

void Promotion::FillBundles(BundleSet& bundleSet) const {
  bundleSet.FillByAsset(WindowPrefabPath());
  bundleSet.FillByAsset(ButtonPrefabPath());
  // Takes the costs and the rewards of all stages, not just of the present one, so that later
  // stages find their assets listed too.
  for (const int id : Awards) {
    const Ptr<ActionData> action = TheDataBase().GetNonNullActionData(id);
    if (action->NeedResources) bundleSet.FillByResources(*action->NeedResources);
    if (action->Awards) bundleSet.FillByResources(*action->Awards);
  }
  for (const int id : usedItemIds) bundleSet.FillByItemId(id);
  bundleSet.FillByResources(startGifts);
  // The banner counts only if it opens by itself and the kind has one; the default path is empty.
  if (AutoShowBanner && !BannerPrefabPath().empty()) bundleSet.FillByAsset(BannerPrefabPath());
}

// --- Its news

void Promotion::InitNews() {
  if (!HasNews()) return;
  constexpr int firstId = 5000, endOfIds = 99'999'999;
  NewsController& news = TheNews();
  int id;
  // Draws again until the id is free, which stays quick as long as the news are few against the
  // range.
  do id = RandomInt(firstId, endOfIds);
  while (news.IsItemIdExist(id));
  const JsonObject item{{"id", id}, {"type", "Default"}, {"image", ""}, {"message", NewsTextKey}};
  // The id differs from load to load, so whether the item was read is kept in the promotion's own
  // variables; by id it would seem unread each time.
  news.AddPromotionNews(FromJson<NewsItemData>(item.ToJson()), IsNewsRead(), {this, &Promotion::NewsRead});
}

bool Promotion::IsNewsRead() const { return clientVars->GetBool("newsRead"); }

void Promotion::NewsRead() {
  // HasNews() also asks for an active promotion, so reading the item after the end saves nothing.
  if (HasNews()) clientVars->SaveVar("newsRead", true);
}

// --- For the kinds

PrimitiveStorable<bool, ClientVars> Promotion::CreateStorable(std::string key) const {
  return {*clientVars, std::move(key)};
}

// Without a prefix the last part is left out, as in "12:cash_sale".
std::string Promotion::ToString() const {
  const std::string name = Format("{}:{}", Id, ToText(Type));
  return PrefabsPrefix.empty() ? name : Format("{}:{}", name, PrefabsPrefix);
}

// Must not return: As() dereferences its null pointer right after this call.
void Promotion::RaiseWrongKind(const char* wanted) const {
  Raise("The promotion {} is no {}", ToString(), ReadableName(wanted));
}

}  // namespace Ostrel
