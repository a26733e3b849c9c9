#pragma once

#include <optional>

#include "city/config/languages/language.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Image;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;

// One entry of the list of languages. That of the present one is highlighted.
class LanguageButtonController final : public platform::Component {
 public:
  static void Describe(platform::Description<LanguageButtonController>);
  static LanguageButtonController& CreateButton(Language language, platform::SceneObject& parent);

  platform::Event<Language> OnClickHandler;
  void SetLock() { Lock->SetActive(true); }

 private:
  void OnWake() override;
  void OnEnable() override;
  void ShowLanguage();
  void Highlight(Language current);

  platform::Ref<platform::Image> icon;
  platform::Ref<LocalizationComponent> text, textSelected;
  platform::Ref<platform::SceneObject> layoutNormal, layoutSelected, Lock;
  std::optional<Language> language;
};

// The flag and the name of the present language.
class CurrentLanguageButtonController final : public platform::Component {
 public:
  static void Describe(platform::Description<CurrentLanguageButtonController>);
  void OnLanguageLoaded(Language language);

 private:
  void OnEnable() override;

  platform::Ref<platform::Image> icon;
  platform::Ref<LocalizationComponent> text;
};

}  // namespace Ostrel
