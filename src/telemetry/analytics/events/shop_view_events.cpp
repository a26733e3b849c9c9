/*
 * Tells how energy is gained, used and missed, and what the player looks at in the shop. Each
 * function puts its own details beside the common player parameters and hands them to Tell; those
 * that read the save do so inside WithSave. Views of a popup and of a package differ in name and
 * category alone and share TellView.
 */
#include "telemetry/analytics/events/shop_view_events.h"

#include "platform/text/texts.h"
#include "savedata/events/quest_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "telemetry/analytics/events/event.h"

namespace Vestra::AnalyticsController {

using namespace platform;

namespace {

std::string OpenQuests(const UserData& save) { return Joined(save.Quest->Opened, ","); }

// Turns the purchase type of the table into the reported word: cash becomes Jewel, and a type not
// named here goes out as it is. In that last case the view points into entry, so entry must live
// until the event is told.
std::string_view KindOf(const BaseShopData& entry) {
  const std::string& kind = entry.ServerPurchaseType;
  return kind == "cash"      ? "Jewel"
         : kind == "coin"    ? "Coin"
         : kind == "package" ? "Package"
                             : std::string_view(kind);
}

void TellView(std::string_view event, std::string_view what) {
  Tell(event, {UserLevel, EverPaid, ConnectedDays, DeviceId, CaUid, {"CATEGORY", what}});
}

}  // namespace

void LogEvent_ENERGY_CONSUME(MergeBoardIdent board, int amount) {
  Tell("ENERGY_CONSUME", {UserLevel, EverPaid, ConnectedDays, {"AMOUNT", amount}, {"TYPE", board}});
}

// The lambda copies the view of key and not its text, so the text must last until the lambda has
// run.
void LogEvent_CHARGE_ENERGY(MergeBoardIdent boardIdent, std::string_view key, int amount) {
  WithSave([=](const UserData& save) {
    Tell("CHARGE_ENERGY", {Counted(save, "CHARGE_ENERGY"),
                           UserLevel,
                           EverPaid,
                           {"CATEGORY", key},
                           {"AMOUNT", amount},
                           EventPast,
                           EventTime,
                           EventDay,
                           ConnectedDays,
                           {"TYPE", boardIdent}});
  });
}

// CATEGORY holds the ids of the open quests joined by commas, such as 12,15, and is empty when
// none is open.
void LogEvent_ZERO_ENERGE(MergeBoardIdent boardIdent, ItemType itemType) {
  WithSave([=](const UserData& save) {
    Tell("ZERO_ENERGE", {Counted(save, "ZERO_ENERGE"),
                         UserLevel,
                         {"MAIN_BOARD", YesOrNo(boardIdent == MergeBoardIdent::Main)},
                         EverPaid,
                         {"CATEGORY", OpenQuests(save)},
                         {"OBJ_NAME", itemType},
                         EventPast,
                         EventTime,
                         EventDay,
                         ConnectedDays});
  });
}

// itemType goes out as OBJ_NAME in both cases, also when energy is what is missing.
void LogEvent_LACK_BALANCE(bool isLackOfEnergy, ItemType itemType) {
  Tell("LACK_BALANCE", {UserLevel,
                        EverPaid,
                        ConnectedDays,
                        {"TYPE", isLackOfEnergy ? "ENERGY" : "OBJECT"},
                        {"OBJ_NAME", itemType},
                        {"CATEGORY", ""}});
}

void LogEvent_VIEW_SHOP_POPUP(std::string_view category) { TellView("VIEW_SHOP_POPUP", category); }
void LogEvent_VIEW_SHOP_PACKAGE(std::string_view package) { TellView("VIEW_SHOP_PACKAGE", package); }
// Sends Uid where TellView sends DeviceId and CaUid, so it cannot share that helper.
void LogEvent_VIEW_SHOP_TIME(int time) {
  Tell("VIEW_SHOP_TIME", {UserLevel, EverPaid, ConnectedDays, Uid, {"TIME", time}});
}
void LogEvent_VIEW_SHOP_PREV_PAY(std::string_view shopKey) {
  Fence([=] {
    const auto entry = DataShop::GetData(shopKey);
    // A key that the shop table does not know sends nothing, since kind and price come from its
    // row. entry is held until Tell is done, because KindOf may return a view into it.
    if (!entry) return;
    Tell("VIEW_SHOP_PREV_PAY", {UserLevel,
                                EverPaid,
                                ConnectedDays,
                                Uid,
                                {"CATEGORY", shopKey},
                                {"TYPE", KindOf(*entry)},
                                {"PRODUCT_PRICE", entry->InAppUSD}});
  });
}

}  // namespace Vestra::AnalyticsController
