/*
 * Answers the commands of the guild bingo, where the members of a group hand in items to fill a
 * card in rounds of one week. AnswerGuildBingo checks the player and his device, Play finds his
 * group, RoundOf decides whether he still belongs to an old round, and a BingoVisit carries out
 * the command on a BingoCard. What a guild has done lies in the group under "bingo" by the number
 * of the round, while what a player has seen, played and been paid lies in his user object.
 * KeepBingoOf keeps a dissolved group while someone has a round there to be paid for.
 */
#include "local/backend/guild_bingo.h"

#include <algorithm>
#include <tuple>

#include "core/codecs/crypto_util.h"
#include "local/backend/groups.h"
#include "local/backend/guild_residents.h"
#include "local/city/city.h"
#include "platform/loop/time.h"

namespace Vestra {

using namespace platform;

using namespace GroupRules;

namespace {

enum BingoCode { Fine = 200, RoundOver = 8000, NotDue = 8001, HadIt = 8005, NoUser = 9001, NoGuild = 9003 };

// Steps 0 to 3 are the rows, 4 to 7 the columns and 8 the whole card. Cell 6 lies in row 1 and
// column 2, so it is a part of steps 1, 6 and 8.
constexpr int cardSide = 4, cardCells = cardSide * cardSide, wholeCard = 2 * cardSide;
constexpr int rankStep = -1;  // in claims: the reward of the final ranking

const JsonObject& BingoContent() {
  static const JsonObject content = ServerContent("guild_bingo.json");
  return content;
}
int BingoNumber(std::string_view name) { return BingoContent().GetInt(name, 0); }

// Rounds change in the night before a Monday, by the clock of this machine.
DateTime MondayOf(int round) { return DateTime(1970, 1, 5).AddDays(7 * round); }
// Ten days after the first Monday, 10 / 7 gives round 1, which began on day 7.
int PresentRound() { return (DateTime::Now().Date() - MondayOf(0)).DaysPart() / 7; }

// The card of one guild in one round.
class BingoCard {
 public:
  // Making a card is not only reading: the residents first catch up on their submissions, so the
  // figures asked of it include them.
  BingoCard(LocalBackend& backend, JsonObject group, int bid)
      : backend_(backend),
        group_(std::move(group)),
        bid_(bid),
        state_(SectionOf(SectionOf(group_, "bingo"), std::to_string(bid))) {
    LetResidentsSubmit();
  }

  int Id() const { return bid_; }
  bool IsOver() const { return bid_ != PresentRound(); }
  std::int64_t SecondsLeft() const {
    return static_cast<std::int64_t>((MondayOf(bid_ + 1) - DateTime::Now()).TotalSeconds());
  }
  JsonObject Player(std::string_view id) const { return SectionOf(Players(), id); }
  int PointsOf(std::string_view id) const { return NumberOf(id, "points"); }
  bool HasEnoughPoints(std::string_view id) const { return PointsOf(id) >= BingoNumber("need_point"); }

  // The cards take turns by the number of the round: with three of them, round 10 has card 1. The
  // caller must give a cell from 0 to 15.
  JsonObject Cell(int mid) const {
    const JsonArray cards = ListOf(BingoContent(), "cards");
    return cards[bid_ % cards.Size()].AsArray()[mid].AsObject();
  }

  void Submit(std::string_view id, int mid) const {
    const JsonObject player = Player(id), submitted = SectionOf(player, "submitted");
    const std::string cell = std::to_string(mid);
    // Worked out before the counts go up, so the submission that clears a cell still earns its
    // full points. The repeat_point is for one who has submitted this cell before and finds it
    // cleared.
    const int points = submitted.Contains(cell) && IsCellCleared(mid) ? BingoNumber("repeat_point")
                                                                      : Cell(mid).GetInt("point", 0);
    submitted.Set(cell, submitted.GetInt(cell, 0) + 1);
    player.Set("points", player.GetInt("points", 0) + points);
    player.Set("lastPoints", points);
    // One counter for the whole guild, so that a lower lastSubmission means an earlier one and
    // RankingFor can settle ties.
    const int submissions = state_.GetInt("submissions", 0) + 1;
    player.Set("lastSubmission", submissions);
    state_.Set("submissions", submissions);
    SectionOf(state_, "progress").Set(cell, ProgressOf(mid) + 1);
    backend_.HasChanged();
  }

