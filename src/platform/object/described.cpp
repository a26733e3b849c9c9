/*
 * Holds the tables of described classes, finds classes, fields and operations in them by name, and
 * turns single values into plain text and back. Each described class links itself into one list
 * while the program starts. The first lookup builds a hash map from that list and keeps it, so
 * lookups must wait until main. A class's table is built when it is first asked for: TakeBase puts
 * the inherited entries in front, Add appends the class's own fields, and Finish settles their
 * texts. The value functions work on untyped memory and go by the kind and size in Type.
 */
#include "platform/object/described.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <unordered_map>

#include "platform/object/errors.h"
#include "platform/text/texts.h"

namespace platform {
namespace {

// Head of the list of classes. It is set at compile time, before any constructor runs, so classes
// can register from any source file in any order.
constinit const internal::Registered* newest = nullptr;

// "Vestra::Row<Ostrel::Item>" is "Row<Ostrel::Item>".
std::string_view WithoutNamespace(std::string_view name) {
  // Only the part before '<' is searched, or the "::" of a template argument would cut the name in
  // the wrong place. Without '<', end is npos and the whole name is searched.
  const auto end = name.find('<');
  const auto colons = name.substr(0, end).rfind("::");
  return colons == std::string_view::npos ? name : name.substr(colons + 2);
}

bool NeedsEscape(char sign) { return sign == '"' || sign == '\\' || sign == '\n' || sign == '\t'; }

// How many letters must be changed, added, dropped or swapped to make one word of the other.
std::size_t Distance(std::string_view a, std::string_view b) {
  // rows[i][j] is the distance between the first i letters of a and the first j of b, so time and
  // memory grow with the product of the lengths. Suggestion limits the length of the name for that
  // reason.
  std::vector<std::vector<std::size_t>> rows(a.size() + 1, std::vector<std::size_t>(b.size() + 1));
  for (std::size_t i = 0; i <= a.size(); ++i) {
    for (std::size_t j = 0; j <= b.size(); ++j) {
      if (i == 0 || j == 0) {
        rows[i][j] = i + j;
        continue;
      }
      const bool same = Small(a[i - 1]) == Small(b[j - 1]);
      rows[i][j] = std::min({rows[i - 1][j] + 1, rows[i][j - 1] + 1, rows[i - 1][j - 1] + !same});
      // Two swapped neighbours cost one step instead of two: "prcie" and "price" meet here at i =
      // j = 4, where rows[2][2] + 1 gives 1.
      if (i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1])
        rows[i][j] = std::min(rows[i][j], rows[i - 2][j - 2] + 1);
    }
  }
  return rows[a.size()][b.size()];
}

// The classes by their names without namespace.
const auto& ClassesByName() {
  // Built once, at the first call; a class registered later would be missing. It is never deleted,
  // and its keys are views into the registered names.
  static const auto* classes = [] {
    auto* found = new std::unordered_map<std::string_view, std::vector<const internal::Registered*>>;
    for (auto* entry = newest; entry; entry = entry->next)
      (*found)[WithoutNamespace(entry->fullName)].push_back(entry);
    return found;
  }();
  return *classes;
}

// Whether "Ostrel.Shop" or "Ostrel::Shop" means "Game::Ostrel::Shop".
bool Means(std::string_view name, std::string_view fullName) {
  // Both names are eaten from the end. For "Ostrel.Shop" the rest of the full name is "Game::",
  // which ends at a namespace border and fits; "strel.Shop" would leave "Game::O" and fail.
  while (!name.empty()) {
    if (fullName.empty()) return false;
    if (name.ends_with('.') && fullName.ends_with("::")) {
      name.remove_suffix(1);
      fullName.remove_suffix(2);
    } else if (name.back() == fullName.back()) {
      name.remove_suffix(1);
      fullName.remove_suffix(1);
    } else {
      return false;
    }
  }
  return fullName.empty() || fullName.ends_with("::");
}

// The first two: a name that fits more than one is of no use.
std::pair<const internal::Registered*, const internal::Registered*> ClassesThatFit(std::string_view name) {
  // For "Ostrel.Shop" this becomes 7 and the lookup is for "Shop". Signs after '<' belong to
  // template arguments and are left alone.
  std::size_t own = 0;  // where the name begins behind its namespaces
  for (std::size_t i = 0; i < name.size() && name[i] != '<'; ++i)
    if (name[i] == '.' || name[i] == ':') own = i + 1;
  const auto namesakes = ClassesByName().find(name.substr(own));
  if (namesakes == ClassesByName().end()) return {};
  const internal::Registered* first = nullptr;
  for (const auto* entry : namesakes->second) {
    // A bare name fits all its namesakes; a namespace, where given, narrows them down.
    if (own > 0 && !Means(name, entry->fullName)) continue;
    if (first) return {first, entry};
    first = entry;
  }
  return {first, nullptr};
}

}  // namespace

