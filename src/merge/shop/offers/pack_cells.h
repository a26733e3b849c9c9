#pragma once

#include <optional>

#include "platform/object/enum.h"
#include "platform/scenes/scene_object.h"

namespace platform {
class Image;
class Sprite;
class Text;
}  // namespace platform

namespace Vestra {

struct BaseShopData;

// One good of a pack, with its count. Each kind of good has a picture of its own.
class MultipleItemInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<MultipleItemInfoView>);
  INNER_ENUM(ViewType, Simple, Detailed);
  using Picture = platform::Ref<platform::Image>;

  // These give the picture that is shown.
  Picture SetView(std::string_view ItemKey, int ItemCount);
  Picture SetView_Simple(std::string_view ItemKey, int ItemCount);
  Picture SetView_Detailed(std::string_view ItemKey, int ItemCount);
  void SetOff();

 private:
  void Begin(int count);
  Picture ShowGood(std::string_view key, int count);

  Picture Img_ItemIcon, Img_ShopItemIcon, Img_EnergyIcon, Img_EnergyInfinteIcon, Img_XPIcon,
      Img_LobbyEventPointIcon;
  platform::Ref<platform::Text> Text_Count;
  platform::Ptr<platform::Sprite> Sprite_Jewel, Sprite_Coin, Sprite_Energy;
  ViewType viewType = ViewType::Detailed;
  bool _forceShowCount = false;
};

using PackCells = std::vector<platform::Ref<MultipleItemInfoView>>;
using PackPictures = std::vector<platform::Ref<platform::Image>>;  // by good; empty where it is not shown

struct PackFilling {
  bool isDetailed = true;  // else each cell has its own way
  bool withEventPoints = true;
  bool withDecorations = true;
};
// A cell for each good, then one for the points of an event; the others are hidden.
PackPictures FillCells(const PackCells& cells, const BaseShopData& entry, PackFilling filling = {});
std::optional<platform::Vector3> PlaceAmong(const PackPictures& pictures, int index);

// The title and the words of an offer.
class ShopViewAdvancedItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<ShopViewAdvancedItemView>);
  void SetView(std::string_view targetKey);

 private:
  platform::Ref<platform::Text> _textTitles, _textDescriptions;
};

}  // namespace Vestra
