/*
 * Holds JSON as a tree whose larger parts are shared. A JsonValue keeps null, truth values and
 * numbers in itself, and points to a counted Text, Items or Members otherwise. JsonArray and
 * JsonObject are handles to the same contents: copies see each other's changes, and const methods
 * may change what they point to. ReadJson builds the tree from a JsonReader, and TreeWriter turns
 * it back into text. The counts are plain ints, so shared content must not be used by several
 * threads at once.
 */
#include "platform/data/json_object.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <functional>
#include <utility>

#include "platform/data/json_reader.h"
#include "platform/data/json_text.h"
#include "platform/object/errors.h"

namespace platform {

// What several values may point to.
struct JsonValue::Shared {
  // Starts at 1 for the handle that creates it, so a constructor that uses new doesn't call Keep.
  // There is no virtual destructor; whoever deletes it must know the real type.
  int uses = 1;
};

struct JsonValue::Text : Shared {
  explicit Text(std::string_view text) : text(text) {}
  std::string text;
};

struct JsonArray::Items : JsonValue::Shared {
  std::vector<JsonValue> items;
};

// Keeps the members in the order they were added, with a hash table of their places beside them
// once there are enough.
struct JsonObject::Members : JsonValue::Shared {
  static constexpr std::size_t fewest = 12;  // fewer are found faster one by one

  // Gives the number of members when the key is missing, which is also the place where Add would
  // put it.
  std::size_t Find(std::string_view key) {
    if (members.size() <= fewest) {
      for (std::size_t at = 0; at < members.size(); ++at)
        if (members[at].key == key) return at;
      return members.size();
    }
    // Built on the first search that needs it. At least half the places stay free, so the search
    // below meets a 0 and ends.
    if (places.size() < 2 * members.size()) MakePlaces();
    for (auto place = Hash(key);; ++place) {
      // The size is a power of two, so the mask acts as a remainder and the search wraps around at
      // the end.
      const auto at = places[place & (places.size() - 1)];
      if (at == 0) return members.size();
      if (members[at - 1].key == key) return at - 1;
    }
  }

  // Doesn't look for duplicates; callers have to search first.
  void Add(std::string_view key, JsonValue value) {
    members.push_back({std::string(key), std::move(value)});
    // If the table has become too small, the member is left out, and the next Find makes the table
    // anew. A table that is large enough therefore knows every member.
    if (places.size() >= 2 * members.size()) Enter(members.size() - 1);
  }

  void Remove(std::size_t at) {
    members.erase(members.begin() + static_cast<std::ptrdiff_t>(at));
    // The later members have moved down, so their stored places are wrong. An empty table counts
    // as too small and is rebuilt when needed.
    places.clear();
  }

  void Clear() {
    places.clear();
    // The list is empty before the old members are destroyed, so a release that leads back here
    // finds no half-cleared list.
    std::exchange(members, {});
  }

  std::vector<Member> members;

 private:
  static std::size_t Hash(std::string_view key) { return std::hash<std::string_view>()(key); }

  void MakePlaces() {
    // At most a quarter is taken at first, so the members can double before it is rebuilt. 13
    // members get 64 places, 33 get 256.
    std::size_t size = 64;
    while (size < 4 * members.size()) size *= 2;
    places.assign(size, 0);
    for (std::size_t at = 0; at < members.size(); ++at) Enter(at);
  }
  // Goes to the next free place on a collision, as Find does. It needs a free place to end.
  void Enter(std::size_t at) {
    auto place = Hash(members[at].key);
    while (places[place & (places.size() - 1)] != 0) ++place;
    places[place & (places.size() - 1)] = static_cast<std::uint32_t>(at + 1);
  }

  // Where the members stand, by the hashes of their names; 0 is free. Made again when it is missing or too
  // small.
  std::vector<std::uint32_t> places;
};

namespace {

std::string_view NameOf(JsonKind kind) {
  constexpr std::string_view names[] = {"null",   "true or false", "a whole number", "a fraction",
                                        "a text", "a list",        "an object"};
  // The names must stand in the order of JsonKind, whose number picks them.
  return names[static_cast<int>(kind)];
}

// Appends a value to the text, going down through WriteAll and WriteItem. A new one is made for
// each call of AppendJson, so the depth starts at 0.
class TreeWriter {
 public:
  TreeWriter(std::string& text, JsonForm form) : text_(text), form_(form) {}

