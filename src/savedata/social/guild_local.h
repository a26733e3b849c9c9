#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/reactive/obscured_property.h"
#include "platform/loop/time.h"
#include "platform/object/enum.h"
#include "social/guilds/guild_bingo_data.h"
#include "social/guilds/help_records.h"

namespace Vestra {

// What the device remembers of the guild's life.
class GuildLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<GuildLocal>);

  // The guild's bingo: one event at a time.
  struct GuildBingoData {
    static void Describe(platform::Description<GuildBingoData>);
    struct Claim {
      static void Describe(platform::Description<Claim>);
      std::string id;  // the same for all that are not answered yet
      int step = 0;
      std::vector<GuildBingoRewardData> rewards;
    };
    struct HandIn {
      static void Describe(platform::Description<HandIn>);
      int mid = 0;        // the cell
      int submitted = 0;  // there, before this
      std::string item;
      int count = 0;
    };
    int bid = 0;  // the event
    std::vector<int> clearedMissions;
    std::vector<int> clearedBingos;
    bool isEndPopupShowed = false;
    bool isEventParticipated = false;
    int tutorialStep = 0;
    std::vector<Claim> claims;    // asked for, and not answered yet
    std::vector<HandIn> handIns;  // sent, and still on the board
  };

  platform::DateTime HelpRequestTime;  // when the player last asked for energy
  ObscuredIntReactiveProperty CurrentTutorialIndex;
  GuildBingoData BingoData;
  std::set<std::string> ReceivedHelps;
  std::vector<GetHelpMembers> WaitingHelps;
  std::vector<SetHelpMembers> SetHelps;
  std::set<std::string> UnpaidHelps;  // the requests; the guild may not have heard of them yet
  std::vector<GetRewardPacks> GetPackages;
  std::string UnpaidGuild;  // its name; the player has asked for it, and may have founded it
  std::vector<PackageReqVerifyor> UntoldPacks;  // bought, and the guild has not heard of them yet

  platform::DateTime GetHelpTime();
  void ResetHelpTime();
  void TrySetHelpTime(platform::DateTime time);  // as the chat tells it
  void AddReceivedHelp(const std::string& messageId, const std::string& senderUid);
  bool IsHelpReceived(const std::string& messageId, const std::string& senderUid) const;
};

}  // namespace Vestra
