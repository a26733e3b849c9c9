#include "journeys/kit/ledger.h"

#include "city/config/goods/items_db.h"
#include "city/economy/energy.h"
#include "city/economy/inventory.h"
#include "city/economy/level.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "local/city/city_register.h"
#include "platform/files/files.h"
#include "platform/files/key_value_file.h"
#include "platform/net/wire/network_thread.h"
#include "platform/text/texts.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"

namespace Journeys {

using namespace platform;
using namespace Vestra;
using Ostrel::AwardType;

namespace {

// What the city's server keeps; the merge game spends and earns some of it.
Belongings InCity() {
  const Ostrel::ProfileController& city = Ostrel::TheProfile();
  Belongings owned{{"coins", city.GetCurrencyCount(AwardType::money)},
                   {"diamonds", city.GetCurrencyCount(AwardType::cash)},
                   {"material", city.GetCurrencyCount(AwardType::material)},
                   {"energy", city.Energy->Value()},
                   {"level", city.Level->Value.Get()},
                   {"experience", city.Level->Exp.Get()}};
  for (const auto& item : city.Inventory->Items()) owned[Format("goods {}", item.Data->Id)] = item.Count;
  return owned;
}

Belongings AtServer(const LocalCity& city) {
  city.FollowClock();
  const JsonObject player = city.Player();
  Belongings owned{{"coins", player.GetInt("money", 0)},
                   {"diamonds", player.GetInt("cash", 0)},
                   {"material", player.GetInt("material", 0)},
                   {"energy", player["energies"].AsObject()["basic"].AsObject().GetInt("energy", 0)},
                   {"level", player.GetInt("level", 1)},
                   {"experience", player.GetInt("experienceOnLevel", 0)}};
  for (const auto& [id, count] : city.Section("inventory")) owned[Format("goods {}", id)] = count.ToInt();
  return owned;
}

Belongings InSave(const UserData& save) {
  Belongings owned;
  const auto add = [&](const Ptr<MergeItemLocal>& item) {
    if (item) ++owned[ToText(item->ItemType)];
  };
  for (const auto& [_, board] : save.DictBoardLocals) {
    for (const auto& column : board->BoardItems) std::ranges::for_each(column, add);
    std::ranges::for_each(board->Stack, add);
  }
  std::ranges::for_each(save.Inventory, add);
  for (const int order : save.Quest->Completed) owned[Format("order {}", order)] = 1;
  for (const int order : save.Quest->Opened) owned[Format("open order {}", order)] = 1;
  return owned;
}

Ptr<UserData> SaveOnDisk() {
  const KeyValueFile file(SaveFile(Defines::OBSCURED_SAVE_FILE).Path());
  return UserProfileSaveController::Load(std::string_view(file.GetText("UserData")));
}

}  // namespace

Belongings CountBelongings() {
  Belongings owned = InSave(TheSave());
  owned.merge(InCity());
  return owned;
}

std::string ChangesBetween(const Belongings& before, const Belongings& after) {
  Belongings changes = after;
  for (const auto& [name, count] : before) changes[name] -= count;
  std::erase_if(changes, [](const auto& change) { return change.second == 0; });
  return Joined(changes, ", ",
                [](const auto& change) { return Format("{} {:+}", change.first, change.second); });
}

std::string Disagreements(const Player& player) {
  platform::internal::FinishNetworkDeeds();
  std::string all = ChangesBetween(InCity(), AtServer(player.servers->cityServer->cities->Current()));
  if (!all.empty()) all = "the city's server has " + all;
  const Ptr<UserData> saved = SaveOnDisk();
  if (!saved) return all + " there is no save";
  if (const std::string changes = ChangesBetween(InSave(TheSave()), InSave(*saved)); !changes.empty())
    all += " the save has " + changes;
  return all;
}

void Ledger::Books(const Belongings& told) {
  for (const auto& [name, change] : told) owned_[name] += change;
  std::string faults;
  const auto agree = [&] {
    faults = ChangesBetween(owned_, CountBelongings());
    if (!faults.empty()) faults = "the game has " + faults + " ";
    faults += Disagreements(player_);
    return faults.empty();
  };
  constexpr float longestWay = 5;  // seconds that rewards fly for
  for (float waited = 0; !agree() && waited < longestWay; waited += 0.2f) player_.Waits(0.2f);
  CHECK(faults == "");
  owned_ = CountBelongings();
}

}  // namespace Journeys
