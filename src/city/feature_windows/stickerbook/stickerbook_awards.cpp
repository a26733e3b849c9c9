/*
 * Shows and hands out the awards of a collection or of a stage. The two buttons only report that
 * the player wants an award. The window lists what there is to get, requests it on a click and
 * passes the answer to AwardController. It then runs the callback it was opened with and closes.
 * Tooltips preview the same awards beforehand and are made anew for each showing.
 */
#include "city/feature_windows/stickerbook/stickerbook_awards.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/stickers/stickers_db.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/widgets/resource_element.h"
#include "city/hud/widgets/swipe_listeners.h"
#include "city/hud/widgets/template_widgets.h"
#include "city/profile/award_controller.h"
#include "city/profile/awards/award.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/windows/window_parts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// Empty when no sticker belongs to the collection, in which case its awards are shown alone.
Ptr<StickerData> CompletionSticker(int collectionId) {
  return TheDataBase().StickersDB->TryGetStickerForCollection(collectionId);
}

}  // namespace

// --- The window

StickerbookAwardData::StickerbookAwardData(StickerbookAwardType awardType, Vestra::Callback<> onStartClose,
                                           std::optional<int> collectionId)
    : DefaultWindowInitializer(StickerbookAwardWindow::PREFAB_PATH),
      AwardType(awardType),
      OnStartClose(std::move(onStartClose)),
      CollectionId(collectionId) {}

DESCRIBE(StickerbookAwardWindow) {
  BASE(BaseWindow);
  FIELDS(awardsLayout, getAwardButton, waitingSpinner, resourceElementPrefab, collectionAwardPrefab);
}

void StickerbookAwardWindow::Init(const Data& given) {
  data = given;
  getAwardButton->OnClick.Add(this, &StickerbookAwardWindow::OnGetAwardClick);
  // The stage branch needs a current stage, and the other one needs a collection id, as value()
  // throws without it.
  if (given.AwardType == StickerbookAwardType::Stage)
    return InitAwards(TheStickerbook().CurrentStage->Awards);
  const auto collection = TheDataBase().StickerbookData->TryGetCollection(given.CollectionId.value());
  if (!collection) return;
  const Ptr<StickerData> sticker = CompletionSticker(collection->Id);
  // Without a sticker the awards appear as a plain row. With one, a single card shows the cash and
  // the sticker together.
  if (!sticker) return InitAwards(collection->Awards);
  Instantiate(*collectionAwardPrefab, &*awardsLayout)
      .Find<CollectionStickerAward>()
      ->Init(collection->Awards, *sticker);
}

void StickerbookAwardWindow::InitAwards(const Resources& awards) {
  for (const Ptr<Resource>& award : awards)
    Instantiate(*resourceElementPrefab, &*awardsLayout)
        .Find<ResourceElement>()
        ->Init(*award, ResourceElementType::big);
}

void StickerbookAwardWindow::OnGetAwardClick() {
  // The id is only read for a collection, since a stage award may have none. The profile owns the
  // task, so the awards still arrive when the window has gone before the answer.
  const bool isStage = data->AwardType == StickerbookAwardType::Stage;
  (isStage ? GetStageAward(*this) : GetCollectionAward(*this, *data->CollectionId))
      .OwnedBy(ProfileController::Instance);
}

Task<> StickerbookAwardWindow::GetCollectionAward(Ref<StickerbookAwardWindow> window, int collectionId) {
  const auto request = TheStickerbook().GetCollectionAward(collectionId);
  // With no request there is nothing to wait for, so the spinner stays off and the window stays
  // open.
  if (!request) co_return;
  window->waitingSpinner->SetWaiting(true);
  FinishCollectionResponse answer = co_await *request;
  // The award is held back until the stickers have been added to it, and Release then lets all of
  // it go together.
  const Ptr<MapAward> award = AwardController::Instance->GiveAwards(answer.Awards(), /*release=*/false);
  for (const int id : answer.StickerIds) award->AddSticker(id);
  award->Release();
  // The window may have gone during the wait. The awards are given either way, and only the
  // closing depends on it.
  if (window) window->StartClose();
}

