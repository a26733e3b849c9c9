/*
 * Lays out one sticker collection and pastes its stickers. CollectionLayout gives each element a
 * place, and each place takes one of two ways: a sticker with an entity shows a mark or a button
 * and is pasted without animation during Init, while a plain one waits for a click, plays the
 * paste and then gives its awards. For the plain one, control runs from OnClick through TryPaste
 * and PlayPaste to OnPasteAnimComplete, then to the place's OnPasteComplete. A place without a
 * sticker is left out by the methods that need one.
 */
#include "city/feature_windows/stickerbook/collection_layout.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/stickers/stickers_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_parts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- The paste

DESCRIBE(StickerAnimationController) {
  BASE(Component);
  FIELDS(pasteLabel, stickerFront, stickerBack, pasteEffectPrefab);
  OPERATIONS(OnPasteAnimComplete);
}

void StickerAnimationController::OnWake() {
  animator = Object().Find<Animator>();
  for (const auto& piece : {pasteLabel, stickerBack, stickerFront}) piece->SetActive(false);
}

void StickerAnimationController::PlayAchieved() {
  pasteLabel->SetActive(true);
  animator->SetTrigger("Achieved");
}

Task<> StickerAnimationController::PlayPaste() {
  // An effect left from a paste that has not completed is used again, so there are never two.
  if (!pasteFx) {
    pasteFx = Instantiate(*pasteEffectPrefab, &Object());
    pasteFx->SetName("FX");
    pasteFx->MoveFirst();
  }
  Object().SetActive(false);  // the animator begins anew
  co_await NextFrame();
  Object().SetActive(true);
  pasteLabel->SetActive(false);
  stickerBack->SetActive(true);
  stickerFront->SetActive(true);
  isPasting = true;
  animator->SetTrigger("Paste");
  PlayCitySound(AudioClipType::StickerbookPaste);
  // An inactive animator would never report its end, and the awards hang on that report, so the
  // paste is completed by hand.
  if (!IsActive()) OnPasteAnimComplete();  // the page has gone in that one frame
}

void StickerAnimationController::OnPasteAnimComplete() {
  // Only the first call after a paste gets through; without this a repeated report would give the
  // awards twice.
  if (!std::exchange(isPasting, false)) return;
  stickerBack->SetActive(false);
  if (pasteFx) std::exchange(pasteFx, {})->Destroy();
  OnPasteComplete();
}

// --- One place

DESCRIBE(CollectionElementItem) {
  BASE(Component);
  FIELDS(button, Builingbutton, stickerAnimation, nameTextField, tutorAnimator, VAnimator, V, unpastedState,
         pastedState);
}

void CollectionElementItem::Init(StickerbookWindow& owner, int collection,
                                 const Stickerbook::StickerbookCollectionElement& element) {
  window = owner;
  collectionId = collection;
  // Leaves sticker empty, the sign by which the other methods know that there is nothing here to
  // show or paste.
  if (element.ComingSoon) return;
  // An element that is not coming soon must have an id that the database knows, since the result
  // is used without a test.
  sticker = TheDataBase().StickersDB->TryGetSticker(element.StickerId.value());
  if (sticker->EntityId) {
    SetButton();
    Builingbutton->OnClick.Add(this, &CollectionElementItem::OnClick);
  } else {
    stickerAnimation->OnPasteComplete.Add(this, &CollectionElementItem::OnPasteComplete);
  }
  nameTextField->SetAsLangKey(StickerbookController::GetStickerLocTag(*sticker));
  button->OnClick.Add(this, &CollectionElementItem::OnClick);
}

std::optional<int> CollectionElementItem::StickerId() const {
  return sticker ? std::optional(sticker->Id) : std::nullopt;
}

void CollectionElementItem::UpdateView() {
  if (!sticker) return;
  stickerState = TheStickerbook().GetStickerState(sticker->Id);
  if (!sticker->EntityId) SetCollectButton();
}

