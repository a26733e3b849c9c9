#pragma once

#include "platform/object/enum.h"

namespace Vestra {

ENUM(GuildType, Type_Public, Type_Private);  // a private one: its leaders accept who joins
// What the player is to a guild.
ENUM(GuildJoinStatus, NONE, REQUEST, ACCEPT, REJECT, BAN, LEAVE);
ENUM(GuildMemberType, Leader = 1, SubLeader, Member);

// The kinds of messages in a guild's talk. Who is appointed or dismissed leaves no line there.
ENUM(ChatMessageType, CHAT_MESSAGE, JOIN = 3, ADDED_TO_GROUP = 4, LEAVE = 5, KICKED_FROM_GROUP = 6,
     APPOINTED = 7, BAN = 8, DISMISSED = 9, GUILD_NOTICE = 50, REQ_JOIN = 51, JOIN_REJECT = 55,
     REQ_ENERGY = 100, HELP_ENERGY = 101, BUY_PACKAGE = 200, BENEFIT_PACKAGE = 201, BINGO_NOTICE = 300);

}  // namespace Vestra
