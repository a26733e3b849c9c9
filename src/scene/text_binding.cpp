/*
 * Puts translated texts on the screen and leaves on each a Localize that holds its term, its font
 * term and a copy of its values, so that the text can be put together again in another language.
 * Bind leaves this record, and the public functions then set or type the words of the present
 * language themselves. FollowLanguage connects Localize with Terms, once while the program starts
 * and again before each binding.
 */
#include "scene/text_binding.h"

#include <deque>

#include "platform/loop/frame.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/ui/graphics/localize.h"

namespace Vestra::AppUtils {

using namespace platform;

namespace {

constexpr std::string_view normalFont = "Font_Normal";
constexpr float secondsPerLetter = 0.035f;

struct TermTexts final : ITermSource {
  // An unknown term leaves text as it was and gives false.
  bool Translate(std::string_view term, std::string& text) const override {
    const std::string* found = Terms::Find(term);
    if (found) text = *found;
    return found;
  }
  std::string FontOf(std::string_view term) const override {
    const std::string* found = Terms::Find(term);
    return found ? *found : std::string();
  }
};

// From the start of the program on: templates have bound texts too.
void FollowLanguage() {
  // Both statics are made on the first call only, so the repeated calls from Bind add no second
  // listener.
  static const TermTexts texts;
  static const Ptr<Tie> changes =
      MakeForGood([] { return Terms::LanguageChanged().Add(Platform(), &Localize::ShowAllAnew); });
  Localize::SetSource(&texts);
}
[[maybe_unused]] const bool follows = (FollowLanguage(), true);

// The values of a bound text, with texts of their own.
class KeptValues final : public TermArguments {
 public:
  KeptValues(std::string_view key, std::span<const PlaceValue> values) : key_(key) {
    for (const PlaceValue& value : values) {
      const bool isText = value.kind == PlaceValue::Kind::Text;
      // A deque does not move its elements when it grows at the end, so what values_ refers to in
      // texts_ stays in place. A vector would move short strings.
      values_.push_back(isText ? PlaceValue(texts_.emplace_back(value.text)) : value);
    }
  }
  // The text handed in is ignored: key_ is looked up anew in whatever language is set at the time
  // of the call.
  std::string Fill(std::string_view) const override { return FormatTerm(key_, Terms::Language(), values_); }

 private:
  std::string key_;
  std::deque<std::string> texts_;
  std::vector<PlaceValue> values_;
};

void Bind(Text& text, std::string_view key, std::span<const PlaceValue> values,
          std::string_view font = normalFont) {
  FollowLanguage();
  // Without a key there are no values to fill in, and only the font term is left to follow the
  // language.
  text.Object().FindOrAdd<Localize>().SetTerms(
      std::string(key), std::string(font),
      key.empty() ? nullptr : Ptr<TermArguments>(New<KeptValues>(key, values)));
}

}  // namespace

void BindTerm(Text& text, std::string_view key, std::span<const PlaceValue> values) {
  if (!CheckI2Key(key)) {
    WarnOfMissingTerm(key);
    return text.SetText("<color=red>Localization Not Found</color>");
  }
  Bind(text, key, values);
  text.SetText(FormatTerm(key, Terms::Language(), values));
}

void FormatBoundTerm(Text& text, std::span<const PlaceValue> values) {
  const Localize& binding = text.Object().FindOrAdd<Localize>();
  // Taken out as strings of their own, since Bind sets new terms on this same Localize and the
  // term is needed once more after that.
  const std::string term = binding.Term(), font = binding.FontTerm();
  Bind(text, term, values, font);
  text.SetText(FormatTerm(term, Terms::Language(), values));
}

void RevealTerm(const Ref<Text>& text, std::string_view key, std::span<const PlaceValue> values) {
  if (!text) return;
  if (!CheckI2Key(key)) {
    WarnOfMissingTerm(key);
    return text->SetText(std::string("<color=red>").append(key).append("</color>"));
  }
  Bind(*text, key, values);
  text->SetText("");
  // An earlier typing that still runs would go on writing into the text.
  StopTweens(text);
  const std::string value = FormatTerm(key, Terms::Language(), values);
  // The time grows with the letters, so that long and short texts are typed at the same speed: 20
  // letters take 0.7 seconds.
  TypeTo(*text, value, secondsPerLetter * static_cast<float>(CountLetters(value)));
}

void ShowWithFont(const Ref<Text>& text, std::string value) {
  if (!text) return;
  Bind(*text, {}, {});
  text->SetText(std::move(value));
}

}  // namespace Vestra::AppUtils
