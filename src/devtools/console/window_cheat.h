/*
 * Declares a shop window for cheats and its rows. WindowCheatData chooses the tables, the window
 * keeps the list of rows, and each row holds either an item's id or a Ref to an entity, which
 * decides what its purchase does.
 */
#pragma once

#include <map>

#include "city/config/configs_lib/enums.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class InputField;
class Text;
class Toggle;
}  // namespace platform

namespace Ostrel {

class CheatWindowElement;
class EntityData;
class ItemData;

ENUM(CheatTypeWindow, items, buildings, decor);

struct WindowCheatData {
  CheatTypeWindow WindowType{};
  // The member has the same name as its enum, hence the Ostrel:: before the type.
  Ostrel::ItemSource ItemSource{};  // of the items
};

// Sells all that the tables have of one kind, at the ordinary prices.
class WindowCheat final : public BaseWindow, public IWindowFromData<WindowCheatData> {
 public:
  static void Describe(platform::Description<WindowCheat>);
  static void Show(const WindowCheatData& data);

  using BaseWindow::Init;
  // This overload would hide the base's Init() without arguments, which the using line above keeps
  // visible.
  void Init(const WindowCheatData& data) override;
  static bool CloseOnBuy() { return closeOnBuy; }

 private:
  CheatWindowElement& InstantiateElement();
  void Search();

  // Static, so the choice holds for the next window too, as long as the program runs.
  static inline bool closeOnBuy = true;
  static inline std::map<CheatTypeWindow, std::string> lastSearches;

  platform::Ref<platform::SceneObject> contentList;
  platform::Ref<platform::Toggle> closeOnBuyToggle;
  platform::Ref<platform::InputField> searchInputField;
  std::vector<platform::Ref<CheatWindowElement>> elements;
  CheatTypeWindow windowType{};
};

class CheatWindowElement final : public platform::Component {
 public:
  static void Describe(platform::Description<CheatWindowElement>);

  void Init(const ItemData& item, WindowCheat& owner);
  void Init(EntityData& entity, WindowCheat& owner);
  const std::string& NameText() const;

 private:
  void Show(const std::string& name, int id, bool canBuy);
  void OnClickBuy();

  platform::Ref<platform::Image> iconImage;
  platform::Ref<platform::Text> nameTextField;
  platform::Ref<platform::Button> buyButton;
  platform::Ref<platform::InputField> countInputField;
  platform::Ref<WindowCheat> window;
  platform::Ref<EntityData> entityData;  // empty for an item
  // Stays 0 in an entity's row, where OnClickBuy returns before it would read it.
  int itemId = 0;
};

}  // namespace Ostrel
