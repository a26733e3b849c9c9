#include "platform/sound/sound_recipe.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/object/math.h"
#include "platform/object/random.h"
#include "platform/sound/sound_clip.h"

namespace platform {

DESCRIBE(SoundRecipe) { FIELDS(beat, loop, lines); }

namespace {

constexpr float kSamples = SoundClip::kSamplesPerSecond;
constexpr float kSlideRest = 0.99924f;  // of a slide after one sample: a third is left after 0.03 seconds

// A tone over the note, and how strong it is.
struct Partial {
  float pitch = 0, strength = 0;
};

struct Instrument {
  std::string_view name;
  float attack;     // seconds until it is fully there
  float decay;      // and until a third of it is left
  float slide = 0;  // how much higher it begins, as a share of the note
  float noise = 0;
  Partial partials[4] = {};
};

constexpr Instrument kInstruments[] = {
    {"bell", 0.002f, 0.30f, 0, 0, {{1, 0.6f}, {2, 0.22f}, {3.01f, 0.12f}, {5.4f, 0.06f}}},
    {"pluck", 0.004f, 0.22f, 0, 0, {{1, 0.55f}, {2, 0.25f}, {3, 0.13f}, {4, 0.07f}}},
    {"flute", 0.060f, 0.60f, 0, 0.01f, {{1, 0.8f}, {2, 0.14f}, {3, 0.05f}}},
    {"bass", 0.010f, 0.35f, 0, 0, {{1, 0.75f}, {2, 0.2f}, {3, 0.05f}}},
    {"pop", 0.002f, 0.05f, -0.5f, 0, {{1, 0.9f}}},
    {"drop", 0.002f, 0.09f, 1, 0, {{1, 0.9f}}},
    {"wood", 0.001f, 0.03f, 0.2f, 0.15f, {{1, 0.6f}, {2.7f, 0.25f}}},
    {"brush", 0.004f, 0.05f, 0, 1.5f, {}},
    {"wind", 0.120f, 0.20f, 0, 1.2f, {}},
};

// How many beats, and the pitches that sound meanwhile; none for a rest.
struct Note {
  std::vector<float> pitches;
  float beats = 1;
};

// "C#4", with A4 at 440. 0 when it is no note.
float Pitch(std::string_view name) {
  constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // from C, for the letters from A on
  if (name.empty() || name[0] < 'A' || name[0] > 'G') return 0;
  int step = kSteps[name[0] - 'A'];
  name.remove_prefix(1);
  if (name.starts_with('#')) ++step, name.remove_prefix(1);
  if (name.starts_with('b')) --step, name.remove_prefix(1);
  if (name.size() != 1 || name[0] < '0' || name[0] > '8') return 0;
  return 440 * std::exp2(static_cast<float>(step - 9 + 12 * (name[0] - '4')) / 12);
}

std::string_view TakeUpTo(std::string_view& text, char end) {
  const std::string_view part = text.substr(0, text.find(end));
  text.remove_prefix(std::min(part.size() + 1, text.size()));
  return part;
}

Note ReadNote(std::string_view text) {
  Note note;
  std::string_view pitches = TakeUpTo(text, ':');
  if (!text.empty() && !FromText(typeOf<float>, &note.beats, text))
    Raise("\"{}\" is no number of beats", text);
  if (pitches == "-") return note;
  while (!pitches.empty()) {
    const std::string_view name = TakeUpTo(pitches, '+');
    const float pitch = Pitch(name);
    if (pitch == 0) Raise("\"{}\" is no note", name);
    note.pitches.push_back(pitch);
  }
  return note;
}

// A sine that is turned on by a fixed angle for each sample.
class Tone {
 public:
  explicit Tone(float pitch) : step_(2 * kPi * pitch / kSamples) {}
  float Next(float slide) {
    angle_ += step_ * slide;
    if (angle_ > 2 * kPi) angle_ -= 2 * kPi;
    return std::sin(angle_);
  }