  void Write(const JsonValue& value) {
    switch (value.Kind()) {
      case JsonKind::Null:
        text_ += "null";
        break;
      case JsonKind::Bool:
        text_ += value.AsBool() ? "true" : "false";
        break;
      case JsonKind::Whole:
        AppendJsonNumber(text_, value.AsWhole());
        break;
      case JsonKind::Fraction:
        AppendJsonNumber(text_, value.AsNumber());
        break;
      case JsonKind::Text:
        AppendJsonText(text_, value.AsText(), form_.ascii);
        break;
      case JsonKind::Array:
        WriteAll(value.AsArray(), '[', ']');
        break;
      case JsonKind::Object:
        WriteAll(value.AsObject(), '{', '}');
        break;
    }
  }

 private:
  template <class T>
  void WriteAll(const T& items, char begin, char end) {
    // A list can be added to itself, since handles share their content. The limit ends that
    // recursion: level 201 raises, with part of the text already appended.
    if (++depth_ > 200) Raise("JSON that holds itself, or is nested too deeply, can't be written");
    text_ += begin;
    bool first = true;
    for (const auto& item : items) {
      if (!first) text_ += ',';
      first = false;
      NewLine();
      WriteItem(item);
    }
    // Lowered before the last line break, so that the closing bracket lines up with its opening
    // line. Empty lists stay "[]" even when indented.
    --depth_;
    if (!first) NewLine();
    text_ += end;
  }
  void WriteItem(const JsonValue& value) { Write(value); }
  void WriteItem(const JsonObject::Member& member) {
    AppendJsonText(text_, member.key, form_.ascii);
    text_ += form_.indented ? ": " : ":";
    Write(member.value);
  }
  void NewLine() {
    if (!form_.indented) return;
    text_ += '\n';
    text_.append(2 * depth_, ' ');
  }

