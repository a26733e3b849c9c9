#pragma once

#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

// A language to choose, or the present one.
class LanguageItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<LanguageItemView>);

  platform::Button& Choose() const { return *Btn_Language; }
  void SetLanguage(int index, std::string_view language);
  void SetOnOff(bool onOff);  // off: the present one

 private:
  platform::Ref<platform::Button> Btn_Language, Btn_LanguageOff;
  platform::Ref<platform::Text> Text_Name, Text_NameOff;
};

// Changes the language of the whole game, which then begins anew.
class LanguagePopup final : public BasePopup {
 public:
  static void Describe(platform::Description<LanguagePopup>);

  void OnButtonClicked(std::string_view language);

 private:
  void OnStartShow() override;
  void ShowLanguages();
  void Ask(const std::string& language);

  std::vector<platform::Ref<LanguageItemView>> Btn_Languages;
  platform::Ref<platform::RectTransform> ItemParent;
  bool initialized = false;
};

}  // namespace Vestra
