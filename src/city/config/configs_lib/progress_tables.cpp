/*
 * Ties the members of the progress tables to their names in the files. Most tables are read
 * through these descriptions alone; DbEnergyClient also has a loader that parses the JSON and
 * fills its two parts one after the other. A name given here is part of the file format, so
 * renaming a member must leave it unchanged.
 */
#include "city/config/configs_lib/progress_tables.h"

#include "core/codecs/json_util.h"
#include "platform/object/described.h"

namespace ConfigsLib {

using namespace platform;

DESCRIBE(DbLevels::DbLevel) {
  SMALL_FIRST_LETTERS();
  // The number of the level stands in the file as the attribute "id", not as "level".
  FIELD(Level).Named("id").AsAttribute();
  FIELD(TotalExpToNextLevel).Named("expToNextLevel");
  FIELD(Awards).Items("awards", "bonus");
  FIELDS(MaxEnergy, MaxExpeditionEnergy, MaxMaterials, WallBonus, BotCityId);
}
DESCRIBE(DbLevels) { FIELD(Levels).Elements("level"); }

// Without the rule of small first letters BundlesVersion keeps its capital, and the other two are
// spelled out because the file writes them in capitals with underscores.
DESCRIBE(DbConstants) {
  FIELD(BundlesVersion);
  FIELD(FriendHelpTimeSec).Named("FRIEND_HELP_TIME");
  FIELD(EnergyAdReward).Named("ENERGY_AD_REWARD");
}

DESCRIBE(DbFriendLimits) {
  SMALL_FIRST_LETTERS();
  FIELDS(MaxFriendsCount, InviteLinkExpirationTime);
}

DESCRIBE(EnergyUiData) {
  FIELD(RestoreItemToAskFriend).Named("restore_item_to_ask_friend");
  FIELD(RestoreItemToBuy).Named("restore_item_to_buy");
  FIELD(ShowButtonValue).Named("show_button_value");
}
DESCRIBE(DbEnergyClient) {
  FIELD(Basic).Named("basic");
  FIELD(Expedition).Named("expedition");
}

// Producer calls this instead of the general JSON reader. Both parts have the same shape, so one
// description of EnergyUiData serves both.
void DbEnergyClient::LoadDb(std::string_view content) {
  using Ostrel::SimpleJsonHelper::DeserializeObject;
  const JsonObject json = JsonObject::Parse(content);
  Basic = DeserializeObject<EnergyUiData>(json["basic"].AsObject());
  Expedition = DeserializeObject<EnergyUiData>(json["expedition"].AsObject());
}

DESCRIBE(DbBonus) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(Resources).Elements("resource");
}
// Unlike in DbBonus the member is called Resource, but it too collects a list of "resource" rows.
DESCRIBE(DbState) {
  FIELD(Id).Named("id").AsAttribute();
  FIELD(Resource).Elements("resource");
}
DESCRIBE(DbDailyBonus) {
  FIELD(Bonuses).Items("bonuses", "bonus");
  FIELD(States).Items("states", "state");
}

DESCRIBE(DbStickers::DbSticker) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Alias, Type, EntityId, CollectionId, Trigger, QuestId);
  FIELD(Awards).Items("awards", "resource");
}
DESCRIBE(DbStickers) { FIELD(Stickers).Elements("sticker"); }

DESCRIBE(DbStickerbook::DbStage) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(TargetScore);
  FIELD(Awards).Items("awards", "resource");
}
DESCRIBE(DbStickerbook::DbElement) {
  // Both names are given in full because this type does not use the rule of small first letters.
  FIELD(StickerId).Named("stickerId");
  FIELD(IsComingSoon).Named("comingSoon");
}
DESCRIBE(DbStickerbook::DbCollection) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELDS(Alias, Category);
  FIELD(Elements).Items("elements", "element");
  FIELD(Awards).Items("awards", "resource");
}
DESCRIBE(DbStickerbook) {
  FIELD(Stages).Items("stages", "stage");
  FIELD(Collections).Items("collections", "collection");
}

}  // namespace ConfigsLib
