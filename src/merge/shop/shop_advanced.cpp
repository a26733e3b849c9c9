/*
 * Decides when a limited offer appears in the lobby, records its end in the save, puts up its
 * button and shows its popup. InitOpen goes through the offer table once: running offers are
 * resumed, the others are tried at once and then watched. Watching turns the conditions that do
 * not hold yet into signals, and a signal leads back through CheckCanOpen to TryOpen. The save is
 * the shared state: end dates, appearance counts and used condition indexes decide what
 * GetAdvancedOpenType answers, so the order of reading and writing them matters throughout.
 */
#include <set>

#include "core/collections/sequences.h"
#include "core/time/time_util.h"
#include "lobby/events/lobby_event_controller.h"
#include "merge/quests/quest_controller.h"
#include "merge/shop/offers/offer_button.h"
#include "merge/shop/packs/pack_rules.h"
#include "merge/shop/piggy_bank/piggy_bank_controller.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/shop_views.h"
#include "merge/shop/tabs/shop_popup.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/offer_conditions.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "scene/scene_game.h"
#include "scene/wrong_clock.h"
#include "ui/game_messages.h"
#include "ui/screens/attention.h"
#include "ui/screens/lobby_ui_controller.h"

namespace Vestra {

using namespace platform;

namespace {

using AppearType = ShopAdvancedAppearType;

ShopAdvancedPopup KindOf(const ShopController::Offer& offer) {
  return static_cast<ShopAdvancedPopup>(offer.PopupType);
}

// A PopupShowType of 1 leaves the popup to be asked for. Once is exempt because IconOf gives it no
// button, so nothing in the lobby could open it.
bool ShowsByItself(const ShopController::Offer& offer) {
  return offer.PopupShowType != 1 || KindOf(offer) == ShopAdvancedPopup::Once;
}

// Each of its conditions counts only together with `besides`.
bool Holds(const ShopController::Condition& row, bool besides = true) {
  const auto holds = [&](int condition) {
    return ShopDataUtils::CheckCondition(row, static_cast<ShopAdvancedCondition>(condition)) && besides;
  };
  // With ConditionAnd {3, 5} and ConditionOr {7, 8}, a row needs 3 and 5 and at least one of 7 and
  // 8. An empty ConditionOr asks for nothing.
  return std::ranges::all_of(row.ConditionAnd, holds) &&
         (row.ConditionOr.empty() || std::ranges::any_of(row.ConditionOr, holds));
}

// A save that has noted no conditions may have used any.
bool HasOpenedBefore(const ShopLocal& shop, const std::string& key, int index) {
  const auto used = shop.GetAdvancedAppearConditionIndexes(key);
  return !used || Contains(*used, index);
}

// A fixed EndDate wins over the rest. Otherwise the earlier of the offer's own hours and its
// event's end counts: 48 hours with an event that ends in 20 gives 20. With AppearedHours at 0 the
// event alone decides.
DateTime EndOfAppearance(const ShopController::Offer& offer) {
  if (offer.EndDate != 0) return LastSecondOf(offer.EndDate);
  const DateTime own = AppUtils::GetGameTime() + TimeSpan::Hours(offer.AppearedHours);
  if (offer.LobbyEventEnd.empty()) return own;
  const DateTime ofEvent = LobbyEventController::GetEventEndTime(offer.LobbyEventEnd);
  return offer.AppearedHours > 0 ? std::min(own, ofEvent) : ofEvent;
}

// --- What may make a condition hold

SignalStream Closings(std::vector<std::string> views) {
  return Receive<UIViewPop>()
      .Filter([views](const UIViewPop& pop) { return pop.View && Contains(views, pop.View->ViewName()); })
      .Signal();
}

// A signal says that the condition may have changed, not that it holds; the subscriber checks
// again. A condition without a case here stays silent, so it is looked at again when the signal of
// another condition fires.
SignalStream TriggerOf(ShopAdvancedCondition condition) {
  using enum ShopAdvancedCondition;
  switch (condition) {
    case QuestOpen:
    case QuestComplete:
    case BeforeQuestOpen:
      return TheOrders().ObservableQuestOpenComplete();
    case QuestCanComplete:
    case HeldItemList:
    case UnheldItemList:
      return TheOrders().ObservableQuest();
    case LevelHigher:
    case LevelLower:
      return TheSave().Level.Changes().Signal();
    case ShopVisitDaily:
    case ShopVisitWeekly:
      return Closings({"Shop"});
    case SpendDollarDaily:
    case SpendDollarWeekly:
    case VIPLevelOver:
    case VIPLevelLess:
      return Receive<PurchasedInAppMsg>().Signal();
    case ConnectedDaysOver:
    case ConnectedDaysLess:
      return TimeUtil::IntervalDay();
    case PurchaseKeyList:
      return Receive<PurchasedMsg>().Signal();
    case LocalEventKey:
      return TheSave().EventDataLocal->EventKey.Changes().Signal();
    case LobbyEventKeyList:
      return Merge(
          LobbyEventController::Instance->ObservableCanEarnEventPoint().Signal(),
          Receive<LobbyEventPointEarnedMsg>()
              .Filter([](const auto& earned) { return earned.EventType == LobbyEventType::EventPass; })
              .Signal());
    case ShowAdvancedKeyList:
    case NotShowAdvancedKeyList:
      return Closings({"ShopItemSimple", "ShopPackMultiple", "ShopPackTimeLimit", "ShopPackTimeLimit2",
                       "ShopPackTimeLimit3"})
          .Delay(0.5f);
    case LobbyObjectList:
      return Receive<AddLobbyObject>().Signal();
    case GroupsMaxPurchasedPriceDaily:
    case StepProgress:
      return Merge(TimeUtil::IntervalDay(), Receive<PurchasedInAppMsg>().Signal());
    default:
      return Silent();
  }
}

// Of the conditions that do not hold now.
std::vector<SignalStream> TriggersOf(const std::vector<Ref<ShopController::Condition>>& rows) {
  // A set, so a condition that several rows name is watched once. It is tested against its own
  // row, which is passed along to CheckCondition.
  std::set<ShopAdvancedCondition> unmet;
  for (const auto& row : rows) {
    for (const auto* list : {&row->ConditionAnd, &row->ConditionOr}) {
      for (const int number : *list) {
        const auto condition = static_cast<ShopAdvancedCondition>(number);
        if (!ShopDataUtils::CheckCondition(*row, condition)) unmet.insert(condition);
      }
    }
  }
  std::vector<SignalStream> triggers;
  for (const ShopAdvancedCondition condition : unmet) triggers.push_back(TriggerOf(condition));
  return triggers;
}

// No condition signals the arrival of a start date, so WatchConditions adds a daily check for such
// rows.
bool BeginsLater(const Ref<ShopController::Condition>& row) {
  return row->StartDate != 0 && row->EndDate != 0 && FirstMomentOf(row->StartDate) > AppUtils::GetGameTime();
}

// --- How an offer is shown; empty: not at all

constexpr std::string_view party =
    "ShopPackMultiple1stAniv";  // of the garden's birthday, where a statue is free

std::string_view ViewOf(ShopAdvancedPopup kind, const BaseShopData& entry) {
  using enum ShopAdvancedPopup;
  if (kind == Multiple) return entry.Key == "1st_Anniv_StatueGardenSet" ? party : "ShopPackMultiple";
  if (kind == Simple) return "ShopItemSimple";
  if (kind == PiggyBank) return entry.TabID == "LobbySummerPiggyBank" ? "SummerPiggyBank" : "PiggyBank";
  if (kind != TimeLimit && kind != Once) return {};
  if (entry.TabID == "LobbySummerPack") return "SummerPack";
  // This test comes before the anniversary one, so an anniversary entry without decorations still
  // gets the plain view.
  if (ShopViews::DecorationsOf(entry).empty() || entry.Key == "SpringLobbyFlowerDress_599")
    return "ShopPackTimeLimit";
  const bool isOfAnniversary = entry.Key == "1st_Anniv_Statue" || entry.Key == "1st_Anniv_PartyGarden";
  return isOfAnniversary ? "ShopPackTimeLimit3" : "ShopPackTimeLimit2";
}

// Simple and Once get no button. The anniversary tab is tested before the kind, so both TimeLimit
// and Multiple use its button, while the pearl button is left to TimeLimit.
std::string_view IconOf(ShopAdvancedPopup kind, const BaseShopData& entry) {
  using enum ShopAdvancedPopup;
  if (kind == PiggyBank) return "PiggyBankButton";
  if (kind != TimeLimit && kind != Multiple) return {};
  if (entry.TabID == "Anniv1stPack") return "Button1stYearPack";
  if (kind == Multiple) return "ButtonBuyItemSelect";
  if (entry.TabID == "LobbySummerPack") return "ButtonPearlPack";
  return ShopViews::DecorationsOf(entry).empty() ? "ButtonBuyItemTime" : "ButtonBuyLobbyObjectTime";
}

}  // namespace

// --- At the start

static void MendStart(ShopAdvancedOpen& offer) {
  const auto [start, end] =
      AppUtils::BegunByNow({offer.AppearedTime, offer.ExpiredTime}, offer.AppearedTimesAhead);
  offer.AppearedTime = start;
  offer.ExpiredTime = end;
}

Task<> ShopController::InitOpen() {
  co_await Frames(2);
  // Paid before the clock is checked, so a dead clock holds back the offers but not the bonuses.
  PackRules::PayBonuses();
  if (AppUtils::IsClockDead()) co_return;
  // The saved times are mended before the loop below, where GetAdvancedOpenType reads them.
  for (const auto& [key, offer] : Saved().ShopAdvancedOpen) MendStart(*offer);
  for (Offer& offer : GDEDataManager::GetAllItems<Offer>()) {
    const auto entry = DataShop::GetData(offer.ShopKey);
    if (!entry || GetConditionDatas(offer).empty()) continue;
    if (GetAdvancedOpenType(offer) == AppearType::Appeared) {
      Resume(offer);
    } else if (entry->IsAvailableDate() && IsPurchasableOutOfStock(*entry)) {
      TryOpen(offer, true);
      // Comes after TryOpen, so that the rows and the remaining count are read from the save as
      // the opening left it. An offer resumed above is not watched for a further appearance.
      WatchConditions(offer);
    }
  }
}

void ShopController::Resume(Offer& offer) {
  // A running bank offer without saved bank data would have nothing to show, so it is struck from
  // the save and gets no button.
  if (KindOf(offer) == ShopAdvancedPopup::PiggyBank && !userData_->PiggyBankData->GetData(offer.ShopKey))
    return Saved().RemoveAdvanced(offer.ShopKey);
  SpawnAdvancedLobbyIcon(offer).OwnedBy(this);
  if (ShowsByItself(offer)) TryObserveShowPopup(offer);
}

void ShopController::WatchConditions(Offer& offer) {
  const auto rows = GetConditionDatas(offer);
  std::vector<SignalStream> triggers = TriggersOf(rows);
  if (std::ranges::any_of(rows, BeginsLater)) triggers.push_back(TimeUtil::IntervalDay());
  // How many openings this watch may still bring: with a MaxAppearCount of 3 and one appearance
  // behind it, 2. Other offers, the endless ones with -1 included, get one per watch.
  const int left =
      offer.MaxAppearCount > 1 ? offer.MaxAppearCount - Saved().GetAdvancedAppearedCount(offer.ShopKey) : 1;
  // Several signals in one frame lead to a single check, which matters because CheckCanOpen can
  // write to the save.
  Merge(std::move(triggers))
      .GatherPerFrame()
      .Filter(
          [self = Ref(*this), offer = Ref(offer)](Nothing) { return offer && self->CheckCanOpen(*offer); })
      .Take(left)
      .Subscribe(this, [this, offer = Ref(offer)] { TryOpen(*offer, false); });
}

// Unlike InitOpen, this shows no popups and sets no watches, and it passes over tabs that already
// have a button.
void ShopController::Test_InitList() {
  for (Offer& offer : GDEDataManager::GetAllItems<Offer>()) {
    const auto entry = DataShop::GetData(offer.ShopKey);
    if (!entry || GetButton(entry->TabID)) continue;
    if (GetAdvancedOpenType(offer) == AppearType::Appeared) {
      SpawnAdvancedLobbyIcon(offer).OwnedBy(this);
    } else if (const auto index = CheckCanOpen(offer)) {
      OpenAdvancedShopItem(offer, *index);
      SpawnAdvancedLobbyIcon(offer).OwnedBy(this);
    }
  }
}

// --- Whether it may open

ShopAdvancedAppearType ShopController::GetAdvancedOpenType(const Offer& offer) const {
  // Running offers are settled first, so the limit on simultaneous offers below holds back new
  // ones without ending those that run.
  const std::vector<std::string> running = Saved().GetAdvancedAppearedKeys();
  if (Contains(running, offer.ShopKey))
    return IsPurchasable(offer.ShopKey) ? AppearType::Appeared : AppearType::CantAppear;
  const auto limit = GDEDataManager::Get<GDEShop_BaseData>("Advanced_MaxAppearCount");
  if (limit && std::ssize(running) >= limit->Var_3) return AppearType::CantAppear;

  const DateTime lastEnd = Saved().GetAdvancedExpiredDate(offer.ShopKey);
  if (lastEnd == DateTime()) return AppearType::CanAppear;
  // -1 repeats without end, and a number above 1 repeats until the count is reached. Other offers
  // stay away once they have an end date.
  const bool comesAgain =
      offer.MaxAppearCount == -1 ||
      (offer.MaxAppearCount > 1 && Saved().GetAdvancedAppearedCount(offer.ShopKey) < offer.MaxAppearCount);
  if (!comesAgain) return AppearType::CantAppear;
  // The rest is counted from the last end: ended at 10:00 with 24 ReappearedHours, the offer may
  // return at 10:00 the next day.
  const bool rests = AppUtils::GetGameTime() < lastEnd + TimeSpan::Hours(offer.ReappearedHours);
  return rests ? AppearType::WaitingForNextAppear : AppearType::CanAppear;
}

// The row for the coming appearance goes first, then the default rows without repeats. With
// CountConditionList {4, 7} and defaults {7, 2}, an offer that appeared once gets 7, 2; after two
// appearances the list is used up and it gets 0, 7, 2. The order matters because CheckCanOpen
// returns the first row that fits. Indexes without a row are dropped.
std::vector<Ref<ShopController::Condition>> ShopController::GetConditionDatas(const Offer& offer) const {
  const std::size_t appeared = Saved().GetAdvancedAppearedCount(offer.ShopKey);
  std::vector<int> indexes{
      appeared < offer.CountConditionList.size() ? std::max(offer.CountConditionList[appeared], 0) : 0};
  for (const int index : offer.DefaultConditionList) AddIfNotContained(indexes, index);

  std::vector<Ref<Condition>> rows;
  for (const int index : indexes) {
    if (const auto row = ShopDataUtils::GetConditionData(offer, index)) rows.push_back(row);
  }
  return rows;
}

// Returns the index of the first row that may open the offer, but asking can change the save.
// While the offer runs, an unused row with IgnoredIfAlreadyApplied that holds is booked as an
// appearance without opening anything, and the search goes on. Other rows count when the state is
// CanAppear. So call this when an opening is really intended, not just to look.
std::optional<int> ShopController::CheckCanOpen(const Offer& offer) {
  const std::string& key = offer.ShopKey;
  if (!IsPurchasable(key)) return std::nullopt;
  const AppearType state = GetAdvancedOpenType(offer);
  for (const Ref<Condition>& row : GetConditionDatas(offer)) {
    const bool isUsed = HasOpenedBefore(Saved(), key, row->Index);
    if (isUsed && row->CanAppliedAgain == 0) continue;
    const bool isSwallowed = state == AppearType::Appeared && row->IgnoredIfAlreadyApplied == 1 && !isUsed &&
                             offer.MaxAppearCount > 1 &&
                             Saved().GetAdvancedAppearedCount(key) < offer.MaxAppearCount;
    if (isSwallowed && Holds(*row)) {
      Saved().AddAdvancedAppearedCount(key, row->Index);
    } else if (Holds(*row, state == AppearType::CanAppear)) {
      return row->Index;
    }
  }
  return std::nullopt;
}

bool ShopController::CheckCanOpen(const Ref<Condition>& condition) const {
  if (!condition) return false;
  if (condition->CanAppliedAgain == 0 && HasOpenedBefore(Saved(), condition->ShopKey, condition->Index))
    return false;
  return Holds(*condition);
}

// --- Opening

bool ShopController::TryOpen(Offer& offer, bool atStart) {
  const auto entry = DataShop::GetData(offer.ShopKey);
  // The dates are tested first, so that an entry out of season does not reach CheckCanOpen and its
  // writes.
  const auto index = entry && entry->IsAvailableDate() ? CheckCanOpen(offer) : std::nullopt;
  if (!index) return false;
  OpenAdvancedShopItem(offer, *index);
  SpawnAdvancedLobbyIcon(offer).OwnedBy(this);
  if (!ShowsByItself(offer)) return true;
  // At the start the popup is left to the watch below; later it is shown as soon as the offer
  // opens.
  if (!atStart) ShowShopAdvancedPopup(offer).OwnedBy(this);
  TryObserveShowPopup(offer);
  return true;
}

void ShopController::OpenAdvancedShopItem(const Offer& offer, int conditionIndex) {
  const std::string& key = offer.ShopKey;
  const ShopAdvancedPopup kind = KindOf(offer);
  if (NameOf(kind).empty()) return;
  // Once ends at the moment it opens, yet its condition index is still recorded. That is why
  // ShowShopAdvancedPopup does not treat its past end as over.
  if (kind == ShopAdvancedPopup::Once)
    return Saved().SetAdvancedExpiredDate(key, AppUtils::GetGameTime(), conditionIndex);

  if (kind == ShopAdvancedPopup::PiggyBank) PiggyBankController::Instance->SetPiggyBank(key);
  const DateTime end = EndOfAppearance(offer);
  Saved().SetAdvancedExpiredDate(key, end, conditionIndex);
  if (DataShop::EntryOf(key).Has(SaleType::StepProgress)) Saved().SetStepProgressExpiredTime(key, end);
}

// --- Its popup

void ShopController::TryObserveShowPopup(Offer& offer) {
  const Ref<Condition> row = ShopDataUtils::GetShowPopupConditionData(offer);
  if (!row) return;
  Ptr<Tie>& watch = popupWatches_[offer.ShopKey];
  // One watch per offer: a second one left running would ask for the same popup again.
  if (watch) watch->Cut();
  watch = Merge(TriggersOf({row})).GatherPerFrame().Subscribe(this, [this, offer = Ref(offer), row] {
    if (offer && row && CheckCanOpenRePopup(*offer, *row)) ShowShopAdvancedPopup(offer).OwnedBy(this);
  });
}

bool ShopController::CheckCanOpenRePopup(const Offer& offer, const Condition& condition) const {
  // Last shown at 12:00 with a ShowPopupCooltime of 6, the popup may return from 18:00.
  const DateTime earliest =
      Saved().GetAdvancedShowDate(offer.ShopKey) + TimeSpan::Hours(offer.ShowPopupCooltime);
  return Holds(condition, GetAdvancedOpenType(offer) == AppearType::Appeared) &&
         AppUtils::GetGameTime() >= earliest;
}

// Several may ask for it while it waits: it opens once.
Task<> ShopController::ShowShopAdvancedPopup(Ref<Offer> offer, bool isAskedFor) {
  const std::string key = offer->ShopKey;
  const ShopAdvancedPopup kind = KindOf(*offer);
  const auto entry = DataShop::GetData(key);
  const std::string_view view = entry ? ViewOf(kind, *entry) : "";
  if (view.empty()) co_return;
  // The date is noted before the wait and compared after it. Whichever caller goes on first writes
  // a new date, and the others waiting for the same offer then stop.
  const DateTime seen = Saved().GetAdvancedShowDate(key);
  if (!isAskedFor) co_await (view == party ? Attention::Turn() : Attention::OffersTurn());
  const DateTime end = Saved().GetAdvancedExpiredDate(key);
  // The wait can outlast the offer, so the end is read afterwards. A default end means none is
  // saved and does not count as over.
  const bool isOver = kind != ShopAdvancedPopup::Once && end != DateTime() && end < AppUtils::GetGameTime();
  if (isOver || Saved().GetAdvancedShowDate(key) != seen) co_return;
  if (view != party) Attention::TakeOffersTurn();
  Saved().SetAdvancedPopupViewDate(key);
  UIViewController::ShowView(view, key);
}

void ShopController::ShowShop(const std::string& tab) {
  const auto shop = UIViewController::CheckView<ShopPopup>(ShopPopup::ViewName);
  if (shop && shop->IsShown()) return shop->JumpToData(tab, 0.5f);
  UIViewController::ShowView(ShopPopup::ViewName, tab);
}

// --- Its button

Task<> ShopController::SpawnAdvancedLobbyIcon(Ref<Offer> offer) {
  // A copy, because the wait for the scene below may suspend for long.
  const BaseShopData entry = DataShop::EntryOf(offer->ShopKey);
  const std::string_view name = IconOf(KindOf(*offer), entry);
  if (name.empty()) co_return;
  if (!SceneGame::Exist()) co_await NextOf(Receive<SceneGameInitialized>());

  const Ptr<Template> original = Template::Load(Format("Merge/Shop/Buttons/{}", name));
  if (!original) Raise("there is no button {} for the offer {}", name, entry.Key);
  SceneObject& column = container_->Resolve<RectTransform>(ZenId::RectTransformLobbyHUDButtonRight).Object();
  SceneObject& icon = container_->Instantiate(*original, &column);
  LobbyUIController::Instance->AddLobbyHUDButton(icon.Find<LobbyHUDButton>());
  AddButton(entry.TabID, icon);
  icon.Find<ShopItemAdvancedButton>()->OpenShopItem(entry.Key);
}

Ref<SceneObject> ShopController::GetButton(std::string_view tab) const {
  const auto found = _lobbyButtons.find(tab);
  return found == _lobbyButtons.end() ? nullptr : found->second;
}

void ShopController::AddButton(const std::string& tab, SceneObject& button) {
  // The first button of a tab stays registered, but an entry whose button is gone is replaced.
  if (!GetButton(tab)) _lobbyButtons[tab] = button;
}

}  // namespace Vestra
