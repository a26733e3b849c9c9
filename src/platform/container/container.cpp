/*
 * Makes objects on demand and connects them. A need calls Ask while its owner is constructed, and
 * the current Needs decides whether it is filled at once or noted until Fill. A look-up tries each
 * container from the asked one upwards; Answer then makes the object if necessary under a new
 * Needs, so chains of needs are made by recursion. Start, Initialize and Dispose call the made
 * objects by role and order. Code that may run a constructor must not go on using a reference into
 * bindings_.
 */
#include "platform/container/container.h"

#include <algorithm>
#include <bit>

#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

// The innermost Needs alive. Each puts its predecessor back when it ends, so they must end in the
// reverse order of their making.
Needs* current = nullptr;

[[noreturn]] void RaiseUnmet(const std::type_info* who, const internal::TypeKey& type, const char* name,
                             std::string_view why) {
  const std::string what = name ? Format("{} \"{}\"", type.name, name) : std::string(type.name);
  if (who) Raise("{} needs {}, which {}", ReadableName(who->name()), what, why);
  Raise("{} {}", what, why);
}

}  // namespace

// --- Needs

Needs::Needs() : outer_(std::exchange(current, this)) {}

// It only collects at first, as container_ stays unset; TreeStands later fills the notes from this
// container.
Needs::Needs(Container& container) : Needs() { treeContainer_ = &container; }

Needs::Needs(Container& container, const std::type_info& who)
    : container_(&container), who_(&who), outer_(std::exchange(current, this)) {}

Needs::~Needs() { current = outer_; }

// The notes are taken out first, so none is filled twice. Each is filled under a Needs that names
// its owner in errors, and inside a fence: an unmet need stays empty while the others are still
// filled.
void Needs::Fill(Container& container) {
  for (const Note& note : std::exchange(notes_, {})) {
    Needs filling(container, note.owner ? typeid(*note.owner) : typeid(Counted));
    Fence([&] { note.fill(note.need, container); });
  }
}

void Needs::TreeStands() {
  if (!current || !current->treeContainer_) return;
  // The container is cleared before filling, so a second call under the same Needs does nothing.
  current->Fill(*std::exchange(current->treeContainer_, nullptr));
}

void Needs::Begin(const Counted& owner) {
  if (current) current->owner_ = &owner;
}

const std::type_info* Needs::Who() { return current ? current->who_ : nullptr; }

namespace internal {

// With a container the need is filled at once and can be used in the rest of the constructor.
// Otherwise it is noted, and with no Needs at all it stays empty.
void Ask(void* need, FillNeed fill) {
  if (!current) return;
  if (current->container_) {
    fill(need, *current->container_);
  } else {
    current->notes_.push_back({need, fill, current->owner_});
  }
}

Found Finder::Needed(Container& container, const TypeKey& type, const char* name) {
  std::uint32_t binding;
  Container* from = container.FindAbove(type, name, binding);
  if (!from) RaiseUnmet(Needs::Who(), type, name, "is not bound");
  // The nearest binding decides: when its object has ended, the containers above are not asked
  // instead.
  const Found found = from->Answer(binding, type);
  if (!found.object) RaiseUnmet(Needs::Who(), type, name, "has ended");
  return found;
}

Found Finder::IfAny(Container& container, const TypeKey& type, const char* name) {
  std::uint32_t binding;
  Container* from = container.FindAbove(type, name, binding);
  return from ? from->Answer(binding, type) : Found{};
}

std::vector<Found> Finder::All(Container& container, const TypeKey& type) {
  std::vector<Found> all;
  // Without a match FindHere gives kNone, the largest value, and the loop doesn't run. The size is
  // read anew each time because Answer may run a constructor that binds more.
  for (std::uint32_t i = container.FindHere(type, nullptr); i < container.bindings_.size(); ++i) {
    if (!container.bindings_[i].name_.empty()) continue;
    const Found found = container.Answer(i, type);
    if (found.object) all.push_back(found);
  }
  return all;
}

void LateNeed::Note(Container& from) {
  container = from;
  // Kept for later errors, since the Needs of the construction is gone when the look-up happens.
  who = Needs::Who();
}

Found LateNeed::Find(const TypeKey& type, const char* name) const {
  if (!container) RaiseUnmet(who, type, name, "no container can find any more");
  const Needs needs(*container, who ? *who : typeid(Counted));
  return Finder::Needed(*container, type, name);
}

}  // namespace internal

// --- Bindings

