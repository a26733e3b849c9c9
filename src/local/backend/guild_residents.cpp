/*
 * Lets the residents act in their guilds by what the clock has made due since the last round. Live
 * first adds the content's guilds that are not there yet, then gives each group a GuildLife, whose
 * CatchUp handles applicants, writes the messages of the day and week and works off the list
 * "heard", which Hear fills between rounds. What was done is noted in the group's "life" section,
 * so that a later round doesn't repeat it. JsonObject is a handle to shared data, and so even
 * const ones are changed.
 */
#include "local/backend/guild_residents.h"

#include <algorithm>

#include "local/backend/groups.h"
#include "local/backend/guild_bingo.h"
#include "local/city/city.h"
#include "local/city/residents.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"

namespace Vestra {

using namespace platform;

using namespace GroupRules;

namespace {

constexpr std::int64_t secondsOfDay = 86400;
constexpr std::string_view residentPrefix = "resident-";

const JsonObject& GuildContent() {
  static const JsonObject content = ServerContent("guilds.json");
  return content;
}

std::int64_t Pause(std::string_view name) { return SectionOf(GuildContent(), "seconds").GetLong(name, 0); }

JsonObject ResidentUser(LocalBackend& backend, const JsonValue& playerId) {
  const std::string id = Format("{}{}", residentPrefix, playerId.ToInt());
  if (!backend.Users().Contains(id)) ResidentUsers(backend);
  return backend.Users()[id].AsObject();
}

void FoundGuilds(LocalBackend& backend) {
  for (const JsonValue& entry : ListOf(GuildContent(), "guilds")) {
    // Parsed anew from its text, so that the changes below stay out of the content that is kept:
    // Told still needs the guild's texts in their languages there.
    const JsonObject group = JsonObject::Parse(entry.ToJson());
    if (backend.Groups().Contains(group.GetText("id"))) continue;
    for (int rank = Leader; const JsonValue& playerId : ListOf(group, "residents")) {
      MembersOf(group).Set(ResidentUser(backend, playerId).GetText("id"), rank);
      rank = std::min<int>(rank + 1, Member);
    }
    group.Remove("residents");
    for (const char* member : {"name", "description"})
      group.Set(member, SectionOf(group, member).GetText("en"));
    backend.Groups().Add(group.GetText("id"), group);
    backend.HasChanged();
  }
}

// One group, and what its residents do in it.
class GuildLife {
 public:
  GuildLife(LocalBackend& backend, JsonObject group)
      : backend_(backend), group_(std::move(group)), life_(SectionOf(group_, "life")) {}

  void CatchUp() {
    LetApplicantsIn();
    SendApplicants();
    // This also guards Write, which divides by the number of residents.
    if (residents_.empty() || std::ssize(residents_) == CountMembers(group_)) return;  // nobody would hear it
    const std::int64_t day = now_ / secondsOfDay;
    SetBackTo(day);
    if (IsNew("day", day)) Write(day, "REQ_ENERGY", JsonObject{{"requestMessageKey", NewGuid()}}.ToJson());
    if (IsNew("week", day / 7)) {
      const JsonObject pack{{"packageKey", GuildContent().GetText("pack")}, {"requestMessageKey", NewGuid()}};
      // With three residents on day 14, number 14 % 3 = 2 asks for energy and 15 % 3 = 0 brings
      // the pack. From two residents on, the two messages have different writers.
      Write(day + 1, "BUY_PACKAGE", pack.ToJson());
    }
    const JsonArray heard = ListOf(life_, "heard");
    // Backwards, since RemoveAt then moves up just the notes that have been looked at already.
    for (std::size_t i = heard.Size(); i-- > 0;) {
      if (!Answer(heard[i].AsObject())) continue;
      heard.RemoveAt(i);
      backend_.HasChanged();
    }
  }

