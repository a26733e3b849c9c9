#pragma once

#include <array>
#include <bit>
#include <string>

#include "platform/object/enum.h"
#include "platform/scenes/component.h"

namespace platform {
class Material;
class Sprite;
class Template;
}  // namespace platform

namespace Ostrel {

// The sides of an expansion as the screen shows them; several are a sum.
ENUM(ExpansionBorder, LeftTop = 1, RightTop = 2, RightBottom = 4, LeftBottom = 8);
inline constexpr std::array kExpansionBorders = {ExpansionBorder::LeftTop, ExpansionBorder::RightTop,
                                                 ExpansionBorder::RightBottom, ExpansionBorder::LeftBottom};

constexpr std::size_t IndexOf(ExpansionBorder side) {
  return static_cast<std::size_t>(std::countr_zero(static_cast<unsigned>(side)));
}

// The ground of one expansion: wild until it is bought.
class ExpansionTile final : public platform::Component {
 public:
  INNER_ENUM(ExpansionState, Wild, Clean);
  INNER_ENUM(ExpansionColor, Primary, Secondary, Mixed);
  static void Describe(platform::Description<ExpansionTile>);

  int Id = 0;
  std::string MixId;  // of a set of borders of its own
  ExpansionState State = ExpansionState::Wild;
  ExpansionColor ExpColor = ExpansionColor::Primary;

  void Init(ExpansionColor expansionColor, ExpansionState expansionState, std::string_view location);
  void ChangeState(ExpansionState expansionState, std::string_view location);
  void ApplyChanges(std::string_view loc);
  void AddBorder(ExpansionBorder borderType, std::string_view loc);
  void RemoveBorders();

  // Empty when the content has none.
  static platform::Ptr<platform::Template> GetBorder(std::string_view location, ExpansionColor color,
                                                     ExpansionBorder border, std::string_view mixId);
  static platform::Ptr<platform::Material> GetMaterial(std::string_view location, ExpansionColor color,
                                                       ExpansionState state);

 private:
  std::array<platform::Ref<platform::SceneObject>, 4> border;
};

// Lights up a whole expansion.
class ExpansionSelectedView final : public platform::Component {
 public:
  static void Describe(platform::Description<ExpansionSelectedView>);

 private:
  void OnWake() override;

  platform::Ptr<platform::Sprite> backgroundTexture;
};

}  // namespace Ostrel
