/*
 * Ends an event for the player: it gives energy, turns leftover points into coins and then leads
 * on to a pass. Everything is paid in Pay as the popup opens; the counting numbers and flying
 * icons that follow only show it, so an interrupted show costs the player nothing. The button
 * appears when the show is over, and closing the popup, unlike covering it, calls LeadToPass. The
 * Halloween and Christmas popups replace single steps of this course.
 */
#include "lobby/events/notices/end_popups.h"

#include <cmath>

#include "lobby/events/first_view_controller.h"
#include "lobby/events/lobby_event_controller.h"
#include "lobby/passes/season/season_pass_controller.h"
#include "lobby/passes/season/season_pass_step_controller.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/draw/sprite.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/events/lobby_event_local.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_time.h"
#include "scene/helpers/counting.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LobbyEventEndPopup) {
  BASE(BasePopup);
  FIELDS(_lobbyEvent, Img_Item, Text_EventPoint, Text_Coin, Go_Exchange, Rect_EventPoint, Rect_Coin,
         Rect_ExchangeArrow, Btn_Get);
}
DESCRIBE(HalloweenEndPopup) { BASE(LobbyEventEndPopup); }
DESCRIBE(ChristmasEndPopup) { BASE(LobbyEventEndPopup); }

// In hundredths, so that 100 points at 0.29 are 29 coins and not 28.
int LobbyEventEndPopup::CoinsFor(int points, float rate, int most) {
  // The rate is rounded to whole hundredths before it meets the points, and a part of a coin is
  // dropped: 50 points at 0.29 are 29 * 50 / 100 = 14 coins. The product is taken in 64 bits, so
  // many points don't overflow it.
  const std::int64_t coins = std::llrint(static_cast<double>(rate) * 100) * points / 100;
  // The cap comes first and zero last, so a negative cap or negative points give 0.
  return static_cast<int>(std::max<std::int64_t>(0, std::min<std::int64_t>(coins, most)));
}

void LobbyEventEndPopup::Construct() {
  const auto bind = [this](const ObscuredIntReactiveProperty& value, const TextRef& text) {
    // The labels are optional. A bound one follows its value, which lets the show animate the
    // numbers alone.
    if (text) value.Subscribe(this, [text](int shown) { text->SetText(std::to_string(shown)); });
  };
  bind(_eventCoinValue, Text_EventPoint);
  bind(_coinValue, Text_Coin);
  Btn_Get->OnClick.Add(this, [this] { OnGetButtonClicked(); });
}

int LobbyEventEndPopup::ExchangePoints(const LobbyEventKey& key) {
  const GDELobbyEventData& event = *LobbyEventController::GetEventData(key);
  // An event without a rate keeps its points untouched.
  if (event.PointExchangeRate <= 0) return 0;
  const auto coinsFor = [&event](int points) {
    return CoinsFor(points, event.PointExchangeRate, event.MaxPointExchange);
  };
  LobbyEventData& saved = *TheSave().LobbyEventLocal->TryAddLobbyEventData(event.Key);
  // Both amounts are capped before they are subtracted, so the cap holds for the sum of the
  // payments. At a rate of 0.5 and a cap of 50, 200 points with 100 paid for give 50 - 50 = 0
  // coins, not another 50.
  const int points = saved.EventPoint.Get(), coins = std::max(0, coinsFor(points) - coinsFor(saved.PaidFor));
  if (coins > 0) FundController::Instance->AddGold(coins, FundController::CoinEarnedBy::ETC);
  // Points are used up even if they were too few for a single coin.
  saved.Exchanged += points;
  TheSave().LobbyEventLocal->UseEventPoint(event.Key, points);
  return coins;
}

// It pays here and not at the start of its show, which comes again when a popup above it closes.
void LobbyEventEndPopup::Show(bool instantAction, const ViewArguments& args) {
  // An open popup that is shown again stops here, or it would pay twice.
  if (IsOpen()) return;
  BasePopup::Show(instantAction, args);
  Pay();
}

std::string LobbyEventEndPopup::GetPopupName() const {
  if (_lobbyEvent == LobbyEvent::Halloween_0) return "HalloweenEnd";
  return _lobbyEvent == LobbyEvent::Christmas_0 ? "ChristmasEnd" : "";
}

