#pragma once

#include "city/windows/base_window.h"

namespace platform {
class Text;
}  // namespace platform

namespace Ostrel {

class MapAward;

struct TutorialInfoData {
  std::vector<std::string> DescriptionKeys;  // one for each view of the template
  std::string ButtonTextKey;
};

// Explains something, panel by panel.
class TutorialInfoWindow final : public BaseWindow, public IWindowFromData<TutorialInfoData> {
 public:
  static void Describe(platform::Description<TutorialInfoWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/Tutorial/TutorialInfoWindow";
  using Data = TutorialInfoData;

  struct ItemView {
    static void Describe(platform::Description<ItemView>);
    platform::Ref<platform::SceneObject> Panel;
    platform::Ref<platform::Text> Description;
  };

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void NextStep();

 private:
  std::vector<ItemView> views;
  platform::Ref<platform::Text> buttonText;  // may be empty
  std::size_t _currIndex = 0;
};

struct TutorialGiftData {
  std::string DescriptionKey;
  platform::Ref<WindowedTutorialStep> Step;  // the gift flies when it is finished
};

// Asks the server for the newcomer's gift, and closes when that has answered.
class TutorialGiftWindow final : public BaseWindow, public IWindowFromData<TutorialGiftData> {
 public:
  static void Describe(platform::Description<TutorialGiftWindow>);
  static constexpr std::string_view PATH_PREFAB = "Prefabs/UI/Windows/Tutorial/TutorialGiftWindow";
  using Data = TutorialGiftData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void TryToClose();

  platform::Ref<platform::Button> CloseButton;

 private:
  void RequestGift();
  void OnInitRequestCompleted();
  void Reset();  // he may try again
  void ShowWaiting(bool isWaiting);

  platform::Ref<platform::Text> description, ButtonText;
  platform::Ref<platform::SceneObject> Loader;
  bool IsTryingClose = false;
  platform::Ref<WindowedTutorialStep> lastStep;
};

}  // namespace Ostrel
