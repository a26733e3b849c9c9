#include "platform/object/counted.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "platform/object/blocks.h"
#include "platform/object/errors.h"
#include "platform/object/main_thread.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size) ((void)(address), (void)(size))
#define ASAN_UNPOISON_MEMORY_REGION(address, size) ((void)(address), (void)(size))
#endif

namespace platform {

namespace {

// Each thread has its own at another place, which is found faster than the thread's number.
constinit thread_local char mark = 0;
constinit const char* markOfMain = nullptr;

}  // namespace

bool IsMainThread() {
  if (!markOfMain) markOfMain = &mark;
  return markOfMain == &mark;
}

namespace {

// Statics are made before any other thread begins.
[[maybe_unused]] const bool mainThreadIsKnown = IsMainThread();

// Every build looks where objects are made, dropped and freed; builds with checks also at each Ptr and Ref.
void CheckMainThread() {
  if (IsMainThread()) return;
  std::fputs("Ptr and Ref belong to the main thread: pass numbers, texts and bytes to others\n", stderr);
  std::abort();
}

// Never destroyed: statics let go of their objects as late as they like.
[[clang::no_destroy]] std::vector<internal::Counts*> dropped;
std::size_t living = 0;
int makingForGood = 0;
// The places where New is about to construct. What a base class is given may be made by New, too.
std::vector<const void*> expected;

Counted& ObjectOf(internal::Counts* counts) { return *reinterpret_cast<Counted*>(counts + 1); }

#ifndef NDEBUG
// Each with its place in the order of making. Never freed, so that statics which end late still find it.
std::unordered_map<internal::Counts*, std::size_t>& LivingCounts() {
  static auto& all = *new std::unordered_map<internal::Counts*, std::size_t>;
  return all;
}
#endif

// From now on it is only memory, which a static Ref may watch for as long as it likes.
void SetDestroyed(internal::Counts* counts) {
  counts->destroyed = true;
  if (!counts->forGood) --living;
}

// Who was taken up again leaves the list; dropped once more, he joins a later round.
bool LeaveIfKept(internal::Counts*& entry) {
  if (entry->owners == 0) return false;
  std::exchange(entry, nullptr)->dropped = false;
  return true;
}

void Destroy(internal::Counts* counts) {
  // The memory stays while a Ref, or a Ptr taken up during the destructor, is left.
  ++counts->watchers;
  ObjectOf(counts).~Counted();
  SetDestroyed(counts);
  ASAN_POISON_MEMORY_REGION(counts + 1, counts->size);
  internal::DropWatcher(counts);
}

}  // namespace

namespace internal {

void* Allocate(std::size_t size) {
  CheckMainThread();
  auto* counts = ::new (TakeBlock(sizeof(Counts) + size)) Counts;
  counts->size = static_cast<std::uint32_t>(size);
  counts->owners = 1;  // until New hands it over
  counts->forGood = makingForGood > 0;
  if (!counts->forGood) ++living;
#ifndef NDEBUG
  static std::size_t made = 0;
  LivingCounts().emplace(counts, ++made);
#endif
  expected.push_back(counts + 1);
  return counts + 1;
}

void Abandon(void* object) {
  auto* counts = static_cast<Counts*>(object) - 1;
  if (!expected.empty() && expected.back() == object) expected.pop_back();
  counts->ended = true;
  SetDestroyed(counts);
  DropOwner(counts);
}

void MarkMade(Counted& object) {
  DropOwner(CountsOf(object));  // the count of the construction: the Ptr that New returns has its own
  object.OnMade();
}

void Dropped(Counts* counts) {
  CheckMainThread();
  if (counts->destroyed) {
    if (counts->watchers == 0) FreeMemory(counts);
    return;
  }
  if (counts->dropped) return;
  counts->dropped = true;
  dropped.push_back(counts);
}

void FreeMemory(Counts* counts) {
  CheckMainThread();
#ifndef NDEBUG
  LivingCounts().erase(counts);
#endif
  ASAN_UNPOISON_MEMORY_REGION(counts + 1, counts->size);
  GiveBackBlock(counts, sizeof(Counts) + counts->size);
}

void RaiseEmpty() { Raise("an empty reference was used"); }

#ifndef NDEBUG
void CheckThread() { CheckMainThread(); }
#endif

}  // namespace internal

Counted::Counted() {
  if (expected.empty() || this != expected.back()) {
    std::fputs("an object with shared ownership was made without New, or Counted is not its first base\n",
               stderr);
    std::abort();
  }
  expected.pop_back();
}

Counted::~Counted() { Untie(); }

void Counted::Untie() {
  while (ties_) ties_->Cut();
}

Tie::~Tie() = default;

void Tie::TieTo(Counted& owner) {
  if (owner_) Leave();
  const bool late = !owner.IsAlive();
  owner_ = &owner;
  internal::AddOwner(internal::CountsOf(*this));
  if (Tie* first = owner.ties_) {
    next_ = first;
    previous_ = first->previous_;
    previous_->next_ = first->previous_ = this;
  } else {
    owner.ties_ = next_ = previous_ = this;
  }
  if (late) Cut();
}

void Tie::Cut() {
  if (!owner_) return;
  Leave();
  Fence([this] { OnCut(); });
}

void Tie::Leave() {
  if (next_ == this) {
    owner_->ties_ = nullptr;
  } else {
    if (owner_->ties_ == this) owner_->ties_ = next_;
    next_->previous_ = previous_;
    previous_->next_ = next_;
  }
  owner_ = nullptr;
  next_ = previous_ = nullptr;
  internal::DropOwner(internal::CountsOf(*this));
}

void End(Counted& object) {
  const Ptr<Counted> keep(object);
  internal::CountsOf(object)->ended = true;
  object.Untie();
}

void Sweep() {
  // What is dropped during a round joins the list behind it, and makes the next round.
  for (std::size_t begin = 0, end = 0; begin < dropped.size(); begin = end) {
    end = dropped.size();
    // All of them end first: none finds another one half destroyed.
    for (std::size_t i = begin; i < end; ++i) {
      if (LeaveIfKept(dropped[i])) continue;
      dropped[i]->ended = true;
      ObjectOf(dropped[i]).Untie();
    }
    for (std::size_t i = begin; i < end; ++i) {
      if (dropped[i] && !LeaveIfKept(dropped[i])) Destroy(dropped[i]);
    }
  }
  dropped.clear();
}

std::size_t LivingObjects() { return living; }

std::vector<std::string> YoungestObjects([[maybe_unused]] std::size_t count) {
  std::vector<std::string> names;
#ifndef NDEBUG
  std::vector<std::pair<std::size_t, internal::Counts*>> youngest;
  for (const auto& [counts, order] : LivingCounts()) {
    if (!counts->forGood && !counts->destroyed) youngest.emplace_back(order, counts);
  }
  std::sort(youngest.rbegin(), youngest.rend());
  for (const auto& [order, counts] : youngest) {
    if (names.size() == count) break;
    names.push_back(ClassNameOf(ObjectOf(counts)));
  }
#endif
  return names;
}

ForGood::ForGood() { ++makingForGood; }
ForGood::~ForGood() { --makingForGood; }

namespace {
Ptr<Counted>& MakeOwner() {
  struct Owner final : Counted {};
  return *new Ptr<Counted>(MakeForGood([] { return New<Owner>(); }));
}
}  // namespace

Counted& Process() {
  static auto& process = MakeOwner();
  return *process;
}

Counted& Program() {
  static auto& program = MakeOwner();
  return *program;
}

void KeepWith(Counted& owner, Ptr<Counted> object) {
  struct Keeper final : Tie {
    Keeper(Counted& owner, Ptr<Counted> object) : object(std::move(object)) { TieTo(owner); }
    void OnCut() override { object = nullptr; }
    Ptr<Counted> object;
  };
  New<Keeper>(owner, std::move(object));
}

}  // namespace platform
