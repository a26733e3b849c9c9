#pragma once

#include <deque>

#include "platform/object/errors.h"
#include "platform/scenes/component.h"

namespace platform {
class Text;
}

namespace Ostrel {

// All that the log says, of both games, on the screen: also before a game has begun.
class LogConsole final : public platform::Component {
 public:
  static void Describe(platform::Description<LogConsole>);

 private:
  static constexpr std::size_t mostKept = 60, longestLine = 300;

  void OnWake() override;
  void OnDestroy() override;
  void OnUpdate() override;
  static void Note(void* self, const platform::LogLine& line);
  void Switch();
  void Clear();

  platform::Ref<platform::SceneObject> view;
  platform::Ref<platform::Text> linesText;
  std::deque<std::string> lines;  // the newest first
  bool hasNews = true;
};

}  // namespace Ostrel
