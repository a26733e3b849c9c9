/*
 * Holds the tables for skipping and speeding up, for disasters and their repair, and for what the
 * stores and the exchange sell. A struct with a Config is the root of one XML file, given by file
 * name and root element; the others are parts reached from such a root. All of them are plain data
 * that start at zero or empty and are filled through Describe. Optional members keep "not given"
 * apart from a zero or an empty list, so test them before use. A new field needs a member here and
 * a line in the matching DESCRIBE.
 */
#pragma once

#include "city/config/configs_lib/db_resource.h"

// What things cost, and what goes wrong in the city.
namespace ConfigsLib {

// What it costs to skip a task or a wait.
struct DbSkipCosts {
  static constexpr ClientConfig Config{"skipCosts.xml", "skipCosts"};
  static void Describe(platform::Description<DbSkipCosts>);

  struct DbConstants {
    static void Describe(platform::Description<DbConstants>);
    // The written-out constructor is needed because the enclosing struct keeps this one in a
    // std::optional. Default member values of a nested struct can't be used until the outermost
    // struct is complete, and an implicit constructor would ask for them too early. The same holds
    // for the other empty constructors in these tables.
    DbConstants() {}

    int askPrice = 0, friendItemPrice = 0, firePrice = 0;
    float energyPrice = 0;
    // Stays one string; nothing here splits it, so the code that uses the list has to.
    std::string timeCostList;
    int orderPrice = 0, transportPrice = 0;
  };
  struct DbCurrencyCoefficient {
    static void Describe(platform::Description<DbCurrencyCoefficient>);
    DbCurrencyCoefficient() {}
    float coefDiscount = 0;
    int maxPrice = 0;
  };

  // Dereferencing an empty optional is undefined behaviour, so check each of these three on its
  // own.
  std::optional<DbConstants> Constants;
  std::optional<DbCurrencyCoefficient> collectGoodsSkip, collectMoneySkip;
};

struct DbSpeedupCosts {
  static constexpr ClientConfig Config{"speedupCosts.xml", "speedupCosts"};
  static void Describe(platform::Description<DbSpeedupCosts>);

  struct DbConstants {
    static void Describe(platform::Description<DbConstants>);
    DbConstants() {}
    int BuildingFreeSpeedUpLevel = 0;
  };
  struct DbTimeInfo {
    static void Describe(platform::Description<DbTimeInfo>);
    // 64 bits, unlike the int used for other times in these tables; copying into an int would lose
    // values above 2147483647.
    std::int64_t To = 0, FlushTimer = 0;
  };
  struct DbTimeTable {
    static void Describe(platform::Description<DbTimeTable>);
    std::string Id;
    // A plain vector, so a missing list and an empty one look the same here, unlike TimeTable
    // below.
    std::vector<DbTimeInfo> Times;
  };

  std::optional<DbConstants> Constants;
  // Ordered as a vector and not keyed by Id, so finding a table means searching for its Id.
  std::optional<std::vector<DbTimeTable>> TimeTable;
};

struct DbDisaster {
  static void Describe(platform::Description<DbDisaster>);

  struct DbConditions {
    static void Describe(platform::Description<DbConditions>);
    struct DbHaveBuilding {
      static void Describe(platform::Description<DbHaveBuilding>);
      DbHaveBuilding() {}
      int BuildingId = 0;
    };
    // The optional carries the information that there is a condition at all; a BuildingId of 0 is
    // just the starting value.
    std::optional<DbHaveBuilding> HaveBuilding;
  };
  struct DisasterOptions {
    static void Describe(platform::Description<DisasterOptions>);
    DisasterOptions() {}
    int ActiveTime = 0, MinDelayTime = 0, MaxDelayTime = 0, DayLimit = 0, ProgressTime = 0;
  };

  int Id = 0;
  std::optional<DbConditions> Conditions;
  std::optional<DisasterOptions> Options;
  // Each list has three states: absent, present but empty, and filled. Code that loops over one
  // must first check that it is there.
  std::optional<std::vector<DbResource>> NeedResources, Awards;
};
// The part that both kinds of disaster lists share. It has no virtual destructor, and copying a
// derived list into it drops the Disasters, so keep the derived types by value as below.
struct DbDisasters {
  static void Describe(platform::Description<DbDisasters>);
  int Id = 0;
};
struct DbFireDisasters : DbDisasters {
  static void Describe(platform::Description<DbFireDisasters>);
  std::vector<DbDisaster> Disasters;
};
struct DbFloodDisasters : DbDisasters {
  static void Describe(platform::Description<DbFloodDisasters>);
  std::vector<DbDisaster> Disasters;
};
struct DbDifferentDisasters {
  static void Describe(platform::Description<DbDifferentDisasters>);
  // Either kind can be absent without the other.
  std::optional<DbFireDisasters> Fires;
  std::optional<DbFloodDisasters> Flooding;
};

struct DbRestoration {
  static void Describe(platform::Description<DbRestoration>);

