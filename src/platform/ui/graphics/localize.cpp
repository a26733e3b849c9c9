/*
 * Keeps texts in step with the current language. Each binding enters a shared list on waking and
 * leaves it when destroyed; ShowAllAnew goes through that list when the language changes. Active
 * bindings look up their term at once, the others are marked due and do it when enabled.
 */
#include "platform/ui/graphics/localize.h"

#include <algorithm>
#include <vector>

#include "platform/object/described.h"
#include "platform/ui/graphics/text.h"

namespace platform {

DESCRIBE(Localize) {
  BASE(Component);
  FIELDS(term, fontTerm);
}

namespace {
const ITermSource* termSource = nullptr;
std::vector<Localize*>& AwakeBindings() {
  static std::vector<Localize*> bindings;
  return bindings;
}
}  // namespace

void Localize::SetSource(const ITermSource* source) { termSource = source; }

void Localize::ShowAllAnew() {
  // Walks a copy, so that a binding that wakes meanwhile does not upset the loop.
  for (Localize* binding : std::vector(AwakeBindings())) {
    if (binding->IsActive()) {
      binding->ShowAnew();
    } else {
      binding->isDue_ = true;
    }
  }
}

void Localize::OnWake() { AwakeBindings().push_back(this); }
void Localize::OnDestroy() { std::erase(AwakeBindings(), this); }

// Only once: later it would destroy what code has set since.
void Localize::OnEnable() {
  if (!std::exchange(isDue_, false)) return;
  const Ref<platform::Text> text = Object().Find<platform::Text>();
  // The exchange stands first so that the flag is cleared in any case: text set by code is spared
  // on the first enabling alone, not after a change of language.
  if (std::exchange(fromTemplate_, false) && text && text->WasSetByCode()) return FollowFont();
  ShowAnew();
}

void Localize::SetTerms(std::string newTerm, std::string newFontTerm, Ptr<TermArguments> arguments) {
  term = std::move(newTerm);
  fontTerm = std::move(newFontTerm);
  arguments_ = std::move(arguments);
  // The caller sets the text itself, so the next enabling must not look it up over that.
  fromTemplate_ = isDue_ = false;
  FollowFont();
}

void Localize::FollowFont() {
  const Ref<platform::Text> text = Object().Find<platform::Text>();
  if (!text || !termSource || fontTerm.empty()) return;
  if (std::string font = termSource->FontOf(fontTerm); !font.empty()) text->SetFont(std::move(font));
}

void Localize::ShowAnew() {
  FollowFont();
  const Ref<platform::Text> text = Object().Find<platform::Text>();
  std::string translation;
  // Without a translation the present text stays, though the font has already followed.
  if (!text || term.empty() || !termSource || !termSource->Translate(term, translation)) return;
  text->SetText(arguments_ ? arguments_->Fill(translation) : translation);
}

}  // namespace platform
