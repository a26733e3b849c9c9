#pragma once

#include <bit>
#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "platform/object/enum.h"
#include "platform/object/implements.h"

// What a class says about itself, once, in its .cpp:
//
//   DESCRIBE(BuyPanel) {
//     BASE(Component);
//     FIELDS(price, size, icon, rows);
//     OPERATIONS(Buy, ShowTab);
//   }
//
// Its header declares `static void Describe(platform::Description<BuyPanel>);`. Saves, server answers,
// tables, templates, copies and the check of the content all go by this one table. Renaming a field renames
// it there too: add .Named("old").
#define DESCRIBE(...) \
  void __VA_ARGS__::Describe([[maybe_unused]] ::platform::Description<__VA_ARGS__> described)
#define BASE(...) described.template Base<__VA_ARGS__>()
#define FIELD(name) described.Add(#name, &decltype(described)::Self::name)
#define FIELDS(...) PLATFORM_FOR_EACH(FIELD, __VA_ARGS__) static_assert(true)
#define OPERATION(name) described.AddOperation(#name, &decltype(described)::Self::name)
#define OPERATIONS(...) PLATFORM_FOR_EACH(OPERATION, __VA_ARGS__) static_assert(true)
#define BEFORE_WRITING(name) described.BeforeWriting(&decltype(described)::Self::name)
#define AFTER_READING(name) described.AfterReading(&decltype(described)::Self::name)
#define AFTER_FIRST(name) described.AfterFirst(&decltype(described)::Self::name)
#define SMALL_FIRST_LETTERS() described.SmallFirstLetters()

#define PLATFORM_FOR_EACH(apply, ...) __VA_OPT__(PLATFORM_SCAN(PLATFORM_STEP(apply, __VA_ARGS__)))
#define PLATFORM_STEP(apply, first, ...) \
  apply(first);                          \
  __VA_OPT__(PLATFORM_STEP_LATER PLATFORM_NOTHING()()(apply, __VA_ARGS__))
#define PLATFORM_STEP_LATER() PLATFORM_STEP
#define PLATFORM_NOTHING()
#define PLATFORM_SCAN(...) PLATFORM_SCAN3(PLATFORM_SCAN3(PLATFORM_SCAN3(PLATFORM_SCAN3(__VA_ARGS__))))
#define PLATFORM_SCAN3(...) PLATFORM_SCAN2(PLATFORM_SCAN2(PLATFORM_SCAN2(PLATFORM_SCAN2(__VA_ARGS__))))
#define PLATFORM_SCAN2(...) PLATFORM_SCAN1(PLATFORM_SCAN1(PLATFORM_SCAN1(PLATFORM_SCAN1(__VA_ARGS__))))
#define PLATFORM_SCAN1(...) __VA_ARGS__

namespace platform {

class Class;
class JsonReader;
struct Type;

enum class Kind : std::uint8_t {
  Bool,
  Whole,     // a signed number
  Positive,  // an unsigned one
  Single,
  Fraction,
  Text,
  Enum,
  Spelled,  // has a text form of its own
  Record,   // a described class
  Holder,   // has content, or none: optional, Ptr of a described class, reactive values
  List,
  Map,
  Shared,     // Ptr of what has Load(name)
  Reference,  // Ref
  Json,       // reads and writes JSON of any shape by itself
};

// Called with each key (null in lists) and value of a container.
using Visit = void (*)(void* context, const void* key, void* value);

// What readers, writers and copiers know of a C++ type. Which functions are there depends on the kind.
struct Type {
  Kind kind;
  std::uint8_t size = 0;       // in bytes: numbers and enumerations
  bool mayBeEmpty = false;     // a holder that can have no content
  const Type* key = nullptr;   // of a map
  const Type* item = nullptr;  // of a list or map; the content of a holder

  const Class& (*described)() = nullptr;
  const EnumNames& (*names)() = nullptr;  // null when the enumeration has no ENUM
  std::string_view enumName = {};         // with its namespace

  void (*spell)(const void* value, std::string& text) = nullptr;
  bool (*unspell)(void* value, std::string_view text) = nullptr;