  bool IsCleared(int step) const {
    for (int mid = 0; mid < cardCells; ++mid) {
      const bool isPart = step == mid / cardSide || step == cardSide + mid % cardSide || step == wholeCard;
      if (isPart && !IsCellCleared(mid)) return false;
    }
    // A step outside 0 to 8 has no cells and would pass the loop, so it is refused here.
    // RewardLine and Announce rely on this for their default of -1.
    return step >= 0 && step <= wholeCard;
  }

  bool HasClaimed(std::string_view id, int step) const {
    return std::ranges::count(ListOf(Player(id), "rewarded"), JsonValue(step)) > 0;
  }
  bool MayClaim(std::string_view id, int step) const {
    return HasEnoughPoints(id) && IsCleared(step) && !HasClaimed(id, step);
  }
  void Claim(std::string_view id, int step) const {
    AddId(ListOf(Player(id), "rewarded"), step);
    backend_.HasChanged();
  }

  // As this player sees it: with himself, also when he has left since. Of equals, players stand before
  // residents, and then whoever had his points first.
  std::vector<std::string> RankingFor(const std::string& player) const {
    std::vector<std::string> ids;
    for (const auto& [id, rank] : MembersOf(group_)) {
      if (rank.AsWhole() != AsksToJoin) ids.push_back(id);
    }
    if (std::ranges::count(ids, player) == 0) ids.push_back(player);
    // Points are negated to put the highest first, and false sorts before true, so players precede
    // residents. Players who never submitted are equal in all and keep the order of the member
    // map.
    std::ranges::stable_sort(ids, {}, [&](const std::string& id) {
      return std::tuple(-PointsOf(id), GuildResidents::IsOne(id), NumberOf(id, "lastSubmission"));
    });
    return ids;
  }
  int RankOf(const std::string& player) const {
    const std::vector<std::string> ids = RankingFor(player);
    return static_cast<int>(std::ranges::find(ids, player) - ids.begin()) + 1;
  }
  JsonArray RankRewardsOf(const std::string& id) const {
    const auto entry = FindIn(ListOf(BingoContent(), "ranks"), "rank", RankOf(id));
    return entry && HasEnoughPoints(id) ? ListOf(*entry, "rewardInfo") : JsonArray();
  }

  // Claimed steps no longer count, but the rewards of the ranking leave no mark on the card: once
  // they are paid, bingoPaid keeps RoundOf from asking here.
  bool OwesSomethingTo(const std::string& id) const {
    for (int step = 0; step <= wholeCard; ++step) {
      if (MayClaim(id, step)) return true;
    }
    return !RankRewardsOf(id).IsEmpty();
  }

  // True the first time for each line.
  bool Announce(int step) const {
    // Kept for the guild, so the second member to announce a line gets false. HasChanged is not
    // called here, as Play has done so for this command.
    const JsonObject announced = SectionOf(state_, "announced");
    if (announced.Contains(std::to_string(step))) return false;
    announced.Set(std::to_string(step), true);
    return true;
  }

  JsonObject SeenBy(std::string_view id) const {
    const JsonObject player = Player(id);
    const JsonArray missions;
    for (int mid = 0; mid < cardCells; ++mid) {
      missions.Add(
          JsonObject{{"mid", mid},
                     {"goal_id", Cell(mid).GetText("item")},
                     {"goal_cnt", Cell(mid).GetInt("count", 1)},
                     {"goal_progress", BingoNumber("goal_progress")},
                     {"progress", ProgressOf(mid)},
                     {"point", Cell(mid).GetInt("point", 0)},
                     {"repeat_point", BingoNumber("repeat_point")},
                     {"submit_count", SectionOf(player, "submitted").GetInt(std::to_string(mid), 0)}});
    }
    return {{"bid", bid_},
            {"remain_sec", IsOver() ? 0 : SecondsLeft()},
            {"my_point", PointsOf(id)},
            {"get_point", player.GetInt("lastPoints", 0)},
            {"need_point", BingoNumber("need_point")},
            {"missionInfo", missions},
            {"rewardInfo", ListOf(BingoContent(), "steps")},
            {"rewardedInfo", ListOf(player, "rewarded")}};
  }

 private:
  JsonObject Players() const { return SectionOf(state_, "players"); }
  int NumberOf(std::string_view id, std::string_view name) const {
    return Players().GetObject(id).value_or(JsonObject()).GetInt(name, 0);
  }
  int ProgressOf(int mid) const { return SectionOf(state_, "progress").GetInt(std::to_string(mid), 0); }
  bool IsCellCleared(int mid) const { return ProgressOf(mid) >= BingoNumber("goal_progress"); }

