#include "city/promotions/hud/promotion_column.h"

#include "city/promotions/hud/promotion_button.h"
#include "city/promotions/hud/promotions_ui_controller.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/windows/window_manager.h"
#include "core/collections/sequences.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

namespace {

bool IsPass(const Promotion& promotion) { return promotion.Type == PromotionType::quests_passcard; }

bool IsSaleChainsPromotion(PromotionType type) {
  using enum PromotionType;
  constexpr std::array eventPromotionTypes{quest_chain, random_quests_chain, scratch_cards, lottery_stamps,
                                           item_exchange};
  return !Vestra::Contains(eventPromotionTypes, type);
}

// The pass goes along on every expedition.
bool DeservesButton(const Promotion& promotion) {
  return promotion.IsActive() && promotion.IsHasLaunchButton &&
         promotion.Type != PromotionType::quests_passcard_settlement &&
         (IsPass(promotion) || promotion.IsAvailableInCurrentLocation());
}

Ref<PromotionButton> CreateButtonFor(Promotion& promotion, SceneObject& parent) {
  using Align = PromotionStatusHelper::Align;
  const auto button = ResourcesManagerExt::InstantiatePrefabByComponent<PromotionButton>(
      *ResourcesManager::Instance, promotion.ButtonPrefabPath(), &parent);
  button->Object().MoveFirst();
  button->Init(promotion, IsPass(promotion) ? Align::Right : Align::Left);
  return button;
}

}  // namespace

DESCRIBE(PromotionColumn) {
  BASE(Component);
  FIELDS(PromotionOperation, PromotionSpecial);
}

void PromotionColumn::Init() {
  ThePromotions().ForEach([&](Promotion& promotion) { OnPromotionStatusChanged(promotion); });
  ThePromotions().OnPromotionStatusChanged.Add(this, &PromotionColumn::OnPromotionStatusChanged);
  TheWindows().OnLastWindowClosed.Add(this, &PromotionColumn::OnUpdatePromotionButton);
  OnUpdatePromotionButton();
}

void PromotionColumn::OnPromotionStatusChanged(Promotion& promotion) {
  if (promotion.HasEnded()) {
    if (const auto held = buttons_.extract(&promotion)) held.mapped()->Object().Destroy();
  } else if (DeservesButton(promotion) && !buttons_.contains(&promotion)) {
    AddButton(promotion);
  }
}

void PromotionColumn::AddButton(Promotion& promotion) {
  const Ref<PromotionButton> button = buttons_[&promotion] = CreateButtonFor(promotion, Object());
  button->PromotionStatusHelper->OnUpdatePromotionButton.Add(this, &PromotionColumn::OnUpdatePromotionButton);
  button->PromotionStatusHelper->OnPromotionUIclick.Add(this, &PromotionColumn::OnPromotionUIclick);
}

void PromotionColumn::OnUpdatePromotionButton() {
  int events = 0, sales = 0;
  for (const auto& [promotion, button] : buttons_) {
    if (!IsPass(*promotion)) ++(IsSaleChainsPromotion(promotion->Type) ? sales : events);
  }
  PromotionOperation->FitTo(events);
  PromotionSpecial->FitTo(sales);
}

void PromotionColumn::OnPromotionUIclick() {
  for (const auto& drawer : {PromotionOperation, PromotionSpecial}) drawer->OnButtonDownClick();
}

DESCRIBE(ExpeditionPromotionSlot) { BASE(Component); }

void ExpeditionPromotionSlot::Init() {
  ThePromotions().OnPromotionStatusChanged.Add(this, &ExpeditionPromotionSlot::Update);
  Update();
}

void ExpeditionPromotionSlot::Update() {
  const Ptr<Promotion> journey = ThePromotions().Find(
      [](const Promotion& one) { return one.IsActive() && !one.TravelLocations.empty(); });
  if (button_ && button_->Promotion != journey) std::exchange(button_, nullptr)->Object().Destroy();
  Object().SetActive(static_cast<bool>(journey));
  if (journey && !button_) button_ = CreateButtonFor(*journey, Object());
  IsTaken.Set(static_cast<bool>(journey));
}

DESCRIBE(NewbieOfferButton) {
  BASE(Component);
  FIELDS(Badget);
}

void NewbieOfferButton::InitActions() {
  ThePromotions().OnPromotionStatusChanged.Add(this, &NewbieOfferButton::Update);
  Update();
}

void NewbieOfferButton::Update() {
  if (shownSubscription_) shownSubscription_->Cut();
  const auto packs = ThePromotions().GetActivePromotion<NewbieOfferPromotion>();
  Object().SetActive(static_cast<bool>(packs));
  if (!packs) return;
  Badget->SetActive(!packs->IsPromotionHasShown());
  shownSubscription_ = packs->OnPromotionHasShown.Add(this, &NewbieOfferButton::Update);
}

}  // namespace Ostrel
