#pragma once

#include "core/reactive/disposables.h"
#include "merge/board/items/item_content.h"
#include "platform/container/view_pool.h"
#include "platform/scenes/component.h"

namespace Vestra {

class FacadePart;
class MonoFacadeMove;

// The view of an item. It knows no rule: each of its parts shows one side of the item, or takes one gesture.
class ItemFacade final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemFacade>);
  using Pool = platform::ViewPool<ItemFacade>;

  const platform::Property<platform::Ref<ItemContent>>& PropItemContent() const { return item_; }
  platform::Ref<ItemContent> Item() const { return item_.Get(); }  // none while it rests in the pool
  platform::SceneObject& Visual() const { return *_visual; }  // it swells and bumps, while the root travels
  platform::Counted& Use() const { return *_disposable; }     // ends what is tied to it when the item goes

  template <class Part>
  Part& Get() const {
    return *Object().FindBelow<Part>(platform::Inactive::Include);
  }

  void MoveItemTo(Coord cell);  // the item at once, and the view after it
  void FlyHome();
  void SnapToCell();
  void EnterBag(std::optional<int> index);
  void JumpFromBag();

  void Dispose();
  void OnSpawned(ItemContent& item, const ItemSpawnInfo& spawnInfo, Pool& pool);
  void OnDespawned() { item_.Set(nullptr); }

 private:
  void OnWake() override;

  platform::Ref<platform::SceneObject> _visual;

  std::vector<platform::Ref<FacadePart>> _setInfos;
  const platform::Ptr<ObjectDisposable> _disposable = platform::New<ObjectDisposable>();
  platform::Property<platform::Ref<ItemContent>> item_;
  platform::Ref<Pool> _pool;
};

class FacadePart : public platform::Component {
 public:
  static void Describe(platform::Description<FacadePart>);

  virtual void Initialize(ItemContent&, const ItemSpawnInfo&) {}  // the view gets an item
  virtual void HandlerDispose() {}                                // and loses it

 protected:
  platform::Need<ItemFacade> _facade;
};

class ItemFacadeFactory final : public platform::Counted {
 public:
  ItemFacade& Create(ItemContent& item, const ItemSpawnInfo& spawnInfo);

 private:
  platform::Need<platform::Container> container_;
  platform::Ptr<ItemFacade::Pool> pool_;  // filled when the first board is shown
};

}  // namespace Vestra
