#pragma once

#include <vector>

#include "platform/container/roles.h"
#include "platform/object/implements.h"

namespace Vestra {

// Owns subscriptions that end together: name it as their owner, or add them later.
class AbstractDisposable : public platform::Counted {
 public:
  int Count() const { return static_cast<int>(added_.size()); }
  bool Contains(const platform::Ptr<platform::Tie>& item) const;

  void Add(platform::Ptr<platform::Tie> item);            // ends it at once when this has been disposed
  bool Remove(const platform::Ptr<platform::Tie>& item);  // and ends it

  void Clear();    // ends all; this stays usable
  void Dispose();  // for good
  bool IsDisposed() const { return disposed_; }

 protected:
  AbstractDisposable() = default;

 private:
  std::vector<platform::Ptr<platform::Tie>> added_;
  bool disposed_ = false;
};

// One for each scene of the merge game: it ends before the managers do.
class SceneDisposable final : public platform::Extends<AbstractDisposable, platform::IDispose> {
 public:
  void Dispose() override { AbstractDisposable::Dispose(); }
};
class ObjectDisposable final : public AbstractDisposable {};  // one for each item of a board

}  // namespace Vestra
