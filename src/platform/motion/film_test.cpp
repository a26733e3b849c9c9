/*
 * Plays a film of four pictures, one second long, in a loop, through a switched-off object and as
 * a single run.
 */
#include "platform/motion/film.h"

#include "platform/data/json.h"
#include "platform/loop/world.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a film shows its pictures in time and tells each listener once that it is over") {
  const auto film = New<Film>();
  FromJson(R"({"pictures": ["a", "b", "c", "d"], "rate": 4})", *film);
  auto& object = SceneObject::Make();
  auto& player = object.Add<FilmPlayer>();
  player.SetFilm(film);
  player.Play();
  int ends = 0;
  player.WhenCompleted(player, [&ends] { ++ends; });
  Frame(0.25f);
  CHECK(player.Shown() == 1);
  Frame(0.75f);
  CHECK(player.Shown() == 0);
  // The time reaches 2.5 s and passes a second end, but the listener was dropped at the first.
  Frame(1.5f);
  CHECK(player.Shown() == 2);
  CHECK(ends == 1);

  object.SetActive(false);
  Frame(0.25f);
  CHECK(player.Shown() == 2);
  object.SetActive(true);

  player.SetLoop(false);
  // Enters at 0.75 s, so the next 0.3 s pass the end.
  player.GoToAndPlay(3);
  CHECK(player.Shown() == 3);
  Frame(0.3f);
  CHECK_FALSE(player.IsPlaying());
  CHECK(player.Shown() == 3);
}
