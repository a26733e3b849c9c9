/*
 * Fills described objects from a binary table. The object graph takes the bytes apart first; then
 * Read walks the described type and the found values side by side, and calls itself through
 * records, holders and lists down to plain values. Members are matched to fields by name, so their
 * order in the stream is free. The place of the object and field at hand is kept up to date on the
 * way, for use in error messages. A reader serves one table.
 */
#include <algorithm>

#include "platform/data/binary/binary_table.h"
#include "platform/data/binary/object_graph.h"
#include "platform/data/faults.h"
#include "platform/loop/time.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

using Found = BinaryValue::Kind;

// The name of a member as the class itself has it: without the class above, and that of a property without
// what the compiler put around it. "DbRow+<Id>k__BackingField" is "Id".
std::string_view OwnName(std::string_view member) {
  // For "List`1+_items" this gives "_items". Where there is no "+" or "<", rfind gives npos, and
  // npos + 1 is 0: the whole name stays.
  constexpr std::string_view behind = ">k__BackingField";
  if (member.ends_with(behind)) {
    member.remove_suffix(behind.size());
    return member.substr(member.rfind('<') + 1);
  }
  return member.substr(member.rfind('+') + 1);
}

class Reader {
 public:
  // The limit on values grows with the stream: 1,000 bytes may lead to 116,000 values, which
  // leaves room for objects that are referred to more than once.
  Reader(std::string_view bytes, std::string_view file)
      : graph_(bytes, file), file_(file), most_(100'000 + 16 * bytes.size()) {}

  void ReadTable(const Type& type, void* value) {
    const auto root = graph_.Root();
    if (type.kind == Kind::Record) CheckClass(type.described(), root);
    Read(type, value, root);
  }

 private:
  void CheckClass(const Class& described, const BinaryValue& root) {
    // An array at the root has no layout, so it goes by the name "list" here and does not pass for
    // a record, unless the class has that very name.
    const auto* layout = root.kind == Found::Node ? root.node->layout : nullptr;
    const auto name = layout ? layout->className : "list";
    if (!IsNameOf(described, name)) Fault(Format("the table is a {}, not a {}", name, described.Name()));
  }

  static bool IsNameOf(const Class& described, std::string_view className) {
    // Only the last part counts: "ConfigsLib.DbItem" fits the class DbItem, whatever the library
    // is called.
    return className.substr(className.find_last_of(".+") + 1) == described.Name();
  }

  void Read(const Type& type, void* value, const BinaryValue& found) {
    // A few objects may refer to each other so often that reading them would never end.
    if (++read_ > most_ || ++depth_ > deepestNesting) Fault("the objects hold each other too often");
    ReadResolved(type, value, Unbox(graph_.Resolve(found)));
    --depth_;
  }

  // An enumeration is an object with its number as the only member.
  static BinaryValue Unbox(const BinaryValue& value) {
    const bool boxed = value.kind == Found::Node && value.node->layout && value.node->values.size() == 1 &&
                       value.node->layout->members[0] == "value__";
    return boxed ? value.node->values[0] : value;
  }

  void ReadResolved(const Type& type, void* value, const BinaryValue& found) {
    // Null empties what can be emptied; a plain number keeps the value it had. This comes before
    // the holder case, so that a null makes no new content.
    if (found.kind == Found::Null) {
      if (type.clear) type.clear(value);
      if (type.kind == Kind::Text) static_cast<std::string*>(value)->clear();
      return;
    }
    switch (type.kind) {
      case Kind::Record:
        if (found.kind != Found::Node || !found.node->layout) Fault("an object should stand here");
        if (const auto name = found.node->layout->className; !IsNameOf(type.described(), name)) {
          Fault(Format("a {} stands here instead of a {}", name, type.described().Name()));
        }
        return ReadRecord(type.described(), value, *found.node);
      case Kind::Holder:
        if (!type.renew) Fault("this can't be made from content");
        // The same value is read once more, now as the type that is held; this counts as a further
        // level of nesting.
        return Read(*type.item, type.renew(value), found);
      case Kind::List:
        return ReadList(type, value, found);
      default:
        if (!ReadPlain(type, value, found)) Fault("the value does not fit here");
    }
  }

  void ReadRecord(const Class& described, void* object, const BinaryNode& node) {
    // Inner records overwrite the field and the position, so both are put back at the end.
    // Otherwise an error in a later member of the outer object would name the wrong place.
    const auto outer = faults_.field;
    const auto position = std::exchange(position_, node.position);
    if (const auto* items = FieldOfItems(described, node)) {
      faults_.field = {&described, items->name};
      ReadList(*items->type, items->In(object), {.kind = Found::Node, .node = &node});
    } else if (described.HasFirstFields()) {
      // AfterFirst has to run when the fields marked readFirst are filled and before the others
      // are read. That takes two passes over the same members. Without such fields it runs after
      // the only pass.
      ReadFields(described, object, node, [](const Field& field) { return field.readFirst; });
      described.AfterFirst(object);
      ReadFields(described, object, node, [](const Field& field) { return !field.readFirst; });
    } else {
      ReadFields(described, object, node, [](const Field&) { return true; });
      described.AfterFirst(object);
    }
    described.AfterReading(object);
    faults_.field = outer;
    position_ = position;
  }

  // Members without a field are what the writer's classes kept for themselves.
  void ReadFields(const Class& described, void* object, const BinaryNode& node,
                  bool (*wanted)(const Field&)) {
    std::size_t next = 0;
    for (std::size_t i = 0; i < node.values.size(); ++i) {
      const auto* field = described.FindFieldByOwnName(OwnName(node.layout->members[i]), next);
      // Unknown and computed fields are passed over. A field that the stream doesn't mention keeps
      // the value it had.
      if (!field || field->compute || !wanted(*field)) continue;
      faults_.field = {&described, field->name};
      Read(*field->type, field->In(object), node.values[i]);
    }
  }

  // A table that is itself a list in the stream has the list as its one repeated field here.
  static const Field* FieldOfItems(const Class& described, const BinaryNode& node) {
    // Without "_items", or without a repeated field to take them, the node is read member by
    // member like other records.
    if (!FindMember(node, "_items")) return nullptr;
    const auto& fields = described.Fields();
    const auto field = std::ranges::find_if(fields, [](const Field& field) { return field.IsRepeated(); });
    return field == fields.end() ? nullptr : &*field;
  }

  static const BinaryValue* FindMember(const BinaryNode& node, std::string_view name) {
    if (!node.layout) return nullptr;
    const auto& members = node.layout->members;
    const auto member = std::ranges::find(members, name, OwnName);
    // Members and values stand in the same order, so the place of the name is that of its value.
    return member == members.end() ? nullptr : &node.values[member - members.begin()];
  }

  void ReadList(const Type& type, void* list, const BinaryValue& found) {
    if (type.kind == Kind::Holder && type.renew) return ReadList(*type.item, type.renew(list), found);
    const auto* array = type.kind == Kind::List && found.kind == Found::Node ? found.node : nullptr;
    if (!array) Fault("this is no list");
    auto count = array->values.size();
    if (array->layout) {
      // A list is an object that holds an array, with room for more at its end.
      const auto* items = FindMember(*array, "_items");
      const auto* size = FindMember(*array, "_size");
      const auto held = items ? graph_.Resolve(*items) : BinaryValue();
      // A negative size must be refused here: the cast below would turn it into a huge count.
      if (!size || held.kind != Found::Node || held.node->layout || size->whole < 0) Fault("this is no list");
      array = held.node;
      // An array of 4 with a "_size" of 2 gives 2 items; a size beyond the array is cut to its
      // length.
      count = std::min(array->values.size(), static_cast<std::size_t>(size->whole));
    }
    // What the list held before is replaced, not added to.
    type.clear(list);
    for (std::size_t i = 0; i < count; ++i) {
      faults_.field.index = static_cast<int>(i);
      ReadItem(type, list, i, array->values[i]);
    }
    faults_.field.index = -1;
  }

  void ReadItem(const Type& type, void* list, std::size_t index, const BinaryValue& found) {
    // Reading an item may go through a list of its own, which leaves the index at -1; the copy
    // brings back this list's field and index.
    const auto field = faults_.field;
    if (type.append) {
      auto* item = type.append(list, index);
      if (!item) Fault("the list has no room for this");
      Read(*type.item, item, found);
    } else {
      // Without append there is no place to read into, so the item is filled on the side and
      // handed to insert when it is complete. The callback is a bare function pointer, hence the
      // struct that carries what it needs.
      struct Insertion {
        Reader& reader;
        const Type& type;
        void* set;
        const BinaryValue& found;
      } insertion{*this, type, list, found};
      type.item->with(&insertion, [](void* context, void* item) {
        auto& [reader, type, set, found] = *static_cast<Insertion*>(context);
        reader.Read(*type.item, item, found);
        type.insert(set, item);
      });
    }
    faults_.field = field;
  }

  static bool ReadPlain(const Type& type, void* value, const BinaryValue& found) {
    const bool number = type.kind == Kind::Whole || type.kind == Kind::Positive || type.kind == Kind::Enum;
    const bool fraction = type.kind == Kind::Single || type.kind == Kind::Fraction;
    switch (found.kind) {
      case Found::Bool:
        return type.kind == Kind::Bool && (*static_cast<bool*>(value) = found.whole, true);
      case Found::Whole:
        if (fraction) return StoreFraction(type, value, static_cast<double>(found.whole));
        return number && StoreWhole(type, value, found.whole);
      case Found::Positive:
        // The unsigned number sits in a signed field: -1 there stands for 18446744073709551615.
        // Going through text keeps it from being taken for a negative number.
        return number && FromText(type, value, std::to_string(static_cast<std::uint64_t>(found.whole)));
      case Found::Single:
      case Found::Fraction:
        return (number || fraction) && StoreFraction(type, value, found.fraction);
      case Found::Text:
        return FromText(type, value, found.text);
      case Found::Date: {
        const DateTime date = DateTime::FromNumber(found.whole);
        if (date > DateTime(9999, 12, 31)) return false;
        return FromText(type, value, ToText(date));
      }
      default:
        return false;
    }
  }

  // The position is that of the object being read, not of the single value; the field and index
  // tell the rest.
  [[noreturn]] void Fault(std::string_view what) const {
    faults_.Raise(PlaceInBytes(position_, file_), what);
  }

  ObjectGraph graph_;
  // Only a view: the name has to live as long as the reader.
  std::string_view file_;
  Faults faults_;
  std::size_t position_ = 0;
  std::size_t read_ = 0;
  std::size_t most_;
  int depth_ = 0;
};

}  // namespace

void ReadBinary(std::string_view bytes, const Type& type, void* value, std::string_view file) {
  Reader(bytes, file).ReadTable(type, value);
}

}  // namespace platform
