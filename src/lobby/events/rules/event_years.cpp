#include <algorithm>

#include "core/time/time_util.h"
#include "lobby/events/first_view_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/notices/end_popups.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/board/merge_board_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/rewards_info_data.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/events/left_behind.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/events/lobby_object_data_local.h"
#include "savedata/events/season_pass_local.h"
#include "savedata/shop/piggy_bank_data_local.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/authored_tables.h"
#include "savedata/tables/event_tables.h"
#include "savedata/tables/reward_data.h"
#include "savedata/tables/rows/lobby.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"
#include "scene/wrong_clock.h"
#include "ui/popups/ui_view_controller.h"

// Each season comes again a year later, and then begins anew.
namespace Vestra {

using namespace platform;
using AppUtils::GetGameTime;

namespace {

DateTime LastYearsEndOf(const GDELobbyEventData& season) {
  return season.GetShopEndDate().AddDays(-DaysOfYear);
}

// Its views, its packs and their tabs carry its name. Some offers don't, but end with it.
class SeasonsThings {
 public:
  explicit SeasonsThings(const GDELobbyEventData& season)
      : season_(season.Key),
        name_(season.Key == NameOf(LobbyEvent::Anniversary1st) ? "Anniv"
                                                               : season.Key.substr(0, season.Key.find('_'))),
        lastEnd_(LastYearsEndOf(season)),
        notice_(season.GetNoticeStartDate()) {}

  void Forget() const {
    UserData& save = TheSave();
    ForgetWhere(save.FirstViewTime, [this](const auto&, DateTime seen) { return seen < notice_; });
    ShopLocal& shop = *save.Shop;
    for (const auto& [tab, packs] : shop.ShopItems) {
      ForgetPurchases(*packs);
      if (!tab.contains(name_)) continue;
      if (packs->End < notice_) packs->End = DateTime();
      if (packs->Items.empty()) shop.MultipleRewardItems.erase(tab);
    }
    ForgetWhere(shop.ShopStepProgresses, [this](const auto&, const auto& steps) {
      return std::max(steps->UpdateTime, steps->ExpiredTime) < notice_;
    });
    const DateTime over = std::min(notice_, GetGameTime());
    ForgetWhere(shop.ShopAdvancedOpen, [over](const auto&, const auto& offer) {
      return std::max(offer->AppearedTime, offer->ExpiredTime) < over;
    });
    ForgetWhere(save.PiggyBankData->PiggyBankDatas,
                [&](const auto& key, const auto&) { return !shop.ShopAdvancedOpen.contains(key); });
  }

 private:
  bool Has(const std::string& key) const {
    const auto offer = GDEDataManager::Get<GDEShop_AdvancedData>(key);
    return key.contains(name_) || (offer && offer->LobbyEventEnd == season_);
  }

  template <class Map, class Test>
  void ForgetWhere(Map& things, Test test) const {
    std::vector<std::string> forgotten;
    for (const auto& [key, thing] : things) {
      if (Has(key) && test(key, thing)) forgotten.push_back(key);
    }
    for (const std::string& key : forgotten) Remove(things, key);
  }
  template <class Map>
  static void Remove(Map& things, const std::string& key) {
    if constexpr (requires { things.Remove(key); }) {
      things.Remove(key);
    } else {
      things.erase(key);
    }
  }

  // A pack with a decoration stays sold: it stands in the garden.
  void ForgetPurchases(ShopItemDailyCollection& packs) const {
    const auto decorates = [](const std::string& item) {
      return TheSave().LobbyObjectData->HaveObject(item);
    };
    ForgetWhere(packs.Items, [&](const auto& key, const auto& pack) {
      const auto entry = DataShop::GetData(key);
      return pack->LatestPurchaseTime() <= lastEnd_ &&
             !(entry && std::ranges::any_of(entry->ItemKey, decorates));
    });
  }

