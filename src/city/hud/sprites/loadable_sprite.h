#pragma once

#include "city/hud/sprites/sprite_cache.h"
#include "core/results/request_result.h"
#include "platform/draw/sprite.h"
#include "platform/scenes/component.h"

namespace platform {
class HttpRequest;
class Image;
}  // namespace platform

namespace Ostrel {

// A picture that may not be in memory yet: co_await avatar->Load().
class LoadableSprite : public Vestra::CustomWait {
 public:
  LoadableSprite& Load();  // unless it is there, or on its way
  const platform::Ptr<platform::Sprite>& Sprite() const { return sprite_; }
  virtual std::string Name() const { return sprite_ ? sprite_->Name() : ""; }
  virtual bool IsLoaded() const { return static_cast<bool>(sprite_); }
  bool KeepWaiting() const override { return isLoading; }

 protected:
  virtual platform::Task<platform::Ptr<platform::Sprite>> LoadSprite() = 0;
  static platform::Task<platform::Ptr<platform::Sprite>> LoadSpriteAsset(std::string path);

  platform::Ptr<platform::Sprite> sprite_;

 private:
  platform::Task<> Fetch();

  bool isLoading = false;
};

// One of the game's own pictures.
class AssetSprite final : public LoadableSprite {
 public:
  explicit AssetSprite(platform::Ptr<platform::Sprite> sprite) { sprite_ = std::move(sprite); }
  explicit AssetSprite(std::string path) : path(std::move(path)) {}

 private:
  platform::Task<platform::Ptr<platform::Sprite>> LoadSprite() override { return LoadSpriteAsset(path); }

  std::string path;
};

// A picture from the web, which the device keeps for a while. After a failure it holds a substitute, and the
// next Load tries again.
class CachedSprite : public LoadableSprite {
 public:
  CachedSprite(SpriteCacheType cacheType, std::string cacheId, std::string url, std::string spriteName = {},
               std::string missingSpritePath = {});

  std::string Name() const override { return spriteName.empty() ? LoadableSprite::Name() : spriteName; }
  bool IsLoaded() const override { return sprite_ && !isMissingSpriteLoaded; }

 protected:
  virtual bool IsExpired(const std::string& path) const { return SpriteCache::IsExpiredByTime(path); }

 private:
  platform::Task<platform::Ptr<platform::Sprite>> LoadSprite() override;
  platform::Task<platform::Ptr<platform::Sprite>> LoadReal();  // empty, and logged, when it cannot be had

  const SpriteCacheType cacheType;
  const std::string cacheId, url, spriteName, missingSpritePath;
  bool isMissingSpriteLoaded = false;
};

// Shows such a picture, and a sign of waiting until it is there.
class CachedImage final : public platform::Component {
 public:
  static void Describe(platform::Description<CachedImage>);
  void Init(platform::Ptr<CachedSprite> sprite);

 private:
  void OnEnable() override;
  platform::Task<> Show();

  platform::Ref<platform::Image> image;
  platform::Ref<platform::SceneObject> loaderContainer;
  platform::Ptr<CachedSprite> cachedSprite;
};

}  // namespace Ostrel
