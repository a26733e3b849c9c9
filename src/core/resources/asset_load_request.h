#pragma once

#include <string>
#include <vector>

#include "core/results/callback.h"
#include "core/results/request_result.h"
#include "platform/content/content_load.h"
#include "platform/object/enum.h"

namespace platform {
class Texture;
}

namespace Ostrel {

// What can be asked for by a path: pictures, templates, sounds and all other classes that are loaded by name.
struct AssetType {
  platform::Ptr<platform::Counted> (*load)(std::string_view path);  // none when there is nothing of that path
  bool (*matches)(const platform::Counted& asset);
};
template <class T>
inline constexpr AssetType assetType = {
    [](std::string_view path) -> platform::Ptr<platform::Counted> { return T::Load(path); },
    [](const platform::Counted& asset) { return dynamic_cast<const T*>(&asset) != nullptr; }};

// A texture is that of the picture of the name, and none where there is no picture.
extern const AssetType textureType;
template <>
inline constexpr const AssetType& assetType<platform::Texture> = textureType;

// None when the asset is of another type.
template <class T>
platform::Ptr<T> AssetAs(const platform::Ptr<platform::Counted>& asset) {
  return dynamic_cast<T*>(asset.Get());
}

// What is done with an asset once it is there, or with none when there is no such asset. It falls silent with
// its owner: {this, &Card::ShowPicture}.
using AssetCallback = Vestra::Callback<platform::Ptr<platform::Counted>>;
template <class T>
class AssetAction final : public AssetCallback {
 public:
  AssetAction() = default;
  template <class Owner, class F>
  AssetAction(Owner&& owner, F action)
      : AssetCallback(owner, [receiver = platform::internal::OwnerOf(owner),
                              action](const platform::Ptr<platform::Counted>& asset) mutable {
          Vestra::Tell(*receiver, action, AssetAs<T>(asset));
        }) {}
};

ENUM(Priority, Low, Normal, High);

// An asset that is being loaded. It completes once, with the asset or with none; flows can await it.
class IAssetLoadRequest : public Vestra::CustomWait {
 public:
  const std::string Path;
  const AssetType& Type;

  bool IsCompleted() const { return _isCompleted; }
  bool KeepWaiting() const override { return !_isCompleted; }
  const platform::Ptr<platform::Counted>& Asset() const { return _asset; }

  // Add(this, &Window::Show), or a closure; both may leave the asset out. One that is there already comes at
  // once.
  template <class Owner, class F>
  void AddCompleted(Owner&& owner, F handler) {
    platform::Event<platform::Ptr<platform::Counted>> now;
    (_isCompleted ? now : completed_).Add(owner, std::move(handler));
    now.Raise(_asset);
  }
  template <class Owner, class F>
  void RemoveCompleted(Owner&& owner, F member) {
    completed_.Remove(owner, member);
  }

  void Complete(platform::Ptr<platform::Counted> asset);
  virtual void SetPriority(Priority priority) = 0;

 protected:
  IAssetLoadRequest(std::string path, const AssetType& type) : Path(std::move(path)), Type(type) {}

 private:
  bool _isCompleted = false;
  platform::Ptr<platform::Counted> _asset;
  platform::Event<platform::Ptr<platform::Counted>> completed_;
};

// The asset is at hand, or there is none: complete from the start.
class TrivialAssetLoadRequest final : public IAssetLoadRequest {
 public:
  TrivialAssetLoadRequest(std::string path, const AssetType& type, platform::Ptr<platform::Counted> asset,
                          const AssetCallback& callback);
  void SetPriority(Priority) override {}
};

class ChildAssetLoadRequest;

// One real load that several callers share. It is as urgent as the most urgent of them.
class CompositeAssetLoadRequest final : public IAssetLoadRequest {
 public:
  explicit CompositeAssetLoadRequest(platform::Ptr<IAssetLoadRequest> realRequest);
  void SetPriority(Priority priority) override;

  void AddChild(ChildAssetLoadRequest& child);
  void RemoveChild(const ChildAssetLoadRequest& child);

 private:
  void OnMade() override;

  Priority _priority = Priority::Low;
  platform::Ptr<IAssetLoadRequest> _realRequest;
  std::vector<platform::Ptr<ChildAssetLoadRequest>> _childrenRequests;
};

// The share of one caller in a load.
class ChildAssetLoadRequest final : public IAssetLoadRequest {
 public:
  ChildAssetLoadRequest(CompositeAssetLoadRequest& compositeRequest, AssetCallback callback);
  void SetPriority(Priority priority) override;

 private:
  void OnMade() override;
  void Finish(const platform::Ptr<platform::Counted>& asset);

  platform::Ref<CompositeAssetLoadRequest> _compositeRequest;
  AssetCallback callback_;
};

// A resource of the program, read in one of the next frames.
class ResourcesAssetLoadRequest final : public IAssetLoadRequest {
 public:
  ResourcesAssetLoadRequest(std::string path, const AssetType& type);
  void SetPriority(Priority priority) override { _request->SetPriority(static_cast<int>(priority)); }

 private:
  void OnMade() override;

  platform::Ptr<platform::ContentLoad> _request;
};

// Waits for all requests that were added to it, and can be used again.
class AssetLoadRequestsBarrier : public Vestra::CustomWait {
 public:
  void Add(IAssetLoadRequest& request);
  int RequestsCount() const { return static_cast<int>(requests.size()); }
  bool KeepWaiting() const override { return !requests.empty(); }

 private:
  std::vector<platform::Ptr<IAssetLoadRequest>> requests;
};

}  // namespace Ostrel
