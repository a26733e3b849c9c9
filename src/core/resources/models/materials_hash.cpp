/*
 * Makes each material at the first request for its name and returns that same one afterwards,
 * whatever mirror and shader later calls pass.
 */
#include "core/resources/models/materials_hash.h"

#include "city/hud/effects/shaders_controller.h"

namespace Ostrel {

using namespace platform;

Material& MaterialsHash::GetMaterial(std::string_view name, bool mirror, std::string_view shaderName) {
  if (const auto found = materials.find(name); found != materials.end()) return *found->second;
  std::string_view shader = ShadersController::GetShader(shaderName);
  if (shader.empty()) {
    shader = mirror ? ShadersController::ETC1_ALPHA_SHADER_MIRROR : ShadersController::ETC1_ALPHA_SHADER;
  }
  // No entry is ever removed, so the reference holds as long as this object lives.
  return *materials.emplace(name, New<Material>(shader)).first->second;
}

}  // namespace Ostrel