  const std::string season_, name_;
  const DateTime lastEnd_, notice_;
};

// The player may have touched a season long before its notice, or while his device's clock was ahead. That
// one counts when the season comes: until then the clock may just stand back for a moment.
bool IsOfAnotherYear(const GDELobbyEventData& season, DateTime touched) {
  const DateTime end = season.GetShopEndDate();
  return touched <= LastYearsEndOf(season) ||
         (touched > end && TimeUtil::IsInside(GetGameTime(), season.GetNoticeStartDate(), end));
}

// He left the one season for the other while the clock was wrong, and now it shows the first one's year.
bool IsBack(const GDELobbyEventData& season, DateTime touchedBefore, DateTime touchedSince) {
  const auto isOfThisYear = [&season](DateTime touched) {
    return touched > LastYearsEndOf(season) && touched.Date() <= GetGameTime();
  };
  return isOfThisYear(touchedBefore) && (!isOfThisYear(touchedSince) || touchedBefore > touchedSince);
}

// The golden ticket of a season that is still to come was bought while the clock was ahead, or the clock
// stands back now. So it holds in this season, too. Of a past season it only does when he bought it while the
// clock stood back.
template <class T>
bool HasTicketFor(const GDELobbyEventData& season, const T& last, DateTime touched, bool isBack) {
  const DateTime end = season.GetShopEndDate();
  return (last.IsVip.Get() == true && (touched > end || (isBack && !last.HadTicket))) ||
         last.LastTicketEnd == end;
}

// One line for each kind of gift.
void Add(std::vector<RewardData>& gifts, const RewardData& gift) {
  if (gift.Count <= 0) return;
  const auto same = std::ranges::find(gifts, gift.GetRewardStr(), &RewardData::GetRewardStr);
  if (same == gifts.end()) return gifts.push_back(gift);
  same->Count += gift.Count;
}

}  // namespace

void LobbyEventController::BeginYears() {
  if (AppUtils::IsClockDead()) return;
  std::vector<RewardData> gifts;
  BeginMarket(gifts);
  for (const auto& row : GetAllEventDatas()) {
    if (Saved().GetLobbyEventData(row->Key)) BeginYear(*row, gifts);
    SeasonsThings(*row).Forget();
  }
  if (!gifts.empty()) lateGifts_ = RewardDataAssistant::ToRewardsInfoData(gifts);
}

void LobbyEventController::BeginYear(const Row& row, std::vector<RewardData>& gifts) {
  const Record last = Saved().TryAddLobbyEventData(row.Key);
  const DateTime touched = last->EventStartTime;
  auto next = LeftBehind(
      *last, [&](const LobbyEventData& left) { return IsBack(row, left.EventStartTime, touched); });
  const bool isBack = bool{next};
  if (isBack || IsOfAnotherYear(row, touched)) {
    PayLastYear(row, gifts);
    if (!isBack) next = New<LobbyEventData>(row.Key);
    next->Left = TextToLeave(*last);
    next->HadTicket = next->IsVip.Get() == true;
    if (HasTicketFor(row, *last, touched, isBack)) next->SetPassVip();
    Saved().GoOnWith(Record(next));
  }
  if (GetGameTime() <= row.GetShopEndDate()) Saved().GetLobbyEventData(row.Key)->TakeBackExchanged();
}

// To those who did not come while they could have fetched it themselves. Who goes on with this season later
// gets it but once.
void LobbyEventController::PayLastYear(const Row& row, std::vector<RewardData>& gifts) {
  const int points = GetEventPoint(row.Key);
  if (points <= 0 && !IsVip(row.Key)) return;
  int& paidFor = Saved().TryAddLobbyEventData(row.Key)->PaidFor;
  if (points > 0 && paidFor == 0 && !SeenMarkers::Has(row.EndPopupName)) {
    _energyManager->AddEnergy(LobbyEventEndPopup::ThanksEnergy);
    Add(gifts, {.Count = LobbyEventEndPopup::ThanksEnergy, .Currency = Currencies::Energy});
  }
  Add(gifts, {.Count = LobbyEventEndPopup::ExchangePoints(row.Key), .Currency = Currencies::Coin});
  paidFor = std::max(paidFor, points);
  const auto track = GetPassTrack(row.Key);
  if (!track) return;
  for (const RewardData& gift : track->Settle(0, track->reachedStep)) Add(gifts, gift);
}

// The winter market is a pass of its own, and has a board. SeasonPassController opens the next one.
void LobbyEventController::BeginMarket(std::vector<RewardData>& gifts) {
  const auto market = SeasonPassData::GetData();
  if (!market || !market->LobbyEvent) return;
  const Row& season = *market->LobbyEvent;
  auto& saved = _userData->SeasonPass;
  const DateTime begun = saved->StartTime.Get();
  const auto left = LeftBehind(
      *saved, [&](const SeasonPassLocal& before) { return IsBack(season, before.StartTime.Get(), begun); });
  const bool isOver = saved->Name == market->Name && IsOfAnotherYear(season, begun);
  if (!left && !isOver) return;
  if (!saved->Name.empty()) {
    for (const RewardData& gift : SeasonPassStepController::Instance->AcceptAllRewards()) Add(gifts, gift);
  }
  const bool hasTicket = HasTicketFor(season, *saved, begun, bool{left});
  auto& boards = _userData->DictBoardLocals;
  constexpr auto board = MergeBoardIdent::Season;
  MergeBoardController::Instance->BringHome(board);
  if (const auto* played = boards.Find(board)) saved->Board = *played;
  std::string text = TextToLeave(*saved);
  saved->Clear();
  if (left) {
    left->HadTicket = left->IsVip.Get();
    saved = Record(left);
    if (left->Board) boards.Set(board, Record(std::exchange(left->Board, nullptr)));
  }
  saved->Left = std::move(text);
  if (hasTicket) saved->IsVip.Set(true);
}

void LobbyEventController::ShowLateGifts() {
  if (!lateGifts_) return;
  UIViewController::GetView<GetRewardPopup>("GetReward")->SetView(std::exchange(lateGifts_, nullptr));
}

}  // namespace Vestra
