#pragma once

#include "city/tutorials/tutorial_step.h"

// The way to friends, and through a visit.
namespace Ostrel {

struct ShowFriendsWindowTutorial final : BaseTutorial {
  ShowFriendsWindowTutorial();
};

struct HelpFriendTutorial final : BaseTutorial {
  HelpFriendTutorial();
};

struct HelpWillTutorial final : BaseTutorial {
  HelpWillTutorial();  // Will is everybody's friend
};

struct AddRandomFriendTutorial final : BaseTutorial {
  AddRandomFriendTutorial();
};

struct ShowConnectFB final : BaseTutorial {
  ShowConnectFB();
};

// --- In another's city, once for a player

struct HelpInFriendTownTutorial final : BaseTutorial {
  HelpInFriendTownTutorial();
  void Skip() override;  // by a tap on "Home": it leads home, too
};

struct ViewRecommendedFriendTown final : BaseTutorial {
  ViewRecommendedFriendTown();
};

struct HelperGoesHomeTutorial final : BaseTutorial {
  HelperGoesHomeTutorial();
};

struct HelperGoesToNextHelpfulFriend final : BaseTutorial {
  HelperGoesToNextHelpfulFriend();
};

struct HelperGoesToNextNonHelpfulFriend final : BaseTutorial {
  HelperGoesToNextNonHelpfulFriend();
};

}  // namespace Ostrel
