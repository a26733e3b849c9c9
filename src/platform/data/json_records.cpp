/*
 * Fills objects straight from JSON text, without a tree in between: a Type or Class says what
 * stands at a raw address, and the JsonReader gives the values one by one. Read chooses by the
 * kind of the type, and records, lists, maps and holders lead back to it for their parts.
 * Meanwhile faults_.field keeps the place within the objects, so whoever reads something nested
 * has to put it back. Content that doesn't fit goes to Faults, and where that collects problems
 * instead of raising, reading goes on behind the refused value. For this each branch has to use up
 * exactly one value.
 */
#include "platform/data/faults.h"
#include "platform/data/json.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

using Ahead = JsonReader::Ahead;

class RecordReader {
 public:
  RecordReader(JsonReader& json, const JsonRules& rules)
      : json_(json), rules_(rules), faults_(rules.problems) {}

  // A null changes nothing unless the type may be empty, so {"level": null} keeps the level the
  // object had. The branches below can therefore count on a value that is not null.
  void Read(const Type& type, void* value) {
    const auto ahead = json_.Next();
    if (ahead == Ahead::Null) {
      json_.ReadNull();
      if (type.mayBeEmpty) type.clear(value);
      return;
    }
    switch (type.kind) {
      case Kind::Bool:
      case Kind::Whole:
      case Kind::Positive:
      case Kind::Single:
      case Kind::Fraction:
      case Kind::Enum:
      case Kind::Text:
      case Kind::Spelled:
      case Kind::Shared:
        return ReadPlain(type, value, ahead);
      case Kind::Record:
        if (ahead != Ahead::Object) return Refuse("an object should stand here");
        return ReadRecord(type.described(), value);
      case Kind::Holder:
        // The content is read into whatever place renew gives, so the holder can reset what hangs
        // on the old content before the new one arrives.
        if (!type.renew) return Refuse("this can't be made from content");
        return Read(*type.item, type.renew(value));
      case Kind::List:
        if (ahead != Ahead::Array) return Refuse("a list should stand here");
        return ReadList(type, value);
      case Kind::Map:
        return ReadMap(type, value, ahead);
      case Kind::Reference:
        return ReadPath(type, value, ahead);
      case Kind::Json:
        return type.readJson(value, json_);
    }
  }

  // With fields marked as read first, the same object is read twice. For {"lives": 7, "kind": 4}
  // the first pass takes kind, AfterFirst may derive lives = 40 from it, and the second pass then
  // puts 7 over that. With a single pass AfterFirst would overwrite what the text said.
  void ReadRecord(const Class& described, void* object) {
    const auto outer = faults_.field;
    const auto start = json_.Position();
    if (described.HasFirstFields()) {
      ReadFields(described, object, Pass::First);
      described.AfterFirst(object);
      json_.MoveTo(start);
      ReadFields(described, object, Pass::Rest);
    } else {
      ReadFields(described, object, Pass::All);
      described.AfterFirst(object);
    }
    described.AfterReading(object);
    faults_.field = outer;
  }

 private:
  enum class Pass { All, First, Rest };

  void ReadFields(const Class& described, void* object, Pass pass) {
    const auto& fields = described.Fields();
    // The guess at the field that comes next. A text in the order of the fields is matched by
    // comparing the written name alone, without a search.
    std::size_t next = 0;
    json_.EnterObject();
    while (true) {
      const Field* field;
      // Texts mostly keep the order of the fields.
      if (next < fields.size() && !fields[next].notInText && json_.NextMemberIs(fields[next].json)) {
        field = &fields[next++];
      } else if (std::string_view name; json_.NextMember(name)) {
        field = described.FindField(name, next);
        if (!field && rules_.anyCase) field = described.FindFieldInAnyCase(name);
        // Reported in one of the two passes at most, or a record that is read twice would tell
        // each unknown name twice.
        if (!field && pass != Pass::First) NoteUnknown(described, name);
      } else {
        return;
      }
      // Computed fields are written but have no place to store a value, so they are passed over
      // like unknown ones. So are the fields that belong to the other pass.
      if (!field || field->compute || (pass != Pass::All && field->readFirst != (pass == Pass::First))) {
        json_.Skip();
        continue;
      }
      faults_.field = {&described, field->text};
      Read(*field->type, field->In(object));
    }
  }

