/*
 * Keeps one collection on show and moves the book from one to another. OpenCollection prepares the
 * layout of the wanted collection, then either puts it up at once or hands the old and the new one
 * to the flip animation. Both ways end in OnCollectionOpenComplete, and only there do
 * collectionIndex and currentLayout move on to the new collection. Layouts are built on first use
 * and kept by collection id, while opening and stepping go by index. The tutorial step at the end
 * works on the page's current layout and index.
 */
#include "city/feature_windows/stickerbook/collection_page.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/feature_windows/stickerbook/collection_layout.h"
#include "city/feature_windows/stickerbook/pages_animation_controller.h"
#include "city/feature_windows/stickerbook/stickerbook_awards.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(CollectionPage) {
  BASE(StickerbookPage);
  FIELDS(layoutContainer, awardButton, nameTextField);
  OPERATIONS(OnTabClicked);
}

int CollectionPage::CollectionsCount() {
  return static_cast<int>(TheDataBase().StickerbookData->Collections.size());
}

// The index must lie between 0 and CollectionsCount() - 1. The -1 that GetCollectionIndex returns
// for an unknown id is no valid input here.
const StickerbookCollection& CollectionPage::GetCollection(int index) {
  return *TheDataBase().StickerbookData->Collections.at(index);
}

// With collections of ids 7, 3 and 9 in the book, id 3 gives 1 and id 5 gives -1.
int CollectionPage::GetCollectionIndex(int collectionId) {
  const auto& all = TheDataBase().StickerbookData->Collections;
  const auto found =
      std::ranges::find(all, collectionId, [](const auto& collection) { return collection->Id; });
  return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

// Id 4 gives the base path followed by "Collection4", so each collection that is opened needs a
// prefab of that name.
std::string CollectionPage::GetCollectionPrefabPath(int collectionId) {
  return Format("{}Collection{}", COLLECTIONS_PREFAB_PATH, collectionId);
}

void CollectionPage::OnInit() {
  awardButton->Init(*window);
  awardButton->OnGetAward.Add(this, &CollectionPage::OnGetAward);
  window->PagesAnimation()->OnCollectionOpenComplete.Add(this, &CollectionPage::OnCollectionOpenComplete);
}

// Here pageId is a collection's index. Emptying currentLayout makes OpenCollection put the layout
// up directly, without a flip. It is emptied before the old layout is switched off, so a paste
// that ends through this no longer counts as one of the current layout.
void CollectionPage::OnPageOpen(int pageId) {
  if (currentLayout) std::exchange(currentLayout, {})->Object().SetActive(false);
  OpenCollection(pageId);
}

void CollectionPage::OnOpenComplete() {
  if (TheTutorials().IsActive() || !TheStickerbook().HaveUnpastedStickers(GetCollection(collectionIndex)))
    return;
  InTimeTutorialController::TryStartOneShotTutorial<StickerbookFirstStickerTutorial>(
      InTimeTutorialController::STICKERBOOK_FIRST_STICKER);
}

// Opening the index already on show takes the direct way too, as there is nothing to flip to. The
// collection is marked as viewed when the flip starts, not when it ends.
void CollectionPage::OpenCollection(int index) {
  const StickerbookCollection& collection = GetCollection(index);
  CollectionLayout& layout = GetCollectionLayout(collection);
  layout.UpdateView();
  TheStickerbook().SetBuildingNotifier(collection);
  if (!currentLayout || index == collectionIndex) {
    OnCollectionOpenComplete(index);
  } else {
    // From 2 to 3 the award button and name below must show 3 at once. From 3 to 2 they stay at 3
    // until the leaf has landed, and OnCollectionOpenComplete then sets them to 2.
    if (index > collectionIndex) UpdateView(collection.Id);  // it lies open under the leaf
    window->PagesAnimation()->PlayOpen(collectionIndex, index, *currentLayout, layout);
  }
  TheStickerbook().SetCollectionViewed(collection);
}

CollectionLayout& CollectionPage::GetCollectionLayout(const StickerbookCollection& collection) {
  // A new id gets an empty entry here, which the next lines fill through the reference. Init and
  // the subscription therefore run once per layout, and a paste is not reported twice.
  Ref<CollectionLayout>& layout = layoutsById[collection.Id];
  if (!layout) {
    layout = ResourcesManagerExt::InstantiatePrefab<CollectionLayout>(
        *ResourcesManager::Instance, GetCollectionPrefabPath(collection.Id), &*layoutContainer);
    layout->Init(*window, collection);
    layout->OnPasteComplete.Add(this, &CollectionPage::OnPasteComplete);
  }
  layout->Object().SetActive(true);
  return *layout;
}

void CollectionPage::OnCollectionOpenComplete(int index) {
  // Relies on OpenCollection having put the layout into the map. When the same collection is
  // opened again, next equals currentLayout and must not be switched off.
  const Ref<CollectionLayout> next = layoutsById.at(GetCollection(index).Id);
  if (currentLayout && currentLayout != next) currentLayout->Object().SetActive(false);
  // Both members have to be set before UpdateView, which reads collectionIndex.
  collectionIndex = index;
  currentLayout = next;
  UpdateView();
}

bool CollectionPage::TryOpenPrevCollection() {
  if (collectionIndex < 1) return false;
  OpenCollection(collectionIndex - 1);
  return true;
}

bool CollectionPage::TryOpenNextCollection() {
  if (collectionIndex >= CollectionsCount() - 1) return false;
  OpenCollection(collectionIndex + 1);
  return true;
}

void CollectionPage::UpdateView(int collectionId) {
  awardButton->UpdateView(collectionId);
  nameTextField->SetAsLangKey(GetCollectionLocTag(collectionId));
}

// A paste also ends when its animation is disabled, so the call may come while the window closes
// or for a layout no longer current. The award button is left alone then.
void CollectionPage::OnPasteComplete(CollectionLayout& layout) {
  if (IsOpened && currentLayout == &layout && window->State() == WindowState::Opened)
    awardButton->UpdateView(layout.CollectionId);
}

void CollectionPage::OnGetAward(int collectionId) {
  TheWindows().OpenWindowOnTop(StickerbookAwardWindow::Data(
      StickerbookAwardType::Collection, {window, [book = window] { book->Close(); }}, collectionId));
}

// --- For tutorials

void CollectionPage::TutorialStep::OnStartWindowStep() {
  auto& page = PageOf<CollectionPage>(StickerbookPageType::Collection);
  if (type == TutorialStepType::PasteSticker) return PointAtUnpastedSticker(page);
  if (type == TutorialStepType::ShowAward) page.awardButton->PlayCanGetAward();
  if (type == TutorialStepType::ShowStickers) page.currentLayout->PlayTutorialAnimation(true);
  WaitAnyClickToFinish();
}

// Takes the first sticker in collection order that is achieved but not pasted. With the states
// Pasted, Achieved, Achieved it points at the second, and the step finishes once that one is
// pasted.
void CollectionPage::TutorialStep::PointAtUnpastedSticker(CollectionPage& page) {
  const std::vector<int>& ids = GetCollection(page.collectionIndex).StickerIds;
  const auto unpasted = std::ranges::find(ids, StickerState::Achieved,
                                          [](int id) { return TheStickerbook().GetStickerState(id); });
  if (unpasted == ids.end()) return Finish();  // those of buildings have pasted themselves
  CollectionElementItem& place = *page.currentLayout->GetItem(*unpasted);
  waiting_ = place.OnStickerPasteComplete.Add(this, [this] { Finish(); });
  CreateHole().SetTo(*place.button, {.canPass = false, .sizeScale = 2});
}

void CollectionPage::TutorialStep::OnEndStep() {
  // Without the cut, a later paste could call Finish on a step that has already ended.
  if (waiting_) waiting_->Cut();
  if (window && type == TutorialStepType::ShowStickers)
    PageOf<CollectionPage>(StickerbookPageType::Collection).currentLayout->PlayTutorialAnimation(false);
  WindowedTutorialStep::OnEndStep();
}

}  // namespace Ostrel
