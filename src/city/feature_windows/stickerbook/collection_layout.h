#pragma once

#include "city/profile/features/stickerbook_controller.h"
#include "platform/loop/task.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Animator;
class Button;
class Template;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class StickerbookWindow;

// The paste of one sticker. It always comes to its end, also when the window goes meanwhile.
class StickerAnimationController final : public platform::Component {
 public:
  static void Describe(platform::Description<StickerAnimationController>);

  void PlayAchieved();
  platform::Task<> PlayPaste();
  void OnPasteAnimComplete();
  platform::Event<> OnPasteComplete;

 private:
  void OnWake() override;
  void OnDisable() override { OnPasteAnimComplete(); }

  platform::Ref<platform::SceneObject> pasteLabel, stickerFront, stickerBack;
  platform::Ptr<platform::Template> pasteEffectPrefab;
  platform::Ref<platform::SceneObject> pasteFx;
  platform::Ref<platform::Animator> animator;
  bool isPasting = false;
};

// The place of one sticker. That of a building pastes itself, the others wait for a tap.
class CollectionElementItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionElementItem>);

  void Init(StickerbookWindow& owner, int collection,
            const Stickerbook::StickerbookCollectionElement& element);
  void UpdateView();
  void PlayTutorialAnimation(bool play);
  std::optional<int> StickerId() const;  // none: it is coming soon
  platform::Event<> OnStickerPasteComplete;

  platform::Ref<platform::Button> button;

 private:
  void SetButton();
  void SetCollectButton();
  bool TryPaste();
  void OnClick();
  void OnPasteComplete();

  platform::Ref<platform::Button> Builingbutton;
  platform::Ref<StickerAnimationController> stickerAnimation;
  platform::Ref<LocalizationComponent> nameTextField;
  platform::Ref<platform::Animator> tutorAnimator, VAnimator;
  platform::Ref<platform::SceneObject> V, unpastedState, pastedState;

  int collectionId = 0;
  platform::Ptr<StickerData> sticker;
  StickerState stickerState = StickerState::UnAchieved;
  platform::Ref<StickerbookWindow> window;
};

// The hand-made page of one collection.
class CollectionLayout final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionLayout>);

  void Init(StickerbookWindow& window, const Stickerbook::StickerbookCollection& collection);
  void UpdateView();
  platform::Ref<CollectionElementItem> GetItem(int stickerId) const;  // may be empty
  void PlayTutorialAnimation(bool play);

  int CollectionId = 0;
  platform::Event<CollectionLayout&> OnPasteComplete;

 private:
  std::vector<platform::Ref<CollectionElementItem>> elementItems;
};

}  // namespace Ostrel