 private:
  // A player whose clock was ahead has left a day and a week that the others would wait for. Each is set back
  // once: two clocks side by side would else bring packs without end.
  void SetBackTo(std::int64_t day) {
    const std::int64_t last = life_.GetLong("setBack", 0);
    // On day 100 with 105 noted and no earlier set-back, the day becomes 100 and the week, 15,
    // becomes 100 / 7 = 14. Both then count as done, and the next request comes on day 101.
    if (life_.GetLong("day", 0) <= day || last == day) return;
    life_.Set("day", day);
    if (last / 7 != day / 7) life_.Set("week", std::min(life_.GetLong("week", 0), day / 7));
    life_.Set("setBack", day);
    backend_.HasChanged();
  }

  std::int64_t SecondsSince(std::int64_t time) const { return std::abs(now_ - time); }  // by any clock

  // Notes the number before the message is tried, so one that the rules refuse isn't tried again
  // until the next day or week.
  bool IsNew(std::string_view name, std::int64_t number) {
    if (life_.GetLong(name, 0) >= number) return false;
    life_.Set(name, number);
    backend_.HasChanged();
    return true;
  }

  // What the rules refuse they leave undone.
  template <class Deed>
  void Try(Deed deed) {
    // Nothing here takes back what a deed changed before it threw, so a deed has to ask the rules
    // first. Exceptions other than BackendError go on to the caller.
    try {
      deed();
      backend_.HasChanged();
    } catch (const BackendError&) {
    }
  }

  void Write(std::int64_t turn, std::string_view kind, std::string_view content) {
    const JsonObject writer = backend_.Users()[residents_[turn % std::ssize(residents_)]].AsObject();
    Try([&] { Say(backend_, group_, writer, Envelope(kind, content)); });
  }

  void LetApplicantsIn() {
    if (std::ranges::none_of(residents_,
                             [&](const std::string& id) { return RankIn(group_, id) <= CoLeader; }))
      return;
    // Gathered first, because Admit works on the same members that this loop walks through.
    std::vector<std::string> due;
    for (const auto& [id, rank] : MembersOf(group_)) {
      if (rank.AsWhole() == AsksToJoin &&
          SecondsSince(SectionOf(life_, "asked").GetLong(id, 0)) >= Pause("accept"))
        due.push_back(id);
    }
    for (const std::string& id : due)
      Try([&] { Admit(backend_, group_, backend_.Users()[id].AsObject(), Added); });
  }

  // To a guild that a player has founded. Each comes once; whom it refuses may come later. When all have a
  // guild, some leave theirs for it.
  void SendApplicants() {
    const std::int64_t founded = life_.GetLong("founded", 0);
    if (founded == 0) return;
    std::vector<JsonObject> others;
    for (const JsonValue& playerId : ListOf(GuildContent(), "applicants")) {
      const JsonObject user = ResidentUser(backend_, playerId);
      if (!HasCome(user.GetText("id"))) others.push_back(user);
    }
    int came = static_cast<int>(ListOf(GuildContent(), "applicants").Size() - others.size());
    std::ranges::stable_partition(
        others, [&](const JsonObject& user) { return !GroupOf(backend_, user.GetText("id")); });
    for (const JsonObject& user : others) {
      // With pauses of 60 and 100 seconds the third applicant, for whom came is 2, is due 60 + 2 *
      // 100 = 260 seconds after the founding.
      if (came >= GuildContent().GetInt("mostApplicants", 0) ||
          now_ < founded + Pause("firstApplicant") + came * Pause("nextApplicant"))
        return;
      const auto former = GroupOf(backend_, user.GetText("id"));
      if (former && !CanSpareOne(*former)) continue;
      Try([&] {
        // RequireWelcome has to throw before he leaves his former guild, or a refusal would cost
        // him that one. As came rises last, a refused one doesn't delay the next.
        RequireWelcome(group_, user);
        if (former) Leave(backend_, *former, user);
        Join(backend_, group_, user);
        ++came;
      });
    }
  }