  bool HasJoinedBefore(DateTime time, const std::string& id) const {
    // Joining is stored in server seconds, but rounds follow the clock of this machine, so only
    // the time elapsed is carried over. At 1:00 on Tuesday, two hours since joining give 23:00 on
    // Monday, which still counts for Monday. A time in the future counts as now.
    const std::int64_t sinceThen = ServerSeconds() - WhenJoined(group_, id);
    return DateTime::Now() - TimeSpan::Seconds(std::max<std::int64_t>(sinceThen, 0)) < time;
  }

  // Each of them one item on each day on which he was a member, to cells all over the card.
  void LetResidentsSubmit() const {
    // 7 and 16 have no common factor, so the turns reach cells 0, 7, 14, 5 and so on, and sixteen
    // turns in a row touch each cell once.
    constexpr int stride = 7;
    // Includes today: on Monday 0 + 1 is one day, on Wednesday three. A past round gets all seven,
    // so days on which nobody looked are made up for.
    const int days = IsOver() ? 7 : (DateTime::Now().Date() - MondayOf(bid_)).DaysPart() + 1;
    // The stored "days" tells how many are done, so making the card again on the same day adds
    // nothing.
    for (int day = state_.GetInt("days", 0); day < days; ++day) {
      for (const std::string& id : GuildResidents::In(group_)) {
        if (!HasJoinedBefore(MondayOf(bid_).AddDays(day + 1), id)) continue;
        const int turn = state_.GetInt("turns", 0);
        Submit(id, turn * stride % cardCells);
        state_.Set("turns", turn + 1);
      }
      state_.Set("days", day + 1);
      backend_.HasChanged();
    }
  }

  LocalBackend& backend_;
  // The order of these members counts: state_ is made from group_ and bid_, so both must be
  // declared before it.
  const JsonObject group_;
  const int bid_;
  const JsonObject state_;
};

JsonObject BingoAnswer(BingoCode code, JsonValue data = {}) {
  return {{"status", "ok"}, {"code", code + 0}, {"data", data}};
}

struct BingoRound {
  JsonObject group;
  int bid;
};

JsonObject FormerGroups(const LocalBackend& backend) { return backend.Section("formerGroups"); }

std::optional<JsonObject> GuildThatPays(const LocalBackend& backend, const JsonObject& user) {
  const std::string id = user.GetText("bingoGuild");
  const auto group = backend.Groups().GetObject(id);
  return group ? group : FormerGroups(backend).GetObject(id);
}

// A new round wipes what the game remembers of the old one. So who has taken part stays with the old one,
// also when he is in another guild by now, until he has had his rewards, or, when none are due, for as long
// as it takes to tell him so.
BingoRound RoundOf(LocalBackend& backend, const std::string& uid, const JsonObject& group) {
  constexpr std::int64_t toldFor = 600;
  const BingoRound present{group, PresentRound()};
  const JsonObject user = backend.Users()[uid].AsObject();
  const int played = user.GetInt("bingoPlayed", present.bid);
  // Three ways lead to the present round: he never played, so the default applies; he has played
  // in this round; or he is already paid for the last one he played.
  if (played >= present.bid || user.GetInt("bingoPaid") == played) return present;
  const BingoRound old{GuildThatPays(backend, user).value_or(group), played};
  if (BingoCard(backend, old.group, played).OwesSomethingTo(uid)) return old;
  if (!user.Contains("bingoEndTold")) {
    user.Set("bingoEndTold", ServerSeconds());
    backend.HasChanged();
  }
  // The mark bingoEndTold is set at the first such visit, and for 600 seconds from then the old
  // round is shown. The first visit after that removes both marks and gives him the present round.
  if (ServerSeconds() < user.GetLong("bingoEndTold", 0) + toldFor) return old;
  user.Remove("bingoPlayed");
  user.Remove("bingoEndTold");
  backend.HasChanged();
  return present;
}

// One member at the bingo of his guild.
class BingoVisit {
 public:
  BingoVisit(LocalBackend& backend, std::string uid, const BingoRound& round)
      : backend_(backend), group_(round.group), uid_(std::move(uid)), card_(backend, group_, round.bid) {}

  JsonObject Info() const {
    if (User().GetInt("bingoSeen", -1) != card_.Id()) {
      User().Set("bingoSeen", card_.Id());
      backend_.HasChanged();
    }
    return Card(Fine);
  }

