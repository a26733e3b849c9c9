#pragma once

#include "platform/ui/graphics/graphic.h"

// Colours of whole trees of the user interface: grey for what is off, brighter for what is pressed.
namespace Ostrel {

// Keeps its tree out of what happens to the colours of a tree around it.
class IgnoreParentColorMatrix final : public platform::Component {
 public:
  static void Describe(platform::Description<IgnoreParentColorMatrix>);
  bool Ignore = false;
};

namespace ColorMatrixUtils {

bool IgnoreParentColorMatrix(const platform::SceneObject& object, const platform::SceneObject& root);

void SetColor(platform::SceneObject& object, const platform::Graphic::Effects& effects);
void SetColor(platform::SceneObject& object, const platform::Color& offset);  // added to all colours
void SetGray(platform::SceneObject& object);
void SetDefColor(platform::SceneObject& object);  // as they are by themselves

}  // namespace ColorMatrixUtils

// Changes the colours of its tree while it is active.
class ColorMatrixHelper final : public platform::Component {
 public:
  static void Describe(platform::Description<ColorMatrixHelper>);

  void SetColor(float brightness, float contrast, float saturation, float hueAngle);
  void SetBrightness(float brightness) { SetColor(brightness, Contrast, Saturation, HueAngle); }

 private:
  void OnEnable() override { SetColor(Brightness, Contrast, Saturation, HueAngle); }
  void OnDisable() override { ColorMatrixUtils::SetDefColor(Object()); }

  float Brightness = 0, Contrast = 1, Saturation = 1;
  float HueAngle = 0;  // degrees
};

// Shows its tree without colours while it is active.
class GreyScale final : public platform::Component {
 public:
  static void Describe(platform::Description<GreyScale>);
  static void SetGrayScale(platform::SceneObject& object, bool greyScale);

 private:
  void OnEnable() override { SetGrayScale(Object(), true); }
  void OnDisable() override { SetGrayScale(Object(), false); }
};

}  // namespace Ostrel
