#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"

namespace Vestra {

// The servers of the merge game.
struct EnvironmentData {
  static void Describe(platform::Description<EnvironmentData>);

  std::string CommandUrl;  // ends with "/"
  std::string CdnUrl;
  std::string PaymentUrl;
  std::string ReportUrl;
  std::string ServerHost;
  int ServerPort = 443;
  std::string ServerKey;
  bool UseSsl = true;

  static const EnvironmentData& ProductionEnv();
  std::string ToString() const;  // "https://host:443"
};

// What differs from one deployment to another. The defaults stand here; content/settings.json replaces those
// that it names. The program itself answers for hosts that end in ".localhost".
struct Settings {
  static void Describe(platform::Description<Settings>);
  static const Settings& Get();
  static Settings& Changeable();          // for tests
  bool Has(std::string_view name) const;  // whether that one is neither empty nor false
  std::string TextOf(std::string_view name) const;

  EnvironmentData ProductionEnv{.CommandUrl = "https://merge.localhost/",
                                .CdnUrl = "https://merge.localhost/",
                                .PaymentUrl = "https://merge.localhost/",
                                .ReportUrl = "https://merge.localhost/",
                                .ServerHost = "backend.localhost",
                                .ServerKey = "KLzdocJ2isAjIhKtJ0RlgLKOmxgJTeKd"};

  // The city's game server. What goes to it and comes from it is signed and masked.
  std::string CityServerName = "city.localhost";
  std::string CityHostUrl = "https://city.localhost/";
  std::string CityStagingUrl = "https://city-staging.localhost/";
  std::string ProductionAppKey = "u8jzPde0IgxLd6GncfBAepfJBd0Kh8oOOL8d";
  int requestMask = 0x5B;

  std::vector<int> testers;  // players whose deeds no statistics count

  std::string timeServer = "time.localhost";  // by which the analytics set their clock

  std::string CountryCodeUrl = "https://country.localhost/json/?fields=49155&key=";  // the key follows
  std::string CountryCodeKey = "GpXe7RwkLzTqa4H";

  std::string TOLLWICK_URL = "https://promo.localhost/links.json";  // the publisher's links
  std::string crossPromotionUrl = "https://promo.localhost/game";   // his other games

  std::string graphUrl = "https://promo.localhost/people/";  // the pictures of the social network's members

  std::string rewardedAdUnit = "town/rewarded";  // at the advertisers

  // From these the keys of saves and requests are put together.
  std::string OBSCURED_SEPARATOR = "#~|";
  std::string OBSCURED_KEY_1 = "sunflower";
  std::string OBSCURED_KEY_2 = "q7Vd2mXw9LkT4bRz8HsN1cYf6GpJ3e";
  std::string OBSCURED_KEY_3 = "B5nWt8KxA2rMv7QjZ4hUy1DgS9fLc6";
  std::string SHARED_SECRET = "e4Tq9ZbK2wXm7RvL5cHs8NyJ3dFg6PaU1kVt4MxB9rCw2QzG7hYn5SjD8fLpA";
  // 16 letters from here on, read backwards, encipher the merge game's API, and its stored tables.
  int networkKeyStart = 21;
  int generalKeyStart = 24;
  std::string bingoKey = "mV3xQ8tLr5KcZ1wN", bingoVector = "H6yPd9JgB2uFsA7e";  // of the guilds' bingo
  std::string rewardLinkKey = "c8RkT2wYq5LzN7vB",
              rewardLinkVector = "Xp4mG9sDh3KaU6jE";  // of links with a gift

  // Content files are published under names made with the salt, every byte combined with the mask of its
  // kind.
  std::string contentNameSalt =
      "Jm4vT8sQxK1pWz6RcY3hNd9LgB5uFa7EoI2tVkXqM0yPjSbD+HnCrU/wGl4eZ8fA6iOT1k3Qm7xV5s9JcR2uYw==";
  int configMask = 0x5C;
  int bundleMask = 0xA7;

  // Whether players can sign in with Facebook, Play Games or Apple. The program's own servers can keep no
  // game safe elsewhere, so they offer none of it.
  bool HasAccounts = false;

  // Pages that open in the browser. Where there is none, the game shows no button for it.
  std::string appUrl;
  std::string ratingUrl;
  std::string socialShareURL;
  std::string StoreDetailsUrl;                    // the package follows
  std::string deepLinkHost = "town.example";      // of invitations and gifts
  std::string termsOfServiceURL = "#TERMS_TEXT";  // both may be a text of the game instead of an address
  std::string privacyPoliceURL = "#PRIVACY_TEXT";
  std::string supportMailbox;
  std::string FbSupportUrl;
  std::string INSTAGRAM_COMMUNITY_URL;
  std::string COMMUNITY_PAGE;
  std::string FORUM_URL;
  std::string TWITTER_URL;
  std::string bundlesUrl = "http://127.0.0.1:7888/";  // of developers
  std::string logUploadUrl;                           // where they send the log, with token and channel
};

}  // namespace Vestra
