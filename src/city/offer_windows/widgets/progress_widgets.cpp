/*
 * Shows steps and pages as rows of copied pieces. The slider keeps two rows of equal length, one
 * behind the other in meaning: all steps, and those reached. The dots follow the current page of a
 * swipe list and send taps back to it, so list and dots steer each other through SetSelected and
 * SmoothScrollTo.
 */
#include "city/offer_windows/widgets/progress_widgets.h"

#include "city/feature_windows/widgets/horizontal_swipe_rect.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/ui/canvas.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"

namespace Ostrel {

using namespace platform;

namespace {

void PreparePieces(SceneObject& parent, const SceneObject& pattern, int count) {
  while (parent.ChildCount() < count) Instantiate(pattern, &parent);
  // Surplus pieces are hidden, not destroyed. Going from 5 to 3 hides children 3 and 4, and a
  // later 5 shows them again.
  for (int i = 0; i < parent.ChildCount(); ++i) parent.Child(i).SetActive(i < count);
}

}  // namespace

DESCRIBE(PartialSlider) {
  BASE(Component);
  FIELDS(backgroundItems, progressItems, backgroundItem, progressItem);
}

void PartialSlider::SetMax(int pieces) {
  maxProgress = pieces;
  PreparePieces(*backgroundItems, *backgroundItem, pieces);
  PreparePieces(*progressItems, *progressItem, pieces);
}

void PartialSlider::SetProgress(int progress) {
  // Grows first, because the loop below needs a child for each index under maxProgress.
  if (progress > maxProgress) SetMax(progress);
  // The alpha is 1 or 0 while the piece stays active: progress 2 of 5 shows pieces 0 and 1, and
  // the others keep their places.
  for (int i = 0; i < maxProgress; ++i)
    progressItems->Child(i).FindOrAdd<CanvasGroup>().SetAlpha(i < progress);
}

DESCRIBE(SwipeDot) {
  BASE(Component);
  FIELDS(dot);
}

void SwipeDot::SetSelected(bool selected) { dot->SetActive(selected); }

DESCRIBE(SwipeDotController) {
  BASE(Component);
  FIELDS(swipeDotOriginal);
}

void SwipeDotController::Init(HorizontalSwipeRect& pages) {
  Init(pages, pages.Content().Object().ChildCount());
}

void SwipeDotController::Init(HorizontalSwipeRect& pages, int count) {
  // Has to come before the new handlers are added: it cuts the tie to the former pages, which
  // would otherwise still move the dots.
  Untie();
  for (const Ref<SwipeDot>& old : std::exchange(dots, {})) old->Object().Destroy();
  for (int index = 0; index < count; ++index) {
    SwipeDot& dot = *dots.emplace_back(Instantiate(*swipeDotOriginal, &Object()));
    dot.Object().SetActive(true);
    dot.Object().FindOrAdd<Button>().OnClick.Add(this, [this, pages = Ref(pages), index] {
      // A tap on the dot of the current page does nothing.
      if (index != lastSelectedInd) pages->SmoothScrollTo(index);
    });
  }
  SetSelected(0);
  pages.CurrentItemChangeObservable().Subscribe(this, &SwipeDotController::SetSelected);
}

void SwipeDotController::SetSelected(int index) {
  lastSelectedInd = index;
  for (int i = 0; i < std::ssize(dots); ++i) dots[i]->SetSelected(i == index);
}

}  // namespace Ostrel
