/*
 * Builds people, vehicles and creatures from simple solids and bakes each into a picture for the
 * map. CookTraffic picks a builder by the recipe's kind; the builder takes its heading from the
 * star, adds parts to a Figure and returns it for baking. Within a figure x points forwards, y to
 * the right and z up from the ground. People share one path: a function sets a Pose, drawing what
 * is ridden or held, and Body then hangs limbs, head and hat on it. Parts that must cover others
 * are added later or sorted by depth.
 */
#include <cmath>
#include <cstdlib>

#include "platform/draw/pictures/figure.h"

// Who walks and drives over the map. The star of the name says from which side: "south_3" and "north_3" are
// the fourth of eight pictures of a walk, "idle_3" of a wave, "turn_3" the fourth of sixteen headings.
namespace platform {
namespace {

constexpr Color kInk = Color::Hex(0x43243A), kTyre = Color::Hex(0x4B3F52), kGlass = Color::Hex(0x9AD6EC),
                kCream = Color::Hex(0xFFF7EA), kLamp = Color::Hex(0xFFE27A), kRed = Color::Hex(0xE2574C);
// Degrees, turning from the map's x axis to its y axis. The axes run to the lower right and lower
// left, so 45 looks straight at the viewer and 270 to the upper right.
constexpr float kTowardsX = 0, kTowardsEye = 45, kTowardsY = 90, kAway = 270;
// Index 0 is the left side and 1 the right, in step with the feet and hands of a Pose. Multiplying
// by it mirrors a part.
constexpr float kSides[] = {-1, 1};

float NumberOf(const Recipe& recipe) {
  // "south_3" gives 3. Without an underscore the search gives npos, and adding 1 wraps to 0, so
  // the star is read from its start; one without digits there counts as 0.
  return float(std::atoi(recipe.star.c_str() + (recipe.star.find_last_of('_') + 1)));
}

float HeadingOf(const Recipe& recipe) {
  // "turn_0" looks along y, and "turn_3" is 3 * 22.5 degrees further, at 157.5.
  if (recipe.star.starts_with("turn")) return kTowardsY + NumberOf(recipe) * 360 / 16;
  if (recipe.star.starts_with("idle")) return kTowardsEye;
  return recipe.star.starts_with("north") || recipe.star == "02" ? kAway : kTowardsY;
}

// --- People. Their colours: top, trousers, hair, skin.

struct Outfit {
  // Colours count by their place in the line: two of them set top and trousers, while hair and
  // skin keep their defaults.
  explicit Outfit(const Recipe& recipe)
      : top(recipe.ColorOr(0, kRed)),
        trousers(recipe.ColorOr(1, Color::Hex(0x3F5C8C))),
        hair(recipe.ColorOr(2, Color::Hex(0x6B4430))),
        skin(recipe.ColorOr(3, Color::Hex(0xFFD2AE))) {}

