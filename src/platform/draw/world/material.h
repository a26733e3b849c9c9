#pragma once

#include <array>
#include <map>
#include <variant>

#include "platform/draw/draw_list.h"

namespace platform {

// What a material can be told. Shaders are known by name: content/shaders.json lists them and their
// properties. To each one belongs another with "Outline" after its name.
struct Shader {
  std::string name;
  std::vector<std::string> properties;

  static const Shader* Find(std::string_view name);  // none when there is none of that name
  bool Has(std::string_view property) const;
};

// How something is drawn. Many renderers share one, and values are read when it is drawn.
class Material : public Counted {
 public:
  using Numbers = std::array<float, 4>;

  explicit Material(std::string_view shader = "Sprites/Default");
  Ptr<Material> Copy() const;  // the same shader, textures and values
  static Ptr<Material> Load(std::string_view shader) { return New<Material>(shader); }

  const std::string& ShaderName() const { return shader_->name; }
  void SetShader(std::string_view name);  // values stay, as far as the new one has them
  const std::vector<std::string>& Properties() const { return shader_->properties; }
  bool Has(std::string_view property) const { return shader_->Has(property); }

  // A property that the shader lacks is left alone.
  void SetTexture(std::string_view property, Ptr<Texture> texture) { Set(property, std::move(texture)); }
  void SetColor(std::string_view property, const Color& color) { Set(property, color); }
  void SetNumber(std::string_view property, float number) { Set(property, number); }
  Ptr<Texture> GetTexture(std::string_view property) const;
  Color GetColor(std::string_view property) const;  // white unless it was set
  float GetNumber(std::string_view property) const;

  Ptr<Texture> MainTexture() const { return GetTexture("_MainTex"); }
  void SetMainTexture(Ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }
  Vector2 MainTextureScale() const { return mainTextureScale_; }

  void SetKeyword(std::string_view keyword, bool on);
  bool HasKeyword(std::string_view keyword) const;

  // --- For drawing
  struct Look {
    Tint tint;
    float outline = 0;  // in pixels
    Color outlineColor;
    Color glow = Color::Clear;
  };
  const Look& GetLook() const;
  // The main texture; joined with "_AlphaTex" when there is one, blurred by "_Radius".
  Ptr<Texture> ShownTexture() const;
  // Others that lie over it, from the back to the front. They never repeat.
  std::vector<Ptr<Texture>> Layers() const;

 private:
  using Value = std::variant<Ptr<Texture>, Color, float, Numbers>;

  void Set(std::string_view property, Value value);
  template <class T>
  const T* Get(std::string_view property) const;

  const Shader* shader_;
  std::map<std::string, Value, std::less<>> values_;
  std::vector<std::string> keywords_;
  Vector2 mainTextureScale_ = Vector2::One;
  mutable Look look_;
  mutable bool lookIsOld_ = true;
  mutable Ptr<Texture> joined_;
};

}  // namespace platform