Task<> StickerbookAwardWindow::GetStageAward(Ref<StickerbookAwardWindow> window) {
  const auto request = TheStickerbook().GetCurrentStageAward();
  if (!request) co_return;
  window->waitingSpinner->SetWaiting(true);
  const Resources awards = co_await *request;
  // There are no stickers to add here, so one call is enough.
  AwardController::Instance->GiveAwards(awards);
  if (window) window->StartClose();
}

void StickerbookAwardWindow::StartClose() {
  // The callback runs before the window closes itself. For a collection it closes the book
  // underneath.
  data->OnStartClose();
  Close();
}

DESCRIBE(CollectionStickerAward) {
  BASE(Component);
  FIELDS(cashImage, cashCountTextField, stickerImage, stickerNameTextField);
}

void CollectionStickerAward::Init(const Resources& collectionAwards, const StickerData& sticker) {
  // Picks the first cash award: a count of 50 reads "+50". Without cash the picture is hidden and
  // the text emptied, and the end iterator is not read.
  const auto cash =
      std::ranges::find(collectionAwards, AwardType::cash, [](const auto& award) { return award->Type; });
  const bool hasCash = cash != collectionAwards.end();
  SetShown(*cashImage, hasCash);
  cashCountTextField->SetText(hasCash ? Format("+{}", (*cash)->Count()) : "");
  IconsManager::Instance->SetStickerIconToImage(*stickerImage, sticker.Id);
  stickerNameTextField->SetAsLangKey(StickerbookController::GetStickerLocTag(sticker));
}

// --- The previews

DESCRIBE(StickerbookAwardTooltipItem) {
  BASE(Component);
  FIELDS(iconImage, textField);
}

void StickerbookAwardTooltipItem::Init(const StickerData& sticker) {
  IconsManager::Instance->SetStickerIconToImage(*iconImage, sticker.Id);
  textField->SetAsLangKey("#MOBILE_STICKER_NAME");
}

void StickerbookAwardTooltipItem::Init(const Resource& resource) {
  IconsManager::Instance->SetResourceToIcon(*iconImage, resource);
  // The count is copied into the function, which therefore doesn't depend on the resource living
  // on.
  textField->SetAsFunc([count = resource.Count()] { return std::to_string(count); });
}

DESCRIBE(StickerbookAwardTooltip) {
  BASE(TooltipPanel);
  FIELDS(awardsLayout, awardItemPrefab);
}

void StickerbookAwardTooltip::Init(int collectionId) {
  // The collection must exist. Its sticker, if there is one, comes after the other awards.
  Init(TheDataBase().StickerbookData->TryGetCollection(collectionId)->Awards);
  if (const auto sticker = CompletionSticker(collectionId)) CreateAwardItem().Init(*sticker);
}

void StickerbookAwardTooltip::Init(const Resources& awards) {
  // Items are added without clearing earlier ones, so a second call on the same tooltip would show
  // both sets.
  for (const Ptr<Resource>& award : awards) CreateAwardItem().Init(*award);
}

StickerbookAwardTooltipItem& StickerbookAwardTooltip::CreateAwardItem() {
  return *Instantiate(*awardItemPrefab, &*awardsLayout).Find<StickerbookAwardTooltipItem>();
}

// --- The button of a collection

DESCRIBE(CollectionAwardButton) {
  BASE(Component);
  FIELDS(button, swipeListener, canGetAwardTip, tooltipLayout, tooltipPrefab, lightImage);
  OPERATIONS(OnAnimGetAwardComplete);
}

// Call it once per button, because each call adds the handlers again.
void CollectionAwardButton::Init(StickerbookWindow& window) {
  button->OnClick.Add(this, &CollectionAwardButton::OnButtonClick);
  swipeListener->OnSwipe.Add(this, [this](SwipeDir direction) {
    if (direction == SwipeDir::Up || direction == SwipeDir::Right) OnButtonClick();
  });
  const Ref<ScreenSwipeListener> pages = window.PagesSwipeListener();
  // While a finger is on the button the pages don't listen, or the same swipe would also turn a
  // page. With two fingers down, lifting the first changes nothing, and the last one turns the
  // pages on again.
  swipeListener->OnTouchBegan.Add(pages, [pages] { pages->SetInteractable(false); });
  swipeListener->OnTouchEnded.Add(pages, [pages](bool isLastTouch) {
    if (isLastTouch) pages->SetInteractable(true);
  });
}

