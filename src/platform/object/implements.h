#pragma once

#include <cstddef>
#include <string_view>
#include <typeinfo>

#include "platform/object/counted.h"

// What a class can be asked for by: itself and the interfaces that it names as bases.
//
//   class ItemLock final : public Implements<IItemLock, IHandlerProcess> { ... };
//   class ItemBubble : public Extends<ItemLock, IItemBubble> { ... };
//
// Interfaces are plain structs of pure virtual operations and need no destructor. The bases of an interface
// are not counted: a class that shall be found by one of them names it too.
namespace platform {

namespace internal {

template <class... Interfaces>
struct InterfaceList {};

template <class List, class... More>
struct JoinLists;
template <class... Interfaces, class... More>
struct JoinLists<InterfaceList<Interfaces...>, More...> {
  using Joined = InterfaceList<Interfaces..., More...>;
};

template <class T>
struct InterfacesOf {
  using List = InterfaceList<>;
};
template <class T>
  requires requires { typename T::Interfaces; }
struct InterfacesOf<T> {
  using List = typename T::Interfaces;
};

}  // namespace internal

template <class... Given>
class Implements : public Counted, public Given... {
 public:
  using Interfaces = internal::InterfaceList<Given...>;
};

template <class Base, class... More>
class Extends : public Base, public More... {
 public:
  using Base::Base;
  using Interfaces =
      typename internal::JoinLists<typename internal::InterfacesOf<Base>::List, More...>::Joined;
};

namespace internal {

// Its address stands for a class, also for one that is only declared.
struct TypeKey {
  std::string_view name;
};

template <class T>
consteval std::string_view NameOfType() {
  constexpr std::string_view here = __PRETTY_FUNCTION__;
  constexpr auto start = here.find("T = ") + 4;
  return here.substr(start, here.rfind(']') - start);
}

template <class T>
inline constexpr TypeKey keyOf{NameOfType<T>()};

struct Answer {
  const TypeKey* type;
  void* (*cast)(Counted& object);
};

template <class T, class As>
void* Cast(Counted& object) {
  return static_cast<As*>(&static_cast<T&>(object));
}

template <class T, class List>
struct AnswerTable;
template <class T, class... Interfaces>
struct AnswerTable<T, InterfaceList<Interfaces...>> {
  static constexpr Answer all[] = {{&keyOf<T>, &Cast<T, T>}, {&keyOf<Interfaces>, &Cast<T, Interfaces>}...};
};

struct Answers {
  template <std::size_t size>
  constexpr Answers(const std::type_info& info, const Answer (&all)[size])
      : info(&info), first(all), count(size) {}

  const Answer* begin() const { return first; }
  const Answer* end() const { return first + count; }
  const Answer* Find(const TypeKey& type) const {
    for (const Answer& answer : *this) {
      if (answer.type == &type) return &answer;
    }
    return nullptr;
  }

  const std::type_info* info;
  const Answer* first;  // the class itself
  std::size_t count;
};

template <class T>
inline constexpr Answers answersOf{typeid(T), AnswerTable<T, typename InterfacesOf<T>::List>::all};

}  // namespace internal

}  // namespace platform
