/*
 * Writes a described value as a binary table. WriteValue chooses the record by the kind of the
 * type and calls itself for fields and items, so an object stands in full where it is met and no
 * references between objects are written. Ids are handed out in the order of writing, and the
 * header relies on the root getting the first one. The bytes are moved out at the end, so a writer
 * serves one table.
 */
#include <cstdint>
#include <unordered_map>

#include "platform/data/binary/binary_table.h"
#include "platform/data/faults.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

// The underlying type matters: Put writes as many bytes as the type has, and a record's kind is
// one byte.
enum WrittenRecord : std::uint8_t {
  header = 0,
  classWithId = 1,
  classWithMembers = 3,
  text = 6,
  primitive = 8,
  null = 10,
  end = 11,
  library = 12,
  arrayOfPrimitives = 15,
  arrayOfObjects = 16,
};

// Libraries and objects share their ids, so NewId has to leave this one out.
constexpr std::int32_t libraryId = 2;

// The number that the format gives to a kind of values.
std::uint8_t PrimitiveOf(const Type& type) {
  // Indexed by the size in bytes: a whole number of 4 bytes has the number 8, one of 2 bytes 7.
  // Zero means that the format has none.
  constexpr std::uint8_t wholes[] = {0, 10, 7, 0, 8, 0, 0, 0, 9},
                         positives[] = {0, 2, 14, 0, 15, 0, 0, 0, 16};
  switch (type.kind) {
    case Kind::Bool:
      return 1;
    case Kind::Whole:
      return wholes[type.size];
    case Kind::Positive:
      return positives[type.size];
    case Kind::Single:
      return 11;
    case Kind::Fraction:
      return 6;
    default:
      return 0;
  }
}

// Writes every object where it is first needed, and primitive values with their types: so no class needs to
// tell the types of its members.
class Writer {
 public:
  explicit Writer(std::string_view libraryName) : libraryName_(libraryName) {}

  std::string Write(const Type& type, const void* value) {
    Put(header);
    // The first number is the id of the root, which must match the start of nextId_.
    for (const std::int32_t part : {1, -1, 1, 0}) Put(part);
    Put(library);
    Put(libraryId);
    PutText(libraryName_);
    WriteValue(type, value);
    Put(end);
    return std::move(bytes_);
  }

 private:
  template <class T>
  void Put(T value) {
    bytes_.append(reinterpret_cast<const char*>(&value), sizeof(T));
  }
  void PutText(std::string_view text) {
    auto size = text.size();
    // Seven bits a byte, the lowest first, with the top bit set while more follow: 300 becomes
    // 0xAC 0x02.
    for (; size > 0x7F; size >>= 7) Put(static_cast<std::uint8_t>(0x80 | (size & 0x7F)));
    Put(static_cast<std::uint8_t>(size));
    bytes_ += text;
  }
  // Gives 1, 3, 4 and so on: at 2 it steps on before it hands out the number.
  std::int32_t NewId() { return nextId_ == libraryId ? ++nextId_, nextId_++ : nextId_++; }

  void WriteValue(const Type& type, const void* value) {
    if (++depth_ > deepestNesting) Raise("the objects are nested too deeply");
    switch (type.kind) {
      case Kind::Record:
        WriteRecord(type.described(), value);
        break;
      case Kind::Holder:
        // A holder leaves no trace of its own: there is either its content or a null.
        if (const auto* content = type.content(value)) {
          WriteValue(*type.item, content);
        } else {
          Put(null);
        }
        break;
      case Kind::List:
        WriteList(type, value);
        break;
      case Kind::Enum:
        // An object with the single member "value__", which ReadBinary opens again. The 8 below
        // announces a number of 32 bits, so the value is cast to just that size.
        WriteClass(ClassName(type.enumName), 1, [](auto put) { put("value__"); });
        Put(primitive);
        Put(std::uint8_t{8});
        Put(static_cast<std::int32_t>(LoadWhole(type, value)));
        break;
      case Kind::Text:
      case Kind::Spelled:
      case Kind::Shared: {
        std::string spelled;
        AppendText(type, value, spelled);
        Put(text);
        Put(NewId());
        PutText(spelled);
        break;
      }
      default: {
        const auto number = PrimitiveOf(type);
        if (number == 0) Raise("binary tables have no maps and no references");
        Put(primitive);
        Put(number);
        // The bytes go out as they lie in memory, and the format wants the lowest first.
        bytes_.append(static_cast<const char*>(value), type.size);
      }
    }
    --depth_;
  }

