/*
 * Lends views to a list from one pool per pattern, and keeps the scroll position right when items
 * come or go. A view is either in a pool or in viewTypes_: GetView moves it out and ReleaseView
 * back. The saver works on its saved state while it has one, and otherwise on the list.
 */
#include "city/hud/lists/list_adapter.h"

namespace Ostrel {

using namespace platform;

SceneObject& ListAdapter::GetView(int index, Ref<SceneObject> viewToRecycle) {
  const IReusableViewProvider& item = *Items.at(index);
  if (viewToRecycle) ReleaseView(*viewToRecycle);  // if it fits, it is the first to come out again

  std::vector<Ref<SceneObject>>& pool = pools[&item.ViewType()];
  if (pool.empty()) pool.push_back(item.CreateEmpty());
  SceneObject& view = *pool.back();
  pool.pop_back();
  viewTypes_[&view] = &item.ViewType();
  item.Bind(view);
  return view;
}

void ListAdapter::ReleaseView(SceneObject& view) {
  pools[viewTypes_.at(&view)].push_back(view);
  viewTypes_.erase(&view);
}

void ListAdapter::ClearPools() {
  for (const auto& [type, views] : std::exchange(pools, {})) {
    for (const Ref<SceneObject>& view : views) {
      if (view) view->Destroy();
    }
  }
}

void SmartScrollSaver::SaveStateAndDetachFromListView() {
  // A second save keeps the first state.
  if (!savedState) savedState = listView->GetState();
}

void SmartScrollSaver::ApplyStateAndAttachToListView() {
  listView->Reuse(adapter, std::exchange(savedState, {}));
}

ExtListView::State SmartScrollSaver::WorkingState() const {
  return savedState.value_or(listView->RequestedState().value_or(listView->GetState()));
}

void SmartScrollSaver::Apply(const ExtListView::State& state) {
  if (!savedState) return listView->RequestStateChange(state);
  savedState = state;
}

void SmartScrollSaver::NotifyItemAdded(int index) {
  ExtListView::State state = WorkingState();
  if (state.IsEmpty()) return;
  // With Begin at 5, an item added at 3 makes it 6; one added at 7 changes nothing.
  if (state.Begin >= index) ++state.Begin, ++state.End, ++state.Index;
  Apply(state);
}

void SmartScrollSaver::NotifyItemRemoved(int index) {
  ExtListView::State state = WorkingState();
  if (state.IsEmpty()) return;
  const int length = adapter->Length();
  // From Begin 0 there is nothing to step back to.
  const bool wasBefore = state.Begin >= std::max(index, 1);
  if (length < 2) {
    state = {0, 0, length - 1, state.ContentPosition};
  } else if (wasBefore || state.End == length) {
    state = {std::max(state.Index - 1, 0), std::max(state.Begin - 1, 0), state.End - 1,
             state.ContentPosition};
  }
  Apply(state);
}

}  // namespace Ostrel
