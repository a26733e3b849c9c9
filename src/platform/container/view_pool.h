#pragma once

#include <algorithm>

#include "platform/container/composition.h"
#include "platform/object/errors.h"
#include "platform/scenes/template.h"

namespace platform {

// Views that are made once and used again and again: each is a copy of a template with a container of its
// own, which knows the copy's components by their interfaces. While it rests, its object is switched off and
// waits below the parent.
//
// The view has OnSpawned(arguments..., pool), called when it is handed out, and OnDespawned(), when it comes
// back.
template <class View>
class ViewPool final : public Counted {
 public:
  // Binds what else a view needs into its container.
  using Install = void (*)(Container& container);

  ViewPool(Container& above, const Template& original, SceneObject& parent, Install install, int firstSize)
      : above_(above), original_(original), parent_(parent), install_(install) {
    for (int i = 0; i < firstSize; ++i) resting_.push_back(Make());
  }

  template <class... Arguments>
  View& Spawn(Arguments&&... arguments) {
    while (!resting_.empty() && !resting_.back()) resting_.pop_back();  // destroyed meanwhile
    if (resting_.empty()) resting_.push_back(Make());
    View& view = *resting_.back();
    resting_.pop_back();
    view.Object().SetActive(true);
    view.OnSpawned(std::forward<Arguments>(arguments)..., *this);
    return view;
  }

  void Despawn(View& view) {
    if (std::ranges::find(resting_, Ref<View>(view)) != resting_.end()) {
      return LogError("{} came back to its pool twice", view.LogName());
    }
    view.OnDespawned();
    view.Object().SetActive(false);
    if (parent_) view.Object().SetParent(parent_.Get(), Keep::Local);
    resting_.push_back(view);
  }

 private:
  Ref<View> Make() {
    Needs needs;
    const Ptr<SceneObject> copy = CopyTree(original_->Root());
    const Ref<View> view = copy->FindBelow<View>(Inactive::Include);
    if (!view) Raise("{} has no {}", original_->Name(), internal::NameOfType<View>());
    const Ptr<Container> container = New<Container>(&*above_);
    GiveInterfaces(*copy, *container);
    if (!container->Has<View>()) container->Give(*view);
    install_(*container);
    container->LiveWith(*view);
    needs.Fill(*container);
    copy->SetActive(false);
    copy->Enter(&*parent_);
    return view;
  }

  Ref<Container> above_;
  Ptr<const Template> original_;
  Ref<SceneObject> parent_;
  Install install_;
  std::vector<Ref<View>> resting_;
};

}  // namespace platform
