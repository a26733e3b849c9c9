/*
 * Holds pairs of values for the selected and unselected state, with the entries and the group that
 * apply them to images and texts. Templates fill the fields; a caller runs Execute on the group,
 * which passes the state on to its entries.
 */
#pragma once

#include <optional>
#include <vector>

#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"

// Two looks for what can be selected, written in templates.
namespace Vestra {

template <class T>
struct Switched {
  static void Describe(platform::Description<Switched>);
  // The reference points into this pair and must not outlive it.
  const T& For(bool isSelected) const { return isSelected ? Select : Unselect; }

  // A side that the template leaves out keeps its default, for example 0 for an int.
  T Select{}, Unselect{};
};
using SwitchColor = Switched<platform::Color>;
using SwitchSprite = Switched<platform::Ptr<platform::Sprite>>;
using SwitchVector2 = Switched<platform::Vector2>;
using SwitchInt = Switched<int>;

struct SwitchImage {
  static void Describe(platform::Description<SwitchImage>);
  void RestButton();  // it keeps one look
  void Execute(bool isSelected) const;

  platform::Ref<platform::Image> Image;
  // Each flag guards the pair of the same name; while it is false, Execute leaves that property
  // alone.
  bool NeedImageSprite = false, NeedImageColor = false, NeedImageSize = false, NeedImagePosition = false;
  SwitchSprite ImageSprite;
  SwitchColor ImageColor;
  SwitchVector2 ImageSize, ImagePosition;
};

struct SwitchText {
  static void Describe(platform::Description<SwitchText>);
  void RestButton();
  void Execute(bool isSelected) const;

  platform::Ref<platform::Text> Text;
  bool NeedTextColor = false, NeedTextOutline = false, NeedTextSize = false, NeedTextPosition = false;
  SwitchColor TextColor, TextOutline;
  SwitchInt TextSize;
  SwitchVector2 TextPosition;
};

// Pictures and texts that change together.
class UISelect_SwitchGroup final : public platform::Component {
 public:
  static void Describe(platform::Description<UISelect_SwitchGroup>);

  void Execute(std::optional<bool> isSelected);  // none: its pictures are hidden
  // Execute doesn't touch it; SelectTeam activates it for a locked tab.
  platform::Ref<platform::SceneObject> lockObject;

 private:
  std::vector<SwitchImage> images;
  std::vector<SwitchText> texts;
};

}  // namespace Vestra