  void* (*content)(const void* holder) = nullptr;  // null when empty
  void* (*renew)(void* holder) = nullptr;          // a fresh start; its content
  void (*clear)(void* value) = nullptr;            // empties a list, a map, a holder, a reference

  // The next item of a list that is being filled from its beginning; null when it has no more room.
  void* (*append)(void* list, std::size_t index) = nullptr;
  void (*insert)(void* set, void* item) = nullptr;                 // instead of append: of sets
  void* (*slot)(void* map, const void* key) = nullptr;             // makes it when it is missing
  void* (*slotOfText)(void* map, std::string_view key) = nullptr;  // null when no key reads so
  void (*walk)(const void* container, void* context, Visit visit) = nullptr;

  void (*appendJson)(const void* value, std::string& text) = nullptr;
  void (*readJson)(void* value, JsonReader& reader) = nullptr;

  bool (*load)(void* ptr, std::string_view name) = nullptr;  // false when there is nothing of that name
  bool (*point)(void* ref, Counted* target) = nullptr;       // false when that is of another class
  Counted* (*target)(const void* ref) = nullptr;

  // Makes a value on its own and drops it after use; null for what can't stand alone.
  void (*with)(void* context, void (*use)(void* context, void* value)) = nullptr;
  void (*assign)(void* to, const void* from) = nullptr;  // of values that a copy may take over as they are
};

// A member function of any class.
struct Method {
  alignas(void*) std::byte bytes[2 * sizeof(void*)];
};

struct Field {
  std::string_view name;       // in the code and in binary tables
  std::string_view text;       // everywhere else
  std::string_view json = {};  // the same in quotes and with a colon, ready to be written
  const Type* type;
  std::ptrdiff_t offset = 0;
  std::string_view items;  // in XML: the wrapper around the items, empty when there is none
  std::string_view item;   // in XML: the name of each item
  bool attribute = false;
  bool elementText = false;
  bool notInText = false;
  bool readFirst = false;
  bool named = false;
  Method method;  // of a const operation, which is written and never read
  void (*compute)(const Method& method, const void* object, void* context, Visit visit) = nullptr;

  // In XML: its items stand without a wrapper.
  bool IsRepeated() const { return items.empty() && !item.empty(); }

  void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
  const void* In(const void* object) const { return static_cast<const std::byte*>(object) + offset; }

  Field& Named(std::string_view name);
  Field& AsAttribute();
  Field& Items(std::string_view wrapper, std::string_view item);
  Field& Elements(std::string_view item);
  Field& AsText();
  Field& NotInText();
  Field& ReadFirst();
};

struct Operation {
  std::string_view name;
  const Type* argument;  // null when it takes none
  Method method;
  void (*call)(const Method& method, void* object, const void* argument);
};

struct Hook {
  Method method;
  void (*call)(const Method& method, void* object);

  void Call(void* object) const { call(method, object); }
};

// The table of a described class.
class Class {
 public:
  std::string_view Name() const { return name_; }          // without its namespace
  std::string_view FullName() const { return fullName_; }  // "Vestra::BuyPanel"
  const Class* Base() const { return base_; }
  bool Is(const Class& other) const;  // that class or one below it

  // Those of the classes above come first.
  const std::vector<Field>& Fields() const { return fields_; }
  const std::vector<Operation>& Operations() const { return operations_; }
  bool HasFirstFields() const { return hasFirstFields_; }

  // None when there is no such field. `next` is where the search begins and is moved on: texts mostly keep
  // the order.
  const Field* FindField(std::string_view text, std::size_t& next) const;
  const Field* FindFieldInAnyCase(std::string_view text) const;
  const Field* FindFieldByOwnName(std::string_view name, std::size_t& next) const;
  const Operation* FindOperation(std::string_view name) const;

  void BeforeWriting(void* object) const;
  void AfterFirst(void* object) const;
  void AfterReading(void* object) const;

  // What an object of the class can be asked for by; none of a plain record.
  const internal::Answers* Answers() const { return answers_; }

  // A new object; an abstract class and a plain record raise.
  Ptr<Counted> Make() const;

 private:
  template <class T>
  friend class Description;

