/*
 * Tests the binary tables from three sides. A table is written and read back, a stream is put
 * together by hand with record kinds that the own writer doesn't use, and broken streams must end
 * in an exact error. The handmade streams are sequences of records: one byte for the kind, then
 * ids, names and values. Each number's type matters there, since it decides how many bytes are
 * written.
 */
#include <doctest/doctest.h>

#include <optional>
#include <random>

#include "platform/data/binary/binary_table.h"
#include "platform/data/json.h"
#include "platform/loop/time.h"
#include "platform/object/errors.h"

using namespace platform;

namespace ConfigsLib {
namespace {

ENUM(ItemType, Simple, Bonus XML("bonus"));

struct DbPrice {
  static void Describe(Description<DbPrice>);
  int count = 0;
  std::vector<DbPrice> parts;
};
struct DbItem {
  static void Describe(Description<DbItem>);
  int Id = -1;
  std::string Name = "none";
  ItemType Type = ItemType::Simple;
  std::optional<float> Chance;
  std::vector<DbPrice> Prices;
  std::vector<std::int16_t> Levels;
  DateTime Since;
  bool IsStatic = true;
  // Left out of JSON but not of the binary table, so comparing JSON can't show whether it came
  // back; the test checks it by itself.
  int cache = 0;
};
struct DbItems {
  static void Describe(Description<DbItems>);
  std::vector<DbItem> Items;
};

DESCRIBE(DbPrice) { FIELDS(count, parts); }
DESCRIBE(DbItem) {
  SMALL_FIRST_LETTERS();
  FIELDS(Id, Name, Type, Chance, Prices, Levels, Since, IsStatic);
  FIELD(cache).NotInText();
}
DESCRIBE(DbItems) { FIELD(Items).Elements("item"); }

// A stream as other writers of the format make it.
class Written {
 public:
  template <class T>
    requires std::is_arithmetic_v<T>
  Written& operator<<(T value) {
    bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    return *this;
  }
  // One byte holds the length only of texts shorter than 128 bytes, which is enough for the names
  // here.
  Written& operator<<(std::string_view text) {
    *this << static_cast<std::uint8_t>(text.size());
    bytes += text;
    return *this;
  }
  std::string bytes;
};
using Byte = std::uint8_t;

// Gives an empty text when nothing is raised, so a bad stream that is accepted fails the
// comparison.
std::string ErrorOf(std::string_view bytes) {
  try {
    FromBinary<DbItems>(bytes, "items.db");
  } catch (const Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace
}  // namespace ConfigsLib
using namespace ConfigsLib;

TEST_CASE("a binary table comes back as it was written") {
  DbItems table;
  table.Items.resize(3);
  auto& item = table.Items[1];
  item.Id = 300;
  // Long enough for a length of two bytes: 200 is written as 0xC8 0x01.
  item.Name = std::string(200, 'n');
  item.Type = ItemType::Bonus;
  item.Chance = 0.25f;
  item.Prices = {{1, {{2, {}}}}, {3, {}}};
  item.Levels = {1, -2};
  item.IsStatic = false;
  item.cache = 4;
  const auto bytes = ToBinary(table, "ConfigsLib");
  CHECK(bytes.find("ConfigsLib.") != bytes.npos);
  const auto again = FromBinary<DbItems>(bytes);
  CHECK(ToJson(again) == ToJson(table));
  CHECK(again.Items[1].cache == 4);
}

TEST_CASE("a binary table with types, lists and references is read") {
  Written out;
  // The header: the root is object 1, then the header's id and the version 1.0 in two numbers.
  out << Byte{0} << 1 << -1 << 1 << 0;
  out << Byte{12} << 2 << "ConfigsLib, Version=1.0.0.0";
  // The table is a list: its own members are those of the list.
  out << Byte{5} << 1 << "ConfigsLib.DbItems" << 3 << "List`1+_items" << "List`1+_size" << "List`1+_version";
  out << Byte{4} << Byte{0} << Byte{0} << "ConfigsLib.DbItem[]" << 2 << Byte{8} << Byte{8} << 2;
  out << Byte{9} << 3 << 2 << 7;  // the array comes later, two of its items count
  // Array 3 has one dimension and 4 places: references to the objects 4 and 5, then one record
  // that stands for 2 nulls. Those are the spare room behind the size of 2.
  out << Byte{7} << 3 << Byte{0} << 1 << 4 << Byte{4} << "ConfigsLib.DbItem" << 2;
  out << Byte{9} << 4 << Byte{9} << 5 << Byte{13} << Byte{2};
  out << Byte{5} << 4 << "ConfigsLib.DbItem" << 7;
  out << "<Id>k__BackingField" << "Name" << "Type" << "Levels" << "_cacheOfTheirs" << "Chance" << "Since";
  out << Byte{0} << Byte{1} << Byte{4} << Byte{7} << Byte{2} << Byte{3} << Byte{0};
  out << Byte{8} << "ItemType" << 2 << Byte{7} << "System.Nullable`1[[System.Single]]" << Byte{13} << 2;
  out << 30 << Byte{6} << 6 << "box";
  // An enumeration value comes as an object of its own, here with the number 1, which is Bonus.
  out << Byte{5} << -7 << "ItemType" << 1 << "value__" << Byte{0} << Byte{8} << 2 << 1;
  // Ticks fill the lower 62 bits of a date; the two above hold its kind, and 1 there is UTC.
  out << Byte{9} << 8 << Byte{10} << Byte{8} << Byte{11} << 0.5f
      << (DateTime(2024, 2, 29).Ticks() | 1LL << 62);
  // Object 5 takes over the layout of object 4, so no names are repeated. The null after 31 is its
  // name.
  out << Byte{1} << 5 << 4 << 31 << Byte{10};
  out << Byte{1} << -9 << -7 << 0 << Byte{10} << Byte{10} << Byte{10} << std::int64_t{0};
  out << Byte{15} << 8 << 2 << Byte{7} << std::int16_t{5} << std::int16_t{6};
  out << Byte{11};

  const auto table = FromBinary<DbItems>(out.bytes);
  REQUIRE(table.Items.size() == 2);
  const auto& item = table.Items[0];
  CHECK(item.Id == 30);
  CHECK(item.Name == "box");
  CHECK(item.Type == ItemType::Bonus);
  CHECK(item.Levels == std::vector<std::int16_t>{5, 6});
  CHECK(item.Chance == 0.5f);
  CHECK(item.Since == DateTime(2024, 2, 29));
  CHECK(item.Since.Kind() == DateKind::Utc);
  // Not in the stream, so the default stays. The null name below, in contrast, replaces "none"
  // with an empty text.
  CHECK(item.IsStatic);
  CHECK(table.Items[1].Id == 31);
  CHECK(table.Items[1].Name == "");
}

TEST_CASE("a wrong binary table gives a clear error") {
  CHECK(ErrorOf("") == "items.db:byte 0 the table ends too early");
  CHECK(ErrorOf("<items/>") == "items.db:byte 1 this is no binary table");
  CHECK_THROWS_WITH(FromBinary<DbItem>(ToBinary(DbItems(), "ConfigsLib")),
                    doctest::Contains("the table is a ConfigsLib."));

  // An object that holds itself twice: reading it would take for ever.
  Written circle;
  // The header takes 17 bytes, the kind and id of the object 5 more: this is byte 22 in the
  // expected error.
  circle << Byte{0} << 1 << -1 << 1 << 0 << Byte{3} << 1 << "DbPrice" << 1 << "parts" << 2;
  circle << Byte{16} << 2 << 2 << Byte{9} << 1 << Byte{9} << 1 << Byte{11};
  CHECK_THROWS_WITH(FromBinary<DbPrice>(circle.bytes),
                    "byte 22 DbPrice.parts[0]: the objects hold each other too often");

  // Empty items need no room in the stream.
  Written counted, typed;
  // 31 bytes that claim two billion items, all but one covered by a single record of nulls. The
  // second stream does it in 27 bytes, with a primitive type whose values take no bytes at all.
  counted << Byte{0} << 1 << -1 << 1 << 0 << Byte{16} << 1 << 2'000'000'000 << Byte{14} << 1'999'999'999;
  typed << Byte{0} << 1 << -1 << 1 << 0 << Byte{15} << 1 << 2'000'000'000 << Byte{17};
  for (const auto& stream : {counted, typed})
    CHECK(ErrorOf(stream.bytes).ends_with("the table has too many empty items"));
}
