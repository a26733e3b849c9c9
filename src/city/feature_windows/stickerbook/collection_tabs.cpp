/*
 * Fills the small widgets that lead into collections: a tab, a row of tabs, a category button and
 * a part of a price. A click on a tab goes to its row, which notes the id and passes it on through
 * OnTabClicked. The row reuses its tabs by position and rebuilds its map from id to tab on every
 * refill. A category button chooses its target in UpdateView and only hands it out on a click, so
 * UpdateView has to run before a click can lead anywhere.
 */
#include "city/feature_windows/stickerbook/collection_tabs.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization_component.h"
#include "city/config/stickers/stickers_db.h"
#include "city/economy/currency_manager.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/profile/features/stickerbook_controller.h"
#include "city/profile/profile_controller.h"
#include "core/graphics/color_matrix.h"
#include "core/text/letters.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

// --- One tab

DESCRIBE(CollectionTab) {
  BASE(Component);
  FIELDS(button, completing, completingText, completion, iconImage, notifierContainer, nameText);
  OPERATIONS(OnButtonClick);
}

void CollectionTab::UpdateView(int collectionId) {
  // Has to be stored first, since UpdateNotifier looks the collection up by it.
  CollectionId = collectionId;
  nameText->SetAsLangKey(GetCollectionLocTag(collectionId));
  IconsManager::Instance->SetStickerbookCollectionIconToImage(*iconImage, collectionId);
  UpdateNotifier();
}

void CollectionTab::UpdateNotifier() {
  const auto collection = TheDataBase().StickerbookData->TryGetCollection(CollectionId);
  // An id the book doesn't know hides the mark. Otherwise either kind of news is enough to show
  // it.
  notifierContainer->SetActive(collection && (TheStickerbook().HaveCollectionNotification(*collection) ||
                                              TheStickerbook().GetBuildingNotifier(*collection)));
}

// Only a collection of buildings has steps to count.
void CollectionTab::Setcomple(int collectionId) {
  int total = 0, done = 0;
  for (const int id : TheDataBase().StickerbookData->TryGetCollection(collectionId)->StickerIds) {
    const std::optional<int> entityId = TheDataBase().StickersDB->TryGetSticker(id)->EntityId;
    // The first sticker without a building ends the count, and the tab's texts and marks stay as
    // they were.
    if (!entityId) return;
    const Ptr<Entity> entity = OwnCity().GetEntityByEntityId(*entityId);
    const auto* building = entity ? entity->As<BuildingEntity>() : nullptr;
    // An entity that is not in the city, or is no building, adds to neither sum.
    if (!building) continue;
    total += building->BuildStepsCount();
    done += building->CurrentBuildStepNumber();
  }
  // Two buildings at 3 of 3 and 2 of 5 steps give "5/8" and show completing. At 8 of 8 completion
  // takes its place. With no steps at all both are hidden, which is why total > 0 is tested.
  completingText->SetText(Format("{}/{}", done, total));
  completion->SetActive(total > 0 && done == total);
  completing->SetActive(done != total);
}

void CollectionTab::NoShow() {
  completion->SetActive(false);
  completing->SetActive(false);
  iconImage->Object().SetActive(true);
}

// --- A row of them

DESCRIBE(CollectionTabsLayout) {
  BASE(Component);
  FIELDS(tabPrefab);
  OPERATIONS(OnAnimViewHided, OnTabClickByID);
}

void CollectionTabsLayout::UpdateView(Stickerbook::StickerbookCategoryType category,
                                      std::optional<int> selected, bool animate) {
  // The choice is stored before the animation starts, because OnAnimViewHided reads the category
  // only when the old row has gone. Without animation the row is refilled right away.
  categoryType = category;
  selectedCollectionId = selected;
  if (animate) return Object().Find<Animator>()->SetTrigger("Update");
  OnAnimViewHided();
}

