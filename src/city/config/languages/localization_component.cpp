#include "city/config/languages/localization_component.h"

#include "core/text/letters.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

DESCRIBE(LocalizationComponent) {
  BASE(Component);
  FIELDS(tag, textTransform);
}
DESCRIBE(ArabicText) { BASE(Text); }

void LocalizationComponent::SetAsLangKey(std::string_view key) {
  if (!key.empty() && key == tag) return;
  Reset();
  tag = key;
  UpdateTextIfActiveAndEnabled();
}

void LocalizationComponent::Set(LocParams parameters) {
  Reset();
  locParams = std::move(parameters);
  UpdateTextIfActiveAndEnabled();
}

void LocalizationComponent::Reset() {
  tag.clear();
  localizedTextGetter = nullptr;
  locParams.reset();
  textTransform = TextTransform::None;
}

void LocalizationComponent::Transform(TextTransform transform) {
  textTransform = transform;
  UpdateText();
}

void LocalizationComponent::UpdateTextIfActiveAndEnabled() {
  if (IsActive()) UpdateText();
}

void LocalizationComponent::UpdateText() {
  if (!text_) return;
  postprocessor->OnBeforeTextSet();
  text_->SetText(GetLocalizedText());
}

std::string LocalizationComponent::GetLocalizedText() const {
  std::string text;
  if (!tag.empty()) {
    text = Localization::Loc(tag);
  } else if (localizedTextGetter) {
    text = localizedTextGetter->Get();
  } else if (locParams) {
    text = Localization::LocEx(*locParams);
  } else {
    return "#NO_TAG";
  }
  switch (textTransform) {
    case TextTransform::Uppercase:
      return InCapitals(text);
    case TextTransform::Lowercase:
      return InSmallLetters(text);
    default:
      return text;
  }
}

void LocalizationComponent::OnWake() {
  text_ = Object().Find<Text>();
  postprocessor.emplace(text_);
}

void LocalizationComponent::OnEnable() {
  Localization::CurrentLanguage().Subscribe(TiesWhileActive(), [this] {
    try {
      UpdateText();
    } catch (...) {
      Report::Error(std::current_exception());
    }
  });
}

void LocalizationComponent::OnUpdate() {
  if (text_) postprocessor->Update(tag);
}

std::string ArabicText::Shown() const { return ShapeRemainingArabic(GetText()); }

}  // namespace Ostrel
