/*
 * Gathers the findings of a validator, merges those that say the same, and turns them into log
 * lines and one message. A CompositeValidator passes the same message through all its validators
 * and throws it as a whole if one of them is not valid. Errors and applied fixes make a validator
 * invalid, warnings and fixables do not.
 */
#include "city/config/validation/validator.h"

#include <typeinfo>

#include "city/config/database/config_db_handler.h"

namespace Ostrel {

using namespace platform;

void Validator::Add(Fails& fails, Ptr<Fail> fail) {
  for (const Ptr<Fail>& known : fails) {
    const Fail &a = *known, &b = *fail;
    // The types are compared first, so TryMerge only ever meets a fail of its own type.
    if (typeid(a) != typeid(b) || !known->TryMerge(*fail)) continue;
    known->Places += fail->Places;
    return;
  }
  fails.push_back(std::move(fail));
}

void Validator::LogError(Ptr<Fail> fail, std::string place) {
  // Set before Add, because a merge appends the places to those of the known fail.
  fail->Places = std::move(place);
  Add(Errors, std::move(fail));
  Valid = false;
}
void Validator::LogFixNotice(Ptr<Fail> fail) {
  Add(FixNotices, std::move(fail));
  Valid = false;
}

bool Validator::Validate(std::string& failMessage) {
  ValidateInternal();
  const auto write = [&](LogKind kind, const Fails& fails) {
    for (const Ptr<Fail>& fail : fails) {
      const std::string text = fail->Places + fail->ToHumanReadableString();
      WriteLog(kind, text);
      failMessage += text + "\n";
    }
  };
  write(LogKind::Error, Errors);
  write(LogKind::Warning, Warnings);
  write(LogKind::Log, Fixables);
  write(LogKind::Log, FixNotices);
  if (!FixNotices.empty()) {
    // Qualified, as the plain name would find the member function.
    platform::LogError("Validation restart required. Reason: automatic fixes of XML data were applied.");
  }
  return Valid;
}

bool CompositeValidator::Validate(std::string& failMessage) const {
  bool areValid = true;
  // &= does not short-circuit, so every validator runs and reports even after one has failed.
  for (const Ptr<Validator>& validator : validators) areValid &= validator->Validate(failMessage);
  return areValid;
}

void CompositeValidator::ValidateOrFail(std::string_view mainMessage) const {
  std::string findings;
  if (!Validate(findings)) throw ValidateException(Format("{}\n{}", mainMessage, findings));
}

}  // namespace Ostrel
