/*
 * Turns a text id into sounding voices and remembers them by that id, so that they can be asked
 * about or stopped later. Play draws one clip of the item by chance and gives the new voice the
 * item's gain, loop and group. An id without an item is taken as the name of a clip. OnWake makes
 * the component the shared instance and reads its list.
 */
#include "platform/sound/sound_items.h"

#include <algorithm>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace platform {

DESCRIBE(SoundItem) { FIELDS(clips, gain, loop, group); }
DESCRIBE(SoundItems) {
  BASE(Component);
  FIELDS(items);
}

namespace {

Ref<SoundItems>& Present() {
  static auto& present = *new Ref<SoundItems>;
  return present;
}

}  // namespace

Ref<SoundItems> SoundItems::Instance() { return Present(); }

void SoundItems::OnWake() {
  Present() = *this;
  if (const auto text = ReadContent("sound_items.json")) {
    FromJson(*text, items, {.anyCase = false, .file = "sound_items.json"});
  }
}

void SoundItems::OnDestroy() {
  // The list of all voices holds them too, so without this a looping one would sound on after the
  // component is gone.
  for (const Playing& playing : playing_) playing.voice->Stop();
}

bool SoundItems::Has(std::string_view id) const { return items.contains(id) || SoundClip::Exists(id); }

void SoundItems::Prepare(std::string_view id) const {
  const auto known = items.find(id);
  if (known == items.end()) return;
  for (const std::string& clip : known->second.clips) SoundClip::Prepare(clip);
}

void SoundItems::Play(std::string_view id) {
  const auto known = items.find(id);
  // A copy in either case, which lives to the end of the method: name below may point into its
  // clips.
  const SoundItem& item = known == items.end() ? SoundItem() : known->second;
  const int count = static_cast<int>(item.clips.size());
  const auto name =
      count == 0 ? id : std::string_view(item.clips[static_cast<std::size_t>(RandomInt(0, count))]);
  const Ptr<SoundClip> clip = SoundClip::Load(name);
  if (!clip) return;
  const auto voice = Voice::Play(*clip);
  // The voice first sounds at the end of the frame, so what is set here still counts from its
  // beginning.
  voice->gain = item.gain;
  voice->loop = item.loop;
  voice->group = item.group;
  // Voices that have ended are dropped only here, so the list may hold some meanwhile; IsPlaying
  // therefore asks the voice as well.
  std::erase_if(playing_, [](const Playing& playing) { return !playing.voice->IsPlaying(); });
  playing_.push_back({std::string(id), voice});
}

bool SoundItems::IsPlaying(std::string_view id) const {
  return std::ranges::any_of(
      playing_, [&](const Playing& playing) { return playing.id == id && playing.voice->IsPlaying(); });
}

void SoundItems::Stop(std::string_view id) {
  for (const Playing& playing : playing_) {
    if (playing.id == id) playing.voice->Stop();
  }
}

}  // namespace platform
