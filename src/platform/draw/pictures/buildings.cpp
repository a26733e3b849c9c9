/*
 * Draws houses and other things that stand on the map, from a recipe. CookBuilding picks a method
 * of Builder by the recipe's kind; that method adds shapes to the list of a Baker, and Finish
 * bakes them into one picture. Later shapes cover earlier ones, so the order of the calls decides
 * what is in front: ground first, then far parts, then near ones. Plans are in cells around the
 * middle of the footprint and heights in units. Of a box, Walls draws just the two sides that face
 * the viewer, called left and right.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include "platform/draw/pictures/recipe.h"

namespace platform {
namespace {

constexpr Color kTrim = Color::Hex(0xFFF7EA), kPlinth = Color::Hex(0xD8B48A), kWhite = Color::White;
constexpr Color kCoral = Color::Hex(0xF0705A), kTeal = Color::Hex(0x3FA7A6), kAmber = Color::Hex(0xF5A93B),
                kViolet = Color::Hex(0x8A70D6), kBrick = Color::Hex(0xC9685A);

// How much light falls on a side of a house, at its top and at its foot.
struct Light {
  float top, foot;
};
// Methods also tell the two walls apart by comparing light.top with kLeft.top, so these two values
// must differ.
constexpr Light kLeft{1, .95f}, kRight{.86f, .80f};

// A box on the map, in cells from the middle of the footprint.
struct Plan {
  float left, back, right, front;  // x, y, x, y

  // A negative value shrinks. A plot for 2 cells runs from -.94 to .94, and walls grown by -.24
  // from it run from -.70 to .70.
  Plan Grown(float by) const { return {left - by, back - by, right + by, front + by}; }
  float Width() const { return right - left; }
  float Depth() const { return front - back; }
  float MiddleX() const { return (left + right) / 2; }
  float MiddleY() const { return (back + front) / 2; }
};

// The face of a house: across from 0 to 1, upwards in units.
struct Wall {
  // start and end are points of the picture at the foot of the wall, so heights given to At count
  // from there, straight up.
  Vector2 start, end;
  Light light;
  float cells;

  Vector2 At(float across, float high) const { return start + (end - start) * across + Vector2(0, high); }
  // Turns units into a share of the wall, at 48 units to a cell: 3 units on a wall of 2 cells are
  // 3 / 96 = .031. Frames keep their thickness this way, however long the wall.
  float Across(float units) const { return units / (48 * cells); }
};

// If the recipe has several of these words, the first in the table wins. Without one, ColorOr
// decides.
Color RoofColor(const Recipe& recipe, const Color& otherwise) {
  static constexpr std::pair<std::string_view, Color> kRoofs[] = {
      {"coral", kCoral}, {"teal", kTeal}, {"amber", kAmber}, {"violet", kViolet}};
  for (const auto& [name, color] : kRoofs) {
    if (recipe.Has(name)) return color;
  }
  return recipe.ColorOr(0, otherwise);
}

class Builder {
 public:
  // list_ refers into baker_, so baker_ must be declared before it. The recipe is held by
  // reference too and must outlive the builder.
  explicit Builder(const Recipe& recipe) : recipe_(recipe), baker_(kPixelsPerUnit), list_(baker_.list) {}

  Dish Finish() const {
    auto [image, origin] = baker_.Bake();
    return {std::move(image), origin, kPixelsPerUnit};
  }

  // One method for both heights: everything that depends on floors asks whether there is more than
  // one. A chimney behind the ridge is drawn before the walls and roof, which then cover its lower
  // part; one on the slope that is seen comes last.
  void Cottage(int floors) {
    // The last value is the height of walls and roof together, 62 + 38 or 38 + 38, and sets the
    // length of the shadow.
    const Plan plot = Plot(2, 2, Color::Hex(0xC6E58E), 2, floors > 1 ? 100 : 76);
    const Plan walls = plot.Grown(-.24f);
    const float high = floors > 1 ? 62 : 38;
    const Color paint = Color::Hex(0xFFF1D6), roof = RoofColor(recipe_, kCoral);
    const bool turned = recipe_.Has("turned");
    // Behind the ridge, or on the slope that is seen.
    if (!turned) Chimney(walls.MiddleX() + .2f, walls.back + .25f, high, high + 50);
    Walls(walls, high, paint, kPlinth);
    const Wall left = LeftWall(walls), right = RightWall(walls);
    // Before the roof, whose eaves and boards lie over its edges.
    Gable(walls, high, 38, turned, paint);
    Window(left, .12f, 15, false, Color::Hex(0xF58FA3));
    Door(left, .62f, roof == kViolet ? Color::Hex(0xC0503F) : Color::Hex(0x2E8A96));
    for (const float across : {.16f, .62f}) {
      Window(right, across, 15, false, Color::Hex(0x7DBB57));
      if (floors > 1) Window(right, across, 41, false, std::nullopt);
    }
    if (floors > 1) {
      for (const float across : {.12f, .62f}) Window(left, across, 43, false, std::nullopt);
    }
    GableRoof(walls, high, 38, turned, roof);
    if (turned) Chimney(walls.MiddleX() + .3f, walls.MiddleY() - .2f, high + 16, high + 50);
  }

  void Shop() {
    const float width = Cells(recipe_.cellsAcross, 3), depth = Cells(recipe_.cellsDown, 3);
    const Plan plot = Plot(width, depth, Color::Hex(0xEFDDBB), 4, 100);
    const Plan walls = plot.Grown(-.24f);
    const float high = 58;
    const Color paint = Color::Hex(0xFFDC92), roof = RoofColor(recipe_, kCoral);
    Walls(walls, high, paint, Color::Hex(0xC07F55));
    for (const Wall& wall : {LeftWall(walls), RightWall(walls)}) {
      // About one window to a cell. A plot for 3 cells leaves walls of 2.4, so there are 2
      // windows.
      const int windows = std::max(2, int(std::lround(wall.cells)));
      for (int i = 0; i < windows; ++i) {
        // The middle of an equal share less half the width of a window, .22 / 2. Two windows have
        // their middles at .25 and .75.
        const float across = (float(i) + .5f) / float(windows) - .11f;
        // On the left wall the place in the middle, or just after it, holds the door: number 1 of
        // 2, or 1 of 3.
        const bool door = i == windows / 2 && wall.light.top == kLeft.top;
        if (door) {
          Door(wall, across + .01f, Color::Hex(0xB4503F));
        } else {
          Window(wall, across, 12, true, std::nullopt);
        }
      }
      // After the windows and the door, since it hangs in front of them.
      Awning(wall, high - 4, roof);
    }
    FlatRoof(walls, high, Color::Hex(0xE7A766));
    // Sized by the shorter side, so that the house on the roof fits in both directions, near the
    // back left corner.
    const float small = std::min(walls.Width(), walls.Depth());
    const Plan house{walls.left + small * .18f, walls.back + small * .12f, walls.left + small * .72f,
                     walls.back + small * .5f};
    // Everything up here starts at high, the level of the flat roof.
    Walls(house, 16, paint, std::nullopt, high);
    Gable(house, high + 16, 26, false, paint);
    GableRoof(house, high + 16, 26, false, Shade(roof, .95f));
    const float chimneyX = walls.right - .45f, chimneyY = walls.back + .5f;
    Chimney(chimneyX, chimneyY, high, high + 42);
    // The chimney with its cap ends at high + 47, so the smoke begins just above it.
    Smoke(OnMap(chimneyX, chimneyY, high + 48));
    Sign(OnMap(walls.left + .4f, walls.front - .35f, high));
  }

  void Kiosk() {
    const Plan plot = Plot(2, 2, Color::Hex(0xEFDDBB), 4, 70);
    const Plan walls = plot.Grown(-.3f);
    const Color roof = RoofColor(recipe_, kTeal);
    Walls(walls, 44, Color::Hex(0xFFF6E6), std::nullopt);
    for (const Wall& wall : {LeftWall(walls), RightWall(walls)}) {
      Panel(wall, 0, 1, 0, 18, roof);
      Panel(wall, 0, 1, 18, 21, kTrim);
      Panel(wall, .12f, .2f, 21, 27, kAmber);
      Awning(wall, 36, roof);
    }
    // Drawn after the awnings, as the edge of the roof lies above them. Its tip is at 44 + 24 =
    // 68, and the post of the sign starts at 62, so no gap shows between them.
    Pyramid(walls.Grown(.12f), 44, 24, roof);
    Sign(OnMap(walls.MiddleX(), walls.MiddleY(), 62));
  }

  void Hall() {
    const float width = Cells(recipe_.cellsAcross, 3), depth = Cells(recipe_.cellsDown, 3);
    const Plan plot = Plot(width, depth, Color::Hex(0xEFDDBB), 4, 120);
    const Plan walls = plot.Grown(-.24f);
    const Color roof = RoofColor(recipe_, kViolet);
    Walls(walls, 58, Color::Hex(0xFFF4E2), Lerp(roof, kWhite, .55f));
    for (const Wall& wall : {LeftWall(walls), RightWall(walls)}) {
      const bool left = wall.light.top == kLeft.top;
      for (int i = 0; i < 4; ++i) {
        // Windows begin at .09, .32, .55 and .78. On the left wall the middle two make way for the
        // door, which takes .4 to .6.
        const float across = .09f + .23f * float(i);
        if (left && (i == 1 || i == 2)) continue;
        TallWindow(wall, across);
      }
      if (left) Door(wall, .4f, Shade(roof, .85f), 38);
    }
    Pyramid(walls.Grown(.14f), 58, 44, roof);
    const float half = .38f;
    const Plan tower{walls.MiddleX() - half, walls.MiddleY() - half, walls.MiddleX() + half,
                     walls.MiddleY() + half};
    // The tower starts at 82, below the tip of the main roof at 58 + 44 = 102. Being drawn after
    // that roof, it seems to rise out of it.
    constexpr float kStart = 82, kEnd = 132;
    Walls(tower, kEnd - kStart, Color::Hex(0xFFF4E2), std::nullopt, kStart);
    for (Wall wall : {LeftWall(tower, kStart), RightWall(tower, kStart)}) Clock(wall, roof);
    Pyramid(tower.Grown(.1f), kEnd, 28, kAmber);
    // Two units below the tip of the tower's roof at 132 + 28 = 160, so that the pole does not
    // float.
    Flag(OnMap(tower.MiddleX(), tower.MiddleY(), kEnd + 26));
    if (!recipe_.glyphs.empty()) Sign(OnMap(walls.left + .3f, walls.front - .1f, 30));
  }

  // Flats under a flat roof. A number among its words is that of its floors.
  void Block() {
    constexpr float kFloor = 28, kGround = 8;
    // The first word that begins with a digit counts. Without one there are 3 floors, and other
    // numbers are held between 1 and 12. Three floors make 8 + 28 * 3 = 92 units.
    const auto number = std::ranges::find_if(recipe_.words, [](auto& word) { return std::isdigit(word[0]); });
    const int floors = number == recipe_.words.end() ? 3 : std::clamp(std::atoi(number->c_str()), 1, 12);
    const float high = kGround + kFloor * float(floors);
    // The height for the shadow is capped, so that high blocks do not throw it far beyond their
    // plot.
    const Plan plot = Plot(Cells(recipe_.cellsAcross, 3), Cells(recipe_.cellsDown, 3), Color::Hex(0xC6E58E),
                           2, std::min(high, 130.f));
    const Plan walls = plot.Grown(-.24f);
    const Color roof = RoofColor(recipe_, kTeal), paint = recipe_.ColorOr(0, Color::Hex(0xFFF1D6));
    Walls(walls, high, paint, kPlinth);
    for (const Wall& wall : {LeftWall(walls), RightWall(walls)}) {
      const int windows = std::max(2, int(wall.cells * 1.4f));
      // A window takes the middle half of its share. With 3 on a wall they are .167 wide and the
      // first begins at .083.
      const float wide = .5f / float(windows);
      for (int floor = 0; floor < floors; ++floor) {
        const float low = kGround + kFloor * float(floor);
        if (floor > 0) Panel(wall, 0, 1, low - 2, low + 1, Lerp(roof, kWhite, .45f));
        for (int i = 0; i < windows; ++i) {
          const float from = (float(i) + .25f) / float(windows), frame = wall.Across(2);
          // The second window on the ground floor of the left wall becomes the door. At least 2
          // windows are made, so there is one for every block.
          if (floor == 0 && i == 1 && wall.light.top == kLeft.top) {
            Panel(wall, from - frame, from + wide + frame, 0, 30, kWhite);
            Panel(wall, from, from + wide, 0, 28, roof);
            continue;
          }
          Panel(wall, from - frame, from + wide + frame, low + 4, low + 22, kWhite);
          // A fixed pattern instead of chance, so a recipe gives the same picture each time. With
          // 3 windows to a floor, the first is lit on the ground floor, the second above it and
          // the third above that.
          Glass(wall, from, from + wide, low + 6, low + 20, (floor * 3 + i * 2) % 5 == 0);
        }
      }
    }
    if (floors <= 2) {
      Pyramid(walls.Grown(.12f), high, 40, roof);
    } else {
      FlatRoof(walls, high, Lerp(roof, kWhite, .15f));
      Chimney(walls.right - .5f, walls.back + .5f, high, high + 20);
    }
    // On a pyramid the sign starts 6 units below the tip at high + 40; on a flat roof it stands on
    // the surface.
    Sign(OnMap(walls.MiddleX(), walls.MiddleY(), high + (floors <= 2 ? 34 : 0)));
  }

  // An open place with a large glyph in its middle and, unless it is "bare", bushes in its corners.
  void Park() {
    const float width = Cells(recipe_.cellsAcross, 3), depth = Cells(recipe_.cellsDown, 3);
    const Plan plot = Plot(width, depth, Color::Hex(0xF6E9CF), 4, 0), inner = plot.Grown(-.14f);
    // Covers the plot but for a rim of .14 cells, which keeps the plot's own colour.
    Flat(inner, 0, recipe_.ColorOr(0, Color::Hex(0xC6E58E)));
    const Plan corners = inner.Grown(-.2f);
    const auto bush = [&](float x, float y) {
      if (!recipe_.Has("bare")) Stand("🌳", OnMap(x, y), 40);
    };
    // The front right corner, nearest to the viewer, stays free, so that no bush hides the glyph.
    bush(corners.left, corners.back), bush(corners.left, corners.front), bush(corners.right, corners.back);
    // Grows with the place: 3 by 3 cells give 24 * 6 + 8 = 152 units. It is added last and so
    // stands before the bushes.
    if (!recipe_.glyphs.empty()) Stand(recipe_.glyphs.front(), OnMap(.3f, .3f), 24 * (width + depth) + 8);
  }

  // Its deck, or only its "near" or "far" railing, between which the traffic passes.
  void Bridge() {
    const float width = Cells(recipe_.cellsAcross, 3), depth = Cells(recipe_.cellsDown, 3);
    // Narrower than its cells by .3 on the two long sides, where the railings stand.
    const Plan deck{-width / 2, -depth / 2 + .3f, width / 2, depth / 2 - .3f};
    // Deck and railings are separate pictures. With neither word only the deck is drawn, its top
    // at level 0 and its sides reaching 10 units down. If both words are given, "near" wins.
    if (!recipe_.Has("near") && !recipe_.Has("far")) {
      Walls(deck, 10, Color::Hex(0xD9B98C), std::nullopt, -10);
      return Flat(deck, 0, Color::Hex(0xF3E4C6));
    }
    const float y = recipe_.Has("near") ? deck.front : deck.back;
    for (int i = 0; i <= 6; ++i) {
      const Vector2 foot = OnMap(deck.left + width * float(i) / 6, y);
      list_.Fill(Rect{foot.x - 2.5f, foot.y, 5, 30}, 2, kTrim);
    }
    // After the posts, so that it covers their upper ends: they are 30 high, and the beam hangs
    // from 30 down to 23.
    Beam(OnMap(deck.left, y, 30), OnMap(deck.right, y, 30), kCoral);
  }

  // An empty board on two posts.
  void Signboard() {
    for (const float x : {-56.f, 48.f}) list_.Fill(Rect{x, -6, 8, 50}, 2, Color::Hex(0x9A5F42));
    // The face below is smaller by 7 on every side, and what is left of this one is the frame.
    list_.Fill(Rect{-84, 28, 168, 84}, 16, Paint(Color::Hex(0xD9995C), Color::Hex(0xB4743F)));
    list_.Fill(Rect{-77, 35, 154, 70}, 11, Color::Hex(0xFFFAF0));
  }

  // The walls rise with the step in the picture's name.
  void Site() {
    const float width = Cells(recipe_.cellsAcross, 2), depth = Cells(recipe_.cellsDown, 2);
    const Plan plot = Plot(width, depth, Color::Hex(0xE9CF9E), 2, 40);
    const Plan slab = plot.Grown(-.24f);
    Walls(slab, 20, Color::Hex(0xD9CFC2), std::nullopt);
    Flat(slab, 20, Color::Hex(0xE6DDD0));
    // Steps 0 to 3 give 0, 16, 32 or 48 units. Text without a number counts as 0, which leaves the
    // bare slab. On top of the slab's 20 the highest walls reach 68 and stay below the beams'
    // upper edge at 74.
    const float risen = 16 * float(std::clamp(std::atoi(recipe_.star.c_str()), 0, 3));
    const Color wood = Color::Hex(0xF5B765);
    const Vector2 posts[] = {{slab.left, slab.back},
                             {slab.right, slab.back},
                             {slab.left, slab.front},
                             {slab.right, slab.front},
                             {slab.MiddleX(), slab.front}};
    // The two far beams come before the walls and the near ones at the very end, so the walls
    // stand inside the frame.
    Beam(OnMap(slab.left, slab.back, 74), OnMap(slab.right, slab.back, 74), wood);
    Beam(OnMap(slab.left, slab.back, 74), OnMap(slab.left, slab.front, 74), Shade(wood, .9f));
    if (risen > 0) {
      Walls(slab.Grown(-.12f), risen, Color::Hex(0xE9A27C), std::nullopt, 20);
      Flat(slab.Grown(-.12f), 20 + risen, Color::Hex(0xF6D3B8));
    }
    for (const Vector2 post : posts) {
      if (risen > 0 && post == posts[0]) continue;  // behind the walls
      const Vector2 foot = OnMap(post.x, post.y, 18);
      // Two halves, the right one darker, make the post look square. It runs from 18 to 80, from
      // just under the top of the slab to past the beams.
      list_.Fill(Rect{foot.x - 3, foot.y, 3, 62}, wood);
      list_.Fill(Rect{foot.x, foot.y, 3, 62}, Shade(wood, .82f));
    }
    Beam(OnMap(slab.left, slab.front, 74), OnMap(slab.right, slab.front, 74), wood);
    Beam(OnMap(slab.right, slab.back, 74), OnMap(slab.right, slab.front, 74), Shade(wood, .82f));
  }

 private:
  static float Cells(int given, int otherwise) { return float(given > 0 ? given : otherwise); }

  // The corners must go round the shape, as it is cut into two triangles along a to c. a and b get
  // the upper colour, c and d the lower, and it changes evenly between them.
  void Quad(Vector2 a, Vector2 b, Vector2 c, Vector2 d, const Color& upper, const Color& lower) {
    const DrawList::Point corners[4] = {{a, {}, upper}, {b, {}, upper}, {c, {}, lower}, {d, {}, lower}};
    static constexpr int kTwo[6] = {0, 1, 2, 0, 2, 3};
    list_.Mesh(corners, kTwo, nullptr);
  }

  // Runs along the front edge and ends at the front right corner, where RightWall begins, so both
  // walls meet without a gap. foot lifts the whole wall, for what stands on a roof.
  static Wall LeftWall(const Plan& plan, float foot = 0) {
    return {OnMap(plan.left, plan.front, foot), OnMap(plan.right, plan.front, foot), kLeft, plan.Width()};
  }
  static Wall RightWall(const Plan& plan, float foot = 0) {
    return {OnMap(plan.right, plan.front, foot), OnMap(plan.right, plan.back, foot), kRight, plan.Depth()};
  }

  // from and to are shares of the wall, low and high are units above its foot. The light runs from
  // top to foot over the panel itself, not over the wall.
  void Panel(const Wall& wall, float from, float to, float low, float high, const Color& color) {
    Quad(wall.At(from, high), wall.At(to, high), wall.At(to, low), wall.At(from, low),
         Shade(color, wall.light.top), Shade(color, wall.light.foot));
  }

  void Flat(const Plan& plan, float high, const Color& color) {
    Quad(OnMap(plan.left, plan.back, high), OnMap(plan.right, plan.back, high),
         OnMap(plan.right, plan.front, high), OnMap(plan.left, plan.front, high), color, color);
  }

  // The ground that belongs to the house, and the shadow of what stands on it.
  Plan Plot(float width, float depth, const Color& color, float high, float houseHeight) {
    const Plan footprint{-width / 2, -depth / 2, width / 2, depth / 2};
    const Plan plot = footprint.Grown(-.06f), house = footprint.Grown(-.3f);
    // The shadow falls to the right, .83 cells long for a height of 100.
    const float length = houseHeight / 120;
    const Color shadow = Color::Hex(0x27402B, .2f);
    Quad(OnMap(house.left, house.back), OnMap(house.right + length, house.back),
         OnMap(house.right + length, house.front), OnMap(house.left, house.front), shadow, shadow);
    for (const Wall& wall : {LeftWall(plot, -high), RightWall(plot, -high)})
      Panel(wall, 0, 1, 0, high, Shade(color, .8f));
    Flat(plot, 0, color);
    // The ground just drawn has covered the first shadow where they overlap, so the strip between
    // house and edge is darkened again. Thus no spot is darkened twice.
    Quad(OnMap(house.right, house.back), OnMap(plot.right, house.back), OnMap(plot.right, house.front),
         OnMap(house.right, house.front), shadow, shadow);
    return plot;
  }

  void Walls(const Plan& plan, float high, const Color& color, std::optional<Color> plinth, float foot = 0) {
    for (const Wall& wall : {LeftWall(plan, foot), RightWall(plan, foot)}) {
      Panel(wall, 0, 1, 0, high, color);
      // Laid over the lowest 6 units of the wall, so it must come after it.
      if (plinth) Panel(wall, 0, 1, 0, 6, *plinth);
    }
  }

  // The triangle of a wall under the roof.
  void Gable(const Plan& plan, float high, float rise, bool turned, const Color& color) {
    // The gable is on the side where the ridge ends: the left wall if turned, else the right.
    // GableRoof must be given the same plan, heights and turned to fit on it.
    const Wall wall = turned ? LeftWall(plan) : RightWall(plan);
    const DrawList::Point corners[3] = {{wall.At(0, high), {}, Shade(color, wall.light.top)},
                                        {wall.At(1, high), {}, Shade(color, wall.light.top)},
                                        {wall.At(.5f, high + rise), {}, Shade(color, wall.light.top)}};
    static constexpr int kOne[3] = {0, 1, 2};
    list_.Mesh(corners, kOne, nullptr);
  }

  void GableRoof(const Plan& plan, float high, float rise, bool turned, const Color& color) {
    constexpr float kEaves = .12f, kBoard = 5;
    const float half = (turned ? plan.Width() : plan.Depth()) / 2;
    // The eaves go on with the slope of the roof beyond the wall. With a rise of 38 and half a
    // depth of .7, they hang 38 * .12 / .7 = 6.5 units lower than its top.
    const float drop = rise * kEaves / half;
    // Works for both directions of the ridge, so the rest need not ask. side 0 is the ridge, and 1
    // is the eaves of the slope that is seen, at height high - drop.
    const auto at = [&](float along, float side) {  // along the ridge 0 to 1, side -1 to 1 across it
      const float from = (turned ? plan.back : plan.left) - kEaves,
                  to = (turned ? plan.front : plan.right) + kEaves;
      const float ridge = turned ? plan.MiddleX() : plan.MiddleY();
      const float a = from + (to - from) * along, b = ridge + side * (half + kEaves);
      const float z = high + rise - std::abs(side) * (rise + drop);
      return turned ? OnMap(b, a, z) : OnMap(a, b, z);
    };
    const Vector2 down(0, -kBoard);
    // The far slope shows only the board at its end.
    const Color board = Shade(kTrim, turned ? .97f : .85f);
    Quad(at(1, 0), at(1, -1), at(1, -1) + down, at(1, 0) + down, board, board);
    const float sideLight = turned ? .84f : 1;
    constexpr int kBands = 4;
    // Four bands from ridge to eaves, each a little darker: factors 1.05, 1.00, .95 and .90. The
    // steps between them look like rows of tiles.
    for (int i = 0; i < kBands; ++i) {
      const float upper = float(i) / kBands, lower = float(i + 1) / kBands;
      const Color band = Shade(color, (1.05f - .05f * float(i)) * sideLight);
      Quad(at(0, upper), at(1, upper), at(1, lower), at(0, lower), band, Shade(band, .97f));
    }
    const Color edge = Shade(color, .78f * sideLight);
    Quad(at(0, 1), at(1, 1), at(1, 1) + down * .6f, at(0, 1) + down * .6f, edge, edge);
    // Last, so that the board at the near end covers the ends of the bands.
    Quad(at(1, 0), at(1, 1), at(1, 1) + down * .6f, at(1, 0) + down * .6f, board, board);
  }

  void Pyramid(const Plan& plan, float high, float rise, const Color& color) {
    const Vector2 top = OnMap(plan.MiddleX(), plan.MiddleY(), high + rise);
    const Vector2 left = OnMap(plan.left, plan.front, high), front = OnMap(plan.right, plan.front, high),
                  right = OnMap(plan.right, plan.back, high), back = OnMap(plan.left, plan.back, high);
    static constexpr int kOne[3] = {0, 1, 2};
    const auto slope = [&](Vector2 a, Vector2 b, float light) {
      const DrawList::Point corners[3] = {{top, {}, Shade(color, 1.06f * light)},
                                          {a, {}, Shade(color, .94f * light)},
                                          {b, {}, Shade(color, .94f * light)}};
      list_.Mesh(corners, kOne, nullptr);
    };
    // The two far slopes come first, since the near ones may cover them. The four lights differ so
    // that the edges between the slopes show.
    slope(back, left, .96f), slope(right, back, .82f);
    slope(left, front, 1), slope(front, right, .84f);
    const Vector2 down(0, -3);
    Quad(left, front, front + down, left + down, Shade(color, .76f), Shade(color, .76f));
    Quad(front, right, right + down, front + down, Shade(color, .66f), Shade(color, .66f));
  }

  // A floor with a low wall around it. The inner faces of the far sides come before the outer
  // walls, and the rims come last to close the top over both.
  void FlatRoof(const Plan& plan, float high, const Color& color) {
    constexpr float kParapet = 9, kWide = .13f;
    const Plan outer = plan.Grown(.05f), inner = outer.Grown(-kWide);
    Flat(inner, high, color);
    // The inner faces of the far sides.
    const Color behind = Shade(kTrim, .8f), beside = Shade(kTrim, .88f);
    Quad(OnMap(inner.left, inner.back, high + kParapet), OnMap(inner.right, inner.back, high + kParapet),
         OnMap(inner.right, inner.back, high), OnMap(inner.left, inner.back, high), beside, beside);
    Quad(OnMap(inner.left, inner.front, high + kParapet), OnMap(inner.left, inner.back, high + kParapet),
         OnMap(inner.left, inner.back, high), OnMap(inner.left, inner.front, high), behind, behind);
    Walls(outer, kParapet, kTrim, std::nullopt, high);
    // The four strips between outer and inner. They overlap at the corners, which does not show,
    // as they share one opaque colour.
    const Plan rims[] = {{outer.left, outer.back, outer.right, inner.back},
                         {outer.left, outer.back, inner.left, outer.front},
                         {inner.right, outer.back, outer.right, outer.front},
                         {outer.left, inner.front, outer.right, outer.front}};
    for (const Plan& rim : rims) Flat(rim, high + kParapet, kWhite);
  }

  // The width is a share of the wall, while frame and height are in units, so on a longer wall a
  // window is wider but its frame is not. It is built in layers: frame, glass, middle bar, then
  // flowers over the lower frame. No colour means no flowers.
  void Window(const Wall& wall, float across, float low, bool lit, std::optional<Color> flowers) {
    constexpr float kWide = .22f, kHigh = 17, kFrame = 3;
    const float frame = wall.Across(kFrame), end = across + kWide;
    Panel(wall, across - frame, end + frame, low - kFrame, low + kHigh + kFrame, kWhite);
    Glass(wall, across, end, low, low + kHigh, lit);
    const float middle = across + kWide / 2;
    Panel(wall, middle - frame / 3, middle + frame / 3, low, low + kHigh, kWhite);
    if (flowers) Panel(wall, across - frame, end + frame, low - 7, low - 2, *flowers);
  }

  void TallWindow(const Wall& wall, float across) {
    const float frame = wall.Across(2.5f), end = across + .12f, middle = (across + end) / 2;
    Panel(wall, across - frame, end + frame, 13, 48, Color::Hex(0xE7DDF6));
    Glass(wall, across, end, 15, 46, false);
    Panel(wall, middle - frame / 3, middle + frame / 3, 15, 46, Color::Hex(0xE7DDF6));
  }

  void Glass(const Wall& wall, float from, float to, float low, float high, bool lit) {
    const Color upper = lit ? Color::Hex(0xFFE9A8) : Color::Hex(0xBFE9F5);
    const Color lower = lit ? Color::Hex(0xFFC95E) : Color::Hex(0x6FB9D6);
    Quad(wall.At(from, high), wall.At(to, high), wall.At(to, low), wall.At(from, low),
         Shade(upper, wall.light.top), Shade(lower, wall.light.foot));
  }

  void Door(const Wall& wall, float across, const Color& color, float high = 26) {
    const float frame = wall.Across(2.5f), end = across + .2f;
    Panel(wall, across - frame, end + frame, 0, high + 2.5f, kWhite);
    Panel(wall, across, end, 0, high, color);
    // Glass and handle follow the height of the door: at 26 the glass runs from 15.6 to 22.9, and
    // in a higher door both move up.
    Glass(wall, across + .04f, end - .04f, high * .6f, high * .88f, false);
    Panel(wall, end - .05f, end - .02f, high * .38f, high * .5f, Color::Hex(0xFFD873));
  }

  void Awning(const Wall& wall, float high, const Color& color) {
    // With an odd number, both ends get the given colour, as even stripes take it.
    constexpr int kStripes = 9;
    constexpr float kDown = 10, kOut = .24f;
    const bool left = wall.light.top == kLeft.top;
    // Away from the wall: the left one faces the front, the right one faces right.
    const Vector2 out = left ? OnMap(0, kOut) : OnMap(kOut, 0);
    for (int i = 0; i < kStripes; ++i) {
      const float from = float(i) / kStripes, to = float(i + 1) / kStripes;
      const Color stripe = i % 2 ? Color::Hex(0xFFF6E6) : color;
      const Vector2 low = out + Vector2(0, -kDown);
      const Vector2 a = wall.At(from, high), b = wall.At(to, high), c = b + low, d = a + low;
      Quad(a, b, c, d, Shade(stripe, wall.light.top * 1.04f), Shade(stripe, wall.light.top * .96f));
      // The edge that hangs straight down, 4 units high and darker than the cloth.
      Quad(d, c, c + Vector2(0, -4), d + Vector2(0, -4), Shade(stripe, wall.light.foot * .92f),
           Shade(stripe, wall.light.foot * .92f));
    }
  }

  // low is where the shaft starts and high where the cap begins, so the whole ends at high + 5.
  void Chimney(float x, float y, float low, float high) {
    const Plan plan{x - .1f, y - .1f, x + .1f, y + .1f}, cap = plan.Grown(.03f);
    Walls(plan, high - low, kBrick, std::nullopt, low);
    Walls(cap, 5, Shade(kBrick, .95f), std::nullopt, high);
    Flat(cap, high + 5, Shade(kBrick, .7f));
  }

  void Smoke(Vector2 at) {
    const float radii[] = {6, 8, 10};
    for (int i = 0; i < 3; ++i) {
      // Every puff is higher, further right, larger and fainter than the one before: opacity .85,
      // .60, then .35.
      list_.Disc(at + Vector2(7.0f * float(i), 13.0f * float(i)), radii[i],
                 kWhite.WithAlpha(.85f - .25f * float(i)));
    }
  }

  void Clock(const Wall& wall, const Color& frame) {
    Panel(wall, .16f, .84f, 14, 40, frame);
    Panel(wall, .24f, .76f, 17, 37, kWhite);
    const Color hand = Color::Hex(0x43243A);
    const Vector2 middle = wall.At(.5f, 27);
    // One line through three points gives both hands, joined in the middle. Heights count from the
    // foot of the tower's wall.
    const Vector2 hands[] = {wall.At(.5f, 35), middle, wall.At(.66f, 26)};
    list_.Line(hands, 2, hand);
  }

  void Flag(Vector2 foot) {
    list_.Fill(Rect{foot.x - 1, foot.y, 2, 34}, Color::Hex(0x8A5A4A));
    const Vector2 cloth[] = {foot + Vector2(1, 34), foot + Vector2(24, 27), foot + Vector2(1, 20)};
    list_.Polygon(cloth, kCoral);
  }

  void Beam(Vector2 from, Vector2 to, const Color& color) {
    const Vector2 down(0, -7);
    Quad(from, to, to + down, from + down, color, Shade(color, .95f));
  }

  // Does nothing for a recipe without glyphs, so callers need not ask. The post is 20 high and the
  // picture starts at 12, covering its upper end.
  void Sign(Vector2 foot) {
    if (recipe_.glyphs.empty()) return;
    constexpr float kHigh = 48;
    list_.Fill(Rect{foot.x - 2, foot.y, 4, 20}, Color::Hex(0x9A5F42));
    signs_.push_back(std::make_unique<StoredImage>(Sticker(recipe_.glyphs.front(), 144)));
    StoredImage& sign = *signs_.back();
    list_.Picture(sign, {0, 0, float(sign.Width()), float(sign.Height())},
                  {foot.x - kHigh / 2, foot.y + 12, kHigh, kHigh});
  }

  void Stand(std::string_view glyph, Vector2 foot, float high) {
    // The image is asked for at the size it is shown in the baked picture: 40 units give 80
    // pixels.
    signs_.push_back(std::make_unique<StoredImage>(Outdoors(recipe_, glyph, int(high * kPixelsPerUnit))));
    StoredImage& image = *signs_.back();
    list_.Picture(image, {0, 0, float(image.Width()), float(image.Height())},
                  {foot.x - high / 2, foot.y - high * .12f, high, high});
  }

  const Recipe& recipe_;
  Baker baker_;
  DrawList& list_;
  // Held by pointer, so an image keeps its address when the vector grows. They live as long as the
  // builder, and so until after Finish has drawn the list.
  std::vector<std::unique_ptr<StoredImage>> signs_;
};

}  // namespace

// An unknown kind gives an empty result, before anything is baked. "cottage" and "house" share one
// method and differ only in their floors.
std::optional<Dish> CookBuilding(const Recipe& recipe) {
  Builder builder(recipe);
  if (recipe.kind == "cottage") {
    builder.Cottage(1);
  } else if (recipe.kind == "house") {
    builder.Cottage(2);
  } else if (recipe.kind == "shop") {
    builder.Shop();
  } else if (recipe.kind == "kiosk") {
    builder.Kiosk();
  } else if (recipe.kind == "hall") {
    builder.Hall();
  } else if (recipe.kind == "block") {
    builder.Block();
  } else if (recipe.kind == "park") {
    builder.Park();
  } else if (recipe.kind == "bridge") {
    builder.Bridge();
  } else if (recipe.kind == "signboard") {
    builder.Signboard();
  } else if (recipe.kind == "site") {
    builder.Site();
  } else {
    return {};
  }
  return builder.Finish();
}

}  // namespace platform
