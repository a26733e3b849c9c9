/*
 * Keeps a table of shaders and the materials that hold values by property name on top of them.
 * Setters store a value and mark what was derived from it as old; GetLook and ShownTexture work
 * out tint, outline, glow and picture again at the next call that needs them. Values outlive a
 * change of shader, but are read only while the current shader lists their property.
 */
#include "platform/draw/world/material.h"

#include <algorithm>

#include "platform/data/json.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

constexpr std::string_view kOutline = "Outline";
constexpr float kOutlineWidth = 2;

// Built once and never changed afterwards: materials keep bare pointers to its entries.
const std::map<std::string, Shader, std::less<>>& Shaders() {
  static const auto shaders = [] {
    std::map<std::string, Shader, std::less<>> all;
    using Lists = std::map<std::string, std::vector<std::string>>;
    for (auto& [name, properties] : FromJson<Lists>(ReadContent("shaders.json").value_or("{}"))) {
      const std::string outlined = name + std::string(kOutline);
      // Stored before the outline colour is added, so that only the outlined twin gets it: "A"
      // with "_Color" also yields "AOutline" with "_Color" and "_OutlineColor".
      all[name] = {name, properties};
      properties.push_back("_OutlineColor");
      all[outlined] = {outlined, properties};
    }
    // Added only when the file doesn't list it. Every material starts from this shader, so it must
    // exist.
    all.try_emplace("Sprites/Default", Shader{"Sprites/Default", {"_MainTex", "_Color"}});
    return all;
  }();
  return shaders;
}

// Colour from one picture, transparency from the red of another.
Ptr<Texture> Join(Texture& colors, Texture& alpha) {
  // Brought to the size of the colours, so that one index fits both pictures.
  const Bitmap parts = alpha.Pixels().Resized(colors.Width(), colors.Height());
  Bitmap joined = colors.Pixels();
  for (std::size_t i = 0; i < joined.pixels.size(); ++i) {
    const Color color = joined.pixels[i].Plain();
    // The red replaces the transparency that the colours had; the two are not multiplied.
    joined.pixels[i] = Pixel::Of(color.WithAlpha(parts.pixels[i].Plain().r));
  }
  return New<Texture>(std::move(joined), colors.Name());
}

// A quarter as wide and high, drawn by the device: reading back all of a screen would hold up the frame.
Ptr<Texture> Quartered(Texture& picture) {
  const auto small = New<Texture>(picture.Width() / 4, picture.Height() / 4, picture.Name());
  const auto whole = [](const Texture& texture) {
    return Rect(0, 0, float(texture.Width()), float(texture.Height()));
  };
  DrawList list;
  list.Picture(picture.Stored(), whole(picture), whole(*small));
  CurrentGraphics().Clear(small->Target(), Color::Clear);
  CurrentGraphics().Draw(small->Target(), list.Content());
  return small;
}

// Small and then enlarged again: it is blurred once and stays as it is.
Ptr<Texture> Blurred(Texture& sharp, float radius) {
  const Ptr<Texture> small = Quartered(sharp);
  // The radius is rounded and kept from 1 to 16: 2.6 becomes 3, .2 becomes 1 and 40 becomes 16. It
  // applies to the quartered picture, and the result stays that small.
  return New<Texture>(small->Pixels().Blurred(std::clamp(int(radius + .5f), 1, 16)), sharp.Name());
}

}  // namespace

const Shader* Shader::Find(std::string_view name) {
  const auto found = Shaders().find(name);
  return found == Shaders().end() ? nullptr : &found->second;
}

bool Shader::Has(std::string_view property) const {
  return std::find(properties.begin(), properties.end(), property) != properties.end();
}

// The default comes first because SetShader keeps the present shader when it doesn't know the
// name; so the pointer is never null.
Material::Material(std::string_view shader) : shader_(Shader::Find("Sprites/Default")) { SetShader(shader); }

Ptr<Material> Material::Copy() const {
  const Ptr<Material> copy = New<Material>(ShaderName());
  // Textures are shared with the original, not duplicated. The copy starts without derived results
  // and works out its own.
  copy->values_ = values_;
  copy->keywords_ = keywords_;
  copy->mainTextureScale_ = mainTextureScale_;
  return copy;
}

void Material::SetShader(std::string_view name) {
  if (const Shader* shader = Shader::Find(name)) {
    shader_ = shader;
  } else {
    LogWarning("There is no shader \"{}\"", name);
  }
  lookIsOld_ = true;
  // The new shader may lack "_AlphaTex" or "_Radius", which would make the kept picture wrong.
  joined_ = nullptr;
}

