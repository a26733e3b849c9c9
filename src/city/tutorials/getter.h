#pragma once

#include <concepts>

#include "platform/object/counted.h"

namespace Ostrel {

// Finds something that is not there yet when a tutorial is put together. An empty one finds nothing.
template <class T>
class Getter {
 public:
  Getter() = default;
  template <class F>
    requires(!std::same_as<F, Getter> && std::invocable<const F&>)
  Getter(F find) : source_(platform::New<Closure<F>>(std::move(find))) {}

  T operator()() const { return source_ ? source_->Get() : T(); }
  explicit operator bool() const { return source_ != nullptr; }

 private:
  struct Source : platform::Counted {
    virtual T Get() const = 0;
  };
  template <class F>
  struct Closure final : Source {
    explicit Closure(F find) : find(std::move(find)) {}
    T Get() const override { return find(); }
    const F find;
  };

  platform::Ptr<Source> source_;
};

}  // namespace Ostrel