  static std::string_view Keep(std::string_view name);
  void Finish();
  void TakeBase(const Class& base, std::ptrdiff_t offset);
  Field& Add(std::string_view name, const Type& type, std::ptrdiff_t offset);

  std::string_view name_;
  std::string_view fullName_;
  const Class* base_ = nullptr;
  std::vector<Field> fields_;
  std::vector<Operation> operations_;
  std::vector<Hook> beforeWriting_;
  std::vector<Hook> afterFirst_;
  std::vector<Hook> afterReading_;
  const internal::Answers* answers_ = nullptr;
  Ptr<Counted> (*make_)() = nullptr;
  bool smallFirstLetters_ = false;
  bool hasFirstFields_ = false;
};

// By its name; the namespace stands before it only where two classes share it ("Ostrel.Shop"). None when
// there is no such class or when the name fits several. Not before main.
const Class* FindClass(std::string_view name);
// The class of an object, or the nearest one above it that is described. None when there is none.
const Class* ClassOf(const Counted& object);
// Makes the tables of all described classes: at the start, before other threads read.
std::vector<const Class*> AllClasses();

// "; did you mean "price"?", or nothing when no candidate comes near.
std::string Suggestion(std::string_view name, const std::vector<std::string_view>& candidates);
std::string SuggestField(const Class& in, std::string_view name);
std::string SuggestOperation(const Class& in, std::string_view name);
// Why FindClass found none, with a suggestion.
std::string ExplainMissingClass(std::string_view name);

namespace internal {

// Every described class enters itself when the program starts.
struct Registered {
  Registered(const Class& (*table)(), std::string_view fullName, const std::type_info& info);
  const Class& (*table)();
  std::string_view fullName;
  const std::type_info& info;
  const Registered* next;
};

template <class T>
consteval Type MakeType();

template <class T>
constexpr bool isRef = false;
template <class T>
constexpr bool isRef<Ref<T>> = true;
template <class T>
constexpr bool isPtr = false;
template <class T>
constexpr bool isPtr<Ptr<T>> = true;

}  // namespace internal

template <class T>
concept Described = requires(Description<T> description) { T::Describe(description); };

// The constant that stands for a C++ type.
template <class T>
inline constexpr Type typeOf = internal::MakeType<T>();

// Reads a value from plain text, as attributes, keys and arguments have it. False when it reads otherwise.
bool FromText(const Type& type, void* value, std::string_view text);
void AppendText(const Type& type, const void* value, std::string& text);

// Numbers of any size, and enumerations. False when the value has no room for the number; fractions are
// rounded for whole ones, halves to even.
bool StoreWhole(const Type& type, void* value, std::int64_t number);
bool StoreFraction(const Type& type, void* value, double number);
std::int64_t LoadWhole(const Type& type, const void* value);

template <class T>
class Description {
 public:
  using Self = T;

  static const Class& Table() {
    static const Class& table = Make();
    return table;
  }

  template <class B>
  void Base() {
    (void)&registered;
    static_assert(std::is_base_of_v<B, T>, "BASE names a class that is no base");
    // Where the base lies: the offset that a pointer to its first byte gets when it becomes one into this
    // class.
    const auto first = std::bit_cast<char B::*>(std::ptrdiff_t{0});
    table_.TakeBase(Description<B>::Table(), std::bit_cast<std::ptrdiff_t>(static_cast<char T::*>(first)));
  }

  // A data member, or a const operation without arguments, which is written and never read.
  template <class M, class C>
  Field& Add(std::string_view name, M C::* member) {
    (void)&registered;
    if constexpr (std::is_function_v<M>) {
      return AddComputed(name, member);
    } else {
      return table_.Add(name, typeOf<std::remove_cv_t<M>>,
                        std::bit_cast<std::ptrdiff_t>(static_cast<M T::*>(member)));
    }
  }

  template <class R, class C>
  void AddOperation(std::string_view name, R (C::*operation)()) {
    AddCall<>(name, static_cast<R (T::*)()>(operation));
  }
  template <class R, class C>
  void AddOperation(std::string_view name, R (C::*operation)() const) {
    AddCall<>(name, static_cast<R (T::*)() const>(operation));
  }
  template <class R, class C, class A>
  void AddOperation(std::string_view name, R (C::*operation)(A)) {
    AddCall<std::remove_cvref_t<A>>(name, static_cast<R (T::*)(A)>(operation));
  }
  template <class R, class C, class A>
  void AddOperation(std::string_view name, R (C::*operation)(A) const) {
    AddCall<std::remove_cvref_t<A>>(name, static_cast<R (T::*)(A) const>(operation));
  }

