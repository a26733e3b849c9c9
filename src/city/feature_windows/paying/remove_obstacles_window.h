#pragma once

#include "city/config/resource.h"
#include "city/feature_windows/paying/question_window.h"

namespace Ostrel {

struct RemoveObstaclesData : QuestionData<bool, false> {
  RemoveObstaclesData(Resources price, Vestra::Callback<bool> onResult)
      : QuestionData("Prefabs/UI/Windows/RemoveObstaclesWindow", std::move(onResult)),
        Price(std::move(price)) {}

  Resources Price;
};

// Asks whether to pay for clearing the ground.
class RemoveObstaclesWindow final : public BaseWindow, public IWindowFromData<RemoveObstaclesData> {
 public:
  static void Describe(platform::Description<RemoveObstaclesWindow>);
  using Data = RemoveObstaclesData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void OnClickRemove();

 private:
  void OnClose() override { answer_.Give(isRemoved); }

  platform::Ref<platform::SceneObject> priceLayout;
  OwedAnswer<bool, false> answer_;
  bool isRemoved = false;
};

}  // namespace Ostrel
