/*
 * Keeps the start screen through scene loads, leads through the loading texts and shows the logo
 * of the current language. A timer drives the texts through ShowNext; the logo is applied when
 * enabled and again whenever the language changes.
 */
#include "ui/title/title_views.h"

#include "platform/content/terms.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(StartGameCanvas) { BASE(Component); }
DESCRIBE(TextLoad) {
  BASE(Component);
  FIELDS(_interval, _terms, _index);
}
DESCRIBE(GameTitleLogoLocalize) {
  BASE(Component);
  FIELDS(_localize, _image);
}

void StartGameCanvas::OnWake() {
  // The first one stays the Instance; a later one changes nothing.
  if (Instance) return;
  Instance = *this;
  Object().SurviveLoads();
}

// --- Texts

void TextLoad::OnStart() {
  _text = Object().Find<Text>();
  // at() throws when _index has no entry, so at least one term is needed.
  AppUtils::I2Format(_text, _terms.at(static_cast<std::size_t>(_index)));
  Every(_interval, _interval).Subscribe(this, [this] { ShowNext().OwnedBy(this); });
}

Task<> TextLoad::ShowNext() {
  constexpr float seconds = 0.25f;
  const auto count = static_cast<int>(_terms.size());
  // With three terms the third tick raises _index to 3 and leaves before the fade, so the last
  // text stays. Later ticks stop at the first test.
  if (_index >= count || ++_index == count) co_return;
  co_await FadeTo(*_text, 0, seconds).Ended();
  AppUtils::I2Format(_text, _terms[static_cast<std::size_t>(_index)]);
  FadeTo(*_text, 1, seconds);
}

// --- The logo

void GameTitleLogoLocalize::OnEnable() {
  Terms::LanguageChanged().Add(TiesWhileActive(), [this] { Apply(); });
  Apply();
}

void GameTitleLogoLocalize::OnDisable() { Release(); }

void GameTitleLogoLocalize::Apply() {
  // Released first, so that a missing translation or picture leaves no logo of the former
  // language.
  Release();
  const std::string* const translation = _image ? Terms::Find(_localize->Term()) : nullptr;
  if (!translation || translation->empty()) return;
  // "logo_english[...]" gives "logo_english"; without a bracket, find returns npos and the whole
  // text is the name.
  _origin = FindPicture(std::string_view(*translation).substr(0, translation->find('[')));
  if (!_origin) return;
  _image->SetSprite(_origin);
  _image->SetNativeSize();
  _image->SetEnabled(true);
}

void GameTitleLogoLocalize::Release() {
  _origin = nullptr;
  if (_image) _image->SetEnabled(false);
}

}  // namespace Vestra
