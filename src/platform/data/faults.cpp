/*
 * Builds the messages for faults in content: where they are, which field they concern and what is
 * wrong. Add notes a fault in the list or raises it, and both ways use the same text.
 */
#include "platform/data/faults.h"

#include <algorithm>

#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

// Lines and columns count from 1, columns in bytes. Position 4 in "ab\ncd" is 2:2.
std::string PlaceInText(std::string_view text, std::size_t position, std::string_view file) {
  const auto before = text.substr(0, position);
  const auto line = 1 + std::ranges::count(before, '\n');
  const auto column = before.size() - (before.rfind('\n') + 1) + 1;  // rfind + 1 is 0 in the first line
  return file.empty() ? Format("{}:{}", line, column) : Format("{}:{}:{}", file, line, column);
}

void Faults::Add(std::string_view place, std::string_view what) {
  // With a list, 1000 faults are noted and the next one raises.
  if (!problems_ || ++count_ > most) Raise(place, what);
  problems_->push_back(Text(place, what));
}

void Faults::Raise(std::string_view place, std::string_view what) const { throw Error(Text(place, what)); }

std::string Faults::Text(std::string_view place, std::string_view what) const {
  if (!field.described) return Format("{} {}", place, what);
  // A negative index means that the field is no list.
  const auto index = field.index < 0 ? std::string() : Format("[{}]", field.index);
  return Format("{} {}.{}{}: {}", place, field.described->Name(), field.name, index, what);
}

std::string ExplainMissingName(const Type& enumeration, std::string_view name, bool xml) {
  std::vector<std::string_view> names;
  // Without a table of names, Suggestion gets an empty list.
  if (enumeration.names) {
    for (const auto& entry : enumeration.names().Entries()) names.push_back(xml ? entry.InXml() : entry.name);
  }
  return Format("there is no value \"{}\"{}", name, Suggestion(name, names));
}

}  // namespace platform
