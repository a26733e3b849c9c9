/*
 * Tests downloaded pictures against a small server inside the test world, without a real network.
 * Loaded requests a picture and runs frames until the wait is over, and Kept tells which files
 * were left behind. One test follows a file through its lifetime, the other goes through failures.
 */
#include "city/hud/sprites/loadable_sprite.h"

#include "platform/loop/world.h"
#include "platform/net/testing.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct Gallery : World {
  Gallery() {
    // The server already exists here, since members with initialisers are built before the
    // constructor's body.
    ServeHost("faces.example", *server);
    server->files = {{"/ann", Bitmap(6, 4, Pixel::Of(Color::Black)).Png()},
                     {"/junk", "no picture"},
                     {"/drawing", R"(<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>)"}};
  }
  Ptr<CachedSprite> Loaded(std::string id, std::string url) {
    const auto sprite = New<CachedSprite>(SpriteCacheType::Avatars, id, url, "face");
    sprite->Load();
    // Waiting ends after a failure too, so this returns in either case.
    FramesUntil(*this, [&] { return !sprite->KeepWaiting(); });
    return sprite;
  }
  static std::vector<std::string> Kept() {
    return FilesIn(SpriteCache::GetDirPath(SpriteCacheType::Avatars));
  }

  const Ptr<FileServer> server = New<FileServer>();
};

}  // namespace

TEST_CASE_FIXTURE(Gallery, "pictures: one from the web is kept on the device for a day") {
  CHECK(Loaded("7", "https://faces.example/ann")->Sprite()->Area().width == 6);
  // From here on the server has nothing, so a picture can come only from the kept file.
  server->files.clear();
  const DateTime written =
      LastWriteTime(InFolder(SpriteCache::GetDirPath(SpriteCacheType::Avatars), "7.png"));

  // Times are counted from the file's own date: after 23 hours it is within its day, after 25 it
  // is past it.
  clock.Set(written + TimeSpan::Hours(23));
  SpriteCache::DeleteExpiredByTime(SpriteCacheType::Avatars);
  CHECK(Loaded("7", "https://faces.example/ann")->IsLoaded());

  clock.Set(written + TimeSpan::Hours(25));
  SpriteCache::DeleteExpiredByTime(SpriteCacheType::Avatars);
  CHECK(Kept().empty());
}

TEST_CASE_FIXTURE(Gallery,
                  "pictures: what is missing, broken or leads to a file gives a substitute and is not kept") {
  for (const auto& [id, url] : {std::pair("1", "https://faces.example/nobody"),
                                {"2", "https://faces.example/junk"},
                                {"2", "https://faces.example/drawing"},
                                {"../3", "https://faces.example/ann"},
                                {"4", "file:///etc/hostname"}}) {
    const auto sprite = Loaded(id, url);
    // The substitute is there to be shown, yet doesn't count as loaded.
    CHECK_FALSE(sprite->IsLoaded());
    CHECK(sprite->Sprite());
    CHECK(sprite->Name() == "face");
    const std::vector<std::string> errors = TakeErrors();
    // Stops the test before errors[0] is read from an empty list.
    REQUIRE(errors.size() == 1);
    CHECK(errors[0].contains(Format("No texture loaded from {}", url)));
  }
  CHECK(Kept().empty());
}
