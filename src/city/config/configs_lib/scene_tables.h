/*
 * Holds the cut scenes and the characters as plain data, filled through their descriptions.
 * DbScene builds on the exercise type of the quests, hence the include of their tables. Many
 * members are optional, so a scene can leave a part out without it passing for false or 0.
 */
#pragma once

#include "city/config/configs_lib/quest_tables.h"

// The story: cut scenes and who speaks in them.
namespace ConfigsLib {

struct DbPhrase {
  static void Describe(platform::Description<DbPhrase>);
  std::string Personage, Side, LocKey;
};
struct DbDialog {
  static void Describe(platform::Description<DbDialog>);
  // An unset list differs from an empty one, so test it before going through the phrases.
  std::optional<std::vector<DbPhrase>> Phrases;
};
struct DbTutor {
  static void Describe(platform::Description<DbTutor>);
  std::optional<int> ItemId, EntityId;
};
struct DbConditions {
  static void Describe(platform::Description<DbConditions>);
  std::optional<int> ItemId, EntityId;
};

struct DbScene {
  static void Describe(platform::Description<DbScene>);

  int Id = 0;
  std::optional<DbQuest::DbExercise> Exercise;
  std::optional<std::vector<DbResource>> AwardResources;
  std::optional<std::vector<DbDialog>> Dialog;
  std::optional<bool> Camera;
  std::optional<DbTutor> Tutorial;
  std::string Animation;
  std::optional<int> Probability;
  std::optional<bool> Repitable;
  std::optional<DbConditions> Conditions;
  std::string Location;
  std::optional<bool> ExpeditionStyle;
};
// The table is itself the vector of rows, so Config must also name the row, "scene".
struct DbScenes : std::vector<DbScene> {
  static constexpr ClientConfig Config{"cutScenes.xml", "scenes", "scene"};
};

struct DbCharacters {
  static constexpr ClientConfig Config{"characters.xml", "characters"};
  static void Describe(platform::Description<DbCharacters>);

  struct DbCharacter {
    static void Describe(platform::Description<DbCharacter>);

    std::string Id;
    std::string FirstName, LastName, PhotoIcon;
    // A number beside the text Id; it starts at -1 to differ from a given 0.
    int NumId = -1;
    std::string QuestIcon, QuestFailIcon, PedestrianPrefabName;
    std::optional<int> TooltipPivot;
  };

  std::vector<DbCharacter> Characters;
};

}  // namespace ConfigsLib
