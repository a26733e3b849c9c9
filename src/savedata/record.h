#pragma once

#include "platform/object/enum.h"
#include "platform/stream/collections.h"

namespace Vestra {

// A record of the save that is always there. Copies of the handle mean the same record, so whoever works with
// it for longer keeps one, or a Ref.
template <class T>
class Record {
 public:
  Record() : record_(platform::New<T>()) {}
  explicit Record(platform::Ptr<T> record) : record_(std::move(record)) {}

  T* operator->() const { return record_.Get(); }
  T& operator*() const { return *record_; }
  operator platform::Ptr<T>() const { return record_; }
  operator platform::Ref<T>() const { return record_; }
  bool operator==(const Record&) const = default;  // the same record

  // For descriptions: the record itself stands in texts, and reading makes a new one.
  T& Content() const { return *record_; }
  T& Renew() {
    record_ = platform::New<T>();
    return *record_;
  }

 private:
  platform::Ptr<T> record_;
};

// The record of this key, or none.
template <class Map, class Key>
auto Find(const Map& records, const Key& key)
    -> platform::Ref<std::remove_reference_t<decltype(*records.begin()->second)>> {
  const auto found = records.find(key);
  if (found == records.end()) return {};
  return found->second;
}

// Takes out what a damaged save left empty.
template <class T>
void DropEmpty(platform::ReactiveList<platform::Ptr<T>>& records) {
  for (std::size_t i = records.Size(); i-- > 0;) {
    if (!records[i]) records.RemoveAt(i);
  }
}

}  // namespace Vestra
