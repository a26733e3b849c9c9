#pragma once

#include "city/windows/lists/ext_list_view.h"
#include "core/results/callback.h"
#include "platform/scenes/template.h"

namespace Ostrel {

// A row of equal tiles.
class LayoutItemPair final : public platform::Component {
 public:
  static void Describe(platform::Description<LayoutItemPair>);

  int MaxItemsCount() const { return maxItemsCount; }

 private:
  void OnWake() override;

  platform::Ptr<platform::Template> prefab;
  int maxItemsCount = 2;
};

// A long list of tiles, in rows that its template names:
//
//   list->Show<Offer>(this, offers.size(), [this](Offer& tile, int index) { tile.Init(offers[index]); });
class TileList final : public ExtListView, public IListAdapter {
 public:
  static void Describe(platform::Description<TileList>);

  // It begins at a row, or with a state.
  template <class Tile, class Owner, class Fill, class Place = int>
  void Show(Owner* owner, std::size_t count, Fill fill, const Place& place = 0) {
    count_ = static_cast<int>(count);
    fill_ = {owner, [fill](platform::SceneObject& tile, int index) { fill(*tile.Find<Tile>(), index); }};
    Reuse(*this, place);
  }
  // Scrolls there at once.
  platform::SceneObject& Reveal(int tileIndex);

  int Length() const override { return (count_ + Columns() - 1) / Columns(); }
  platform::Vector2 ItemSize() const override;
  platform::SceneObject& GetView(int index, platform::Ref<platform::SceneObject> viewToRecycle) override;

 private:
  int Columns() const { return itemPrefab->Root().Find<LayoutItemPair>()->MaxItemsCount(); }

  platform::Ptr<platform::Template> itemPrefab;
  int count_ = 0;
  Vestra::Callback<platform::SceneObject&, int> fill_;
};

}  // namespace Ostrel
