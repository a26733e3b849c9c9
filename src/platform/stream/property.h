#pragma once

#include "platform/stream/handlers.h"
#include "platform/stream/stream.h"

namespace platform {

namespace internal {

template <class T>
struct PropertyCell final : Counted {
  explicit PropertyCell(T value) : value(std::move(value)) {}

  void Tell() {
    const unsigned told = ++changes;
    handlers.ForEach<Handler<Told<T>>, HandlerList::Newcomers::Join>([&](Handler<Told<T>>& handler) {
      // A value set from inside has been told to everybody: nobody is left on an older one.
      if (changes == told) handler.Call(value);
    });
  }

  T value;
  HandlerList handlers;
  Event<> closing;
  unsigned changes = 0;
  bool closed = false;
};

}  // namespace internal

// A value that tells its changes. Who subscribes gets the present value at once, then every change. Setting
// an equal value does nothing.
//
// An error of a receiver reaches who sets the value, and those after it hear nothing.
//
// The value is shared state behind a handle: Share gives a second handle to the same value.
template <class T>
class Property {
 public:
  using Value = T;

  Property() : Property(T()) {}
  explicit Property(T value) : cell_(New<internal::PropertyCell<T>>(std::move(value))) {}
  Property(Property&&) noexcept = default;
  Property& operator=(Property&&) noexcept = default;

  Property Share() const { return Property(cell_); }

  const T& Get() const { return cell_->value; }

  void Set(T value) {
    if (value == cell_->value) return;
    SetAndTell(std::move(value));
  }
  // Tells also when the value is the same.
  void SetAndTell(T value) {
    const Ptr<internal::PropertyCell<T>> cell = cell_;
    cell->value = std::move(value);
    if (!cell->closed) cell->Tell();
  }

  template <class Owner, class F>
  Ptr<Tie> Subscribe(Owner&& owner, F f) const {
    auto* receiver = internal::OwnerOf(owner);
    const Ptr<internal::PropertyCell<T>> cell = cell_;
    auto handler = internal::MakeHandler<internal::Told<T>>(receiver, std::move(f));
    if (!cell->closed) handler->Call(cell->value);
    if (!cell->closed) cell->handlers.Link(*handler, *receiver);
    return handler;
  }

  // The present value and every change, until the property is closed.
  Stream<T> Values() const;
  // Every change from now on.
  Stream<T> Changes() const;

  // Ends all subscriptions. Later values are stored silently.
  void Close() {
    if (cell_->closed) return;
    cell_->closed = true;
    cell_->handlers.Clear();
    cell_->closing.Raise();
  }

  // For descriptions: the bare value stands in texts, and reading one makes a fresh start without the old
  // handlers.
  const T& Content() const { return cell_->value; }
  T& Renew() {
    cell_ = New<internal::PropertyCell<T>>(T());
    return cell_->value;
  }

 private:
  explicit Property(Ptr<internal::PropertyCell<T>> cell) : cell_(std::move(cell)) {}

  Ptr<internal::PropertyCell<T>> cell_;
};

template <class T>
Stream<T> Property<T>::Changes() const {
  return Stream<T>::Make([cell = cell_](Receiver<T>& to) {
    if (cell->closed) return to.Complete();
    auto handler =
        New<internal::ClosureHandler<internal::PassOn<T>, internal::Told<T>>>(internal::PassOn<T>{&to});
    cell->handlers.Link(*handler, to);
    cell->closing.Add(to, [to = &to] { to->Complete(); });
  });
}

template <class T>
Stream<T> Property<T>::Values() const {
  return Stream<T>::Make([cell = cell_, changes = Changes()](Receiver<T>& to) {
    if (!cell->closed) to.Next(cell->value);
    if (!to.IsCut()) changes.Start(to);
  });
}

}  // namespace platform