void Material::Set(std::string_view property, Value value) {
  if (!Has(property)) return;
  // Only these three enter the joined picture. Other changes, such as a colour in every frame,
  // leave it in place and spare the costly reading back.
  if (property == "_MainTex" || property == "_AlphaTex" || property == "_Radius") joined_ = nullptr;
  values_.insert_or_assign(std::string(property), std::move(value));
  lookIsOld_ = true;
}

// Null in three cases: the value was never set, the current shader lacks the property, or the
// value has another type. The public getters then fall back on their defaults.
template <class T>
const T* Material::Get(std::string_view property) const {
  const auto found = values_.find(property);
  return found == values_.end() || !Has(property) ? nullptr : std::get_if<T>(&found->second);
}

Ptr<Texture> Material::GetTexture(std::string_view property) const {
  const auto* texture = Get<Ptr<Texture>>(property);
  return texture ? *texture : Ptr<Texture>();
}

Color Material::GetColor(std::string_view property) const {
  const Color* color = Get<Color>(property);
  return color ? *color : Color::White;
}

float Material::GetNumber(std::string_view property) const {
  const float* number = Get<float>(property);
  return number ? *number : 0;
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  const auto found = std::find(keywords_.begin(), keywords_.end(), keyword);
  // Each keyword stands in the list at most once, so erasing one entry is enough to turn it off.
  if (on && found == keywords_.end()) keywords_.emplace_back(keyword);
  if (!on && found != keywords_.end()) keywords_.erase(found);
  lookIsOld_ = true;
}

bool Material::HasKeyword(std::string_view keyword) const {
  return std::find(keywords_.begin(), keywords_.end(), keyword) != keywords_.end();
}

// Returns a reference to the kept look; the first call after a change overwrites it in place.
const Material::Look& Material::GetLook() const {
  if (!lookIsOld_) return look_;
  lookIsOld_ = false;
  look_ = {};
  Tint& tint = look_.tint;
  // Comes first because it replaces the whole tint; the steps below multiply into it or add to it.
  // Colours that weren't set count as white and change nothing.
  if (const float* flash = Get<float>("_FlashAmount"))
    tint = Tint::Flash(GetColor("_FlashColor"), Clamp01(*flash));
  tint.color = tint.color * GetColor("_Color") * GetColor("_TintColor");
  if (const float* alpha = Get<float>("_Alpha")) tint.color.a *= Clamp01(*alpha);
  // Works against "_Alpha": with _Alpha .5 and _Range .25 the transparency is multiplied by .5 *
  // .75 = .375.
  if (const float* gone = Get<float>("_Range")) tint.color.a *= 1 - Clamp01(*gone);
  if (HasKeyword("_GRAYSCALE_ON")) tint.grey = 1;
  if (const Numbers* offset = Get<Numbers>("_Offset"); offset && HasKeyword("_BRIGHTNESS_ON")) {
    tint.added = tint.added + Color{(*offset)[0], (*offset)[1], (*offset)[2], 0};
  }
  if (const Color* glow = Get<Color>("_Glow")) look_.glow = *glow;
  if (ShaderName().ends_with(kOutline)) {
    look_.outline = kOutlineWidth;
    // An outline takes the colour that marks the object; the object itself keeps its own.
    look_.outlineColor = Get<Color>("_OutlineColor") ? GetColor("_OutlineColor") : GetColor("_Color");
  }
  return look_;
}

// The order of the names is the order of drawing. Textures that aren't set are skipped, so a place
// in the result doesn't tell which property it came from.
std::vector<Ptr<Texture>> Material::Layers() const {
  std::vector<Ptr<Texture>> layers;
  for (const std::string_view property : {"_SecondTexture", "_SpecTex", "_LetterTex", "_NumberTex"}) {
    if (Ptr<Texture> texture = GetTexture(property)) layers.push_back(std::move(texture));
  }
  return layers;
}

Ptr<Texture> Material::ShownTexture() const {
  const Ptr<Texture> colors = MainTexture(), alpha = GetTexture("_AlphaTex");
  const float radius = GetNumber("_Radius");
  if (!colors || (!alpha && radius <= 0)) return colors;
  // With an alpha texture the radius has no effect. The result is kept until a setter drops it;
  // changes to the pixels of the source textures don't do so.
  if (!joined_) joined_ = alpha ? Join(*colors, *alpha) : Blurred(*colors, radius);
  return joined_;
}

}  // namespace platform
