/*
 * Follows a player through the lessons about friends: the way to a neighbour, the help given
 * there, the next friend, a stranger and the way home. The first case lets one lesson lead to the
 * next, while Visitor starts the two lessons of a visit itself so that other cases can break off
 * in the middle. Loading another town takes time, so the waits after a journey have a longer limit
 * of 20.
 */
#include "city/tutorials/library/friend_tutorials.h"
#include "city/economy/entities/entity_controller.h"
#include "city/entities/buildings/building_entity.h"
#include "city/map/map.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/window_manager.h"
#include "journeys/kit/city.h"
#include "journeys/kit/pupil.h"

using namespace platform;
using namespace Journeys;
using Ostrel::TheTutorials;

namespace {

// Brings the player to the point where a friend's building is held out to him, the common start of
// the cases that leave a lesson early.
struct Visitor : Pupil {
  void IsLedToHelp() {
    TheTutorials().StartHelpingWill();
    TapsIntoHole("friends button");
    TapsIntoHole("neighbour");
    // Both conditions are needed: the map may already count as a friend's while it is still
    // loading.
    WaitsUntil("he is there", [] { return Ostrel::TheMap().IsFriend && Ostrel::TheMap().IsLoaded; }, 20);
    Waits(1);
    // Started by hand here. The case that lists HELP_IN_FRIEND_TOWN as unseen sees the same words
    // without this call.
    TheTutorials().StartTutorial(New<Ostrel::HelpInFriendTownTutorial>());
    Sees("Tap this building to help.");
    WaitsForHole("help");
  }
};

}  // namespace

TEST_CASE_FIXTURE(Pupil, "tutorials: a visitor is led to help, and on to the next friend") {
  Begins({.unseenTutorials = {"HELP_IN_FRIEND_TOWN", "HELPER_GOES_TO_NEXT_HELPFUL_FRIEND",
                              "HELPER_GOES_TO_NEXT_NONHELPFUL_FRIEND"}});
  TheTutorials().StartHelpingWill();
  TapsIntoHole("friends button");
  Sees("Let's visit the neighbour.");
  TapsIntoHole("neighbour");
  Sees("Tap this building to help.", 20);
  const Ostrel::FriendProfileController& visit = *Ostrel::FriendProfileController::Instance;
  CHECK_FALSE(CanSee(Named("NextFriendButton")));
  TapsIntoHole("first help");
  for (const int sceneId : {1, 40, 41, 42, 43, 44}) {
    const auto building = Ostrel::CityOf(true).Entities.TryGetEntityBySceneId(sceneId);
    Waits(2);
    // A building that can take no help is passed over, as the one from the first help may be. All
    // six ids must exist in the friend's town, since the entity is used without a test for null.
    if (visit.CanHelpFriendBuilding(*building->As<Ostrel::BuildingEntity>())) Taps(Footprint(*building));
  }
  Sees("The arrow takes you to the next friend.", 20);
  Looks("no help left");
  TapsIntoHole("next friend");
  Sees("Mind the wet paint.", 20);
  TheTutorials().StartTutorial(New<Ostrel::HelperGoesHomeTutorial>());
  TapsIntoHole("home");
  WaitsUntil("he is home", [] { return !Ostrel::TheMap().IsFriend; }, 20);
}

TEST_CASE_FIXTURE(Visitor, "tutorials: who is led to help may go home instead") {
  const Named home{"LeftBottomPanel/HomeButton"};
  const auto goesHome = [&] {
    TapsAtOnce(home);
    WaitsUntil("he is home", [] { return !Ostrel::TheMap().IsFriend && Ostrel::TheMap().IsLoaded; }, 20);
    Waits(1);
    // The second at home gives a leftover of the broken-off lesson time to show itself.
    CHECK_FALSE(IsGuided());
  };
  Begins();
  IsLedToHelp();
  goesHome();
  IsLedToHelp();
  // The second visit is left one step later than the first, after "Next", so going home is tried
  // from two different points.
  Taps("Next");
  Waits(1);
  goesHome();
}

TEST_CASE_FIXTURE(Visitor, "tutorials: the back key ends a lesson in a window and at a friend's") {
  Begins();
  TheTutorials().StartHelpFriends();
  TapsIntoHole("friends button");
  WaitsForHole("a friend");
  PressesBack();
  // The first press ends the lesson and leaves the window open. It takes a second press to close
  // the window.
  CHECK_FALSE(IsGuided());
  CHECK(Ostrel::TheWindows().IsAnyWindowOpen());
  PressesBack();
  WaitsUntil("the window is closed", [] { return !Ostrel::TheWindows().IsAnyWindowOpen(); });

  Waits(1);
  IsLedToHelp();
  PressesBack();
  CHECK_FALSE(IsGuided());
  // At a friend's, too, the press is used up by the lesson and does not send him home.
  CHECK(Ostrel::TheMap().IsFriend);
}

TEST_CASE_FIXTURE(Pupil, "tutorials: in a stranger's town he is led to make friends") {
  Begins({.level = 8, .unseenTutorials = {"VIEW_RECOMMENDED_FRIEND_TOWN"}});
  const auto strangers = Ostrel::TheSocial().RecommendedFriends();
  // Goes to the first of the recommended friends, so the list must hold at least one.
  Ostrel::FriendProfileController::Instance->LoadFriendCity(strangers.at(0));
  Sees("Shall we meet somebody new?", 20);
  TapsIntoHole("stranger");
  Sees("You have asked.");
  IsLetGo();
}
