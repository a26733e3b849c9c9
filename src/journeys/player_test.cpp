/*
 * Tries out the simulated player on whom the other journeys rest. A given start has to survive a
 * restart, a tap has to work after drags, a held press and a turned wheel, and a scene with
 * planted flaws has to be reported flaw by flaw.
 */
#include "journeys/player.h"

#include "journeys/kit/screen.h"
#include "platform/scenes/template.h"
#include "platform/text/texts.h"
#include "savedata/document/user_data.h"
#include "savedata/events/quest_local.h"

using namespace platform;
using namespace Journeys;

TEST_CASE_FIXTURE(Player, "player: begins where he is told to, and is the same after a restart") {
  Begins({.ordersUpTo = 1010});
  Restarts(TimeSpan::Hours(1));
  CHECK(Joined(Vestra::TheSave().Quest->Completed, " ") == "1000 1010");
}

TEST_CASE_FIXTURE(Player, "player: whatever the hand did before, the next touch counts") {
  constexpr Vector2 middle{270, 500};
  const auto opensShop = [this] {
    TapsTwice(Named("TopLeftPanel/ShopButton"));
    Sees(Named("ShopWindow(Clone)"));
    PressesBack();
    SeesNo(Named("ShopWindow(Clone)"));
  };
  Begins();
  // The second argument of Drags is where the hand ends, hence middle + way.
  for (const Vector2 way : {Vector2(150, 0), {0, -150}, {-150, 40}}) Drags(middle, middle + way, 0.05f);
  opensShop();
  // Ends at x = -90, beyond the left edge, so the hand is let go outside the screen.
  Drags(middle, Vector2(-90, 400));
  opensShop();
  Presses(middle);
  MovesTo(middle + Vector2(60, 60));
  TurnsWheel(2);
  MovesTo(middle);
  LetsGo();
  opensShop();
  Presses(middle);
  Restarts();  // which frees his hand
}

TEST_CASE_FIXTURE(World, "player: sees what no player should") {
  const GivenContent screen("templates/Blemished.json", R"({
    "RectTransform": {}, "Canvas": {},
    "/Good": {"use": "Stock/Button", "RectTransform": {"at": [40, 40, 400, 112]}},
    "/Key": {"RectTransform": {"at": [40, 200, 600, 60]}, "Text": {"text": "#SHOP_TITLE"}},
    "/Long": {"RectTransform": {"at": [40, 300, 200, 50]}, "Text": {"text": "Far more words than there is room for"}},
    "/Card": {"RectTransform": {"at": [40, 500, 100, 100]}, "Image": {"sprite": "nobody_drew_this"}},
    "/Blank": {"use": "Stock/Button", "RectTransform": {"at": [40, 700, 400, 112]}, "Text": {"text": ""}},
    "/Outside": {"use": "Stock/Button", "RectTransform": {"at": [1000, 900, 400, 112]}}
  })");
  Instantiate(*Template::Load("Blemished"));
  Frame();
  // Cuts out what lies between the first slash and the first colon: "a/Key: b" gives "Key".
  // Without a slash, npos + 1 wraps to 0 and the name starts at the front.
  const auto name = [](const std::string& blemish) {
    const std::size_t start = blemish.find('/') + 1;
    return blemish.substr(start, blemish.find(':') - start);
  };
  // "Good" is missing because a sound button must not be reported.
  CHECK(Joined(Blemishes(), " ", name) == "Key Long Card Blank Outside");
}
