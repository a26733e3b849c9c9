/*
 * Turns names into sprites and keeps each result, so that a name asked for again gets the same
 * sprite. FindPicture looks in the map of loaded pictures first and then lets Make try a file, a
 * recipe line and a glyph; PictureOrCard adds a drawn card where all of that fails. PreparePicture
 * may start the decoding earlier on another thread, and Decode picks the result up by the bytes of
 * the file. Both maps live in one Loaded object, tied to the program and emptied when that tie is
 * cut.
 */
#include "platform/draw/pictures/pictures.h"

#include <algorithm>
#include <future>
#include <map>
#include <set>
#include <sstream>

#include "platform/content/content.h"
#include "platform/content/content_pack.h"
#include "platform/draw/pictures/cookbook.h"
#include "platform/draw/pictures/larder.h"
#include "platform/draw/text/text_layout.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

Ptr<Sprite> Serve(Dish dish, std::string_view name) {
  // The size must be read here, since the next line moves the image away.
  const Rect area{0, 0, float(dish.image.width), float(dish.image.height)};
  const Ptr<Texture> texture = New<Texture>(std::move(dish.image), std::string(LastPart(name)));
  return New<Sprite>(texture, area, dish.origin, dish.pixelsPerUnit);
}

// What other threads are decoding, or have decoded, by the bytes of the file.
auto& Prepared() {
  // Reached through a reference and never destroyed, so no future in it has to be waited for when
  // statics are torn down.
  static auto& prepared = *new std::map<std::string, std::future<std::optional<Bitmap>>>;
  return prepared;
}

std::optional<Bitmap> Decode(const std::string& bytes) {
  // Taking the entry out uses it up, as a future gives its value only once. The node also keeps
  // the key alive while get() waits, and the thread may still be reading those bytes.
  auto prepared = Prepared().extract(bytes);
  return prepared ? prepared.mapped().get() : Bitmap::Decode(bytes);
}

Ptr<Sprite> Make(std::string_view name) {
  const Cookbook& book = Cookbook::Get();
  // "Sprite/Awards/Simple/zuv_icon_goods" is tried whole, then as "zuv_icon_goods". For each of
  // the two a file comes before a line, and a file that fails to decode still leaves the line a
  // chance.
  for (const std::string_view tried : {name, LastPart(name)}) {
    if (const std::string* file = book.File(tried)) {
      if (auto image = Decode(ReadContent(*file).value_or(""))) {
        const Vector2 middle(float(image->width) / 2, float(image->height) / 2);
        return Serve({std::move(*image), middle, 1}, name);
      }
      LogWarning("The picture {} can't be read", *file);
    }
    if (const auto recipe = book.Find(tried)) {
      if (recipe->kind == "same") return FindPicture(recipe->star);  // another name for that picture
      if (auto dish = ReadyDish(*recipe)) return Serve(std::move(*dish), name);
      LogWarning("Nothing can be made of the line of picture \"{}\"", tried);
    }
  }
  // Reached only when neither spelling gave a picture; the name itself is then read as if it were
  // a recipe line.
  if (!IsGlyph(name)) return {};
  if (auto dish = ReadyDish(Recipe::Read(name))) return Serve(std::move(*dish), name);
  return {};
}

// "stone_bench" reads "Stone bench".
std::string Readable(std::string_view name) {
  std::string text(LastPart(name));
  std::replace(text.begin(), text.end(), '_', ' ');
  if (!text.empty() && text[0] >= 'a' && text[0] <= 'z') text[0] = char(text[0] - 'a' + 'A');
  return text;
}

Ptr<Sprite> Card(std::string_view name) {
  static constexpr Color kTints[] = {Color::Hex(0xC2E8E4), Color::Hex(0xDED2F7), Color::Hex(0xFFD0DA),
                                     Color::Hex(0xFFE8A3), Color::Hex(0xDDECB4), Color::Hex(0xC3DDF3),
                                     Color::Hex(0xFFD9AE)};
  unsigned sum = 0;
  // The same last part gives the same tint in every run. "ab" sums to 97 * 31 + 98 = 3105, and
  // 3105 % 7 = 4 picks the fifth tint. The sum is unsigned, so a long name just wraps around, and
  // the cast keeps bytes above 127 from counting as negative.
  for (const char letter : LastPart(name)) sum = sum * 31 + std::uint8_t(letter);
  const Color tint = kTints[sum % std::size(kTints)];
  constexpr float kSize = 138, kRoom = 118;
  Baker baker(1);
  const Rect area = Rect::Around({}, {kSize - 8, kSize - 8});
  baker.list.Fill(area, 24, Paint(Lerp(tint, Color::White, .3f), tint));
  const TextLayout text(Readable(name),
                        {.font = &Font::Named("ExtraBold"),
                         .size = 30,
                         .align = Align::Center,
                         .stand = Stand::Middle,
                         .cut = true,
                         .smallest = 12},
                        {kRoom, kRoom});
  DrawText(baker.list, text, {-kRoom / 2, kRoom / 2});
  return Serve({baker.Bake({-kSize / 2, -kSize / 2, kSize, kSize}), {kSize / 2, kSize / 2}, 1}, name);
}

