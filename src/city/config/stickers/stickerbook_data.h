#pragma once

#include "city/config/configs_lib/progress_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/resource.h"
#include "city/config/table.h"

// The session has its own StickerbookData: how far the player is.
namespace Ostrel::Stickerbook {

using StickerbookCategoryType = ConfigsLib::DbStickerbook::DbCategoryType;

// An award for so many points of the whole book.
class StickerbookStage final : public platform::Counted {
 public:
  explicit StickerbookStage(const ConfigsLib::DbStickerbook::DbStage& row)
      : Id(row.Id), TargetScore(row.TargetScore), Awards(Resource::CreateAll(row.Awards)) {}

  int Id;
  int TargetScore;
  Resources Awards;
};

// A place for a sticker.
struct StickerbookCollectionElement {
  std::optional<int> StickerId;
  bool ComingSoon = false;

  bool Check(int collectionId) const;
};

class StickerbookCollection final : public platform::Counted {
 public:
  explicit StickerbookCollection(const ConfigsLib::DbStickerbook::DbCollection& row);

  int Id;
  StickerbookCategoryType Category;
  std::vector<StickerbookCollectionElement> Elements;
  Resources Awards;
  std::vector<int> StickerIds;
  bool CanBeFinished;  // it has places, and none waits for a later version

  bool Check() const;
};

class StickerbookData final : public ConfigDbHandler<ConfigsLib::DbStickerbook> {
 public:
  using CollectionList = std::vector<platform::Ptr<StickerbookCollection>>;

  CollectionList Collections;                          // category by category
  std::vector<StickerbookCategoryType> CategoryTypes;  // as they come in the file
  std::vector<int> StickerIds;                         // of all collections
  int LastStageId = 0;

  // Empty when there is none.
  platform::Ptr<StickerbookStage> TryGetStage(int stageId) const { return stages.Find(stageId); }
  platform::Ptr<StickerbookCollection> TryGetCollection(int collectionId) const {
    return collections.Find(collectionId);
  }
  CollectionList GetCollections(StickerbookCategoryType category) const;

  void Validate() const;  // raises when a place has no sticker

 protected:
  void DbInitialized(bool validate) override;

 private:
  Table<int, StickerbookStage> stages;
  Table<int, StickerbookCollection> collections;
};

}  // namespace Ostrel::Stickerbook
