#pragma once

#include <vector>

#include "platform/container/container.h"
#include "platform/scenes/scene_object.h"

namespace Vestra {

// Gives each of a template's views one value, and hides those that get none. Further values are not shown.
template <class View, class Values, class Fill>
void ShowEach(const std::vector<platform::Ref<View>>& views, const Values& values, Fill fill) {
  for (std::size_t i = 0; i < views.size(); ++i) {
    views[i]->Object().SetActive(i < values.size());
    if (i < values.size()) fill(*views[i], values[i]);
  }
}

// The same with copies of one view, which stand beside it and are made when they are first needed.
template <class View>
class Copies {
 public:
  template <class Values, class Fill>
  void Show(platform::Container& container, const View& original, const Values& values, Fill fill) {
    while (views_.size() < values.size())
      views_.push_back(container.Instantiate(original, original.Object().Parent()));
    ShowEach(views_, values, fill);
    shown_ = values.size();
  }

  auto begin() const { return views_.begin(); }  // those that are shown
  auto end() const { return views_.begin() + shown_; }

 private:
  std::vector<platform::Ref<View>> views_;
  std::size_t shown_ = 0;
};

}  // namespace Vestra
