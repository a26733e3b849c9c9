#include "platform/draw/pictures/pictures.h"

#include <algorithm>
#include <future>
#include <map>
#include <set>
#include <sstream>

#include "platform/content/content.h"
#include "platform/content/content_pack.h"
#include "platform/draw/pictures/recipe.h"
#include "platform/draw/text/text_layout.h"
#include "platform/object/errors.h"

namespace platform {
namespace {

std::string_view LastPart(std::string_view name) { return name.substr(name.find_last_of('/') + 1); }

// One whose name has a star, which stands for any letters.
struct Line {
  std::string before, after;  // the name, around its star
  std::string recipe;

  std::string_view StarIn(std::string_view name) const {
    return name.substr(before.size(), name.size() - before.size() - after.size());
  }
};

// What content/pictures holds, and the packs that are open.
class Cookbook {
 public:
  static const Cookbook& Get() {
    static Cookbook book;
    if (book.packChanges_ != ContentPack::Changes()) book = Cookbook();
    return book;
  }

  const std::string* File(std::string_view name) const {
    const auto found = files_.find(name);
    return found == files_.end() ? nullptr : &found->second;
  }

  // The line that names it most closely.
  std::optional<Recipe> Find(std::string_view name) const {
    if (const auto exact = exact_.find(name); exact != exact_.end()) return Recipe::Read(exact->second);
    const Line* const best = ClosestStarred(name);
    if (!best) return {};
    Recipe recipe = Recipe::Read(best->recipe);
    recipe.star = best->StarIn(name);
    return recipe;
  }

  // The file or the line that the picture is made of; empty when there is neither.
  std::string_view SourceOf(std::string_view name) const {
    for (const std::string_view tried : {name, LastPart(name)}) {
      if (tried.empty()) continue;
      if (const std::string* file = File(tried)) return *file;
      if (const auto exact = exact_.find(tried); exact != exact_.end()) return exact->second;
      const Line* const line = ClosestStarred(tried);
      if (!line) continue;
      return line->recipe.ends_with(" same") ? SourceOf(line->StarIn(tried)) : line->recipe;
    }
    return {};
  }

 private:
  const Line* ClosestStarred(std::string_view name) const {
    const Line* best = nullptr;
    for (const Line& line : starred_) {
      const std::size_t fixed = line.before.size() + line.after.size();
      if (name.size() < fixed || !name.starts_with(line.before) || !name.ends_with(line.after)) continue;
      if (!best || fixed > best->before.size() + best->after.size()) best = &line;
    }
    return best;
  }

  Cookbook() {
    constexpr std::string_view kFolder = "pictures/";
    for (const std::string& path : ContentNames(kFolder)) {
      const std::size_t dot = path.find_last_of('.');
      if (path.ends_with(".txt")) {
        ReadLines(ReadContent(path).value_or(""));
      } else if (path.ends_with(".png") || path.ends_with(".jpg")) {
        const std::string name = path.substr(kFolder.size(), dot - kFolder.size());
        files_.emplace(name, path);
        files_.emplace(LastPart(name), path);
      }
    }
  }

  void ReadLines(const std::string& text) {
    std::istringstream file(text);
    for (std::string line; std::getline(file, line);) {
      const std::size_t start = line.find_first_not_of(" \t\r");
      if (start == line.npos || line[start] == '#') continue;
      const std::size_t end = std::min(line.find_first_of(" \t", start), line.size());
      const std::string name = line.substr(start, end - start), recipe = line.substr(end);
      const std::size_t star = name.find('*');
      if (star == name.npos) {
        exact_[name] = recipe;
      } else {
        starred_.push_back({name.substr(0, star), name.substr(star + 1), recipe});
      }
    }
  }

