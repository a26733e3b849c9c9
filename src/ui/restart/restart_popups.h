#pragma once

#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class ExitGamePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<ExitGamePopup>);

 private:
  void Construct() override;

  platform::Ref<platform::Button> _buttonYes;
};

// The player has signed in or out, or has deleted his account. OK begins the merge game anew from its title.
class DialogPlatformLoginSuccessPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<DialogPlatformLoginSuccessPopup>);

  // By the texts' terms: the message alone, or the title and the message.
  using BasePopup::Show;
  void Show(std::string_view termMsg) { Show("Popup_title_loginsuccess", termMsg); }
  void Show(const char* termMsg) { Show(std::string_view(termMsg)); }  // is no bool
  void Show(std::string_view termTitle, std::string_view termMsg);

 private:
  void Construct() override;

  platform::Ref<platform::Button> _buttonOK;
  platform::Ref<platform::Text> _textMsg, _textTitle, _textOK;
};

}  // namespace Vestra