// Puts itself at the head and takes the former head as next. Nothing is copied, so the entry must
// last as long as the program.
internal::Registered::Registered(const Class& (*table)(), std::string_view fullName,
                                 const std::type_info& info)
    : table(table), fullName(fullName), info(info), next(std::exchange(newest, this)) {}

Field& Field::Named(std::string_view name) {
  text = name;
  // Tells Finish to leave this text alone even when the class asks for small first letters. Items
  // and Elements come through here too.
  named = true;
  return *this;
}
Field& Field::AsAttribute() {
  attribute = true;
  return *this;
}
// The wrapper also becomes the field's text. A later Named changes only the text and leaves the
// wrapper in items as it was.
Field& Field::Items(std::string_view wrapper, std::string_view name) {
  items = wrapper;
  item = name;
  return Named(wrapper);
}
Field& Field::Elements(std::string_view name) {
  item = name;
  return Named(name);
}
Field& Field::AsText() {
  elementText = true;
  return *this;
}
Field& Field::NotInText() {
  notInText = true;
  return *this;
}
Field& Field::ReadFirst() {
  readFirst = true;
  return *this;
}

// Compares addresses, which works because each class has a single table. A class counts as being
// itself.
bool Class::Is(const Class& other) const {
  for (const auto* above = this; above; above = above->base_)
    if (above == &other) return true;
  return false;
}

namespace {
// Searches in a circle from next: with 5 fields and next at 3 it tries 3, 4, 0, 1, 2. A hit moves
// next behind the field found, so texts in the order of the table need one try per field. A miss
// leaves next unchanged.
template <class Test>
const Field* FindFrom(std::size_t& next, const std::vector<Field>& fields, Test fits) {
  for (std::size_t tried = 0, at = next; tried < fields.size(); ++tried, ++at) {
    // Also catches a next that stands past the end, as it does after a hit on the last field.
    if (at >= fields.size()) at = 0;
    if (!fits(fields[at])) continue;
    next = at + 1;
    return &fields[at];
  }
  return nullptr;
}
}  // namespace

// Fields marked NotInText are passed over as if they did not exist; FindFieldByOwnName still finds
// them.
const Field* Class::FindField(std::string_view text, std::size_t& next) const {
  return FindFrom(next, fields_, [&](const Field& field) { return field.text == text && !field.notInText; });
}

const Field* Class::FindFieldInAnyCase(std::string_view text) const {
  for (const auto& field : fields_)
    if (!field.notInText && EqualInAnyCase(field.text, text)) return &field;
  return nullptr;
}

const Field* Class::FindFieldByOwnName(std::string_view name, std::size_t& next) const {
  return FindFrom(next, fields_, [&](const Field& field) { return field.name == name; });
}

const Operation* Class::FindOperation(std::string_view name) const {
  // One that a class describes again replaces that of the class above.
  for (auto operation = operations_.rbegin(); operation != operations_.rend(); ++operation)
    if (operation->name == name) return &*operation;
  return nullptr;
}

// Hooks of the base run before those of the class, here and in the two methods below, because
// TakeBase puts them in front. The object must be of this class or one below it: the hooks cast
// the bare pointer without a check.
void Class::BeforeWriting(void* object) const {
  for (const auto& hook : beforeWriting_) hook.Call(object);
}
void Class::AfterFirst(void* object) const {
  for (const auto& hook : afterFirst_) hook.Call(object);
}
void Class::AfterReading(void* object) const {
  for (const auto& hook : afterReading_) hook.Call(object);
}

Ptr<Counted> Class::Make() const {
  // make_ is set only for Counted classes that can be constructed without arguments.
  if (!make_) Raise("{} can't be made by its name", fullName_);
  return make_();
}

