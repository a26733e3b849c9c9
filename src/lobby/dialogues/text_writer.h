#pragma once

#include <string>

#include "core/results/callback.h"
#include "platform/loop/task.h"

namespace platform {
class Text;
}

namespace Vestra {

// Types a text letter by letter, in the order of reading. Its tags and its lines are there from the start.
class TextWriter final : public platform::Counted {
 public:
  // Takes the place of the typing before; an empty text does nothing. Speed is letters a second.
  void StartWriter(platform::Text& textUI, std::string str, float speed, Callback<> onComplete = {});
  void Skip();  // all of it at once; onComplete is not called
  void Init();  // stops where it is

  bool IsEqualLastString(std::string_view last) const { return !lastString.empty() && lastString == last; }
  void ClearLastString() { lastString.clear(); }

  bool CanSkip = true;  // until the text is whole

 private:
  platform::Task<> Type(std::string whole, float speed, Callback<> onComplete);

  platform::Ptr<platform::Job> timer;
  std::string lastString;
  platform::Ref<platform::Text> text;
};

}  // namespace Vestra
