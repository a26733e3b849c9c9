#pragma once

#include <optional>
#include <string>
#include <string_view>

// The templates of the map whose names end in "_pref" need no files. That of a model is made from the picture
// of its name, or from the one without the direction: "bakery_sw_frame2_pref" is "bakery_frame2", mirrored.
// That of an animation is made from its row in content/settings/entity_films.json.
namespace Ostrel::ModelTemplates {

// Whether the name is that of such a template, of its pictures ("_tex") or of its click area ("_path").
bool IsModelName(std::string_view name);
bool Exists(std::string_view name);
std::optional<std::string> Write(std::string_view name);

}  // namespace Ostrel::ModelTemplates
