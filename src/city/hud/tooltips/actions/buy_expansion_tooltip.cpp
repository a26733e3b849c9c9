/*
 * Shows one of four panels for a piece of land: a level lock, a location lock, a sale or the plain
 * prices. Init takes the data, lets SetState choose the panel, places the tooltip and subscribes
 * to what should close it. A price button leads through Offer to Buy, which waits for the payment
 * and either closes the tooltip or arms the second, confirming tap. Buying off the level is a
 * separate payment whose result is kept in a client variable, and NeedsHigherLevel reads that
 * variable the next time.
 */
#include "city/hud/tooltips/actions/buy_expansion_tooltip.h"

#include <cmath>

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/expansions_manager.h"
#include "city/economy/pay/pay_data.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/map_places.h"
#include "city/hud/tooltips/tooltip_controller.h"
#include "city/hud/ways_out.h"
#include "city/map/expansions/expansions.h"
#include "city/map/ground/background.h"
#include "city/map/input/input_manager_middle_man.h"
#include "city/map/map.h"
#include "city/map/map_utils.h"
#include "city/net/requests/network_request.h"
#include "city/profile/locations/location_locks.h"
#include "city/profile/profile_controller.h"
#include "city/social/help_tooltips.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/tooltips/tooltip_message.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/widgets/city_texts.h"
#include "platform/draw/world/camera.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/layout.h"
#include "telemetry/analytics/events/currency_events.h"

