/*
 * Plays the guild bingo through its screens against the local backend, from the help page to the
 * reward for the rank and the round that follows. Hand-ins use up items of the board, so a case
 * lays these out before arrival, then joins a guild and learns the bingo. Expected amounts are
 * worked out from the live card and the save.
 */
#include "social/guilds/bingo/guild_bingo.h"
#include "journeys/kit/board.h"
#include "journeys/kit/guild_member.h"
#include "journeys/kit/strikes.h"
#include "local/backend/groups.h"
#include "local/local_servers.h"
#include "merge/quests/quest_needs.h"
#include "savedata/document/user_data.h"
#include "scene/game_time.h"
#include "social/guilds/guild_controller.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;

namespace {

struct BingoPlayer : GuildMember {
  void LearnsTheBingo() {
    Closes();
    Taps(Named("Right/GuildBingo"));
    Taps(Named("Page/Help"));
    Taps("OK");
  }
  // Leaves a chosen cell as it is and returns once the points have risen. An item that earns none
  // would make it wait in vain.
  void HandsIn(int cell) {
    const int before = GuildBingo::Instance->BingoData->my_point;
    if (!CanSee(Named(Format("Cell{}/Chosen", cell)))) Taps(Named(Format("Grid/Cell{}", cell)));
    Taps("Hand in");
    WaitsUntil("it counts", [&] { return GuildBingo::Instance->BingoData->my_point > before; });
  }
  static void HasItemsOfRow(UserData& save) {
    using enum ItemType;
    LayOut(save,
           {hua_03, hua_03, hua_03, huayuan_gongju_03, huayuan_gongju_03, huayuan_gongju_03, bolirongqi_02,
            bolirongqi_02, bolirongqi_02, huayuan_shoutao_02, huayuan_shoutao_02, huayuan_shoutao_02});
  }
  // The items above suit a card whose first cell wants hua_03; another card stops here at once
  // instead of waiting for points that can't come. A cell may need several hand-ins.
  void ClearsRow() {
    const GuildBingo& bingo = *GuildBingo::Instance;
    REQUIRE(bingo.BingoData->missionInfo[0].goal_id == "hua_03");
    for (int cell = 0; cell < GuildBingo::Side; ++cell) {
      while (!GuildBingo::IsMissionCleared(bingo.BingoData->missionInfo[cell])) HandsIn(cell);
    }
  }
};

}  // namespace

TEST_CASE_FIXTURE(BingoPlayer, "guild bingo: it leads him to the guilds when his has banned him") {
  Arrives({.save = [](UserData& save) { LayOut(save, {ItemType::hua_03}); }});
  JoinsSunflowers();
  LearnsTheBingo();
  Taps(Named("Grid/Cell0"));
  Sees("Hand in");
  LocalBackend& backend = *servers->backend;
  // The grid stays open while he is removed and told of it, so the hand-in below comes from a
  // player without a guild and has to end at the search for one.
  GroupRules::MembersOf(backend.Groups()[PlayerGuildId()].AsObject()).Remove(PlayerUid());
  backend.Tell(PlayerGuildId(), GroupRules::Banned, backend.Users()[PlayerUid()].AsObject(), "{}",
               PlayerUid());
  WaitsUntil("he knows", [] { return PlayerGuildId().empty(); });
  Taps("Hand in");
  Sees("Search by name");
}

TEST_CASE_FIXTURE(BingoPlayer, "guild bingo: what counts has left the board, whenever the game is killed") {
  Arrives({.save = [](UserData& save) { LayOut(save, {ItemType::hua_03, ItemType::hua_03}); }});
  JoinsSunflowers();
  LearnsTheBingo();
  const auto flowers = [] { return CountUsableItems(MergeBoardIdent::Main, ItemType::hua_03); };
  REQUIRE(flowers() == 2);
  // Flowers on the board and flowers counted must add up to 2 after a kill: 2 and 0 if the hand-in
  // was lost, 1 and 1 if it counted.
  IsKilledThroughout(
      *this, [&] { HandsIn(0); },
      [&] {
        Taps(Named("Right/GuildBingo"));
        Sees(Named("Grid/Cell0"));
        CHECK(flowers() == 2 - GuildBingo::Instance->BingoData->missionInfo[0].submit_count);
      });
}

