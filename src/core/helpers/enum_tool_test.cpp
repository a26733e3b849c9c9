/*
 * Pins down the numbers and names of the game's enumerations and the way EnumTool turns them into
 * text and back. The fixed counts and values fail as soon as an entry is added, removed or
 * renumbered.
 */
#include "core/helpers/enum_tool.h"

#include <doctest/doctest.h>

#include "core/constants/city_game.h"
#include "core/constants/items.h"
#include "core/constants/lobby_objects.h"
#include "core/constants/merge_game.h"

using namespace Vestra;

TEST_CASE("the items of a chain follow its number") {
  CHECK(EnumTool::AllValues<ItemCategory>().size() == 141);
  CHECK(EnumTool::AllValues<ItemType>().size() == 712);
  CHECK(static_cast<int>(ItemType::Bank_02) == 272);
  // A value without a name is given as its number.
  CHECK(EnumTool::ToEnumString(static_cast<ItemType>(274)) == "274");  // the chain has three levels
  CHECK(EnumTool::ToEnumString(static_cast<ItemType>(514)) == "Emptyzhongzi_xiaodai_04");
  CHECK(EnumTool::Parse<ItemType>("chengshi_nüxie_05", false) == static_cast<ItemType>(8105));
  CHECK(static_cast<int>(ChangeableType::DecoFlowerGardenCustom_HeartFlowerDeco) == 724);
}

TEST_CASE("enumerations turn into texts and back") {
  // Undefined is negative and comes last, since AllValues compares the values as unsigned numbers.
  CHECK(EnumTool::AllValues<Ostrel::Platform>() ==
        std::vector{Ostrel::Platform::iOS, Ostrel::Platform::Android, Ostrel::Platform::Undefined});
  // Equal addresses show that the list is built once and then shared.
  CHECK(&EnumTool::AllValues<Currencies>() == &EnumTool::AllValues<Currencies>());
  CHECK(EnumTool::Parse<Currencies>("Diamond", false) == Currencies::Diamond);
  CHECK(EnumTool::Parse<Currencies>("diamond", true) == Currencies::Diamond);
  CHECK(!EnumTool::Parse<Currencies>("diamond", false));
  // Parse compares with the texts of named values, so a number finds nothing.
  CHECK(!EnumTool::Parse<Currencies>("3", false));
  CHECK(!EnumTool::Parse<Currencies>("", true));
}

TEST_CASE("event boards are told from the others, and no board raises") {
  CHECK(EnumAssistant::IsEventBoard(MergeBoardIdent::Fortress));
  CHECK(!EnumAssistant::IsEventBoard(MergeBoardIdent::Season));
  // The cast makes a value that is no board, which must raise rather than count as an ordinary
  // one.
  CHECK_THROWS(EnumAssistant::IsEventBoard(static_cast<MergeBoardIdent>(7)));
}
