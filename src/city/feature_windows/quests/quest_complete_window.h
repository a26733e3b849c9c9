#pragma once

#include "city/feature_windows/rewards/appearing_awards_window.h"

namespace platform {
class Button;
class Image;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class QuestDescription;

struct QuestCompleteWindowData {
  int QuestId = 0;
  Vestra::Callback<> OnClose;  // gives the awards
  bool CanShowAd = false;
};

// Thanks the player and shows what he has earned. All that it gives itself is the second helping for a film.
class QuestCompleteWindow final : public AppearingAwardsWindow {
 public:
  static void Describe(platform::Description<QuestCompleteWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/QuestCompleteWindow/QuestCompleteWindow";
  using Data = QuestCompleteWindowData;

  static void AddWindowToQueue(const Data& data);
  using BaseWindow::Init;
  void Init(const Data& completed);
  void OnDoubleClick();

 private:
  void OnClose() override;
  void ShowSticker();
  void ShowAwards();
  void ShowButtons();
  void SetWaiting(bool isWaiting);
  void OnShowAdComplete(bool adCompleted, const std::string& transactionId);
  void OnShowAdFinishedComplete(bool adCompleted);

  platform::Ref<platform::Image> personageImage, stickerImage;
  platform::Ref<LocalizationComponent> questNameTextField, questCompleteTextField, buildButtonTextFiled;
  platform::Ref<platform::SceneObject> stickerContainer, awardsLayout, loaderBG;
  platform::Ref<platform::Button> closeButton, buildButton, doubleButton;

  Data data;
  platform::Ptr<QuestDescription> quest_;
};

}  // namespace Ostrel