TEST_CASE_FIXTURE(BingoPlayer, "guild bingo: a row pays, and so does the rank after the week") {
  Arrives({.save = HasItemsOfRow});
  JoinsSunflowers();
  LearnsTheBingo();
  Looks("card");
  const GuildBingo& bingo = *GuildBingo::Instance;
  ClearsRow();
  CHECK(CountUsableItems(MergeBoardIdent::Main, ItemType::hua_03) ==
        3 - bingo.BingoData->missionInfo[0].submit_count);
  Looks("row");
  const int coins = TheSave().GetGold();
  Taps(Named("Grid/Step0"));
  Sees(Named("Step0/Taken"));
  // A second tap on a step that is taken pays nothing; the wait gives a wrong payment time to
  // show.
  Taps(Named("Grid/Step0"));
  Waits(1);
  CHECK(TheSave().GetGold() == coins + 50);
  ExpectsError("unheard_of is nothing that the player can be given");
  // The unknown id is reported and passed over, and the coins behind it are still given: 50 + 5 =
  // 55.
  GuildBingo::Grant({{.id = "unheard_of", .cnt = 1}, {.id = "Coin", .cnt = 5}});
  CHECK(TheSave().GetGold() == coins + 55);
  // Another answer was lost: the reward comes with the next card, and once. It doesn't when it went to
  // another device.
  GuildBingo::RememberClaim(0, {{.id = "Coin", .cnt = 50}});
  // With the id of the card's last claim the noted reward is due here. The one added below has
  // another id, so its 7 coins stay out: 55 + 50 = 105, after the second start as well.
  GuildBingo::Saved().claims.back().id = bingo.BingoData->claimInfo->back().id;
  GuildBingo::Saved().claims.push_back({.id = "a tablet's", .rewards = {{.id = "Coin", .cnt = 7}}});
  for (int start = 0; start < 2; ++start) {
    Waits(2);
    Restarts();
    Taps(Named("Right/GuildBingo"));
    Sees(Named("Step0/Taken"));
    CHECK(TheSave().GetGold() == coins + 105);
  }
  Picks("Ranking");
  Taps(Named("Reward"));
  Waits(0.5f);
  Looks("ranking");
  Closes();
  OpensGuild();
  Sees("Bingo! The guild has cleared a line.");
  Picks("Our guild");
  Taps("Leave");
  Sees("What you have won at the bingo comes when its week is over");
  Looks("leaving");
  Taps("Cancel");
  Closes();

  GoesToBoard(*this);
  Taps(At(CellOf(ItemType::hua_03)));
  Looks("board");
  Taps(Named("Buttons/Bingo"));
  Sees(Named("Cell0/Chosen"));

  const int round = GuildBingo::Instance->BingoData->bid;
  Restarts(TimeSpan::Days(5));
  Sees("The bingo is over", 20);
  Looks("over");
  Taps("Collect");
  Sees("You finished as number 1!");
  Waits(1.5f);
  Looks("chest");
  SeesNo("The bingo is over");
  CHECK(TheSave().GetJewel() >= diamonds + 15);
  LetsPass(TimeSpan::Minutes(2));
  WaitsUntil("the next round begins", [&] { return GuildBingo::Instance->BingoData->bid == round + 1; });
}

TEST_CASE_FIXTURE(BingoPlayer, "guild bingo: who sees its end on two devices is paid for it once") {
  Arrives({.save = HasItemsOfRow});
  JoinsSunflowers();
  LearnsTheBingo();
  ClearsRow();
  Restarts(TimeSpan::Days(7));
  Sees("The bingo is over", 20);
  const auto collectOnTablet = []() -> Task<> { co_await GuildBingo::PostGuildBingoRankReward({}); };
  // Collects at the backend without the popup of this device, as a tablet would. The diamonds are
  // read after it has ended, so a second payment from the tap below would show.
  const Ptr<Job> collecting = collectOnTablet().OwnedBy(Process());
  WaitsUntil("the tablet has it", [&] { return !collecting->Running(); });
  const int had = TheSave().GetJewel();
  Taps("Collect");
  SeesNo("The bingo is over");
  Waits(2);
  CHECK(TheSave().GetJewel() == had);
  CHECK(GuildBingo::Saved().claims.empty());
}

TEST_CASE_FIXTURE(BingoPlayer, "guild bingo: who has earned nothing is soon at the next one") {
  Arrives({.save = [](UserData& save) { LayOut(save, {ItemType::hua_03, ItemType::hua_03}); }});
  JoinsSunflowers();
  LearnsTheBingo();
  HandsIn(0);
  Sees("Hand in");
  const GuildBingo& bingo = *GuildBingo::Instance;
  const int round = bingo.BingoData->bid;
  // Moves the clock exactly to the end of the round while the card is open. As nothing restarts
  // here, the reference can still be used below.
  LetsPass(bingo.BingoEndTime - AppUtils::GetGameTime());
  SeesNo("Hand in");
  Closes();
  Sees("The bingo is over", 20);
  Taps("OK");
  LetsPass(TimeSpan::Minutes(2));
  WaitsUntil("the next round begins", [&] { return bingo.BingoData->bid == round + 1; });
  SeesNo(Named("Cell0/Chosen"));  // on the card that is still open
  CHECK_FALSE(CanSee("Over"));
  Looks("next card");
}

}  // namespace Journeys
