/*
 * Holds the stickers by id and by the trigger that earns them, both filled with the same objects
 * on each load. The quest and collection lookups go through the trigger index, so an id in the row
 * counts only under the matching trigger. Validate groups stickers by entity or collection and
 * raises when two share one.
 */
#include "city/config/stickers/stickers_db.h"

#include "platform/text/texts.h"

namespace Ostrel {

using namespace platform;

namespace {

std::optional<int> IdOrNone(int id) { return id == -1 ? std::nullopt : std::optional(id); }

}  // namespace

StickerData::StickerData(const ConfigsLib::DbStickers::DbSticker& row)
    : Id(row.Id),
      Type(row.Type),
      EntityId(IdOrNone(row.EntityId)),
      Trigger(row.Trigger),
      QuestId(IdOrNone(row.QuestId)),
      CollectionId(IdOrNone(row.CollectionId)),
      Awards(Resource::CreateAll(row.Awards)) {}

void StickersDB::DbInitialized(bool) {
  stickers.clear();
  stickersByTrigger.clear();
  for (const auto& row : Db.Stickers) {
    const auto sticker = New<StickerData>(row);
    stickers.Add(sticker->Id, sticker);
    stickersByTrigger[sticker->Trigger].push_back(sticker);
  }
}

namespace {

// The list of a trigger is in row order, so of several matches the earliest row is returned. A
// sticker without the id never equals wanted.
Ptr<StickerData> FirstFor(const auto& byTrigger, StickerTriggerType trigger,
                          std::optional<int> StickerData::* id, int wanted) {
  const auto found = byTrigger.find(trigger);
  if (found == byTrigger.end()) return {};
  for (const Ptr<StickerData>& sticker : found->second)
    if ((*sticker).*id == wanted) return sticker;
  return {};
}

}  // namespace

Ptr<StickerData> StickersDB::TryGetStickerForQuest(int questId) const {
  return FirstFor(stickersByTrigger, StickerTriggerType::CompleteQuest, &StickerData::QuestId, questId);
}
Ptr<StickerData> StickersDB::TryGetStickerForCollection(int collectionId) const {
  return FirstFor(stickersByTrigger, StickerTriggerType::CompleteCollection, &StickerData::CollectionId,
                  collectionId);
}

bool StickersDB::AreUnique(StickerType type, std::optional<int> StickerData::* id,
                           std::string_view propertyName) const {
  // From the shared id to the stickers that carry it: stickers 1 and 2 with entity 11 put [1,2]
  // under 11. Stickers of another type or without the id are left out.
  OrderedMap<int, std::vector<int>> stickersOf;
  for (const auto& [number, sticker] : stickers) {
    if (sticker->Type == type && (*sticker).*id) stickersOf[*((*sticker).*id)].push_back(number);
  }
  // The loop goes on after a clash, so that one run logs them all.
  bool areUnique = true;
  for (const auto& [value, ids] : stickersOf) {
    if (ids.size() < 2) continue;
    LogError("Stickers [{}] have same {}", Joined(ids, ","), propertyName);
    areUnique = false;
  }
  return areUnique;
}

void StickersDB::Validate() const {
  // Raises before the collections are looked at, so their clashes show only once the entities are
  // unique.
  if (!AreUnique(StickerType::Entity, &StickerData::EntityId, "entityId")) {
    throw ValidateException("StickersDB: some entities are not unique");
  }
  if (!AreUnique(StickerType::Collection, &StickerData::CollectionId, "collectionId")) {
    throw ValidateException("StickersDB: some collectionId are not unique");
  }
}

}  // namespace Ostrel
