#pragma once

#include <vector>

#include "platform/object/implements.h"

// What a class needs of others, as fields that a container fills. They are there before the constructor's
// body runs; in components of a scene or a template, from OnInjected on.
//
//   Need<IItemCoord> coord_;                      // must be bound in the container or in one above it
//   Need<RectTransform> parent_{"MergeItemParent"};  // the one bound under this name
//   NeedIfAny<IItemBubble> bubble_;               // may be empty
//   NeedAll<IItemSpeedUp> speedUps_;              // all of the container itself, in the order of binding
//   NeedLater<ItemContent> item_;                 // looked up at its first use: closes circles
namespace platform {

class Container;

namespace internal {

struct Found {
  void* object = nullptr;
  Counts* counts = nullptr;

  template <class T>
  Ref<T> As() const {
    return MakeRef(static_cast<T*>(object), counts);
  }
};

using FillNeed = void (*)(void* need, Container& container);

// Fills the need now, notes it for later, or leaves it empty: as it is made by a container, in a tree of
// scene objects, or by somebody else.
void Ask(void* need, FillNeed fill);

struct Finder {
  static Found Needed(Container& container, const TypeKey& type, const char* name);
  static Found IfAny(Container& container, const TypeKey& type, const char* name);
  static std::vector<Found> All(Container& container, const TypeKey& type);
};

template <class T, Found (*find)(Container&, const TypeKey&, const char*)>
class SingleNeed : public Ref<T> {
 public:
  explicit SingleNeed(const char* name = nullptr) : name_(name) {
    Ask(this, [](void* need, Container& container) {
      auto& self = *static_cast<SingleNeed*>(need);
      static_cast<Ref<T>&>(self) = find(container, keyOf<T>, self.name_).template As<T>();
    });
  }
  SingleNeed(const SingleNeed&) = delete;
  SingleNeed& operator=(const SingleNeed&) = delete;

 private:
  const char* name_;
};

// Where to look later, and for whom.
struct LateNeed {
  void Note(Container& from);
  Found Find(const TypeKey& type, const char* name) const;

  Ref<Container> container;
  const std::type_info* who = nullptr;
};

}  // namespace internal

// Stands while something is made whose needs are to be filled.
//
// Whoever builds a tree of scene objects:
//   Needs needs;              // collects those of all that is made from now on
//   ... build the whole tree ...
//   needs.Fill(container);    // left out, they stay empty
//   ... wake it ...
class Needs {
 public:
  Needs();
  // For the container itself: those of the next tree are filled when it enters a scene ...
  explicit Needs(Container& container);
  // ... and those of other things at once.
  Needs(Container& container, const std::type_info& who);
  Needs(const Needs&) = delete;
  Needs& operator=(const Needs&) = delete;
  ~Needs();

  // A missing one is logged and stays empty.
  void Fill(Container& container);

  // The tree that was just built is about to wake.
  static void TreeStands();

  // The object whose fields are about to be made, so that errors can name its class.
  static void Begin(const Counted& owner);
  // The class that is being made and filled now, if any.
  static const std::type_info* Who();

 private:
  friend void internal::Ask(void* need, internal::FillNeed fill);
  struct Note {
    void* need;
    internal::FillNeed fill;
    const Counted* owner;
  };

  Container* container_ = nullptr;
  Container* treeContainer_ = nullptr;
  const std::type_info* who_ = nullptr;
  const Counted* owner_ = nullptr;
  Needs* outer_;
  std::vector<Note> notes_;
};

template <class T>
using Need = internal::SingleNeed<T, internal::Finder::Needed>;

template <class T>
using NeedIfAny = internal::SingleNeed<T, internal::Finder::IfAny>;

template <class T>
class NeedAll {
 public:
  NeedAll() {
    internal::Ask(this, [](void* need, Container& container) {
      auto& all = static_cast<NeedAll*>(need)->all_;
      all.clear();
      for (const internal::Found& found : internal::Finder::All(container, internal::keyOf<T>)) {
        all.push_back(found.As<T>());
      }
    });
  }
  NeedAll(const NeedAll&) = delete;
  NeedAll& operator=(const NeedAll&) = delete;

  auto begin() const { return all_.begin(); }
  auto end() const { return all_.end(); }
  std::size_t size() const { return all_.size(); }
  bool empty() const { return all_.empty(); }
  const Ref<T>& operator[](std::size_t index) const { return all_[index]; }
  const std::vector<Ref<T>>& Get() const { return all_; }

 private:
  std::vector<Ref<T>> all_;
};

template <class T>
class NeedLater {
 public:
  explicit NeedLater(const char* name = nullptr) : name_(name) {
    internal::Ask(
        this, [](void* need, Container& container) { static_cast<NeedLater*>(need)->late_.Note(container); });
  }
  NeedLater(const NeedLater&) = delete;
  NeedLater& operator=(const NeedLater&) = delete;

  // Raises when nothing answers for it; empty once what did has ended.
  const Ref<T>& Get() const {
    if (!found_.Counts()) found_ = late_.Find(internal::keyOf<T>, name_).template As<T>();
    return found_;
  }
  operator Ref<T>() const { return Get(); }
  T* operator->() const { return &*Get(); }
  T& operator*() const { return *Get(); }

 private:
  mutable Ref<T> found_;
  internal::LateNeed late_;
  const char* name_;
};

}  // namespace platform