  template <class C>
  void BeforeWriting(void (C::*hook)()) {
    table_.beforeWriting_.push_back(MakeHook(hook));
  }
  template <class C>
  void AfterFirst(void (C::*hook)()) {
    table_.afterFirst_.push_back(MakeHook(hook));
  }
  template <class C>
  void AfterReading(void (C::*hook)()) {
    table_.afterReading_.push_back(MakeHook(hook));
  }
  void SmallFirstLetters() { table_.smallFirstLetters_ = true; }

 private:
  explicit Description(Class& table) : table_(table) {}

  static const Class& Make() {
    auto& table = *new Class;  // lasts as long as the program
    table.fullName_ = internal::NameOfType<T>();
    if constexpr (std::is_base_of_v<Counted, T>) table.answers_ = &internal::answersOf<T>;
    if constexpr (std::is_base_of_v<Counted, T> && std::is_default_constructible_v<T>) {
      table.make_ = [] { return Ptr<Counted>(New<T>()); };
    }
    T::Describe(Description(table));
    table.Finish();
    return table;
  }

  template <class M>
  static Method Erase(M method) {
    static_assert(sizeof(M) == sizeof(Method));
    return std::bit_cast<Method>(method);
  }

  template <class R, class C>
  Field& AddComputed(std::string_view name, R (C::*operation)() const) {
    using M = R (T::*)() const;
    auto& field = table_.Add(name, typeOf<std::remove_cvref_t<R>>, 0);
    field.method = Erase(static_cast<M>(operation));
    field.compute = [](const Method& method, const void* object, void* context, Visit visit) {
      auto value = (static_cast<const T*>(object)->*std::bit_cast<M>(method))();
      visit(context, nullptr, &value);
    };
    return field;
  }

  template <class... A, class M>
  void AddCall(std::string_view name, M operation) {
    (void)&registered;
    Operation added{name, nullptr, Erase(operation), nullptr};
    if constexpr (sizeof...(A) == 1) added.argument = (&typeOf<A>, ...);
    added.call = [](const Method& method, void* object, [[maybe_unused]] const void* argument) {
      auto& self = *static_cast<T*>(object);
      const auto run = [&] { return (self.*std::bit_cast<M>(method))(*static_cast<const A*>(argument)...); };
      if constexpr (requires { run().OwnedBy(&self); }) {
        run().OwnedBy(&self);
      } else {
        static_cast<void>(run());
      }
    };
    table_.operations_.push_back(added);
  }

  template <class C>
  Hook MakeHook(void (C::*hook)()) {
    using M = void (T::*)();
    return {Erase(static_cast<M>(hook)), [](const Method& method, void* object) {
              (static_cast<T*>(object)->*std::bit_cast<M>(method))();
            }};
  }

  static inline const internal::Registered registered{&Table, internal::NameOfType<T>(), typeid(T)};

