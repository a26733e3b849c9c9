#pragma once

#include <map>
#include <string>
#include <string_view>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace platform {

// How loud the groups of sounds are: content/mixer.json names the parameters that a group listens to, and
// what each snapshot does to the groups. All values are decibels, and those of parameters and snapshots add
// up.
class Mixer final : public Counted {
 public:
  using Decibels = std::map<std::string, float, std::less<>>;
  static constexpr float kSilence = -80;

  static void Describe(Description<Mixer>);
  static Mixer& Main();

  void SetParameter(std::string_view name, float decibels);
  float Parameter(std::string_view name) const;
  // From the present mix on. An unknown one is logged and changes nothing.
  void ChangeTo(std::string_view snapshot, float seconds);
  const std::string& Snapshot() const { return snapshot_; }  // where it is, or goes to

  float Gain(std::string_view group) const;  // now; 1 where nothing is said about it

 private:
  std::map<std::string, std::string, std::less<>> parameters;  // of a group
  std::map<std::string, Decibels, std::less<>> snapshots;
  std::string start;

  float SnapshotGain(std::string_view group) const;

  Decibels values_;  // of the parameters
  std::string snapshot_;
  std::map<std::string, float, std::less<>> from_;  // the gains of the groups when the last change began
  double since_ = 0;
  float duration_ = 0;
};

}  // namespace platform
