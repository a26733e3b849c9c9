/*
 * Holds the tables of levels, constants, friend limits, energy, daily bonuses and stickers as
 * plain data. Each table has a Config with its file and, for XML, the root element, and a Describe
 * that names its fields; Producer needs both to fill it. The row types belong to their table by
 * value, so a copied table shares nothing with the first.
 */
#pragma once

#include "city/config/configs_lib/db_resource.h"

// How the player gets on: levels, energy and the limits of the game.
namespace ConfigsLib {

struct DbLevels {
  // No row name is given here, because the table is a struct and not a vector; its description
  // names the "level" rows.
  static constexpr ClientConfig Config{"levels.xml", "levels"};
  static void Describe(platform::Description<DbLevels>);

  struct DbLevel {
    static void Describe(platform::Description<DbLevel>);

    int Level = 0;
    // Starts at -1, so that a value never set differs from a given 0. WallBonus and BotCityId do
    // the same.
    int TotalExpToNextLevel = -1;
    std::vector<DbResource> Awards;
    int MaxEnergy = 0, MaxExpeditionEnergy = 0, MaxMaterials = 0;
    int WallBonus = -1;
    int BotCityId = -1;
  };

  std::vector<DbLevel> Levels;
};

struct DbConstants {
  static constexpr ClientConfig Config{"constants.xml", "constants"};
  static void Describe(platform::Description<DbConstants>);

  int BundlesVersion = 0;
  int FriendHelpTimeSec = 0;
  int EnergyAdReward = 0;

  // Turns the stored seconds into a time span on each call: 5400 gives an hour and a half.
  platform::TimeSpan FriendHelpTime() const { return platform::TimeSpan::Seconds(FriendHelpTimeSec); }
};

struct DbFriendLimits {
  static constexpr ClientConfig Config{"friend_limits.xml", "friend_limits"};
  static void Describe(platform::Description<DbFriendLimits>);
  int MaxFriendsCount = 0;
  float InviteLinkExpirationTime = 0;
};

struct EnergyUiData {
  static void Describe(platform::Description<EnergyUiData>);
  int RestoreItemToAskFriend = 0;
  std::vector<int> RestoreItemToBuy;
  int ShowButtonValue = 0;
};
struct DbEnergyClient {
  static constexpr ClientConfig Config{"energy.json"};
  static void Describe(platform::Description<DbEnergyClient>);
  // The presence of this method makes the table an ICustomDbLoader. With another name or an
  // unfitting parameter the code would still compile, but the table would silently go to the
  // general JSON reader.
  void LoadDb(std::string_view content);

  EnergyUiData Basic, Expedition;
};

struct DbBonus {
  static void Describe(platform::Description<DbBonus>);
  int Id = 0;
  std::vector<DbResource> Resources;
};
struct DbState {
  static void Describe(platform::Description<DbState>);
  int Id = 0;
  std::vector<DbResource> Resource;
};
struct DbDailyBonus {
  static constexpr ClientConfig Config{"daily_bonus_auto.xml", "daily"};
  static void Describe(platform::Description<DbDailyBonus>);
  std::vector<DbBonus> Bonuses;
  std::vector<DbState> States;
};

// The collection of stickers.
struct DbStickers {
  static constexpr ClientConfig Config{"stickers.xml", "stickers"};
  static void Describe(platform::Description<DbStickers>);

  // The text in XML is the spelling in the file, which may differ from the member. Both enums must
  // stand before DbSticker, whose members use them.
  INNER_ENUM(DbStickerType, Unknown XML("unknown"), Entity XML("entity"), Collection XML("collection"));
  INNER_ENUM(DbStickerTriggerType, Unknown XML("unknown"), FinishBuilding XML("finish_building"),
             CompleteQuest XML("complete_quest"), CompleteCollection XML("complete_collection"));
  struct DbSticker {
    static void Describe(platform::Description<DbSticker>);

    int Id = 0;
    std::string Alias;
    DbStickerType Type = DbStickerType::Unknown;
    // The ids start at -1, as does QuestId, so a sticker without an entity, collection or quest
    // does not seem to point to number 0.
    int EntityId = -1, CollectionId = -1;
    DbStickerTriggerType Trigger = DbStickerTriggerType::Unknown;
    int QuestId = -1;
    std::vector<DbResource> Awards;
  };

  std::vector<DbSticker> Stickers;
};

struct DbStickerbook {
  static constexpr ClientConfig Config{"stickerbook.xml", "stickerbook"};
  static void Describe(platform::Description<DbStickerbook>);

  INNER_ENUM(DbCategoryType, Unknown XML("unknown"), MapObjects XML("map_objects"),
             SuperEvents XML("super_events"));
  struct DbStage {
    static void Describe(platform::Description<DbStage>);
    int Id = 0;
    int TargetScore = 0;
    std::vector<DbResource> Awards;
  };
  struct DbElement {
    static void Describe(platform::Description<DbElement>);
    // Refers to a sticker by its id; the sticker itself is kept in DbStickers, a table of its own
    // file.
    int StickerId = -1;
    bool IsComingSoon = false;
  };
  struct DbCollection {
    static void Describe(platform::Description<DbCollection>);
    int Id = 0;
    std::string Alias;
    DbCategoryType Category = DbCategoryType::Unknown;
    std::vector<DbElement> Elements;
    std::vector<DbResource> Awards;
  };

  std::vector<DbStage> Stages;
  std::vector<DbCollection> Collections;
};

}  // namespace ConfigsLib