  Color top, trousers, hair, skin;
};

struct Pose {
  Vector3 hip{0, 0, 11};
  float lean = 0;
  Vector3 feet[2], hands[2];  // left, right
};

void Head(Figure& figure, const Recipe& recipe, const Vector3& at) {
  const Outfit outfit(recipe);
  // The hair is the larger ball, set back and up. It ends at 5.7 in front and the face at 6.7, so
  // the face looks out in front while hair covers the back.
  figure.Ball(at + Vector3(-.9f, 0, .9f), 6.6f, outfit.hair);
  figure.Ball(at + Vector3(1.2f, 0, -.5f), 5.5f, outfit.skin);
  for (const float side : kSides) {
    figure.Ball(at + Vector3(5.6f, 2.2f * side, 1), .85f, kInk);
    if (recipe.Has("pigtails")) figure.Ball(at + Vector3(-2.5f, 7 * side, -1), 2.8f, outfit.hair);
  }
  if (recipe.Has("bun")) figure.Ball(at + Vector3(-3, 0, 7), 3.2f, outfit.hair);
}

void Hat(Figure& figure, const Recipe& recipe, const Vector3& head) {
  // The fifth colour, after the four of the outfit; without it the hat matches the top.
  const Color color = recipe.ColorOr(4, Outfit(recipe).top);
  if (recipe.Has("hat")) figure.Cone(head.z + 5.5f, 8.5f, head.z + 6, 8.5f, color, head.x - 1);
  if (recipe.Has("cap")) figure.Cone(head.z + 5, 4, head.z + 5.5f, 4, Shade(color, .88f), head.x + 3.5f);
  // Brim and peak differ, but both kinds share this crown, which narrows towards its top.
  if (recipe.Has("hat") || recipe.Has("cap")) {
    figure.Cone(head.z + 5.5f, 5.4f, head.z + 8.5f, 4, color, head.x - 1);
  }
}

void Body(Figure& figure, const Recipe& recipe, const Pose& pose) {
  const Outfit outfit(recipe);
  // All upper parts follow from the hip, so a pose moves the whole body by its hip and lean. With
  // the hip at 11 and no lean, the neck is at 18.5 and the head at 27.
  const Vector3 neck = pose.hip + Vector3(pose.lean, 0, 7.5f), head = neck + Vector3(0, 0, 8.5f);
  const auto mount = figure.Mark();  // all that he rides lies behind him
  const bool wearsSkirt = recipe.Has("skirt");
  for (int i = 0; i < 2; ++i) {
    const Vector3 aside(0, kSides[i], 0);
    // Under a skirt the trouser colour goes to the skirt, and the legs are bare.
    figure.Limb(pose.hip + aside * 2, pose.feet[i], 1.9f, wearsSkirt ? outfit.skin : outfit.trousers);
    figure.Limb(pose.feet[i], pose.feet[i] + Vector3(2, 0, 0), 1.9f, kInk);
    figure.Limb(neck + aside * 4.6f, pose.hands[i], 1.6f, Shade(outfit.top, .93f));
    figure.Ball(pose.hands[i], 1.8f, outfit.skin);
  }
  if (wearsSkirt) figure.Cone(pose.hip.z - 3, 6, pose.hip.z + 4, 3.6f, outfit.trousers, pose.hip.x);
  figure.Limb(pose.hip + Vector3(0, 0, 3), neck, 4.3f, outfit.top);
  Head(figure, recipe, head);
  // Sorts only what was added since the mark. The hat comes after the sort, so it stays on top of
  // the head from each side.
  figure.SortByDepth(mount);
  Hat(figure, recipe, head);
}

// One full turn of the phase is two steps. At 0 the legs pass each other, the right foot is lifted
// by 2 and the hip is highest at 11.3; at a quarter turn the right foot is 6 ahead, the left 6
// behind, and the hip is down at 10.5. Hands swing against the feet.
Pose Striding(float phase) {
  Pose pose{.hip = {0, 0, 10.5f + .8f * std::abs(std::cos(phase))}};
  for (int i = 0; i < 2; ++i) {
    const float side = kSides[i], swing = std::sin(phase) * side;
    pose.feet[i] = {6 * swing, 2.2f * side, 1.8f + std::max(0.f, 2 * std::cos(phase) * side)};
    pose.hands[i] = {-5 * swing, 5.8f * side, 11.5f};
  }
  return pose;
}

Pose Waving(float phase) {
  // A quarter turn is taken because neither foot is lifted there; the next line then brings the
  // feet together. The phase moves only the raised right hand.
  Pose pose = Striding(kPi / 2);
  pose.feet[0].x = pose.feet[1].x = pose.hands[0].x = 0;
  pose.hands[1] = {1, 10 + 1.5f * std::sin(phase), 25};
  return pose;
}

Pose Digging(Figure& figure, float phase) {
  Pose pose = Striding(kPi / 2);
  // Turns the sine into 0 to 1. At 0 he leans forward by 3 with the blade down at (19, 0, 3); at 1
  // he leans back by 1 and the blade is up at (14, 0, 33). Both hands hold the same spot on the
  // handle.
  const float raised = (1 + std::sin(phase)) / 2;
  pose.lean = 3 - 4 * raised;
  pose.hands[0] = pose.hands[1] = {8, 0, 12 + 10 * raised};
  const Vector3 blade(19 - 5 * raised, 0, 3 + 30 * raised);
  figure.Limb(pose.hands[0], blade, .9f, Color::Hex(0xA9714B));
  figure.Ball(blade, 3, Color::Hex(0xB9AFBA));
  return pose;
}

Pose Skating(Figure& figure, float phase) {
  Pose pose{.hip = {0, 0, 13}, .lean = 3};
  for (int i = 0; i < 2; ++i) {
    // Cut off at 0, so that one leg pushes back and outwards while the other glides. The hand of
    // the pushing side comes forward.
    const float side = kSides[i], push = std::max(0.f, std::sin(phase) * side);
    pose.feet[i] = {1 - 7 * push, (2.2f + 4 * push) * side, 4.5f};
    pose.hands[i] = {2 + 6 * push, 7 * side, 15};
    // The feet are at 4.5, so rollers of radius 1.5 set 3 lower just touch the ground.
    for (const float roll : {-1.f, 3.f}) figure.Ball(pose.feet[i] + Vector3(roll, 0, -3), 1.5f, kLamp);
  }
  return pose;
}

Pose Cycling(Figure& figure, float phase) {
  Pose pose{.hip = {-4, 0, 18}, .lean = 4};
  for (const float end : kSides) {
    figure.Wheel({11 * end, 0, 7}, 7, 1.5f, kTyre);
    figure.Wheel({11 * end, 0, 7}, 4.8f, 1.5f, kCream);
  }
  figure.Limb({-11, 0, 7}, {8, 0, 17}, 1.1f, kRed);
  figure.Limb({11, 0, 8}, {8, 0, 21}, 1.1f, kRed);
  figure.Limb({8, -4, 21}, {8, 4, 21}, .9f, kInk);
  for (int i = 0; i < 2; ++i) {
    const float side = kSides[i];
    // The feet circle at a radius of 3 around a crank 8 above the ground, half a turn apart
    // because of the side's sign. Hip and hands stay still.
    pose.feet[i] = {3 * std::sin(phase) * side, 3 * side, 8 + 3 * std::cos(phase) * side};
    pose.hands[i] = {8, 4.5f * side, 21};
  }
  return pose;
}

Figure Walker(const Recipe& recipe) {
  Figure figure(HeadingOf(recipe), recipe.Has("child") ? .95f : 1.15f);
  // Eight pictures make one round: number 2 is a quarter turn, and number 8 would look like number
  // 0.
  const float phase = NumberOf(recipe) / 8 * 2 * kPi;
  figure.Shadow(recipe.Has("bicycle") ? 36 : 16, 14);
  const auto pose = [&] {
    if (recipe.Has("bicycle")) return Cycling(figure, phase);
    if (recipe.star.contains("dig")) return Digging(figure, phase);
    if (recipe.star.starts_with("idle")) return Waving(phase);
    return recipe.Has("skates") ? Skating(figure, phase) : Striding(phase);
  };
  // The pose is worked out before Body starts, so a bicycle or spade is already in the figure when
  // Body sets its mark, and stays behind the person.
  Body(figure, recipe, pose());
  return figure;
}

Figure Skier(const Recipe& recipe) {
  // The star gives only the heading here; the pose is the same for each number.
  Figure figure(HeadingOf(recipe), 1.15f);
  figure.Shadow(38, 16);
  Pose pose{.hip = {-2, 0, 10}, .lean = 4};
  for (int i = 0; i < 2; ++i) {
    const float side = kSides[i];
    pose.feet[i] = {0, 3 * side, 2.5f};
    pose.hands[i] = {7, 6.5f * side, 13};
    // Skis and poles go in before Body, which draws the person over them.
    figure.Limb({-15, 3 * side, .5f}, {16, 3 * side, .5f}, 1.2f, kLamp);
    figure.Limb(pose.hands[i], {-9, 9 * side, 2}, .6f, kInk);
  }
  Body(figure, recipe, pose);
  return figure;
}

Figure WaterBike(const Recipe& recipe) {
  Figure figure(HeadingOf(recipe), 1.15f);
  figure.Shadow(64, 30, Color::White.WithAlpha(.55f));
  // The fifth colour again, since the first four dress the rider. A rider with a hat therefore
  // wears the colour of the hull.
  figure.Block({-18, 14, 6, 0}, {-20, 24, 9, 7}, recipe.ColorOr(4, kCream));
  Pose pose{.hip = {-6, 0, 15}, .lean = 4};
  figure.Limb({12, 0, 9}, {7, 0, 18}, 2, kTyre);
  for (int i = 0; i < 2; ++i) {
    pose.feet[i] = {0, 5 * kSides[i], 9};
    pose.hands[i] = {7, 4.5f * kSides[i], 19};
  }
  Body(figure, recipe, pose);
  return figure;
}

// --- Vehicles

void Wheels(Figure& figure, std::initializer_list<float> axles, float half, float radius, bool near) {
  for (const float side : kSides) {
    // A call draws one side only. Car calls this for the far side before its body and for the near
    // side after it, so the body hides the far wheels and the near ones cover the body.
    if (figure.IsNearSide(side) != near) continue;
    for (const float axle : axles) {
      // The centre is as high as the radius, so the wheel stands on the ground.
      figure.Wheel({axle, (half - 1) * side, radius}, radius, 4, kTyre);
      if (near) figure.Wheel({axle, (half + 1) * side, radius}, radius * .45f, .6f, kCream);
    }
  }
}

Figure Car(const Recipe& recipe) {
  const Color paint = recipe.ColorOr(0, kRed);
  Figure figure(HeadingOf(recipe));
  figure.Shadow(68, 40);
  Wheels(figure, {-17, 17}, 14, 6.5f, false);
  const auto body = figure.Block({-28, 28, 14, 5}, {-28, 28, 14, 14}, paint);
  figure.Block({-28, 28, 14, 14}, {-26, 24, 12.5f, 17}, paint);
  // Panes are placed in fractions of their face: .08 to .3 and .7 to .92 leave the same margin at
  // both ends.
  for (const float across : {.08f, .7f}) {
    figure.Pane(body[Figure::Front], {across, .45f, .22f, .42f}, kLamp);
    figure.Pane(body[Figure::Back], {across, .5f, .22f, .35f}, Color::Hex(0xB02A36));
  }
  for (const auto end : {Figure::Front, Figure::Back}) figure.Pane(body[end], {0, 0, 1, .25f}, kCream);

  const bool isVan = recipe.Has("van");
  // Both cabins end at the same place in front; a van's starts further back and has a higher,
  // longer roof.
  const Figure::Floor sill{isVan ? -26.f : -21.f, 13, 12.5f, 17},
      roof{isVan ? -25.f : -15.f, 6, 10.5f, isVan ? 31.f : 28.f};
  const auto cabin = figure.Block(sill, roof, recipe.ColorOr(1, paint));
  for (const auto end : {Figure::Front, Figure::Back})
    figure.Pane(cabin[end], {.08f, .1f, .84f, .74f}, kGlass);
  for (const auto side : {Figure::Left, Figure::Right}) {
    for (const float across : {.07f, .53f}) figure.Pane(cabin[side], {across, .1f, .4f, .74f}, kGlass);
  }
  if (recipe.Has("taxi")) figure.Block({-7, -2, 5, 28}, {-6, -3, 4.5f, 32}, kCream);
  Wheels(figure, {-17, 17}, 14, 6.5f, true);
  return figure;
}

// Trains run along x, forwards and backwards alike.
Figure Wagon(const Recipe& recipe) {
  constexpr float kEnd = 148, kHalf = 27;
  constexpr int kWindows = 7;
  const Color paint = recipe.ColorOr(0, kRed);
  // The star isn't read, so the heading is fixed, and the details below go only on the right side
  // and the front.
  Figure figure(kTowardsX);
  figure.Shadow(2 * kEnd + 30, 2 * kHalf + 16);
  figure.Block({-kEnd - 8, kEnd + 8, 8, 12}, {-kEnd - 8, kEnd + 8, 8, 18}, kTyre);
  Wheels(figure, {-116, -88, 88, 116}, kHalf - 2, 11, true);
  const auto body = figure.Block({-kEnd, kEnd, kHalf, 13}, {-kEnd, kEnd, kHalf, 58}, paint);
  figure.Block({-kEnd - 2, kEnd + 2, kHalf + 2, 58}, {-kEnd + 8, kEnd - 8, kHalf - 10, 68}, kCream);
  for (const Figure::Face& face : body) figure.Pane(face, {0, .18f, 1, .1f}, kLamp);
  for (int i = 0; i < kWindows; ++i) {
    // Each window has a seventh of the side and fills .66 of it from .17 on, which leaves equal
    // gaps around it.
    figure.Pane(body[Figure::Right], {(float(i) + .17f) / kWindows, .42f, .66f / kWindows, .42f}, kGlass);
  }
  figure.Pane(body[Figure::Front], {.14f, .42f, .72f, .42f}, kGlass);
  // Stands on the roof, whose top is at 68, near the front end, and widens upwards.
  if (recipe.Has("engine")) figure.Cone(68, 7, 88, 10, kTyre, 100);
  return figure;
}

Figure Saucer(const Recipe& recipe) {
  const Color hull = recipe.ColorOr(0, Color::Hex(0xB9A7EE)), pilot = Color::Hex(0x86D25A);
  Figure figure(HeadingOf(recipe));
  figure.Cone(10, 14, 17, 31, Shade(hull, .75f));
  figure.Cone(18, 31, 23, 20, hull);
  for (int i = 0; i < 8; ++i) {
    const float angle = float(i) * kPi / 4;
    // The lamps sit 45 degrees apart. The first is at the nose, and its red shows the heading of a
    // hull that is otherwise round.
    figure.Ball({26 * std::cos(angle), 26 * std::sin(angle), 20}, 2.4f, i == 0 ? kRed : kLamp);
  }
  const auto inside = figure.Mark();
  figure.Ball({0, 0, 30}, 8, pilot);
  for (const float side : kSides) figure.Ball({6.5f, 3.2f * side, 32}, 1.7f, kInk);
  // Sorts just the pilot and the eyes, leaving the hull beneath them. The glass is translucent and
  // must come last for the pilot to show through.
  figure.SortByDepth(inside);
  figure.Ball({0, 0, 29}, 14, kGlass.WithAlpha(.45f));
  return figure;
}

// A dragon child, taller than a door.
Figure Monster(const Recipe& recipe) {
  const Color hide = recipe.ColorOr(0, Color::Hex(0x4FB8A0)), crest = recipe.ColorOr(1, Color::Hex(0xF5A93B));
  Figure figure(HeadingOf(recipe));
  figure.Limb({-12, 0, 16}, {-24, 0, 9}, 8, hide);
  figure.Limb({-24, 0, 9}, {-38, 0, 12}, 4.5f, hide);
  figure.Limb({0, 0, 24}, {1, 0, 34}, 16, hide);
  // The belly lies further forward than the trunk and reaches 17.5 where the trunk ends at 16 to
  // 17, so it shows only in front.
  figure.Limb({7, 0, 23}, {7, 0, 31}, 10.5f, Color::Hex(0xFFF1C2));
  figure.Ball({4, 0, 58}, 16, hide);
  figure.Limb({17, -3, 54}, {17, 3, 54}, 8.5f, Shade(hide, 1.15f));
  for (const Vector3 spike : {Vector3(-2, 0, 75), {-12, 0, 66}, {-16, 0, 44}, {-18, 0, 32}, {-27, 0, 18}}) {
    figure.Ball(spike, 4.5f, crest);
  }
  for (const float side : kSides) {
    figure.Limb({0, 9 * side, 14}, {4, 10 * side, 6}, 6.5f, Shade(hide, .92f));
    figure.Limb({4, 15 * side, 38}, {13, 17 * side, 32}, 4, Shade(hide, .92f));
    figure.Ball({14, 7.5f * side, 66}, 4.6f, Color::White);
    figure.Ball({16.5f, 7.5f * side, 66.5f}, 2.3f, kInk);
    figure.Ball({24, 3 * side, 58}, 1, kInk);
  }
  // Sorted once after all parts are in, so tail, crest and face cover each other rightly from any
  // heading.
  figure.SortByDepth();
  return figure;
}

Figure GroundShadow(const Recipe&) {
  Figure figure(kTowardsX);
  figure.Shadow(54, 54);
  return figure;
}

// Seen from above, its nose up, in layers that lie over each other: its rubber "ring", the car, its "driver".
Dish BumperCar(const Recipe& recipe) {
  Baker baker(1);
  DrawList& list = baker.list;
  const Color paint = recipe.ColorOr(0, kRed);
  const Rect car = Rect::Around({}, {104, 136});
  // One layer per recipe, and "ring" wins if both words are there. Within a layer, later shapes
  // cover earlier ones.
  if (recipe.Has("ring")) {
    list.Fill(car, 46, Paint(kTyre, Shade(kTyre, .8f)));
  } else if (recipe.Has("driver")) {
    list.Fill(Rect{-44, -30, 88, 40}, 20, kCream);
    for (const float side : kSides) list.Fill(Rect::Around({side * 32, 18}, {18, 44}), 9, kCream);
    list.Disc({0, -6}, 28, Paint(Color::Hex(0x8A5A3C), Color::Hex(0x6B4430)));
    list.Fill(Rect{-15, 10, 30, 16}, 8, Color::Hex(0xFFD2AE));
  } else {
    list.Fill(car, 44, Paint(Shade(paint, 1.15f), paint));
    list.Fill(Rect{-34, -52, 68, 74}, 26, Shade(paint, .6f));
    list.Fill(Rect{-30, -48, 60, 22}, 11, kCream);
    list.Ring({0, 14}, 15, 5, kInk);
    for (const float side : kSides) list.Disc({side * 28, 50}, 9, kLamp);
    list.Fill(Rect{-5, 30, 10, 34}, 5, kCream);
  }
  // Each layer is baked with the same frame and its origin in the middle, so they fit over each
  // other and turn around one point.
  return {baker.Bake({-76, -76, 152, 152}), {76, 76}, 1};
}

}  // namespace

std::optional<Dish> CookTraffic(const Recipe& recipe) {
  // Stands apart from the table because it gives a finished Dish, not a Figure to bake.
  if (recipe.kind == "bumpercar") return BumperCar(recipe);
  static constexpr std::pair<std::string_view, Figure (*)(const Recipe&)> kKinds[] = {
      {"walker", Walker}, {"skier", Skier},   {"waterbike", WaterBike}, {"car", Car},
      {"wagon", Wagon},   {"saucer", Saucer}, {"monster", Monster},     {"groundshadow", GroundShadow}};
  for (const auto& [kind, make] : kKinds) {
    if (recipe.kind == kind) return make(recipe).Bake();
  }
  // An unknown kind gives nothing, which lets Cook go on to the next cook.
  return {};
}

}  // namespace platform