namespace Ostrel {

using namespace platform;

namespace {

JsonArray LandWithLevelPaid() {
  // A variable that was never saved gives an empty list, so no land counts as paid.
  return TheClientVars().GetArray(BuyExpansionTooltip::UNLOCKED_LEVEL_EXPANSION).value_or(JsonArray());
}

// With land 7 locked by level and a saved list of 5 and 7 this is false, and SetState goes on to
// the next checks.
bool NeedsHigherLevel(int expansionId) {
  return TheExpansions().IsExpansionLockedByLevel(expansionId) &&
         !Vestra::Contains(LandWithLevelPaid(), expansionId, &JsonValue::ToInt);
}

void NoteLevelPaid(const BuyExpansionTooltipData& land, int cash) {
  CityServer().UnlockExpansionLevel(cash, land.Id, land.Cost->Level);
  const JsonArray paid = LandWithLevelPaid();
  paid.Add(land.Id);
  // The whole list is written back. Without it, NeedsHigherLevel would go on showing the level
  // lock for land that has been paid for.
  TheClientVars().SaveVar(BuyExpansionTooltip::UNLOCKED_LEVEL_EXPANSION, paid);
  Vestra::AnalyticsController::LogEvent_Currency_JewelSpent(
      cash, std::to_string(land.Id), Vestra::AnalyticsController::JewelSpent::UnlockExpansion);
}

// A factor such as 0.3 is a little more than that, which must not cost a further diamond.
double WithoutDust(double number) { return std::round(number * 1000) / 1000; }

}  // namespace

DESCRIBE(BuyExpansionTooltip) {
  BASE(ActionTooltip);
  FIELDS(lockedPanel, unlockNeedText, showButton);
  FIELDS(unlockedPanel, moneyPriceField, cashPriceField, moneyButton, cashButton);
  FIELDS(salePanel, badgeText, oldCashPriceField, saleMoneyPriceField, saleCashPriceField, saleMoneyButton,
         saleCashButton);
  FIELDS(levelLockedPanel, lockedLevel, unlockBtn, unlockCashPriceField);
}

// The base Init is not called, as land has no entity. The opening sound and the closing
// subscriptions are therefore set up here.
void BuyExpansionTooltip::Init(BuyExpansionTooltipData land) {
  data = std::move(land);
  RectTransform& rect = RectTransform::Of(Object());
  // The pivot goes to the lower edge, so the tooltip stands on its point, and OnLateUpdate counts
  // its full height upwards from there.
  rect.SetPivot({rect.Pivot().x, 0});
  SetState();
  // Has to follow SetState, because the panel decides the width that the placing reckons with.
  OnLateUpdate();
  // Every border asked for here is taken away again in OnClose.
  TheMap().Expansions->GetExpansionBorder(data.Id);

  UntilClose(MapInput().OnMapClick.Add(this, [this] {
    if (Opened()) Close();
  }));
  // A window closes it even while it is still opening, unlike a tap on the map.
  UntilClose(TheWindows().OnWindowOpened.Add(this, [this] { Close(); }));
  UntilClose(TooltipController::Instance->HelpTooltipManager->OnSelectedTooltipEvent.Add(this, [this] {
    if (Opened()) Close();
  }));
  CityAudioController::Instance->PlaySound(OpenSound);
}

void BuyExpansionTooltip::OnClose() {
  TheMap().Expansions->DestroyExpansionBorder(data.Id);
  ActionTooltip::OnClose();
}

// It stays inside the ground, beyond which the camera cannot go. Land can be tapped at a corner while its
// middle is out of view, so it keeps between the edges and the HUD until the land is gone.
void BuyExpansionTooltip::OnLateUpdate() {
  constexpr float counters = 400;
  constexpr Vector2 halfLand{576, 288};
  // Turns canvas lengths into lengths on the map. With a unit of 0.5, the 390 of kDock take up 195
  // on the map.
  const float unit = Canvas::Around(Object())->ScaleFactor() * MapZoom();
  const Vector2 size = RectTransform::Of(Object()).Size() * unit;
  const Rect view = MapCamera().VisibleWorld();
  const auto pushed = [](float at, float low, float high, float farthest) {
    // The lower bound is applied last and wins when the bounds cross, as in a view too small for
    // the tooltip, where std::clamp would be undefined. From 100 with bounds 150 and 900 the wish
    // is 150, and a farthest of 60 allows up to 160, so it stays 150. From -100 the limit is -40.
    const float wished = std::max(std::min(at, high), low);
    return std::clamp(wished, at - farthest, at + farthest);
  };
  Vector3 place = data.TooltipWorldPosition;
  place.x = std::min(place.x, TheMap().Background->Rect.Right() - size.x / 2);
  // The farthest shift is half the land plus half the tooltip. Beyond that the two would no longer
  // touch, so the tooltip leaves the view along with its land.
  place.x = pushed(place.x, view.x + kColumn * unit + size.x / 2, view.Right() - size.x / 2,
                   halfLand.x + size.x / 2);
  place.y =
      pushed(place.y, view.y + kDock * unit, view.Top() - counters * unit - size.y, halfLand.y + size.y);
  StandOverMapPoint(Object(), place);
}

// --- What it shows

void BuyExpansionTooltip::SetState() {
  // All panels go off first, so that just the one chosen below is seen.
  for (const Ref<SceneObject>& panel : {lockedPanel, unlockedPanel, salePanel, levelLockedPanel})
    panel->SetActive(false);
  RectTransform::Of(Object()).SetLength(Axis::Horizontal, NORMAL_W);

  // The order matters: a lock hides the prices, and a level lock is shown before a location lock.
  if (NeedsHigherLevel(data.Id)) return ShowLevelLock();
  const auto lock =
      TheProfile().LocationsController->GetLocationModel(TheMap().CurrentLocation->Id).LockObject();
  if (lock) return ShowLocationLock(*lock);
  if (data.Discount) return ShowSale(*data.Discount);
  ShowPrices();
}

void BuyExpansionTooltip::ShowLevelLock() {
  constexpr float edges = 60;
  levelLockedPanel->SetActive(true);
  lockedLevel->SetText(Localization::LocEx("#NEED #NEED_LEVEL", data.Cost->Level));
  unlockLevelCost = TheExpansions().GetExpansionUnlockLevelCostData(data.Cost->Level);
  unlockCashPriceField->SetText(std::to_string(unlockLevelCost));
  // A negative cost means that the level cannot be bought off, so the button goes. A cost of zero
  // keeps it.
  unlockBtn->Object().SetActive(unlockLevelCost >= 0);
  unlockBtn->OnClick.Add(this, &BuyExpansionTooltip::UnlockLevel);

  const auto widthOf = [](const Component& part) {
    return WishOf(RectTransform::Of(part.Object()), Axis::Horizontal).preferred;
  };
  // The wider of the two parts sets the width: a button of 300 and a text of 420 give 480.
  RectTransform::Of(Object()).SetLength(Axis::Horizontal,
                                        std::max(widthOf(*unlockBtn), widthOf(*lockedLevel)) + edges);
}

void BuyExpansionTooltip::ShowLocationLock(const LocationLockObject& lock) {
  lockedPanel->SetActive(true);
  unlockNeedText->SetAsLangKey(lock.UnlockMessageLocKey);
  // The id is copied, because the lock is only borrowed for this call and the tap comes later.
  showButton->OnClick.Add(this, [this, keeper = lock.EntityId] {
    Close();
    TheTutorials().StartBuildPlacedBuilding(keeper);
  });
}

void BuyExpansionTooltip::ShowPrices() {
  unlockedPanel->SetActive(true);
  Offer(*moneyButton, *moneyPriceField, AwardType::money, data.Cost->Money);
  Offer(*cashButton, *cashPriceField, AwardType::cash, data.Cost->Cash);
}

void BuyExpansionTooltip::ShowSale(float factor) {
  salePanel->SetActive(true);
  oldCashPriceField->SetText(std::to_string(data.Cost->Cash));
  badgeText->Set({"#DISCOUNT_MINUS_TXT", static_cast<int>(WithoutDust(factor * 100.0))});
  Offer(*saleMoneyButton, *saleMoneyPriceField, AwardType::money, data.Cost->Money);
  // Only the cash price is reduced, and it is rounded up. A factor of 0.3 on 50 gives slightly
  // over 15 as a float, which the rounding to thousandths brings back to 15 before ceil, while 0.3
  // on 25 gives 7.5 and costs 8.
  Offer(*saleCashButton, *saleCashPriceField, AwardType::cash,
        std::ceil(WithoutDust(double(factor) * data.Cost->Cash)));
}

void BuyExpansionTooltip::Offer(Button& button, Text& priceField, AwardType currency, int price) {
  priceField.SetText(std::to_string(price));
  button.OnClick.Add(this, [this, currency, price] { Buy(currency, price).OwnedBy(this); });
}

// --- Paying

Task<> BuyExpansionTooltip::Buy(AwardType currency, int price) {
  // Touches are let go while the payment runs, so that a second tap cannot start another Buy.
  canvasGroup->SetBlocksTouches(false);
  const auto payment =
      TheCurrencies().TryToBuyExpansion(data.Id, New<Resource>(currency, price), payConfirmType);
  const PayResult result = co_await *payment;
  // The tooltip may have closed during the wait, and then it must not take touches again.
  canvasGroup->SetBlocksTouches(Opened());

  if (result == PayResult::Success) Close();
  if (result != PayResult::NeedConfirm) co_return;
  Button& button = data.Discount ? *saleCashButton : *cashButton;
  TooltipMessageController::CreateDoubleTapController(button.Object(), false);
  Utils::MakeBlinkingImage(*button.TargetGraphic());
  // The next tap calls Buy with this value, so the payment is no longer held back for a
  // confirmation.
  payConfirmType = PayConfirmType::IgnoreConfirm;
}

// A window on the way closes the tooltip, so the profile sees the purchase through.
void BuyExpansionTooltip::UnlockLevel() {
  // Land and price are captured as copies and the tooltip as a Ref, because the result may arrive
  // after the tooltip has gone. The purchase is then still noted, and only the Close is left out.
  const auto onPaid = [tooltip = Ref(*this), land = data, cash = unlockLevelCost](PayResult result) {
    if (result != PayResult::Success) return;
    NoteLevelPaid(land, cash);
    if (tooltip) tooltip->Close();
  };
  TheCurrencies().TryToUseResources(
      {New<Resource>(AwardType::cash, unlockLevelCost)}, {TheCurrencies(), onPaid},
      {.CancelObservable = TheProfile().Level->LevelChangedObservable().Signal()});
}

// Tries to buy all land of the present location that has a cost and is still locked, at the full
// cash price and without asking.
void BuyExpansionTooltip::CheatBuyExpansions() {
  const ProfileController& profile = TheProfile();
  for (const auto& land : profile.ExpansionsManager->GetExpansions(TheMap().CurrentLocation->Id)) {
    const Ptr<ExpansionReqData> cost = profile.ExpansionsManager->GetExpansionCostData(land.Id);
    if (!cost || profile.ExpansionsManager->IsExpansionUnlocked(land.Id)) continue;
    profile.CurrencyManager->TryToBuyExpansion(land.Id, New<Resource>(AwardType::cash, cost->Cash),
                                               PayConfirmType::IgnoreConfirm);
  }
}

}  // namespace Ostrel
