#include <doctest/doctest.h>

#include "city/config/languages/localization.h"
#include "journeys/kit/board.h"
#include "platform/content/terms.h"
#include "platform/draw/text/arabic.h"

namespace Journeys {
namespace {

TEST_CASE_FIXTURE(Player, "arabic: who chooses it in the settings reads both games in it") {
  Begins({.level = 5, .ordersUpTo = 1060});
  Taps(Named("Left/Settings"));
  Taps(Named("More/Language"));
  Taps(platform::ShapeArabic("العربية"));
  Taps(Named("Panel/Yes"));
  Restarts();
  CHECK(Ostrel::Localization::CurrentLanguage() == Ostrel::Language::Arabic);
  CHECK(platform::Terms::Language() == "Arabic");
  Looks("hud");

  struct Screen {
    const char *button, *title;
  };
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
  Looks("board");
  reads({{"Buttons/QuestButton", "اذهب"}, {"MergeShopButton", "عروض اليوم"}});
}

}  // namespace
}  // namespace Journeys