void CollectionTabsLayout::OnAnimViewHided() {
  // All tabs are hidden first and then taken again from the start. After a category of five, one
  // of three refills tabs 0 to 2 and leaves 3 and 4 hidden.
  for (const auto& tab : tabs) tab->Object().SetActive(false);
  tabsById.clear();
  for (const auto& collection : TheDataBase().StickerbookData->GetCollections(categoryType)) {
    // The size of the map is the next free position, as each collection adds one entry. This needs
    // ids that differ within a category, or two collections would share a tab.
    CollectionTab& tab = TabAt(tabsById.size());
    tab.Object().SetActive(true);
    tab.UpdateView(collection->Id);
    tabsById[collection->Id] = tab;
  }
}

// Adds at most one tab per call, so positions must be asked for in order. The click handler is
// attached once and reads CollectionId at the time of the click, so it stays right when the tab is
// given to another collection.
CollectionTab& CollectionTabsLayout::TabAt(std::size_t index) {
  if (index < tabs.size()) return *tabs[index];
  CollectionTab& tab = *tabs.emplace_back(Instantiate(*tabPrefab, &Object()).Find<CollectionTab>());
  tab.OnClick.Add(this, [this](CollectionTab& clicked) { OnTabClickByID(clicked.CollectionId); });
  return tab;
}

void CollectionTabsLayout::UpdateNotifier(int collectionId) {
  // The test keeps operator[] from adding an empty entry for a collection outside this row.
  if (tabsById.contains(collectionId)) tabsById[collectionId]->UpdateNotifier();
}

void CollectionTabsLayout::OnTabClickByID(int id) {
  selectedCollectionId = id;
  OnTabClicked(id);
}

// --- A category

DESCRIBE(CategoryButton) {
  BASE(Component);
  FIELDS(button, iconImage, nameTextField, countAllTextField, countPastedTextField, notifierContainer);
}

void CategoryButton::Init(Stickerbook::StickerbookCategoryType categoryType) {
  // The list is fetched once here, and UpdateView counts over it each time.
  collections = TheDataBase().StickerbookData->GetCollections(categoryType);
  nameTextField->SetAsLangKey("#STICKERBOOK_CATEGORY_" + InCapitals(NameOf(categoryType)));
  IconsManager::Instance->SetStickerbookCategoryIconToImage(*iconImage, categoryType);
  button->OnClick.Add(this, [this] {
    if (collectionToOpen) OnClick(collectionToOpen);
  });
}

void CategoryButton::UpdateView() {
  int total = 0, pasted = 0;
  Ptr<StickerbookCollection> notified, unfinished;
  for (const auto& collection : collections) {
    total += static_cast<int>(collection->Elements.size());
    pasted += TheStickerbook().GetStickersCount(*collection, StickerState::Pasted);
    if (!notified && TheStickerbook().HaveCollectionNotification(*collection)) notified = collection;
    if (!unfinished && TheStickerbook().IsAnyStickerInState(*collection, StickerState::UnAchieved))
      unfinished = collection;
  }
  // News goes first, then the first collection with a sticker still to achieve, then simply the
  // first. If only the third has news, it is chosen although the first is unfinished. An empty
  // category leaves no target, and a click does nothing.
  collectionToOpen = notified ? notified : unfinished;
  if (!collectionToOpen && !collections.empty()) collectionToOpen = collections.front();
  notifierContainer->SetActive(static_cast<bool>(notified));
  countAllTextField->SetText(Format("/{}", total));
  countPastedTextField->SetText(std::to_string(pasted));
}

// --- A price

DESCRIBE(UnlockPriceItem) {
  BASE(Component);
  FIELDS(iconImage, haveIcon);
}

void UnlockPriceItem::Init(const Resource& resource, float brightness) {
  HaveResource = TheCurrencies().HaveResource(resource);
  haveIcon->SetActive(HaveResource);
  if (HaveResource) iconImage->SetColor(Color::White);
  // For a resource the player lacks, brightness is added to red, green and blue alike, and alpha
  // stays as it is. With 0.2 each of the three gets 0.2 more, and once the player has the resource
  // nothing is added.
  const float added = HaveResource ? 0 : brightness;
  iconImage->SetEffects({.added = {added, added, added, 0}});
  IconsManager::Instance->SetResourceToIcon(*iconImage, resource);
}

void UnlockPriceItem::PlayAchieved() { Object().Find<Animator>()->SetTrigger("Achieved"); }

}  // namespace Ostrel
