#pragma once

#include <initializer_list>
#include <map>
#include <string_view>

#include "platform/object/errors.h"

namespace Vestra {

// What a local server answers, by name. Features add their own answers beside their code for the server:
//
//   const CityAnswers answers{{"UseItem", UseItem}, {"Chests\\BuyChest", BuyChest}};
template <class Function>
class AnswerTable {
 public:
  struct Entry {
    std::string_view name;
    Function answer;
  };

  AnswerTable(std::initializer_list<Entry> entries) {
    for (const Entry& entry : entries) {
      if (!All().emplace(entry.name, entry.answer).second)
        platform::Raise("There are two answers to {}", entry.name);
    }
  }

  // Null when nobody answers.
  static Function Find(std::string_view name) {
    const auto found = All().find(name);
    return found == All().end() ? nullptr : found->second;
  }

  // In the order of their names.
  static const std::map<std::string_view, Function>& Entries() { return All(); }

 private:
  static std::map<std::string_view, Function>& All() {
    static std::map<std::string_view, Function> answers;
    return answers;
  }
};

}  // namespace Vestra