  std::map<std::string, std::string, std::less<>> files_, exact_;
  std::vector<Line> starred_;
  int packChanges_ = ContentPack::Changes();
};

bool IsGlyph(std::string_view name) {
  if (name.empty() || std::uint8_t(name[0]) < 0x80) return false;
  return ColorGlyph(name).has_value();
}

Ptr<Sprite> Serve(Dish dish, std::string_view name) {
  const Rect area{0, 0, float(dish.image.width), float(dish.image.height)};
  const Ptr<Texture> texture = New<Texture>(std::move(dish.image), std::string(LastPart(name)));
  return New<Sprite>(texture, area, dish.origin, dish.pixelsPerUnit);
}

// What other threads are decoding, or have decoded, by the bytes of the file.
auto& Prepared() {
  static auto& prepared = *new std::map<std::string, std::future<std::optional<Bitmap>>>;
  return prepared;
}

std::optional<Bitmap> Decode(const std::string& bytes) {
  auto prepared = Prepared().extract(bytes);
  return prepared ? prepared.mapped().get() : Bitmap::Decode(bytes);
}

// In a build for tests baking takes many times as long, and tests start the game again and again.
std::optional<Dish> CookOnce(const Recipe& recipe) {
#ifndef NDEBUG
  static auto& cooked = *new std::map<std::string, std::optional<Dish>>;
  std::string key = Format("{} {} {}x{}", recipe.kind, recipe.star, recipe.cellsAcross, recipe.cellsDown);
  for (const std::string& word : recipe.words) key += " " + word;
  for (const std::string& glyph : recipe.glyphs) key += " " + glyph;
  for (const Color& color : recipe.colors) color.Spell(key);
  const auto found = cooked.find(key);
  return found != cooked.end() ? found->second : cooked[key] = Cook(recipe);
#else
  return Cook(recipe);
#endif
}

Ptr<Sprite> Make(std::string_view name) {
  const Cookbook& book = Cookbook::Get();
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
      if (auto dish = CookOnce(*recipe)) return Serve(std::move(*dish), name);
      LogWarning("Nothing can be made of the line of picture \"{}\"", tried);
    }
  }
  if (!IsGlyph(name)) return {};
  if (auto dish = CookSticker(Recipe::Read(name))) return Serve(std::move(*dish), name);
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
  if (const auto found = loaded.pictures.find(name); found != loaded.pictures.end())
    return found->second.sprite;
  const Ptr<Sprite> made = Make(name);
  loaded.pictures.emplace(name, Loaded::Picture{made, std::string(Cookbook::Get().SourceOf(name))});
  return made;
}

void PreparePicture(std::string_view name) {
  const std::string* const file = Cookbook::Get().File(name);
  if (!file) return;
  const auto [entry, isNew] = Prepared().try_emplace(ReadContent(*file).value_or(""));
  if (isNew) entry->second = std::async(std::launch::async, &Bitmap::Decode, std::string_view(entry->first));
}

bool HasPicture(std::string_view name) { return !Cookbook::Get().SourceOf(name).empty() || IsGlyph(name); }

Ptr<Sprite> PictureOrCard(std::string_view name) {
  if (name.empty()) return {};
  if (auto picture = FindPicture(name)) return picture;
  auto& cards = Loaded::Get().cards;
  if (const auto found = cards.find(name); found != cards.end()) return found->second;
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
    const Rect area{size.x * float(i % across), size.y * float(down - 1 - i / across), size.x, size.y};
    parts.push_back(New<Sprite>(Ptr<Texture>(sheet->Picture()), area, size / 2, sheet->PixelsPerUnit()));
  }
  return parts;
}

Ptr<Sprite> SpriteAtlas::GetSprite(std::string_view name) const {
  return name.empty() ? Ptr<Sprite>() : PictureOrCard(name_ + "/" + std::string(name));
}

void ReleaseUnusedPictures() {
  const auto isUnused = [](const Ptr<Sprite>& sprite) { return sprite && sprite.Counts()->owners == 1; };
  std::erase_if(Loaded::Get().pictures, [&](const auto& entry) { return isUnused(entry.second.sprite); });
  std::erase_if(Loaded::Get().cards, [&](const auto& entry) { return isUnused(entry.second); });
}

Ptr<Sprite> Sprite::Load(std::string_view name) { return PictureOrCard(name); }

}  // namespace platform
