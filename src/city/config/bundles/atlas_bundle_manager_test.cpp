/*
 * Checks from which place AtlasConfig takes a picture when the catalogue names only the lobby
 * atlas. The pack is served by a local content host, and its picture has the same name as the shop
 * icon that is asked for.
 */
#include "city/config/download/testing.h"
#include "core/resources/atlas_config.h"
#include "platform/content/content.h"
#include "platform/files/zip.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "an atlas of the catalogue is fetched; all others have shipped") {
  const std::string pack = Zip({{"pictures/LobbyWinter/plank.png", Bitmap(7, 7, {255, 0, 0, 255}).Png()}});
  const GivenContent catalogue(
      "catalogue.json",
      Format(R"({{"bundles": [{{"name": "winter", "hash": "{}", "size": {}}}],)"
             R"( "assets": [{{"key": "AtlasLobby", "path": "pictures/LobbyWinter", "bundle": "winter"}}]}})",
             ContentHash(pack), pack.size()));
  const auto server = New<Ostrel::ContentHost>("merge");
  ServeHost("merge.localhost", *server);
  server->files["winter"] = pack;
  const auto atlases = New<AtlasConfig>();

  // The catalogue has no entry for the shop's atlas, so this one must equal the picture found by
  // its plain name.
  CHECK(atlases->GetShopIcon("plank")->Area().Size() == FindPicture("plank")->Area().Size());
  CHECK(atlases->GetLobbyObject("plank")->Area().Size() == Vector2(7, 7));
}
