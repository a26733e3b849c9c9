/*
 * Finds or makes the clip for a path and shares it among all who ask. Load looks at the clips
 * already loaded, then at samples prepared on another thread, then at a sound file, and last at a
 * recipe. Prepare is optional and helps only sounds that come from a recipe: it starts the work
 * early, and Load collects the result. The tables are never destroyed, so they stay valid for
 * threads and clips until the end.
 */
#include "platform/sound/sound_clip.h"

#include <algorithm>
#include <future>
#include <map>
#include <optional>
#include <set>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/object/errors.h"
#include "platform/sound/sound_device.h"
#include "platform/sound/sound_recipe.h"

namespace platform {

namespace {

using Recipes = std::map<std::string, SoundRecipe, std::less<>>;

const Recipes& AllRecipes() {
  static const auto& recipes = *new Recipes([] {
    const auto text = ReadContent("sounds.json");
    return text ? FromJson<Recipes>(*text, {.anyCase = false, .file = "sounds.json"}) : Recipes();
  }());
  return recipes;
}

const SoundRecipe* FindRecipe(std::string_view path) {
  // Recipes go by the last part of the path: "ui/click" finds "click". Without a slash, npos + 1
  // wraps to 0 and the whole path is the name.
  const auto found = AllRecipes().find(path.substr(path.rfind('/') + 1));
  return found == AllRecipes().end() ? nullptr : &found->second;
}

std::optional<std::string> ReadFile(std::string_view path) {
  for (const std::string_view ending : {"ogg", "wav"}) {
    if (auto file = ReadContent(Format("sounds/{}.{}", path, ending))) return file;
  }
  return {};
}

using Samples = std::vector<std::int16_t>;

// The same for both ears.
Samples ForBothEars(const std::vector<float>& samples) {
  Samples both;
  both.reserve(samples.size() * 2);
  for (const float sample : samples) {
    // Clamped first, since a value beyond 1 would not fit into 16 bits: 1.5 becomes 32767, and 0.5
    // becomes 16383.
    const auto level = static_cast<std::int16_t>(std::clamp(sample, -1.0f, 1.0f) * 32767);
    both.push_back(level);
    both.push_back(level);
  }
  return both;
}

Ptr<SoundClip> MakeClip(std::string name, Samples both) {
  // The length has to be taken before the samples are moved away. Two values make one moment,
  // hence the half.
  const float length = static_cast<float>(both.size()) / 2 / SoundClip::kSamplesPerSecond;
  return New<SoundClip>(std::move(name), internal::MakeSound(std::move(both)), length);
}

// What other threads are writing, or have written.
auto& Prepared() {
  static auto& prepared = *new std::map<std::string, std::future<Samples>, std::less<>>;
  return prepared;
}

Ptr<SoundClip> Decode(std::string_view path) {
  if (const auto prepared = Prepared().find(path); prepared != Prepared().end()) {
    // The entry leaves the table because a future gives its result only once. get() waits if the
    // thread is still writing.
    auto written = Prepared().extract(prepared);
    return MakeClip(std::string(path), written.mapped().get());
  }
  // A file wins over a recipe of the same name. If it cannot be decoded, the result is null and
  // the recipe is not tried.
  if (const auto file = ReadFile(path)) {
    void* const data = internal::DecodeSound(*file);
    return data ? New<SoundClip>(std::string(path), data, internal::SoundLength(data)) : nullptr;
  }
  const SoundRecipe* recipe = FindRecipe(path);
  return recipe ? SoundClip::Make(std::string(path), recipe->Samples()) : nullptr;
}

auto& Loaded() {
  static auto& loaded = *new std::map<std::string, Ref<SoundClip>, std::less<>>;
  return loaded;
}

Ref<SoundClip> FindLoaded(std::string_view path) {
  const auto known = Loaded().find(path);
  return known == Loaded().end() ? nullptr : known->second;
}

void ReportMissing(std::string_view path) {
  static auto& reported = *new std::set<std::string, std::less<>>;
  // Warns once for each path, however often it is asked for.
  if (reported.emplace(path).second) LogWarning("there is no sound \"{}\"", path);
}

}  // namespace

Ptr<SoundClip> SoundClip::Load(std::string_view path) {
  constexpr float kShort = 3;  // seconds: effects stay in memory, music goes when nobody plays it
  static auto& kept = *new std::vector<Ptr<SoundClip>>;
  if (const Ref<SoundClip> known = FindLoaded(path)) return known;
  const Ptr<SoundClip> clip = MakeForGood([path] { return Decode(path); });
  if (!clip) {
    ReportMissing(path);
    return {};
  }
  // Assigned, not emplaced: the path may still have an entry whose clip is gone.
  Loaded()[std::string(path)] = clip;
  if (clip->Length() < kShort) kept.push_back(clip);
  return clip;
}

bool SoundClip::Exists(std::string_view path) { return FindRecipe(path) || ReadFile(path); }

Ptr<SoundClip> SoundClip::Make(std::string name, const std::vector<float>& samples) {
  return MakeClip(std::move(name), ForBothEars(samples));
}

void SoundClip::Prepare(std::string_view path) {
  const SoundRecipe* recipe = FindRecipe(path);
  // Nothing to do without a recipe, when the clip is there or on its way, or when a file would
  // win. The file is looked for last, as that reads it.
  if (!recipe || FindLoaded(path) || Prepared().contains(path) || ReadFile(path)) return;
  // The future must be stored: dropped here, it would wait for the thread. The thread uses only
  // the recipe, which stays in place, and never touches the tables.
  Prepared().emplace(path,
                     std::async(std::launch::async, [recipe] { return ForBothEars(recipe->Samples()); }));
}

// The clip owns its sound data, whether decoded or made from samples.
SoundClip::~SoundClip() { internal::ReleaseSound(data_); }

}  // namespace platform
