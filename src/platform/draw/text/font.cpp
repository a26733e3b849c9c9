/*
 * Finds font files, shapes text into glyphs and draws these as pictures. A Font is a list of
 * numbers into one program-wide list of faces, each an opened file. Font::Shape cuts a text into
 * runs that one face can draw, and HarfBuzz turns each run into glyphs that carry their face's
 * number. With that number, Picture and ColorPicture find the face again, where FreeType draws the
 * glyph and the result is kept. Faces, fonts and the shaping buffer are shared without locks, so
 * all of this belongs on one thread.
 */
#include "platform/draw/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_STROKER_H
#include FT_OUTLINE_H
#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <unordered_map>

#include "platform/object/errors.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

constexpr float kColorSize = 109;  // the one size of colour glyphs, in pixels

FT_Library Library() {
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    FT_Init_FreeType(&made);
    return made;
  }();
  return library;
}

// All font files of this computer by their names; those of the game win.
const std::map<std::string, std::string, std::less<>>& Files() {
  // The folders are searched once, at first use; a file that is added later is not found.
  static const auto files = [] {
    std::map<std::string, std::string, std::less<>> found;
    const char* home = std::getenv("HOME");
    for (const fs::path& folder :
         {fs::path("content/fonts"), fs::path(home ? home : "") / ".local/share/fonts",
          fs::path("/usr/share/fonts"), fs::path("/usr/local/share/fonts"), fs::path("/Library/Fonts"),
          fs::path("C:/Windows/Fonts")}) {
      // A folder that can't be opened only sets the error, and the search goes on with the next
      // folder.
      std::error_code error;
      const auto options = fs::directory_options::skip_permission_denied;
      for (fs::recursive_directory_iterator entry(folder, options, error), end; !error && entry != end;
           entry.increment(error)) {
        const std::string type = entry->path().extension().string();
        if (type == ".ttf" || type == ".otf" || type == ".ttc") {
          // emplace keeps the first file of a name, so the order of the folders decides which one
          // wins.
          found.emplace(entry->path().filename().string(), entry->path().string());
        }
      }
    }
    return found;
  }();
  return files;
}

// One font file, opened twice: by HarfBuzz to shape text and by FreeType to draw. Without the file
// both handles stay null, and only IsThere, IsColored, Get and Has may be asked.
class Face {
 public:
  explicit Face(const std::string& file) {
    // "NotoSansCJK-Bold.ttc#2" is split into the file name and index 2. Without a "#" the index is
    // 0.
    const std::size_t hash = file.find('#');
    const int index = hash == std::string::npos ? 0 : std::atoi(file.c_str() + hash + 1);
    const auto path = Files().find(file.substr(0, hash));
    if (path == Files().end() || FT_New_Face(Library(), path->second.c_str(), index, &face_) != 0) {
      LogWarning("The font \"{}\" is missing; others take its place", file);
      face_ = nullptr;
      return;
    }
    hb_blob_t* bytes = hb_blob_create_from_file(path->second.c_str());
    // Both libraries need the same index, since the glyph numbers from HarfBuzz are handed to
    // FreeType.
    hb_face_t* shape = hb_face_create(bytes, unsigned(index));
    font_ = hb_font_create(shape);
    // HarfBuzz measures in font units unless a scale is set. With 1000 units to the em, an advance
    // of 600 becomes 0.6 of the font size.
    unit_ = 1.0f / hb_face_get_upem(shape);
    // The font holds its own reference to the face, and the face to the bytes, so both can be let
    // go here.
    hb_face_destroy(shape);
    hb_blob_destroy(bytes);
    colored_ = FT_HAS_COLOR(face_) && face_->num_fixed_sizes > 0;
    // Fonts with fixed sizes need one selected before a glyph can be loaded.
    if (colored_) FT_Select_Size(face_, 0);
  }
  Face(const Face&) = delete;
  ~Face() {
    if (font_) hb_font_destroy(font_);
    if (face_) FT_Done_Face(face_);
  }

