#pragma once

#include "city/config/configs_lib/progress_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

namespace Ostrel {

using StickerType = ConfigsLib::DbStickers::DbStickerType;
using StickerTriggerType = ConfigsLib::DbStickers::DbStickerTriggerType;

// A picture for the player's book, and what earns it.
class StickerData final : public platform::Counted {
 public:
  explicit StickerData(const ConfigsLib::DbStickers::DbSticker& row);

  int Id;
  StickerType Type;
  std::optional<int> EntityId;
  StickerTriggerType Trigger;
  std::optional<int> QuestId, CollectionId;
  Resources Awards;
};

class StickersDB final : public ConfigDbHandler<ConfigsLib::DbStickers> {
 public:
  bool ContainsSticker(int stickerId) const { return stickers.contains(stickerId); }
  // Empty when there is none; of several the first.
  platform::Ptr<StickerData> TryGetSticker(int stickerId) const { return stickers.Find(stickerId); }
  platform::Ptr<StickerData> TryGetStickerForQuest(int questId) const;
  platform::Ptr<StickerData> TryGetStickerForCollection(int collectionId) const;

  void Validate() const;  // raises when an entity or a collection has two stickers

 protected:
  void DbInitialized(bool validate) override;

 private:
  bool AreUnique(StickerType type, std::optional<int> StickerData::* id, std::string_view propertyName) const;

  Table<int, StickerData> stickers;
  platform::OrderedMap<StickerTriggerType, std::vector<platform::Ptr<StickerData>>> stickersByTrigger;
};

}  // namespace Ostrel