 private:
  float step_, angle_ = 0;
};

std::vector<float> Sound(const Instrument& instrument, float pitch) {
  constexpr float kRings = 5;  // so many times the decay until nobody hears it
  std::vector<float> samples(
      static_cast<std::size_t>((instrument.attack + instrument.decay * kRings) * kSamples));
  for (const Partial& partial : instrument.partials) {
    if (partial.pitch == 0) break;
    Tone tone(pitch * partial.pitch);
    float slide = instrument.slide;
    for (float& sample : samples) {
      sample += tone.Next(1 + slide) * partial.strength;
      slide *= kSlideRest;
    }
  }
  Random random(static_cast<std::uint64_t>(pitch));  // else a wind of many notes would hum
  float breath = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const float time = static_cast<float>(i) / kSamples;
    if (instrument.noise > 0) {
      breath += (static_cast<float>(random.Next()) * 2 - 1 - breath) * 0.3f;
      samples[i] += breath * instrument.noise;
    }
    samples[i] *= std::min(1.0f, time / instrument.attack);
    samples[i] *= std::exp(-std::max(0.0f, time - instrument.attack) / instrument.decay);
  }
  return samples;
}

class Tape {
 public:
  Tape(std::size_t length, bool loops) : samples_(length), loops_(loops) {}

  void Play(const Instrument& instrument, float pitch, float strength, std::size_t at) {
    std::vector<float>& sound = sounds_[{&instrument, pitch}];
    if (sound.empty()) sound = Sound(instrument, pitch);
    for (const float sample : sound) {
      if (at >= samples_.size()) {
        if (!loops_) return;
        at = 0;
      }
      samples_[at++] += sample * strength;
    }
  }

  // Loud places are pressed together instead of cut off.
  std::vector<float> Finish() && {
    for (float& sample : samples_) sample = std::tanh(sample);
    return std::move(samples_);
  }

 private:
  std::vector<float> samples_;
  bool loops_;
  std::map<std::pair<const Instrument*, float>, std::vector<float>>
      sounds_;  // most notes come again and again
};

struct Line {
  const Instrument* instrument;
  float strength = 1;
  std::vector<Note> notes;
  float beats = 0;
};

Line ReadLine(std::string_view text) {
  Line line;
  std::string_view head = TakeUpTo(text, ' ');
  const std::string_view name = TakeUpTo(head, '*');
  if (!head.empty() && !FromText(typeOf<float>, &line.strength, head)) Raise("\"{}\" is no strength", head);
  line.instrument = std::ranges::find(kInstruments, name, &Instrument::name);
  if (line.instrument == std::end(kInstruments)) Raise("there is no instrument \"{}\"", name);
  while (!text.empty()) {
    const std::string_view note = TakeUpTo(text, ' ');
    if (note.empty()) continue;
    line.notes.push_back(ReadNote(note));
    line.beats += line.notes.back().beats;
  }
  return line;
}

}  // namespace

std::vector<float> SoundRecipe::Samples() const {
  constexpr float kEcho = 0.4f;  // seconds that a sound rings on after its last beat
  std::vector<Line> read;
  float beats = 0;
  for (const std::string& line : lines) {
    read.push_back(ReadLine(line));
    beats = std::max(beats, read.back().beats);
  }
  const float seconds = beats * beat + (loop ? 0 : kEcho);
  if (seconds <= 0 || seconds > 600) Raise("a sound of {} seconds", seconds);

  Tape tape(static_cast<std::size_t>(seconds * kSamples), loop);
  for (const Line& line : read) {
    float at = 0;
    // A shorter line of a loop is played again until the longest one ends.
    do {
      for (const Note& note : line.notes) {
        if (at >= beats) break;
        for (const float pitch : note.pitches) {
          tape.Play(*line.instrument, pitch, line.strength, static_cast<std::size_t>(at * beat * kSamples));
        }
        at += note.beats;
      }
    } while (loop && line.beats > 0 && at < beats);
  }
  return std::move(tape).Finish();
}

}  // namespace platform