  JsonObject Submit(const JsonObject& question) const {
    // This answer also marks the round as seen, so after a change of rounds one submission is
    // turned back with the new card and the next one counts.
    if (card_.IsOver() || User().GetInt("bingoSeen", card_.Id()) != card_.Id()) {
      User().Set("bingoSeen", card_.Id());
      return Card(RoundOver);
    }
    const int mid = question.GetInt("mid", -1);
    if (mid < 0 || mid >= cardCells) return Card(NotDue);
    const JsonObject cell = card_.Cell(mid), player = card_.Player(uid_);
    if (std::ranges::count(ListOf(question, "items"), JsonValue(cell.GetText("item"))) <
        cell.GetInt("count", 1))
      return Card(NotDue);
    // The number of the last submission is kept, so the same question sent again gets its answer
    // without counting twice. At first there is no stored number, so even 0 counts.
    if (player.GetInt("seq") != question.GetInt("seq", 0)) card_.Submit(uid_, mid);
    player.Set("seq", question.GetInt("seq", 0));
    ChooseGuildThatPays();
    User().Set("bingoPlayed", card_.Id());
    return Card(Fine);
  }

  JsonObject RewardLine(const JsonObject& question) const {
    const int step = question.GetInt("step", -1);
    if (card_.IsOver()) return Card(RoundOver);
    if (!card_.MayClaim(uid_, step)) return Card(card_.HasClaimed(uid_, step) ? HadIt : NotDue);
    card_.Claim(uid_, step);
    NoteClaim(question, step);
    return Card(Fine);
  }

  JsonObject Rank() const {
    // Turns the ranks round: the leader gets 9, a co-leader 8, a member 7, and one who has left 6,
    // because RankIn gives 3 for a stranger.
    constexpr int leaderLevel = 9;
    const JsonArray ranks;
    for (const std::string& id : card_.RankingFor(uid_)) {
      const JsonObject user = backend_.Users()[id].AsObject(), metadata = SectionOf(user, "metadata");
      ranks.Add(JsonObject{{"uid", id},
                           {"nickname", user.GetText("username")},
                           {"level", metadata.GetInt("level", 0)},
                           {"user_pic", metadata.GetInt("profile_image", 0)},
                           {"my_point", card_.PointsOf(id)},
                           {"user_level", leaderLevel - RankIn(group_, id)}});
    }
    return BingoAnswer(Fine, JsonObject{{"rewarded", User().GetInt("bingoPaid") == card_.Id()},
                                        {"rankInfo", ranks},
                                        {"rewardInfo", ListOf(BingoContent(), "ranks")}});
  }

  JsonObject RewardRank(const JsonObject& question) const {
    // After the payment RoundOf gives the present round, so the same question sent again lands
    // here and hears HadIt.
    if (!card_.IsOver()) return BingoAnswer(User().Contains("bingoPaid") ? HadIt : NotDue);
    const JsonArray granted;
    for (const JsonValue& step : ListOf(question, "step")) {
      if (!card_.MayClaim(uid_, step.ToInt())) continue;
      card_.Claim(uid_, step.ToInt());
      NoteClaim(question, step.ToInt());
      granted.Add(step);
    }
    NoteClaim(question, rankStep);
    // Once bingoPaid equals bingoPlayed, RoundOf lets him into the present round and OwesBingo no
    // longer counts him.
    User().Set("bingoPaid", card_.Id());
    User().Remove("bingoEndTold");
    backend_.HasChanged();
    return BingoAnswer(Fine, JsonObject{{"myRank", card_.RankOf(uid_)},
                                        {"rewardInfo", card_.RankRewardsOf(uid_)},
                                        {"stepRewardInfo", granted}});
  }

  JsonObject Announce(const JsonObject& question) const {
    const int step = question.GetInt("step", -1);
    if (question.GetInt("bid") != card_.Id() || !card_.IsCleared(step)) return BingoAnswer(NotDue);
    if (!card_.Announce(step)) return BingoAnswer(Fine);
    const JsonObject reward =
        ListOf(ListOf(BingoContent(), "steps")[step].AsObject(), "rewardInfo")[0].AsObject();
    const JsonObject notice{{"MessageType", "BINGO_NOTICE"},
                            {"bid", card_.Id()},
                            {"reward_id", reward.GetText("id")},
                            {"reward_cnt", reward.GetInt("cnt", 0)},
                            {"reward_color", step == wholeCard ? 1 : 0}};
    backend_.Tell(group_.GetText("id"), 0, User(), notice.ToJson());
    return BingoAnswer(Fine);
  }