void CollectionAwardButton::UpdateView(int collection) {
  // Ends a collecting animation that is still pending. Otherwise its late callback would hide the
  // button of the collection shown next.
  OnAnimGetAwardComplete();
  collectionId = collection;
  const CollectionAwardState state = TheStickerbook().GetCollectionAwardState(collectionId);
  canBeAwarded = state == CollectionAwardState::CanBeAwarded;
  // An awarded collection shows neither button nor tooltip. One that is not ready yet shows both,
  // but its button can't be pressed and has no light.
  SetShown(*button, state != CollectionAwardState::Awarded);
  button->SetInteractable(canBeAwarded);
  tooltipLayout->SetActive(state != CollectionAwardState::Awarded);
  lightImage->SetActive(canBeAwarded);
  canGetAwardTip->SetActive(canBeAwarded);
  Object().Find<Animator>()->SetFlag("canbeawarded", canBeAwarded);
  DestrucTooltip();
  tooltip = Instantiate(*tooltipPrefab, &*tooltipLayout);
  tooltip->Find<StickerbookAwardTooltip>()->Init(collectionId);
}

void CollectionAwardButton::OnButtonClick() {
  // A swipe gets here without passing the button's interactable state, so this flag is the real
  // guard. Clearing it at once means a second tap or swipe asks for nothing.
  if (!std::exchange(canBeAwarded, false)) return;
  isGettingAward = true;
  Object().Find<Animator>()->SetFlag("canbeawarded", false);
  PlayCitySound(AudioClipType::StickerbookCollectionAward);
  OnGetAward(collectionId);
}

void CollectionAwardButton::OnAnimGetAwardComplete() {
  // Does nothing unless a collecting is under way, so UpdateView can call it at any time.
  if (std::exchange(isGettingAward, false)) SetShown(*button, false);
}

// Changes only the looks, for the tutorial. Whether a tap gives the award still depends on
// canBeAwarded.
void CollectionAwardButton::PlayCanGetAward() {
  Object().Find<Animator>()->SetFlag("canbeawarded", true);
  lightImage->SetActive(true);
}

void CollectionAwardButton::DestrucTooltip() {
  if (tooltip) std::exchange(tooltip, {})->Destroy();
}

// --- The button of the stage

DESCRIBE(StageAwardButton) {
  BASE(Component);
  FIELDS(button, tooltipLayout, tooltipPrefab);
}

void StageAwardButton::Init() { button->OnClick.Add(this, &StageAwardButton::OnButtonClick); }

void StageAwardButton::UpdateView() {
  if (!TheStickerbook().CanGetStageAward()) return;
  button->SetInteractable(true);
  // Stops the earlier loop first, or two of them would jerk the button in turn.
  if (jerking_) jerking_->Stop();
  jerking_ = PlayJerk().WhileActive(this);
}

Task<> StageAwardButton::PlayJerk() {
  const Ref<Animator> animator = Object().Find<Animator>();
  // The entrance plays once per button, and later calls go straight to the jerks.
  if (!std::exchange(canGetAwardPlayed, true)) {
    animator->SetTrigger("CanGetAward");
    // Both tests are needed, since just after the trigger the animator can still be in its former
    // state with a time above 1. Above 1 means the state has played through once.
    co_await Until([&] { return animator->IsIn("CanGetAward") && animator->NormalizedTime() > 1; });
  }
  // Has no end of its own. It runs until a click or a new UpdateView stops it, or the button is no
  // longer active.
  for (;;) {
    co_await Seconds(JERK_DELAY);
    animator->SetTrigger("Jerk");
  }
}

void StageAwardButton::OnButtonClick() {
  if (jerking_) jerking_->Stop();
  if (TheStickerbook().CanGetStageAward()) {
    // Switched off before the event goes out, so a second click can't ask for the award again.
    button->SetInteractable(false);
    return OnGetAward();
  }
  // Without an award to get, clicks open and close the tooltip in turn: the first makes it, the
  // second destroys it. With no current stage there is nothing to preview.
  if (tooltip_) return std::exchange(tooltip_, {})->Destroy();
  if (!TheStickerbook().CurrentStage) return;
  tooltip_ = Instantiate(*tooltipPrefab, &*tooltipLayout);
  tooltip_->Find<StickerbookAwardTooltip>()->Init(TheStickerbook().CurrentStage->Awards);
}

}  // namespace Ostrel
