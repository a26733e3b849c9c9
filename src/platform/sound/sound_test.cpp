/*
 * Checks how long sounds last, what becomes of them when the device goes, how mixes change, and
 * what recipes give. Most cases let a World run for some seconds and then ask what is still
 * playing, so silent clips of a known length are enough. Some need entries of the game's content,
 * such as "QuestSuccess" and "evening".
 */
#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/loop/world.h"
#include "platform/object/errors.h"
#include "platform/sound/audio_source.h"
#include "platform/sound/mixer.h"
#include "platform/sound/sound_device.h"
#include "platform/sound/sound_items.h"
#include "platform/sound/sound_recipe.h"

using namespace platform;

namespace {

// The samples start as zeros, and their number alone sets the length: 0.5 seconds are 22050 of
// them.
Ptr<SoundClip> Silence(float seconds) {
  return SoundClip::Make(
      "silence", std::vector<float>(static_cast<std::size_t>(seconds * SoundClip::kSamplesPerSecond)));
}

struct Hall : World {
  SceneObject& object = SceneObject::Make("horn");
  // Must stand after object, since members are made in the order in which they are declared.
  AudioSource& source = object.Add<AudioSource>();
};

}  // namespace

TEST_CASE_FIXTURE(Hall, "a source plays as long as its sounds last") {
  // Both sound at the same time: after 0.8 seconds only the longer one is left, after 1.1 neither.
  source.PlayOnce(*Silence(0.5f));
  source.PlayOnce(*Silence(1));
  CHECK(source.IsPlaying());
  Run(0.8f);
  CHECK(source.IsPlaying());
  Run(0.3f);
  CHECK_FALSE(source.IsPlaying());

  SUBCASE("one played once repeats when the source is set to loop right afterwards") {
    source.PlayOnce(*Silence(0.5f));
    source.SetLoop(true);
    Run(3.2f);
    CHECK(source.IsPlaying());
    // Rounds of 0.5 seconds end at 3.0 and 3.5. Switched off at 3.2, the loop still finishes its
    // round: it plays at 3.4 and is over at 3.6.
    source.SetLoop(false);
    Run(0.2f);
    CHECK(source.IsPlaying());
    Run(0.2f);
    CHECK_FALSE(source.IsPlaying());
  }
  SUBCASE("muted, it goes on") {
    source.SetMuted(true);
    source.PlayOnce(*Silence(0.5f));
    Run(0.3f);
    CHECK(source.IsPlaying());
  }
}

TEST_CASE_FIXTURE(Hall, "an object that is switched off is silent, and plays anew when it is back") {
  FromJson(R"({"playOnEnable": true, "loop": true})", source);
  source.SetClip(Silence(1));
  object.SetActive(false);
  // Far longer than the test runs, so that it cannot be silent merely because the clip is over.
  source.PlayOnce(*Silence(9));
  CHECK_FALSE(source.IsPlaying());
  // Nothing calls Play here; it is playOnEnable that starts the clip.
  object.SetActive(true);
  CHECK(source.IsPlaying());
  object.SetActive(false);
  Frame();
  CHECK_FALSE(source.IsPlaying());
}

TEST_CASE_FIXTURE(Hall, "music goes on when its loudspeaker has gone and another is there") {
  source.SetClip(Silence(3));
  source.SetLoop(true);
  source.Play();
  SceneObject::Make("bell").Add<AudioSource>().PlayOnce(*Silence(2));
  Frame();
  // Mix_Playing(-1) counts the channels in use, here the music and the bell.
  REQUIRE(Mix_Playing(-1) == 2);
  SDL_Event event{};
  // NoteLoss passes over recording devices and the number 0, so the event needs another number to
  // count as a loss.
  event.adevice = {.type = SDL_AUDIODEVICEREMOVED, .which = 2};
  // SDL calls the event watch while the event is being pushed, so the loss is known before the
  // next frame looks for a device.
  SDL_PushEvent(&event);
  Frame();
  // Opening the device again ends both channels. Only the looping voice gets a new one, though the
  // bell's two seconds are not over.
  CHECK(Mix_Playing(-1) == 1);
  source.Stop();
  Frame();
  CHECK(Mix_Playing(-1) == 0);
}

TEST_CASE("what is too loud together is pressed, not cut off") {
  using platform::internal::Raised;
  // Twice 1000 is far below 0.7 * 32768, about 22938, from where on samples are pressed.
  CHECK(Raised(1000) == 2000);
  CHECK(Raised(-1000) == -2000);
  // The sum of -65536 is 42598.4 above that limit. The 9830.4 of room left take up 7987.2 of it,
  // which gives -30924.
  int last = Raised(-32768);
  CHECK(last > -32768);
  // Near the ends a step of 100 raises the result by only about 7, so neighbouring samples may
  // well come out equal.
  for (int mixed = -32700; mixed <= 32700; mixed += 100) {
    const int raised = Raised(static_cast<std::int16_t>(mixed));
    CHECK(raised > last);  // no two are equally loud
    last = raised;
  }
  CHECK(last < 32767);
}

