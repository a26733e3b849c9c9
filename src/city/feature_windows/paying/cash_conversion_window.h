#pragma once

#include "city/windows/base_window.h"
#include "platform/data/json_object.h"

namespace platform {
class Text;
}

namespace Ostrel {

// Tells once that the server has converted the player's diamonds. His balance is the new one already.
class CashConversionWindow final : public BaseWindow {
 public:
  static void Describe(platform::Description<CashConversionWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/CashConversionWindow";

  static void AddToQueueIfDue(const platform::JsonObject& profile);
  using BaseWindow::Init;
  void Init(int before, int after);
  void Convert();

 private:
  void AddCashAction();
  void CloseAction();

  platform::Ref<platform::Text> CashBefore, CashAfter;
  platform::Ref<platform::SceneObject> panel;
  int beforeValue = 0, afterValue = 0;
};

}  // namespace Ostrel