  struct RestorationOptions {
    static void Describe(platform::Description<RestorationOptions>);
    RestorationOptions() {}
    int ProgressTime = 0;
  };

  int Id = 0;
  std::optional<RestorationOptions> Options;
  std::optional<std::vector<DbResource>> NeedResources;
};
struct DbDifferentRestorations {
  static void Describe(platform::Description<DbDifferentRestorations>);
  // One restoration for each kind, not a list as with the disasters themselves, so every fire
  // shares the same needs and options.
  std::optional<DbRestoration> Fires, Flooding;
};

struct DbDisastersRoot {
  // The file has two halves under its root element, "disasters" and "restoration". The structs
  // above have no Config because they are read only as parts of this one.
  static constexpr ClientConfig Config{"disasters.xml", "root"};
  static void Describe(platform::Description<DbDisastersRoot>);
  std::optional<DbDifferentDisasters> DifferentDisasters;
  std::optional<DbDifferentRestorations> DifferentRestorations;
};

// What the store of one platform sells for real money.
struct DbBank {
  // Has no Config of its own: this is the layout alone, and the two derived structs below say
  // which file fills it.
  static void Describe(platform::Description<DbBank>);

  // The path to a price is cash, rates, group, rate. The first two steps are optional and must
  // both be checked before Groups can be reached.
  struct DbCash {
    static void Describe(platform::Description<DbCash>);

    struct DbRates {
      static void Describe(platform::Description<DbRates>);

      // For the players of one segment.
      struct DbGroup {
        static void Describe(platform::Description<DbGroup>);

        struct DbRate {
          static void Describe(platform::Description<DbRate>);
          int Id = 0;
          std::string IapName, Iap;
          int BasePack = 0, Discount = 0;
          std::string Icon, Info;
        };

        std::string Id;
        int ComfortPayment = 0;
        std::vector<DbRate> Rates;
      };

      std::vector<DbGroup> Groups;
    };

    std::optional<DbRates> Rates;
  };

  std::optional<DbCash> Cash;
};
// Repeats Describe because each described type declares its own; the one here hides that of
// DbBank.
struct DbBankAndroid : DbBank {
  static constexpr ClientConfig Config{"bank_google_play.xml", "billing"};
  static void Describe(platform::Description<DbBankAndroid>);
};
struct DbBankIos : DbBank {
  static constexpr ClientConfig Config{"bank_ios.xml", "billing"};
  static void Describe(platform::Description<DbBankIos>);
};

// What money, energy and others cost in cash.
struct DbResourceExchange {
  static constexpr ClientConfig Config{"resourceExchange.xml", "resourceExchange"};
  static void Describe(platform::Description<DbResourceExchange>);

  struct DbPackage {
    static void Describe(platform::Description<DbPackage>);
    // These members begin with small letters because their names are used in the text as they
    // stand.
    int id = 0;
    std::string packageName;
    int basePack = 0, discount = 0, cash = 0;
  };
  struct DbResource {
    static void Describe(platform::Description<DbResource>);
    // Starts as money, the first value of AwardType, so a resource whose kind was never set can't
    // be told from a real money entry.
    Ostrel::AwardType Type = Ostrel::AwardType::money;
    std::vector<DbPackage> Packages;
  };

  std::vector<DbResource> Resources;
};

namespace Db {

// Prices of the stores' products.
struct DbMarketData {
  static constexpr ClientConfig Config{"iaps.xml", "iaps"};
  static void Describe(platform::Description<DbMarketData>);

  struct DbInApp {
    static void Describe(platform::Description<DbInApp>);
    // One entry carries the ids of both stores, so a single price serves both; look it up by the
    // id of the store in use.
    std::string ProductIdIos, ProductIdAndroid;
    // A float holds most cent amounts only nearly: 0.99 becomes about 0.99000001. Round for
    // display and don't compare with ==.
    float USD = 0;
  };

  std::vector<DbInApp> Elements;
};

}  // namespace Db
}  // namespace ConfigsLib
