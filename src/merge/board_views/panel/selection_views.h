/*
 * Declares the views that tell of the selected item and the switches that depend on it. A view
 * derives from SelectionView, which does the listening, and overrides Show. A switch derives from
 * BoardSwitch and gives ShowWhile its condition when it wakes. SelectItemMixerInfoView is neither:
 * SelectItemMixerRootView hands it its data.
 */
#pragma once

#include "core/constants/items.h"
#include "core/constants/merge_game.h"
#include "platform/container/need.h"
#include "platform/stream/stream.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// The panel below the board, which tells of the selected item.
namespace Vestra {

class ItemChest;
class ItemChestController;
class ItemContent;
class ItemSelectController;
class MergeBoardController;

// Follows the selected item and all that may change about it.
class SelectionView : public platform::Component {
 public:
  static void Describe(platform::Description<SelectionView>);

 protected:
  // An override has to call this one, or the view hears nothing of the selection.
  void OnWake() override;
  // Passes over an empty selection. SelectionButton overrides it, because a button must also hide
  // then.
  virtual void Refresh();
  virtual void Show(ItemContent&) {}
  // Null while nothing is selected.
  platform::Ref<ItemContent> Selected() const;

  platform::Need<ItemSelectController> selection_;
  platform::Need<ItemChestController> chests_;
};

// Shows its object, or another one, on one board.
class BoardSwitch : public platform::Component {
 public:
  static void Describe(platform::Description<BoardSwitch>);

 protected:
  // Meant to be called once, from OnWake, as each call adds another subscription.
  void ShowWhile(const platform::Stream<bool>& holds);

  platform::Need<ItemSelectController> selection_;

 private:
  platform::Ref<platform::SceneObject> _target;
  // While this is true, _target is ignored.
  bool _self = true;
  MergeBoardIdent _ident = MergeBoardIdent::None;  // None: on all
  platform::Need<MergeBoardController> boards_;
};

class ActiveBySelectItem final : public BoardSwitch {
 public:
  static void Describe(platform::Description<ActiveBySelectItem>);

 private:
  void OnWake() override;
};

// The opposite of ActiveBySelectItem: on while the selection is empty.
class ActiveByNonSelectdItem final : public BoardSwitch {
 public:
  static void Describe(platform::Description<ActiveByNonSelectdItem>);

 private:
  void OnWake() override;
};

class SelectItemIconView final : public SelectionView {
 public:
  static void Describe(platform::Description<SelectItemIconView>);

 private:
  void Show(ItemContent& item) override;

  platform::Ref<platform::Image> _image;
};

class SelectItemNameView final : public SelectionView {
 public:
  static void Describe(platform::Description<SelectItemNameView>);

 private:
  void Show(ItemContent& item) override;

  platform::Ref<platform::Text> _text;
};

// What the player can do with it now.
class SelectItemDescView final : public SelectionView {
 public:
  static void Describe(platform::Description<SelectItemDescView>);

 private:
  void Show(ItemContent& item) override;
  std::string GetText(ItemContent& item) const;

  platform::Ref<platform::Text> _text;
  // Puts the level in front of the description.
  bool _preLevel = false;
};

class SelectItemMixerInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<SelectItemMixerInfoView>);

  // Fills the row with what has been given and what is needed, and keeps the type for the info
  // button.
  void Show(ItemType type, int count, int needCount);

 private:
  void OnWake() override;

  platform::Ref<platform::Button> _buttonInfo;
  platform::Ref<platform::Image> _image;
  platform::Ref<platform::Text> _text;
  // Stays None until the first Show.
  ItemType _item = ItemType::None;
};

// What a mixer still asks for.
class SelectItemMixerRootView final : public SelectionView {
 public:
  static void Describe(platform::Description<SelectItemMixerRootView>);

 private:
  void Show(ItemContent& item) override;

  std::vector<platform::Ref<SelectItemMixerInfoView>> _infos;
};

}  // namespace Vestra
