#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/object/math.h"

namespace platform {
class Camera;
class Material;
class Mesh;
class Renderer;
class Texture;
template <class T>
class Ptr;
}  // namespace platform

namespace Vestra {

namespace Extensions {
// "#FF6464" or "FF6464"; clear when it is neither.
platform::Color HexToColor(std::string strings);
}  // namespace Extensions

namespace MaterialExt {
// False, and nothing changes, when its shader has no such texture.
bool TrySetTexture(platform::Material& material, std::string_view name,
                   platform::Ptr<platform::Texture> value);
bool TryGetTexture(const platform::Material& material, std::string_view name,
                   platform::Ptr<platform::Texture>& value);
}  // namespace MaterialExt

}  // namespace Vestra

namespace Ostrel::Utils {

inline platform::Color SetAlphaColor(const platform::Color& color, float a) { return color.WithAlpha(a); }

// The renderer gets a material that no other one shares: a copy, or a fresh one with only these textures
// beside the main one.
void UpdateShader(platform::Renderer& mr);
void UpdateShader(platform::Renderer& mr, const std::vector<std::string>& textures);

// Covers what the camera shows.
platform::Ptr<platform::Mesh> MakeFullScreenMesh(const platform::Camera& cam);

}  // namespace Ostrel::Utils
