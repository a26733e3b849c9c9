#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/motion/tweens/tween.h"
#include "platform/object/enum.h"
#include "platform/scenes/component.h"
#include "platform/stream/event.h"

namespace platform {

class Material;
class Sprite;

// Pictures in a row: content/films/worker.json reads {"pictures": ["worker_1", "worker_2"], "rate": 12}.
class Film final : public Counted {
 public:
  static void Describe(Description<Film>);
  static Ptr<Film> Load(std::string_view name);  // empty when there is no such file

  int Length() const { return static_cast<int>(pictures.size()); }
  float Rate() const { return rate; }  // pictures a second
  Ptr<Sprite> Picture(int index) const;
  bool IsMirrored() const { return mirror; }

 private:
  std::vector<std::string> pictures;
  float rate = 12;
  bool mirror = false;  // drawn from sheets without a second picture for their transparency
};

// Shows a film in the image or the sprite renderer beside it. It stands still while its object is switched
// off.
class FilmPlayer final : public Component {
 public:
  static void Describe(Description<FilmPlayer>);

  const Ptr<Film>& GetFilm() const { return film; }
  void SetFilm(Ptr<Film> value);  // and begins with its first picture
  // Shows these in place of the pictures that the film names, one for each.
  void SetMaterials(const std::vector<Ptr<Material>>& materials);
  void Play();  // from where it stands; a finished one from its beginning
  void Pause();
  void GoToAndPlay(int picture);
  bool IsPlaying() const { return run_.IsPlaying(); }
  int Shown() const { return shown_; }
  bool Loops() const { return loop; }
  void SetLoop(bool value);  // from the next start on

  // Calls it at the next end, of a round or of the film, and then never again.
  template <class Owner, class F>
  void WhenCompleted(Owner&& owner, F f) {
    completed_->event.Add(owner, std::move(f));
  }

 private:
  struct Completion : Counted {
    Event<> event;
  };

  void OnEnable() override;
  void OnDisable() override;
  void Start(int picture);
  void Show(float place);
  void Complete();

  Ptr<Film> film;
  bool loop = true, playOnEnable = true;

  Ptr<Sprite> PictureAt(int index) const;

  std::vector<Ptr<Sprite>> own_;
  Tween run_;
  int shown_ = -1;
  Ptr<Completion> completed_ = New<Completion>();
};

}  // namespace platform
