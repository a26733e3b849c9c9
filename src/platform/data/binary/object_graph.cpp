/*
 * Reads a stream of binary records, in one pass, into layouts, nodes and a table of objects by
 * number. The constructor runs a Reader, which calls itself for nested records: ReadValue to
 * ReadBody to ReadObject or ReadArray, and from their items back to ReadValue. References stay
 * numbers while reading, as their object may come later in the stream; Resolve looks them up
 * afterwards. Texts, names and the file's name are views, so the bytes and the name must outlive
 * the graph.
 */
#include "platform/data/binary/object_graph.h"

#include <algorithm>
#include <cstring>

#include "platform/data/faults.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

// The values are the bytes in the stream. Next casts whatever byte it finds, so a Record may hold
// a number that isn't listed; ReadBody refuses it.
enum class Record : std::uint8_t {
  Header = 0,
  ClassWithId = 1,
  SystemClassWithMembers = 2,
  ClassWithMembers = 3,
  SystemClassWithMembersAndTypes = 4,
  ClassWithMembersAndTypes = 5,
  String = 6,
  Array = 7,
  Primitive = 8,
  Reference = 9,
  Null = 10,
  End = 11,
  Library = 12,
  NullsOfByte = 13,
  Nulls = 14,
  ArrayOfPrimitives = 15,
  ArrayOfObjects = 16,
  ArrayOfStrings = 17,
};

enum class Primitive : std::uint8_t {
  None = 0,  // the value comes as a record of its own
  Boolean = 1,
  Byte = 2,
  Char = 3,
  Decimal = 5,
  Double = 6,
  Int16 = 7,
  Int32 = 8,
  Int64 = 9,
  SByte = 10,
  Single = 11,
  TimeSpan = 12,
  DateTime = 13,
  UInt16 = 14,
  UInt32 = 15,
  UInt64 = 16,
  Null = 17,
  String = 18,
};

}  // namespace

// Fills the graph directly. When it raises, the graph's constructor fails with it, so no half-read
// graph is left.
class ObjectGraph::Reader {
 public:
  Reader(std::string_view bytes, ObjectGraph& graph) : bytes_(bytes), graph_(graph) {}

  void Read() {
    if (Next() != Record::Header) Fail("this is no binary table");
    // The root is just a number here; whether it exists shows when Root resolves it.
    graph_.root_ = Take<std::int32_t>();
    Take<std::int32_t>();
    // The two numbers are read from left to right. The second stays unread only if the first has
    // failed already.
    if (Take<std::int32_t>() != 1 || Take<std::int32_t>() != 0) Fail("the format's version is unknown");
    for (auto record = Next(); record != Record::End; record = Next()) {
      if (record == Record::Library) {
        ReadLibrary();
      } else {
        // The result can be dropped: whatever has a number has been put into the graph's table by
        // Know.
        ReadValue(record);
      }
    }
  }

 private:
  using Kind = BinaryValue::Kind;

  // What a class says about the values of one member.
  using Members = std::vector<Primitive>;
  // The layout lies in the graph's deque, whose elements keep their addresses as it grows. The
  // types match the layout's members one to one.
  struct KnownClass {
    const BinaryLayout* layout;
    Members types;
  };

  [[noreturn]] void Fail(std::string_view what) const {
    Raise("{} {}", PlaceInBytes(at_, graph_.file_), what);
  }

  std::string_view Take(std::size_t size) {
    // at_ is at most the size, so the subtraction can't wrap, while at_ + size could with a huge
    // size.
    if (size > bytes_.size() - at_) Fail("the table ends too early");
    at_ += size;
    return bytes_.substr(at_ - size, size);
  }
  template <class T>
  T Take() {
    T value;
    // Copied because a number may start at any byte, aligned or not.
    std::memcpy(&value, Take(sizeof(T)).data(), sizeof(T));  // the least byte comes first on all our machines
    return value;
  }
  Record Next() { return static_cast<Record>(Take<std::uint8_t>()); }