// Keeps a container for as long as its product lives.
class Container::PartOf final : public Tie {
 public:
  PartOf(Container& container, Counted& product) : container_(container), product_(product) {
    TieTo(product);
  }
  // UntieAll on the container cuts the product's ties, this one among them. Tying again lets the
  // product go on keeping the container.
  void Renew() {
    if (product_ && IsCut()) TieTo(*product_);
  }

 private:
  void OnCut() override {}
  Ptr<Container> container_;
  // Not a Ptr, or the product would keep itself alive through its own tie.
  Ref<Counted> product_;
};

Container::Container(Container* parent) : parent_(parent) {
  bindings_.reserve(24);
  // Lets a Need<Container> find this container. The binding must not keep it, or it would hold
  // itself alive; the state stays Made.
  Give(*this).kept_ = nullptr;
}

Container::~Container() = default;

// The returned reference holds only until the next binding, which may move the vector, so names
// and orders are set right away.
Container::Binding& Container::Add(const internal::Answers& answers, Ptr<Counted> given, Recipe recipe,
                                   Ptr<Counted> arguments) {
  bindings_.push_back(Binding(answers, std::move(given), recipe, std::move(arguments)));
  return bindings_.back();
}

Container::Binding& Container::GiveDescribed(Counted& object) {
  const Class* described = ClassOf(object);
  if (!described)
    Raise("{} has no description: it can't be bound by content", ReadableName(typeid(object).name()));
  return Add(*described->Answers(), Ptr<Counted>(object), nullptr, nullptr);
}

Container::Place& Container::PlaceOf(const internal::TypeKey& type) {
  const std::size_t mask = places_.size() - 1;
  // The search starts at a place derived from the key's address and moves on past other types. It
  // ends because at least half of the table is free.
  std::size_t at = reinterpret_cast<std::uintptr_t>(&type) / sizeof(internal::TypeKey) & mask;
  while (places_[at].type && places_[at].type != &type) at = (at + 1) & mask;
  return places_[at];
}

// Bindings enter the table when something is looked up after them: by then their names are known.
void Container::IndexBindings() {
  std::size_t answers = 0;
  for (const Binding& binding : bindings_) answers += binding.answers_->count;
  if (places_.size() < answers * 2) {
    // For example, 9 answers ask for 18 places and get 32. The new table is empty, so indexing
    // begins again at the first binding.
    places_.assign(std::bit_ceil(answers * 2), {});
    indexed_ = 0;
  }
  for (; indexed_ < bindings_.size(); ++indexed_) {
    const Binding& binding = bindings_[indexed_];
    if (!binding.name_.empty()) continue;
    for (const internal::Answer& answer : *binding.answers_) {
      Place& place = PlaceOf(*answer.type);
      // The earliest binding keeps the place; a later one for the same type doesn't replace it.
      if (!place.type) place = {answer.type, indexed_};
    }
  }
}

std::uint32_t Container::FindHere(const internal::TypeKey& type, const char* name) {
  if (name) {
    for (std::uint32_t i = 0; i < bindings_.size(); ++i) {
      if (bindings_[i].name_ == name && bindings_[i].answers_->Find(type)) return i;
    }
    return kNone;
  }
  if (indexed_ < bindings_.size()) IndexBindings();
  const Place& place = PlaceOf(type);
  return place.type ? place.binding : kNone;
}

Container* Container::FindAbove(const internal::TypeKey& type, const char* name, std::uint32_t& binding) {
  for (Container* container = this; container; container = container->parent_.Get()) {
    binding = container->FindHere(type, name);
    if (binding != kNone) return container;
  }
  return nullptr;
}

internal::Found Container::Answer(std::uint32_t binding, const internal::TypeKey& type) {
  const internal::Answer* answer = bindings_[binding].answers_->Find(type);
  if (!answer) return {};
  // The state stays Made after the object has ended, so a binding never makes a second one.
  if (bindings_[binding].state_ != Binding::State::Made) MakeNow(binding);
  const Ref<Counted>& instance = bindings_[binding].instance_;
  if (!instance) return {};
  return {answer->cast(*instance), instance.Counts()};
}

