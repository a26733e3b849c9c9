/*
 * Reads films from JSON content and plays them as a tween over picture numbers. Starting a player
 * replaces its tween, whose steps hand a place to Show, and Show sets a sprite only when the
 * picture number changes. It compares with shown_, so code that swaps the pictures behind the
 * numbers has to put shown_ back to -1.
 */
#include "platform/motion/film.h"

#include <algorithm>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/draw/world/renderer.h"
#include "platform/object/described.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/graphics/image.h"

namespace platform {

DESCRIBE(Film) { FIELDS(pictures, rate, mirror); }
DESCRIBE(FilmPlayer) {
  BASE(Component);
  FIELDS(film, loop, playOnEnable);
  OPERATIONS(Play, Pause);
}

Ptr<Film> Film::Load(std::string_view name) {
  const std::string file = Format("films/{}.json", name);
  const auto text = ReadContent(file);
  if (!text) return {};
  const auto film = New<Film>();
  FromJson(*text, *film, {.anyCase = false, .file = file});
  return film;
}

Ptr<Sprite> Film::Picture(int index) const {
  return Sprite::Load(pictures.at(static_cast<std::size_t>(index)));
}

void FilmPlayer::OnEnable() {
  if (run_.IsActive() || playOnEnable) Play();
}

void FilmPlayer::OnDisable() { Pause(); }

void FilmPlayer::SetFilm(Ptr<Film> value) {
  const bool wasPlaying = IsPlaying();
  run_.Kill();
  film = std::move(value);
  own_.clear();
  shown_ = -1;
  Start(0);
  if (!wasPlaying) Pause();
}

void FilmPlayer::SetMaterials(const std::vector<Ptr<Material>>& materials) {
  own_.clear();
  for (const Ptr<Material>& material : materials) own_.push_back(New<Sprite>(material->ShownTexture()));
  // The same number now stands for another sprite; without the -1, Show would return early and
  // leave the old one.
  if (shown_ >= 0) Show(static_cast<float>(std::exchange(shown_, -1)));
}

Ptr<Sprite> FilmPlayer::PictureAt(int index) const {
  const auto place = static_cast<std::size_t>(index);
  // Own sprites may be fewer than the pictures of the film, which supplies the rest.
  return place < own_.size() ? own_[place] : film->Picture(index);
}

void FilmPlayer::SetLoop(bool value) { loop = value; }

void FilmPlayer::Play() {
  if (run_.IsActive()) return run_.Play();
  Start(0);
}

void FilmPlayer::Pause() { run_.Pause(); }
void FilmPlayer::GoToAndPlay(int picture) { Start(picture); }

void FilmPlayer::Start(int picture) {
  run_.Kill();
  if (!film || film->Length() == 0) return;
  const auto length = static_cast<float>(film->Length());
  // The place runs up to the length, not to the last index, so that the last picture gets its full
  // time too: 4 pictures at 4 a second take 1 second.
  run_ = Animate(this, 0.0f, length, length / film->Rate(), [this](float place) { Show(place); })
             .Eased(Ease::Linear)
             .Repeated(loop ? kEndless : 1)
             .OnWayEnded(this, &FilmPlayer::Complete);
  // Enters the run at the start of the picture: number 3 at 4 a second lies at 0.75 s.
  run_.GetMovement()->MoveTo(static_cast<float>(std::clamp(picture, 0, film->Length() - 1)) / film->Rate());
}

void FilmPlayer::Show(float place) {
  // The small addition turns 0.9999 into picture 1, and the minimum keeps the end of a way, where
  // the place equals the length, on the last picture.
  const int picture = std::min(static_cast<int>(place + 1e-3f), film->Length() - 1);
  if (picture == shown_) return;
  shown_ = picture;
  if (const auto image = Object().Find<Image>()) image->SetSprite(PictureAt(picture));
  if (const auto renderer = Object().Find<SpriteRenderer>()) renderer->SetSprite(PictureAt(picture));
}

// A handler often asks again for the next end.
void FilmPlayer::Complete() { std::exchange(completed_, New<Completion>())->event.RaiseFenced(); }

}  // namespace platform