void Class::TakeBase(const Class& base, std::ptrdiff_t offset) {
  if (base_) Raise("{} names two bases", fullName_);
  // Inherited offsets and hooks are used on the pointer to the whole object, unchanged. If the
  // base lay 8 bytes in, its field at offset 16 would be read at 16 instead of 24.
  if (offset != 0) Raise("{} must stand first among the bases of {}", base.fullName_, fullName_);
  base_ = &base;
  // In front even if the class added fields before naming its base: Finish takes the first
  // base_->fields_.size() entries for the inherited ones.
  fields_.insert(fields_.begin(), base.fields_.begin(), base.fields_.end());
  operations_.insert(operations_.begin(), base.operations_.begin(), base.operations_.end());
  beforeWriting_.insert(beforeWriting_.begin(), base.beforeWriting_.begin(), base.beforeWriting_.end());
  afterFirst_.insert(afterFirst_.begin(), base.afterFirst_.begin(), base.afterFirst_.end());
  afterReading_.insert(afterReading_.begin(), base.afterReading_.begin(), base.afterReading_.end());
}

Field& Class::Add(std::string_view name, const Type& type, std::ptrdiff_t offset) {
  // The reference points into the vector and is good only until the next field is added, so
  // settings must be chained directly onto the call.
  return fields_.emplace_back(Field{.name = name, .text = name, .type = &type, .offset = offset});
}

// Keeps a name that is made here as long as the program lasts.
std::string_view Class::Keep(std::string_view name) {
  // Never freed, since fields hold views of it. There is no closing zero: use it only together
  // with its length.
  auto* kept = new char[name.size()];
  name.copy(kept, name.size());
  return {kept, name.size()};
}

void Class::Finish() {
  name_ = WithoutNamespace(fullName_);
  fields_.shrink_to_fit();
  std::string json;
  const auto inherited = base_ ? base_->fields_.size() : 0;
  for (std::size_t i = 0; i < fields_.size(); ++i) {
    auto& field = fields_[i];
    // Stands before the skip below, so that an inherited field that is read first counts as well.
    hasFirstFields_ |= field.readFirst;
    // Inherited fields already got their text and JSON key when the base was finished. The choice
    // of small first letters thus touches only the class's own fields.
    if (i < inherited) continue;
    if (smallFirstLetters_ && !field.named) {
      std::string small(field.name);
      small.front() = Small(small.front());
      field.text = Keep(small);
    }
    // The text goes into the JSON key as it is, so a name that would need escaping is refused
    // here, once, instead of being checked at each writing.
    if (std::ranges::any_of(field.text, NeedsEscape)) Raise("{}.{} has a wrong name", fullName_, field.name);
    // For the text price this keeps "price": with its quotes and colon.
    field.json = Keep(json.assign(1, '"').append(field.text).append("\":"));
  }
}

const Class* FindClass(std::string_view name) {
  const auto [first, second] = ClassesThatFit(name);
  // Null both for an unknown name and for one that fits several classes; ExplainMissingClass tells
  // the two apart. Calling table() builds the table if nobody has asked for it yet.
  return first && !second ? &first->table() : nullptr;
}

const Class* ClassOf(const Counted& object) {
  // The game is one program file, in which every class has one type_info: its address tells it.
  static const auto* classes = [] {
    auto* found = new std::unordered_map<const std::type_info*, const Class& (*)()>;
    for (auto* entry = newest; entry; entry = entry->next) found->emplace(&entry->info, entry->table);
    return found;
  }();
  // Counted has virtual functions, so typeid gives the class the object really has, not the type
  // of the reference.
  const auto entry = classes->find(&typeid(object));
  return entry == classes->end() ? nullptr : &entry->second();
}

std::vector<const Class*> AllClasses() {
  std::vector<const Class*> classes;
  // Builds each table that doesn't exist yet, so a mistake that a description raises comes out
  // here.
  for (auto* entry = newest; entry; entry = entry->next) classes.push_back(&entry->table());
  // The list has the order in which the classes registered, which can change with the build;
  // sorting makes the result steady.
  std::ranges::sort(classes, {}, &Class::FullName);
  return classes;
}