  // One that its players have left needs nobody, once its bingo is paid. Others keep more than this one has.
  bool CanSpareOne(const JsonObject& other) const {
    const auto residents = std::ssize(GuildResidents::In(other));
    if (residents == CountMembers(other)) return residents > 1 || !OwesBingo(backend_, other);
    // In is asked again, since residents_ lacks those who came in this round. With two here the
    // other needs at least four, which makes three and three after the move.
    return residents > std::ssize(GuildResidents::In(group_)) + 1;
  }

  bool HasCome(std::string_view id) const {
    return SectionOf(life_, "joined").Contains(id) || SectionOf(life_, "asked").Contains(id);
  }

  // True: nothing more will come of it.
  bool Answer(const JsonObject& heard) {
    const std::string what = heard.GetText("what");
    const std::int64_t passed = SecondsSince(heard.GetLong("at", 0));
    if (what == "request") {
      for (int helper = heard.GetInt("helpers", 0); helper < std::ssize(residents_); ++helper) {
        // With a pause of 60 seconds the first helps after 60, the second after 120. Each helper
        // is noted before he writes, and the next round goes on from there.
        if (passed < (helper + 1) * Pause("help")) return false;
        heard.Set("helpers", helper + 1);
        backend_.HasChanged();
        Write(helper, "HELP_ENERGY", JsonObject{{"requestMessageKey", heard.GetText("key")}}.ToJson());
      }
      return true;
    }
    if (passed < Pause("answer")) return false;
    const JsonArray lines = ListOf(GuildContent(), what == "arrival" ? "greetings" : "answers");
    const int turn = life_.GetInt(what, 0);
    life_.Set(what, turn + 1);
    Write(turn, "CHAT_MESSAGE", InGameLanguage(lines[turn % lines.Size()]));
    return true;
  }

  LocalBackend& backend_;
  // The order matters: life_ and residents_ are made from group_, which must come first.
  const JsonObject group_, life_;
  const std::vector<std::string> residents_ = GuildResidents::In(group_);
  const std::int64_t now_ = ServerSeconds();
};

}  // namespace

void GuildResidents::Live(LocalBackend& backend) {
  FoundGuilds(backend);
  std::vector<std::string> ids;
  for (const auto& [id, group] : backend.Groups()) ids.emplace_back(id);
  for (const std::string& id : ids) {
    if (const auto group = backend.Groups().GetObject(id)) GuildLife(backend, *group).CatchUp();
  }
}

// Several lines in a row get one answer.
void GuildResidents::Hear(const JsonObject& group, std::string_view what, std::string_view key) {
  const JsonArray heard = ListOf(SectionOf(group, "life"), "heard");
  const auto isSame = [&](const JsonValue& other) {
    return other.AsObject().GetText("what") == what && other.AsObject().GetText("key") == key;
  };
  // A note that still waits keeps its first time, so further lines don't put the answer off.
  // Requests differ by their key and are noted one by one.
  if (In(group).empty() || std::ranges::any_of(heard, isSame)) return;
  heard.Add(JsonObject{{"what", what}, {"key", key}, {"at", ServerSeconds()}});
}

bool GuildResidents::IsOne(std::string_view userId) { return userId.starts_with(residentPrefix); }

std::vector<std::string> GuildResidents::In(const JsonObject& group) {
  std::vector<std::string> ids;
  for (const auto& [id, rank] : MembersOf(group)) {
    if (IsOne(id) && rank.AsWhole() != AsksToJoin) ids.push_back(id);
  }
  return ids;
}

std::string GuildResidents::Told(const JsonObject& group, std::string_view member) {
  const std::string written = group.GetText(member);
  for (const JsonValue& guild : ListOf(GuildContent(), "guilds")) {
    const JsonObject own = SectionOf(guild.AsObject(), member);
    // Compared with the English text that FoundGuilds wrote: a name that has been changed since is
    // told as it stands.
    if (guild.AsObject().GetText("id") == group.GetText("id") && own.GetText("en") == written)
      return InGameLanguage(own);
  }
  return written;
}

}  // namespace Vestra
