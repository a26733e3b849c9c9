/*
 * Answers whether an item is among the bonuses of the friend help rewards, reading the source file
 * on first use and keeping the ids for later calls.
 */
#include "city/config/validation/friend_help_drop.h"

#include <map>
#include <pugixml.hpp>
#include <set>

#include "city/config/database/content_loader.h"
#include "city/config/validation/source_xml.h"

namespace Ostrel {

using platform::Raise;

namespace {

std::set<int> ReadItems(const std::string& path) {
  std::set<int> items;
  const SourceXml rewards(path);
  for (const auto reward : rewards.Root().children()) {
    // Comments can be nodes too, and would raise below for want of bonuses.
    if (reward.type() != pugi::node_element) continue;
    const auto bonuses = reward.child("bonuses");
    if (!bonuses) Raise("{}: <{}> has no bonuses", path, reward.name());
    for (const auto bonus : bonuses.children())
      if (const auto item = bonus.child("itemId")) items.insert(NumberIn(item));
  }
  return items;
}

}  // namespace

bool ValidateFriendHelpDrop::ExistItemId(int itemId) {
  // Keyed by path, so another configuration folder gets its own entry. A file edited after the
  // first read is not read again.
  static std::map<std::string, std::set<int>> read;  // each file once
  const std::string path = SourceContentLoader::ConfigPath() + "/friend_help_rewards.xml";
  auto found = read.find(path);
  if (found == read.end()) found = read.emplace(path, ReadItems(path)).first;
  return found->second.contains(itemId);
}

}  // namespace Ostrel
