/*
 * Keeps the people of the city by their text id. A load empties the table and makes a
 * CharacterData from each row, and quests or scenes can then find a speaker by id.
 */
#pragma once

#include "city/config/configs_lib/scene_tables.h"
#include "city/config/database/config_db_handler.h"
#include "city/config/table.h"

namespace Ostrel {

// Somebody of the city: he gives quests and speaks in cut scenes. Names are keys of texts.
class CharacterData final : public platform::Counted {
 public:
  explicit CharacterData(const ConfigsLib::DbCharacters::DbCharacter& row)
      : Id(row.Id),
        FirstName(row.FirstName),
        LastName(row.LastName),
        PhotoIcon(row.PhotoIcon),
        QuestIcon(row.QuestIcon),
        QuestFailIcon(row.QuestFailIcon),
        NumId(row.NumId),
        PedestrianTemplateName(row.PedestrianPrefabName),
        TooltipPivot(row.TooltipPivot.value_or(60)) {}

  std::string Id;
  std::string FirstName, LastName;
  std::string PhotoIcon, QuestIcon, QuestFailIcon;
  int NumId;
  std::string PedestrianTemplateName;  // walks in the city
  // 60 if the row gives none. A written 0 stays 0, as the default replaces just a missing value.
  int TooltipPivot;
};

class CharactersDB final : public ConfigDbHandler<ConfigsLib::DbCharacters> {
 public:
  // The object found belongs to the current load; after another one the table holds new objects.
  platform::Ptr<CharacterData> GetCharacterData(std::string_view characterId) const {
    return characters.Find(characterId);
  }
  // Refers to the live table, so do not walk it across a load.
  const Table<std::string, CharacterData>& Data() const { return characters; }

 protected:
  void DbInitialized(bool) override {
    characters.clear();
    for (const auto& row : Db.Characters) characters.Add(row.Id, platform::New<CharacterData>(row));
  }

 private:
  Table<std::string, CharacterData> characters;
};

}  // namespace Ostrel
