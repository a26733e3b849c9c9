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

}  // namespace platform