std::string Suggestion(std::string_view name, const std::vector<std::string_view>& candidates) {
  if (name.size() < 2 || name.size() > 100) return {};
  std::string_view nearest;
  // One more than the changes allowed, because only smaller distances are taken: a name of 5
  // letters allows 1 change, one of 9 allows 3.
  auto distance = std::max<std::size_t>(1, name.size() / 3) + 1;
  for (const auto candidate : candidates) {
    // The difference in length is the least number of changes, so hopeless candidates are dropped
    // before the costly comparison.
    if (candidate.size() > name.size() + distance || name.size() > candidate.size() + distance) continue;
    const auto found = Distance(name, candidate);
    // Among equally near candidates the first one stays, so the order of the candidates decides.
    if (found >= distance) continue;
    nearest = candidate;
    distance = found;
  }
  return nearest.empty() ? std::string() : Format("; did you mean \"{}\"?", nearest);
}

std::string SuggestField(const Class& in, std::string_view name) {
  std::vector<std::string_view> names;
  for (const auto& field : in.Fields()) names.push_back(field.text);
  return Suggestion(name, names);
}

std::string SuggestOperation(const Class& in, std::string_view name) {
  std::vector<std::string_view> names;
  for (const auto& operation : in.Operations()) names.push_back(operation.name);
  return Suggestion(name, names);
}

std::string ExplainMissingClass(std::string_view name) {
  if (const auto [first, second] = ClassesThatFit(name); second)
    return Format("{} is both {} and {}: write its namespace too", name, first->fullName, second->fullName);
  std::vector<std::string_view> names;
  for (const auto& [known, entries] : ClassesByName()) names.push_back(known);
  // The names come out of a hash map in no fixed order; sorted, the same mistake gets the same
  // suggestion.
  std::ranges::sort(names);
  return Format("there is no class {}{}", name, Suggestion(name, names));
}

