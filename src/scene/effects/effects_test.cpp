/*
 * Runs two scene components through simulated time and checks what they leave behind. The flash
 * test reads the sprite's own material values at chosen moments; the sound test moves a character
 * out of the camera's view and asks which sounds play. Both need time to run before some checks,
 * because start and fixed steps set the state that is checked.
 */
#include "platform/draw/world/camera.h"
#include "platform/scenes/template.h"
#include "platform/sound/sound_items.h"
#include "savedata/document/user_data.h"
#include "scene/effects/play_sound_by_animation.h"
#include "scene/effects/sprite_flash.h"
#include "ui/sound/game_sound_controller.h"
#include "ui/testing.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a sprite flashes once, or pulses until it is told to stop") {
  SceneObject& object = SceneObject::Make();
  auto& sprite = object.Add<SpriteRenderer>();
  const Ptr<Material> shared = New<Material>();
  sprite.SetSharedMaterial(shared);
  auto& flash = object.Add<SpriteFlash>();
  flash.flashColor = Color::Hex(0xFFC23D);
  flash.flashDuration = 1;
  // flashColor is copied to the material in OnStart, so a frame has to pass before the colour can
  // be checked.
  Frame();
  const auto amount = [&] {
    // doctest adds 1 to the magnitude before it applies epsilon, so the tolerance is about 0.05
    // near 0 as well. It covers the frames that do not meet the exact time.
    return doctest::Approx(sprite.OwnValues()->GetNumber("_FlashAmount")).epsilon(0.05);
  };
  CHECK(sprite.OwnValues()->GetColor("_FlashColor") == flash.flashColor);

  flash.FlashLoop(true);
  Run(0.5f);
  // The pulse first falls from 0.5 to 0 within one second, so half of that time leaves 0.25.
  CHECK(0.25f == amount());
  Run(0.5f);
  CHECK(0 == amount());
  Run(0.8f);
  // 0.8 of the way up from 0 to 0.5.
  CHECK(0.4f == amount());
  // Replaces the pulse, and runs up to its first wait at once: the amount is near 1 without
  // another frame.
  flash.Flash();
  CHECK(1 == amount());
  Run(0.5f);
  CHECK(0.5f == amount());
  Run(0.6f);
  CHECK(0 == amount());

  flash.flashDuration = 0;
  flash.FlashLoop(true);
  const float first = sprite.OwnValues()->GetNumber("_FlashAmount");
  Frame();
  // Without a duration each half jumps to its end and waits one frame, so neighbouring frames
  // differ by the whole peak.
  CHECK(std::abs(sprite.OwnValues()->GetNumber("_FlashAmount") - first) == 0.5f);
  flash.FlashLoop(false);
  Frame();
  CHECK(0 == amount());
  CHECK(shared->GetNumber("_FlashAmount") == 0);
}

TEST_CASE_FIXTURE(PopupStage, "a character's movements are heard while the camera sees it") {
  const GivenContent cat("templates/Cat.json", R"({
    "BoxCollider": {},
    "PlaySoundByAnimation": {"sounds": {"Run": {"_Sfx": "xu_mao_paobu_huanxing"}, "Rest": {"_BGM": "TitleBGM"}}}})");
  container->Bind<UserData>();
  container->Bind<GameSoundController>();
  container->Resolve<GameSoundController>();
  const auto& items = SceneObject::Make().Add<SoundItems>();
  SceneObject& eye = SceneObject::Make();
  eye.SetTag("MainCamera");
  eye.Add<Camera>();
  SceneObject& character = Instantiate(*Template::Load("Cat"));
  auto& sounds = *character.Find<PlaySoundByAnimation>();
  const auto hears = [&](std::string_view id) { return items.IsPlaying(id); };

  sounds.TriggerSound("Run");
  // No fixed step has looked for the character yet, so the trigger stays silent.
  CHECK_FALSE(hears("xu_mao_paobu_huanxing"));
  Run(0.1f);
  // A trigger without an entry is ignored.
  sounds.TriggerSound("Jump");
  sounds.TriggerSound("Run");
  CHECK(hears("xu_mao_paobu_huanxing"));
  sounds.PlaySound("Run", false);
  CHECK_FALSE(hears("xu_mao_paobu_huanxing"));
  sounds.TriggerSound("Rest");
  CHECK(hears("TitleBGM"));

  character.SetLocalPosition({100, 0});
  // The new position counts only after a fixed step has checked it against the camera.
  Run(0.1f);
  sounds.TriggerSound("Run");
  CHECK_FALSE(hears("xu_mao_paobu_huanxing"));
}
