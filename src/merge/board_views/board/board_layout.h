#pragma once

#include <map>

#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/scenes/component.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/layout/rect_transform.h"

namespace platform {
class Text;
}

// Where the board and its panels stand: that depends on the board, its rows and the shape of the screen.
namespace Vestra {

class ItemContentsView;
class MergeBoardController;

ENUM(ScreenScaleType, Scale3_4, Scale9_16, Scale9_18, Scale9_20);

using BoardPositionScaleDict = std::map<ScreenScaleType, platform::Vector2>;
template <class T>
using ByBoardAndRows = std::map<MergeBoardIdent, std::map<int, T>>;
using BoardPositionDictIdent = ByBoardAndRows<BoardPositionScaleDict>;

platform::Vector2 ForThisScreen(const BoardPositionScaleDict& table);  // zero where it has none

// The stage on which everything of the board stands. It shrinks until it fits the window.
class BoardUIController final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardUIController>);
  static inline platform::Ref<BoardUIController> Instance;
  static float CanvasScale() { return Instance ? Instance->Object().Scale().x : 1; }  // pixels for each unit

 private:
  void OnInjected() override { Instance = *this; }
  void OnEnable() override { OnUpdate(); }
  void OnUpdate() override;
};

// What a dragged item can't leave.
class ItemZone final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemZone>);

  void SetRow(int row, MergeBoardIdent boardIdent);
  platform::Vector3 Inner(const platform::Vector3& pos) const;
  static platform::Rect GetWorldRect(const platform::RectTransform& rectangle);

 private:
  float _width = 1008;
  std::map<MergeBoardIdent, float> _dictHeight;
  std::map<int, float> _dictItemScale;  // by the rows, where their squares are smaller
};

// The grid of the cells.
class PivotCell final : public platform::Component {
 public:
  static void Describe(platform::Description<PivotCell>);

  static ScreenScaleType GetScreenScale();  // 3:4 for all that it does not know
  void SetRow(int row, MergeBoardIdent boardIdent);

 private:
  BoardPositionDictIdent _dictPos, dictSize;
};

// The frame behind the cells, and the panels below it.
class BoardBGController final : public platform::Component {
 public:
  static void Describe(platform::Description<BoardBGController>);

  void SetRow(int row, MergeBoardIdent boardIdent);

 private:
  using Rectangles = std::vector<platform::Ref<platform::RectTransform>>;
  void PlacePanels(const Rectangles& details, const BoardPositionScaleDict& detail,
                   const BoardPositionScaleDict& buttons) const;

  platform::Ref<platform::Image> _imageBG;
  ByBoardAndRows<platform::Ptr<platform::Sprite>> _dictSpriteBG;
  BoardPositionDictIdent _dictPos, _dictSpriteHeight;

  Rectangles _itemSelectRect, _lemonItemSelectRect;
  platform::Vector2 itemDetailSize;
  platform::Ref<platform::SceneObject> _buttonPanel, _mainExpandPanel, _lemonExpandPanel;
  platform::Ref<ItemContentsView> expandView;
  BoardPositionScaleDict itemDetailPos8, itemDetailPos8WithExPand, itemDetailPos9, lemonItemDetailPos7,
      lemonItemDetailPos8;
  BoardPositionScaleDict buttonOffset8, buttonOffset8WithExpand, buttonOffset9, buttonOffset7WithExpand,
      lemonButtonOffset8;
  BoardPositionScaleDict mainExpandPos, lemonExpandPos;
};

// Later rows are drawn over earlier ones.
class MergeItemSiblingSort final : public platform::Component {
 public:
  static void Describe(platform::Description<MergeItemSiblingSort>);

  void Sort();

 private:
  void OnStart() override;
};

// A sign on closed ground. The board opens its rows without it, so it goes as soon as it wakes.
class AreaLock final : public platform::Component {
 public:
  static void Describe(platform::Description<AreaLock>);

 private:
  void OnWake() override { Object().Destroy(); }

  int _areaId = 0;
  platform::Ref<platform::Text> _textUnlockLevel;
};

// Its object is there on one board only.
class MissionGameModeActiveCtrl final : public platform::Component {
 public:
  static void Describe(platform::Description<MissionGameModeActiveCtrl>);

 private:
  void OnWake() override;

  MergeBoardIdent _ident = MergeBoardIdent::Main;
  platform::Need<MergeBoardController> boards_;
};

}  // namespace Vestra
