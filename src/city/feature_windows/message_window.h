/*
 * Describes a message and the window that shows it, with one bool as the answer. The data carries
 * the words, the choice of buttons and the callback; the window starts from a result of false,
 * which only OnOkClick changes, and hands it over on closing. Data that is dropped answers by
 * itself instead.
 */
#pragma once

#include "city/windows/base_window.h"

namespace platform {
class Text;
}

namespace Ostrel {

enum class MessageButtons { OK, YES_NO };

// Its texts are translated already.
struct MessageWindowData : DefaultWindowInitializer {
  MessageWindowData(std::string labelText, MessageButtons buttons, Vestra::Callback<bool> onResult = {});

  std::string LabelText;
  MessageButtons Buttons;
  Vestra::Callback<bool> OnResult;  // once, when the window has closed; every way but "yes" is a no
  // An absent value keeps the template's words, except that without HeaderText the whole header is
  // hidden.
  std::optional<std::string> HeaderText, OkYesButtonText, NoButtonText;
  // When false the button stays as the template has it; it is not hidden.
  bool CloseButton = false;

  void OnDropped() const { OnResult(false); }
};

// Tells the player something, or asks him.
class MessageWindow final : public BaseWindow, public IWindowFromData<MessageWindowData> {
 public:
  static void Describe(platform::Description<MessageWindow>);
  using Data = MessageWindowData;
  using Buttons = MessageButtons;

  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/MessageWindow";
  static constexpr std::string_view BILLING_INITIALIZE_FAILED_PATH_PREFAB =
      "Prefabs/UI/Windows/PurchaseError/PurchaseError";
  static constexpr std::string_view RATE_APP_PATH_PREFAB = "Prefabs/UI/Windows/RateUsWindow";
  static constexpr std::string_view PREFAB_PATH_PUSH_NOTIFICATIONS =
      "Prefabs/UI/Windows/PushNotificationsWindow";

  static void MakeMessage(std::string text, Buttons buttons, Vestra::Callback<bool> callback = {});
  static void MakeOkMessage(std::string text, Vestra::Callback<> callback = {});

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnOkClick();
  // Leaves result false, so that cancelling is told as a no.
  void OnCancelClick() { Close(); }

 private:
  void OnClose() override { onResult_(result); }

  platform::Ref<platform::Text> Label, OkText, YesText, NoText,
      HeaderText;  // a template may lack any of these
  platform::Ref<platform::SceneObject> OkPanel, YesNoPanel, CloseButton, Header;
  Vestra::Callback<bool> onResult_;
  bool result = false;
};

}  // namespace Ostrel
