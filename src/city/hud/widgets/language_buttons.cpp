/*
 * Shows languages as a flag and a name, both for the entries of a list and for the present
 * language alone. An entry is created for one language, passes it on when clicked, and switches
 * between its normal and selected layouts as the current language changes. The other component
 * takes flag and name from the current language itself, by a subscription made when it is enabled.
 */
#include "city/hud/widgets/language_buttons.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/hud/icons/icons_manager.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// The image is enabled from the callback handed to the icons manager, not directly here.
void ShowFlag(Image& icon, Language language) {
  IconsManager::SetWaitAssetToImage(icon, LangIconFileResolver::GetIconFileName(language),
                                    {icon, [icon = &icon] { icon->SetEnabled(true); }});
}

}  // namespace

DESCRIBE(LanguageButtonController) {
  BASE(Component);
  FIELDS(icon, text, textSelected, layoutNormal, layoutSelected, Lock);
}

LanguageButtonController& LanguageButtonController::CreateButton(Language language, SceneObject& parent) {
  auto& button = *ResourcesManagerExt::InstantiatePrefab<LanguageButtonController>(
      *ResourcesManager::Instance, "Prefabs/UI/Windows/SettingsWindow/LanguageButton", &parent);
  // The language must be set before ShowLanguage, which dereferences it. An entry enabled before
  // this point has none yet, hence the check in OnEnable.
  button.language = language;
  button.ShowLanguage();
  return button;
}

void LanguageButtonController::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [this] {
    if (language) OnClickHandler(*language);
  });
  Localization::CurrentLanguage().Subscribe(this, &LanguageButtonController::Highlight);
}

void LanguageButtonController::OnEnable() {
  if (language) ShowLanguage();
}

void LanguageButtonController::ShowLanguage() {
  ShowFlag(*icon, *language);
  for (const auto& name : {text, textSelected}) name->SetAsLangKey(LangNameKeyResolver::GetKey(*language));
  Highlight(Localization::CurrentLanguage());
}

void LanguageButtonController::Highlight(Language current) {
  // An entry without a language equals no current language, so it gets the normal layout.
  layoutSelected->SetActive(language == current);
  layoutNormal->SetActive(language != current);
}

DESCRIBE(CurrentLanguageButtonController) {
  BASE(Component);
  FIELDS(icon, text);
}

void CurrentLanguageButtonController::OnEnable() {
  Localization::CurrentLanguage().Subscribe(
      TiesWhileActive(), [self = Ref(*this)](Language language) { self->OnLanguageLoaded(language); });
}

void CurrentLanguageButtonController::OnLanguageLoaded(Language language) {
  ShowFlag(*icon, language);
  text->SetAsLangKey(LangNameKeyResolver::GetKey(language));
}

}  // namespace Ostrel
