#include "platform/object/described.h"

#include <doctest/doctest.h>

#include <filesystem>

#include "platform/loop/world.h"
#include "platform/object/content.h"
#include "platform/object/template.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "every described class can make its table") {
  for (const Class* described : AllClasses()) {
    CHECK(FindClass(described->FullName()) == described);
    for (const Field& field : described->Fields()) {
      const Type* type = field.type;
      while (type->item) type = type->item;
      if (type->names) CHECK(!type->names().Entries().empty());
    }
  }
}

TEST_CASE_FIXTURE(World, "all templates are free of faults") {
  const std::filesystem::path folder = "content/templates";
  if (!std::filesystem::exists(folder)) return;
  Problems problems;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    const auto path = file.path().lexically_relative(folder).replace_extension().generic_string();
    const auto text = ReadContent("templates/" + path + ".json");
    REQUIRE(text);
    Template::Read(*text, path, problems);
  }
  for (const std::string& problem : problems) FAIL_CHECK(problem);
}
