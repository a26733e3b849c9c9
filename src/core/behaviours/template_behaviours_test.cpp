/*
 * Puts small scene behaviours on bare objects and templates and checks what they leave behind.
 * Where time matters, Run or Frame lets the world go on between the steps, and queued input takes
 * effect there. The cases about the device make their Services first, then use the behaviours and
 * helpers that read them.
 */
#include "core/behaviours/template_behaviours.h"

#include "core/helpers/device.h"
#include "platform/content/content.h"
#include "platform/device/services.h"
#include "platform/draw/world/camera.h"
#include "platform/draw/world/particles.h"
#include "platform/input/input.h"
#include "platform/loop/world.h"
#include "platform/scenes/pool.h"
#include "platform/scenes/template.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "a rotator turns and comes back") {
  SceneObject& object = SceneObject::Make();
  object.SetLocalAngle(10);
  SimpleRotator& rotator = object.Add<SimpleRotator>();
  rotator.Stop();
  CHECK(object.LocalAngle() == doctest::Approx(10));
  // A second passes while the rotator stands still, and it must not count: the turn checked below
  // begins at 10.
  Run(1);
  rotator.Start();
  Run(0.5f);
  // From 10 to 145 are 135 degrees in half a second, so 270 a second. The epsilon is relative and
  // allows nearly 3 degrees here.
  CHECK(object.LocalAngle() == doctest::Approx(145).epsilon(0.02));
  rotator.Stop();
  // Stop puts back the angle from before the turn, not the one reached.
  CHECK(object.LocalAngle() == doctest::Approx(10));
}

TEST_CASE_FIXTURE(World, "a text gives its words to an object as its name") {
  const GivenContent file("templates/Label.json", R"({"DummyText": {"Text": "Words", "dummyCube": "Cube"},
                                                      "/Words": {"Text": {}}, "/Cube": {}})");
  SceneObject& label = Instantiate(*Template::Load("Label"));
  label.Find<DummyText>()->SetText("North");
  // The child "Words" is still found by its old name, so the new name has gone to the other child,
  // the cube.
  CHECK(label.FindChild("Words")->Find<Text>()->GetText() == "North");
  CHECK(label.FindChild("North"));
}

TEST_CASE_FIXTURE(World, "a camera is dragged and glides on") {
  SceneObject& object = SceneObject::Make();
  Camera& camera = object.Add<Camera>();
  object.Add<SimpleCamera>();
  InputQueue::PressMouse({500, 500});
  Run(0.1f);
  InputQueue::MoveMouse({400, 500});
  Run(0.1f);
  InputQueue::ReleaseMouse({400, 500});
  // The release needs a frame to take effect; only then is the position a fair start for measuring
  // the glide.
  Frame();
  const float dragged = object.Position().x;
  // The pointer went left, from 500 to 400, and the camera goes right, so the picture follows the
  // finger.
  CHECK(dragged > 0);
  Run(0.1f);
  CHECK(object.Position().x > dragged);
  InputQueue::TurnWheel({0, 1});
  Run(1);
  CHECK(camera.Size() > 0);
}

TEST_CASE_FIXTURE(World, "effects leave when they have run through") {
  SceneObject& plain = SceneObject::Make();
  plain.Add<AutoHideEffect>();
  // Without particles there is nothing to wait for, so one frame is enough.
  Frame();
  CHECK_FALSE(plain.IsActive());

  SceneObject& original = SceneObject::Make();
  original.SetActive(false);
  original.Add<Particles>();
  original.Add<LeanPoolDespawnEffect>();
  SceneObject& copy = TakeCopy(original);
  copy.SetActive(true);
  Run(0.3f);
  CHECK(copy.IsActive());
  // Together 0.7 seconds: the effect has to end somewhere between 0.3 and 0.7.
  Run(0.4f);
  CHECK_FALSE(copy.IsActive());
  // The same object comes out again, which shows that it went back to the pool and was not
  // destroyed.
  CHECK(&TakeCopy(original) == &copy);
}

TEST_CASE_FIXTURE(World, "the screen keeps its corners, one finger and the picture of a toggle") {
  const Ptr<Services> services = New<Services>();
  // Set before SafeAreaUtils is added, since the anchors are checked with no frame between. The
  // upper edge is 0.05 + 0.9 = 0.95.
  services->device->safeArea = {0, 0.05f, 1, 0.9f};
  SceneObject& canvas = SceneObject::Make();
  canvas.Add<Canvas>();
  SceneObject& panel = SceneObject::Make("panel", &canvas);
  panel.Add<SafeAreaUtils>();
  CHECK(RectTransform::Of(panel).AnchorMin().y == 0.05f);
  CHECK(RectTransform::Of(panel).AnchorMax().y == doctest::Approx(0.95f));

  panel.Add<MultiTouchDisabled>();
  CHECK_FALSE(Input::IsMultiTouch());
  // Hiding the panel is enough to allow several fingers again; the behaviour need not be removed.
  panel.SetActive(false);
  CHECK(Input::IsMultiTouch());

  Problems problems;
  const Ptr<Template> file = Template::Read(
      R"({"Image": {}, "Toggle": {}, "SwapImageToggle": {"OnSprite": "coin", "OffSprite": "gift"}})",
      "toggle", problems);
  SceneObject& toggle = Instantiate(*file);
  const Image& picture = *toggle.Find<Image>();
  // The toggle has not been touched yet and counts as off.
  CHECK(picture.GetSprite() == Sprite::Load("gift"));
  toggle.Find<Toggle>()->SetOn(true);
  CHECK(picture.GetSprite() == Sprite::Load("coin"));
}

TEST_CASE_FIXTURE(World, "the device shows messages and tells its volume") {
  const Ptr<Services> services = New<Services>();
  const DateTime noon = DateTime(2024, 1, 31, 12, 0, 0, DateKind::Utc);
  AndroidNotificationServices::Instance->ScheduleLocalNotification({noon, "Your bread is ready"});
  // REQUIRE ends the case here if the list is empty, because the next line reads its first entry.
  REQUIRE(services->notifications->All().size() == 1);
  CHECK(services->notifications->All()[0].time.ToUtc() == noon);
  AndroidNotificationServices::Instance->CancelAllLocalNotifications();
  CHECK(services->notifications->All().empty());
  CHECK(AndroidHelper::GetPackageName() == services->device->packageId);

  float volume = 0;
  SystemSoundController& sound = SceneObject::Make().Add<SystemSoundController>();
  sound.OnSystemVolumeChanged.Add(sound, [&](float now) { volume = now; });
  sound.VolumeChanged("0.75");
  // 0.75 has an exact binary form, so it can be compared without a tolerance.
  CHECK(volume == 0.75f);
  CHECK_THROWS(sound.VolumeChanged("loud"));
}
