/*
 * A page of the sticker book that is steered by collection index, while tabs, awards and kept
 * layouts go by collection id. Opening a collection may only start a flip, so until that ends the
 * page's index and layout still name the old one. A nested tutorial step uses the page's private
 * members to point at its stickers or its award.
 */
#pragma once

#include <map>

#include "city/feature_windows/stickerbook/stickerbook_window.h"

namespace Ostrel {

class CollectionLayout;
class LocalizationComponent;

// Shows one collection at a time. Its stickers count as seen then.
class CollectionPage final : public StickerbookPage {
 public:
  static void Describe(platform::Description<CollectionPage>);
  static constexpr std::string_view COLLECTIONS_PREFAB_PATH =
      "Prefabs/UI/Windows/StickerbookWindow/Collections/";
  enum class TutorialStepType { AnyClick, PasteSticker, ShowStickers, ShowAward };
  // Nested so that it may read currentLayout, awardButton and collectionIndex.
  class TutorialStep;

  StickerbookPageType Type() const override { return StickerbookPageType::Collection; }

  // A collection's index is its place in the book.
  static int CollectionsCount();
  static const StickerbookCollection& GetCollection(int index);
  static int GetCollectionIndex(int collectionId);  // -1 for an unknown one
  static std::string GetCollectionPrefabPath(int collectionId);
  bool IsLastCollection() const { return collectionIndex + 1 == CollectionsCount(); }

  void OpenCollection(int index);  // with a flip, when another one is shown
  bool TryOpenPrevCollection();
  bool TryOpenNextCollection();
  // Tabs know ids, so the id is turned into an index first. It must belong to a collection in the
  // book.
  void OnTabClicked(int collectionId) { OpenCollection(GetCollectionIndex(collectionId)); }
  void OnOpenComplete() override;
  void UpdateView() { UpdateView(GetCollection(collectionIndex).Id); }

 private:
  void OnInit() override;
  void OnPageOpen(int pageId) override;
  CollectionLayout& GetCollectionLayout(const StickerbookCollection& collection);
  void OnCollectionOpenComplete(int index);
  void UpdateView(int collectionId);
  void OnPasteComplete(CollectionLayout& layout);
  void OnGetAward(int collectionId);

  platform::Ref<platform::SceneObject> layoutContainer;
  platform::Ref<CollectionAwardButton> awardButton;
  platform::Ref<LocalizationComponent> nameTextField;

  int collectionIndex = 0;
  // Empty until the first collection is up, which is how OpenCollection knows not to flip.
  platform::Ref<CollectionLayout> currentLayout;
  std::map<int, platform::Ref<CollectionLayout>> layoutsById;
};

class CollectionPage::TutorialStep final : public StickerbookPageStep {
 public:
  explicit TutorialStep(TutorialStepType type)
      : StickerbookPageStep(StickerbookWindow::PREFAB_PATH_MAIN), type(type) {}

 private:
  void OnStartWindowStep() override;
  void OnEndStep() override;
  void PointAtUnpastedSticker(CollectionPage& page);

  const TutorialStepType type;
  // Set only while a PasteSticker step waits for its paste.
  platform::Ptr<platform::Tie> waiting_;
};

}  // namespace Ostrel
