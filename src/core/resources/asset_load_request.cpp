/*
 * Brings an asset to those who wait for it through requests that complete each other. A real
 * request completes its composite, which completes each child, and the child then calls its
 * caller's callback. Priorities travel the other way, from child to composite to real request. The
 * links are made in OnMade and may fire at once when the asset is already there.
 */
#include "core/resources/asset_load_request.h"

#include <algorithm>

#include "platform/draw/pictures/pictures.h"

namespace Ostrel {

using namespace platform;

const AssetType textureType = {
    [](std::string_view path) -> Ptr<Counted> {
      const Ptr<Sprite> picture = FindPicture(path);
      return picture ? Ptr<Counted>(picture->Picture()) : nullptr;
    },
    [](const Counted& asset) { return dynamic_cast<const Texture*>(&asset) != nullptr; }};

// An error in one handler must not keep the others waiting for good.
void IAssetLoadRequest::Complete(Ptr<Counted> asset) {
  // The asset and the flag are set before the handlers run, so a handler that asks the request, or
  // adds another handler, finds it complete.
  _asset = std::move(asset);
  _isCompleted = true;
  completed_.RaiseFenced(_asset);
}

TrivialAssetLoadRequest::TrivialAssetLoadRequest(std::string path, const AssetType& type, Ptr<Counted> asset,
                                                 const AssetCallback& callback)
    : IAssetLoadRequest(std::move(path), type) {
  // The callback comes first because the next line moves the asset away; during the callback the
  // request is not complete yet.
  callback(asset);
  Complete(std::move(asset));
}

CompositeAssetLoadRequest::CompositeAssetLoadRequest(Ptr<IAssetLoadRequest> realRequest)
    : IAssetLoadRequest(realRequest->Path, realRequest->Type), _realRequest(std::move(realRequest)) {}

void CompositeAssetLoadRequest::OnMade() {
  _realRequest->AddCompleted(this, &CompositeAssetLoadRequest::Complete);
}

void CompositeAssetLoadRequest::SetPriority(Priority priority) {
  // Urgency only rises: after High, a call with Normal still passes High on.
  _priority = std::max(_priority, priority);
  _realRequest->SetPriority(_priority);
}

void CompositeAssetLoadRequest::AddChild(ChildAssetLoadRequest& child) { _childrenRequests.push_back(child); }

void CompositeAssetLoadRequest::RemoveChild(const ChildAssetLoadRequest& child) {
  const auto found = std::ranges::find(_childrenRequests, &child, &Ptr<ChildAssetLoadRequest>::Get);
  if (found != _childrenRequests.end()) _childrenRequests.erase(found);
}

ChildAssetLoadRequest::ChildAssetLoadRequest(CompositeAssetLoadRequest& compositeRequest,
                                             AssetCallback callback)
    : IAssetLoadRequest(compositeRequest.Path, compositeRequest.Type),
      _compositeRequest(compositeRequest),
      callback_(std::move(callback)) {}

void ChildAssetLoadRequest::OnMade() {
  // The child must be listed first: on a completed composite, AddCompleted calls Finish at once,
  // and a child added after that would stay in the list.
  _compositeRequest->AddChild(*this);
  _compositeRequest->AddCompleted(this, &ChildAssetLoadRequest::Finish);
}

void ChildAssetLoadRequest::Finish(const Ptr<Counted>& asset) {
  _compositeRequest->RemoveChild(*this);
  Complete(asset);
  callback_(asset);
}

void ChildAssetLoadRequest::SetPriority(Priority priority) {
  // The Ref does not keep the composite alive, so it may be gone by now.
  if (_compositeRequest) _compositeRequest->SetPriority(priority);
}

ResourcesAssetLoadRequest::ResourcesAssetLoadRequest(std::string path, const AssetType& type)
    : IAssetLoadRequest(std::move(path), type), _request(ContentLoad::Begin(Path, type.load)) {}

void ResourcesAssetLoadRequest::OnMade() {
  _request->OnDone.Add(this, [this] { Complete(_request->Content()); });
}

void AssetLoadRequestsBarrier::Add(IAssetLoadRequest& request) {
  // Listed before the handler is added, since a request that is already complete is erased right
  // there. The erasure takes out all entries of that request, so adding one twice does no harm.
  requests.push_back(request);
  request.AddCompleted(this, [this, done = &request] {
    std::erase_if(requests, [done](const Ptr<IAssetLoadRequest>& one) { return one == done; });
  });
}

}  // namespace Ostrel
