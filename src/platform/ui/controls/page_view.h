#pragma once

#include "platform/motion/tweens/tween.h"
#include "platform/ui/input/scroll_view.h"

namespace platform {

// Pages side by side, of which one comes to rest in the view. It stands beside its scroll view.
class PageView final : public Component, public IDrag {
 public:
  static void Describe(Description<PageView>);

  void CollectPages();  // and lays them out anew: the active children of the content
  int PageCount() const { return static_cast<int>(pages_.size()); }
  void JumpTo(int page);
  void ScrollTo(int page);

  int SelectedIndex() const { return selected_; }
  Ref<SceneObject> SelectedPage() const;
  // -(position in pages) / (number of pages): whoever multiplies it by minus that number knows the page.
  float Normalized() const;

  Event<int> OnSelectionChanged;  // another page is the nearest, by finger or by code
  Event<> OnScrolling;            // each time it has moved

 private:
  void OnWake() override;
  void OnBeginDrag(const PointerEvent&) override { glide_.Kill(); }
  void OnDrag(const PointerEvent&) override {}
  void OnEndDrag(const PointerEvent& event) override;

  ScrollView& Scroller() const { return *Object().Find<ScrollView>(); }
  float PagePosition() const;  // 1.5: halfway between the second and the third
  void MoveTo(float page);
  void FollowPosition();

  float seconds = 0.3f;
  std::vector<Ref<SceneObject>> pages_;
  int selected_ = 0;
  Tween glide_;
};

}  // namespace platform
