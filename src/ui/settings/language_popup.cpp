/*
 * Lists the languages that Terms offers and switches to the one the player confirms. The list is
 * built at the first opening. A click on an item leads through Ask, which puts the question, to
 * OnButtonClicked, which sets and stores the language and publishes ReloadMain.
 */
#include "ui/settings/language_popup.h"

#include "app/messages.h"
#include "city/config/languages/localization.h"
#include "platform/content/terms.h"
#include "platform/files/key_value_file.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "scene/localized_text.h"
#include "ui/popups/dialog_popups.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(LanguageItemView) {
  BASE(Component);
  FIELDS(Btn_Language, Btn_LanguageOff, Text_Name, Text_NameOff);
}
DESCRIBE(LanguagePopup) {
  BASE(BasePopup);
  FIELDS(Btn_Languages, ItemParent);
}

namespace {

std::string NameOfLanguage(std::string_view language) {
  // The key is built from the language, so each needs a term of its own: English would be looked
  // up as UILanguage_NameEnglish.
  return AppUtils::I2Format("UILanguage_Name" + std::string(language));
}

}  // namespace

void LanguageItemView::SetLanguage(int, std::string_view language) {
  for (const auto& text : {Text_Name, Text_NameOff}) text->SetText(NameOfLanguage(language));
}

void LanguageItemView::SetOnOff(bool onOff) {
  Btn_Language->Object().SetActive(onOff);
  Btn_LanguageOff->Object().SetActive(!onOff);
}

void LanguagePopup::OnStartShow() {
  BasePopup::OnStartShow();
  // ShowLanguages adds click handlers, so a second run would make one click ask twice.
  if (!std::exchange(initialized, true)) ShowLanguages();
}

void LanguagePopup::ShowLanguages() {
  constexpr int inRow = 2, rowHeight = 160, gap = 10;
  const std::vector<std::string_view> languages = Terms::Languages();
  int shown = 0;
  for (std::size_t i = 0; i < Btn_Languages.size(); ++i) {
    LanguageItemView& item = *Btn_Languages[i];
    // Slots beyond the number of languages are hidden; languages beyond the number of slots are
    // not listed.
    item.Object().SetActive(i < languages.size());
    if (i >= languages.size()) continue;
    ++shown;
    // The click handler needs an owned string, as it outlives this local list of views.
    const std::string language(languages[i]);
    item.SetLanguage(static_cast<int>(i), language);
    item.SetOnOff(language != Terms::Language());
    item.Choose().OnClick.Add(this, [this, language] { Ask(language); });
  }
  if (!ItemParent) return;
  // Rounded up: 5 languages give (5 + 1) / 2 = 3 rows, and 3 * 160 - 10 = 470 in height, since the
  // last row needs no gap below it.
  const int rows = (shown + inRow - 1) / inRow;
  ItemParent->SetSize({ItemParent->Width(), static_cast<float>(rows * rowHeight - gap)});
}

void LanguagePopup::Ask(const std::string& language) {
  const auto question = UIViewController::GetView<RequestPopup>("Request");
  if (!question) return;
  question->DialogForget(AppUtils::I2Format("UILanguage_ChangeDesc", NameOfLanguage(language)),
                         "UINameKey_Language", "Dialog_OK", "Text_Cancel", {this, [this, language] {
                                                                              _viewManager->HideAll();
                                                                              OnButtonClicked(language);
                                                                            }});
}

void LanguagePopup::OnButtonClicked(std::string_view language) {
  if (GameSoundController::Instance) GameSoundController::Instance->PlaySfx(SFX::xu_changjiande_dianji);
  Terms::SetLanguage(language);  // every text on the screen follows, and the save
  // Must follow SetLanguage, because what is stored is the language that Terms now reports, not
  // the argument.
  Preferences().Set("Localize", Terms::Language());
  Ostrel::Localization::FollowMergeLanguage();
  Publish(ReloadMain());
}

}  // namespace Vestra