  std::string& text_;
  JsonForm form_;
  int depth_ = 0;
};

}  // namespace

JsonValue::JsonValue(std::string_view text) : kind_(JsonKind::Text) { content_.shared = new Text(text); }
JsonValue::JsonValue(const JsonArray& array) : kind_(JsonKind::Array) {
  content_.shared = array.items_;
  // Comes after the content is set, as it raises the count there. The list and this value now
  // share their items.
  Keep();
}
JsonValue::JsonValue(const JsonObject& object) : kind_(JsonKind::Object) {
  content_.shared = object.members_;
  Keep();
}

void JsonValue::Keep() const {
  // Relies on Text, Array and Object being the last kinds; the earlier ones have no shared
  // content.
  if (kind_ >= JsonKind::Text) ++content_.shared->uses;
}

// Must be called just for kinds with shared content. The cast to the real type is needed because
// Shared has no virtual destructor. Deleting a list or an object releases the values in it in
// turn.
void JsonValue::Release() {
  if (--content_.shared->uses > 0) return;
  if (kind_ == JsonKind::Text) {
    delete static_cast<Text*>(content_.shared);
  } else if (kind_ == JsonKind::Array) {
    delete static_cast<JsonArray::Items*>(content_.shared);
  } else {
    delete static_cast<JsonObject::Members*>(content_.shared);
  }
}

void JsonValue::RaiseKind(std::string_view expected) const {
  Raise("{} was expected in JSON, not {}", expected, NameOf(kind_));
}

bool JsonValue::AsBool() const {
  if (kind_ != JsonKind::Bool) RaiseKind("true or false");
  return content_.whole != 0;
}
std::int64_t JsonValue::AsWhole() const {
  if (kind_ != JsonKind::Whole) RaiseKind("a whole number");
  return content_.whole;
}
double JsonValue::AsNumber() const {
  // Whole numbers beyond 2^53 may be rounded here.
  if (kind_ == JsonKind::Whole) return static_cast<double>(content_.whole);
  if (kind_ != JsonKind::Fraction) RaiseKind("a number");
  return content_.fraction;
}
// The reference is good as long as some value still holds this text.
const std::string& JsonValue::AsText() const {
  if (kind_ != JsonKind::Text) RaiseKind("a text");
  return static_cast<Text*>(content_.shared)->text;
}
JsonArray JsonValue::AsArray() const {
  if (kind_ != JsonKind::Array) RaiseKind("a list");
  // The constructor from a pointer takes over a use without counting it, so it is counted here.
  // Without this, the handle's destructor would free the items too early.
  Keep();
  return JsonArray(static_cast<JsonArray::Items*>(content_.shared));
}
JsonObject JsonValue::AsObject() const {
  if (kind_ != JsonKind::Object) RaiseKind("an object");
  Keep();
  return JsonObject(static_cast<JsonObject::Members*>(content_.shared));
}

// Converts where AsWhole would raise: null is 0, fractions are rounded, and texts are read as
// numbers. Truth values, lists and objects raise.
std::int64_t JsonValue::ToLong() const {
  double fraction = 0;
  switch (kind_) {
    case JsonKind::Null:
      return 0;
    case JsonKind::Whole:
      return content_.whole;
    case JsonKind::Fraction:
      fraction = content_.fraction;
      break;
    case JsonKind::Text: {
      const auto& text = AsText();
      const auto* end = text.data() + text.size();
      std::int64_t whole = 0;
      // Tried as a whole number first, since a double can't hold all digits of a large one. The
      // text must be used up to its end, so "12 " fails, and so does an empty text.
      if (const auto read = std::from_chars(text.data(), end, whole);
          read.ec == std::errc() && read.ptr == end)
        return whole;
      // Takes "1e3" and "2.5", and whole numbers that were too large above; the latter then fail
      // the range check below.
      const auto read = std::from_chars(text.data(), end, fraction);
      if (read.ec != std::errc() || read.ptr != end) Raise("\"{}\" is no number", text);
      break;
    }
    default:
      RaiseKind("a number");
  }
  // In the usual rounding mode halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
  const double whole = std::nearbyint(fraction);
  // Written with a negation so that NaN is refused too. The limit lies just below 2^63, about
  // 9.22e18, so the cast stays in range.
  if (!(std::abs(whole) < 9.2e18)) Raise("{} is too large for a whole number", fraction);
  return static_cast<std::int64_t>(whole);
}

int JsonValue::ToInt() const {
  const auto whole = ToLong();
  // A number that doesn't fit changes in the cast: 3000000000 becomes -1294967296, which differs
  // and raises.
  if (whole != static_cast<int>(whole)) Raise("{} is too large here", whole);
  return static_cast<int>(whole);
}

std::string JsonValue::ToJson(JsonForm form) const {
  std::string text;
  AppendJson(text, form);
  return text;
}
void JsonValue::AppendJson(std::string& text, JsonForm form) const { TreeWriter(text, form).Write(*this); }

// The kind of what comes next decides how it is read. Lists and objects are read into a handle of
// their own first, so this value keeps its old content if they raise.
void JsonValue::ReadJson(JsonReader& reader) {
  switch (reader.Next()) {
    case JsonReader::Ahead::Null:
      reader.ReadNull();
      *this = {};
      return;
    case JsonReader::Ahead::Bool:
      *this = reader.ReadBool();
      return;
    case JsonReader::Ahead::Number: {
      const auto number = reader.ReadNumber();
      *this = number.whole ? JsonValue(number.integer) : JsonValue(number.fraction);
      return;
    }
    case JsonReader::Ahead::Text:
      *this = reader.ReadText();
      return;
    case JsonReader::Ahead::Array: {
      JsonArray array;
      array.ReadJson(reader);
      *this = array;
      return;
    }
    case JsonReader::Ahead::Object: {
      JsonObject object;
      object.ReadJson(reader);
      *this = object;
      return;
    }
  }
}

bool operator==(const JsonValue& a, const JsonValue& b) {
  // Kinds aren't converted: the whole number 1 and the fraction 1.0 are different.
  if (a.kind_ != b.kind_) return false;
  switch (a.kind_) {
    case JsonKind::Null:
      return true;
    case JsonKind::Bool:
    case JsonKind::Whole:
      return a.content_.whole == b.content_.whole;
    case JsonKind::Fraction:
      return a.content_.fraction == b.content_.fraction;
    case JsonKind::Text:
      return a.AsText() == b.AsText();
    case JsonKind::Array:
      return a.AsArray() == b.AsArray();
    case JsonKind::Object:
      return a.AsObject() == b.AsObject();
  }
  return false;
}

JsonValue ParseJson(std::string_view text, std::string_view file) {
  JsonReader reader(text, file);
  JsonValue value;
  value.ReadJson(reader);
  reader.End();
  return value;
}

JsonArray::JsonArray() : items_(new Items) {}
// Takes over a use that the caller has counted already, as AsArray does.
JsonArray::JsonArray(Items* items) : items_(items) {}
JsonArray::JsonArray(const JsonArray& other) : items_(other.items_) { ++items_->uses; }
JsonArray& JsonArray::operator=(const JsonArray& other) {
  // The copy counts the new items before the old ones are given up, so assigning a list to itself
  // does no harm. The old items are released when the copy ends.
  JsonArray copy(other);
  std::swap(items_, copy.items_);
  return *this;
}
JsonArray::~JsonArray() {
  if (--items_->uses == 0) delete items_;
}

std::size_t JsonArray::Size() const { return items_->items.size(); }
// The reference is good until the list grows, shrinks or is cleared.
JsonValue& JsonArray::operator[](std::size_t index) const {
  if (index >= Size()) Raise("a JSON list of {} has no item {}", Size(), index);
  return items_->items[index];
}
void JsonArray::Add(JsonValue value) const { items_->items.push_back(std::move(value)); }
void JsonArray::RemoveAt(std::size_t index) const {
  // Raises for a wrong index before anything changes. The value is held until the end, so it is
  // released after the list is whole again.
  const auto removed = std::move((*this)[index]);
  items_->items.erase(items_->items.begin() + static_cast<std::ptrdiff_t>(index));
}
// The list is empty before its old items are destroyed, as in Members::Clear.
void JsonArray::Clear() const { std::exchange(items_->items, {}); }
// Plain pointers into the list, so adding or removing items during a loop makes them invalid.
JsonValue* JsonArray::begin() const { return items_->items.data(); }
JsonValue* JsonArray::end() const { return begin() + Size(); }
std::string JsonArray::ToJson(JsonForm form) const { return JsonValue(*this).ToJson(form); }
void JsonArray::AppendJson(std::string& text, JsonForm form) const {
  JsonValue(*this).AppendJson(text, form);
}

// Gives this handle a new list and leaves other handles with the old one. If the reader raises,
// nothing has changed.
void JsonArray::ReadJson(JsonReader& reader) {
  std::vector<JsonValue> items;
  reader.EnterArray();
  while (reader.NextItem()) items.emplace_back().ReadJson(reader);
  *this = JsonArray();
  items_->items = std::move(items);
}

bool operator==(const JsonArray& a, const JsonArray& b) {
  // The same items are equal without a look at them.
  return a.items_ == b.items_ || a.items_->items == b.items_->items;
}

JsonObject::JsonObject() : members_(new Members) {}
// A name given twice raises in Add. The first constructor has finished by then, so the destructor
// still frees the members.
JsonObject::JsonObject(std::initializer_list<Member> members) : JsonObject() {
  for (const auto& [key, value] : members) Add(key, value);
}
JsonObject::JsonObject(Members* members) : members_(members) {}
JsonObject::JsonObject(const JsonObject& other) : members_(other.members_) { ++members_->uses; }
JsonObject& JsonObject::operator=(const JsonObject& other) {
  JsonObject copy(other);
  std::swap(members_, copy.members_);
  return *this;
}
JsonObject::~JsonObject() {
  if (--members_->uses == 0) delete members_;
}

std::size_t JsonObject::Size() const { return members_->members.size(); }

// The pointer is good until members are added or removed, as the list may move.
JsonValue* JsonObject::Find(std::string_view key) const {
  const auto at = members_->Find(key);
  return at < Size() ? &members_->members[at].value : nullptr;
}

JsonValue& JsonObject::operator[](std::string_view key) const {
  auto* value = Find(key);
  if (!value) Raise("a JSON object has no \"{}\"", key);
  return *value;
}

void JsonObject::Add(std::string_view key, JsonValue value) const {
  if (Contains(key)) Raise("a JSON object has \"{}\" already", key);
  members_->Add(key, std::move(value));
}

// Unlike Add it accepts a present name; the member then keeps its place in the order.
void JsonObject::Set(std::string_view key, JsonValue value) const {
  if (auto* present = Find(key)) {
    *present = std::move(value);
  } else {
    members_->Add(key, std::move(value));
  }
}

bool JsonObject::Remove(std::string_view key) const {
  const auto at = members_->Find(key);
  if (at == Size()) return false;
  // Held until the end, so that the value is released after the list and its table are in order
  // again.
  const auto removed = std::move(members_->members[at].value);
  members_->Remove(at);
  return true;
}

void JsonObject::Clear() const { members_->Clear(); }

JsonObject::Member* JsonObject::begin() const { return members_->members.data(); }
JsonObject::Member* JsonObject::end() const { return begin() + Size(); }

// Nothing for a missing name, another kind or a number too large for an int. Unlike GetNonNullInt
// it converts nothing: "12" and 12.0 give no number.
std::optional<int> JsonObject::GetInt(std::string_view key) const {
  const auto* value = Find(key);
  if (!value || value->Kind() != JsonKind::Whole) return std::nullopt;
  const auto whole = value->AsWhole();
  return whole == static_cast<int>(whole) ? std::optional(static_cast<int>(whole)) : std::nullopt;
}
std::int64_t JsonObject::GetLong(std::string_view key, std::int64_t otherwise) const {
  const auto* value = Find(key);
  return value && value->Kind() == JsonKind::Whole ? value->AsWhole() : otherwise;
}
double JsonObject::GetNumber(std::string_view key, double otherwise) const {
  const auto* value = Find(key);
  // Both kinds of numbers fit, as AsNumber converts whole ones.
  const bool fits = value && (value->Kind() == JsonKind::Whole || value->Kind() == JsonKind::Fraction);
  return fits ? value->AsNumber() : otherwise;
}
bool JsonObject::GetBool(std::string_view key, bool otherwise) const {
  const auto* value = Find(key);
  return value && value->Kind() == JsonKind::Bool ? value->AsBool() : otherwise;
}
std::string JsonObject::GetText(std::string_view key, std::string_view otherwise) const {
  const auto* value = Find(key);
  return value && value->Kind() == JsonKind::Text ? value->AsText() : std::string(otherwise);
}
// The result shares its items with the member, so changes to it show up in this object.
std::optional<JsonArray> JsonObject::GetArray(std::string_view key) const {
  const auto* value = Find(key);
  return value && value->Kind() == JsonKind::Array ? std::optional(value->AsArray()) : std::nullopt;
}
std::optional<JsonObject> JsonObject::GetObject(std::string_view key) const {
  const auto* value = Find(key);
  return value && value->Kind() == JsonKind::Object ? std::optional(value->AsObject()) : std::nullopt;
}

int JsonObject::GetNonNullInt(std::string_view key) const {
  const auto* value = Find(key);
  if (!value || value->IsNull()) Raise("int value not specified: {}", key);
  // ToInt converts, so the text "12" gives 12 and 2.6 gives 3; what is no number raises there.
  return value->ToInt();
}
std::string JsonObject::GetNonEmptyString(std::string_view key) const {
  auto text = GetText(key);
  if (text.empty()) Raise("string value not specified: {}", key);
  return text;
}

std::string JsonObject::ToJson(JsonForm form) const { return JsonValue(*this).ToJson(form); }
void JsonObject::AppendJson(std::string& text, JsonForm form) const {
  JsonValue(*this).AppendJson(text, form);
}

// Reads into a new object and takes it over at the end, so a fault leaves this one unchanged and
// other handles keep the old members. When a name comes twice, the last value wins at the first
// one's place: {"a":1,"b":2,"a":3} becomes {"a":3,"b":2}.
void JsonObject::ReadJson(JsonReader& reader) {
  JsonObject read;
  std::string_view name;
  reader.EnterObject();
  while (reader.NextMember(name)) {
    const auto at = read.members_->Find(name);
    // For a new name, Find gave the number of members, which is just where Add puts it. So at is
    // right in both cases.
    if (at == read.Size()) read.members_->Add(name, {});
    // The value is read apart from its member: nothing points into the list while it grows.
    JsonValue value;
    value.ReadJson(reader);
    read.members_->members[at].value = std::move(value);
  }
  *this = read;
}

// The order of members doesn't matter. Names are unique within an object, so with equal sizes it
// is enough to find each member of one in the other.
bool operator==(const JsonObject& a, const JsonObject& b) {
  if (a.members_ == b.members_) return true;
  if (a.Size() != b.Size()) return false;
  for (const auto& [key, value] : a) {
    const auto* other = b.Find(key);
    if (!other || !(*other == value)) return false;
  }
  return true;
}

}  // namespace platform
