#pragma once

#include <string>

#include "city/net/net_status.h"
#include "core/results/callback.h"
#include "core/time/timer_manager.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// What stands in place of the game when it cannot go on. These screens outlive the scenes.
namespace Ostrel {

class LocalizationComponent;

class SystemScreen : public platform::Component {
 public:
  static void Describe(platform::Description<SystemScreen>);

 protected:
  void OnWake() override;

 private:
  platform::Ref<platform::SceneObject> preloaderPlaceHolder;
};

// Says what went wrong, and loads the game anew.
class ErrorScreen final : public SystemScreen {
 public:
  static void Describe(platform::Description<ErrorScreen>);

  // Puts a screen together, which shows itself at the end:
  //   ErrorScreen::Builder().Title("No connection").Image(status).Build();
  class Builder {
   public:
    Builder();
    Builder& Title(const std::string& text);
    Builder& Description(const std::string& text);
    Builder& PlayerId(const std::string& id);
    Builder& LoadTag(const std::string& tag);
    Builder& DebugInformation(const std::string& text);  // only in development builds
    Builder& Image(NetStatus status);
    Builder& FullDiskImage();
    Builder& ContactUsButton();
    Builder& ReloadButton(const std::string& text = {});
    ErrorScreen& Build();

   private:
    platform::Ref<ErrorScreen> window;
  };

 private:
  void OnWake() override;
  void SetOkButton(platform::Button& button, const std::string& text, void (ErrorScreen::*onClick)());
  void OnReloadClick();
  void OnContactClick();

  platform::Ref<platform::Text> title, description, playerId, loadTag, debugDescription;
  platform::Ref<platform::Button> blueOkButton, greenOkButton;
  platform::Ref<platform::Image> disconnectImage, systemErrorImage, invalidSessionImage, downloadErrorImage,
      bannedImage, fullDiskImage;
};

// The server is being repaired. The game comes back by itself.
class TechWorkScreen final : public SystemScreen {
 public:
  static void Describe(platform::Description<TechWorkScreen>);
  static TechWorkScreen& CreateError(std::string_view data);

 private:
  static constexpr int RELOAD_TIME_MINUTES = 5;  // at the latest

  void Init(std::string_view data);
  void OnUpdate() override { timerManager->Update(); }
  void OnReloadClick();

  platform::Ref<platform::Text> timer;
  platform::Ref<platform::SceneObject> timerLable, loading;
  platform::Ref<platform::Button> reloadButton, communityButton;
  const platform::Ptr<Vestra::TimerManager> timerManager = platform::New<Vestra::TimerManager>();
  bool reload = false;
};

// The server speaks only with a newer version of the game.
class WindowForceUpdate final : public SystemScreen {
 public:
  static void Describe(platform::Description<WindowForceUpdate>);
  static WindowForceUpdate& Create();

  void SetTitleTextKey(std::string_view key);
  void SetMsgTextKey(std::string_view key);
  void SetButtonTextKey(std::string_view key);
  void OnClick() { action(); }

  Vestra::Callback<> action;

 private:
  platform::Ref<LocalizationComponent> titleText, msgText, buttonText;
};

}  // namespace Ostrel
