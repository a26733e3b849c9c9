/*
 * Keeps the characters and level limits of the small quests and builds their descriptions.
 * DbInitialized turns the character table into a map by id, while GetLimitByLevel searches the
 * limits in Db directly. The quest description is built from values handed in, plus the player's
 * level at that moment.
 */
#include "city/config/quests/regular_rnd_quests_db.h"

#include <algorithm>

#include "city/profile/profile_controller.h"

namespace Ostrel {

using namespace platform;

void RegularRNDQuestsDB::DbInitialized(bool) {
  Log("RegularRNDQuestsDB: inited with QuestLimits: {}; Characters: {}", Db.QuestLimits.size(),
      Db.Characters.size());
  // Without this a second initialization would find the ids of the first and raise them as
  // duplicates.
  Characters.clear();
  if (!Db.HasCharacters) LogError("RegularRNDQuestsDB: failed to init Characters");
  for (const ConfigsLib::Character& character : Db.Characters) {
    // The assignment below would otherwise let the later character silently replace the earlier
    // one.
    if (Characters.contains(character.Id)) Raise("two characters have the id \"{}\"", character.Id);
    Characters[character.Id] = character;
  }
}

const ConfigsLib::QuestLimit* RegularRNDQuestsDB::GetLimitByLevel(int level) const {
  const auto found = std::ranges::find_if(Db.QuestLimits, [&](const ConfigsLib::QuestLimit& limit) {
    // Both ends belong to the range, and a row without MaxLevel is open upwards: with MinLevel 5
    // it fits level 5 and level 500. Where rows overlap, the first one wins.
    return limit.MinLevel <= level && (!limit.MaxLevel || level <= *limit.MaxLevel);
  });
  return found == Db.QuestLimits.end() ? nullptr : &*found;
}

namespace {

QuestContent ContentOf(int id, Exercises exercises, Resources awards, std::optional<TimeSpan> time,
                       std::string icon, std::string personage) {
  // The level is read from the profile while the quest is being made, so the profile must exist by
  // then.
  return {.Id = id,
          .Awards = std::move(awards),
          .Level = TheProfile().Level->Value.Get(),
          .Exercises = std::move(exercises),
          .Time = time,
          .IgnoreEvent = true,
          .Icon = std::move(icon),
          .Personage = std::move(personage)};
}

}  // namespace

RegularRNDQuestDescription::RegularRNDQuestDescription(int id, int regularId, Ostrel::Exercises exercises,
                                                       Resources awards, std::optional<TimeSpan> time,
                                                       std::string icon, std::string personage, int messageId)
    : QuestDescription(ContentOf(id, std::move(exercises), std::move(awards), time, std::move(icon),
                                 std::move(personage))),
      MessageId(messageId),
      RegularId(regularId) {}

}  // namespace Ostrel
