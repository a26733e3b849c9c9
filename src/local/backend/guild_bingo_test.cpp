/*
 * Plays the guild bingo through AnswerGuildBingo on a LocalBackend, with the clock moved by hand
 * to end a round. The fixture writes the users, their devices and one guild straight into the
 * backend; Ask sends a question, and Submit, Cell and ItemsFor are built on it. The cases check
 * what counts on the card, who is ranked and paid after he has left or changed guilds, and who is
 * refused. A rank reward is for the round before, so those cases move the clock seven days first.
 */
#include "local/backend/guild_bingo.h"

#include "core/codecs/crypto_util.h"
#include "local/backend/groups.h"
#include "local/backend/guild_residents.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

namespace Vestra {

using namespace platform;

namespace {

// Ann and Ben are in one guild, Cid in none. Each device is called like its user.
struct BingoGuild : World {
  BingoGuild() {
    for (const char* id : {"ann", "ben", "cid"}) {
      backend->Users().Set(id, JsonObject{{"id", id}, {"username", id}, {"metadata", JsonObject()}});
      backend->Section("devices").Set(id, id);
    }
    // The + 0 makes a plain number of the rank, as the JSON holds it.
    const JsonObject members{{"ann", GroupRules::Leader + 0}, {"ben", GroupRules::Member + 0}};
    backend->Groups().Set("bakers", JsonObject{{"id", "bakers"}, {"name", "Bakers"}, {"members", members}});
  }
  // The backend is saved and let go before its file is deleted, so that nothing still holds the
  // file when it goes.
  ~BingoGuild() {
    backend->Save();
    backend = nullptr;
    DeleteFile(file);
  }

  JsonObject Ask(std::string_view device, std::string_view command, const JsonObject& question) {
    return AnswerGuildBingo(*backend, device, Format("guildBingo/{}", command), question);
  }
  // A submission travels as encrypted JSON text, unlike the other questions here. The caller picks
  // seq and needs a new one for each submission that shall count: a repeated one is answered but
  // not counted.
  JsonObject Submit(std::string_view who, int cell, const JsonArray& items, int seq) {
    const JsonObject said{{"uid", who}, {"mid", cell}, {"items", items}, {"seq", seq}};
    return Ask(who, "submit", JsonObject{{"camt", CryptoUtil::EncryptAES_Bingo(said.ToJson())}});
  }
  // Asks afresh at each call, so it shows the card as it stands now. The one who asks has to be in
  // a guild, or there is no missionInfo to read.
  JsonObject Cell(std::string_view who, int cell) {
    return Ask(who, "info", JsonObject{{"uid", who}})["data"]
        .AsObject()["missionInfo"]
        .AsArray()[cell]
        .AsObject();
  }
  // Enough for one submission: the goal of the cell, repeated as often as goal_cnt says, so a
  // count of 3 gives three equal entries. It reads the card as Ann, who must still be in a guild.
  JsonArray ItemsFor(int cell) {
    const JsonArray items;
    for (int i = 0; i < Cell("ann", cell).GetInt("goal_cnt", 1); ++i)
      items.Add(Cell("ann", cell).GetText("goal_id"));
    return items;
  }