  Class& table_;
};

namespace internal {

template <class T>
consteval Type MakeNumber(Kind kind) {
  return {.kind = kind, .size = sizeof(T)};
}

template <class T>
consteval Type MakePtr() {
  using Target = typename T::Target;
  Type type{.mayBeEmpty = true};
  type.clear = [](void* ptr) { *static_cast<T*>(ptr) = nullptr; };
  if constexpr (requires(std::string_view name) { Target::Load(name); }) {
    type.kind = Kind::Shared;
    type.load = [](void* ptr, std::string_view name) {
      *static_cast<T*>(ptr) = Target::Load(name);
      return static_cast<bool>(*static_cast<T*>(ptr));
    };
    if constexpr (requires(const Target& target, std::string& text) { text += target.Name(); }) {
      type.spell = [](const void* ptr, std::string& text) {
        if (const auto& target = *static_cast<const T*>(ptr)) text += target->Name();
      };
    }
  } else {
    static_assert(Described<Target>, "a Ptr field is content of its own: its class needs a description");
    type.kind = Kind::Holder;
    type.item = &typeOf<Target>;
    type.content = [](const void* ptr) -> void* { return static_cast<const T*>(ptr)->Get(); };
    if constexpr (std::is_default_constructible_v<Target>) {
      type.renew = [](void* ptr) -> void* { return (*static_cast<T*>(ptr) = New<Target>()).Get(); };
    }
  }
  return type;
}

template <class T>
consteval Type MakeRef() {
  using Target = typename T::Target;
  Type type{.kind = Kind::Reference, .mayBeEmpty = true};
  if constexpr (Described<Target>) type.described = &Description<Target>::Table;
  type.clear = [](void* ref) { *static_cast<T*>(ref) = nullptr; };
  type.point = [](void* ref, Counted* target) {
    auto* found = dynamic_cast<Target*>(target);
    if (target && !found) return false;
    *static_cast<T*>(ref) = found;
    return true;
  };
  type.target = [](const void* ref) -> Counted* {
    return dynamic_cast<Counted*>(static_cast<const T*>(ref)->Get());
  };
  return type;
}

template <class T>
consteval Type MakeOptional() {
  using Item = typename T::value_type;
  Type type{.kind = Kind::Holder, .mayBeEmpty = true, .item = &typeOf<Item>};
  type.content = [](const void* optional) -> void* {
    const auto& value = *static_cast<const T*>(optional);
    return value.has_value() ? const_cast<Item*>(&*value) : nullptr;
  };
  type.renew = [](void* optional) -> void* { return &static_cast<T*>(optional)->emplace(); };
  type.clear = [](void* optional) { static_cast<T*>(optional)->reset(); };
  return type;
}

template <class T>
consteval Type MakeReactive() {
  using Item = std::remove_cvref_t<decltype(std::declval<T&>().Renew())>;
  Type type{.kind = Kind::Holder, .item = &typeOf<Item>};
  type.content = [](const void* holder) -> void* {
    return const_cast<Item*>(&static_cast<const T*>(holder)->Content());
  };
  type.renew = [](void* holder) -> void* { return &static_cast<T*>(holder)->Renew(); };
  return type;
}

template <class T>
consteval Type MakeMap() {
  using Key = typename T::key_type;
  Type type{.kind = Kind::Map, .key = &typeOf<Key>, .item = &typeOf<typename T::mapped_type>};
  type.clear = [](void* map) { static_cast<T*>(map)->clear(); };
  type.slot = [](void* map, const void* key) -> void* {
    return &(*static_cast<T*>(map))[*static_cast<const Key*>(key)];
  };
  type.slotOfText = [](void* map, std::string_view text) -> void* {
    Key key{};
    if (!FromText(typeOf<Key>, &key, text)) return nullptr;
    return &(*static_cast<T*>(map))[std::move(key)];
  };
  type.walk = [](const void* map, void* context, Visit visit) {
    for (auto& [key, value] : *const_cast<T*>(static_cast<const T*>(map))) visit(context, &key, &value);
  };
  return type;
}

template <class T>
consteval Type MakeList() {
  using Item = std::remove_cvref_t<decltype(*std::declval<T&>().begin())>;
  static_assert(!std::is_same_v<decltype(*std::declval<T&>().begin()), bool> &&
                    std::is_reference_v<decltype(*std::declval<T&>().begin())>,
                "the items of a list must have addresses: use std::deque<bool>");
  Type type{.kind = Kind::List, .item = &typeOf<Item>};
  type.walk = [](const void* list, void* context, Visit visit) {
    for (auto& item : *static_cast<const T*>(list)) visit(context, nullptr, const_cast<Item*>(&item));
  };
  if constexpr (requires(T& list) { list.emplace_back(); }) {
    type.clear = [](void* list) { static_cast<T*>(list)->clear(); };
    type.append = [](void* list, std::size_t) -> void* { return &static_cast<T*>(list)->emplace_back(); };
  } else if constexpr (requires(T& set, Item item) { set.insert(std::move(item)); }) {
    type.clear = [](void* set) { static_cast<T*>(set)->clear(); };
    type.insert = [](void* set, void* item) {
      static_cast<T*>(set)->insert(std::move(*static_cast<Item*>(item)));
    };
  } else {
    type.clear = [](void* array) { *static_cast<T*>(array) = T{}; };
    type.append = [](void* array, std::size_t index) -> void* {
      auto& items = *static_cast<T*>(array);
      return index < items.size() ? &items[index] : nullptr;
    };
  }
  return type;
}

template <class T>
consteval Type MakeKind() {
  static_assert(!std::is_pointer_v<T> && !std::is_reference_v<T>,
                "a described field is a value, a Ptr or a Ref");
  if constexpr (std::is_same_v<T, bool>) {
    return MakeNumber<T>(Kind::Bool);
  } else if constexpr (std::is_enum_v<T>) {
    Type type = MakeNumber<T>(Kind::Enum);
    if constexpr (NamedEnum<T>) type.names = &NamesOf<T>;
    type.enumName = NameOfType<T>();
    return type;
  } else if constexpr (std::is_integral_v<T>) {
    return MakeNumber<T>(std::is_signed_v<T> ? Kind::Whole : Kind::Positive);
  } else if constexpr (std::is_floating_point_v<T>) {
    static_assert(sizeof(T) <= 8);
    return MakeNumber<T>(sizeof(T) == 4 ? Kind::Single : Kind::Fraction);
  } else if constexpr (std::is_same_v<T, std::string>) {
    return {.kind = Kind::Text};
  } else if constexpr (isRef<T>) {
    return MakeRef<T>();
  } else if constexpr (isPtr<T>) {
    return MakePtr<T>();
  } else if constexpr (requires(T& value, std::string& text) {
                         value.Spell(text);
                         { value.Unspell(std::string_view()) } -> std::same_as<bool>;
                       }) {
    Type type{.kind = Kind::Spelled};
    type.spell = [](const void* value, std::string& text) { static_cast<const T*>(value)->Spell(text); };
    type.unspell = [](void* value, std::string_view text) { return static_cast<T*>(value)->Unspell(text); };
    return type;
  } else if constexpr (requires(T& value, JsonReader& reader) { value.ReadJson(reader); }) {
    Type type{.kind = Kind::Json};
    type.appendJson = [](const void* value, std::string& text) {
      static_cast<const T*>(value)->AppendJson(text);
    };
    type.readJson = [](void* value, JsonReader& reader) { static_cast<T*>(value)->ReadJson(reader); };
    if constexpr (requires(T& value) { value = nullptr; }) {
      type.mayBeEmpty = true;
      type.clear = [](void* value) { *static_cast<T*>(value) = nullptr; };
    }
    return type;
  } else if constexpr (Described<T>) {
    return {.kind = Kind::Record, .described = &Description<T>::Table};
  } else if constexpr (requires(T& value) {
                         value.Content();
                         value.Renew();
                       }) {
    return MakeReactive<T>();
  } else if constexpr (requires(T& value) {
                         value.has_value();
                         value.emplace();
                         value.reset();
                       }) {
    return MakeOptional<T>();
  } else if constexpr (requires { typename T::mapped_type; }) {
    return MakeMap<T>();
  } else {
    static_assert(requires(T& list) { list.begin(); }, "this field's class needs a description of its own");
    return MakeList<T>();
  }
}

// Whether a copy may take the value over as it is: nothing in it belongs to one object alone.
consteval bool IsPlain(const Type& type) {
  switch (type.kind) {
    case Kind::Record:
    case Kind::Holder:
    case Kind::Reference:
      return false;
    case Kind::List:
    case Kind::Map:
      return type.item->assign;
    default:
      return true;
  }
}

template <class T>
consteval Type MakeType() {
  Type type = MakeKind<T>();
  // A list claims that it can be copied, whatever its items can do.
  if constexpr (std::is_copy_assignable_v<T> && IsPlain(MakeKind<T>())) {
    type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
  }
  if constexpr (std::is_default_constructible_v<T> && !std::is_base_of_v<Counted, T>) {
    type.with = [](void* context, void (*use)(void* context, void* value)) {
      T value{};
      use(context, &value);
    };
  }
  return type;
}

}  // namespace internal
}  // namespace platform
