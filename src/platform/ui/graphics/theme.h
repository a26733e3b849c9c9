#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/enum.h"
#include "platform/object/math.h"

namespace platform {

class DrawList;

// One painted rectangle of a look, from the back to the front.
struct LookLayer {
  static void Describe(Description<LookLayer>);

  float inset = 0;   // from all edges; below 0 it is larger
  float below = 0;   // above 0: a strip of this height under the rectangle
  float corner = 0;  // -1: round
  Color color;
  std::optional<Color> fade;        // the colour at its foot, when that is another
  std::string shadow;               // "low", "mid" or "high": only that is painted
  int rays = 0;                     // above 0: only so many rays from the middle
  bool glow = false;                // only a soft spot
  float tails = 0;                  // above 0: only the ends of a ribbon, which stand out so far behind it
  std::vector<std::string> shapes;  // pictures whose outlines are strewn over it, and only these
  bool tinted = false;              // takes the colour of the graphic
  bool lowerHalf = false;
  bool squareFoot = false;  // only the upper corners are round
};

// A raised face on a lip, which a finger pushes down.
struct RaisedLook {
  static void Describe(Description<RaisedLook>);

  Color top, bottom, lip;
  bool rim = false;  // the lip shows all round
};

struct Look {
  static void Describe(Description<Look>);

  std::vector<LookLayer> layers;
  std::optional<RaisedLook> raised;
  float corner = 36;  // of a raised one
  std::string off;    // the look that takes its place while its control is switched off
};

// How everything is drawn: content/theme.json.
class Theme {
 public:
  static void Describe(Description<Theme>);
  static const Theme& Current();

  // Colours of the theme can be written by name wherever content has a colour, also with an alpha: "ink .5".
  static bool FindColor(std::string_view name, Color& color);
  const Look* FindLook(std::string_view name) const;

  // How a look is painted in a rectangle. Pressed: 0 to 1.
  struct Paintwork {
    Color tint;
    float pressed = 0;
    bool off = false;
    float grey = 0;
    Color added{0, 0, 0, 0};
    float hue = 0;
  };
  void Paint(DrawList& list, const Look& look, const Rect& area, const Paintwork& how) const;

 private:
  void PaintLayer(DrawList& list, const LookLayer& layer, const Rect& area, const Paintwork& how) const;
  void PaintRaised(DrawList& list, const Look& look, const Rect& area, const Paintwork& how) const;

  struct ShadowKind {
    static void Describe(Description<ShadowKind>);
    float drop = 0, softness = 0, alpha = 0;
  };

  std::map<std::string, Color, std::less<>> colors;
  std::map<std::string, ShadowKind, std::less<>> shadows;
  std::map<std::string, Look, std::less<>> looks;
};

}  // namespace platform
