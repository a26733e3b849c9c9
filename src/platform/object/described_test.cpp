/*
 * Walks the fields of each class that AllClasses lists and checks that looking the class up by
 * full name gives the same object.
 */
#include "platform/object/described.h"

#include <doctest/doctest.h>

#include "platform/loop/world.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "every described class can make its table") {
  for (const Class* described : AllClasses()) {
    CHECK(FindClass(described->FullName()) == described);
    for (const Field& field : described->Fields()) {
      // Value names belong to the innermost type, so nested item types are unwrapped first.
      const Type* type = field.type;
      while (type->item) type = type->item;
      if (type->names) CHECK(!type->names().Entries().empty());
    }
  }
}
