#pragma once

#include <string>

#include "platform/stream/event.h"

namespace platform {

// Content that is read in one of the next frames: when many ask for something at once, no single frame is
// held up by it. The most urgent comes first, among equals the one that was asked for first.
class ContentLoad final : public Counted {
 public:
  using Reader = Ptr<Counted> (*)(std::string_view path);
  static Ptr<ContentLoad> Begin(std::string_view path, Reader read);

  ContentLoad(std::string_view path, Reader read) : path_(path), read_(read) {}

  const std::string& Path() const { return path_; }
  int Priority() const { return priority_; }  // higher is more urgent
  void SetPriority(int priority) { priority_ = priority; }
  bool IsDone() const { return done_; }
  const Ptr<Counted>& Content() const { return content_; }  // none when there is nothing of that path

  Event<> OnDone;

 private:
  friend class ContentLoads;
  void Finish();

  std::string path_;
  Reader read_;
  int priority_ = 0;
  bool done_ = false;
  Ptr<Counted> content_;
};

}  // namespace platform
