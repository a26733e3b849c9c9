#pragma once

#include "core/results/callback.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"

namespace Vestra {

class GDELobbyObjectData;
class UIViewController;
class UserData;

// The decorations of the garden that the player owns. Each is a look of the object at its place.
class LobbyObjectController final : public platform::Counted {
 public:
  static inline platform::Ref<LobbyObjectController> Instance;  // empty in the board editor
  LobbyObjectController();

  void AddLobbyObject(std::string_view key);  // with what belongs to it; it does not save
  static platform::Ref<GDELobbyObjectData> IsLobbyObject(std::string_view key);  // its row, or none
  bool IsCurrentSelected(std::string_view key) const;

  // Goes on when the player is not choosing a look any more.
  platform::Task<> TrySetLobbyObject(platform::Ref<GDELobbyObjectData> lobbyObjectData,
                                     Callback<> afterFinished = {}, Callback<> afterFailed = {});
  // A new decoration waits until the player chooses it: neither of these puts it up.
  bool StartChange(std::string_view key) const;
  void ShowChangeEffect(std::string_view) const {}

 private:
  void AddFrontGateBase(const GDELobbyObjectData& decoration);

  platform::Need<UserData> userData_;
  platform::Need<UIViewController> _uiViewManager;
};

}  // namespace Vestra
