/*
 * Tests the link manager, the build text and the offer of another game. The two World cases serve
 * promo.localhost from a LocalPromo and let time pass with Run, so that requests can finish.
 * Content given again under the same path stands for a file that has changed on the server.
 */
#include "local/merge_api.h"
#include "platform/content/content.h"
#include "platform/device/services.h"
#include "platform/draw/bitmap.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "telemetry/promo/build_info.h"
#include "telemetry/promo/game_ads_teleport.h"
#include "telemetry/promo/tollwick_manager.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "the publisher's link is fetched with each hour, its picture once") {
  const auto services = New<Services>();
  const auto promo = New<LocalPromo>();
  ServeHost("promo.localhost", *promo);
  const GivenContent links(
      "local/links.json",
      R"({"default": {"icon": "https://promo.localhost/bakery.png", "url": "U", "name": "News"}})");
  // Ten seconds before the hour: the runs of 1.5 and 5 seconds end at 12:59:56.5, still with the
  // first link, and the 10 after them pass 13:00 and bring the second fetch.
  clock.Set(DateTime(2026, 3, 1, 12, 59, 50));
  const auto manager = New<Tollwick::TollwickManager>();
  manager->Init();
  CHECK_FALSE(manager->Config());
  Run(1.5f);
  REQUIRE(manager->Config());
  CHECK(manager->Config()->name == "News");
  const auto icon = *manager->CacheIcons().Find(manager->Config()->icon);
  CHECK(icon->Area().width > 0);

  const GivenContent other(
      "local/links.json",
      R"({"default": {}, "town.city": {"name": "Ours", "icon": "https://promo.localhost/x"}})");
  Run(5);
  CHECK(manager->Config()->name == "News");
  Run(10);
  CHECK(manager->Config()->name == "Ours");
  // The new link's address has no picture, so the cache keeps just the first one and PreloadImage
  // logs an error.
  CHECK(manager->CacheIcons().Size() == 1);
  CHECK(TakeErrors().size() == 1);  // its picture is missing

  // This is no JSON, so reading it raises; RequestConfig catches that, logs it and keeps the last
  // link.
  const GivenContent broken("local/links.json", "<html>");
  clock.Move(TimeSpan::Hours(1));
  Run(2);
  CHECK(manager->Config()->name == "Ours");
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE("a build describes itself in lines") {
  // The "\r", the blank after 42 and the capitals of TRUE must not matter. "BuildNumber : 41" is
  // passed over for the blank before its colon, and so are the line without a colon and the
  // unknown key.
  const auto data = Builder::BuildInfoData::Parse(
      "[BuildInfo]\r\nBuildNumber : 41\nBuildNumber: 42 \n\nno colon\nOther: x\nIsRetail:TRUE\n");
  CHECK(data.BuildNumber == "42");
  CHECK(data.IsRetail);
  CHECK_THROWS_WITH(Builder::BuildInfoData::Parse("BuildNumber: 42"), "Not a BuildInfo");
  CHECK_THROWS(Builder::BuildInfoData::Parse("[BuildInfo]\nIsRetail: maybe"));
}

TEST_CASE_FIXTURE(World, "another game is shown when both its pictures are there") {
  const auto promo = New<LocalPromo>();
  ServeHost("promo.localhost", *promo);
  // Without success an answer leaves Data empty, so that the ones handed to OnSuccess below decide
  // the outcome.
  const GivenContent none("local/other_game.json", R"({"success": false})");
  const auto teleport = CrossPromotion::GameAdsTeleport::Instance();
  teleport->Init("abc", "show", "android", CrossPromotion::CROSS_PROMOTION_DISPLAY_PLACE::lobby_icon);
  const auto answer = [&](std::string_view banner) {
    teleport
        ->OnSuccess(Format(
            R"({{"success": true, "data": {{"url": "U", "icon_image": "https://promo.localhost/bakery.png",
                              "banner_image": "https://promo.localhost/{}"}}}})",
            banner))
        .OwnedBy(teleport);
    Run(1);
  };
  // The icon can be loaded here but the banner can't, and that is enough to publish nothing.
  answer("missing");
  CHECK_FALSE(teleport->Data().Get());
  answer("house.png");
  REQUIRE(teleport->Data().Get());
  CHECK(teleport->Data().Get()->Url ==
        "U&adgroup=ABC&creative=lobby_icon&c=ABC&psid=ABC&psn=ABC&pssid=lobby_icon&pssn=lobby_icon&kw=lobby_"
        "icon");
  // Makes the next call of Instance() start with a new object, without this offer.
  CrossPromotion::GameAdsTeleport::ReloadDomain();
}
