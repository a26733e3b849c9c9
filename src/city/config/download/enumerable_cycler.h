#pragma once

#include <string>
#include <vector>

namespace Ostrel {

// Goes round through a list, from the element on that served best the last time.
template <class T>
class EnumerableCycler {
 public:
  // A list that has become shorter begins anew.
  EnumerableCycler(std::vector<T> host, int startIdx)
      : host_(std::move(host)),
        start_(startIdx < static_cast<int>(host_.size()) ? startIdx : 0),
        index_(start_) {}

  // Null after a whole round; the next call begins another one.
  const T* Next() {
    const int size = static_cast<int>(host_.size());
    if (passed_ == size) {
      passed_ = 0;
      index_ = start_;
      return nullptr;
    }
    index_ = (start_ + passed_++) % size;
    return &host_[index_];
  }

  // Of the element that came last; the start after a whole round.
  int CurrentIndex() const { return index_; }

 private:
  std::vector<T> host_;
  int start_, index_;
  int passed_ = 0;
};

}  // namespace Ostrel
