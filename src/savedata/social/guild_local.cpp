/*
 * Describes the guild record by the field names its JSON uses, keeps its help time from running
 * too far ahead of the clock, and remembers received helps as joined keys. Adding and asking build
 * the key in one function, so they agree.
 */
#include "savedata/social/guild_local.h"

#include "platform/object/described.h"
#include "scene/game_time.h"
#include "scene/wrong_clock.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GuildLocal) {
  FIELDS(HelpRequestTime, CurrentTutorialIndex, BingoData, ReceivedHelps, SetHelps, GetPackages, WaitingHelps,
         UntoldPacks, UnpaidHelps, UnpaidGuild);
}
DESCRIBE(GuildLocal::GuildBingoData) {
  FIELDS(bid, clearedMissions, clearedBingos, isEndPopupShowed, isEventParticipated, tutorialStep, claims,
         handIns);
}
DESCRIBE(GuildLocal::GuildBingoData::Claim) { FIELDS(id, step, rewards); }
DESCRIBE(GuildLocal::GuildBingoData::HandIn) { FIELDS(mid, submitted, item, count); }

namespace {

// Saved records hold this text, "m#a" for message m from a, so another separator would lose the
// helps already noted.
std::string HelpKey(const std::string& messageId, const std::string& senderUid) {
  return messageId + "#" + senderUid;
}

}  // namespace

// Reading also stores the limited time back into the record.
DateTime GuildLocal::GetHelpTime() { return HelpRequestTime = AppUtils::NoFurtherAhead(HelpRequestTime); }
void GuildLocal::ResetHelpTime() { HelpRequestTime = AppUtils::GetGameTime(); }
void GuildLocal::TrySetHelpTime(DateTime time) {
  // A time more than a day ahead is dropped; otherwise the later of the two stays.
  const bool isFromClockAhead = time > AppUtils::GetGameTime().AddDays(1);
  if (!isFromClockAhead) HelpRequestTime = std::max(HelpRequestTime, time);
}

void GuildLocal::AddReceivedHelp(const std::string& messageId, const std::string& senderUid) {
  ReceivedHelps.insert(HelpKey(messageId, senderUid));
}

bool GuildLocal::IsHelpReceived(const std::string& messageId, const std::string& senderUid) const {
  return ReceivedHelps.contains(HelpKey(messageId, senderUid));
}

}  // namespace Vestra
