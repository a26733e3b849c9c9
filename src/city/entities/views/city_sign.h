#pragma once

#include "city/entities/views/entity_view.h"
#include "core/results/singletons.h"

// The sign with the city's name and population. Its text is drawn into a picture only when it changes.
namespace platform {
class Camera;
class Text;
class Texture;
}  // namespace platform

namespace Ostrel {

// Two texts and the camera that sees only them.
class CitySignController final : public Vestra::SingletonBehaviour<CitySignController> {
 public:
  static constexpr std::string_view Template = "Prefabs/Map/CitySignController";
  static void Describe(platform::Description<CitySignController>);

  static platform::Ptr<platform::Texture> CreateTexture(int size);
  void Render(platform::Texture& target, std::string_view cityName, int population);

 private:
  void OnWake() override;
  void SetCameraActive(bool active);

  platform::Ref<platform::Text> nameText, populationText;
  platform::Ref<platform::Camera> renderCamera;
};

// Shows that picture on the sign's board, and is sorted and hidden with the sign.
class CitySignRenderer final : public platform::Component {
 public:
  static constexpr std::string_view Template = "Prefabs/Map/CitySignText";
  static void Describe(platform::Description<CitySignRenderer>);

  void Init(EntityView& sign, platform::Texture& text);

 private:
  void OnLateUpdate() override;

  platform::Ref<platform::Renderer> selftRenderer;
  platform::Ref<EntityView> sign_;
};

class CitySignView final : public EntityView {
 public:
  static constexpr int TEXTURE_SIZE = 256;

  using EntityView::EntityView;

  void Render();

 private:
  void OnMade() override;

  platform::Ptr<platform::Texture> renderTexture;
};

}  // namespace Ostrel
