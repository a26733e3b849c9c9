/*
 * Shows a long list with few views by moving them from items that leave the view to those that
 * enter it. Positions are reckoned as a way, the distance scrolled from the start, which is the
 * same for both directions. Reuse places the list anew through Setup; afterwards OnLateUpdate
 * compares the way and view length with those last followed and lets FollowView exchange views.
 * Changes of state or of the adapter's length wait for OnLateUpdate too.
 */
#include "city/windows/lists/ext_list_view.h"

#include <algorithm>
#include <cmath>

#include "platform/object/described.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(ExtListView) {
  BASE(ScrollView);
  FIELDS(spacing, padding);
}

// --- Measures

Axis ExtListView::ListAxis() const { return IsHorizontal() ? Axis::Horizontal : Axis::Vertical; }
float ExtListView::Pitch() const { return Along(adapter->ItemSize(), ListAxis()) + spacing; }
float ExtListView::ViewLength() const { return Along(Viewport().Size(), ListAxis()); }
float ExtListView::LongestWay() const { return std::max(0.0f, ContentLength() - ViewLength()); }
Vector2 ExtListView::PositionOf(float way) const {
  // The content moves left or up as the list advances, hence the different signs. WayOf is the
  // inverse.
  return IsHorizontal() ? Vector2{-way, 0} : Vector2{0, way};
}

float ExtListView::ContentLength() const {
  const float edges = IsHorizontal() ? padding.left + padding.right : padding.top + padding.foot;
  // No spacing follows the last item: three items of 100 with spacing 16 take 3 * 116 - 16 = 332.
  // An empty list would give -16, so it is cut to 0.
  return edges + std::max(0.0f, Pitch() * adapter->Length() - spacing);
}

float ExtListView::WayToCenter(int index) const {
  // In that list without padding, item 2 has its middle at 116 * 2.5 - 8 = 282. A view of 200
  // would need a way of 182, but the end allows only 132.
  const float middle = (IsHorizontal() ? padding.left : padding.top) + Pitch() * (index + 0.5f) - spacing / 2;
  return std::clamp(middle - ViewLength() / 2, 0.0f, LongestWay());
}

// --- What it shows

void ExtListView::Reuse(Ref<IListAdapter> newAdapter, int index) {
  // Views from the former adapter stay in items and are offered to the new one, or released
  // through it.
  adapter = newAdapter;
  Setup(index, WayToCenter(index));
  if (!items.empty()) OnSetupItems();
}

void ExtListView::Reuse(Ref<IListAdapter> newAdapter, const std::optional<State>& state) {
  if (!state) return Reuse(newAdapter, 0);
  adapter = newAdapter;
  // The saved position is relative to Index. With a pitch of 116, a way of 300 at item 2 is saved
  // as 68; asking for item 3 then leads to 416.
  Setup(state->Index, WayOf(state->ContentPosition) + Pitch() * state->Index);
}

void ExtListView::Clear() {
  // With no views the adapter is not touched, so clearing an unused list is harmless.
  for (const auto& [index, view] : std::exchange(items, {})) adapter->ReleaseView(*view);
  adapter = nullptr;
  requestedState_.reset();
  index_ = 0;
}

ExtListView::State ExtListView::GetState() const {
  if (items.empty()) return {};
  // Uses the way last followed, as index_ and items belong to that one and not to a scroll made
  // since.
  return {index_, items.begin()->first, items.rbegin()->first, PositionOf(followedWay_ - Pitch() * index_)};
}

void ExtListView::RequestStateChange(const State& state) {
  if (adapter) requestedState_ = state;
}

Ref<SceneObject> ExtListView::GetItem(int index) const {
  const auto found = items.find(index);
  return found == items.end() ? Ref<SceneObject>() : found->second;
}

// --- Scrolling

void ExtListView::ImmediateScrollTo(int index) {
  const int length = adapter ? adapter->Length() : 0;
  if (index < 0 || index >= length) Raise("index is {}, adapter length is {}", index, length);
  Reuse(adapter, index);
}

