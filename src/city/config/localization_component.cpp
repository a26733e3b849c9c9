/*
 * Keeps a Text widget filled from one source at a time: a key, a function, or a key with values.
 * Choosing a source drops the one before and writes the text if the component is active. Enabling
 * subscribes to the language, which writes the text at once and again at each change. Every write
 * notes its frame, and OnUpdate later checks whether the text was cropped. ArabicText keeps its
 * source text and shapes just what is drawn.
 */
#include "city/config/localization_component.h"

#include "core/helpers/scene_objects.h"
#include "core/text/letters.h"
#include "platform/draw/text/arabic.h"
#include "platform/draw/text/font.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "telemetry/city/analytics.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;

DESCRIBE(LocalizationComponent) {
  BASE(Component);
  FIELDS(tag, textTransform);
}
DESCRIBE(ArabicText) { BASE(Text); }

namespace {

constexpr int MAX_REPORT_TEXT_LENGTH = 10, MAX_REPORT_SCENE_DEPTH = 10;

std::string Shortened(std::string_view text) {
  std::string letters;
  // Counts letters and not bytes, so that no UTF-8 sequence is cut in two.
  for (std::size_t at = 0, count = 0; at < text.size() && count < MAX_REPORT_TEXT_LENGTH; ++count) {
    AddLetter(letters, NextLetter(text, at));
  }
  return letters;
}

// Texts that do not fit into their place are told, so that somebody shortens them.
void ReportIfCropped(const Text& text, const std::string& tag) {
  const int cropped = text.Layout().Characters() - text.Layout().ShownCharacters();
  if (cropped < 1) return;
  Analytics::Instance->TrackCroppedText(tag.empty() ? Shortened(text.GetText()) : tag,
                                        Vestra::TransformExt::GetPath(text.Object(), MAX_REPORT_SCENE_DEPTH),
                                        cropped, ToText<Language>(Localization::CurrentLanguage()));
}

}  // namespace

void LocalizationComponent::SetAsLangKey(std::string_view key) {
  // The same key again changes nothing, and a transform chosen earlier stays.
  if (key == tag) return;
  Reset();
  tag = key;
  UpdateTextIfActiveAndEnabled();
}

void LocalizationComponent::Set(LocParams parameters) {
  Reset();
  locParams_ = std::move(parameters);
  UpdateTextIfActiveAndEnabled();
}

// The transform goes too, so ToUpper has to follow the choice of a source and not come before it.
void LocalizationComponent::Reset() {
  tag.clear();
  localizedTextGetter_ = nullptr;
  locParams_.reset();
  textTransform = TextTransform::None;
}

void LocalizationComponent::Transform(TextTransform transform) {
  textTransform = transform;
  // Writes even while the component is inactive, unlike the choice of a source.
  UpdateText();
}

void LocalizationComponent::UpdateTextIfActiveAndEnabled() {
  if (IsActive()) UpdateText();
}

void LocalizationComponent::UpdateText() {
  // The widget is looked up on waking. Without one there is nothing to write and no frame to note.
  if (!text_) return;
  lastFrameTextSet_ = FrameNumber();
  text_->SetText(GetLocalizedText());
}

std::string LocalizationComponent::GetLocalizedText() const {
  std::string text;
  if (!tag.empty()) {
    text = Localization::Loc(tag);
  } else if (localizedTextGetter_) {
    text = localizedTextGetter_->Get();
  } else if (locParams_) {
    text = Localization::LocEx(*locParams_);
  } else {
    return "#NO_TAG";
  }
  // Applied after the lookup, so values put into the text change their case as well.
  switch (textTransform) {
    case TextTransform::Uppercase:
      return InCapitals(text);
    case TextTransform::Lowercase:
      return InSmallLetters(text);
    default:
      return text;
  }
}

void LocalizationComponent::OnWake() { text_ = Object().Find<Text>(); }

void LocalizationComponent::OnEnable() {
  // The subscription lasts while the component is active. A change missed in between is made up
  // for by the call on subscribing.
  Localization::CurrentLanguage().Subscribe(TiesWhileActive(), [this] {
    // A getter or a lookup may throw. The error is reported here so that it does not escape into
    // whoever changed the language.
    try {
      UpdateText();
    } catch (...) {
      Report::Error(std::current_exception());
    }
  });
}

// The frame after it was set, the text has been laid out.
void LocalizationComponent::OnUpdate() {
  if (lastFrameTextSet_ < 0 || lastFrameTextSet_ == FrameNumber() || !text_) return;
  // Cleared before the report, so that a text is looked at once even if reporting throws. -1 means
  // there is nothing to look at.
  lastFrameTextSet_ = -1;
  ReportIfCropped(*text_, tag);
}

std::string ArabicText::Shown() const { return NeedsShaping(GetText()) ? ShapeArabic(GetText()) : GetText(); }

}  // namespace Ostrel
