#pragma once

#include <optional>
#include <string_view>

#include "platform/draw/bitmap.h"

namespace platform {

// A picture that a server has sent: PNG or JPEG, at most as wide and high as this. Its size is read before
// anything is decoded, since a few bytes can unfold to gigabytes. Nothing for all others.
inline constexpr int largestDownloadedPicture = 2048;
std::optional<Bitmap> DecodeDownloaded(std::string_view bytes);

}  // namespace platform
