#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// Who lives how long.
//
// Objects that others share are made with New and held by Ptr (mine) or Ref (somebody else's, empty once that
// has ended). An object that nobody keeps ends with its frame, never earlier: so what was there when an
// operation began is there until it returns, however the operation was reached.
namespace platform {

class Counted;
class Tie;

namespace internal {

// Stands right before every object that New makes, and outlasts it while a Ref is left.
struct alignas(16) Counts {
  std::uint32_t owners = 0;
  std::uint32_t watchers = 0;
  std::uint32_t size = 0;
  bool ended = false;      // every Ref to it is empty
  bool destroyed = false;  // only the memory is left
  bool dropped = false;    // it stands in the list of those that nobody kept
  bool forGood = false;    // it is no leftover
};
static_assert(sizeof(Counts) == 16);

void* Allocate(std::size_t size);
void Abandon(void* object);  // its constructor raised
void MarkMade(Counted& object);
void Dropped(Counts* counts);     // the last Ptr has gone
void FreeMemory(Counts* counts);  // the last Ref of a destroyed object has gone
[[noreturn]] void RaiseEmpty();
#ifndef NDEBUG
void CheckThread();
#else
inline void CheckThread() {}
#endif

template <class T>
Counts* CountsOf(T& object) {
  const void* start;
  if constexpr (std::is_base_of_v<Counted, T>) {
    start = static_cast<const Counted*>(&object);
  } else {
    static_assert(std::is_polymorphic_v<T>, "only what New makes can be held by Ptr and Ref");
    start = dynamic_cast<const void*>(&object);
  }
  return const_cast<Counts*>(static_cast<const Counts*>(start)) - 1;
}

inline void AddOwner(Counts* counts) {
  if (!counts) return;
  CheckThread();
  ++counts->owners;
}
inline void DropOwner(Counts* counts) {
  if (!counts) return;
  CheckThread();
  if (--counts->owners == 0) Dropped(counts);
}
inline void AddWatcher(Counts* counts) {
  if (!counts) return;
  CheckThread();
  ++counts->watchers;
}
inline void DropWatcher(Counts* counts) {
  if (!counts) return;
  CheckThread();
  if (--counts->watchers == 0 && counts->destroyed && counts->owners == 0) FreeMemory(counts);
}

}  // namespace internal

template <class T>
class Ref;

namespace internal {
// For callers that have the counts at hand, also of a class that is only declared.
template <class T>
Ref<T> MakeRef(T* object, Counts* counts) {
  return Ref<T>(object, counts);
}
}  // namespace internal

// Keeps its object. Its fields can be reached also after the object has ended; an empty one raises when used.
template <class T>
class Ptr {
 public:
  using Target = T;

  Ptr() = default;
  Ptr(std::nullptr_t) {}
  Ptr(T& object) : Ptr(&object, internal::CountsOf(object)) {}
  Ptr(T* object) : Ptr(object, object ? internal::CountsOf(*object) : nullptr) {}
  Ptr(const Ptr& other) : Ptr(other.object_, other.counts_) {}
  Ptr(Ptr&& other) noexcept
      : object_(std::exchange(other.object_, nullptr)), counts_(std::exchange(other.counts_, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(const Ptr<U>& other) : Ptr(other.object_, other.counts_) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(Ptr<U>&& other) noexcept
      : object_(std::exchange(other.object_, nullptr)), counts_(std::exchange(other.counts_, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ptr(const Ref<U>& other);  // empty when that has ended
  ~Ptr() { internal::DropOwner(counts_); }

  Ptr& operator=(Ptr other) noexcept {
    std::swap(object_, other.object_);
    std::swap(counts_, other.counts_);
    return *this;
  }

  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!object_) [[unlikely]]
      internal::RaiseEmpty();
    return *object_;
  }
  T* Get() const { return object_; }
  explicit operator bool() const { return object_ != nullptr; }
  bool HasEnded() const { return counts_ && counts_->ended; }

  template <class U>
  friend bool operator==(const Ptr& a, const Ptr<U>& b) {
    return a.Counts() == b.Counts();
  }
  friend bool operator==(const Ptr& a, std::nullptr_t) { return !a.object_; }
  friend bool operator==(const Ptr& a, const T* b) { return a.object_ == b; }

  internal::Counts* Counts() const { return counts_; }

 private:
  template <class U>
  friend class Ptr;
  template <class U>
  friend class Ref;

  Ptr(T* object, internal::Counts* counts) : object_(object), counts_(counts) { internal::AddOwner(counts_); }

  T* object_ = nullptr;
  internal::Counts* counts_ = nullptr;
};

// Knows somebody else's object and is empty once that has ended.
template <class T>
class Ref {
 public:
  using Target = T;

  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T& object) : Ref(&object, internal::CountsOf(object)) {}
  Ref(T* object) : Ref(object, object ? internal::CountsOf(*object) : nullptr) {}
  Ref(const Ref& other) : Ref(other.object_, other.counts_) {}
  Ref(Ref&& other) noexcept
      : object_(std::exchange(other.object_, nullptr)), counts_(std::exchange(other.counts_, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(other.Get(), other.Get() ? other.counts_ : nullptr) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ptr<U>& other) : Ref(other.object_, other.counts_) {}
  ~Ref() { internal::DropWatcher(counts_); }

  Ref& operator=(Ref other) noexcept {
    std::swap(object_, other.object_);
    std::swap(counts_, other.counts_);
    return *this;
  }

  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!*this) [[unlikely]]
      internal::RaiseEmpty();
    return *object_;
  }
  T* Get() const { return *this ? object_ : nullptr; }
  explicit operator bool() const { return counts_ && !counts_->ended; }

