/*
 * Gives reading access to a value that lives in a shared Property: value_ answers for the present,
 * later_ brings the changes, and Values() joins the two for subscribers. A view stands either on
 * an existing property or on a plain stream, whose values it writes into a property of its own.
 */
#pragma once

#include "platform/stream/property.h"

namespace Vestra {

// Shows a value that only its owner changes: the present one, and a stream that begins with it.
template <class T>
class ReadOnlyRxProperty {
 public:
  explicit ReadOnlyRxProperty(const platform::Property<T>& shown)
      : value_(shown.Share()), later_(shown.Changes()) {}
  // Follows the source only while somebody listens here.
  ReadOnlyRxProperty(T initialValue, const platform::Stream<T>& source)
      : value_(std::move(initialValue)),
        later_(source.Also([value = platform::New<Kept>(value_.Share())](const T& next) {
          value->property.SetAndTell(next);
        })) {}
  // Copies share the same value; they are not snapshots.
  ReadOnlyRxProperty(const ReadOnlyRxProperty& other) : value_(other.value_.Share()), later_(other.later_) {}
  ReadOnlyRxProperty& operator=(const ReadOnlyRxProperty& other) {
    value_ = other.value_.Share();
    later_ = other.later_;
    return *this;
  }

  const T& Value() const { return value_.Get(); }
  operator const T&() const { return Value(); }

  const platform::Stream<T>& SkipCurrent() const { return later_; }
  platform::Stream<T> Values() const {
    // The closure holds its own share of the value, so the stream doesn't need this view to live
    // on.
    return later_.StartWith([value = platform::New<Kept>(value_.Share())] { return value->property.Get(); });
  }
  template <class Owner, class F>
  platform::Ptr<platform::Tie> Subscribe(Owner&& owner, F f) const {
    return Values().Subscribe(owner, std::move(f));
  }

 private:
  struct Kept final : platform::Counted {
    explicit Kept(platform::Property<T> property) : property(std::move(property)) {}
    platform::Property<T> property;
  };

  // Must stay above later_: members are initialised in this order, and building later_ uses
  // value_.
  platform::Property<T> value_;
  platform::Stream<T> later_;
};

}  // namespace Vestra
