/*
 * Turns a leaf by moving one side's content onto it and starting an animation, which calls back
 * when the leaf has landed. The content then returns to its own layout, and listeners learn the
 * new index. The index, the content and the kind of flip are kept for one turn at a time, so a
 * second turn must not start before the first has ended.
 */
#include "city/feature_windows/stickerbook/pages_animation_controller.h"

#include "city/config/languages/localization_component.h"
#include "city/feature_windows/stickerbook/collection_layout.h"
#include "city/feature_windows/stickerbook/stickerbook_awards.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/windows/window_parts.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/ui/canvas.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(PagesAnimationController) {
  BASE(Component);
  FIELDS(blockCanvasGroup, animContainer, animLayout, pagesLayout, collectionsLayout, collectionInfoContainer,
         collectionAwardButton, collectionNameTextField);
  OPERATIONS(OnAnimButtonsUpdated, OnAnimOpenComplete);
}

// The group takes touches only while no leaf is turning, which keeps a tap inside it from starting
// a second flip.
void PagesAnimationController::SetAnimationState(bool isInProgress) {
  IsInProgress = isInProgress;
  animContainer->SetActive(isInProgress);
  blockCanvasGroup->SetBlocksTouches(!isInProgress);
}

void PagesAnimationController::PlayOpen(int currentIndex, int nextIndex, StickerbookPage& currentPage,
                                        StickerbookPage& nextPage) {
  isCollectionFlip = false;
  Turn(currentIndex, nextIndex, currentPage.Object(), nextPage.Object());
}

void PagesAnimationController::PlayOpen(int currentIndex, int nextIndex, CollectionLayout& currentLayout,
                                        CollectionLayout& nextLayout) {
  // Must be set before Turn, which reads it for the info container and for the trigger.
  isCollectionFlip = true;
  // The leaf bears the collection with the lower index both ways: 2 when going from 2 to 3, and 2
  // again when going back from 3.
  const int onLeaf = (nextIndex < currentIndex ? nextLayout : currentLayout).CollectionId;
  Turn(currentIndex, nextIndex, currentLayout.Object(), nextLayout.Object());
  collectionAwardButton->UpdateView(onLeaf);
  collectionNameTextField->SetAsLangKey(GetCollectionLocTag(onLeaf));
}

// Going on, the leaf carries the old content away; going back, it brings the new.
void PagesAnimationController::Turn(int currentIndex, int nextIndex, SceneObject& current,
                                    SceneObject& next) {
  const bool isBackward = nextIndex < currentIndex;
  index = nextIndex;
  contentTransform = isBackward ? next : current;
  PlayCitySound(isBackward ? AudioClipType::PageTurnRight : AudioClipType::PageTurnLeft);
  SetAnimationState(true);
  // Keep::Local keeps the content's own offsets, so it sits under the leaf as it sat in its
  // layout.
  contentTransform->SetParent(&*animLayout, Keep::Local);
  collectionInfoContainer->SetActive(isCollectionFlip);
  Object().Find<Animator>()->SetTrigger(TriggerOf(currentIndex, nextIndex));
}

// Collection flips use only the two plain triggers. For pages, 1 to 2 gives "NextPageShowTabs" and
// 2 to 1 gives "PrevPageHideTabs".
std::string_view PagesAnimationController::TriggerOf(int currentIndex, int nextIndex) const {
  const bool isBackward = nextIndex < currentIndex;
  if (!isCollectionFlip) {
    if (std::max(currentIndex, nextIndex) == COLLECTION_PAGE_INDEX)
      return isBackward ? "PrevPageHideTabs" : "NextPageShowTabs";
    if (std::min(currentIndex, nextIndex) == 1) return isBackward ? "PrevPageToFirst" : "NextPageFromFirst";
  }
  return isBackward ? "PrevPage" : "NextPage";
}

void PagesAnimationController::OnAnimOpenComplete() {
  // The listeners are told last. By then the content is back in its layout and touches are free,
  // so they may switch layouts off or start the next turn.
  contentTransform->SetParent(isCollectionFlip ? &*collectionsLayout : &*pagesLayout, Keep::Local);
  SetAnimationState(false);
  (isCollectionFlip ? OnCollectionOpenComplete : OnPageOpenComplete)(index);
}

}  // namespace Ostrel