void CollectionElementItem::SetButton() {
  stickerState = TheStickerbook().GetStickerState(sticker->Id);
  const EntityController& city = OwnCity();
  const bool isMissing = stickerState == StickerState::UnAchieved;
  // For a missing sticker this picks the button: Builingbutton when the entity is found in the
  // city and unlocked, the plain button otherwise. Once the sticker is achieved both are hidden
  // and V shows.
  const bool isWithinReach =
      city.GetEntityByEntityId(*sticker->EntityId) && city.IsEntityUnlocked(*sticker->EntityId);
  V->SetActive(!isMissing);
  SetShown(*Builingbutton, isMissing && isWithinReach);
  SetShown(*button, isMissing && !isWithinReach);
  if (stickerState != StickerState::Achieved) return;
  VAnimator->SetFlag("ifdoing", true);
  // No animation runs on this way, so OnPasteComplete never gives the awards; the count of the
  // first one is added to the score directly. TryPaste succeeds once per sticker, so building the
  // page again adds nothing.
  if (TryPaste() && !sticker->Awards.empty())
    TheStickerbook().AddCollectionScore(sticker->Awards.front()->Count());
}

void CollectionElementItem::SetCollectButton() {
  pastedState->SetActive(stickerState == StickerState::Pasted);
  unpastedState->SetActive(stickerState != StickerState::Pasted);
  if (stickerState == StickerState::Achieved) stickerAnimation->PlayAchieved();
}

bool CollectionElementItem::TryPaste() {
  // The controller is asked only for an achieved sticker, and nothing here changes unless it
  // agrees.
  if (stickerState != StickerState::Achieved || !TheStickerbook().TryPasteSticker(collectionId, sticker->Id))
    return false;
  button->SetInteractable(false);
  // Set at once and not after the animation, so another click meanwhile cannot paste again.
  stickerState = StickerState::Pasted;
  Object().MoveLast();
  return true;
}

void CollectionElementItem::OnClick() {
  // Init goes by EntityId but this goes by Type, so the data must keep the two together: an entity
  // sticker without an id would throw here.
  if (sticker->Type == StickerType::Entity) {
    TheTutorials().StartShowBuilding(sticker->EntityId.value());
  } else if (TryPaste()) {
    stickerAnimation->PlayPaste().OwnedBy(this);
  }
}

void CollectionElementItem::OnPasteComplete() {
  // The layout hears of the paste before the window gives the awards.
  OnStickerPasteComplete();
  button->SetInteractable(true);
  window->GiveStickerAwards(*sticker, Object().Position());
}

void CollectionElementItem::PlayTutorialAnimation(bool play) {
  // Only a missing sticker plays, with its pasted look shown for the time of the animation.
  if (!sticker || stickerState != StickerState::UnAchieved || !tutorAnimator) return;
  pastedState->SetActive(play);
  tutorAnimator->SetFlag("IsPlaying", play);
}

// --- The page

DESCRIBE(CollectionLayout) {
  BASE(Component);
  FIELDS(elementItems);
}

void CollectionLayout::Init(StickerbookWindow& window, const StickerbookCollection& collection) {
  CollectionId = collection.Id;
  for (std::size_t i = 0; i < elementItems.size(); ++i) {
    CollectionElementItem& place = *elementItems[i];
    // With nine places and six elements, places 0 to 5 are filled and 6 to 8 are hidden. The loop
    // goes over places, so elements beyond the last place are not shown.
    SetShown(place, i < collection.Elements.size());
    if (i >= collection.Elements.size()) continue;
    place.Init(window, CollectionId, collection.Elements[i]);
    place.OnStickerPasteComplete.Add(this, [this] { OnPasteComplete(*this); });
  }
}

void CollectionLayout::UpdateView() {
  for (const auto& place : elementItems) place->UpdateView();
}

Ref<CollectionElementItem> CollectionLayout::GetItem(int stickerId) const {
  for (const auto& place : elementItems) {
    // A place without a sticker has an empty id, which equals no number. The result is empty when
    // nothing matches, so callers have to test it.
    if (place->StickerId() == stickerId) return place;
  }
  return {};
}

void CollectionLayout::PlayTutorialAnimation(bool play) {
  for (const auto& place : elementItems) place->PlayTutorialAnimation(play);
}

}  // namespace Ostrel
