/*
 * Reads the server's list of promotion files, checks that each entry's id lies between 1 and 999
 * and belongs to no other entry, then starts a game at level 30 with all those names and loads the
 * button and window templates of the promotions that have a launch button.
 */
#include "city/promotions/promotion.h"
#include "city/promotions/promotions_controller.h"
#include "journeys/player.h"
#include "local/city/city.h"
#include "platform/scenes/template.h"

using namespace platform;
using namespace Ostrel;

// Whoever buys something of one would end another with its id.
TEST_CASE_FIXTURE(Journeys::Player, "calendar: every entry has an id, a button and a window of its own") {
  std::map<int, std::string> ids;
  std::vector<std::string> names;
  for (const JsonValue& file : Vestra::ServerContent("promotions.json")["files"].AsArray()) {
    for (const auto& [name, entry] : Vestra::ServerContent("promotions/" + file.AsText())) {
      const int id = entry.AsObject().GetNonNullInt("id");
      CHECK_MESSAGE((id > 0 && id < 1000), name, " has the id ", id);
      // emplace keeps the first owner of an id, so ids[id] in the message names the entry that had
      // it before this one.
      CHECK_MESSAGE(ids.emplace(id, name).second, name, " has the id of ", ids[id]);
      names.push_back(name);
    }
  }
  Begins({.level = 30, .promotions = names});
  for (const Ptr<Promotion>& promotion : ThePromotions().Promotions()) {
    if (!promotion->IsHasLaunchButton) continue;  // it shows inside other windows
    for (const std::string& path : {promotion->ButtonPrefabPath(), promotion->WindowPrefabPath()})
      CHECK_MESSAGE(Template::Load(path), promotion->ToString(), " lacks the template ", path);
  }
}