TEST_CASE_FIXTURE(World, "a mix changes from where it is, and parameters come on top") {
  const auto mixer = New<Mixer>();
  FromJson(R"({"parameters": {"Near": "ambientNear"},
               "snapshots": {"Game": {}, "Silence": {"Near": -80, "Music": -80}}, "start": "Game"})",
           *mixer);
  CHECK(mixer->Gain("Near") == 1);
  mixer->ChangeTo("Silence", 1);
  Run(0.5f);
  // Halfway the gain is 0.5, so the gain itself moves evenly. Decibels moving evenly would stand
  // at -40, a gain of 0.01.
  CHECK(mixer->Gain("Near") == doctest::Approx(0.5f));
  CHECK(mixer->Gain("Effects") == 1);
  mixer->ChangeTo("Game", 1);
  Run(0.5f);
  // The way back starts at the 0.5 reached so far, and half of the way from there to 1 is 0.75.
  CHECK(mixer->Gain("Near") == doctest::Approx(0.75f));
  mixer->SetParameter("ambientNear", -20);
  Run(1);
  // -20 decibels are a gain of 10^(-20/20) = 0.1, on top of the 1 of "Game".
  CHECK(mixer->Gain("Near") == doctest::Approx(0.1f));
  CHECK(mixer->Gain("Music") == 1);
  mixer->ChangeTo("Nowhere", 1);
  // An unknown snapshot leaves the present one in place.
  CHECK(mixer->Snapshot() == "Game");
}

TEST_CASE_FIXTURE(World, "sound items") {
  auto& items = SceneObject::Make().Add<SoundItems>();
  CHECK(SoundItems::Instance() == &items);
  CHECK_FALSE(items.Has("no such sound"));
  items.Play("no such sound");
  items.Play("no such sound");
  CHECK_FALSE(items.IsPlaying("no such sound"));

  REQUIRE(items.Has("QuestSuccess"));
  CHECK_FALSE(items.Has("questsuccess"));
  items.Play("QuestSuccess");
  items.Play("QuestSuccess");
  Run(0.1f);
  CHECK(items.IsPlaying("QuestSuccess"));
  // Has to end both soundings, and at once: no frame runs before the check.
  items.Stop("QuestSuccess");
  CHECK_FALSE(items.IsPlaying("QuestSuccess"));
}

TEST_CASE("recipes") {
  SoundRecipe recipe{.beat = 0.1f, .lines = {"bell A4 - A4+C#5:2", "brush*0.5 C4"}};
  const std::vector<float> samples = recipe.Samples();
  // The longer line counts: 1 + 1 + 2 beats of 0.1 seconds and 0.4 of echo are 0.8 seconds, times
  // 44100.
  CHECK(samples.size() == 35280);  // four beats and the echo
  CHECK(*std::ranges::max_element(samples) > 0.2f);
  CHECK(*std::ranges::max_element(samples) <= 1);

  // One mistake each: an unknown instrument, a letter beyond G, a missing octave, and beats and a
  // strength that are no numbers.
  for (const char* line : {"trumpet A4", "bell H4", "bell A", "bell A4:x", "bell*x A4"}) {
    CAPTURE(line);
    recipe.lines = {line};
    CHECK_THROWS_AS(recipe.Samples(), Error);
  }
}

TEST_CASE("every sound item has a clip, and every recipe can be played") {
  const auto items = FromJson<std::map<std::string, SoundItem>>(*ReadContent("sound_items.json"));
  for (const auto& [id, item] : items) {
    CAPTURE(id);
    for (const std::string& clip : item.clips) CHECK(SoundClip::Exists(clip));
  }
  // Each recipe is taken as a copy, so its beat can be changed. A line that cannot be read raises
  // in Samples and fails the test.
  for (auto [name, recipe] : FromJson<std::map<std::string, SoundRecipe>>(*ReadContent("sounds.json"))) {
    CAPTURE(name);
    recipe.beat = 0.01f;  // nobody listens
    CHECK_FALSE(recipe.Samples().empty());
  }
}

TEST_CASE_FIXTURE(World, "a sound that another thread has written is the one that is loaded") {
  SoundClip::Prepare("evening");
  // Asking twice, or for a name that does not exist, must not disturb the Load that follows.
  SoundClip::Prepare("evening");
  SoundClip::Prepare("no such sound");
  const Ptr<SoundClip> clip = SoundClip::Load("evening");
  REQUIRE(clip);
  const float length = clip->Length();
  const auto recipes = FromJson<std::map<std::string, SoundRecipe>>(*ReadContent("sounds.json"));
  // Writes the recipe once more to count its samples; divided by 44100 they give the seconds
  // expected.
  CHECK(length == doctest::Approx(static_cast<float>(recipes.at("evening").Samples().size()) / 44100));
}
