#pragma once

#include "platform/draw/sprite.h"

namespace platform {

// Pictures by name: a file below content/pictures, else a line there that says what is shown, else a coloured
// card with the name on it. A colour glyph is a name too: it comes as a sticker.
//
// Names may stand with their folder; when that has no picture of the name, the last part alone counts.
bool HasPicture(std::string_view name);
Ptr<Sprite> FindPicture(std::string_view name);    // none where HasPicture says no
Ptr<Sprite> PictureOrCard(std::string_view name);  // Sprite::Load is the same
bool IsCard(const Sprite& sprite);
// Another thread decodes its file for the first who asks: a large one would hold up that frame.
void PreparePicture(std::string_view name);
// They stay in memory, for the next one who asks. Lets go of those that nobody else holds.
void ReleaseUnusedPictures();

// A sheet of equal parts that share one texture: from the upper left one, row by row. Their pivots lie in
// their middles. None where there is no such picture.
std::vector<Ptr<Sprite>> PartsOfPicture(std::string_view name, int across, int down);

// Pictures that are asked for together, by the name of their atlas.
class SpriteAtlas final : public Counted {
 public:
  explicit SpriteAtlas(std::string_view name) : name_(name) {}
  static Ptr<SpriteAtlas> Load(std::string_view name) { return New<SpriteAtlas>(name); }

  const std::string& Name() const { return name_; }
  // With its bare name. One that is missing comes as a card.
  Ptr<Sprite> GetSprite(std::string_view name) const;

 private:
  std::string name_;
};

}  // namespace platform
