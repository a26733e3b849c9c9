/*
 * Turns a horizontal scroll view into pages one viewport wide. The content's x position is what
 * counts: PagePosition reads it in units of pages, MoveTo writes it, and FollowPosition derives
 * the selected index from it and raises the events. Drags arrive there through the scroller's
 * value event, jumps and glides by a call after each MoveTo. CollectPages has to run before there
 * is a page to move to, and again when the children change.
 */
#include "platform/ui/controls/page_view.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"
#include "platform/ui/layout/layout.h"

namespace platform {

DESCRIBE(PageView) {
  BASE(Component);
  FIELDS(seconds);
}

void PageView::OnWake() {
  Scroller().SetAxes(true, false);
  Scroller().SetMovement(ScrollMovement::Unrestricted);  // it finds its own way back
  Scroller().SetInertia(false);
  Scroller().OnValueChanged.Add(this, &PageView::FollowPosition);
}

void PageView::CollectPages() {
  RebuildLayout();
  pages_.clear();
  RectTransform& content = *Scroller().Content();
  // A layout group left on could place the pages itself and undo the offsets set below.
  if (const auto group = content.Object().Find<LayoutGroup>()) group->SetEnabled(false);
  const Vector2 view = Scroller().Viewport().Size();
  for (const Ptr<SceneObject>& child : content.Object().Children()) {
    RectTransform* page = child->IsSwitchedOn() ? RectTransform::In(*child) : nullptr;
    if (!page) continue;
    const float start = view.x * static_cast<float>(pages_.size());
    page->SetAnchors({0, 0}, {0, 1});
    page->SetOffsets({start, 0}, {start + view.x, 0});
    pages_.push_back(child);
  }
  // Read before pivot and anchors change, so that the place survives the new layout. With three
  // pages left, a place of 4 is clamped to 2 below.
  const float place = PagePosition();
  content.SetPivot({0, 0.5f});
  content.SetAnchors({0, 0}, {0, 1});
  content.SetSizeDelta({view.x * static_cast<float>(pages_.size()), 0});
  MoveTo(std::clamp(place, 0.0f, std::max(0.0f, static_cast<float>(PageCount() - 1))));
  FollowPosition();
}

float PageView::PagePosition() const {
  const float width = Scroller().Viewport().Width();
  return width > 0 ? -Scroller().Content()->AnchoredPosition().x / width : 0;
}

float PageView::Normalized() const {
  return pages_.empty() ? 0 : -PagePosition() / static_cast<float>(pages_.size());
}

Ref<SceneObject> PageView::SelectedPage() const {
  return selected_ < PageCount() ? pages_[selected_] : Ref<SceneObject>();
}

void PageView::MoveTo(float page) {
  RectTransform& content = *Scroller().Content();
  content.SetAnchoredPosition({-page * Scroller().Viewport().Width(), content.AnchoredPosition().y});
}

void PageView::JumpTo(int page) {
  if (pages_.empty()) return;
  glide_.Kill();
  MoveTo(static_cast<float>(std::clamp(page, 0, PageCount() - 1)));
  FollowPosition();
}

void PageView::ScrollTo(int page) {
  if (pages_.empty()) return;
  glide_.Kill();
  const float target = static_cast<float>(std::clamp(page, 0, PageCount() - 1));
  glide_ = Animate(this, PagePosition(), target, seconds, [this](float at) {
    MoveTo(at);
    FollowPosition();
  });
  glide_.Eased(Ease::OutCubic).Unscaled();
}

// A quick swipe turns the page even when it was short.
void PageView::OnEndDrag(const PointerEvent&) {
  constexpr float swipe = 284;
  const float speed = Scroller().Velocity().x, place = PagePosition();
  // Content moving left has a negative speed and leads to the next page: from 1.2, a speed of -300
  // gives 2, while +300 or a slow -100 gives 1.
  const float page = speed < -swipe  ? std::ceil(place)
                     : speed > swipe ? std::floor(place)
                                     : std::round(place);
  ScrollTo(static_cast<int>(page));
}

void PageView::FollowPosition() {
  // Raised before the selection is updated, so a listener here still reads the previous index.
  OnScrolling.RaiseFenced();
  const int nearest =
      std::clamp(static_cast<int>(std::round(PagePosition())), 0, std::max(0, PageCount() - 1));
  if (nearest == selected_) return;
  selected_ = nearest;
  OnSelectionChanged.RaiseFenced(nearest);
}

}  // namespace platform
