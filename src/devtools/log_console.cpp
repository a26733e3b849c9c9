/*
 * Keeps the latest log lines and shows them as one text. Note only shortens and stores a line and
 * raises hasNews; OnUpdate builds the text, once for however many lines came since. The listener
 * holds a bare pointer to the component, so OnDestroy has to take it off again.
 */
#include "devtools/log_console.h"

#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/text.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LogConsole) {
  BASE(Component);
  FIELDS(view, linesText);
  OPERATIONS(Switch, Clear);
}

void LogConsole::OnWake() { AddLogListener(&Note, this); }
void LogConsole::OnDestroy() { RemoveLogListener(&Note, this); }

// Of long lines, such as the server's answers, only the beginning.
void LogConsole::Note(void* self, const LogLine& line) {
  // Looked up by the number of the line's kind, so the order here must follow that of the kinds.
  static constexpr const char* marks[] = {"ERROR ", "ASSERT ", "warning: ", "", "EXCEPTION "};
  auto& console = *static_cast<LogConsole*>(self);
  std::size_t end = std::min(line.text.size(), longestLine);
  while (end < line.text.size() && (line.text[end] & 0xC0) == 0x80) --end;  // no half letters
  console.lines.push_front(marks[static_cast<int>(line.kind)] + line.text.substr(0, end));
  if (console.lines.size() > mostKept) console.lines.pop_back();
  console.hasNews = true;
}

void LogConsole::OnUpdate() {
  // The view is asked first: while it is hidden hasNews stays set, and the lines that came
  // meanwhile appear once it is shown.
  if (!view->IsSwitchedOn() || !std::exchange(hasNews, false)) return;
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  linesText->SetText(std::move(text));
}

void LogConsole::Switch() { view->SetActive(!view->IsSwitchedOn()); }

void LogConsole::Clear() {
  lines.clear();
  hasNews = true;
}

}  // namespace Ostrel
