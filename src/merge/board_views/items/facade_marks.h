/*
 * Declares the parts that dress an item's view, each showing one state of the item. They take the
 * item in Initialize, and those with tweens or created objects to undo override HandlerDispose.
 * They reach the current item, and the lifetime for their subscriptions, through the _facade they
 * inherit from FacadePart. PulsingMark is the common base of the two marks that pulse while a
 * stream says they are ready.
 */
#pragma once

#include <map>

#include "merge/board_views/items/item_facade.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"

// What the view shows of an item. Every view has all of these; one that does not apply to its item hides.
namespace platform {
class Animator;
class Particles;
}  // namespace platform

namespace Vestra {

class InOutEffect;
class ItemChestController;

class MonoFacadeIcon final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeIcon>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
  // Public because FacadeScaleAnim::ScaleMerge swaps the picture in the middle of its animation.
  void SetIcon(ItemType itemType, float scale);
};

// The parcel around a hidden item.
class MonoFacadeVisible final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeVisible>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::Image> _imageIcon;
};

// Shows only on items that are both locked and visible; a packed one shows its parcel instead.
class MonoFacadeLock final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeLock>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::SceneObject> _goIcon;
  platform::Ptr<platform::Sprite> _spriteLock;
};

class MonoFacadeBubble final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeBubble>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
  void HandlerDispose() override;

 private:
  // Two separate tweens with equal values float these in step, so a change to one needs the same
  // change to the other.
  platform::Ref<platform::SceneObject> _bubble, _content;
};

// At most one of the two prompts is on, since one needs the state NotOpen and the other Opened.
class MonoFacadeChest final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeChest>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::SceneObject> _goPossibleOpen, _goPossibleTab;
  // Tells whether any chest is being opened, which rules out the open prompt on this one.
  platform::Need<ItemChestController> _chestManager;
};

// The ring that fills while a producer makes the player wait.
class MonoFacadeTimer final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeTimer>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
  void HandlerDispose() override;

 private:
  // Reads the progress at each step, while the subscription in Initialize only decides whether the
  // ring is shown.
  void OnFixedStep() override;
  void Show(bool show);

  platform::Ref<platform::Image> _image;
};

// Items that grow do so without a ring.
class MonoFacadeTimeChange final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeTimeChange>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
};

// Swells three times, every four seconds.
class PulsingMark : public FacadePart {
 public:
  static void Describe(platform::Description<PulsingMark>);

  // Final, so both marks are stopped and hidden alike. A subclass with objects of its own has to
  // reset them in Initialize, as MonoFacadeEnergy does.
  void HandlerDispose() final;

 protected:
  // Call it at most once per Initialize: each call adds a subscription and a clock that last until
  // the item goes. If it isn't called, the mark stays off, as HandlerDispose left it.
  void PulseWhile(const platform::Stream<bool>& isReady);

 private:
  void Pulse();

  platform::Ref<platform::SceneObject> _transformScale;
  // May be empty; Pulse then only scales.
  platform::Ref<platform::Particles> _particle;
};

// A tap on it costs energy.
class MonoFacadeEnergy final : public PulsingMark {
 public:
  static void Describe(platform::Description<MonoFacadeEnergy>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::SceneObject> _goIconEnergy;
};

// It is full and waits for room.
class MonoFacadeSelfReachingProductEffect final : public PulsingMark {
 public:
  static void Describe(platform::Description<MonoFacadeSelfReachingProductEffect>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
};

// A film would end its wait.
class MonoFacadeSpeedUpAd final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeSpeedUpAd>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<InOutEffect> _target;
};

class MonoFacadeActiveBooster final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeActiveBooster>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;
  void HandlerDispose() override;

 private:
  // An item type without an entry gets no effect, even if it has a booster.
  std::map<ItemType, platform::Ptr<platform::Template>> _boosterDict;
  // Empty until the booster first becomes active. This part creates the object and destroys it
  // when the item goes.
  platform::Ref<platform::SceneObject> _goEffect;
};

// A booster beside it is at work.
class MonoFacadeApplyBooster final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeApplyBooster>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::Animator> _animator;
  platform::Ref<platform::SceneObject> _go;
};

// The three badges are independent of each other, so several can show at once.
class MonoFacadeQuestNotice final : public FacadePart {
 public:
  static void Describe(platform::Description<MonoFacadeQuestNotice>);

  void Initialize(ItemContent& item, const ItemSpawnInfo&) override;

 private:
  platform::Ref<platform::SceneObject> main, guildBingo, questBG;
};

}  // namespace Vestra
