#pragma once

#include <string_view>

namespace Ostrel {

// The shaders that draw the pictures of the map.
class ShadersController {
 public:
  static constexpr std::string_view ETC1_ALPHA_SHADER = "Custom/ETC1AlphaShader";
  static constexpr std::string_view ETC1_ALPHA_SHADER_MIRROR = "Custom/ETC1AlphaShaderMirror";
  static constexpr std::string_view ETC1_ALPHA_SHADER_MIRROR_W = "Custom/ETC1AlphaShaderMirrorW";
  static constexpr std::string_view ETC1_ALPHA_SHADER_GAF = "Custom/ETC1AlphaShaderGAF";
  static constexpr std::string_view ETC1_ALPHA_SHADER_GAF_MIRROR = "Custom/ETC1AlphaShaderGAFMirror";
  static constexpr std::string_view Sprite_3D = "Unlit/Sprite3D";

  // The one of that name; empty when it is none of these.
  static std::string_view GetShader(std::string_view name) {
    for (const std::string_view known :
         {ETC1_ALPHA_SHADER, ETC1_ALPHA_SHADER_MIRROR, ETC1_ALPHA_SHADER_MIRROR_W, ETC1_ALPHA_SHADER_GAF,
          ETC1_ALPHA_SHADER_GAF_MIRROR, Sprite_3D}) {
      if (name == known) return known;
    }
    return {};
  }
};

}  // namespace Ostrel