  // Identity, also while the target ends: an ended object equals itself, and an empty Ref.
  template <class U>
  friend bool operator==(const Ref& a, const Ref<U>& b) {
    return a.counts_ == b.Counts() || (!a && !b);
  }
  template <class U>
  friend bool operator==(const Ref& a, const Ptr<U>& b) {
    return a.counts_ == b.Counts();
  }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  friend bool operator==(const Ref& a, const T* b) { return b ? a.object_ == b : !a; }

  internal::Counts* Counts() const { return counts_; }

 private:
  template <class U>
  friend class Ptr;
  template <class U>
  friend class Ref;
  friend Ref internal::MakeRef<T>(T* object, internal::Counts* counts);

  Ref(T* object, internal::Counts* counts) : object_(object), counts_(counts) {
    internal::AddWatcher(counts_);
  }

  T* object_ = nullptr;
  internal::Counts* counts_ = nullptr;
};

template <class T>
template <class U>
  requires std::is_convertible_v<U*, T*>
Ptr<T>::Ptr(const Ref<U>& other) : Ptr(other.Get(), other ? other.counts_ : nullptr) {}

template <class T>
Ptr(T&) -> Ptr<T>;
template <class T>
Ref(T&) -> Ref<T>;
template <class T>
Ref(const Ptr<T>&) -> Ref<T>;

// The first base of every class whose objects are shared. Only New makes them.
class Counted {
 public:
  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;
  virtual ~Counted();

  // Ends all subscriptions and tasks that are tied to this object, now.
  void Untie();
  // False once it has ended: it may still be readable by those who keep it.
  bool IsAlive() const { return !internal::CountsOf(*this)->ended; }

 protected:
  Counted();

  // Called by New when the whole object stands: the place for what calls operations that subclasses override.
  virtual void OnMade() {}

 private:
  friend class Tie;
  friend void internal::MarkMade(Counted& object);

  Tie* ties_ = nullptr;  // a ring; the first one was tied first
};

namespace internal {
// The first half of New; MarkMade is the other one.
template <class T, class... Arguments>
T& Construct(Arguments&&... arguments) {
  static_assert(std::is_base_of_v<Counted, T>, "New makes objects of classes that are Counted");
  static_assert(alignof(T) <= alignof(Counts));
  void* place = Allocate(sizeof(T));
  try {
    return *::new (place) T(std::forward<Arguments>(arguments)...);
  } catch (...) {
    Abandon(place);
    throw;
  }
}
}  // namespace internal

template <class T, class... Arguments>
Ptr<T> New(Arguments&&... arguments) {
  Ptr<T> made(internal::Construct<T>(std::forward<Arguments>(arguments)...));
  internal::MarkMade(*made);
  return made;
}

// Ends an object at once: every Ref to it becomes empty and its ties are cut. Those who keep it can still
// read it.
void End(Counted& object);

// Something that ends with its owner: a subscription, a running task.
class Tie : public Counted {
 public:
  ~Tie() override;

  // Ends it now. Again is harmless.
  void Cut();
  bool IsCut() const { return !owner_; }

 protected:
  // An owner that has ended already cuts the tie at once.
  void TieTo(Counted& owner);
  virtual void OnCut() = 0;  // an error in it is logged

 private:
  friend class Counted;
  void Leave();

  Counted* owner_ = nullptr;
  Tie* next_ = nullptr;
  Tie* previous_ = nullptr;
};

// The last step of every frame: ends and destroys what nobody keeps any more, until nothing is left to
// destroy.
void Sweep();

// How many objects that New made are still there, without those made for good.
std::size_t LivingObjects();
// The classes of the youngest of them, for tests; only builds with checks know them.
std::vector<std::string> YoungestObjects(std::size_t count);

// What is made while one of these stands lasts as long as the program: statics, caches.
class ForGood {
 public:
  ForGood();
  ForGood(const ForGood&) = delete;
  ForGood& operator=(const ForGood&) = delete;
  ~ForGood();
};
template <class F>
auto MakeForGood(F make) {
  const ForGood forGood;
  return make();
}

// Owns what must outlive every scene, until a full restart of the game.
Counted& Process();
// Owns what even a full restart of the game leaves alone.
Counted& Program();

// Keeps the object until the owner ends.
void KeepWith(Counted& owner, Ptr<Counted> object);

// Runs its deed on every way out of a scope. An error in it is logged.
template <class Deed>
class [[nodiscard]] Finally {
 public:
  explicit Finally(Deed deed) : deed_(std::move(deed)) {}
  Finally(const Finally&) = delete;
  Finally& operator=(const Finally&) = delete;
  ~Finally();

 private:
  Deed deed_;
};

}  // namespace platform

#include "platform/object/errors.h"

namespace platform {
template <class Deed>
Finally<Deed>::~Finally() {
  Fence([this] { deed_(); });
}
}  // namespace platform