 private:
  JsonObject User() const { return backend_.Users()[uid_].AsObject(); }
  JsonObject Card(BingoCode code) const {
    const JsonObject card = card_.SeenBy(uid_);
    if (User().Contains("bingoClaims")) card.Set("claimInfo", ListOf(User(), "bingoClaims"));
    return BingoAnswer(code, card);
  }

  // The player may hold a card on each of his devices, and an answer may be lost: the next one says whose
  // claim it was.
  void NoteClaim(const JsonObject& question, int step) const {
    // Nine steps and the ranking make 10 claims a round, so 20 in all. Each call adds one, so
    // removing one from the front is enough.
    constexpr std::size_t most = 2 * (wholeCard + 2);  // of two rounds
    const JsonArray claims = ListOf(User(), "bingoClaims");
    claims.Add(JsonObject{{"id", question.GetText("claim")}, {"step", step}});
    if (claims.Size() > most) claims.RemoveAt(0);
  }

  // Who changes guilds within a round is paid by the one for which he has done more.
  void ChooseGuildThatPays() const {
    const auto other = GuildThatPays(backend_, User());
    // The other guild keeps him only with more points in this same round: with 30 there and 20
    // here it stays, at 30 each the present one takes over. Submit stores bingoPlayed only
    // afterwards, so here it still tells the round of his earlier submission.
    const bool isPaidByOther = other && User().GetInt("bingoPlayed", -1) == card_.Id() &&
                               BingoCard(backend_, *other, card_.Id()).PointsOf(uid_) > card_.PointsOf(uid_);
    if (!isPaidByOther) User().Set("bingoGuild", group_.GetText("id"));
  }

  LocalBackend& backend_;
  const JsonObject group_;
  const std::string uid_;
  const BingoCard card_;
};

JsonObject Play(LocalBackend& backend, const std::string& uid, std::string_view path,
                const JsonObject& said) {
  GuildResidents::Live(backend);
  const auto group = GroupOf(backend, uid);
  if (!group) return BingoAnswer(NoGuild);
  const BingoVisit visit(backend, uid, RoundOf(backend, uid, *group));
  if (path == "guildBingo/info") return visit.Info();
  if (path == "guildBingo/rank") return visit.Rank();
  // Info reports its own change; the commands below write in several places, so the change is
  // reported once beforehand.
  backend.HasChanged();
  if (path == "guildBingo/submit") return visit.Submit(said);
  if (path == "guildBingo/rewardBingo") return visit.RewardLine(said);
  if (path == "guildBingo/rewardRank") return visit.RewardRank(said);
  if (path == "guildBingo/setBingo") return visit.Announce(said);
  Raise("The bingo has no command {}", path);
}

}  // namespace

bool OwesBingo(const LocalBackend& backend, const JsonObject& group) {
  return std::ranges::any_of(backend.Users(), [&](const JsonObject::Member& entry) {
    const JsonObject user = entry.value.AsObject();
    const auto played = user.GetInt("bingoPlayed");
    return user.GetText("bingoGuild") == group.GetText("id") && played && user.GetInt("bingoPaid") != played;
  });
}

void KeepBingoOf(const LocalBackend& backend, const JsonObject& group) {
  const JsonObject former = FormerGroups(backend);
  former.Set(group.GetText("id"), group);
  // Goes through a copy, because Remove changes the object that is being read. The group just
  // added is dropped again when nobody has a round to be paid there.
  for (const auto& [id, one] : std::vector(former.begin(), former.end())) {
    if (!OwesBingo(backend, one.AsObject())) former.Remove(id);
  }
}

JsonObject AnswerGuildBingo(LocalBackend& backend, std::string_view device, std::string_view path,
                            const JsonObject& question) {
  // A submission comes encrypted in camt, the other commands as plain members of the question.
  const JsonObject said = path == "guildBingo/submit"
                              ? JsonObject::Parse(CryptoUtil::DecryptAES_Bingo(question.GetText("camt")))
                              : question;
  const std::string uid = said.GetText("uid", question.GetText("userId"));
  StoredObject::Turn turn(backend.Stored());
  if (uid.empty() || backend.Section("devices").GetText(device) != uid) return BingoAnswer(NoUser);
  const JsonObject answer = Play(backend, uid, path, said);
  // Reached only when Play returns; an exception skips it.
  turn.Keep();
  return answer;
}

}  // namespace Vestra
