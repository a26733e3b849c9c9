/*
 * Reads queued content at the start of frames, a little at a time. Begin puts a load into the
 * queue, ReadSome picks from it, and Finish runs the reader and tells the listeners.
 */
#include "platform/content/content_load.h"

#include <algorithm>
#include <vector>

#include "platform/loop/frame.h"
#include "platform/loop/time.h"

namespace platform {

// Those that wait, until the games end.
class ContentLoads final : public Tie {
 public:
  static ContentLoads& Get() {
    static Ref<ContentLoads> current;
    // A cut queue is no longer served, so the next caller gets a new one, tied and registered
    // afresh.
    if (!current || current->IsCut()) {
      const Ptr<ContentLoads> made = New<ContentLoads>();
      made->TieTo(Program());
      During(Phase::Begin).Add(made, &ContentLoads::ReadSome);
      current = made;
    }
    return *current;
  }

  void Add(ContentLoad& load) { waiting_.push_back(load); }

 private:
  static constexpr double secondsPerFrame = 0.004;

  void OnCut() override {
    waiting_.clear();
    Untie();
  }

  void ReadSome() {
    const double end = RealTime() + secondsPerFrame;
    while (!waiting_.empty()) {
      // Priorities are asked anew at each pick; among equals the one that was added first wins.
      const auto next = std::ranges::max_element(
          waiting_, {}, [](const Ptr<ContentLoad>& load) { return load->Priority(); });
      const Ptr<ContentLoad> load = *next;
      // Taken out before Finish, whose listeners may add loads and so move the vector's elements.
      waiting_.erase(next);
      Fence([&] { load->Finish(); });
      // Checked after a load, so each frame finishes at least one: with loads of 3 ms, the second
      // ends at 6 ms and the rest wait.
      if (RealTime() >= end && !HandDrivenClock::IsInUse())
        return;  // else a test would depend on the machine
    }
  }

  std::vector<Ptr<ContentLoad>> waiting_;
};

Ptr<ContentLoad> ContentLoad::Begin(std::string_view path, Reader read) {
  const Ptr<ContentLoad> load = New<ContentLoad>(path, read);
  ContentLoads::Get().Add(*load);
  return load;
}

void ContentLoad::Finish() {
  Fence([this] { content_ = read_(path_); });  // damaged content counts as none
  // Set before the listeners are called, and also when reading failed.
  done_ = true;
  OnDone.RaiseFenced();
}

}  // namespace platform
