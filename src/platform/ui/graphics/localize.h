#pragma once

#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {

// Fills the places of a translation; kept, so that another language can be filled the same way.
class TermArguments : public Counted {
 public:
  virtual std::string Fill(std::string_view translation) const = 0;
};

// Where translations come from.
class ITermSource {
 public:
  virtual bool Translate(std::string_view term, std::string& text) const = 0;  // false: there is no such term
  virtual std::string FontOf(std::string_view term) const = 0;  // of the present language; empty: as it is

 protected:
  ~ITermSource() = default;
};

// Binds the text of its object to a term, and its letters to a font term. Both follow the language.
class Localize final : public Component {
 public:
  static void Describe(Description<Localize>);

  static void SetSource(const ITermSource* source);
  // The language has changed, or its texts have arrived: every text on the screen is looked up again.
  static void ShowAllAnew();

  const std::string& Term() const { return term; }
  const std::string& FontTerm() const { return fontTerm; }
  // Binds; the caller sets the text itself. An empty term binds only the font.
  void SetTerms(std::string newTerm, std::string newFontTerm, Ptr<TermArguments> arguments = {});
  void ShowAnew();

 private:
  void OnWake() override;
  void OnEnable() override;
  void OnDestroy() override;
  void FollowFont();

  std::string term, fontTerm;
  Ptr<TermArguments> arguments_;
  bool isDue_ = true;         // to be looked up when it comes on the screen
  bool fromTemplate_ = true;  // then a text that code has set meanwhile stays
};

}  // namespace platform
