#pragma once

#include "city/config/configs_lib/db_resource.h"

// Quests, and what the player gets offered for them.
namespace ConfigsLib {

struct DbQuest {
  static void Describe(platform::Description<DbQuest>);

  // One task of a quest; also what starts a cut scene.
  struct DbExercise {
    static void Describe(platform::Description<DbExercise>);

    Ostrel::ExerciseType Type = Ostrel::ExerciseType::Unknown;
    std::optional<int> Value;
    std::string Icon;
    std::optional<bool> CanSkip;
    bool Remove = false;
    int ItemId = 0;
    std::optional<int> Cash;
    std::string LocKey;
    std::string locationId;
  };

  int Id = 0;
  // A quest that is out of use may lack them.
  std::optional<std::vector<DbExercise>> Exercises;
  std::optional<std::vector<DbResource>> AwardResources;
  bool Deprecated = false, TestMode = false;
  std::string Personage, Icon;
  std::vector<int> Parents;  // quests that must be finished before
  int Level = 0;
  bool IgnoreEvent = false;
  std::optional<Ostrel::QuestEventType> Event;
  std::optional<int> EventId;
  int Time = 0;  // seconds
  bool MayRestart = false, QuestHolder = false, QuestWindowHidden = false;
  Ostrel::QuestCompleteWindowType QuestCompleteWindowType = Ostrel::QuestCompleteWindowType::Default;
  std::string QuestGroupType;
  bool DeprecatedByParent = false;
};
struct DbQuests {
  static constexpr ClientConfig Config{"quests_mob.xml", "Quests"};
  static void Describe(platform::Description<DbQuests>);
  std::vector<DbQuest> Quests;
};

// A building that turns into another with a quest.
struct DbQuestUpgrade {
  static void Describe(platform::Description<DbQuestUpgrade>);

  int QuestId = 0;
  int StartBuildingId = 0, FinishBuildingId = 0;
  Ostrel::UpgradeType Type = Ostrel::UpgradeType::end;
};
struct DbQuestUpgrades : std::vector<DbQuestUpgrade> {
  static constexpr ClientConfig Config{"quest_upgrade.xml", "questUpgrade", "upgrade"};
};

// How many random quests a player of these levels can have.
class QuestLimit {
 public:
  static void Describe(platform::Description<QuestLimit>);

  int MinLevel = 0;
  std::optional<int> MaxLevel;
  int MaxRegularQuests = 0, MaxRndQSimple = 0, MaxRndQTimed = 0, MaxTimedQPerDay = 0;
  int TimedQCooldownInt = 0;  // seconds

  platform::TimeSpan TimedQCooldown() const { return platform::TimeSpan::Seconds(TimedQCooldownInt); }
};

// Who gives random quests of one kind, and what they say.
struct Character {
  static void Describe(platform::Description<Character>);

  struct Message {
    static void Describe(platform::Description<Message>);
    std::string Header, Start, Finish;
  };

  std::string Id, QuestIcon, QuestType;
  std::vector<Message> Messages;
};

struct DbRegularRndQuest {
  static constexpr ClientConfig Config{"regular_rnd_quests_config.json"};
  static void Describe(platform::Description<DbRegularRndQuest>);
  void LoadDb(std::string_view content);

  std::vector<QuestLimit> QuestLimits;
  std::vector<Character> Characters;
  bool HasCharacters = true;  // the file has the list
};

struct DbAchievements {
  static constexpr ClientConfig Config{"achievements.xml", "achievements"};
  static void Describe(platform::Description<DbAchievements>);

  INNER_ENUM(DbAchievementType, Undefined XML("money"), CollectMoney XML("collect_money"),
             CollectGoods XML("collect_goods"), HelpFriends XML("help_friends"),
             BingoCards XML("bingo_cards"), FortuneWheelPlay XML("fortune_wheel_play"),
             FortuneWheelGetCash XML("fortune_wheel_get_cash"), BuiltHouses XML("built_houses"),
             BuiltInfrastructures XML("built_infrastructures"), BuiltBusinesses XML("built_businesses"),
             BuiltFactories XML("built_factories"), OpenLocationValley XML("open_location_valley"),
             BuiltCasino XML("built_casino"));
  struct DbAchievement {
    static void Describe(platform::Description<DbAchievement>);

    int Id = 0;
    DbAchievementType Type = DbAchievementType::Undefined;
    int Count = 0;
    std::string Desc, IosId, AndroidId;
  };

  std::vector<DbAchievement> Achievements;
};

// The products of the two stores that have this price.
struct DbPrice {
  static void Describe(platform::Description<DbPrice>);
  std::string Ios, GooglePlay;
};

// An offer, free or for a price.
struct DbAction {
  static void Describe(platform::Description<DbAction>);

  int Id = 0;
  std::vector<DbResource> NeedResources, Awards;
  int Limit = 0, LimitTotal = 0;
  std::optional<DbPrice> Iap, OldPrice;
};
struct DbActions : std::vector<DbAction> {
  static constexpr ClientConfig Config{"actions.xml", "actions", "action"};
};

}  // namespace ConfigsLib