  bool IsThere() const { return face_ != nullptr; }
  bool IsColored() const { return colored_; }
  FT_Face Get() const { return face_; }

  bool Has(char32_t letter) const {
    hb_codepoint_t glyph;
    return font_ && hb_font_get_nominal_glyph(font_, letter, &glyph);
  }

  // Adds the glyphs of the bytes from start to end. The buffer gets the whole text, so that
  // letters at the edges of the run see their neighbours and the offsets count from the start of
  // the text, not of the run.
  void Shape(std::string_view text, std::size_t start, std::size_t end, int number,
             std::vector<ShapedGlyph>& result) const {
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(start), int(end - start));
    hb_buffer_guess_segment_properties(buffer);
    // The text is already in screen order, so the direction that was guessed from its script must
    // be replaced, or Arabic would be turned a second time. This has to come after the guess.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(font_, buffer, nullptr, 0);
    unsigned count;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned i = 0; i < count; ++i) {
      result.push_back({number, int(glyphs[i].codepoint), int(glyphs[i].cluster), places[i].x_advance * unit_,
                        places[i].x_offset * unit_, places[i].y_offset * unit_});
    }
  }

  // The result points into the map. It survives further insertions, but not the clearing at a new
  // epoch.
  const GlyphPicture* Picture(int glyph, float pixels, int shift, float outline) {
    // From the top: 32 bits of glyph, 16 of size and 12 of outline, both in quarter pixels, then
    // the shift in the lowest two. Sizes 12.5 and 12.6 both round to 50 and share the picture that
    // was drawn first.
    const std::uint64_t key = std::uint64_t(glyph) << 32 |
                              std::uint64_t(std::lround(pixels * 4) & 0xFFFF) << 16 |
                              std::uint64_t(std::lround(outline * 4) & 0xFFF) << 4 | std::uint64_t(shift & 3);
    // The pictures hold places in Pages, so they are kept for one epoch only and drawn again in
    // the next.
    if (epoch_ != Pages::Epoch()) pictures_.clear(), epoch_ = Pages::Epoch();
    auto found = pictures_.find(key);
    if (found == pictures_.end()) found = pictures_.emplace(key, Drawn(glyph, pixels, shift, outline)).first;
    // A blank or failed glyph is kept as well, without a texture, and so is tried only once an
    // epoch.
    return found->second.place.texture ? &found->second : nullptr;
  }

  std::optional<Bitmap> ColorImage(int glyph) const {
    if (!colored_ || FT_Load_Glyph(face_, FT_UInt(glyph), FT_LOAD_COLOR) != 0) return {};
    const FT_Bitmap& bitmap = face_->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA || bitmap.width == 0) return {};
    Bitmap image(int(bitmap.width), int(bitmap.rows));
    for (int y = 0; y < image.height; ++y) {
      // The pitch is the length of a row in bytes, which may be more than its pixels take up.
      const unsigned char* row = bitmap.buffer + std::ptrdiff_t(y) * bitmap.pitch;
      // FreeType stores blue first, with the colours already multiplied by alpha.
      for (int x = 0; x < image.width; ++x, row += 4) image.At(x, y) = {row[2], row[1], row[0], row[3]};
    }
    return image;
  }

  // A glyph without a colour image is remembered as null and not loaded again. These images are
  // owned here and don't depend on the epoch of Pages.
  StoredImage* ColorPicture(int glyph) {
    if (!colored_) return nullptr;
    auto found = colorPictures_.find(glyph);
    if (found == colorPictures_.end()) {
      auto image = ColorImage(glyph);
      found =
          colorPictures_.emplace(glyph, image ? std::make_unique<StoredImage>(std::move(*image)) : nullptr)
              .first;
    }
    return found->second.get();
  }

 private:
  GlyphPicture Drawn(int glyph, float pixels, int shift, float outline) const {
    // FreeType counts in 64ths of a point, and at 72 dots per inch a point is a pixel: 12.5 pixels
    // become 800.
    FT_Set_Char_Size(face_, 0, FT_F26Dot6(std::lround(pixels * 64)), 72, 72);
    if (FT_Load_Glyph(face_, FT_UInt(glyph), FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    FT_Glyph shape;
    // This is a copy apart from the face's slot, and every way out from here on has to release it.
    if (FT_Get_Glyph(face_->glyph, &shape) != 0) return {};
    if (outline > 0) {
      FT_Stroker stroker;
      FT_Stroker_New(Library(), &stroker);
      FT_Stroker_Set(stroker, std::lround(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                     0);
      // Takes the outer border alone, so the letter grows by the outline on every side and stays
      // filled. The last argument frees the old shape and puts the new one in its place.
      FT_Glyph_StrokeBorder(&shape, stroker, 0, 1);
      FT_Stroker_Done(stroker);
    }
    // A quarter of a pixel is 16 of 64 parts, so a shift of 3 moves the letter by 48, or 0.75
    // pixels.
    FT_Vector move{shift * 16, 0};
    GlyphPicture picture;
    // On success the shape is replaced by a bitmap glyph, which makes the cast below valid. On
    // failure it stays as it was, so the release at the end fits both cases.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &move, 1) == 0) {
      const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
      const FT_Bitmap& bitmap = drawn->bitmap;
      if (bitmap.width > 0 && bitmap.rows > 0) {
        Bitmap image(int(bitmap.width), int(bitmap.rows));
        for (int y = 0; y < image.height; ++y) {
          for (int x = 0; x < image.width; ++x) {
            const std::uint8_t a = bitmap.buffer[std::ptrdiff_t(y) * bitmap.pitch + x];
            // White, multiplied by how much of the pixel the letter covers.
            image.At(x, y) = {a, a, a, a};
          }
        }
        picture = {Pages::Add(image), float(drawn->left), float(drawn->top), float(image.width),
                   float(image.height)};
      }
    }
    FT_Done_Glyph(shape);
    return picture;
  }

  FT_Face face_ = nullptr;
  hb_font_t* font_ = nullptr;
  float unit_ = 0;
  bool colored_ = false;
  int epoch_ = -1;
  std::unordered_map<std::uint64_t, GlyphPicture> pictures_;
  std::unordered_map<int, std::unique_ptr<StoredImage>> colorPictures_;
};

// A face's place here is its number in fonts and shaped glyphs, so faces are only ever added at
// the end.
std::vector<std::unique_ptr<Face>>& Faces() {
  static std::vector<std::unique_ptr<Face>> faces;
  return faces;
}

// A missing file gets a number and a Face too, so it is searched for and warned about once.
int FaceOf(const std::string& file) {
  static std::map<std::string, int> numbers;
  const auto [entry, isNew] = numbers.emplace(file, int(Faces().size()));
  if (isNew) Faces().push_back(std::make_unique<Face>(file));
  return entry->second;
}

bool Between(char32_t letter, std::initializer_list<std::pair<char32_t, char32_t>> ranges) {
  return std::any_of(ranges.begin(), ranges.end(),
                     [&](const auto& range) { return letter >= range.first && letter <= range.second; });
}

constexpr char32_t kJoiner = 0x200D, kColored = 0xFE0F;

// What belongs to the letter before it: accents, vowel signs, skin tones, joined glyphs.
bool Continues(char32_t letter) {
  return Between(letter, {{0x300, 0x36F},
                          {0x483, 0x489},
                          {0x591, 0x5C7},
                          {0x610, 0x61A},
                          {0x64B, 0x65F},
                          {0x900, 0x903},
                          {0x93A, 0x94F},
                          {0xE31, 0xE31},
                          {0xE34, 0xE3A},
                          {0xE47, 0xE4E},
                          {0x200C, 0x200D},
                          {0x20D0, 0x20F0},
                          {0x3099, 0x309A},
                          {0xFE00, 0xFE0F},
                          {0x1F3FB, 0x1F3FF},
                          {0xE0020, 0xE007F}});
}

// Letters that are shown in colour although other fonts may have them too.
bool IsPicture(char32_t letter) {
  return letter >= 0x1F000 ||
         Between(letter,
                 {{0x231A, 0x231B}, {0x23E9, 0x23EC}, {0x23F0, 0x23F0}, {0x23F3, 0x23F3}, {0x25FD, 0x25FE},
                  {0x2614, 0x2615}, {0x2648, 0x2653}, {0x267F, 0x267F}, {0x2693, 0x2693}, {0x26A1, 0x26A1},
                  {0x26AA, 0x26AB}, {0x26BD, 0x26BE}, {0x26C4, 0x26C5}, {0x26CE, 0x26CE}, {0x26D4, 0x26D4},
                  {0x26EA, 0x26EA}, {0x26F2, 0x26F3}, {0x26F5, 0x26F5}, {0x26FA, 0x26FA}, {0x26FD, 0x26FD},
                  {0x2705, 0x2705}, {0x270A, 0x270B}, {0x2728, 0x2728}, {0x274C, 0x274C}, {0x274E, 0x274E},
                  {0x2753, 0x2755}, {0x2757, 0x2757}, {0x2795, 0x2797}, {0x27B0, 0x27B0}, {0x27BF, 0x27BF},
                  {0x2B1B, 0x2B1C}, {0x2B50, 0x2B50}, {0x2B55, 0x2B55}});
}

void WarnOnce(char32_t letter) {
  static std::set<char32_t> known;
  if (known.insert(letter).second) LogWarning("No font has the letter U+{:04X}", std::uint32_t(letter));
}

}  // namespace

