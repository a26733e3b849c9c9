/*
 * Works out the gain of a sound group from a parameter and from the current snapshot. Settings are
 * kept in decibels and turned into factors when asked for. A change of snapshot stores the gains
 * of that moment and the time; no step per frame is needed, since SnapshotGain derives the blend
 * from the clock.
 */
#include "platform/sound/mixer.h"

#include <cmath>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

namespace platform {

DESCRIBE(Mixer) { FIELDS(parameters, snapshots, start); }

namespace {

// Every 20 decibels are a factor of 10, so -20 gives 0.1. From kSilence down it is exactly 0.
float ToGain(float decibels) { return decibels <= Mixer::kSilence ? 0 : std::pow(10.0f, decibels / 20); }

template <class Map>
float ValueOr(const Map& values, std::string_view name, float otherwise) {
  const auto found = values.find(name);
  return found == values.end() ? otherwise : found->second;
}

}  // namespace

Mixer& Mixer::Main() {
  static auto& main = *MakeForGood([] {
    const auto made = New<Mixer>();
    if (const auto text = ReadContent("mixer.json"))
      FromJson(*text, *made, {.anyCase = false, .file = "mixer.json"});
    made->snapshot_ = made->start;
    return new Ptr<Mixer>(made);
  });
  return *main;
}

void Mixer::SetParameter(std::string_view name, float decibels) { values_[std::string(name)] = decibels; }
float Mixer::Parameter(std::string_view name) const { return ValueOr(values_, name, 0); }

void Mixer::ChangeTo(std::string_view snapshot, float seconds) {
  const auto next = snapshots.find(snapshot);
  if (next == snapshots.end()) return LogWarning("the mixer has no snapshot \"{}\"", snapshot);
  // Gathered in a map of its own, because SnapshotGain still reads from_, snapshot_ and since_.
  // Groups of all snapshots are taken, so one that the next snapshot does not name fades back to
  // 1.
  std::map<std::string, float, std::less<>> from;
  for (const auto& [name, groups] : snapshots) {
    for (const auto& [group, decibels] : groups) from[group] = SnapshotGain(group);
  }
  from_ = std::move(from);
  snapshot_ = snapshot;
  since_ = UnscaledGameTime();
  duration_ = seconds;
}

float Mixer::SnapshotGain(std::string_view group) const {
  const auto snapshot = snapshots.find(snapshot_);
  const float end = snapshot == snapshots.end() ? 1 : ToGain(ValueOr(snapshot->second, group, 0));
  const double passed = UnscaledGameTime() - since_;
  // This also catches a duration of 0, before the division below.
  if (passed >= duration_) return end;
  // Blends factors, not decibels: halfway from 1 to 0.1 is 0.55.
  return std::lerp(ValueOr(from_, group, 1), end, static_cast<float>(passed / duration_));
}

float Mixer::Gain(std::string_view group) const {
  const auto parameter = parameters.find(group);
  const float own = parameter == parameters.end() ? 1 : ToGain(Parameter(parameter->second));
  // Multiplying factors adds decibels: -20 and -20 give 0.01, which is -40.
  return own * SnapshotGain(group);
}

}  // namespace platform