namespace {

template <class T>
std::int64_t Load(const void* value) {
  T number;
  // Copying the bytes reads the number whatever C++ type is stored there, an enumeration for
  // example, without breaking the aliasing rules.
  std::memcpy(&number, value, sizeof(T));
  return static_cast<std::int64_t>(number);
}

template <class T>
void Store(void* value, T number) {
  std::memcpy(value, &number, sizeof(T));
}

// Keeps the lowest bytes only, without a check of the range: callers must have made sure that the
// number fits.
void StoreBits(const Type& type, void* value, std::uint64_t bits) {
  switch (type.size) {
    case 1:
      return Store(value, static_cast<std::uint8_t>(bits));
    case 2:
      return Store(value, static_cast<std::uint16_t>(bits));
    case 4:
      return Store(value, static_cast<std::uint32_t>(bits));
    default:
      return Store(value, bits);
  }
}

template <class T>
bool ReadNumber(std::string_view text, T& number) {
  // from_chars takes no plus sign. Otherwise the whole text must be the number: "12a", " 12" and
  // an empty text all fail.
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

// One byte takes 0 to 255 when the kind is Positive and -128 to 127 otherwise: 256 >> 8 is 1 and
// is refused, as is 128 for the signed case. With 8 bytes the range checks are skipped, because a
// shift by 64 bits is undefined. On false the value is untouched.
bool StoreWhole(const Type& type, void* value, std::int64_t number) {
  const int bits = 8 * type.size;
  if (type.kind == Kind::Positive) {
    if (number < 0 || (bits < 64 && number >> bits != 0)) return false;
  } else if (bits < 64 &&
             (number < -(std::int64_t{1} << (bits - 1)) || number >= std::int64_t{1} << (bits - 1))) {
    return false;
  }
  StoreBits(type, value, static_cast<std::uint64_t>(number));
  return true;
}

// The type read decides how the number is widened: the byte 0xFF gives 255 when Positive and -1
// otherwise. An 8-byte Positive above the signed range comes back negative, and AppendText casts
// it back.
std::int64_t LoadWhole(const Type& type, const void* value) {
  const bool positive = type.kind == Kind::Positive;
  switch (type.size) {
    case 1:
      return positive ? Load<std::uint8_t>(value) : Load<std::int8_t>(value);
    case 2:
      return positive ? Load<std::uint16_t>(value) : Load<std::int16_t>(value);
    case 4:
      return positive ? Load<std::uint32_t>(value) : Load<std::int32_t>(value);
    default:
      return Load<std::int64_t>(value);
  }
}

bool StoreFraction(const Type& type, void* value, double number) {
  if (type.kind == Kind::Single) {
    const auto single = static_cast<float>(number);
    // A number too large for a float, such as 1e39, is refused, while one that was infinite
    // already is stored as such.
    if (std::isinf(single) && !std::isinf(number)) return false;
    Store(value, single);
    return true;
  }
  if (type.kind == Kind::Fraction) {
    Store(value, number);
    return true;
  }
  const double whole = std::nearbyint(number);  // halves to even
  // The limit lies just below 2^63, beyond which the cast would be undefined. NaN fails the
  // comparison and is refused too. StoreWhole then checks the real size.
  return std::abs(whole) < 9.2e18 && StoreWhole(type, value, static_cast<std::int64_t>(whole));
}

bool FromText(const Type& type, void* value, std::string_view text) {
  switch (type.kind) {
    case Kind::Bool:
      if (text != "true" && text != "false" && text != "1" && text != "0" && text != "True" &&
          text != "False")
        return false;
      *static_cast<bool*>(value) = text == "true" || text == "1" || text == "True";
      return true;
    case Kind::Enum:
      // Names are tried first; a text that is no name may still be the number of the entry, read
      // by the next case.
      if (const auto* entry = type.names ? type.names().Find(text) : nullptr)
        return StoreWhole(type, value, entry->value);
      [[fallthrough]];
    case Kind::Whole: {
      std::int64_t number;
      return ReadNumber(text, number) && StoreWhole(type, value, number);
    }
    case Kind::Positive: {
      std::uint64_t number;
      // Read as unsigned and stored directly, since StoreWhole takes a signed number and could not
      // pass on the upper half of the 64-bit range.
      if (!ReadNumber(text, number) || (type.size < 8 && number >> (8 * type.size) != 0)) return false;
      StoreBits(type, value, static_cast<std::uint64_t>(number));
      return true;
    }
    case Kind::Single: {
      float number;
      if (!ReadNumber(text, number)) return false;
      Store(value, number);
      return true;
    }
    case Kind::Fraction: {
      double number;
      if (!ReadNumber(text, number)) return false;
      Store(value, number);
      return true;
    }
    case Kind::Text:
      static_cast<std::string*>(value)->assign(text);
      return true;
    case Kind::Spelled:
      return type.unspell(value, text);
    case Kind::Shared:
      // The Ptr is overwritten with whatever Load returns, so after a failure it is empty and the
      // former object is no longer held.
      return type.load(value, text);
    case Kind::Holder:
      // The holder gets fresh content before the text is read: a text that fails leaves that
      // content behind, not the old one. Without renew nothing can be made, and the value stays as
      // it was.
      return type.renew && FromText(*type.item, type.renew(value), text);
    default:
      return false;
  }
}

void AppendText(const Type& type, const void* value, std::string& text) {
  char digits[40];
  const auto append = [&](auto number) {
    // Without a precision, to_chars writes the shortest digits that read back as the same number,
    // and these fit into the 40 signs.
    text.append(digits, std::to_chars(digits, digits + sizeof(digits), number).ptr);
  };
  switch (type.kind) {
    case Kind::Bool:
      text += *static_cast<const bool*>(value) ? "true" : "false";
      break;
    case Kind::Enum: {
      const auto number = LoadWhole(type, value);
      const auto* entry = type.names ? type.names().Find(number) : nullptr;
      // A number without a name is written as digits, which FromText accepts for enumerations.
      if (!entry) return append(number);
      text += entry->name;
      break;
    }
    case Kind::Whole:
      append(LoadWhole(type, value));
      break;
    case Kind::Positive:
      append(static_cast<std::uint64_t>(LoadWhole(type, value)));
      break;
    case Kind::Single:
      append(*static_cast<const float*>(value));
      break;
    case Kind::Fraction:
      append(*static_cast<const double*>(value));
      break;
    case Kind::Text:
      text += *static_cast<const std::string*>(value);
      break;
    case Kind::Spelled:
    case Kind::Shared:
      // A shared class without a Name has no spell function; nothing is appended then.
      if (type.spell) type.spell(value, text);
      break;
    case Kind::Holder:
      // An empty holder appends nothing, so in the text it looks the same as one that holds an
      // empty string.
      if (const auto* content = type.content(value)) AppendText(*type.item, content, text);
      break;
    default:
      Raise("this kind of value has no plain text");
  }
}

}  // namespace platform