void ExtListView::ScrollToCenter(int index) {
  // An item without a view is too far away and is ignored; ImmediateScrollTo reaches any item.
  if (!items.contains(index)) return;
  const float from = Way(), to = WayToCenter(index);
  scrollTweener.Kill();
  // The cube root keeps long ways short in time: 1000 takes 1, 8000 takes 2.
  scrollTweener = Animate(this, from, to, std::cbrt(std::abs(to - from)) / 10, [this](float way) {
                    SetContentPosition(PositionOf(way));
                  }).Eased(Ease::InOutQuad);
}

void ExtListView::OnLateUpdate() {
  // A request already waiting is kept, not replaced by the present state.
  if (adapter && adapter->Length() != followedLength_ && !requestedState_) SetContentDirty();
  if (requestedState_) Reuse(adapter, std::optional(*requestedState_));
  ScrollView::OnLateUpdate();
  if (!adapter || items.empty() || (Way() == followedWay_ && ViewLength() == followedView_)) return;
  index_ = std::clamp(static_cast<int>((Way() + ViewLength() / 2) / Pitch()), 0, adapter->Length() - 1);
  FollowView(false);
}

// --- The views

void ExtListView::Setup(int index, float way) {
  requestedState_.reset();
  // A running tween or leftover movement would carry the list away from its new place.
  scrollTweener.Kill();
  StopMovement();
  // An empty list makes the upper bound -1, for which std::clamp would be undefined; this order
  // gives 0.
  index_ = std::max(0, std::min(index, adapter->Length() - 1));
  Content()->SetLength(ListAxis(), ContentLength());
  Content()->SetAnchoredPosition(PositionOf(std::clamp(way, 0.0f, LongestWay())));
  // Every view is filled again, since the data behind an unchanged index may be new.
  FollowView(true);
  RebuildLayout();
}

void ExtListView::FollowView(bool refillAll) {
  followedWay_ = Way(), followedView_ = ViewLength();
  const int length = followedLength_ = adapter->Length();
  const int count =
      std::min(length, static_cast<int>(ViewLength() / Pitch()) + 2 * INVISIBLE_ITEMS_COUNT_HALF);
  // Starts one item before the first visible one: with a pitch of 116, a view of 500 and a way of
  // 300, count is 8 and items 1 to 8 exist. As count never exceeds length, the upper bound is not
  // negative.
  const int begin = std::clamp(static_cast<int>(Way() / Pitch()) - 1, 0, length - count);

  std::vector<Ref<SceneObject>> spares;
  std::erase_if(items, [&](const auto& item) {
    const bool isSpare = refillAll || item.first < begin || item.first >= begin + count;
    if (isSpare) spares.push_back(item.second);
    return isSpare;
  });
  auto spare = spares.begin();
  for (int index = begin; index < begin + count; ++index) {
    // Spares are used up first; an empty reference asks the adapter for a new view.
    if (!items.contains(index)) Fetch(index, spare == spares.end() ? Ref<SceneObject>() : *spare++);
  }
  // Views are left over when the list or its view has become shorter.
  for (; spare != spares.end(); ++spare) {
    (*spare)->SetActive(false);
    adapter->ReleaseView(**spare);
  }
}

void ExtListView::Fetch(int index, Ref<SceneObject> spare) {
  SceneObject& view = adapter->GetView(index, spare);
  // Only the view returned is kept, so a spare that the adapter did not use is its own to deal
  // with.
  items[index] = view;
  view.SetParent(&Content()->Object(), Keep::Local);
  RectTransform& rect = RectTransform::Of(view);
  rect.SetAnchors(Vector2::Up, Vector2::Up);
  rect.SetPivot(Vector2::Up);
  // Items lie against the direction of scrolling, hence the minus: item 2 at a pitch of 116 is 232
  // to the right, or 232 down.
  rect.SetAnchoredPosition(Vector2{padding.left, -padding.top} - PositionOf(Pitch() * index));
  view.SetActive(true);
}

}  // namespace Ostrel