// The fonts by name. Files are opened when a font is first asked for.
class FontList {
 public:
  static FontList& Get() {
    static FontList list;
    return list;
  }

  void Define(std::string name, std::vector<std::string> files) {
    // The built font is dropped so that Named makes it anew from the new files. References to it
    // that were handed out before must not be used afterwards.
    fonts_.erase(name);
    files_[std::move(name)] = std::move(files);
  }

  const Font& Named(std::string_view name) {
    if (const auto found = fonts_.find(name); found != fonts_.end()) return *found->second;
    auto files = files_.find(name);
    if (files == files_.end()) {
      LogWarning("There is no font \"{}\"; the ordinary one takes its place", name);
      // "Bold" is there from the constructor on, and Define can replace it but not remove it. The
      // font is then stored under the unknown name, so the warning comes once.
      files = files_.find("Bold");
    }
    auto font = std::make_unique<Font>();
    font->name_ = name;
    for (const std::string& file : files->second) {
      const int face = FaceOf(file);
      // Only faces that opened get in, which Face::Shape relies on.
      if (Faces()[face]->IsThere()) font->faces_.push_back(face);
    }
    return *fonts_.emplace(std::string(name), std::move(font)).first->second;
  }

 private:
  FontList() {
    const std::vector<std::string> others = {"NotoSans-Bold.ttf",           "NotoSansArabic-Bold.ttf",
                                             "NotoSansHebrew-Bold.ttf",     "NotoSansThai-Bold.ttf",
                                             "NotoSansDevanagari-Bold.ttf", "NotoSansCJK-Bold.ttc#2",
                                             "NotoColorEmoji.ttf"};
    for (const char* weight : {"Bold", "ExtraBold"}) {
      auto& files = files_[weight];
      // The order is the order of asking: the font's own file first, then one for each group of
      // scripts, and the colour glyphs last.
      files = {"Cantarell-" + std::string(weight) + ".otf"};
      files.insert(files.end(), others.begin(), others.end());
    }
  }

