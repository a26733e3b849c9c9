#pragma once

#include <map>
#include <optional>

#include "city/hud/lists/data_views.h"
#include "city/windows/lists/ext_list_view.h"
#include "platform/scenes/copy.h"

namespace Ostrel {

// An item of a long list. Views of the same pattern can stand in for each other.
class IReusableViewProvider : public platform::Counted {
 public:
  virtual const platform::Counted& ViewType() const = 0;
  virtual platform::SceneObject& CreateEmpty() const = 0;
  virtual void Bind(platform::SceneObject& view) const = 0;
};

// An item that is always the same, such as a heading. Somebody else keeps the pattern.
template <class T>
class PlainViewProvider : public IReusableViewProvider {
 public:
  explicit PlainViewProvider(T& prefab) : prefab(prefab) {}

  const platform::Counted& ViewType() const final { return *prefab; }
  platform::SceneObject& CreateEmpty() const final { return platform::Instantiate(*prefab).Object(); }
  void Bind(platform::SceneObject&) const override {}

 private:
  platform::Ref<T> prefab;
};

// An item that its view, an IReusable, shows.
template <class T, class TData>
class DataViewProvider final : public PlainViewProvider<T> {
 public:
  DataViewProvider(T& prefab, TData data) : PlainViewProvider<T>(prefab), Data(std::move(data)) {}
  void Bind(platform::SceneObject& view) const override { view.Find<T>()->Reuse(Data); }

  const TData Data;
};

namespace ViewProvider {

template <class T>
platform::Ptr<IReusableViewProvider> Create(T& prefab) {
  return platform::New<PlainViewProvider<T>>(prefab);
}

template <class T, class TData>
platform::Ptr<DataViewProvider<T, TData>> Create(T& prefab, TData data) {
  return platform::New<DataViewProvider<T, TData>>(prefab, std::move(data));
}

}  // namespace ViewProvider

// Gives a long list the views of its items, and keeps those that are out of sight for the next of their kind.
class ListAdapter final : public platform::Counted, public IListAdapter {
 public:
  explicit ListAdapter(platform::Vector2 itemSize) : itemSize(itemSize) {}

  std::vector<platform::Ptr<IReusableViewProvider>> Items;

  int Length() const override { return static_cast<int>(Items.size()); }
  platform::Vector2 ItemSize() const override { return itemSize; }
  platform::SceneObject& GetView(int index, platform::Ref<platform::SceneObject> viewToRecycle) override;
  void ReleaseView(platform::SceneObject& view) override;  // one that it never handed out raises
  void ClearPools();

 private:
  const platform::Vector2 itemSize;
  std::map<const platform::Counted*, std::vector<platform::Ref<platform::SceneObject>>> pools;
  std::map<const platform::SceneObject*, const platform::Counted*>
      viewTypes_;  // of those that are handed out
};

// Keeps the same items in view while their tab is closed, and when others come or go before them.
class SmartScrollSaver {
 public:
  SmartScrollSaver(platform::Ref<IListAdapter> adapter, ExtListView& listView)
      : adapter(adapter), listView(listView) {}

  void SaveStateAndDetachFromListView();
  void ApplyStateAndAttachToListView();
  // After the adapter's list has changed.
  void NotifyItemAdded(int index);
  void NotifyItemRemoved(int index);

 private:
  ExtListView::State WorkingState() const;
  void Apply(const ExtListView::State& state);

  platform::Ref<IListAdapter> adapter;
  platform::Ref<ExtListView> listView;
  std::optional<ExtListView::State> savedState;  // while it is detached
};

}  // namespace Ostrel
