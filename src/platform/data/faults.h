#pragma once

#include <string>
#include <string_view>

#include "platform/content/content.h"

namespace platform {

class Class;
struct Type;

// Content that goes deeper is damaged, or made to exhaust the stack.
inline constexpr int deepestNesting = 200;

// "line:column" of a place in a text, after its file's name when it has one.
std::string PlaceInText(std::string_view text, std::size_t position, std::string_view file);

// Collects faults of content for all readers, each as "place Class.field[index]: what is wrong".
class Faults {
 public:
  // The field being read.
  struct Field {
    const Class* described = nullptr;
    std::string_view name;
    int index = -1;
  };

  // Without a list the first fault raises; with one, that which is one too many.
  explicit Faults(Problems* problems = nullptr) : problems_(problems) {}

  void Add(std::string_view place, std::string_view what);
  [[noreturn]] void Raise(std::string_view place, std::string_view what) const;

  Field field;

 private:
  std::string Text(std::string_view place, std::string_view what) const;

  static constexpr int most = 1000;

  Problems* problems_;
  int count_ = 0;
};

// Why an enumeration has no value of that name, with a suggestion.
std::string ExplainMissingName(const Type& enumeration, std::string_view name, bool xml);

}  // namespace platform