void LobbyEventEndPopup::Pay() {
  _energyManager->AddEnergy(ThanksEnergy);
  if (const std::string name = GetPopupName(); !name.empty()) SeenMarkers::Set(name);

  const GDELobbyEventData& event = *LobbyEventController::GetEventData(_lobbyEvent);
  // Must be read before the exchange uses the points up, as the show counts down from this number.
  const int points = _lobbyEventManager->GetEventPoint(_lobbyEvent);
  const bool exchanges = event.PointExchangeRate > 0;
  coinValue = ExchangePoints(_lobbyEvent);
  ShowIf(Go_Exchange, exchanges);
  // Without an exchange there is no show to wait for, so the button is there at once.
  ShowIf(Btn_Get, !exchanges);
  if (!exchanges) return;

  _eventCoinValue.Set(points);
  _coinValue.Set(0);
  StartExchangeFXAsync().OwnedBy(this);
}

// Waits half a second, pops up each box in another half and counts for a quarter. With all three
// boxes that makes at least 0.5 + 1.5 + 0.25 = 2.25 seconds before the button appears.
Task<> LobbyEventEndPopup::StartExchangeFXAsync() {
  constexpr float beat = 0.25f;
  const std::vector boxes{Rect_EventPoint, Rect_ExchangeArrow, Rect_Coin};
  ShowIf(boxes, false);
  isEffecting = true;
  co_await Seconds(2 * beat);
  co_await Until([this] { return IsShown(); });  // another popup may have come over it
  for (const ObjectRef& box : boxes) {
    if (!box) continue;
    // A tween still running on the box would work against the new scaling.
    StopTweens(box);
    box->SetLocalScale({});
    box->SetActive(true);
    co_await ScaleTo(*box, 1.2f, beat).Ended();
    co_await ScaleTo(*box, 1, beat).Ended();
  }
  AppCommonUtils::Anim(_eventCoinValue, 0, beat, *this);
  AppCommonUtils::Anim(_coinValue, coinValue, beat, *this);
  co_await Seconds(beat);
  isEffecting = false;
  ShowIf(Btn_Get, true);
}

// Only the picture and the sound; the energy was added in Pay.
void LobbyEventEndPopup::LetEnergyFly() {
  PlaySfx(SFX::xu_qingqiao_huoli);
  _getEffectManager->Get(CurrenciesData::GetEnergyIcon(ThanksEnergy), Img_Item->Object().Position());
}

void LobbyEventEndPopup::OnGetButtonClicked() {
  if (isEffecting || !IsShown()) return;
  LetEnergyFly();
  if (coinValue > 0)
    _getEffectManager->Get(CurrenciesData::GetCoinShopIcon(coinValue), Text_Coin->Object().Position());
  Hide();
}

void LobbyEventEndPopup::OnStartHide() {
  // Asked before the base method runs, as that may change the answer. A covered popup is still
  // held by the view manager, a closed one isn't.
  const bool isClosed = IsShown() && !_viewManager->Contains(*View);  // and not just covered
  BasePopup::OnStartHide();
  if (isClosed) LeadToPass();
}

bool LobbyEventEndPopup::GetNeedToShowLobbyEventPass() const {
  return AppUtils::GetGameTime() > LobbyEventController::GetEventData(_lobbyEvent)->GetPointEndDate() &&
         _lobbyEventManager->IsPassReminderDue(_lobbyEvent);
}

void LobbyEventEndPopup::LeadToPass() {
  const std::string key = LobbyEventKey(_lobbyEvent);
  if (GetNeedToShowLobbyEventPass())
    UIViewController::ShowView("EventPass_" + key, key, SeasonStepGuideViewType::AfterEvent);
}

void HalloweenEndPopup::Pay() {
  LobbyEventEndPopup::Pay();
  // On top of the base payment, so Halloween gives 50 + 50 = 100 energy.
  _energyManager->AddEnergy(ThanksEnergy);
}

void HalloweenEndPopup::OnGetButtonClicked() {
  // Doesn't wait for the show to end and lets no coins fly; those were already added in Pay.
  if (!IsShown()) return;
  LetEnergyFly();
  Hide();
}

// The winter market may go on for weeks.
void ChristmasEndPopup::LeadToPass() {
  const SeasonPassController& season = *SeasonPassController::Instance;
  // A default end time means that no season is set, and a season still running needs no reminder.
  if (season.GetEndTime() == DateTime() || AppUtils::GetGameTime() < season.GetEndTime()) return;
  // Leads there for free rewards left lying, or for progress made without the bought pass. A
  // player who has bought it and taken the free rewards isn't led.
  if (SeasonPassStepController::Instance->HaveUnreceivedRewardsWithoutVip() ||
      (!season.IsVip().Get() && season.CurrentExp().Get() > 0))
    UIViewController::ShowView(SeasonPassStepController::ViewName, SeasonStepGuideViewType::AfterEvent);
}

}  // namespace Vestra