// A constructor may bind more, which moves the bindings.
void Container::MakeNow(std::uint32_t at) {
  // This refers to the answers themselves, not into bindings_, so it stays good when the bindings
  // move.
  const internal::Answers& answers = *bindings_[at].answers_;
  if (bindings_[at].state_ == Binding::State::Making) {
    RaiseUnmet(Needs::Who(), *answers.first->type, nullptr,
               "is itself being made: one of them must look the other up with NeedLater");
  }
  const Needs needs(*this, *answers.info);
  bindings_[at].state_ = Binding::State::Making;
  try {
    Counted& made = bindings_[at].recipe_(bindings_[at].arguments_.Get());
    Binding& binding = bindings_[at];
    binding.instance_ = binding.kept_ = made;
    binding.state_ = Binding::State::Made;
    internal::MarkMade(made);
  } catch (...) {
    Binding& binding = bindings_[at];
    // Back to Bound, so that a later look-up tries again, perhaps after the missing binding was
    // added.
    binding.instance_ = binding.kept_ = nullptr;
    binding.state_ = Binding::State::Bound;
    throw;
  }
}

void Container::LiveWith(Counted& owner) {
  // partOf_ doesn't keep the tie; the owner does, and through it the container.
  partOf_ = New<PartOf>(*this, owner);
  for (Binding& binding : bindings_) {
    if (binding.instance_ == &owner) binding.kept_ = nullptr;  // else each would keep the other
  }
}

// --- What it calls

template <class Role>
std::vector<Ref<Role>> Container::RolesInOrder() {
  std::vector<std::pair<int, std::uint32_t>> order;
  for (std::uint32_t i = 0; i < bindings_.size(); ++i) {
    const Binding& binding = bindings_[i];
    // Bindings not made yet are passed over, as a call to a role should not make objects.
    if (binding.state_ == Binding::State::Made && binding.answers_->Find(internal::keyOf<Role>)) {
      order.emplace_back(binding.order_, i);
    }
  }
  // Sorts by order, then by place of binding. Orders 1, 0 and -1 bound as a, b, c give c, b, a.
  std::ranges::sort(order);
  std::vector<Ref<Role>> roles;
  for (const auto& [number, binding] : order) {
    if (const internal::Found found = Answer(binding, internal::keyOf<Role>); found.object) {
      roles.push_back(found.template As<Role>());
    }
  }
  return roles;
}

void Container::Start() {
  // What is called below may drop the last other reference to this container.
  const Ptr<Container> keep(*this);
  for (std::uint32_t i = 0; i < bindings_.size(); ++i) {
    const Binding& binding = bindings_[i];
    const internal::Answers& answers = *binding.answers_;
    const bool called = answers.Find(internal::keyOf<IInitialize>) ||
                        answers.Find(internal::keyOf<IFixedStep>) || answers.Find(internal::keyOf<IDispose>);
    if (binding.state_ == Binding::State::Bound && (binding.atOnce_ || called)) Fence([&] { MakeNow(i); });
  }
  const auto steps = RolesInOrder<IFixedStep>();
  if (steps.empty()) return;
  // The list is fixed here: an object made later gets no fixed steps. One that has ended is
  // skipped.
  fixedSteps_ = During(Phase::FixedStep).Add(*this, [steps] {
    for (const Ref<IFixedStep>& step : steps) {
      if (step) Fence([&] { step->FixedStep(fixedStep); });
    }
  });
}

void Container::Initialize() {
  const Ptr<Container> keep(*this);
  for (const Ref<IInitialize>& role : RolesInOrder<IInitialize>()) {
    if (role) Fence([&] { role->Initialize(); });
  }
}

void Container::Dispose() {
  const Ptr<Container> keep(*this);
  // Cut first, so that no fixed step reaches an object already disposed.
  if (fixedSteps_) fixedSteps_->Cut();
  for (const Ref<IDispose>& role : RolesInOrder<IDispose>()) {
    if (role) Fence([&] { role->Dispose(); });
  }
  UntieAll();
}

void Container::UntieAll() {
  const Ptr<Container> keep(*this);
  // Held through the loop: untying the product cuts this tie, which might otherwise end before
  // Renew.
  const Ptr<PartOf> partOf = partOf_;
  for (std::size_t i = 0; i < bindings_.size(); ++i) {
    // Given objects have no recipe. This container didn't make them, so their ties are left alone.
    if (!bindings_[i].recipe_) continue;
    if (const Ptr<Counted> made = bindings_[i].instance_) made->Untie();
  }
  if (partOf) partOf->Renew();
}

Container& ProcessContainer() {
  // This reference doesn't keep the container, the program does. Once it has ended, the next call
  // makes a new one.
  static Ref<Container> container;
  if (!container) {
    const Ptr<Container> made = New<Container>();
    KeepWith(Program(), made);
    container = made;
  }
  return *container;
}

}  // namespace platform
