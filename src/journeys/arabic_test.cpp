/*
 * Plays one journey in which a player chooses Arabic in the settings, restarts, and then reads
 * windows of the city and of the merge game in it. The steps build on each other: each window has
 * to be left before the next button is tapped. Expected texts go through ShapeArabic first, as the
 * screen holds the joined forms of the letters and not the typed ones.
 */
#include <doctest/doctest.h>

#include "city/config/languages/localization.h"
#include "journeys/kit/board.h"
#include "journeys/kit/mayor.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"
#include "savedata/document/user_data.h"

namespace Journeys {
namespace {

// A single order in slot 0 for two pieces of item 103, with none collected yet; its need is tapped
// further down to bring up the hint.
constexpr std::string_view wantsBricks = R"({"id": 1, "slot_id": 0, "state": {"name": "Created", "time": 0},
  "exercises": [{"type": "CollectItems", "need": 2, "collected": 0, "parameters": {"item_id": 103},
                 "state": {"name": "Started"}}],
  "awards": [{"type": "money", "count": 100}],
  "timeouts": {"common": {"timeout": 600, "skip_cost": 3}}})";

TEST_CASE_FIXTURE(Player, "arabic: who chooses it in the settings reads both games in it") {
  Begins({.level = 7,
          .ordersUpTo = 1060,
          .city =
              [](const platform::JsonObject& city) {
                constexpr int harbour = 58;
                Mayor::Add(city, harbour, {146, 97});
                city.Set("seaOrders", platform::JsonArray::Of(platform::JsonObject::Parse(wantsBricks)));
              },
          .save = [](Vestra::UserData& save) { LayOut(save, {Vestra::ItemType::huayuan_gongju_03}); }});
  Taps(Named("Left/Settings"));
  Taps(Named("More/Language"));
  Taps(platform::ShapeArabic("العربية"));
  Taps(Named("Panel/Yes"));
  Restarts();
  // Each game keeps its language in a place of its own; the one choice must have reached both and
  // outlived the restart.
  CHECK(Ostrel::Localization::CurrentLanguage() == Ostrel::Language::Arabic);
  CHECK(platform::Terms::Language() == "Arabic");
  Looks("hud");

  struct Screen {
    const char *button, *title;
  };
  // Opens each window by its button, looks for its title and leaves it again, so that the next
  // button is within reach. The unshaped title also names the picture.
  const auto reads = [&](std::initializer_list<Screen> screens) {
    for (const auto& [button, title] : screens) {
      Taps(Named(button));
      Sees(platform::ShapeArabic(title));
      Waits(1);
      Looks(title);
      PressesBack();
      Waits(1);
    }
  };
  reads({{"QuestButton", "مخطط للمدينة"}, {"ShopButton", "ماذا نبني؟"}, {"MapWindowButton", "المرتفعات"}});

  // What stands behind a translated name is read after it.
  Taps(Named("ShipButton"));
  Taps(Named("Order0/Order/Needs/Need"));
  Sees(platform::ShapeArabic("طوب يأتي من هنا: معمل طوب, ورشة فخار."));
  Waits(1);
  Looks("hint");
  PressesBack();
  PressesBack();
  Waits(1);

  Taps(Named("BingoButton"));
  Taps(Named("Cards/Right"));
  Waits(4);
  Taps(Named("Quest/Process/Remove"));  // on the right now
  Waits(2);
  Looks("bingo");
  PressesBack();  // out of the bubble, then out of the window
  PressesBack();
  Waits(1);
  GoesToBoard(*this);
  Sees(platform::ShapeArabic("طلبات أخرى في الطريق"));
  Taps(At({0, 0}));
  // The laid out item, huayuan_gongju_03, in the first cell. Its title mixes Arabic words with
  // brackets and a digit, which must keep their places in a line read from the right.
  Sees(platform::ShapeArabic("مطرقة (المستوى 3)"));
  Looks("board");
  reads({{"Buttons/QuestButton", "اذهب"}, {"MergeShopButton", "مساحة أكبر"}});
}

}  // namespace
}  // namespace Journeys
