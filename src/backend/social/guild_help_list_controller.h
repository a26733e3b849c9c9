#pragma once

#include "platform/stream/property.h"
#include "social/guilds/help_records.h"

namespace Vestra {

// The helps of the guild that the player has not taken yet. The save keeps them, since the chat of a guild
// that he has left tells them no more.
class GuildHelpListController {
 public:
  static const std::vector<GetHelpMembers>& GetHelps();
  static const platform::Property<int>& GetHelpCnt();

  static void AddGetHelpMembers(GetHelpMembers help);
  static void RemoveGetHelpMembers(const GuildEnergyData& data);  // of that member, for that request
  static void ClearGetHelpMembers();
  static void CleanUp() { ClearGetHelpMembers(); }

  static std::vector<std::int64_t> GetHelpMembersTimestamp();
  static std::vector<std::string> GetReqHelpList();  // "timestamp:sender"
};

}  // namespace Vestra
