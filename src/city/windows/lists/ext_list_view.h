#pragma once

#include <map>
#include <optional>

#include "platform/motion/tweens/tween.h"
#include "platform/ui/input/scroll_view.h"
#include "platform/ui/layout/layout.h"

namespace Ostrel {

// What a long list shows.
struct IListAdapter {
  virtual int Length() const = 0;
  virtual platform::Vector2 ItemSize() const = 0;
  // Filled with that item: the view that the list no longer needs, or a new one.
  virtual platform::SceneObject& GetView(int index, platform::Ref<platform::SceneObject> viewToRecycle) = 0;
  virtual void ReleaseView(platform::SceneObject& view) { view.Destroy(); }

 protected:
  ~IListAdapter() = default;
};

// A list of equal items of which only those near the view exist. Its content is as long as all of them
// together, so it scrolls and shows its bar like any other view.
class ExtListView : public platform::ScrollView {
 public:
  static void Describe(platform::Description<ExtListView>);
  static constexpr int INVISIBLE_ITEMS_COUNT_HALF = 2;  // beyond each end of the view

  // The position counts from the item at Index: with another Index, the list shows that one in its place.
  struct State {
    int Index = 0, Begin = 0, End = -1;
    platform::Vector2 ContentPosition;
    bool IsEmpty() const { return End == -1; }
  };

  void Reuse(platform::Ref<IListAdapter> newAdapter, int index);  // with that item in the middle
  void Reuse(platform::Ref<IListAdapter> newAdapter, const std::optional<State>& state);
  void Clear();
  platform::Event<> OnSetupItems;  // it has been placed on an index

  State GetState() const;
  void RequestStateChange(const State& state);  // at the end of the frame
  void SetContentDirty() { RequestStateChange(GetState()); }
  const std::optional<State>& RequestedState() const { return requestedState_; }

  int Index() const { return index_; }  // of the item in the middle
  const auto& Items() const { return items; }
  platform::Ref<platform::SceneObject> GetItem(int index) const;  // empty when it is too far from the view
  void ImmediateScrollTo(int index);
  void ScrollToCenter(int index);  // only to one that exists
  float ContentLength() const;     // of all items
  bool IsCanScroll() const { return adapter && LongestWay() > 0; }

 protected:
  void OnLateUpdate() override;

 private:
  platform::Axis ListAxis() const;
  float Pitch() const;
  float ViewLength() const;
  float LongestWay() const;
  float WayToCenter(int index) const;
  // How far it is scrolled from its start.
  float Way() const { return WayOf(Content()->AnchoredPosition()); }
  float WayOf(platform::Vector2 position) const { return IsHorizontal() ? -position.x : position.y; }
  platform::Vector2 PositionOf(float way) const;

  void Setup(int index, float way);
  void FollowView(bool refillAll);
  void Fetch(int index, platform::Ref<platform::SceneObject> spare);

  float spacing = 16;
  platform::Edges padding;

  platform::Ref<IListAdapter> adapter;
  std::map<int, platform::Ref<platform::SceneObject>> items;
  std::optional<State> requestedState_;
  platform::Tween scrollTweener;
  int index_ = 0;
  int followedLength_ = 0;  // of the adapter
  float followedWay_ = 0, followedView_ = 0;
};

}  // namespace Ostrel
