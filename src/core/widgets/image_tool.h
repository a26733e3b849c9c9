#pragma once

#include "platform/ui/graphics/image.h"

namespace Vestra::ImageTool {

// At the end of the frame, when the layout around it stands: the sprite comes at its own size and stands on
// its pivot, or smaller when the parent is too low for it.
void FitInParent(platform::Image& image, platform::Ptr<platform::Sprite> sprite);

// The same now.
void ShowFitted(platform::Image& image, const platform::Ptr<platform::Sprite>& sprite);
// The point that the sprite stands on comes to the middle between the anchors.
void StandOnPivot(platform::Image& image);

}  // namespace Vestra::ImageTool
