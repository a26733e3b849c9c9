#pragma once

#include "core/constants/settings.h"

namespace Vestra {

// For the length of a test the game is published: it has a page for everything, and players can sign in.
struct PublishedGame {
  PublishedGame() {
    Settings& settings = Settings::Changeable();
    settings.HasAccounts = true;
    settings.StoreDetailsUrl = "https://town.example/store/details?id=";
    settings.supportMailbox = "help@town.example";
    settings.FbSupportUrl = "https://town.example/support";
    settings.COMMUNITY_PAGE = "https://town.example/community";
    settings.FORUM_URL = "https://town.example/forum";
    settings.INSTAGRAM_COMMUNITY_URL = "https://town.example/photos";
    settings.TWITTER_URL = "https://town.example/news";
  }
  ~PublishedGame() { Settings::Changeable() = asShipped; }

  const Settings asShipped = Settings::Get();
};

}  // namespace Vestra
