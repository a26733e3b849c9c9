#pragma once

#include "city/config/resource.h"
#include "city/windows/base_window.h"

namespace Ostrel {

struct RemoveObstaclesData {
  Resources Price;
  Vestra::Callback<bool> Callback;  // whether they are to go; told once
  void OnDropped() const { Callback(false); }
};

// Asks whether obstacles are to be cleared away for their price. Who has asked also pays.
class RemoveObstaclesWindow final : public BaseWindow, public IWindowFromData<RemoveObstaclesData> {
 public:
  static void Describe(platform::Description<RemoveObstaclesWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/RemoveObstaclesWindow";
  using Data = RemoveObstaclesData;

  using BaseWindow::Init;
  void Init(const Data& given) override;
  void OnClickRemove();

 private:
  void OnClose() override { data.Callback(isRemoved); }

  platform::Ref<platform::SceneObject> priceLayout;
  Data data;
  bool isRemoved = false;
};

}  // namespace Ostrel
