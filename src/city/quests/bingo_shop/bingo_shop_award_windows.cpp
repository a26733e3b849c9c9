/*
 * Shows what has been bought in the bingo shop and adds it to the profile as the window closes.
 * The chest award window copies its data in Init, fills its elements and then waits for the
 * animation's event, which starts one tween for the whole flight. The end of that tween closes the
 * window, and OnClose credits the awards and calls back. The purchase window has no flight, so it
 * stays until something closes it.
 */
#include "city/quests/bingo_shop/bingo_shop_award_windows.h"

#include <cmath>
#include <numbers>

#include "city/config/languages/localization_component.h"
#include "city/feature_windows/widgets/resource_counter.h"
#include "city/hud/widgets/resource_element.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/bingo_shop/bingo_shop_promotion.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

using namespace platform;

namespace {

// As many as there are elements.
void ShowAwardsIn(const std::vector<Ref<ResourceElement>>& elements, const Resources& awards) {
  // With 3 elements and 2 awards the third element is switched off; with 5 awards the last two are
  // not shown, though closing the window still adds them.
  for (std::size_t i = 0; i < elements.size(); ++i) {
    elements[i]->Object().SetActive(i < awards.size());
    if (i < awards.size()) elements[i]->Init(*awards[i], ResourceElementType::small);
  }
}

// It goes sideways evenly, falls as along a quarter of a circle, and shrinks to nothing.
struct AwardFlight {
  Ref<SceneObject> award;
  Vector3 from, to;

  void Show(float t) const {
    Vector3 place = Lerp(from, to, t);
    // The cosine runs from 1 at t = 0 to 0 at t = 1, and half way 0.71 of the height is still
    // left, so the fall starts slowly.
    place.y = to.y + (from.y - to.y) * std::cos(std::numbers::pi_v<float> * t / 2);
    award->SetPosition(place);
    award->SetLocalScale(Vector3::One * (1 - t));
  }
};

}  // namespace

BingoShopChestAwardData::BingoShopChestAwardData(const Ostrel::Resources& awards, std::string_view prefabPath,
                                                 Vestra::Callback<> onClose)
    : BingoShopChestAwardData(awards, {}, prefabPath, std::move(onClose)) {
  for (const auto& award : awards) Resources.push_back(award->ResourceType());
}

DESCRIBE(BingoShopChestAwardAnim) {
  BASE(Component);
  OPERATIONS(StartFlying);
}

DESCRIBE(BingoShopChestAwardWindow) {
  BASE(BaseWindow);
  FIELDS(anim, countersLayout, awardElements, counterPrefab, flyDuration);
}

void BingoShopChestAwardWindow::Init(const Data& given) {
  BaseWindow::Init();
  data = given;
  ShowAwardsIn(awardElements, given.Awards);
  anim->OnStartFlying.Add(this, &BingoShopChestAwardWindow::FlyToCounters);
  // One item among the listed types is enough to bring up counters for the whole list; cash alone
  // makes none.
  const bool hasCurrency = std::ranges::any_of(given.Awards, [&](const auto& award) {
    return award->Type == AwardType::item && std::ranges::count(given.Resources, award->ResourceType()) > 0;
  });
  if (hasCurrency) CreateCounters();
}

// Diamonds have their place on the HUD, and here only keep the others in theirs.
void BingoShopChestAwardWindow::CreateCounters() {
  for (const ResourceType& currency : data->Resources) {
    const auto counter = Instantiate(*counterPrefab, &*countersLayout).Find<ResourceCounter>();
    counter->Init(currency, false);
    // A cash counter stays out of the list, so GetDestination sends cash to the HUD.
    if (currency.Type != AwardType::cash) {
      counters.push_back(counter);
      continue;
    }
    auto& hidden = counter->Object().FindOrAdd<CanvasGroup>();
    hidden.SetAlpha(0);
    hidden.SetInteractable(false);
  }
}

Vector3 BingoShopChestAwardWindow::GetDestination(const ResourceElement& element) const {
  constexpr float beyond = 10;
  const ResourceType& type = element.ResourceType();
  for (const auto& counter : counters)
    if (counter->ResourceType() == type) return counter->FlyTargetPosition();
  const Vector3 onHud = AwardController::GetDestination(type.Type, type.Id);
  // Aims 10 units past the HUD place, on the line from the element: from (0, 0) with the HUD at
  // (30, 40) it goes to (36, 48).
  return onHud + (onHud - element.Object().Position()).Normalized() * beyond;
}

void BingoShopChestAwardWindow::FlyToCounters() {
  // A live layout group would pull the elements back into their row while the flights move them.
  awardElements.at(0)->Object().Parent()->Find<HorizontalGroup>()->SetEnabled(false);
  std::vector<AwardFlight> flights;
  for (const auto& element : awardElements) {
    if (element->Object().IsSwitchedOn())
      flights.push_back({element->Object(), element->Object().Position(), GetDestination(*element)});
  }
  // Copies the flights, for the tween goes on after this method has returned.
  const auto show = [flights](float t) {
    for (const AwardFlight& flight : flights) flight.Show(t);
  };
  // With the easing, half of the time brings t only to 0.25. A window that is already closing is
  // not closed again.
  flyTween = Animate(*this, 0.f, 1.f, flyDuration, show).Eased(Ease::InQuad).OnCompleted(this, [this] {
    if (State() == WindowState::Opened) Close();
  });
}

void BingoShopChestAwardWindow::OnClose() {
  // Runs also when the window closes before the flight is over, so the awards do not depend on the
  // animation. They are added before the callback is called.
  TheProfile().AddResources(data->Awards);
  flyTween.Kill();
  data->OnClose();
}

// --- BingoShopPurchaseWindow

BingoShopPurchaseData::BingoShopPurchaseData(std::string headerTag, Ostrel::Resources resources,
                                             const BingoShopPromotion& promotion)
    : DefaultWindowInitializer(promotion.PurchaseWindowPrefabPath()),
      HeaderTag(std::move(headerTag)),
      Resources(std::move(resources)) {}

DESCRIBE(BingoShopPurchaseWindow) {
  BASE(BaseWindow);
  FIELDS(headerTextField, descrTextField, awards);
}

void BingoShopPurchaseWindow::Init(const Data& given) {
  BaseWindow::Init();
  bought_ = given.Resources;
  headerTextField->SetAsLangKey(given.HeaderTag);
  descrTextField->SetAsLangKey("#PAYMENT_SUCCESS");
  ShowAwardsIn(awards, bought_);
}

void BingoShopPurchaseWindow::OnClose() { TheProfile().AddResources(bought_); }

}  // namespace Ostrel
