#pragma once

#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "platform/object/implements.h"
#include "platform/ui/layout/layout.h"
#include "ui/screens/lobby_hud_button.h"

namespace Vestra {

class QuestLocal;
class UserData;

// In the lobby, from a certain quest on, as long as there is content to fetch.
class DownloadAssetsButton final
    : public platform::Extends<platform::Component, ILobbyHUDButtonLayout, ILobbyHUDButtonTutorial> {
 public:
  static void Describe(platform::Description<DownloadAssetsButton>);

  platform::Ref<platform::VerticalGroup> verticalLayoutGroup;  // its column

  void LayoutUpdate() override;
  void TrySetObject() override;
  void SetObject(bool onOff) override;
  bool CantEnable() override;

 private:
  void OnInjected() override;
  void Open();
  platform::Task<> FindPlacesAnew();

  platform::Need<UserData> _userData;
  platform::Ref<QuestLocal> _questLocal;
  int _quest = 1060;
};

}  // namespace Vestra
