/*
 * Each option takes its words out of the list, so whatever remains in the end is an unknown
 * option. The fields of a derived struct do this one by one while it is constructed, which also
 * gives the help its order; Problem can judge only after the last of them. Of several mistakes the
 * first one found is kept.
 */
#include "platform/loop/command_line.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "platform/text/format.h"

namespace platform {

// The first word is the program's own name and is skipped, so count has to be at least 1.
CommandLine::CommandLine(int count, const char* const* words) : words_(words + 1, words + count) {
  helpWanted_ = Switch("--help", "shows this list");
}

bool CommandLine::Switch(std::string_view name, std::string_view help) {
  AddHelp(name, "", help);
  // Takes out every occurrence, so a switch may be repeated without harm.
  return std::erase(words_, name) > 0;
}

std::string CommandLine::Text(std::string_view name, std::string_view value, std::string_view help,
                              std::string otherwise) {
  AddHelp(name, value, help);
  TakeValue(name, otherwise);
  return otherwise;
}

template <class T>
T CommandLine::TakeNumber(std::string_view name, std::string_view wanted, T otherwise, T most) {
  std::string text;
  if (!TakeValue(name, text)) return otherwise;
  T number{};
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  // from_chars stops where the number ends: "3x" gives 3 but leaves "x", so the rest has to be
  // empty. NaN fails both comparisons.
  if (error == std::errc() && rest == end && number > 0 && number <= most) return number;
  if (problem_.empty()) problem_ = Format("{} needs {}, not \"{}\"", name, wanted, text);
  return otherwise;
}

int CommandLine::Count(std::string_view name, std::string_view value, std::string_view help, int otherwise) {
  AddHelp(name, value, help);
  return TakeNumber(name, "a whole number above 0", otherwise, std::numeric_limits<int>::max());
}

double CommandLine::Number(std::string_view name, std::string_view value, std::string_view help,
                           double otherwise, double most) {
  AddHelp(name, value, help);
  return TakeNumber(name, Format("a number above 0 and up to {}", most), otherwise, most);
}

std::string CommandLine::Problem() const {
  if (problem_.empty() && !words_.empty()) return Format("there is no option {}", words_.front());
  return problem_;
}

void CommandLine::AddHelp(std::string_view name, std::string_view value, std::string_view help) {
  help_ += Format("  {:<24}{}\n", Format("{} {}", name, value), help);
}

bool CommandLine::TakeValue(std::string_view name, std::string& value) {
  const auto word = std::ranges::find(words_, name);
  if (word == words_.end()) return false;
  if (word + 1 == words_.end() || word[1].empty()) {
    if (problem_.empty()) problem_ = Format("{} needs a value", name);
    words_.erase(word);
    return false;
  }
  value = word[1];
  words_.erase(word, word + 2);
  // Without this the second one would stay in the list and be called an unknown option.
  if (problem_.empty() && std::ranges::count(words_, name) > 0) problem_ = Format("{} stands twice", name);
  return true;
}

}  // namespace platform
