/*
 * Ties cut scenes and characters to their names in XML. The descriptions nest as the file does: a
 * scene holds dialogs, a dialog holds phrases, and each level names its own list and row.
 */
#include "city/config/configs_lib/scene_tables.h"

#include "platform/object/described.h"

namespace ConfigsLib {

DESCRIBE(DbPhrase) {
  SMALL_FIRST_LETTERS();
  FIELDS(Personage, Side, LocKey);
}
DESCRIBE(DbDialog) { FIELD(Phrases).Items("phrases", "phrase"); }
DESCRIBE(DbTutor) {
  SMALL_FIRST_LETTERS();
  FIELDS(ItemId, EntityId);
}
DESCRIBE(DbConditions) {
  SMALL_FIRST_LETTERS();
  FIELDS(ItemId, EntityId);
}

DESCRIBE(DbScene) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  // Read by the description of DbQuest::DbExercise, so a change there also changes the scenes.
  FIELD(Exercise);
  FIELD(AwardResources).Items("awards", "resource");
  FIELD(Dialog).Items("dialogs", "dialog");
  FIELDS(Camera, Tutorial, Animation, Probability, Repitable, Conditions, Location, ExpeditionStyle);
}

DESCRIBE(DbCharacters::DbCharacter) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(FirstName, LastName, PhotoIcon, NumId, QuestIcon, QuestFailIcon, PedestrianPrefabName, TooltipPivot);
}
DESCRIBE(DbCharacters) { FIELD(Characters).Elements("character"); }

}  // namespace ConfigsLib
