#pragma once

#include <string>
#include <vector>

#include "platform/loop/task.h"
#include "platform/object/ordered_map.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout.h"
#include "ui/screens/lobby_hud_button.h"

namespace Vestra {

// The two columns of buttons in the lobby. Whoever covers the lobby says so under a key; when the last key
// has gone, the buttons come back.
class LobbyUIController final : public platform::Component {
 public:
  static void Describe(platform::Description<LobbyUIController>);
  static inline platform::Ref<LobbyUIController> Instance;

  void Push(const std::string& key, LobbyBtnType btnType);  // a known key keeps its place
  void Pop(const std::string& key);
  int GetCount() const { return static_cast<int>(uiStack.size()); }
  platform::Task<> WaitUntilShow();  // until nothing covers the lobby
  bool IsAway() const { return isPutAside_ || !uiStack.empty(); }

  void Show(LobbyBtnType btnType, float duration);  // and hides the others
  void Hide(float duration);                        // until Show, also when a key goes meanwhile
  void GiveBack();                                  // after Hide, once nothing covers the lobby
  void ShowCanvas(bool show);                       // with all that stands on it

  void AddLobbyHUDButton(const platform::Ref<LobbyHUDButton>& button);
  void RemoveLobbyHUDButton(const platform::Ref<LobbyHUDButton>& button);
  void UpdateMissionGameBtnPos();

  void Test_Push(LobbyBtnType btnType) { Push(std::to_string(GetCount()), btnType); }
  void Test_Pop();

 private:
  void OnInjected() override;
  void Slide(LobbyHUDButton& button, float duration) const;
  void SlideAllAway(float duration);
  void Tell() const;
  platform::Task<> FindPlacesAnew();

  std::vector<platform::Ref<LobbyHUDButton>> _lobbyButtons;
  LobbyBtnType _currentBtnType{};
  bool isPutAside_ = false;
  platform::Ref<platform::VerticalGroup> _verticalLayoutGroup, _verticalLayoutGroupLeft;
  platform::Ref<platform::CanvasGroup> _canvasGroup;
  platform::Ptr<platform::Tie> timer;
  platform::OrderedMap<std::string, LobbyBtnType> uiStack;
};

}  // namespace Vestra
