#pragma once

#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Animator;
class CanvasGroup;
}  // namespace platform

namespace Ostrel {

class CollectionAwardButton;
class CollectionLayout;
class LocalizationComponent;
class StickerbookPage;

// Turns a leaf of the album: from page to page, or from collection to collection. Meanwhile it takes no taps.
class PagesAnimationController final : public platform::Component {
 public:
  static void Describe(platform::Description<PagesAnimationController>);

  void PlayOpen(int currentIndex, int nextIndex, StickerbookPage& currentPage, StickerbookPage& nextPage);
  void PlayOpen(int currentIndex, int nextIndex, CollectionLayout& currentLayout,
                CollectionLayout& nextLayout);
  bool IsInProgress = false;
  platform::Event<int> OnPageOpenComplete, OnCollectionOpenComplete;
  platform::Event<int, bool> OnButtonsUpdated;  // the new index, and whether it is that of a collection

  // The animations call these.
  void OnAnimButtonsUpdated() { OnButtonsUpdated(index, isCollectionFlip); }
  void OnAnimOpenComplete();

 private:
  static constexpr int COLLECTION_PAGE_INDEX = 2;

  void OnWake() override { SetAnimationState(false); }
  void SetAnimationState(bool isInProgress);
  void Turn(int currentIndex, int nextIndex, platform::SceneObject& current, platform::SceneObject& next);
  std::string_view TriggerOf(int currentIndex, int nextIndex) const;

  platform::Ref<platform::CanvasGroup> blockCanvasGroup;
  platform::Ref<platform::SceneObject> animContainer, animLayout, pagesLayout, collectionsLayout,
      collectionInfoContainer;
  platform::Ref<CollectionAwardButton> collectionAwardButton;
  platform::Ref<LocalizationComponent> collectionNameTextField;

  int index = 0;
  platform::Ref<platform::SceneObject> contentTransform;  // on the leaf
  bool isCollectionFlip = false;
};

}  // namespace Ostrel
