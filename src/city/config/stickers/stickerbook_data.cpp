/*
 * Builds the stickerbook from its loaded rows: stages and collections that can be looked up by id,
 * and flat lists derived from them. DbInitialized clears and refills all of it on each load.
 * Validate walks the finished collections, which check their elements one by one, and raises if
 * one fails.
 */
#include "city/config/stickers/stickerbook_data.h"

#include <algorithm>

#include "core/collections/sequences.h"

namespace Ostrel::Stickerbook {

using namespace platform;

bool StickerbookCollectionElement::Check(int collectionId) const {
  if (ComingSoon || StickerId) return true;
  LogError("No stickerId for element in collection {}", collectionId);
  return false;
}

StickerbookCollection::StickerbookCollection(const ConfigsLib::DbStickerbook::DbCollection& row)
    : Id(row.Id), Category(row.Category), Awards(Resource::CreateAll(row.Awards)) {
  for (const auto& element : row.Elements) {
    Elements.push_back(
        {element.StickerId == -1 ? std::nullopt : std::optional(element.StickerId), element.IsComingSoon});
    // A row's -1 stands for no sticker and never gets into StickerIds.
    if (Elements.back().StickerId) StickerIds.push_back(element.StickerId);
  }
  // none_of holds for an empty list, so a collection without elements has to be ruled out
  // separately.
  CanBeFinished =
      !Elements.empty() && std::ranges::none_of(Elements, &StickerbookCollectionElement::ComingSoon);
}

bool StickerbookCollection::Check() const {
  return std::ranges::all_of(Elements, [this](const auto& element) { return element.Check(Id); });
}

void StickerbookData::DbInitialized(bool) {
  stages.clear();
  for (const auto& row : Db.Stages) {
    stages.Add(row.Id, New<StickerbookStage>(row));
    // The last row of the file wins, not the highest id: stages 5 and 2 give 2.
    LastStageId = row.Id;
  }
  collections.clear();
  Collections.clear();
  CategoryTypes.clear();
  for (const auto& row : Db.Collections) {
    const auto collection = New<StickerbookCollection>(row);
    collections.Add(row.Id, collection);
    Collections.push_back(collection);
    Vestra::AddIfNotContained(CategoryTypes, row.Category);
  }
  // The stable sort keeps the file's order within a category. It has to come before StickerIds is
  // filled, which follows the order of Collections.
  std::ranges::stable_sort(Collections, {}, [](const auto& collection) { return collection->Category; });
  StickerIds.clear();
  for (const auto& collection : Collections) {
    StickerIds.insert(StickerIds.end(), collection->StickerIds.begin(), collection->StickerIds.end());
  }
}

StickerbookData::CollectionList StickerbookData::GetCollections(StickerbookCategoryType category) const {
  CollectionList wanted;
  for (const auto& collection : Collections)
    if (collection->Category == category) wanted.push_back(collection);
  return wanted;
}

void StickerbookData::Validate() const {
  if (!std::ranges::all_of(Collections, [](const auto& collection) { return collection->Check(); })) {
    throw ValidateException("StickerbookData: some collection check failed");
  }
}

}  // namespace Ostrel::Stickerbook
