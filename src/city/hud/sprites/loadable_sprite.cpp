/*
 * Loads pictures from the game's assets, the device's cache or the web, and shows them behind a
 * sign of waiting. Load starts Fetch, which awaits the LoadSprite of the derived class and stores
 * its result, while those who wait watch isLoading. CachedSprite tries the kept file, then the
 * network, then a substitute. CachedImage awaits that and puts the result on the screen.
 */
#include "city/hud/sprites/loadable_sprite.h"

#include "core/resources/resources_manager.h"
#include "platform/net/downloaded_picture.h"
#include "platform/net/http_request.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "telemetry/logger.h"

namespace Ostrel {

using namespace platform;

namespace {

// The server names both, and neither may lead to a file of the device.
bool IsWebAddress(std::string_view url) { return url.starts_with("https://") || url.starts_with("http://"); }
// The length 4 is given because a zero byte belongs to the forbidden characters; without it the
// set would end before that byte. "7" passes, "../3" doesn't.
bool IsPlainFileName(std::string_view name) {
  return !name.empty() && name.find_first_of(std::string_view("/\\:\0", 4)) == name.npos;
}

void LogNoTexture(std::string_view source, std::string_view state) {
  Logger::LogError(LogType::Network, Format("No texture loaded from {}; State: {}", source, state));
}

std::string FailureOf(const HttpRequest& request) {
  std::string text = ToText(request.State());
  if (!request.ErrorText().empty()) text += "; Exception: " + request.ErrorText();
  if (!request.SocketError().empty()) text += "; SocketErrorCode: " + request.SocketError();
  // An answer is read only in the state Finished. A download that succeeded but held no picture
  // also gets here, with its status.
  if (request.State() == HttpState::Finished)
    text += Format("; StatusCode: {}; Message: {}", request.Answer().status, request.Answer().message);
  return text;
}

Ptr<Sprite> SpriteOf(Bitmap pixels, const std::string& name) {
  // The size must be read before the pixels are moved into the texture.
  const Vector2 size(pixels.width, pixels.height);
  return New<Sprite>(New<Texture>(std::move(pixels), name), Rect::Between({}, size), size / 2, 100, name);
}

}  // namespace

LoadableSprite& LoadableSprite::Load() {
  if (!IsLoaded() && !isLoading) Fetch().OwnedBy(this);
  return *this;
}

Task<> LoadableSprite::Fetch() {
  sprite_ = nullptr;
  isLoading = true;
  // Runs on an exception too. Otherwise waiting would never end, and Load would never start
  // another attempt.
  const Finally done([this] { isLoading = false; });
  sprite_ = co_await LoadSprite();
}

// The path is taken by value since the coroutine may outlive the caller's string.
Task<Ptr<Sprite>> LoadableSprite::LoadSpriteAsset(std::string path) {
  const Ptr<IAssetLoadRequest> load = ResourcesManager::Instance->LoadAssetAsync<platform::Sprite>(path);
  co_await *load;
  co_return AssetAs<platform::Sprite>(load->Asset());
}

CachedSprite::CachedSprite(SpriteCacheType cacheType, std::string cacheId, std::string url,
                           std::string spriteName, std::string missingSpritePath)
    : cacheType(cacheType),
      cacheId(std::move(cacheId)),
      url(std::move(url)),
      spriteName(std::move(spriteName)),
      missingSpritePath(std::move(missingSpritePath)) {}

Task<Ptr<Sprite>> CachedSprite::LoadSprite() {
  const Ptr<platform::Sprite> real = co_await LoadReal();
  // Set on success as well, so that a good attempt clears the mark of an earlier failure.
  isMissingSpriteLoaded = !real;
  if (real) co_return real;
  if (!missingSpritePath.empty()) co_return co_await LoadSpriteAsset(missingSpritePath);
  co_return SpriteOf(Bitmap(4, 4, Pixel::Of(Color::White)), spriteName);
}

Task<Ptr<Sprite>> CachedSprite::LoadReal() {
  if (!IsWebAddress(url) || !IsPlainFileName(cacheId)) {
    LogNoTexture(url, Format("refused, for the file \"{}\"", cacheId));
    co_return nullptr;
  }
  const std::string file = InFolder(SpriteCache::GetDirPath(cacheType), cacheId + ".png");
  // A file that is expired or cannot be decoded isn't an error: the picture is downloaded, and the
  // file written over.
  if (FileExists(file) && !IsExpired(file)) {
    if (std::optional<Bitmap> kept = Bitmap::Load(file)) co_return SpriteOf(std::move(*kept), spriteName);
  }

  const auto request = New<HttpRequest>(url);
  request->Send();
  co_await request->Sent();
  std::optional<Bitmap> pixels =
      request->HasSucceeded() ? DecodeDownloaded(request->Answer().body) : std::nullopt;
  if (!pixels) {
    LogNoTexture(url, FailureOf(*request));
    co_return nullptr;
  }
  // Writes the decoded pixels as PNG, not the bytes received, so the file fits its ending whatever
  // format came. This has to happen before the pixels are moved out below.
  Fence([&] { WriteFile(file, pixels->Png()); });  // a full disk doesn't keep it from the screen
  co_return SpriteOf(std::move(*pixels), spriteName);
}

DESCRIBE(CachedImage) {
  BASE(Component);
  FIELDS(image, loaderContainer);
}

void CachedImage::Init(Ptr<CachedSprite> sprite) {
  cachedSprite = std::move(sprite);
  // On an inactive object nothing is shown yet; OnEnable does it later.
  if (IsActive()) OnEnable();
}

void CachedImage::OnEnable() {
  if (cachedSprite) Show().WhileActive(this);
}

Task<> CachedImage::Show() {
  // Init may set another sprite during the wait. The copy lets this run notice that and stop,
  // leaving the screen to the newer one.
  const Ptr<CachedSprite> shown = cachedSprite;
  loaderContainer->SetActive(true);
  image->Object().SetActive(false);
  if (!shown->IsLoaded()) co_await shown->Load();
  if (shown != cachedSprite) co_return;
  loaderContainer->SetActive(false);
  image->Object().SetActive(true);
  // After a failed load this is the substitute.
  image->SetSprite(shown->Sprite());
}

}  // namespace Ostrel