  std::map<std::string, std::vector<std::string>, std::less<>> files_;
  std::map<std::string, std::unique_ptr<Font>, std::less<>> fonts_;
};

const Font& Font::Named(std::string_view name) { return FontList::Get().Named(name); }

void Font::Define(std::string name, std::vector<std::string> files) {
  FontList::Get().Define(std::move(name), std::move(files));
}

// Goes through the text by groups of a letter and what belongs to it, and picks a face for each
// group. Neighbouring groups with the same face are shaped as one run, because letters can only
// join or kern within a run.
std::vector<ShapedGlyph> Font::Shape(std::string_view text) const {
  std::vector<ShapedGlyph> glyphs;
  glyphs.reserve(text.size());
  int runFace = -1;
  std::size_t runStart = 0;
  const auto endRun = [&](std::size_t end) {
    if (runFace >= 0 && end > runStart) Faces()[runFace]->Shape(text, runStart, end, runFace, glyphs);
    runStart = end;
  };
  for (std::size_t at = 0; at < text.size();) {
    const std::size_t start = at;
    const char32_t letter = NextLetter(text, at);
    bool colored = IsPicture(letter), joined = false;
    // Reads ahead with next, and moves at only once the letter is known to belong to the group.
    for (std::size_t next = at; next < text.size(); at = next) {
      const char32_t more = NextLetter(text, next);
      // A flag is a pair of these letters of 4 bytes each. The group is 4 bytes long only after
      // the first, so a third one starts a new flag.
      const bool flag =
          Between(letter, {{0x1F1E6, 0x1F1FF}}) && Between(more, {{0x1F1E6, 0x1F1FF}}) && at - start == 4;
      // After a joiner, whatever comes next belongs to the group, which holds pictures made of
      // several others together.
      if (!joined && !flag && !Continues(more)) break;
      // U+2764, a heart, is no picture by itself, but U+FE0F after it asks for the coloured one.
      colored |= more == kColored;
      joined = more == kJoiner;
    }
    // The first search also wants the right kind of face, so that digits don't come from the
    // colour font. If none fits, the second takes any face with the letter. Marks are not looked
    // up.
    const auto fits = [&](int face) {
      return Faces()[face]->IsColored() == colored && Faces()[face]->Has(letter);
    };
    auto face = std::find_if(faces_.begin(), faces_.end(), fits);
    if (face == faces_.end()) {
      face = std::find_if(faces_.begin(), faces_.end(), [&](int f) { return Faces()[f]->Has(letter); });
    }
    if (face == faces_.end() && letter >= 0x20) WarnOnce(letter);
    // A letter that no face has goes to the first one, which draws its sign for a missing glyph.
    const int chosen = face != faces_.end() ? *face : faces_.empty() ? -1 : faces_.front();
    // The run must end before runFace changes, since endRun shapes with the face that is still
    // set.
    if (chosen != runFace) endRun(start), runFace = chosen;
  }
  endRun(text.size());
  return glyphs;
}

const GlyphPicture* Font::Picture(const ShapedGlyph& glyph, float pixels, int shift, float outline) const {
  // The number counts in the shared list, not in faces_, so any Font can draw a glyph that another
  // one shaped.
  return Faces()[glyph.face]->Picture(glyph.glyph, pixels, shift, outline);
}

StoredImage* Font::ColorPicture(const ShapedGlyph& glyph) const {
  return Faces()[glyph.face]->ColorPicture(glyph.glyph);
}

// About 1.25 wide and 1.17 high, beginning 0.25 below the baseline, for a picture of 136 by 128
// pixels.
Rect Font::ColorArea() { return {0, -27 / kColorSize, 136 / kColorSize, 128 / kColorSize}; }

std::optional<Bitmap> ColorGlyph(std::string_view letters) {
  // The first glyph with a colour image wins; the others are passed over.
  for (const ShapedGlyph& glyph : Font::Named("Bold").Shape(letters)) {
    if (auto image = Faces()[glyph.face]->ColorImage(glyph.glyph)) return image;
  }
  return {};
}

}  // namespace platform
