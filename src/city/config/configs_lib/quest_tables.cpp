/*
 * Ties quests, random quests, achievements and offers to their names in the files. The XML tables
 * need only the descriptions, while DbRegularRndQuest reads its JSON itself to record whether the
 * list of characters was there at all.
 */
#include "city/config/configs_lib/quest_tables.h"

#include "core/codecs/json_util.h"
#include "platform/object/described.h"

namespace ConfigsLib {

using namespace platform;
using Ostrel::SimpleJsonHelper::DeserializeArray;

DESCRIBE(DbQuest::DbExercise) {
  SMALL_FIRST_LETTERS();
  FIELDS(Type, Value, Icon, CanSkip, Remove, ItemId, Cash, LocKey, locationId);
}

DESCRIBE(DbQuest) {
  SMALL_FIRST_LETTERS();
  FIELD(Exercises).Items("exercises", "exercise");
  FIELD(Id).AsAttribute();
  FIELDS(Deprecated, TestMode, Personage, Icon);
  FIELD(AwardResources).Items("awards", "resource");
  FIELD(Parents).Elements("parent");
  FIELDS(Level, IgnoreEvent, Event, EventId, Time, MayRestart);
  // Written wholly in small letters in the file, which the rule above would not give. The next
  // names that are spelled out differ from that rule too.
  FIELD(QuestHolder).Named("questholder");
  FIELD(QuestWindowHidden);
  FIELD(QuestCompleteWindowType).Named("customCompleteWindow");
  FIELD(QuestGroupType);
  // Named explicitly to keep the capital D, which the rule of small first letters would take away.
  FIELD(DeprecatedByParent).Named("DeprecatedByParent");
}

DESCRIBE(DbQuests) { FIELD(Quests).Elements("quest"); }

DESCRIBE(DbQuestUpgrade) {
  SMALL_FIRST_LETTERS();
  FIELDS(QuestId, StartBuildingId, FinishBuildingId, Type);
}

DESCRIBE(QuestLimit) {
  SMALL_FIRST_LETTERS();
  // The range of levels is called levelFrom and levelTo in the file; MaxLevel is optional, so a
  // limit can be open at the top.
  FIELD(MinLevel).Named("levelFrom");
  FIELD(MaxLevel).Named("levelTo");
  FIELDS(MaxRegularQuests, MaxRndQSimple, MaxRndQTimed, MaxTimedQPerDay);
  FIELD(TimedQCooldownInt).Named("timedQCooldown");
}

DESCRIBE(Character::Message) {
  SMALL_FIRST_LETTERS();
  FIELDS(Header, Start, Finish);
}

DESCRIBE(Character) {
  SMALL_FIRST_LETTERS();
  FIELDS(Id, QuestIcon, QuestType, Messages);
}

DESCRIBE(DbRegularRndQuest) {
  FIELD(QuestLimits).Named("quest_limits");
  FIELD(Characters).Named("characters");
}

// QuestLimits is replaced but Characters is appended to, so a second call on the same table would
// double the characters.
void DbRegularRndQuest::LoadDb(std::string_view content) {
  const JsonObject json = JsonObject::Parse(content);
  QuestLimits = DeserializeArray<QuestLimit>(json["quest_limits"].AsArray());
  // Tells a missing list from an empty one: without the key this is false, with "characters": []
  // it is true, and Characters is empty in both cases.
  HasCharacters = json.Contains("characters");
  for (const JsonValue& character : json.GetArray("characters").value_or(JsonArray())) {
    const JsonObject row = character.AsObject();
    // The initializers must follow the order in which Character declares its members.
    Characters.push_back({.Id = row.GetText("id"),
                          .QuestIcon = row.GetText("questIcon"),
                          .QuestType = row.GetText("questType"),
                          .Messages = DeserializeArray<Character::Message>(row["messages"].AsArray())});
  }
}

DESCRIBE(DbAchievements::DbAchievement) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Type, Count, Desc);
  FIELD(IosId).Named("ios_id");
  FIELD(AndroidId).Named("android_id");
}

DESCRIBE(DbAchievements) { FIELD(Achievements).Elements("achievement"); }

DESCRIBE(DbPrice) {
  FIELD(Ios).Named("ios");
  FIELD(GooglePlay).Named("google_play");
}

DESCRIBE(DbAction) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(NeedResources).Items("needResources", "resource");
  FIELD(Awards).Items("awards", "resource");
  FIELDS(Limit, LimitTotal, OldPrice);
  FIELD(Iap).Named("IAP");
}

}  // namespace ConfigsLib
