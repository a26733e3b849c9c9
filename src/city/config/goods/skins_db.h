/*
 * Keeps the skins of buildings in two indexes over the same objects: one by skin id, one by entity
 * in the order of the rows. DbInitialized empties and fills both together, so they hold the same
 * skins.
 */
#pragma once

#include "city/config/configs_lib/entity_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/table.h"

namespace Ostrel {

// Another look of a building.
class SkinData final : public platform::Counted {
 public:
  explicit SkinData(const ConfigsLib::DbSkin& row) : row_(row) {}

  int Id() const { return row_.Id; }
  int EntityId() const { return row_.EntityId; }
  const std::string& Model() const { return row_.Model; }
  std::string Thumb() const { return row_.Model + "_thumb"; }
  // Empty when it does not move.
  std::string AnimationModel() const { return row_.HasAnimationModel ? row_.Model + "_anim" : ""; }
  // With the flag set, a Model "house" gives "house_anim_work"; without it the name is empty.
  std::string WorkAnimationModel() const {
    return row_.HasWorkAnimationModel ? row_.Model + "_anim_work" : "";
  }

 private:
  // A copy of the row, so the references given out above last as long as the skin itself.
  const ConfigsLib::DbSkin row_;
};
using Skins = std::vector<platform::Ptr<SkinData>>;

class SkinsDB final : public ConfigDbHandler<ConfigsLib::DbSkins> {
 public:
  Table<int, SkinData> allData;
  platform::OrderedMap<int, Skins> SkinsByEntityId;

 protected:
  void DbInitialized(bool) override {
    allData.clear();
    SkinsByEntityId.clear();
    for (const ConfigsLib::DbSkin& row : Db) {
      const auto skin = platform::New<SkinData>(row);
      allData.Add(row.Id, skin);
      SkinsByEntityId[row.EntityId].push_back(skin);
    }
  }
};

}  // namespace Ostrel
