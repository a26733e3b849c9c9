/*
 * Builds random quests from JSON in their constructors, where a missing required key or an unknown
 * state raises at once and no half-read quest comes into being. The promotion's parameters and
 * variables are described by fields instead. Server times are converted to the device's time on
 * the way in.
 */
#include "city/net/objects/quest_data.h"

#include "core/time/time_manager.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

// A key that is missing and one that is null both mean that there is no time; neither raises.
std::optional<DateTime> ReadServerTime(const JsonObject& json, std::string_view name) {
  const JsonValue* time = json.Find(name);
  if (!time || time->IsNull()) return {};
  return Vestra::TheTime().ServerTimestampToClientTime(time->ToLong());
}

namespace {

CooldownData ReadCooldown(const JsonObject& json) {
  return {.Timeout = TimeSpan::Seconds(static_cast<double>(json["timeout"].ToLong())),
          .SkipCost = json["skip_cost"].ToInt()};
}

}  // namespace

// Without a "remove" entry onRemove copies common, so common has to be declared before it in the
// class: members are initialized in the order of declaration.
QuestCooldowns::QuestCooldowns(const JsonObject& json)
    : common(ReadCooldown(json["common"].AsObject())),
      onRemove(json.Contains("remove") ? ReadCooldown(json["remove"].AsObject()) : common) {}

RandomQuestData::RandomQuestData(const JsonObject& json)
    : Id(json["id"].ToInt()), State(GetState(json["state"].AsObject()["name"].AsText())), Exercises(json) {}

RandomQuestsState RandomQuestData::GetState(std::string_view name) {
  RandomQuestsState state = RandomQuestsState::Started;
  // "Created" is let through before the lookup and keeps the starting value Started. Any other
  // name must be one of the enum's, or the quest is not built.
  if (name != "Created" && !FromName(name, state)) Raise("A quest is in no such state as \"{}\"", name);
  return state;
}

// The time of the cooldown lies inside "state" and may be missing, and "canRemove" counts as true
// when absent; the other keys read here are required.
RandomPromotionQuestData::RandomPromotionQuestData(const JsonObject& json)
    : RandomQuestData(json),
      SlotId(json["slot_id"].ToInt()),
      CooldownStartedTime(ReadServerTime(json["state"].AsObject(), "time")),
      Award(Resource::DeserializeFromJsonArray(json["awards"].AsArray())),
      CanRemove(json.GetBool("canRemove", true)),
      Cooldowns(json["timeouts"].AsObject()) {}

RandomPromotionQuestData RandomPromotionQuestData::PromoParse(const JsonObject& json) {
  return RandomPromotionQuestData(json["quest"].AsObject());
}

DESCRIBE(PromoStageData) {
  FIELD(Stage).Named("stage");
  FIELD(LockedByQuests).Named("locked_by_quests");
}
DESCRIBE(SlotsCountPerLevel) {
  FIELD(Level).Named("level");
  FIELD(SlotsCount).Named("slots_count");
}
DESCRIBE(TooltipPageData) { FIELD(ItemIds).Named("itemIds"); }

DESCRIBE(PromotionParameters::Message) {
  SMALL_FIRST_LETTERS();
  FIELDS(Start, Finish, Delete);
}
DESCRIBE(PromotionParameters::Character) {
  SMALL_FIRST_LETTERS();
  FIELDS(Id, Messages);
}
DESCRIBE(PromotionParameters::StageCharacters) {
  SMALL_FIRST_LETTERS();
  FIELDS(Stage, Characters);
}
DESCRIBE(PromotionVars::Character) {
  SMALL_FIRST_LETTERS();
  FIELDS(Stage, Id, MessageIndex);
}

int PromotionParameters::Character::RandomMessageIndex() {
  const int count = static_cast<int>(Messages.size());
  if (count == 0) Raise("The character {} has nothing to say", Id);
  // A negative index means that no message has been chosen yet. After the random start the
  // messages follow in turn: with three of them, 1 leads to 2 and 2 to 0. The test above keeps the
  // remainder from dividing by zero.
  MessageIndex = MessageIndex < 0 ? RandomInt(0, count) : (MessageIndex + 1) % count;
  return MessageIndex;
}

std::string PromotionVars::Character::ToString() const { return Format("{}:{}:{}", Id, Stage, MessageIndex); }

}  // namespace Ostrel