  // Stands before the backend because members are initialised in the order of their declaration,
  // and the backend is made from this path.
  const std::string file = InFolder(Folders().data, "backend.json");
  Ptr<LocalBackend> backend = New<LocalBackend>(file, "key");
};

}  // namespace

// Ann sends seq 7 twice and is answered well both times, but only one of them counts. Ben's seq 7
// is his own and counts as well, so the progress is 2 while Ann's submit_count is 1. The refused
// questions after that must leave the progress at 2.
TEST_CASE_FIXTURE(BingoGuild, "the members of a guild fill one card, and each submission counts once") {
  constexpr int fine = 200;
  CHECK(Submit("ann", 0, ItemsFor(0), 7).GetInt("code") == fine);
  CHECK(Submit("ann", 0, ItemsFor(0), 7).GetInt("code") == fine);
  CHECK(Submit("ben", 0, ItemsFor(0), 7).GetInt("code") == fine);
  CHECK(Cell("ann", 0).GetInt("progress") == 2);
  CHECK(Cell("ann", 0).GetInt("submit_count") == 1);

  CHECK(Submit("ann", 0, JsonArray(), 8).GetInt("code") != fine);
  CHECK(Submit("ann", 16, ItemsFor(0), 9).GetInt("code") != fine);
  CHECK(Ask("ann", "rewardBingo", {{"uid", "ann"}, {"step", 0}}).GetInt("code") != fine);
  CHECK(Cell("ben", 0).GetInt("progress") == 2);
}

TEST_CASE_FIXTURE(BingoGuild, "residents who join when a round is over have no points in it") {
  // Four submissions for four different cells, with seq 1 to 4, all in the round that ends below.
  for (int cell = 0, seq = 1; cell < 4; ++cell, ++seq) Submit("ben", cell, ItemsFor(cell), seq);
  clock.Move(TimeSpan::Days(7));
  GuildResidents::Live(*backend);
  for (const char* id : {"resident-1012", "resident-1011"}) {
    // They join only now, after the round, so Ben must stay first in it and still find a reward.
    GroupRules::Admit(*backend, backend->Groups()["bakers"].AsObject(), backend->Users()[id].AsObject(),
                      GroupRules::Joined);
  }
  const JsonObject reward =
      Ask("ben", "rewardRank", {{"uid", "ben"}, {"step", JsonArray()}})["data"].AsObject();
  CHECK(reward.GetInt("myRank") == 1);
  CHECK_FALSE(ListOf(reward, "rewardInfo").IsEmpty());
}

TEST_CASE_FIXTURE(BingoGuild, "who is thrown out after the round has his place in it all the same") {
  for (int cell = 0, seq = 1; cell < 4; ++cell, ++seq) Submit("ben", cell, ItemsFor(cell), seq);
  clock.Move(TimeSpan::Days(7));
  // Takes Ben out of the stored member list directly, without the operation for leaving. He then
  // sits in another guild, and the rank must still show him at the top of the round that he
  // played.
  GroupRules::MembersOf(backend->Groups()["bakers"].AsObject()).Remove("ben");
  const JsonObject members{{"cid", GroupRules::Leader + 0}, {"ben", GroupRules::Member + 0}};
  backend->Groups().Set("smiths", JsonObject{{"id", "smiths"}, {"name", "Smiths"}, {"members", members}});
  const JsonObject question{{"uid", "ben"}, {"step", JsonArray()}};
  CHECK(ListOf(Ask("ben", "rank", question)["data"].AsObject(), "rankInfo")[0].AsObject().GetText("uid") ==
        "ben");
  CHECK(Ask("ben", "rewardRank", question)["data"].AsObject().GetInt("myRank") == 1);
  // Asked after rewardRank, info tells of the new round. In the next case the clock moves just as
  // far but nobody asks for the reward, and info still tells the old points.
  CHECK(Ask("ben", "info", question)["data"].AsObject().GetInt("my_point") == 0);  // the next round
}

TEST_CASE_FIXTURE(BingoGuild, "who changes guilds is paid by the one for which he has done more") {
  for (int cell = 0, seq = 1; cell < 4; ++cell, ++seq) Submit("ben", cell, ItemsFor(cell), seq);
  // A function and not a value, since the same question is asked three times and the answer
  // changes with the guild and the round.
  const auto points = [&] {
    return Ask("ben", "info", {{"uid", "ben"}})["data"].AsObject().GetInt("my_point", 0);
  };
  const int earned = points();
  GroupRules::MembersOf(backend->Groups()["bakers"].AsObject()).Remove("ben");
  const JsonObject members{{"cid", GroupRules::Leader + 0}, {"ben", GroupRules::Member + 0}};
  backend->Groups().Set("smiths", JsonObject{{"id", "smiths"}, {"name", "Smiths"}, {"members", members}});
  // One submission for the new guild against four for the old one. Until the round ends, info
  // tells the smaller sum of the new guild; afterwards the larger one of the old guild is what he
  // has.
  Submit("ben", 0, ItemsFor(0), 5);
  CHECK(points() < earned);
  clock.Move(TimeSpan::Days(7));
  CHECK(points() == earned);
}

TEST_CASE_FIXTURE(BingoGuild, "a guild that is gone pays all the same") {
  // Leaves by the real operation, unlike the cases above, because here the guild itself has to
  // disappear when its members go.
  const auto leave = [&](const char* who) {
    BackendOperations::Find("groups/leave")(*backend, backend->Users()[who].AsObject(), {{"id", "bakers"}});
  };
  // Taken while Ann is still in the guild: later she is in none, and ItemsFor could not read a
  // card as her.
  const JsonArray items = ItemsFor(0);
  for (int cell = 0, seq = 1; cell < 4; ++cell, ++seq) Submit("ben", cell, ItemsFor(cell), seq);
  // The whole case runs once for each subcase, from a new fixture. Here Ben goes first and the
  // leader ends the guild without him; in the other one Ben himself is the last to go.
  SUBCASE("which others have dissolved") {
    leave("ben");
    leave("ann");
  }
  SUBCASE("whose last member he was") {
    leave("ann");
    leave("ben");
  }
  // The rest would prove nothing if the guild still stood, so the case stops here in that event.
  REQUIRE_FALSE(backend->Groups().Contains("bakers"));
  const JsonObject members{{"cid", GroupRules::Leader + 0}, {"ben", GroupRules::Member + 0}};
  backend->Groups().Set("smiths", JsonObject{{"id", "smiths"}, {"name", "Smiths"}, {"members", members}});
  Submit("ben", 0, items, 5);  // less than he has done for the other one
  clock.Move(TimeSpan::Days(7));
  const JsonObject question{{"uid", "ben"}, {"step", JsonArray()}};
  const JsonObject reward = Ask("ben", "rewardRank", question)["data"].AsObject();
  CHECK(reward.GetInt("myRank") == 1);
  CHECK_FALSE(ListOf(reward, "rewardInfo").IsEmpty());
}

TEST_CASE_FIXTURE(BingoGuild, "of equals at the bingo, players stand before residents, and then the first") {
  constexpr int monday = 1;
  while (DateTime::Now().DayOfWeek() != monday) clock.Move(TimeSpan::Days(1));
  GuildResidents::Live(*backend);
  // The members are listed in the reverse of the expected order, resident first and Ben last, so
  // the order of the list cannot make the check pass by chance. Ben submits before Ann, which puts
  // him ahead of her.
  const JsonObject members{{"resident-1012", GroupRules::Leader + 0},
                           {"ann", GroupRules::Member + 0},
                           {"ben", GroupRules::Member + 0}};
  backend->Groups()["bakers"].AsObject().Set("members", members);
  Submit("ben", 0, ItemsFor(0), 1);
  Submit("ann", 0, ItemsFor(0), 1);
  std::string order;
  for (const JsonValue& entry : ListOf(Ask("ann", "rank", {{"uid", "ann"}})["data"].AsObject(), "rankInfo")) {
    order += entry.AsObject().GetText("uid") + " ";
    // Shows that the three are really equal: each has just the points of one filling of cell 0.
    CHECK(entry.AsObject().GetInt("my_point") == Cell("ann", 0).GetInt("point"));
  }
  CHECK(order == "ben ann resident-1012 ");
}

TEST_CASE_FIXTURE(BingoGuild, "the bingo is for members, and nobody speaks for another") {
  constexpr int noUser = 9001, noGuild = 9003;
  // Ben's device asks in Ann's name and is told that there is no such user. Cid asks for himself,
  // but has no guild.
  CHECK(Ask("ben", "info", {{"uid", "ann"}}).GetInt("code") == noUser);
  CHECK(Ask("cid", "info", {{"uid", "cid"}}).GetInt("code") == noGuild);
}

}  // namespace Vestra
