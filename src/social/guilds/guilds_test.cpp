/*
 * Checks the small rules of the guilds that need nothing but values as input: where text is cut,
 * what a step of the bingo covers and pays, and how lines of the chat are made. Each case builds
 * its own data, so none depends on another having run.
 */
#include <doctest/doctest.h>

#include "platform/draw/text/tags.h"
#include "social/guilds/bingo/guild_bingo.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_parts.h"

namespace Vestra {

using namespace platform;

TEST_CASE("what is written for a guild is cut between letters") {
  // In UTF-16 the emoji takes two units, so the text has 1 + 1 + 2 = 4. A limit of 3 would split
  // that pair, and the emoji goes as a whole.
  CHECK(Utf16UnitsIn("aé😄") == 4);
  CHECK(CutToUtf16Units("aé😄", 3) == "aé");
  CHECK(CutToUtf16Units("aé😄", 4) == "aé😄");
  // In UTF-8 the é takes two bytes, so a limit of 2 would fall inside it.
  CHECK(CutToBytes("aéb", 2) == "a");
}

TEST_CASE("the steps of the guild's bingo are its rows, its columns and the whole card") {
  // Cells count from 0, row by row, four to a row: step 1 is the second row, and step 7 the last
  // column.
  CHECK(GuildBingo::CellsOf(1) == std::vector{4, 5, 6, 7});
  CHECK(GuildBingo::CellsOf(7) == std::vector{3, 7, 11, 15});
  CHECK(GuildBingo::CellsOf(8).size() == 16);
  CHECK(GuildBingo::CellsOf(9).empty());
  CHECK(GuildBingo::CellsOf(-1).empty());
}

TEST_CASE("each step of the bingo pays its own prize, however the server lists them") {
  std::vector<GuildBingoData::RewardInfo> prizes(9);
  // The steps come in reverse, 8 down to 0, each with a count equal to its step, so index 3 must
  // hold 3 once they are sorted.
  for (int i = 0; i < 9; ++i) prizes[i] = {.step = 8 - i, .rewardInfo = {{.id = "Coin", .cnt = 8 - i}}};
  CHECK(GuildBingo::PutInOrder(prizes));
  CHECK(prizes[3].rewardInfo[0].cnt == 3);
  // Now step 4 is there twice and step 3 is missing.
  prizes[3].step = 4;
  CHECK_FALSE(GuildBingo::PutInOrder(prizes));
}

TEST_CASE("a cleared cell pays in full only for the player's first submission") {
  GuildBingo::Mission cell{.goal_progress = 3, .progress = 3, .point = 10, .repeat_point = 2};
  CHECK(GuildBingo::PointsFor(cell) == 10);
  cell.submit_count = 1;
  CHECK(GuildBingo::PointsFor(cell) == 2);
}

TEST_CASE("the guilds know four emoticons, and a toast for every refusal") {
  CHECK(GuildController::IsEmoticon("Emoticon_4"));
  CHECK_FALSE(GuildController::IsEmoticon("Emoticon_5"));
  CHECK(GuildController::GetGuildToastMessageKey(EnumErrorCode::NOT_EXIST_GUILD) == "GuildJoinErrorLost");
  CHECK(GuildController::GetGuildToastMessageKey(EnumErrorCode::UNKNOWN) == "error");
}

TEST_CASE("a line of the chat is shown as it was written, and cut when somebody sends too much") {
  const auto shown = [](std::string text) {
    const BackendMessage message{.createTime = "2027-03-10T10:00:00Z"};
    return New<GuildChatData>(message, ChatMessageData{.MessageContent = std::move(text)});
  };
  CHECK(shown("<b>")->Chat == AsTyped("<b>"));
  // Each letter is one byte, so the cut lands exactly on the limit.
  CHECK(shown(std::string(1'000'000, 'a'))->Chat.size() == ChatController::mostBytes);
}

TEST_CASE("who has come or gone stands among the lines of that time") {
  const BackendMessage message{.createTime = "2027-03-10T10:00:00Z"};
  const auto line = New<GuildChatData>(message, ChatMessageData());
  CHECK(New<GuildChatNoticeData>(message)->SentAt == line->SentAt);
  CHECK(line->SentAt == line->CreateTime);
}

}  // namespace Vestra
