#pragma once

#include <vector>

#include "city/config/validation/fails.h"

namespace Ostrel {

// Looks for faults that the tables accept, and mends some of them in the source files.
class Validator : public platform::Counted {
 public:
  using Fails = std::vector<platform::Ptr<Fail>>;

  Fails Errors, Warnings;
  Fails Fixables;    // it mends them itself
  Fails FixNotices;  // mended
  bool Valid = true;

  // Logs whatever it finds, and adds it to the message.
  bool Validate(std::string& failMessage);

 protected:
  virtual void ValidateInternal() {}

  void LogError(platform::Ptr<Fail> fail, std::string place = {});
  void LogWarning(platform::Ptr<Fail> fail) { Add(Warnings, std::move(fail)); }
  void LogFixable(platform::Ptr<Fail> fail) { Add(Fixables, std::move(fail)); }
  void LogFixNotice(platform::Ptr<Fail> fail);

 private:
  static void Add(Fails& fails, platform::Ptr<Fail> fail);
};

class CompositeValidator {
 public:
  explicit CompositeValidator(std::vector<platform::Ptr<Validator>> validators)
      : validators(std::move(validators)) {}

  bool Validate(std::string& failMessage) const;
  void ValidateOrFail(std::string_view mainMessage) const;  // raises with all findings

 private:
  std::vector<platform::Ptr<Validator>> validators;
};

}  // namespace Ostrel
