/*
 * Runs a lottery window where draws bring prizes and collected stamps can be traded for buildings.
 * A draw goes from OnBuyButtonClick to the promotion, returns through OnBuyCompleted, runs the
 * highlight round the ring, shows the prize panel and finishes in EndDraw; a failed one skips
 * straight to the end. All that time isDrawing keeps a second draw out, and Reward holds the
 * winnings until they are credited. Trading for a building takes its own path, from CollectionItem
 * to the promotion and back through OnGettingAwardChanged, which closes the window. A first visit
 * with a free draw also starts a short guide.
 */
#include "city/offer_windows/lotteries/lottery_stamps_window.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/entities/entity_data.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/actions_db.h"
#include "city/economy/inventory.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/messages/messages.h"
#include "city/hud/widgets/info_panels.h"
#include "city/offer_windows/earnings.h"
#include "city/offer_windows/widgets/offer_widgets.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "merge/guide/guide_hand.h"
#include "platform/motion/animator.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/analytics/events/quest_events.h"

namespace Ostrel {

using namespace platform;

// --- A prize

DESCRIBE(LotteryStampsElement) {
  BASE(Component);
  FIELDS(icon, count, layout, stamp, selectItem);
  OPERATIONS(OnAppeared);
}

// The category is an index into the frames: 2 switches on layout[2] alone, and one past the end
// leaves them all off. Category 0 is the plain kind, without a stamp and with its own outline
// colour.
void LotteryStampsElement::Init(const Resource& resource, int category) {
  Object().SetActive(true);
  IconsManager::Instance->SetResourceToIcon(*icon, resource);
  count->SetText(std::to_string(resource.Count()));
  for (int frame = 0; frame < std::ssize(layout); ++frame) layout[frame]->SetActive(frame == category);
  stamp->SetActive(category != 0);
  if (const auto outline = count->Object().Find<OutlineEffect>())
    outline->SetColor(category != 0 ? Color::Bytes(42, 14, 70) : Color::Bytes(70, 37, 14));
}

// Init does not touch the scale or the marker, so the winner stays enlarged until the next run of
// the highlight.
void LotteryStampsElement::Select(bool isSelected) {
  Object().SetLocalScale(Vector3::One * (isSelected ? 1.15f : 1));
  selectItem->SetActive(isSelected);
}

void LotteryStampsElement::PlayUE(Vestra::Callback<> complete) {
  // Stored before the trigger is set, so that it is in place whenever OnAppeared comes for it.
  _completeUEAction = std::move(complete);
  Object().Find<Animator>()->SetTrigger("Open");
}

// --- A building for stamps

DESCRIBE(CollectionItem) {
  BASE(Component);
  FIELDS(icon, itemIcon, buildingName, count, buttonComplete, hintButton, tipLayout, tipPrefab);
  OPERATIONS(OnCompleteClick, ShowHint);
}

// Runs again after each draw, as the draw may have brought more stamps. The index must lie within
// BuildOffers, and the offer's action must award at least one building.
void CollectionItem::Init(LotteryStampsPromotion& lottery, int index) {
  promotion = lottery;
  const auto& offer = lottery.BuildOffers.at(index);
  actionId = offer.Id;
  const auto action = TheDataBase().GetNonNullActionData(actionId);
  entityData = Resource::GetEntitiesFrom(action->Awards.value()).at(0).EntityData;
  IconsManager::Instance->SetEntityThumbToImage(*icon, entityData->Id);
  IconsManager::Instance->SetResourceToIcon(*itemIcon, *offer.NeedResoure);
  buildingName->SetText(Localization::GetEntityName(entityData->Id));

  const int itemNum = TheInventory().GetItemCount(offer.NeedResoure->ItemId);
  const bool isClaimed = lottery.IsAwardClaimed(actionId);
  count->SetText(Format("{}/{}", itemNum, offer.NeedResoure->Count()));
  count->Object().Parent()->SetActive(!isClaimed);
  buttonComplete->SetLabel(Localization::Loc(isClaimed ? "#LOTTERY_STAMEPS_GET" : "#GET"));
  // With 10 needed, holding 7 shows 7/10 and a dead button, and 10 or more enables it. A claimed
  // building keeps it dead whatever he holds.
  buttonComplete->SetEnabled(!isClaimed && itemNum >= offer.NeedResoure->Count());
}

// The button is disabled even when a draw ends, because only Init works out whether the stamps
// suffice. It comes back through ShowPrizes, called by EndDraw.
void CollectionItem::SetDrawing(bool isDrawing) {
  buttonComplete->ShowSpinner(isDrawing);
  buttonComplete->SetEnabled(false);
}

void CollectionItem::OnCompleteClick() {
  // One claim at a time for the whole promotion, so a click on another row is dropped as well.
  if (promotion->GettingAward) return;
  buttonComplete->ShowSpinner(true);
  promotion->GetAward(actionId);
}

void CollectionItem::ShowHint() {
  Instantiate(*tipPrefab, tipLayout.Get()).Find<DropTooltip>()->Init(*entityData, {hintButton});
}

// --- What a draw has brought

DESCRIBE(LotteryStampsPanel) {
  BASE(TooltipPanel);
  FIELDS(oneTimesPanel, tenTimesPanel, lotteryStampsElement, canvasGroup);
}

void LotteryStampsPanel::Init(const Resources& reward, bool isOneTimes,
                              const std::vector<LotteryStampsAward>& pool) {
  TheWindows().OnBackButton.Add(this, &LotteryStampsPanel::Close);
  oneTimesPanel->SetActive(isOneTimes);
  tenTimesPanel->SetActive(!isOneTimes);
  for (const Ptr<Resource>& prize : reward) {
    // A drawn prize carries no category, so it is looked up in the pool by type and count
    // together. The first match counts, and a prize without one gets the plain category 0.
    const auto entry = std::ranges::find_if(pool, [&](const LotteryStampsAward& one) {
      return one.Award->ResourceType() == prize->ResourceType() && one.Award->Count() == prize->Count();
    });
    auto& element =
        Instantiate(*lotteryStampsElement, isOneTimes ? oneTimesPanel.Get() : tenTimesPanel.Get());
    element.Init(*prize, entry == pool.end() ? 0 : entry->Category);
    // Prizes are revealed in this order, and the queue has to be filled before OnAppeared starts
    // on it.
    _effects.emplace_back(element);
  }
  InitBack();
}

void LotteryStampsPanel::InitBack() {
  // The backdrop becomes a sibling of the panel rather than a child, and goes first among the
  // siblings to lie behind it.
  _back = Instantiate(*Template::Load(BACK_PREFAB_PATH), Object().Parent());
  _back->MoveFirst();
}

void LotteryStampsPanel::OnAppeared() {
  TooltipPanel::OnAppeared();
  PlayUE();
}

// Plays one prize and passes itself on as the callback, so three prizes take three calls, and a
// fourth finds the queue empty and fades in canvasGroup. The entry is popped before it plays,
// since the callback comes back here and must find the next one in front.
void LotteryStampsPanel::PlayUE() {
  if (_effects.empty()) {
    if (canvasGroup) FadeTo(*canvasGroup, 1, 1 / 6.0f).Delayed(1 / 6.0f);
    return;
  }
  const Ref<LotteryStampsElement> next = _effects.front();
  _effects.pop_front();
  next->PlayUE({this, &LotteryStampsPanel::PlayUE});
}

// --- The window

DESCRIBE(LotteryStampsPromotionWindow) {
  BASE(PromotionWindow);
  FIELDS(AwardItemViews, CollectionItemViews, oneTimeButton, tenTimeButton, freeButton, ruleTip,
         bluesprintButton, awardLayout, tutorPanel, rulePanel, clickBlockBg, tutorText, awardPrefab);
  OPERATIONS(DrawFree, DrawOnce, DrawTen, OpenRulePopup, OpenBuildingShop, OnCloseClick, StartStep1);
}

LotteryStampsPromotion& LotteryStampsPromotionWindow::Draws() const {
  return promotion->As<LotteryStampsPromotion>();
}

void LotteryStampsPromotionWindow::Fill() {
  // Has to be read before StartIfShown, which moves the promotion out of this status.
  const bool needTutor = promotion->Status() == PromotionStatus::showed;
  promotion->StartIfShown();
  ShowPrizes();
  freeButton->Object().SetActive(Draws().IsFree());
  oneTimeButton->SetLabel(std::to_string(Draws().Lottery.PriceOnce->Count()));
  tenTimeButton->SetLabel(std::to_string(Draws().Lottery.PriceTen->Count()));
  Draws().OnGettingAwardChanged.Add(this, &LotteryStampsPromotionWindow::OnGettingAwardChanged);
  // The guide ends with a click on the free button, so it makes no sense without a free draw.
  if (needTutor && Draws().IsFree()) StartStep0();
}

// Views take the pool's entries by position, and OnBuyCompleted counts on that when it turns a
// packet into a place on the ring. Pool and offers must have at least as many entries as there are
// views.
void LotteryStampsPromotionWindow::ShowPrizes() {
  const auto& pool = Draws().Lottery.AwardsPool;
  for (std::size_t i = 0; i < AwardItemViews.size(); ++i)
    AwardItemViews[i]->Init(*pool.at(i).Award, pool[i].Category);
  for (int i = 0; i < std::ssize(CollectionItemViews); ++i) CollectionItemViews[i]->Init(Draws(), i);
}

// Spinners go on the two paid buttons only. The building rows are not covered here and have
// SetDrawing instead.
void LotteryStampsPromotionWindow::SetButtonsLocked(bool isLocked, bool withSpinners) {
  for (const Ref<Button>& button : {freeButton, ruleTip, bluesprintButton})
    button->SetInteractable(!isLocked);
  for (const Ref<WaitingButton>& button : {oneTimeButton, tenTimeButton}) {
    button->SetEnabled(!isLocked);
    button->ShowSpinner(withSpinners);
  }
}

void LotteryStampsPromotionWindow::OnGettingAwardChanged(bool isGetting) {
  SetButtonsLocked(isGetting, isGetting);
  if (!isGetting) Close();
}

void LotteryStampsPromotionWindow::OpenRulePopup() {
  // Stays off while the popup is on top; WindowComeOnTop turns it on again.
  CloseOnClickFree = false;
  WindowManager->OpenWindowOnTop(Draws().RulePopupPrefabPath());
}

void LotteryStampsPromotionWindow::WindowComeOnTop() {
  // In the middle of a draw this is left to EndDraw.
  if (!isDrawing) SetCloseOnClickFreeDelayed(true);
}

void LotteryStampsPromotionWindow::OpenBuildingShop() {
  TutorialLibraryHelper::OpenShopCategory(ShopPage::wonders);
}

// The promotion can end at any moment of a draw; its prize is paid for all the same.
void LotteryStampsPromotionWindow::OnClose() {
  // The exchange empties Reward as it is credited, so if OnAwardsPanelDestroyed has been here
  // before, nothing is paid twice.
  TheProfile().AddResources(std::exchange(Reward, {}));
  if (tutorPanel->IsSwitchedOn()) Vestra::GuideHandClick::Despawn();
}

// --- A draw

void LotteryStampsPromotionWindow::DrawFree() {
  OnBuyButtonClick(true, true);
  if (tutorPanel->IsSwitchedOn()) EndTutor();
}

void LotteryStampsPromotionWindow::OnBuyButtonClick(bool buyOnce, bool isFree) {
  // Tests the old value and sets the new one in a single step; further clicks do nothing until
  // EndDraw clears it.
  if (std::exchange(isDrawing, true)) return;
  IsOneTimes = buyOnce;
  SetButtonsLocked(true, true);
  for (const Ref<CollectionItem>& row : CollectionItemViews) row->SetDrawing(true);
  CloseOnClickFree = false;
  // The reply can come after the window has gone, so the callback is tied to the promotion and
  // checks its reference to the window first. A closed window has already been through OnClose and
  // would never credit a late Reward, so the awards then go straight to the profile.
  const auto take = [window = Ref(*this)](bool success, int packetId, const Resources& awards) {
    using namespace Vestra::AnalyticsController;
    LogCurrenciesEarned(awards, JewelEarnedBy::LotteryStamps, CoinEarnedBy::LotteryStamps);
    if (!window || window->State() == WindowState::Closed) return TheProfile().AddResources(awards);
    window->Reward = awards;
    window->OnBuyCompleted(success, packetId);
  };
  Draws().BuyLotteryStamps(buyOnce, isFree, {promotion, take});
}

void LotteryStampsPromotionWindow::OnBuyCompleted(bool success, int packetId) {
  // After a success the buttons stay locked for the animation, though without spinners.
  SetButtonsLocked(success, false);
  freeButton->Object().SetActive(Draws().IsFree());
  for (const Ref<CollectionItem>& row : CollectionItemViews) row->SetDrawing(false);
  if (!success) return EndDraw();
  // An unknown packet lets the highlight stop on the first prize. That affects the picture alone,
  // as what is paid comes from Reward.
  int winner = 0;
  for (int i = 0; i < std::ssize(AwardItemViews); ++i) {
    if (Draws().Lottery.AwardsPool.at(i).PacketId == packetId) winner = i;
  }
  StartDrawAnimation(winner).OwnedBy(this);
}

// One lap, and on to the prize; the last ten steps get slower.
Task<> LotteryStampsPromotionWindow::StartDrawAnimation(int index) {
  // With 10 views and index 3, last is 13: the highlight makes 14 steps and stops at 13 % 10 = 3.
  const int count = static_cast<int>(AwardItemViews.size()), last = count + index;
  float speed = 15;
  for (int step = 0; step <= last; ++step) {
    for (int i = 0; i < count; ++i) AwardItemViews[i]->Select(i == step % count);
    // The cuts shrink from 9 to 0 times 3/11, 45 times in sum, so the speed falls from 15 to about
    // 2.7 steps a second and the final step lasts about 0.37 seconds.
    if (step > last - 10) speed -= 3 / 11.0f * static_cast<float>(last - step);
    co_await Seconds(1 / speed);
  }
  co_await Seconds(0.3f);
  OnDrawAnimationEnd();
}

void LotteryStampsPromotionWindow::OnDrawAnimationEnd() {
  // The buttons respond again, but isDrawing is still set, so no new draw starts before the panel
  // is gone.
  SetButtonsLocked(false, false);
  const auto awardsPanel = Instantiate(*awardPrefab, awardLayout.Get()).Find<LotteryStampsPanel>();
  awardsPanel->Init(Reward, IsOneTimes, Draws().Lottery.AwardsPool);
  awardsPanel->OnDestroyed.Add(this, &LotteryStampsPromotionWindow::OnAwardsPanelDestroyed);
}

void LotteryStampsPromotionWindow::OnAwardsPanelDestroyed() {
  // If the window itself is going down, OnClose takes care of Reward, and EndDraw must not touch
  // the views.
  if (Object().IsEnding()) return;
  // The messages come first, because the next line leaves Reward empty.
  for (const Ptr<Resource>& award : Reward) PictureCanvasMessage::CreateResourseMsg(*award, true);
  TheProfile().AddResources(std::exchange(Reward, {}));
  EndDraw();
}

void LotteryStampsPromotionWindow::EndDraw() {
  isDrawing = false;
  SetCloseOnClickFreeDelayed(true);
  // Brings the stamp counts up to date and gives the building rows their buttons back.
  ShowPrizes();
}

// --- The first time

void LotteryStampsPromotionWindow::StartStep0() {
  for (const Ref<SceneObject>& part : {tutorPanel, rulePanel, clickBlockBg}) part->SetActive(true);
  // Until StartStep1 runs, only the guide and the click catcher respond.
  LockAllExcept({tutorPanel, clickBlockBg});
  tutorText->SetText(Localization::Loc(TUTORKEY_1));
}

void LotteryStampsPromotionWindow::StartStep1() {
  // Now the free button is the one way on, and the draw it starts ends the guide.
  LockAllExcept({tutorPanel, freeButton->Object()});
  clickBlockBg->SetActive(false);
  tutorText->SetText(Localization::Loc(TUTORKEY_2));
  Vestra::GuideHandClick::Spawn(freeButton->Object(), {.offset = {60, -40}, .moveTo = Vector2{110, -90}});
}

void LotteryStampsPromotionWindow::EndTutor() {
  UnlockAll();
  // DrawFree and OnClose test this panel to learn whether the guide is running, so hiding it also
  // marks the end.
  tutorPanel->SetActive(false);
  rulePanel->SetActive(false);
  Vestra::GuideHandClick::Despawn();
  Vestra::AnalyticsController::LogEvent_Tutorial_Finish("lottery_stamps_tutorial");
}

}  // namespace Ostrel
