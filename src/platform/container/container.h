#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/scenes/template.h"

namespace platform {

namespace internal {

template <class Make>
struct KeptArguments final : Counted {
  explicit KeptArguments(Make make) : make(std::move(make)) {}
  Make make;
};

// Objects are kept and handed over as references, all else as a copy.
template <class T>
struct KeptObject {
  Ptr<T> object;
};
template <class T>
auto KeepArgument(T&& argument) {
  using Value = std::remove_cvref_t<T>;
  if constexpr (std::is_base_of_v<Counted, Value>) {
    return KeptObject<std::remove_reference_t<T>>{Ptr<std::remove_reference_t<T>>(argument)};
  } else {
    return std::decay_t<T>(std::forward<T>(argument));
  }
}
template <class T>
const T& PassArgument(const T& argument) {
  return argument;
}
template <class T>
T& PassArgument(const KeptObject<T>& argument) {
  return *argument.object;
}

}  // namespace internal

// Makes objects and fills their needs. Each binding is one object, made when it is first asked for; it
// answers for its class and for all its interfaces. What a container lacks, the ones above it are asked for.
//
//   auto item = New<Container>(&board);
//   item->Give(record);
//   item->Bind<ItemLock>(duration);
//   Ptr<ItemContent> content = item->Product<ItemContent>();  // keeps the item's whole container
//
// A factory is a class with a Need<Container> that does the above for each product.
class Container final : public Counted {
 public:
  explicit Container(Container* parent = nullptr);
  ~Container() override;

  class Binding;

  // The arguments go to the constructor. An object among them is kept.
  template <class T, class... Arguments>
  Binding& Bind(Arguments&&... arguments);

  // An object that exists already.
  template <class T>
  Binding& Give(T& object) {
    return Add(internal::answersOf<T>, Ptr<Counted>(object), nullptr, nullptr);
  }
  template <class T>
  Binding& Give(const Ptr<T>& object) {
    return Give(*object);
  }

  // The same for one whose class only its description tells, as content names it.
  Binding& GiveDescribed(Counted& object);

  // A null name asks for the first one that has none.
  template <class T>
  bool Has(const char* name = nullptr) {
    std::uint32_t binding;
    return FindAbove(internal::keyOf<T>, name, binding);
  }
  template <class T>
  T& Resolve(const char* name = nullptr) {
    return *internal::Finder::Needed(*this, internal::keyOf<T>, name).template As<T>();
  }
  template <class T>
  Ref<T> TryResolve(const char* name = nullptr) {
    return internal::Finder::IfAny(*this, internal::keyOf<T>, name).template As<T>();
  }
  // Only those of this container, in the order of binding.
  template <class T>
  std::vector<Ref<T>> ResolveAll() {
    std::vector<Ref<T>> all;
    for (const internal::Found& found : internal::Finder::All(*this, internal::keyOf<T>))
      all.push_back(found.As<T>());
    return all;
  }

  // The object for which all others of this container are there: from now on it keeps the container.
  template <class T>
  Ptr<T> Product() {
    Ptr<T> product(Resolve<T>());
    LiveWith(*product);
    return product;
  }
  // The owner keeps the container, which ends with it.
  void LiveWith(Counted& owner);

  // Makes an object that nobody can ask for; its needs are filled from here.
  template <class T, class... Arguments>
  Ptr<T> Make(Arguments&&... arguments);

  // Copies a template or a scene object, like the function of that name, and fills the needs of its
  // components.
  template <class Original, class... Place>
  decltype(auto) Instantiate(const Original& original, const Place&... place) {
    const Needs needs(*this);
    return platform::Instantiate(original, place...);
  }

  // Makes, in the order of binding, all that are marked AtOnce and all that the container calls. From now on
  // it calls FixedStep in every fixed step of the frame: lower orders first, equal ones in the order of
  // binding. An error ends only that call.
  void Start();
  // In the same order.
  void Initialize();
  // In the same order; then UntieAll. There are no more fixed steps.
  void Dispose();

  // Ends all subscriptions and tasks of all that this container has made.
  void UntieAll();

 private:
  friend internal::Finder;

  // Makes the object up to the end of its constructor.
  using Recipe = Counted& (*)(Counted* arguments);

  // The first binding without a name that answers for a type.
  struct Place {
    const internal::TypeKey* type = nullptr;
    std::uint32_t binding = 0;
  };
  static constexpr std::uint32_t kNone = ~0u;
  class PartOf;

  Binding& Add(const internal::Answers& answers, Ptr<Counted> given, Recipe recipe, Ptr<Counted> arguments);
  std::uint32_t FindHere(const internal::TypeKey& type, const char* name);
  // The container that has the binding: this one or one above.
  Container* FindAbove(const internal::TypeKey& type, const char* name, std::uint32_t& binding);
  Place& PlaceOf(const internal::TypeKey& type);
  void IndexBindings();
  // The object of a binding, made now if need be; nothing when it has ended.
  internal::Found Answer(std::uint32_t binding, const internal::TypeKey& type);
  void MakeNow(std::uint32_t binding);
  template <class Role>
  std::vector<Ref<Role>> RolesInOrder();

  Ref<Container> parent_;
  std::vector<Binding> bindings_;
  std::vector<Place> places_;  // a hash table; its size is a power of two
  std::uint32_t indexed_ = 0;  // bindings that stand in it
  Ref<PartOf> partOf_;
  Ref<Tie> fixedSteps_;
};

// The container above those of all scenes. It ends with the process's other objects.
Container& ProcessContainer();

class Container::Binding {
 public:
  // Made when the container starts, whether anybody asks for it or not.
  Binding& AtOnce() { return atOnce_ = true, *this; }
  // Found only by those who ask for this name.
  Binding& Named(std::string name) { return name_ = std::move(name), *this; }
  // Of Initialize, FixedStep and Dispose.
  Binding& Order(int order) { return order_ = order, *this; }

 private:
  friend Container;
  friend internal::Finder;
  enum class State : std::uint8_t { Bound, Making, Made };

  Binding(const internal::Answers& answers, Ptr<Counted> given, Recipe recipe, Ptr<Counted> arguments)
      : answers_(&answers),
        recipe_(recipe),
        arguments_(std::move(arguments)),
        instance_(given),
        kept_(std::move(given)),
        state_(kept_ ? State::Made : State::Bound) {}

  const internal::Answers* answers_;
  Recipe recipe_;  // none of a given object
  Ptr<Counted> arguments_;
  Ref<Counted> instance_;
  Ptr<Counted> kept_;  // empty of the product, which keeps the container
  std::string name_;
  int order_ = 0;
  State state_;
  bool atOnce_ = false;
};

template <class T, class... Arguments>
Container::Binding& Container::Bind(Arguments&&... arguments) {
  if constexpr (sizeof...(Arguments) == 0) {
    return Add(
        internal::answersOf<T>, nullptr, [](Counted*) -> Counted& { return internal::Construct<T>(); },
        nullptr);
  } else {
    auto make = [... kept = internal::KeepArgument(std::forward<Arguments>(arguments))]() -> Counted& {
      return internal::Construct<T>(internal::PassArgument(kept)...);
    };
    using Closure = internal::KeptArguments<decltype(make)>;
    return Add(
        internal::answersOf<T>, nullptr,
        [](Counted* kept) -> Counted& { return static_cast<Closure*>(kept)->make(); },
        New<Closure>(std::move(make)));
  }
}

template <class T, class... Arguments>
Ptr<T> Container::Make(Arguments&&... arguments) {
  const Needs needs(*this, typeid(T));
  return New<T>(std::forward<Arguments>(arguments)...);
}

}  // namespace platform
