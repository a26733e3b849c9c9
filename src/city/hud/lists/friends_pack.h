#pragma once

#include "city/hud/lists/data_views.h"
#include "city/social/friend.h"
#include "core/widgets/widget_extensions.h"
#include "platform/scenes/template.h"

namespace Ostrel {

struct FriendsPackData {
  FriendList Friends;
};

// One row of a list of friends. Places without a friend stay, unseen. A TView is an IReusable of a friend.
template <class TView, class TData = FriendsPackData>
class AbstractFriendsPack : public platform::Component, public IReusable<TData> {
 public:
  int MaxFriendsCount() const { return maxFriendsCount; }
  const std::vector<platform::Ref<TView>>& FriendViews() const { return friendViews; }

  void Reuse(const TData& data) override {
    for (std::size_t place = 0; place < friendViews.size(); ++place) {
      const bool isTaken = place < data.Friends.size();
      if (isTaken) friendViews[place]->Reuse(data.Friends[place]);
      Vestra::CanvasGroupExt::SetVisible(
          friendViews[place]->Object().template FindOrAdd<platform::CanvasGroup>(), isTaken);
    }
  }

 protected:
  void OnWake() override {
    for (int place = 0; place < maxFriendsCount; ++place)
      friendViews.push_back(platform::Instantiate(*friendViewPrefab, &Object()).template Find<TView>());
  }

  // The row's own description names these.
  platform::Ptr<platform::Template> friendViewPrefab;
  int maxFriendsCount = 1;

 private:
  std::vector<platform::Ref<TView>> friendViews;
};

}  // namespace Ostrel