  // The position is taken before the value is read, because afterwards the reader stands behind it
  // and the fault would point there. Refuse skips the value itself and so may be called only while
  // it is still ahead.
  void ReadPlain(const Type& type, void* value, Ahead ahead) {
    switch (ahead) {
      case Ahead::Number: {
        const auto start = json_.Position();
        const auto number = json_.ReadNumber();
        if (!TakeNumber(type, value, number)) Fault(start, Format("{} does not fit here", number.text));
        return;
      }
      case Ahead::Bool: {
        if (type.kind != Kind::Bool && type.kind != Kind::Text) return Refuse(Expected(type));
        const bool flag = json_.ReadBool();
        // A text field takes true and false as words, just as it takes a number the way it is
        // written.
        FromText(type, value, flag ? "true" : "false");
        return;
      }
      case Ahead::Text: {
        const auto start = json_.Position();
        const auto text = json_.ReadText();
        if (!FromText(type, value, text)) Fault(start, ExplainText(type, text));
        return;
      }
      default:
        Refuse(Expected(type));
    }
  }

  static bool TakeNumber(const Type& type, void* value, const JsonReader::Number& number) {
    switch (type.kind) {
      case Kind::Bool:
        *static_cast<bool*>(value) = number.fraction != 0;
        return true;
      case Kind::Whole:
      case Kind::Enum:
        return number.whole ? StoreWhole(type, value, number.integer)
                            : StoreFraction(type, value, number.fraction);
      case Kind::Positive:
        if (number.whole) return StoreWhole(type, value, number.integer);
        // A number above 9223372036854775807 does not count as whole for the reader, though an
        // unsigned field may hold it. Its text is tried first, since 18446744073709551615 would
        // become 18446744073709551616 as a double.
        return FromText(type, value, number.text) || StoreFraction(type, value, number.fraction);
      case Kind::Single:
        // The integer of "-0" is plain 0 and has lost its sign, so this one goes by its text.
        if (number.whole && number.text != "-0") {
          *static_cast<float*>(value) = static_cast<float>(number.integer);
          return true;
        }
        return FromText(type, value, number.text);  // by way of a double it would be rounded twice
      case Kind::Fraction:
        return StoreFraction(type, value, number.fraction);
      default:
        return FromText(type, value, number.text);
    }
  }

  // The list in the text replaces the old one, unlike a map, whose entries stay. Where append
  // gives no place, as for the third item of an array of two, that item is refused and the next
  // one is tried.
  void ReadList(const Type& type, void* list) {
    type.clear(list);
    json_.EnterArray();
    for (int index = 0; json_.NextItem(); ++index) {
      faults_.field.index = index;
      if (type.insert) {
        ReadIntoSet(type, list);
      } else if (auto* item = type.append(list, index)) {
        ReadItem(*type.item, item);
      } else {
        Refuse("the list has no room for this");
      }
    }
    // Faults that follow belong to the field again and not to its last item.
    faults_.field.index = -1;
  }

  // A list within the item sets and resets the index for itself, so the outer place is put back
  // for the faults of this one.
  void ReadItem(const Type& type, void* item) {
    const auto field = faults_.field;
    Read(type, item);
    faults_.field = field;
  }

