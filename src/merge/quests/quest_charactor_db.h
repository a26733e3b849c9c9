#pragma once

#include <array>
#include <string_view>

namespace Vestra {

// Who may come with an order when its table names nobody.
struct QuestCharactorDB {
  static constexpr std::array<std::string_view, 22> Charactors = {
      "Alice", "bob",           "Captain",       "Cat",    "Coraline", "Elf1",      "Elf2",    "Elf3",
      "Elf4",  "John",          "Luna",          "Max",    "Mike",     "Professor", "redhead", "ren1",
      "Rich",  "roles_service", "RazediriClaus", "Sophie", "tom",      "will"};
  static constexpr std::string_view FatherChristmas = "RazediriClaus";
};

}  // namespace Vestra
