/*
 * Takes one catalogue folder through its life against a served set of files: empty, updated,
 * failed and successful downloads, a restart without a server, and changed content under an old
 * name. The steps build on each other, since the later catalogues start from what the earlier ones
 * left in the cache.
 */
#include "platform/content/asset_catalogue.h"

#include <map>

#include "platform/content/delivery.h"
#include "platform/net/http_service.h"
#include "platform/net/testing.h"
#include "platform/object/errors.h"

using namespace platform;

namespace {

// Hash and size come from the real bytes, so a bundle served unchanged passes the check. Room
// names no bundle and so never needs a download.
std::string CatalogueOf(const std::string& name, const std::string& bundle) {
  return Format(R"({{"bundles": [{{"name": "{0}", "hash": "{1}", "size": {2}}}], "assets": [)"
                R"({{"key": "Garden", "labels": ["All", "hd"], "path": "texts/garden", "bundle": "{0}"}},)"
                R"({{"key": "Room", "labels": ["All"], "path": "layers.json"}}]}})",
                name, ContentHash(bundle), bundle.size());
}

// Shared by the test and the coroutine; the empty optional means that no answer has come yet,
// which false could not tell.
struct News : Counted {
  std::optional<bool> found;
};

Task<> Ask(Ptr<AssetCatalogue> catalogue, Ptr<News> news) { news->found = co_await catalogue->HasUpdate(); }

}  // namespace

TEST_CASE_FIXTURE(World, "content that is not on the device is fetched once and then read like all other") {
  const GivenContent nothing("catalogue.json", "{}");
  const std::string bundle = Zip({{"texts/garden", "roses"}});
  const auto server = New<FileServer>();
  ServeHost("assets.example", *server);
  server->files["/a/catalogue.json"] = CatalogueOf("garden.pack", bundle);

  const auto finish = [&](const Ptr<AssetDownload>& download) {
    FramesUntil(*this, [&] { return download->IsDone(); });
    CHECK(download->Progress() == 1);
    return download->HasSucceeded();
  };
  // Calls Update even when nothing was found, which must then change nothing.
  const auto update = [&](AssetCatalogue& catalogue) {
    const auto news = New<News>();
    Ask(catalogue, news).OwnedBy(catalogue);
    FramesUntil(*this, [&] { return news->found.has_value(); });
    catalogue.Update();
    return *news->found;
  };

  auto catalogue = New<AssetCatalogue>("http://assets.example/a");
  CHECK(catalogue->Find({"Garden"}).empty());
  REQUIRE(update(*catalogue));
  // The server's text now equals the one taken over.
  CHECK(!update(*catalogue));

  CHECK(catalogue->Find({"All"}).size() == 2);
  CHECK(catalogue->Find({"All", "hd"}, KeyMatch::All).size() == 1);
  CHECK(catalogue->Find({}, KeyMatch::All).empty());
  CHECK(catalogue->DownloadSize(catalogue->Find({"Room"})) == 0);
  const auto garden = catalogue->Find({"Garden"});
  CHECK(catalogue->DownloadSize(garden) == static_cast<std::int64_t>(bundle.size()));
  CHECK(!ReadContent("texts/garden"));

  CHECK(!finish(catalogue->Download(garden)));  // the server has no such file
  // The seven extra bytes change the hash, so the bundle is refused and remains to be downloaded.
  server->files["/a/garden.pack"] = bundle + "damaged";
  CHECK(!finish(catalogue->Download(garden)));
  CHECK(catalogue->DownloadSize(garden) > 0);
  server->files["/a/garden.pack"] = bundle;
  CHECK(finish(catalogue->Download(garden)));
  CHECK(catalogue->DownloadSize(garden) == 0);
  CHECK(ReadContent("texts/garden") == "roses");
  // Nothing is missing any more: the size is 0, and the download still ends as a success.
  CHECK(finish(catalogue->Download(garden)));

  // After a new start, without a server.
  catalogue = nullptr;
  Frame();
  CHECK(!ReadContent("texts/garden"));
  // Without an address only the stored catalogue and the pack beside it can answer.
  catalogue = New<AssetCatalogue>("");
  CHECK(catalogue->DownloadSize(catalogue->Find({"All"})) == 0);
  CHECK(ReadContent("texts/garden") == "roses");
  CHECK(!update(*catalogue));

  // Another content under the same name takes the place of the old one.
  catalogue = New<AssetCatalogue>("http://assets.example/a");
  server->files["/a/catalogue.json"] = CatalogueOf("garden.pack", Zip({{"texts/garden", "tulips"}}));
  REQUIRE(update(*catalogue));
  // The new hash leads to another file name, so the pack with the roses no longer counts.
  CHECK(catalogue->DownloadSize(catalogue->Find({"Garden"})) > 0);
  server->files["/a/catalogue.json"] = "{\"bundles\": 7}";
  CHECK_THROWS_AS(update(*catalogue), Error);
  // The broken text raised before anything was replaced, so both assets of the last good catalogue
  // remain.
  CHECK(catalogue->Find({"All"}).size() == 2);
  // These locations come from an older catalogue but still match by the bundle's name; its new
  // content is missing and cannot be fetched without an address.
  CHECK(!finish(New<AssetCatalogue>("")->Download(garden)));
}
