#include "backend/social/guild_help_list_controller.h"

#include <algorithm>

#include "platform/stream/broker.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/social/guild_local.h"
#include "ui/game_messages.h"

namespace Vestra {

using namespace platform;

namespace {

struct Helps final : Singleton<Helps> {
  std::vector<GetHelpMembers> list;
  Property<int> count;
  std::string player = UidController::Instance->Id;

  void HaveChanged() {
    if (const auto save = UserData::Instance) save->Guild->WaitingHelps = list;
    count.Set(static_cast<int>(list.size()));
  }
  void Load() {
    if (const auto save = UserData::Instance) list = save->Guild->WaitingHelps;
    HaveChanged();
  }

 protected:
  void OnMade() override {
    Load();
    // His game may go on from another device's save.
    Receive<UserDataInitialized>().Subscribe(this, [this] { Load(); });
    // Nobody takes the helps of another player. At the start he may not be known yet.
    UidController::UserIdUpdate::Receive().Subscribe(this, [this] {
      const std::string before = std::exchange(player, UidController::Instance->Id);
      if (!before.empty() && before != player) GuildHelpListController::CleanUp();
    });
  }
};

}  // namespace

const std::vector<GetHelpMembers>& GuildHelpListController::GetHelps() { return Helps::Instance->list; }
const Property<int>& GuildHelpListController::GetHelpCnt() { return Helps::Instance->count; }

void GuildHelpListController::AddGetHelpMembers(GetHelpMembers help) {
  Helps::Instance->list.push_back(std::move(help));
  Helps::Instance->HaveChanged();
}

void GuildHelpListController::RemoveGetHelpMembers(const GuildEnergyData& data) {
  auto& list = Helps::Instance->list;
  const auto found = std::ranges::find_if(list, [&](const GetHelpMembers& help) {
    return help.message_id == data.MessageId && help.sender_uid == data.Uid;
  });
  if (found != list.end()) list.erase(found);
  Helps::Instance->HaveChanged();
}

void GuildHelpListController::ClearGetHelpMembers() {
  Helps::Instance->list.clear();
  Helps::Instance->HaveChanged();
}

std::vector<std::int64_t> GuildHelpListController::GetHelpMembersTimestamp() {
  std::vector<std::int64_t> times;
  for (const GetHelpMembers& help : GetHelps()) times.push_back(help.request_timestamp);
  return times;
}

std::vector<std::string> GuildHelpListController::GetReqHelpList() {
  std::vector<std::string> requests;
  for (const GetHelpMembers& help : GetHelps()) {
    requests.push_back(Format("{}:{}", help.request_timestamp, help.sender_uid));
  }
  return requests;
}

}  // namespace Vestra