// What was loaded stays until the program ends.
class Loaded final : public Tie {
 public:
  static Loaded& Get() {
    static Ref<Loaded> current;
    if (!current || current->IsCut()) {
      const Ptr<Loaded> made = New<Loaded>();
      made->TieTo(Program());
      current = made;
    }
    return *current;
  }

  // A pack that has come or gone may give a name another picture, or its first one.
  void ForgetOutdated() {
    // Stores the new count and compares the old one in one go, so the sweep below runs only after
    // packs have changed. Names without a picture are swept too, once the book has a source for
    // them.
    if (std::exchange(packChanges_, ContentPack::Changes()) == ContentPack::Changes()) return;
    const Cookbook& book = Cookbook::Get();
    std::erase_if(pictures,
                  [&](const auto& entry) { return entry.second.source != book.SourceOf(entry.first); });
  }

  struct Picture {
    Ptr<Sprite> sprite;  // none where there is no such picture
    std::string source;
  };
  std::map<std::string, Picture, std::less<>> pictures;
  std::map<std::string, Ptr<Sprite>, std::less<>> cards;

 private:
  void OnCut() override { pictures.clear(), cards.clear(); }

  int packChanges_ = ContentPack::Changes();
};

}  // namespace

Ptr<Sprite> FindPicture(std::string_view name) {
  if (name.empty()) return {};
  Loaded& loaded = Loaded::Get();
  loaded.ForgetOutdated();
  // A name without a picture is found here as well, with an empty sprite, so the search for it
  // isn't repeated at each call.
  if (const auto found = loaded.pictures.find(name); found != loaded.pictures.end())
    return found->second.sprite;
  const Ptr<Sprite> made = Make(name);
  // Entered only after Make has returned, because a "same" line calls FindPicture again and adds
  // its own entry to this map meanwhile.
  loaded.pictures.emplace(name, Loaded::Picture{made, std::string(Cookbook::Get().SourceOf(name))});
  return made;
}

void PreparePicture(std::string_view name) {
  const std::string* const file = Cookbook::Get().File(name);
  if (!file) return;
  const auto [entry, isNew] = Prepared().try_emplace(ReadContent(*file).value_or(""));
  // The thread reads the key in place instead of a copy. That holds because nodes of a std::map
  // don't move when others come or go. Equal bytes find the entry there and start no second
  // thread.
  if (isNew) entry->second = std::async(std::launch::async, &Bitmap::Decode, std::string_view(entry->first));
}

bool HasPicture(std::string_view name) { return !Cookbook::Get().SourceOf(name).empty() || IsGlyph(name); }

Ptr<Sprite> PictureOrCard(std::string_view name) {
  if (name.empty()) return {};
  // Pictures are asked before cards, so one that arrives with a pack takes over from a card drawn
  // earlier.
  if (auto picture = FindPicture(name)) return picture;
  auto& cards = Loaded::Get().cards;
  if (const auto found = cards.find(name); found != cards.end()) return found->second;
  // Kept apart from the cards: a card that was released and drawn again doesn't warn a second
  // time.
  static std::set<std::string, std::less<>> warned;
  if (warned.emplace(name).second)
    LogWarning("There is no picture \"{}\"; a card with its name stands in", name);
  return cards.emplace(std::string(name), Card(name)).first->second;
}

bool IsCard(const Sprite& sprite) {
  return std::ranges::any_of(Loaded::Get().cards,
                             [&](const auto& card) { return card.second.Get() == &sprite; });
}

std::vector<Ptr<Sprite>> PartsOfPicture(std::string_view name, int across, int down) {
  const Ptr<Sprite> sheet = FindPicture(name);
  if (!sheet || across < 1 || down < 1) return {};
  std::vector<Ptr<Sprite>> parts;
  const Vector2 size = sheet->Area().Size() / Vector2(float(across), float(down));
  for (int i = 0; i < across * down; ++i) {
    // Heights count from the bottom, rows from the top, hence the reversed row. In a sheet of 480
    // x 96 cut 5 by 2, part 0 lies at (0, 48) and part 9 at (4 * 96, 0).
    const Rect area{size.x * float(i % across), size.y * float(down - 1 - i / across), size.x, size.y};
    parts.push_back(New<Sprite>(Ptr<Texture>(sheet->Picture()), area, size / 2, sheet->PixelsPerUnit()));
  }
  return parts;
}

Ptr<Sprite> SpriteAtlas::GetSprite(std::string_view name) const {
  // An empty name must be caught before the atlas name goes in front, or it would no longer look
  // empty and would get a card.
  return name.empty() ? Ptr<Sprite>() : PictureOrCard(name_ + "/" + std::string(name));
}

void ReleaseUnusedPictures() {
  // One owner means the map alone holds it. Empty sprites are kept, as they record that a name has
  // no picture.
  const auto isUnused = [](const Ptr<Sprite>& sprite) { return sprite && sprite.Counts()->owners == 1; };
  std::erase_if(Loaded::Get().pictures, [&](const auto& entry) { return isUnused(entry.second.sprite); });
  std::erase_if(Loaded::Get().cards, [&](const auto& entry) { return isUnused(entry.second); });
}

Ptr<Sprite> Sprite::Load(std::string_view name) { return PictureOrCard(name); }

}  // namespace platform
