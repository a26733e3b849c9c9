#pragma once

#include "core/results/callback.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Vestra {

// One message and one button.
class NoticePopup : public BasePopup {
 public:
  static void Describe(platform::Description<NoticePopup>);

  virtual void SetView(std::string_view descriptionKey, Callback<> closeAction = {});
  virtual void OnCloseButtonClicked();

 protected:
  void Construct() override;
  void HideSelf() { Close(); }

  platform::Ref<platform::Text> Text_Description;
  platform::Ref<platform::Button> Btn_Close;
  Callback<> onCloseAction;
};

namespace Social {

// One question and two answers.
class RequestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<RequestPopup>);

  void SetView(std::string_view descriptionKey, Callback<> onYes, Callback<> onClose);
  void OnYesButtonClicked();
  void OnCloseButtonClicked();
  void HideSelf() { Close(); }

 private:
  void Construct() override;

  platform::Ref<platform::Text> Text_Description;
  platform::Ref<platform::Button> Btn_Yes, Btn_No;
  Callback<> onYesAction, onCloseAction;
};

// A message over the popups that are open; they are back afterwards. Both are terms.
void ShowDialog(std::string_view message, std::string_view title = "UINameKey_Friends");
inline void ShowNetworkFailure(std::string_view title = "UINameKey_Friends") {
  ShowDialog("MailBox_NetworkFailDescription", title);
}

}  // namespace Social

}  // namespace Vestra
