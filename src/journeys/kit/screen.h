#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/scene_object.h"

// The screen as the player's eyes have it. Places are pixels from the lower left corner.
namespace Journeys {

// Also where it is cut off, or lies outside the window. On the map: around all that is drawn of it.
platform::Rect AreaOf(platform::SceneObject& object);
// What masks and the window leave of it. None when it is hidden or faded out.
std::optional<platform::Rect> VisibleAreaOf(platform::SceneObject& object);
// Where a finger meets it. None when it is hidden or covered.
std::optional<platform::Vector2> PlaceToTouch(platform::SceneObject& object);

// What is shown, wherever it has been scrolled to. Texts that are just these words come before those that
// contain them.
std::vector<platform::Ref<platform::SceneObject>> ShownWithWords(std::string_view words);
// By the end of their path: "Content/Buy".
std::vector<platform::Ref<platform::SceneObject>> ShownWithName(std::string_view path);

// The paths of the buttons that can be reached, which tell one screen from another.
std::vector<std::string> ReachableButtons();
// All words and buttons, for the report of a failure.
std::string DescribeScreen();
// Those controls of a window that the screen does not hold, and where they lie. Lists may hide theirs.
std::vector<std::string> ControlsOutside(const platform::SceneObject& root);
// What no player should see: keys, cut texts, stand-in pictures, blank buttons, controls over the edge,
// prices in money that is not taken.
std::vector<std::string> Blemishes();

}  // namespace Journeys