  // An item in a set can't be changed where it lies, so it is read into a temporary one first and
  // then inserted. [3, 1, 3] gives a set of 1 and 3. The callback captures nothing, and what it
  // needs comes through the context.
  void ReadIntoSet(const Type& type, void* set) {
    struct Insertion {
      RecordReader& reader;
      const Type& type;
      void* set;
    } insertion{*this, type, set};
    type.item->with(&insertion, [](void* context, void* item) {
      auto& [reader, type, set] = *static_cast<Insertion*>(context);
      reader.ReadItem(*type.item, item);
      type.insert(set, item);
    });
  }

  // What is there keeps its entries. Servers write an empty map as an empty list.
  void ReadMap(const Type& type, void* map, Ahead ahead) {
    if (ahead == Ahead::Array) {
      json_.EnterArray();
      if (!json_.NextItem()) return;
      Fault(json_.Position(), "an object should stand here, not a list");
      // NextItem has already stepped to the first item, so that is skipped before asking again;
      // asking first would raise about a missing comma. The whole list counts as one fault.
      do json_.Skip();
      while (json_.NextItem());
      return;
    }
    if (ahead != Ahead::Object) return Refuse("an object should stand here");
    std::string_view key;
    json_.EnterObject();
    while (json_.NextMember(key)) {
      // The key is good until the next text is read, so the slot is looked up, or the message
      // built, before the value is touched.
      if (auto* slot = type.slotOfText(map, key)) {
        ReadItem(*type.item, slot);
      } else {
        Refuse(Format("\"{}\" is no key here", key));
      }
    }
  }

  void ReadPath(const Type& type, void* ref, Ahead ahead) {
    // Without a way to look up paths the reference stays as it is. A null was already dealt with
    // in Read.
    if (!rules_.paths) return json_.Skip();
    if (ahead != Ahead::Text) return Refuse("a path in quotes should stand here");
    const auto start = json_.Position();
    const auto path = json_.ReadText();
    static std::vector<Counted*> found;  // kept for its room: paths are read on the main thread only
    found.clear();
    rules_.paths->Find(path, found);
    if (found.empty()) return Fault(start, Format("there is no object \"{}\"", path));
    // One path may find several objects; the first that the reference accepts is taken.
    for (auto* object : found)
      if (type.point(ref, object)) return;
    Fault(start, Format("\"{}\" has nothing of the class that is needed here", path));
  }

  static std::string_view Expected(const Type& type) {
    switch (type.kind) {
      case Kind::Bool:
        return "true or false should stand here";
      case Kind::Text:
      case Kind::Spelled:
      case Kind::Shared:
        return "a text should stand here";
      default:
        return "a number should stand here";
    }
  }

  static std::string ExplainText(const Type& type, std::string_view text) {
    if (type.kind == Kind::Shared) return Format("there is nothing named \"{}\"", text);
    if (type.kind == Kind::Enum) return ExplainMissingName(type, text, false);
    return Format("\"{}\" does not fit here", text);
  }

  // The place told is that of the value, not of the name: in {"levle": 1} it is column 11. The
  // value stays ahead for ReadFields to skip.
  void NoteUnknown(const Class& described, std::string_view name) {
    if (!rules_.allNamesKnown) return;
    const std::string field(name);
    faults_.field = {&described, field};
    Fault(json_.Position(),
          Format("{} has no such field{}", described.Name(), SuggestField(described, field)));
  }

  // The value ahead can't be taken.
  void Refuse(std::string_view what) {
    Fault(json_.Position(), what);
    json_.Skip();
  }

  void Fault(std::size_t position, std::string_view what) { faults_.Add(json_.Place(position), what); }

  JsonReader& json_;
  const JsonRules& rules_;
  Faults faults_;
};

}  // namespace

// Reads one value and leaves the reader behind it. What follows in the text is not looked at here.
void ReadJson(JsonReader& reader, const Type& type, void* value, const JsonRules& rules) {
  RecordReader(reader, rules).Read(type, value);
}

void ReadJson(JsonReader& reader, const Class& described, void* object, const JsonRules& rules) {
  RecordReader(reader, rules).ReadRecord(described, object);
}

}  // namespace platform