  void WriteRecord(const Class& described, const void* object) {
    // May still change the object, so it has to run before a field is looked at.
    described.BeforeWriting(const_cast<void*>(object));
    std::size_t count = 0;
    // The count, the names and the values must leave out the same fields, or whoever reads the
    // stream loses its place.
    for (const auto& field : described.Fields()) count += !field.compute;
    WriteClass(ClassName(described.FullName()), count, [&](auto put) {
      for (const auto& field : described.Fields())
        if (!field.compute) put(field.name);
    });
    for (const auto& field : described.Fields())
      if (!field.compute) WriteValue(*field.type, field.In(object));
  }

  // The first object of a class brings the names of its members, later ones refer to it.
  template <class Members>
  void WriteClass(const std::string& name, std::size_t count, Members members) {
    const auto id = NewId();
    // For a known class emplace changes nothing and gives the id of its first object, which the
    // short record refers to. The name alone decides, so one name must stand for one list of
    // members.
    const auto [known, isNew] = classes_.emplace(name, id);
    Put(isNew ? classWithMembers : classWithId);
    Put(id);
    if (!isNew) return Put(known->second);
    PutText(name);
    Put(static_cast<std::int32_t>(count));
    members([this](std::string_view member) { PutText(member); });
    Put(libraryId);
  }

  std::string ClassName(std::string_view fullName) const {
    // "Game::ConfigsLib::DbItem" loses "Game::", and each pair of colons becomes one dot. A name
    // without the library is kept from its start.
    const auto start = fullName.find(libraryName_);
    std::string name;
    for (const char letter : fullName.substr(start == fullName.npos ? 0 : start)) {
      if (letter != ':')
        name += letter;
      else if (!name.ends_with('.'))
        name += '.';
    }
    return name;
  }

  void WriteList(const Type& type, const void* list) {
    struct Items {
      Writer& writer;
      const Type& item;
      std::uint8_t primitive;
      std::int32_t count;
    } items{*this, *type.item, PrimitiveOf(*type.item), 0};
    Put(items.primitive ? arrayOfPrimitives : arrayOfObjects);
    Put(NewId());
    // The number of items is known only after the walk: four bytes are kept free here and filled
    // in at the end.
    const auto place = bytes_.size();
    Put(std::int32_t{0});
    if (items.primitive) Put(items.primitive);
    type.walk(list, &items, [](void* context, const void*, void* item) {
      auto& [writer, type, primitive, count] = *static_cast<Items*>(context);
      ++count;
      // The array names the type of its primitives once, so they follow bare; other items are
      // written as full records.
      if (primitive) {
        writer.bytes_.append(static_cast<const char*>(item), type.size);
      } else {
        writer.WriteValue(type, item);
      }
    });
    bytes_.replace(place, 4, reinterpret_cast<const char*>(&items.count), 4);
  }

  std::string_view libraryName_;
  std::string bytes_;
  // From the name of a class to the id of the first object written of it.
  std::unordered_map<std::string, std::int32_t> classes_;
  std::int32_t nextId_ = 1;
  int depth_ = 0;
};

}  // namespace

std::string WriteBinary(const Type& type, const void* value, std::string_view library) {
  return Writer(library).Write(type, value);
}

}  // namespace platform
