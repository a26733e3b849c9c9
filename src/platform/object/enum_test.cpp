/*
 * Checks the enumeration tables against the enumerations that the compiler makes from the same
 * text, covering gaps, XML names, an enumeration inside a class and constant expressions.
 */
#include "platform/object/enum.h"

#include <doctest/doctest.h>

#include "platform/object/errors.h"

using namespace platform;

namespace {

// The values are 0, 1, 7, 8 and 9, so finding by value takes the sorted way here.
ENUM(Building, None XML("none"), Craft XML("craftable"), Club = 7, Yacht, Empty XML(""));
ENUM(Flags, First = 1 << 0, Second = 1 << 1, Both = First | Second, Last = -0x10 + 1);

class Shop {
 public:
  INNER_ENUM(Page, Houses, Decor);
};

}  // namespace

TEST_CASE("an enumeration knows its names") {
  CHECK(NameOf(Building::Craft) == "Craft");
  CHECK(NameOf(Shop::Page::Decor) == "Decor");
  // 3 lies in the gap between Craft and Club.
  CHECK(NameOf(Building{3}).empty());
  CHECK(ToText(Building{3}) == "3");
  Building building = Building::Craft;
  CHECK(FromName("Yacht", building));
  CHECK(building == Building{8});
  // Case counts, and the failed call must leave building alone, as the next check shows.
  CHECK(!FromName("yacht", building));
  CHECK(building == Building::Yacht);
  CHECK(ValuesOf<Shop::Page>() == std::vector{Shop::Page::Houses, Shop::Page::Decor});

  const auto& names = NamesOf<Building>();
  CHECK(names.FindInXml("craftable")->value == 1);
  CHECK(names.FindInXml("Club")->value == 7);
  CHECK(names.FindInXml("")->name == "Empty");
  // An XML name replaces the declared one in this search.
  CHECK(!names.FindInXml("Craft"));
}

TEST_CASE("values may be simple constants") {
  CHECK(NamesOf<Flags>().Find("Both")->value == static_cast<int>(Flags::Both));
  CHECK(NamesOf<Flags>().Find("Last")->value == static_cast<int>(Flags::Last));
  // The reader takes sizeof for a word that is neither an earlier name nor a number, and raises.
  CHECK_THROWS_AS(EnumNames("A = sizeof(int)"), Error);
}