  // The length comes in groups of 7 bits, the lowest first; a set high bit means that another byte
  // follows. AC 02 gives 0x2C + (2 << 7) = 300. A fifth byte with its high bit set raises.
  std::string_view TakeText() {
    std::size_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      const auto byte = Take<std::uint8_t>();
      size |= static_cast<std::size_t>(byte & 0x7F) << shift;
      if (!(byte & 0x80)) return Take(size);
    }
    Fail("a text has a wrong length");
  }

  // How many items follow. Each needs a byte at least, or is one of the counted nulls.
  std::size_t TakeCount() {
    const auto count = Take<std::int32_t>();
    if (count < 0) Fail("a count is negative");
    return static_cast<std::size_t>(count);
  }

  void ReadLibrary() {
    Take<std::int32_t>();
    TakeText();
  }

  // The value of a record that may stand in a member or an array.
  BinaryValue ReadValue(Record record) {
    // Libraries may be declared right before the value that needs them, so they are skipped here.
    while (record == Record::Library) {
      ReadLibrary();
      record = Next();
    }
    // Bounds the recursion and so the stack. Primitive items without a record don't count.
    if (++depth_ > deepestNesting) Fail("the objects are nested too deeply");
    const auto value = ReadBody(record);
    --depth_;
    return value;
  }

  BinaryValue ReadBody(Record record) {
    switch (record) {
      case Record::ClassWithId:
      case Record::SystemClassWithMembers:
      case Record::ClassWithMembers:
      case Record::SystemClassWithMembersAndTypes:
      case Record::ClassWithMembersAndTypes:
        return ReadObject(record);
      case Record::String: {
        // Taken in a statement of its own, as the number stands before the text.
        const auto id = Take<std::int32_t>();
        return Know(id, {.kind = Kind::Text, .text = TakeText()});
      }
      case Record::Primitive:
        return ReadPrimitive(static_cast<Primitive>(Take<std::uint8_t>()));
      case Record::Reference:
        return {.kind = Kind::Reference, .whole = Take<std::int32_t>()};
      case Record::Null:
        return {};
      case Record::Array:
      case Record::ArrayOfPrimitives:
      case Record::ArrayOfObjects:
      case Record::ArrayOfStrings:
        return ReadArray(record);
      default:
        // Next has consumed the byte already; the error should point at it.
        --at_;
        Fail("no record begins like this");
    }
  }

  BinaryValue Know(std::int32_t id, BinaryValue value) {
    if (!graph_.objects_.emplace(id, value).second) Fail(Format("two objects have the number {}", id));
    return value;
  }

  // The node is entered before its values are read. The reference stays good while nested nodes
  // are added, because a deque doesn't move its elements when it grows at the end. The position is
  // that of the byte after the object's number.
  BinaryNode& AddNode(std::int32_t id) {
    auto& node = graph_.nodes_.emplace_back();
    node.position = at_;
    Know(id, {.kind = Kind::Node, .node = &node});
    return node;
  }

  BinaryValue ReadObject(Record record) {
    const auto id = Take<std::int32_t>();
    auto& node = AddNode(id);
    // A ClassWithId names an earlier object whose class it shares. The reference outlasts nested
    // reads that add classes, since an unordered_map keeps its elements in place.
    const auto& known =
        record == Record::ClassWithId ? FindClass(Take<std::int32_t>()) : ReadClass(record, id);
    node.layout = known.layout;
    // The capacity is capped because a ClassWithId takes 9 bytes, however many members its class
    // has. Nested ones could otherwise reserve far more than the stream holds.
    node.values.reserve(std::min<std::size_t>(known.types.size(), 64));
    for (const auto type : known.types) node.values.push_back(ReadItem(type));
    return {.kind = Kind::Node, .node = &node};
  }

  BinaryValue ReadItem(Primitive type) {
    return type == Primitive::None ? ReadValue(Next()) : ReadPrimitive(type);
  }

  const KnownClass& FindClass(std::int32_t id) const {
    const auto known = classes_.find(id);
    if (known == classes_.end()) Fail(Format("there is no class with the number {}", id));
    return known->second;
  }

  const KnownClass& ReadClass(Record record, std::int32_t id) {
    auto& layout = graph_.layouts_.emplace_back();
    layout.className = TakeText();
    const auto count = TakeCount();
    // A name needs at least its length byte, so a larger count is refused before any memory goes
    // to it.
    if (count > bytes_.size() - at_) Fail("a class has more members than the table has room for");
    for (std::size_t i = 0; i < count; ++i) layout.members.push_back(TakeText());

    Members types(count, Primitive::None);
    const bool typed =
        record == Record::SystemClassWithMembersAndTypes || record == Record::ClassWithMembersAndTypes;
    if (typed) {
      // The kinds of all members come first, then the further details in the same order. Without
      // types, each value has a record of its own.
      const auto kinds = Take(count);
      for (std::size_t i = 0; i < count; ++i) types[i] = ReadTypeInfo(static_cast<std::uint8_t>(kinds[i]));
    }
    if (record == Record::ClassWithMembers || record == Record::ClassWithMembersAndTypes)
      Take<std::int32_t>();
    // The number is new here, as AddNode has refused duplicates before. So no entry is replaced
    // while an outer ReadObject still walks its types.
    return classes_[id] = {&layout, std::move(types)};  // its address stays the same
  }

  // Only primitive values stand in the stream without a record of their own.
  Primitive ReadTypeInfo(std::uint8_t kind) {
    enum { Bare, String, Object, SystemClass, Class, ObjectArray, StringArray, PrimitiveArray };
    switch (kind) {
      case Bare:
        return static_cast<Primitive>(Take<std::uint8_t>());
      case PrimitiveArray:
        Take<std::uint8_t>();
        break;
      case SystemClass:
        TakeText();
        break;
      case Class:
        TakeText();
        Take<std::int32_t>();
        break;
      case String:
      case Object:
      case ObjectArray:
      case StringArray:
        break;
      default:
        Fail("there is no such type of members");
    }
    return Primitive::None;
  }

  BinaryValue ReadArray(Record record) {
    auto& node = AddNode(Take<std::int32_t>());
    auto type = Primitive::None;
    std::size_t count = 0;
    if (record == Record::Array) {
      count = ReadShape();
      type = ReadTypeInfo(Take<std::uint8_t>());
    } else {
      count = TakeCount();
      if (record == Record::ArrayOfPrimitives) type = static_cast<Primitive>(Take<std::uint8_t>());
    }
    while (node.values.size() < count) ReadItems(node, count, type);
    return {.kind = Kind::Node, .node = &node};
  }

  // The items of an array with several dimensions follow each other.
  std::size_t ReadShape() {
    const auto shape = Take<std::uint8_t>();
    const auto rank = TakeCount();
    // The rank is bounded before the loop and the skipped bounds below use it.
    if (shape > 5 || rank < 1 || rank > 32) Fail("an array has a wrong shape");
    std::size_t count = 1;
    for (std::size_t i = 0; i < rank; ++i) {
      // Both factors are at most INT32_MAX, so the product fits 64 bits before it is checked.
      // Dimensions 2 and 3 give 6 items; a dimension of 0 gives none.
      count *= TakeCount();
      if (count > INT32_MAX) Fail("an array is too large");
    }
    if (shape >= 3) Take(4 * rank);  // where its dimensions begin
    return count;
  }

  // One item, or a row of nulls that the stream only counts.
  void ReadItems(BinaryNode& node, std::size_t count, Primitive type) {
    if (type != Primitive::None) {
      node.values.push_back(ReadPrimitive(type));
      return;
    }
    const auto record = Next();
    if (record != Record::Nulls && record != Record::NullsOfByte) {
      node.values.push_back(ReadValue(record));
      return;
    }
    const auto nulls = record == Record::Nulls ? TakeCount() : Take<std::uint8_t>();
    // With 3 of 10 items present, a row may hold 1 to 7 nulls. More would overrun the count.
    if (nulls == 0 || nulls > count - node.values.size()) Fail("an array has a wrong number of empty items");
    // Must come before the resize, which takes the memory.
    CountNulls(nulls);
    node.values.resize(node.values.size() + nulls);
  }

  // They need no room in the stream, but memory here.
  void CountNulls(std::size_t count) {
    // The sum runs over the whole table: 1000 bytes allow 104,000 nulls. Otherwise a record of 5
    // bytes could ask for two billion.
    countedNulls_ += count;
    if (countedNulls_ > 100'000 + 4 * bytes_.size()) Fail("the table has too many empty items");
  }

  BinaryValue ReadPrimitive(Primitive type) {
    const auto whole = [](std::int64_t value) { return BinaryValue{.kind = Kind::Whole, .whole = value}; };
    switch (type) {
      case Primitive::Boolean:
        return {.kind = Kind::Bool, .whole = Take<std::uint8_t>() != 0};
      case Primitive::Byte:
        return whole(Take<std::uint8_t>());
      case Primitive::SByte:
        return whole(Take<std::int8_t>());
      case Primitive::Int16:
        return whole(Take<std::int16_t>());
      case Primitive::UInt16:
        return whole(Take<std::uint16_t>());
      case Primitive::Int32:
        return whole(Take<std::int32_t>());
      case Primitive::UInt32:
        return whole(Take<std::uint32_t>());
      case Primitive::Int64:
      case Primitive::TimeSpan:
        return whole(Take<std::int64_t>());
      case Primitive::UInt64:
        // The bits are kept as they are: the largest value is held as -1, and the kind tells that
        // it must be read as unsigned.
        return {.kind = Kind::Positive, .whole = Take<std::int64_t>()};
      case Primitive::DateTime:
        return {.kind = Kind::Date, .whole = Take<std::int64_t>()};
      case Primitive::Single:
        return {.kind = Kind::Single, .fraction = Take<float>()};
      case Primitive::Double:
        return {.kind = Kind::Fraction, .fraction = Take<double>()};
      case Primitive::Char: {
        // Looks at the first byte without consuming it, to learn the length in UTF-8. At the end
        // of the table it looks at byte 0 instead, and Take then raises.
        const auto first = static_cast<unsigned char>(bytes_[at_ < bytes_.size() ? at_ : 0]);
        return {.kind = Kind::Text, .text = Take(first < 0x80 ? 1 : first < 0xE0 ? 2 : 3)};
      }
      case Primitive::Decimal:
      case Primitive::String:
        return {.kind = Kind::Text, .text = TakeText()};
      case Primitive::Null:
        // Such a value takes no byte, so a long array of them has to be limited like the counted
        // nulls.
        CountNulls(1);
        return {};
      default:
        Fail("there is no such type of values");
    }
  }

  std::string_view bytes_;
  ObjectGraph& graph_;
  std::size_t at_ = 0;
  std::size_t countedNulls_ = 0;
  int depth_ = 0;
  // By the number of the object that described the class. Needed just while reading; the layouts
  // stay in the graph.
  std::unordered_map<std::int32_t, KnownClass> classes_;
};

ObjectGraph::ObjectGraph(std::string_view bytes, std::string_view file) : file_(file) {
  Reader(bytes, *this).Read();
}

// One step is enough, since Know stores texts and nodes but no references.
BinaryValue ObjectGraph::Resolve(const BinaryValue& value) const {
  if (value.kind != BinaryValue::Kind::Reference) return value;
  const auto object = objects_.find(static_cast<std::int32_t>(value.whole));
  if (object == objects_.end())
    Raise("{}there is no object with the number {}", file_.empty() ? "" : Format("{} ", file_), value.whole);
  return object->second;
}

std::string PlaceInBytes(std::size_t position, std::string_view file) {
  return file.empty() ? Format("byte {}", position) : Format("{}:byte {}", file, position);
}

}  // namespace platform
