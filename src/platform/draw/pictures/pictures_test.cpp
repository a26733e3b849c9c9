/*
 * Checks the way from a name to a sprite, from a recipe to its image, and from a stored archive
 * back to a drawn picture. The cases with the World fixture go through the loading functions and
 * the content; the others build recipes by hand and call Cook or Larder directly, setting the star
 * themselves where a name would have supplied it. Drawn results are mostly judged by single
 * pixels, chosen where only the tested feature can change the colour.
 */
#include "platform/draw/pictures/pictures.h"

#include "platform/draw/packed.h"
#include "platform/draw/pictures/larder.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/loop/world.h"

using namespace platform;

TEST_CASE_FIXTURE(World, "a picture comes by its line, a missing one as a card with its name") {
  const Ptr<Sprite> flower = Sprite::Load("hua_05");
  CHECK(flower->Name() == "hua_05");
  CHECK(flower->Area().Size() == Vector2(138, 138));
  CHECK(Sprite::Load("hua_05") == flower);
  // Compares the pixels, since two separate sprites could still show the same image.
  CHECK(flower->Picture().Pixels().pixels != Sprite::Load("hua_04")->Picture().Pixels().pixels);
  CHECK(HasPicture("Sprite/Awards/Simple/zuv_icon_goods"));
  CHECK(Sprite::Load("🪙"));

  CHECK(!HasPicture("stone_bench"));
  CHECK(!FindPicture("stone_bench"));
  // The card carries the asked name too, so Name() can't tell it from a picture; the two checks
  // above can.
  CHECK(Sprite::Load("stone_bench")->Name() == "stone_bench");
  CHECK(!Sprite::Load(""));
}

TEST_CASE_FIXTURE(World, "atlases give sprites with their bare names; sheets come in parts") {
  const Ptr<SpriteAtlas> atlas = SpriteAtlas::Load("AtlasMissionGame");
  CHECK(atlas->GetSprite("hua_05")->Name() == "hua_05");
  CHECK(!atlas->GetSprite(""));

  const auto parts = PartsOfPicture("Sprite/Map/Loading/atlas", 5, 2);
  REQUIRE(parts.size() == 10);
  CHECK(&parts[0]->Picture() == &parts[9]->Picture());
  CHECK(parts[0]->Area() == Rect{0, 48, 96, 48});
  CHECK(parts[9]->Area() == Rect{384, 0, 96, 48});
  // Half of 96 x 48 is (48, 24), and the corner at -.48, -.24 shows that the parts keep the
  // sheet's 100 pixels per unit.
  CHECK(parts[9]->Vertices()[0] == Vector2(-.48f, -.24f));
  CHECK(PartsOfPicture("no such sheet", 5, 2).empty());
}

TEST_CASE("every line of the content makes a picture") {
  for (const char* kind : {"cottage coral",
                           "cottage amber turned",
                           "house",
                           "shop 🥐",
                           "kiosk 🍦",
                           "hall 4x3 📚",
                           "site",
                           "plant 🌳",
                           "field 3x2 🌻",
                           "pond 3x3",
                           "road",
                           "fence",
                           "grass",
                           "parcel",
                           "chest #C3DDF3 #2C6FB5",
                           "bubble",
                           "item 🌷 #FFD0DA #B2345F",
                           "card 🌷",
                           "round 🌷",
                           "group 🌷",
                           "group crate",
                           "planks",
                           "plant balloon",
                           "seeds 🌷",
                           "plain 🌷",
                           "🌷"}) {
    CAPTURE(kind);
    Recipe recipe = Recipe::Read(kind);
    // A star without digits, so Step() gives 1 for every line.
    recipe.star = "_x";
    const auto dish = Cook(recipe);
    REQUIRE(dish);
    CHECK(dish->image.Drawn().width > 10);
    // An origin outside the image would put the object beside the spot where it is placed.
    CHECK(Rect{0, 0, float(dish->image.width), float(dish->image.height)}.Contains(dish->origin));
  }
  // A glyph alone is enough for a sticker, as the last entry above shows, but not behind an
  // unknown kind.
  CHECK(!Cook(Recipe::Read("nonsense 🌷")));
}

TEST_CASE("a person shows the mood of the number in his name") {
  const auto hasMood = [](std::string star) {
    Recipe recipe = Recipe::Read("person 👩 😄 😟");
    recipe.star = std::move(star);
    return Cook(recipe)->image.ColorAt(151, 35).a > 0;  // outside the round card
  };
  CHECK_FALSE(hasMood(""));
  CHECK_FALSE(hasMood("_1"));
  CHECK(hasMood("_2"));
  CHECK(hasMood("_3"));
  // Glyph() would fall back to the last of the three glyphs at step 9; a person must show no mood
  // there instead.
  CHECK_FALSE(hasMood("_9"));
}

TEST_CASE("roads open to the sides in their name") {
  const auto kerb = [](std::string_view sides, Vector2 side) {
    Recipe recipe = Recipe::Read("road");
    recipe.star = sides;
    const Dish dish = *Cook(recipe);
    // A cell reaches .5 from its middle, so .44 is just inside its edge. {.44, 0} lands 21 units
    // right and 11 down, on the lower right side; {0, .44} is its mirror on the lower left, which
    // "_sw_ne" leaves open.
    const Vector2 at = dish.origin + OnMap(side.x, side.y) * dish.pixelsPerUnit;
    return dish.image.ColorAt(int(at.x), int(at.y)) !=
           dish.image.ColorAt(int(dish.origin.x) - 40, int(dish.origin.y));
  };
  CHECK(kerb("_sw_ne", {.44f, 0}));
  CHECK(!kerb("_sw_ne", {0, .44f}));
  CHECK(!kerb("_x", {.44f, 0}));
  CHECK(kerb("_close", {0, -.44f}));
}

TEST_CASE("a picture that was drawn before is found, and drawn anew where its file is damaged") {
  Recipe recipe = Recipe::Read("item 🌷 #FFD0DA #B2345F");
  recipe.star = "_2";
  const std::map<std::string, Recipe> recipes = {{recipe.Text(), recipe}};
  const std::string path = InFolder(Folders().home, "pictures.zip");
  CHECK_FALSE(Larder(path).Find(recipe));
  std::string file = *Larder(path).Restocked(recipes);
  WriteFile(path, file);

  const Larder larder(path);
  const auto found = larder.Find(recipe);
  REQUIRE(found);
  const Dish drawn = *Cook(recipe);
  // A stored picture comes back packed and has to be unpacked before its pixels can be compared.
  CHECK(IsPacked(found->image));
  const Bitmap image = Unpacked(found->image);
  CHECK(image.Drawn() == drawn.image.Drawn());
  CHECK(image.ColorAt(69, 20) == drawn.image.ColorAt(69, 20));
  CHECK(found->origin == drawn.origin);
  // Nothing is returned when the archive already holds all the recipes.
  CHECK_FALSE(larder.Restocked(recipes));
  recipe.star = "_3";
  // The star belongs to what identifies a picture: the same line with another number isn't found.
  CHECK_FALSE(larder.Find(recipe));

  recipe.star = "_2";
  // Spoils 400 bytes from offset 100 on and leaves the start of the file as it was, so the damage
  // has to be noticed further in.
  file.replace(100, 400, 400, 'x');
  WriteFile(path, file);
  CHECK_FALSE(Larder(path).Find(recipe));
  WriteFile(path, "no archive");
  CHECK(Larder(path).Restocked(recipes));
}
