#pragma once

#include "city/config/languages/localization.h"
#include "city/config/languages/text_change_postprocessor.h"

namespace Ostrel {

ENUM(TextTransform, None, Uppercase, Lowercase);

// Owns what the text of its object shows: the translation of a key, with or without values, or what a
// function gives. It is looked up anew whenever the component is switched on or the language changes.
class LocalizationComponent final : public platform::Component {
 public:
  static void Describe(platform::Description<LocalizationComponent>);

  void SetAsLangKey(std::string_view key);
  template <class F>
  void SetAsFunc(F value) {
    struct Getter final : TextGetter {
      explicit Getter(F f) : f(std::move(f)) {}
      std::string Get() override { return f(); }
      F f;
    };
    Reset();
    localizedTextGetter = platform::New<Getter>(std::move(value));
    UpdateTextIfActiveAndEnabled();
  }
  void Set(LocParams parameters);
  void Reset();

  void ToUpper() { Transform(TextTransform::Uppercase); }
  void ToLower() { Transform(TextTransform::Lowercase); }

  void SetDirty() { UpdateText(); }
  void UpdateTextIfActiveAndEnabled();
  std::string GetLocalizedText() const;

 private:
  struct TextGetter : platform::Counted {
    virtual std::string Get() = 0;
  };

  void OnWake() override;
  void OnEnable() override;
  void OnUpdate() override;
  void UpdateText();
  void Transform(TextTransform transform);

  std::string tag;
  TextTransform textTransform = TextTransform::None;
  platform::Ref<platform::Text> text_;
  platform::Ptr<TextGetter> localizedTextGetter;
  std::optional<LocParams> locParams;
  std::optional<TextChangePostprocessor> postprocessor;
};

// Joins and turns round what it shows, when there is an Arabic letter in it.
class ArabicText final : public platform::Text {
 public:
  static void Describe(platform::Description<ArabicText>);

 private:
  std::string Shown() const override;
};

}  // namespace Ostrel
