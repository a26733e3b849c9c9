#pragma once

#include <string>
#include <vector>

#include "platform/loop/time.h"
#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

// What the player did between one start of the game and its end.
struct Visit {
  static void Describe(platform::Description<Visit>);
  std::string Id;
  platform::DateTime LastDeed;
};

// Which of his deeds a copy of the save holds. He may play on several devices, and each has its own copy: one
// that holds the last deed of another goes on from it, and takes its place without a loss. A device on which
// the game only lies open adds nothing, however late it writes its copy.
class VisitsLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<VisitsLocal>);

  std::vector<Visit> Latest;  // of all devices, in the order of their last deeds

  bool AreNoted() const { return areNoted_; }  // by the program that wrote the copy; an older one knows none
  void NoteDeed();
  platform::DateTime LastDeed() const;
  bool Hold(const VisitsLocal& other) const;
  void Replace(const VisitsLocal& other);  // the player gives up what only the other copy holds

 private:
  void OnRead() { areNoted_ = true; }

  bool hasBegun_ = false;  // the present visit
  bool areNoted_ = false;
};

}  // namespace Vestra
