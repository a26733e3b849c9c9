/*
 * Leads a player through the guild window, from his arrival to joining or founding a guild and
 * writing in its chat. Arrives comes first, as it begins the game. NamesHimself opens the window
 * itself, while Picks, AsksToJoin, Founds and Writes need it open.
 */
#include "journeys/kit/guild_member.h"

#include "journeys/kit/screen.h"
#include "platform/text/format.h"

namespace Journeys {

using namespace platform;

void GuildMember::Arrives(Beginning beginning) {
  // These three replace whatever the caller has set; the rest of his beginning is kept.
  beginning.level = 6;
  beginning.ordersUpTo = 1060;
  beginning.diamonds = diamonds;
  Begins(beginning);
}

void GuildMember::NamesHimself(const std::string& name) {
  OpensGuild();
  Taps(Named("Me/Input"));
  Types(name);
  Taps("Save");
}

void GuildMember::OpensGuild() { Taps(Named("Social/Guild")); }

void GuildMember::Closes() {
  Taps(Named("Panel/Close"));
  Waits(0.6f);
}

void GuildMember::Picks(const char* tab) {
  Taps(tab);
  Waits(0.5f);
}

void GuildMember::AsksToJoin(int row) {
  Taps(Named(Format("GuildItemView_{}/Show", row)));
  Taps("Join");
  Taps("Yes, join");
}

void GuildMember::JoinsSunflowers() {
  NamesHimself("Ann");
  Taps("Find a guild");
  AsksToJoin(0);
  Sees("Write");
  Waits(1);  // its window grows with the lines of the chat
}

void GuildMember::Founds(const std::string& name, bool isOpen) {
  Taps(Named("All/Name"));
  Types(name);
  // Tapped only for a guild that is not open, so the page must start out with the open type.
  if (!isOpen) Taps(Named("Type/Right"));
  Taps(Named("Page/Found"));
  Sees("Write");
}

void GuildMember::Writes(const std::string& line) {
  Taps("Write");
  Waits(0.2f);
  Types(line);
  Sees(line);
}

}  // namespace Journeys
