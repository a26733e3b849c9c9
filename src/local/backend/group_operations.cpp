/*
 * Answers what players ask about groups: listing, founding, joining, leaving and changing them,
 * and holds the rules that other code shares through GroupRules. A group keeps one map of ranks by
 * user id, where applicants stand beside members under the rank AsksToJoin, so code that means
 * members has to leave them out. A wish to join goes to Join, which either records an applicant or
 * goes on to Admit; approval of an applicant reaches Admit through ChangeMember. The objects are
 * handles to the stored data, so setting a value in them changes the backend, and a failed check
 * throws a BackendError.
 */
#include <algorithm>
#include <set>

#include "core/text/blanks.h"
#include "core/text/letters.h"
#include "local/backend/backend.h"
#include "local/backend/groups.h"
#include "local/backend/guild_bingo.h"
#include "local/backend/guild_residents.h"
#include "local/city/city.h"
#include "platform/device/service_memory.h"
#include "platform/net/backend_client.h"

// Groups: the merge game's guilds.
namespace Vestra {

using namespace platform;

using namespace GroupRules;

JsonObject GroupRules::MembersOf(const JsonObject& group) { return SectionOf(group, "members"); }

int GroupRules::RankIn(const JsonObject& group, std::string_view userId) {
  return MembersOf(group).GetInt(userId, AsksToJoin);
}

// Applicants are in the same map and do not count: ranks 0, 2 and 3 make two members.
int GroupRules::CountMembers(const JsonObject& group) {
  const auto isMember = [](const JsonObject::Member& member) { return member.value.AsWhole() != AsksToJoin; };
  return static_cast<int>(std::ranges::count_if(MembersOf(group), isMember));
}

static JsonObject TimesOfJoining(const JsonObject& group) {
  return SectionOf(SectionOf(group, "life"), "joined");
}

std::int64_t GroupRules::WhenJoined(const JsonObject& group, std::string_view userId) {
  return TimesOfJoining(group).GetLong(userId, 0);
}

// The first group where he is more than an applicant. One is enough, because Join and CreateGroup
// call RequireNoGroup and Admit drops his requests elsewhere, so a second leader cannot admit him
// later.
std::optional<JsonObject> GroupRules::GroupOf(const LocalBackend& backend, std::string_view userId) {
  for (const auto& [id, group] : backend.Groups()) {
    if (RankIn(group.AsObject(), userId) != AsksToJoin) return group.AsObject();
  }
  return std::nullopt;
}

namespace {

constexpr int joinRequestCode = -5;

JsonObject GroupNamed(const LocalBackend& backend, const JsonObject& question,
                      std::string_view member = "id") {
  const auto group = backend.Groups().GetObject(question.GetText(member));
  if (!group) throw BackendError(BackendError::NotFound, "There is no such group");
  return *group;
}

// A request that still waits does not count as a group, so a player may ask at several groups at
// once.
void RequireNoGroup(const LocalBackend& backend, const JsonObject& user) {
  if (GroupOf(backend, user.GetText("id")))
    throw BackendError(BackendError::AlreadyExists, "This player has a group already");
}

void RequireRoom(const JsonObject& group) {
  if (CountMembers(group) >= mostMembers)
    throw BackendError(BackendError::PermissionDenied, "The group is full");
}

// Takes his id out of every group whatever his rank there, so it may run only once it is sure that
// he is a member nowhere.
void DropRequests(const LocalBackend& backend, const JsonObject& user) {
  for (const auto& [id, group] : backend.Groups()) MembersOf(group.AsObject()).Remove(user.GetText("id"));
}

JsonObject PublicGroup(const JsonObject& group) {
  return {{"id", group.GetText("id")},
          {"name", GuildResidents::Told(group, "name")},
          {"description", GuildResidents::Told(group, "description")},
          {"open", group.GetBool("open", true)},
          {"memberCount", CountMembers(group)},
          {"metadata", SectionOf(group, "metadata").ToJson()}};
}

// Smaller numbers stand higher. With CoLeader as the lowest, 0 and 1 pass while 2 and 3 throw; a
// stranger counts as 3.
void RequireRank(const JsonObject& group, const JsonObject& user, Rank lowest) {
  if (MembersOf(group).GetInt(user.GetText("id"), AsksToJoin) > lowest) {
    throw BackendError(BackendError::PermissionDenied, "This member may not do that");
  }
}

JsonValue ListOwnGroups(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  GuildResidents::Live(backend);
  const JsonArray groups;
  for (const auto& [id, group] : backend.Groups()) {
    // Read without a default, so that a stranger has no state and is passed over, while an
    // applicant has 3 and sees the group he has asked.
    const auto state = MembersOf(group.AsObject()).GetInt(user.GetText("id"));
    if (!state || static_cast<int>(groups.Size()) >= question.GetInt("limit", 30)) continue;
    groups.Add(JsonObject{{"group", PublicGroup(group.AsObject())}, {"state", *state}});
  }
  return groups;
}

// The pattern is a part of the name between two "%", in any case.
JsonValue ListGroups(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  // For example "%Foo %" becomes "foo". An empty pattern is a part of every name and lists all
  // groups up to the limit.
  std::string part = Ostrel::InSmallLetters(question.GetText("name"));
  std::erase(part, '%');
  part = WithoutBlanksAround(part);
  const JsonArray groups;
  for (const auto& [id, group] : backend.Groups()) {
    if (static_cast<int>(groups.Size()) >= question.GetInt("limit", 30)) break;
    if (Ostrel::InSmallLetters(GuildResidents::Told(group.AsObject(), "name")).contains(part))
      groups.Add(PublicGroup(group.AsObject()));
  }
  return groups;
}

JsonValue JoinGroup(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const JsonObject group = GroupNamed(backend, question);
  Join(backend, group, user);
  return JsonObject();
}

// Players before residents, who change and ban nobody; then whoever stands highest, and of those the first to
// join. False when nobody is left.
bool AppointLeader(const JsonObject& members) {
  std::string next;
  // Pairs compare their first part first, so a player of rank 2 comes before a resident of rank 1.
  // The start value lies above every member, so the first one found replaces it.
  std::pair highest{true, std::int64_t{AsksToJoin}};
  for (const auto& [id, rank] : members) {
    const std::pair standing{GuildResidents::IsOne(id), rank.AsWhole()};
    if (rank.AsWhole() == AsksToJoin || standing >= highest) continue;
    highest = standing;
    next = id;
  }
  if (next.empty()) return false;
  members.Set(next, static_cast<int>(Leader));
  return true;
}

// KeepBingoOf puts the group among the former ones, so that players can still fetch the rewards of
// a bingo round after it has gone.
void Dissolve(const LocalBackend& backend, const JsonObject& group) {
  const std::string id = group.GetText("id");
  KeepBingoOf(backend, group);
  backend.Groups().Remove(id);
  backend.Section("messages").Remove(id);
}

JsonValue LeaveGroup(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  Leave(backend, GroupNamed(backend, question), user);
  return JsonObject();
}

// Applicants do not keep the group alive but residents do: a leader with one resident makes two
// members, so he only leaves, and Leave appoints the resident.
JsonValue DeleteGroup(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const JsonObject group = GroupNamed(backend, question);
  RequireRank(group, user, Leader);
  if (CountMembers(group) > 1)
    return LeaveGroup(backend, user, question);  // others have come since he looked
  Dissolve(backend, group);
  return JsonObject();
}

JsonValue ListGroupUsers(LocalBackend& backend, const JsonObject&, const JsonObject& question) {
  const JsonObject members = MembersOf(GroupNamed(backend, question));
  const JsonArray users;
  // One pass for each rank puts the highest first, so the limit cuts off applicants before
  // members. With a limit of 2, a leader and three members give the leader and the first member.
  for (const int rank : {Leader, CoLeader, Member, AsksToJoin}) {
    for (const auto& [id, state] : members) {
      if (state.AsWhole() != rank || static_cast<int>(users.Size()) >= question.GetInt("limit", 30)) continue;
      users.Add(JsonObject{{"user", PublicUser(backend.Users()[id].AsObject())}, {"state", state}});
    }
  }
  return users;
}

// Does one deed to one user and relies on ChangeGroupUsers for the checks of rank. A deed that
// does not fit the present rank does nothing: promoting a co-leader leaves him as he is, so no
// second leader arises.
void ChangeMember(LocalBackend& backend, const JsonObject& group, const std::string& id,
                  std::string_view deed) {
  const JsonObject members = MembersOf(group), user = backend.Users()[id].AsObject();
  // Taken before any change, because expel removes the entry and the notice depends on the rank he
  // had: a kicked applicant is Rejected, a member Kicked.
  const int rank = members.GetInt(id, AsksToJoin);
  const auto tell = [&](ChannelCode notice) { backend.Tell(group.GetText("id"), notice, user, "{}", id); };
  const auto appoint = [&](Rank newRank, ChannelCode notice) {
    members.Set(id, static_cast<int>(newRank));
    tell(notice);
  };
  const auto expel = [&](ChannelCode notice) {
    members.Remove(id);
    tell(notice);
  };
  if (deed == "add" && rank == AsksToJoin) Admit(backend, group, user, Added);
  if (deed == "promote" && rank == Member) appoint(CoLeader, Appointed);
  if (deed == "demote" && rank == CoLeader) appoint(Member, Dismissed);
  if (deed == "kick") expel(rank == AsksToJoin ? Rejected : Kicked);
  if (deed == "ban") {
    SectionOf(group, "banned").Set(id, true);
    expel(Banned);
  }
}

JsonValue ChangeGroupUsers(LocalBackend& backend, const JsonObject& leader, const JsonObject& question) {
  const JsonObject group = GroupNamed(backend, question);
  RequireRank(group, leader, CoLeader);
  const JsonObject members = MembersOf(group);
  const std::string deed = question.GetText("deed");
  for (const JsonValue& whom : question.GetArray("users").value_or(JsonArray())) {
    const std::string& id = whom.AsText();
    if (!members.Contains(id)) continue;
    // Equal ranks fail too: a co-leader, 1, may act on members and applicants, 2 and 3, but not on
    // another co-leader, the leader or himself.
    if (members.GetInt(id, AsksToJoin) <= RankIn(group, leader.GetText("id")))
      throw BackendError(BackendError::PermissionDenied, "This member does not stand above the other");
    if (deed == "promote" || deed == "demote") RequireRank(group, leader, Leader);
    ChangeMember(backend, group, id, deed);
  }
  return JsonObject();
}

const BackendOperations groupOperations{
    {"groups/own", ListOwnGroups},       {"groups/list", ListGroups},    {"groups/join", JoinGroup},
    {"groups/leave", LeaveGroup},        {"groups/delete", DeleteGroup}, {"groups/users", ListGroupUsers},
    {"groups/change", ChangeGroupUsers},
};

// The functions of guilds answer 1 for success.
constexpr int success = 1;

// The join_status is 0 for a stranger, 1 for an applicant and 2 for a member of whatever rank;
// type is 0 for an open group and 1 for one that must be asked.
JsonObject GuildData(const JsonObject& group, const JsonObject& user) {
  const auto state = MembersOf(group).GetInt(user.GetText("id"));
  return {{"guild_id", group.GetText("id")},
          {"name", GuildResidents::Told(group, "name")},
          {"type", group.GetBool("open", true) ? 0 : 1},
          {"user_count", CountMembers(group)},
          {"desc", GuildResidents::Told(group, "description")},
          {"join_status", !state                 ? 0
                          : *state == AsksToJoin ? 1
                                                 : 2},
          {"meta", SectionOf(group, "metadata")}};
}

FunctionAnswer CreateGroup(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const std::string name = question.GetNonEmptyString("name");
  for (const auto& [id, group] : backend.Groups()) {
    if (GuildResidents::Told(group.AsObject(), "name") == name)
      throw BackendError(BackendError::Internal, "This name is taken");
  }
  // Must come before DropRequests, which would take a member out of his present group.
  RequireNoGroup(backend, user);
  DropRequests(backend, user);
  const std::string id = NewGuid();
  // No time of joining is written for the founder, so WhenJoined gives 0 for him. The mark
  // "founded" lets TakeLeadFromResident hand the lead back to a player later.
  backend.Groups().Add(id,
                       JsonObject{{"id", id},
                                  {"name", name},
                                  {"description", question.GetText("desc")},
                                  {"open", question.GetBool("open", true)},
                                  {"metadata", question.GetObject("meta").value_or(JsonObject())},
                                  {"life", JsonObject{{"founded", ServerSeconds()}}},
                                  {"members", JsonObject{{user.GetText("id"), static_cast<int>(Leader)}}}});
  return {success, JsonObject{{"guild_id", id}}};
}

FunctionAnswer UpdateGroup(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  const JsonObject group = GroupNamed(backend, question);
  RequireRank(group, user, CoLeader);
  // What the question leaves out is reset, not kept: open becomes true, logo and min_level become
  // 0.
  group.Set("description", question.GetText("desc"));
  group.Set("open", question.GetBool("open", true));
  const JsonObject metadata = SectionOf(group, "metadata");
  for (const char* member : {"logo", "min_level"}) metadata.Set(member, question.GetInt(member, 0));
  return {success, JsonObject{{"data", GuildData(group, user)}}};
}

FunctionAnswer GroupInfo(LocalBackend& backend, const JsonObject& user, const JsonObject& question) {
  GuildResidents::Live(backend);
  const JsonObject group = GroupNamed(backend, question, "guild_id");
  return {success, JsonObject{{"data", GuildData(group, user)}}};
}

void ForgetApplicantsBut(const std::set<std::string>& asking, LocalBackend& backend,
                         std::string_view leader) {
  const JsonArray inbox = ListOf(backend.Section("notifications"), leader);
  // Backwards, as a removal shifts the entries behind it. Only join requests go; notices with
  // other codes stay.
  for (std::size_t i = inbox.Size(); i-- > 0;) {
    const JsonObject notice = inbox[i].AsObject();
    if (notice.GetInt("code") != joinRequestCode || asking.contains(notice.GetText("senderId"))) continue;
    inbox.RemoveAt(i);
    backend.HasChanged();
  }
}

// Who asks to join a group that this player leads. What he was told of others is out of date.
FunctionAnswer GroupNotifications(LocalBackend& backend, const JsonObject& user, const JsonObject&) {
  const JsonArray requests;
  std::set<std::string> asking;
  // The requests are rebuilt from the groups, not read from the inbox, so they match the present
  // applicants. Co-leaders get them as well.
  for (const auto& [id, group] : backend.Groups()) {
    const JsonObject members = MembersOf(group.AsObject());
    if (members.GetInt(user.GetText("id"), AsksToJoin) > CoLeader) continue;
    for (const auto& [who, state] : members) {
      if (state.AsWhole() != AsksToJoin) continue;
      asking.insert(std::string(who));
      const JsonObject sender = backend.Users()[who].AsObject();
      requests.Add(JsonObject{
          {"Id", id + who},
          {"Code", joinRequestCode},
          {"Sender_Id", who},
          {"Sender_Name", sender.GetText("username")},
          {"Send_Time", SectionOf(group.AsObject(), "asked").GetText(who, sender.GetText("updateTime"))},
          {"Content", "{}"},
          {"Sender_Profile_Image", SectionOf(sender, "metadata").GetInt("profile_image", 0)}});
    }
  }
  // For one who leads no group the set is empty, and every join request leaves his inbox.
  ForgetApplicantsBut(asking, backend, user.GetText("id"));
  return {success, JsonObject{{"Data", requests}}};
}

const BackendFunctions groupFunctions{{"create_group", CreateGroup},
                                      {"update_group", UpdateGroup},
                                      {"group_info", GroupInfo},
                                      {"group_notifications", GroupNotifications}};

}  // namespace

void GroupRules::RequireWelcome(const JsonObject& group, const JsonObject& user) {
  if (SectionOf(group, "banned").Contains(user.GetText("id"))) {
    throw BackendError(BackendError::PermissionDenied, "This player is banned from the group");
  }
  RequireRoom(group);
  const int lowest = SectionOf(group, "metadata").GetInt("min_level", 0);
  // A player without a level passes, since lowest stands in for it. With min_level 10, level 9
  // throws and 10 passes.
  if (SectionOf(user, "metadata").GetInt("level", lowest) < lowest) {
    throw BackendError(BackendError::PermissionDenied, "The level of this player is too low");
  }
}

void GroupRules::Leave(LocalBackend& backend, const JsonObject& group, const JsonObject& user) {
  const std::string me = user.GetText("id");
  // Read before the removal, since afterwards RankIn would give AsksToJoin and the leader would go
  // without a successor.
  const int rank = RankIn(group, me);
  MembersOf(group).Remove(me);
  if (rank == AsksToJoin) return;
  backend.Tell(group.GetText("id"), Left, user, "{}", me);
  // A successor is needed only when the leader goes. Dissolve comes after Tell, since it also
  // removes the group's messages.
  if (rank == Leader && !AppointLeader(MembersOf(group))) Dissolve(backend, group);
}

void GroupRules::Join(LocalBackend& backend, const JsonObject& group, const JsonObject& user) {
  const std::string me = user.GetText("id");
  if (MembersOf(group).Contains(me)) return;
  RequireNoGroup(backend, user);
  RequireWelcome(group, user);
  if (group.GetBool("open", true)) return Admit(backend, group, user, Joined);
  // A closed group keeps him in the member map with rank 3 until he is admitted, expelled or takes
  // the request back.
  MembersOf(group).Add(me, static_cast<int>(AsksToJoin));
  SectionOf(group, "asked").Set(me, UtcText());
  SectionOf(SectionOf(group, "life"), "asked").Set(me, ServerSeconds());
  for (const auto& [id, rank] : MembersOf(group)) {
    if (rank.AsWhole() <= CoLeader && !GuildResidents::IsOne(id))
      backend.Notify(id, joinRequestCode, me, {{"group", group.GetText("id")}});
  }
}

// A guild that a player has founded is led by a resident only until a player comes.
static bool TakeLeadFromResident(const JsonObject& group) {
  if (!SectionOf(group, "life").Contains("founded")) return false;
  for (const std::string& resident : GuildResidents::In(group)) {
    if (RankIn(group, resident) != Leader) continue;
    // The resident steps down here because Admit then enters the player as Leader, and the group
    // must not end up with two.
    MembersOf(group).Set(resident, static_cast<int>(Member));
    return true;
  }
  return false;
}

void GroupRules::Admit(LocalBackend& backend, const JsonObject& group, const JsonObject& user,
                       ChannelCode code) {
  // The room is checked before anything changes. DropRequests then removes his request to this
  // group too, so Add enters him afresh behind the earlier members, the order by which
  // AppointLeader settles ties. Callers must know that he has no group.
  const std::string id = user.GetText("id");
  RequireRoom(group);
  DropRequests(backend, user);
  const bool leads = !GuildResidents::IsOne(id) && TakeLeadFromResident(group);
  MembersOf(group).Add(id, static_cast<int>(leads ? Leader : Member));
  TimesOfJoining(group).Set(id, ServerSeconds());
  backend.Tell(group.GetText("id"), code, user, "{}", id);
  if (!GuildResidents::IsOne(id)) GuildResidents::Hear(group, "arrival");
}

}  // namespace Vestra
