/*
 * Writes the JSON of a plain template from what a class describes: its fields become widgets and
 * its operations become buttons. ClassOfTemplate finds the class for a path, and WritePlainScreen
 * lets a Writer produce either a window or a row. The Writer first goes through the fields,
 * gathering the text of the widgets in one block per group and giving each field the path its
 * widget will have, and only then puts the blocks into the frame. The paths and the frame are
 * written separately, so their names must agree.
 */
#include "platform/ui/screens/plain_screen.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

#include "platform/content/content.h"
#include "platform/data/json.h"
#include "platform/data/json_text.h"
#include "platform/draw/pictures/pictures.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/scenes/component.h"
#include "platform/scenes/template.h"
#include "platform/text/texts.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {

namespace {

// Registers the writer during static initialization; the comma operator drops the result of
// AddWriter and leaves true. For a path without a class the writer returns nothing.
const bool writesMissingTemplates =
    (Template::AddWriter([](std::string_view path) -> std::optional<std::string> {
       const Class* described = ClassOfTemplate(path);
       if (!described) return {};
       return WritePlainScreen(*described, path);
     }),
     true);

constexpr std::string_view kMarks[] = {"Text",  "Txt", "Btn",    "Button", "Img",
                                       "Image", "Obj", "Object", "Rect",   "Label"};
// TitleOf takes these off the end of a name, and ClassOfTemplate tries them there in this order.
constexpr std::string_view kKinds[] = {"Popup", "Window", "View", "Panel", "Tooltip", "Item"};

bool IsLarge(char sign) { return sign >= 'A' && sign <= 'Z'; }
bool IsDigit(char sign) { return sign >= '0' && sign <= '9'; }

bool HasAny(std::string_view text, std::initializer_list<std::string_view> words) {
  return std::ranges::any_of(words, [text](std::string_view word) { return text.find(word) != text.npos; });
}

// Splits before a capital that follows no capital and before a digit that follows no digit;
// underscores and spaces split and are dropped. "ItemCount2_Txt" gives Item, Count, 2, Txt. A run
// of capitals stays with the word after it, so "HPBar" is one part.
std::vector<std::string> PartsOf(std::string_view name) {
  std::vector<std::string> parts(1);
  for (std::size_t i = 0; i < name.size(); ++i) {
    const char sign = name[i];
    const bool next =
        i > 0 && ((IsLarge(sign) && !IsLarge(name[i - 1])) || (IsDigit(sign) && !IsDigit(name[i - 1])));
    if ((next || sign == '_' || sign == ' ') && !parts.back().empty()) parts.emplace_back();
    if (sign != '_' && sign != ' ') parts.back() += sign;
  }
  // Removes the empty part that an empty name or a trailing underscore leaves. Join relies on
  // this, as it reads part[0].
  if (parts.back().empty()) parts.pop_back();
  return parts;
}

std::string Join(const std::vector<std::string>& parts) {
  std::string words;
  for (std::string part : parts) {
    // Parts of two or more capitals keep their case: Player, HP becomes "Player HP", while Player,
    // Name becomes "Player name".
    const bool abbreviation = part.size() > 1 && std::ranges::all_of(part, IsLarge);
    if (!abbreviation)
      part[0] = static_cast<char>(words.empty() ? std::toupper(part[0]) : std::tolower(part[0]));
    words += (words.empty() ? "" : " ") + part;
  }
  return words;
}

// The result includes the quotation marks, so an empty text is not an empty string here; Fields
// tests for that.
std::string Quoted(std::string_view text) {
  std::string quoted;
  AppendJsonText(quoted, text);
  return quoted;
}

// The words of a class or path, without what every screen is called.
std::string TitleOf(std::string_view name) {
  // The last part stays even if it is a kind: "FriendListPopup" becomes "Friend list", but
  // "Window" stays "Window".
  auto parts = PartsOf(name);
  while (parts.size() > 1 && std::ranges::find(kKinds, parts.back()) != std::end(kKinds)) parts.pop_back();
  return Join(parts);
}

// The colour of a screen's title and the picture at its corner tell where in the game it belongs: by the
// words in its path and in the name of its class.
struct Quarter {
  std::initializer_list<std::string_view> words;
  std::string_view band, emblem;
};
// The order matters, since QuarterOf takes the first entry with a matching word: "GuildShopPopup"
// gets the picture of Guild, not that of Shop.
const Quarter kQuarters[] = {
    {{"Friend"}, "sky", "👥"},
    {{"Guild"}, "sky", "🛡️"},
    {{"Mail", "Letter"}, "sky", "✉️"},
    {{"Setting", "Language", "Account", "Transfer"}, "sky", "⚙️"},
    {{"Chat", "Social"}, "sky", "💬"},
    {{"Flower", "Garden"}, "berry", "🌷"},
    {{"Quest", "Task", "Order"}, "pine", "📜"},
    {{"Rank", "Rating", "Tournament"}, "rust", "🏆"},
    {{"Event", "Pass", "Season", "Party"}, "rust", "🎉"},
    {{"Offer", "Promotion", "Level", "Sale"}, "violet", "🎁"},
    {{"Shop", "Bank", "Buy"}, "teal", "🛒"},
    {{"Storage", "Warehouse", "Inventory"}, "teal", "📦"},
};

Quarter QuarterOf(const Class& described, std::string_view path) {
  const std::string name = Format("{}/{}", path, described.Name());
  for (const Quarter& quarter : kQuarters) {
    if (HasAny(name, quarter.words)) return quarter;
  }
  return described.FullName().starts_with("Vestra") ? Quarter{{}, "berry", "🌻"} : Quarter{{}, "teal", "🏡"};
}

// Animations call these; nobody taps them.
bool IsHook(std::string_view operation) {
  // The words match anywhere in the name, with their case: "OnAppeared" gets no button, "SendMail"
  // does.
  return HasAny(operation, {"Anim", "Appeared", "Opening", "Closing", "Opened", "Closed", "Openend", "End",
                            "Complete", "Finish", "PlayUE", "Hided", "Hidden", "Showed"});
}

bool Closes(std::string_view name) { return HasAny(name, {"Close", "close", "Exit"}); }

// Serves for one template, as the blocks and counts are not reset. A row inside a window gets a
// Writer of its own.
class Writer {
 public:
  // Paths count from the root of the whole template, also in a row that stands inside a screen.
  explicit Writer(std::string before = {}) : before_(std::move(before)) {}

  std::string Window(const Class& described, std::string_view path) {
    // Fields goes before Operations, so a button field that closes gets the close button ahead of
    // a closing operation. Both must be done before the text is put together, because Height, Body
    // and Buttons read what they gathered.
    const std::string fields = Fields(described);
    Operations(described);
    if (title_.empty()) title_ = "Panel/Title";

    std::string text = "{\n";
    text += R"("RectTransform": {"fill": [0]}, "CanvasGroup": {},)";
    // ShowTemplate looks for this component and calls Show on it.
    if (path.find("/View - ") != path.npos) text += R"( "UIView": {},)";
    if (described.FindOperation("OnAppeared")) {
      text += R"( "Animator": {"controller": "window", "calls": )"
              R"({"Open": "OnAppeared", "Close": "OnCloseAnimationEvent"}},)";
    }
    text += Format("\n{}: {{{}}},\n", Quoted(NameInContent(described)), fields);
    const Quarter quarter = QuarterOf(described, path);
    text += Format(R"("/Panel": {{"use": "Stock/Window", "RectTransform": {{"size": [1020, {}]}},
  "/Band": {{"Image": {{"color": "{}"}}}}, "/Title": {{"Text": {{"text": {}}}}},
  "/Emblem": {{"Image": {{"sprite": "{}"}}}},
  "/Content": {{"VerticalGroup": {{"spacing": 24, "stretchWidth": true}},
    "/List": {{"use": "Stock/List", "LayoutElement": {{"preferredHeight": 0, "flexibleHeight": 1}},
      "/View": {{"/Content": {{{}}}}}}},
    "/Buttons": {{{}}}}},
  "/Close": {{"active": {}, "Button": {{"clicked": [{}]}}}}}}
}})",
                   Height(), quarter.band, Quoted(TitleOf(described.Name())), quarter.emblem, Body(),
                   Grid(Buttons(), 462, 112, 2, "UpperCenter"), closes_ ? "true" : "false", close_);
    return text;
  }

  std::string Row(const Class& described) {
    // Must be set before Fields, since the path methods go by it to choose between the parts of a
    // row and the groups of a window.
    row_ = true;
    const std::string fields = Fields(described);
    const auto part = [this](RowPart place, std::string_view look = "") {
      const std::string& name = rowParts_[place];
      // A part that no field has taken is switched off. A taken picture needs no change, and the
      // other parts show the words of their field.
      if (name.empty()) return std::string(R"({"active": false})");
      return place == kPicture ? std::string("{}")
                               : Format(R"({{{}"Text": {{"text": {}}}}})", look, Quoted(name));
    };
    // Fields that found no part of the row have their widgets under More, which is inactive: their
    // paths lead to something, but it is not seen.
    return Format(
        R"({{"use": "Stock/Row", {}: {{{}}}, "/Picture": {}, "/Title": {}, "/Text": {}, "/Button": {},
  "/More": {{"active": false, "RectTransform": {{"fill": [0]}}{}}}}})",
        Quoted(NameInContent(described)), fields, part(kPicture), part(kTitle), part(kText),
        part(kButton, R"("Image": {"look": "cream"}, )"), more_);
  }

 private:
  enum RowPart { kPicture, kTitle, kText, kButton, kRowParts };

  static std::string NameInContent(const Class& described) {
    // The short name is used only if FindClass finds a class by it; otherwise the full name is
    // written.
    return std::string(FindClass(described.Name()) ? described.Name() : described.FullName());
  }

  // The component's own fields, each with the path of the widget that is made for it.
  std::string Fields(const Class& described) {
    std::string fields;
    for (const Field& field : described.Fields()) {
      // Computed fields, and those that Component has itself, get no widget.
      if (field.compute || Description<Component>::Table().FindField(field.text, next_ = 0)) continue;
      std::string value;
      if (field.type->kind == Kind::Reference && field.type->described) {
        value = Quoted(PathFor(field.type->described(), std::string(field.text)));
      } else if (field.type->kind == Kind::List && field.type->item->kind == Kind::Reference &&
                 field.type->item->described) {
        // A list gets three samples: a field "icons" is filled with the widgets icons1, icons2 and
        // icons3. An empty path ends it, as the next ones would be empty too.
        for (int i = 1; i <= 3; ++i) {
          const std::string path = PathFor(field.type->item->described(), Format("{}{}", field.text, i));
          if (path.empty()) break;
          value += (i > 1 ? ", " : "") + Quoted(path);
        }
        if (!value.empty()) value = "[" + value + "]";
      }
      // A single reference without a path has become two quotation marks by now, a list without
      // one an empty string; both leave the field out.
      if (value.empty() || value == "\"\"") continue;
      fields += (fields.empty() ? "" : ", ") + Quoted(field.text) + ": " + value;
    }
    return fields;
  }

  // Follows the base classes, so a class derived from a button counts as one.
  static bool Is(const Class& described, std::string_view name) {
    for (const Class* at = &described; at; at = at->Base()) {
      if (at->FullName() == name) return true;
    }
    return false;
  }

  // Appends a widget to the block of its group, or to more_ in a row, and returns its path. A
  // widget starts with a comma because Grid, Column and Row put other members before it, and
  // Height counts the widgets by that same start. For the group Values and the name goldText a
  // window gives "Panel/Content/List/View/Content/Values/goldText", a row "More/goldText" after
  // its own prefix. The group names must match those in Body.
  std::string Add(std::string& block, std::string_view group, std::string_view name,
                  std::string_view widget) {
    (row_ ? more_ : block) += Format(",\n  {}: {}", Quoted(Format("/{}", name)), widget);
    if (row_) return Format("{}More/{}", before_, name);
    return Format("Panel/Content/{}{}/{}", group == "Buttons" ? "" : "List/View/Content/", group, name);
  }

  // Makes the widget for a field and returns the path of the object that carries the component
  // itself, hence endings such as "/Control" and "/Rows". The first matching class decides; what
  // matches none goes to OtherPath.
  std::string PathFor(const Class& described, const std::string& name) {
    if (Is(described, "platform::Text")) return TextPath(name);
    if (Is(described, "platform::Image")) return ImagePath(name);
    if (Is(described, "platform::Button")) return ButtonPath(name);
    const std::string words = Quoted(WordsOf(name));
    const auto line = [&](std::string_view stock, std::string_view size = "") {
      return Format(
          R"({{"use": "Stock/Value", "/Name": {{"Text": {{"text": {}}}}}, "/Value": {{"active": false}},
    "/Control": {{"use": "Stock/{}", "RectTransform": {{"hang": "MiddleRight", "position": [-24, 0]{}}}}}}})",
          words, stock, size);
    };
    if (Is(described, "platform::Toggle")) return Add(lines_, "Lines", name, line("Toggle")) + "/Control";
    if (Is(described, "platform::Slider"))
      return Add(lines_, "Lines", name, line("Progress", R"(, "size": [600, 44])")) + "/Control";
    if (Is(described, "platform::InputField")) return Add(lines_, "Lines", name, line("Input")) + "/Control";
    if (Is(described, "platform::RecyclingList") || Is(described, "platform::ScrollView")) {
      // ListCount needs the path of the rows inside the very text that Add is given, so it is
      // built here by hand and must equal what Add returns. Of the 620 in height the heading keeps
      // 54, and the rows are inset by 64.
      const std::string path = Add(
          lists_, "Lists", name,
          Format(R"({{"RectTransform": {{"size": [900, {0}]}}, "LayoutElement": {{"preferredHeight": {0}}},
    "/Heading": {{"use": "Stock/Heading", "RectTransform": {{"fill": [8, 0, 8, {1}]}}, "Text": {{"text": {2}}}}},
    "/Count": {{"use": "Stock/Heading", "RectTransform": {{"fill": [8, 0, 8, {1}]}},
      "Text": {{"text": "", "align": "Right", "color": "soft"}}, "ListCount": {{"list": "{3}/{4}/Rows"}}}},
    "/Rows": {{"use": "Stock/List", "RectTransform": {{"fill": [0, 64, 0, 0]}}, "RecyclingList": {{}}}}}})",
                 kListHeight, kListHeight - 54, words,
                 row_ ? before_ + "More" : "Panel/Content/List/View/Content/Lists", name));
      return path + "/Rows";
    }
    return OtherPath(described, name);
  }

  // False when another field has it already.
  bool TakeRowPart(RowPart part, std::string_view field) {
    if (!rowParts_[part].empty()) return false;
    rowParts_[part] = WordsOf(field);
    return true;
  }

  std::string TextPath(const std::string& name) {
    // In a row the first text field takes the title and the second the text; later ones go on to
    // More. In a window the first field with a title-like name takes the title, and a second one
    // becomes an ordinary value or paragraph.
    if (row_) {
      if (TakeRowPart(kTitle, name)) return before_ + "Title";
      if (TakeRowPart(kText, name)) return before_ + "Text";
    } else if (title_.empty() && HasAny(name, {"Title", "title", "Header", "header", "Caption"})) {
      return title_ = "Panel/Title";
    }
    const std::string words = Quoted(WordsOf(name));
    if (HasAny(name, {"Desc", "desc", "Info", "info", "Message", "message", "Body"})) {
      return Add(texts_, "Texts", name,
                 Format(R"({{"use": "Stock/Paragraph", "Text": {{"text": {}}}}})", words));
    }
    const std::string path = Add(
        values_, "Values", name,
        Format(
            R"({{"use": "Stock/Value", "/Name": {{"Text": {{"text": {}}}}}, "/Value": {{"Text": {{"text": "…"}}}}}})",
            words));
    ++valueCount_;
    return path + "/Value";
  }

  std::string ImagePath(const std::string& name) {
    if (row_ && TakeRowPart(kPicture, name)) return before_ + "Picture";
    constexpr std::string_view kTints[] = {"violetCard", "roseCard", "tealCard"};
    const std::string words = WordsOf(name);
    const std::string picture = InSmallAscii(words);
    // The three tints take turns, so the fourth picture looks like the first. Where no picture has
    // the words of the field as its name, "gift" stands in.
    return Add(pictures_, "Pictures", name,
               Format(
                   R"({{"use": "Stock/Picture", "Image": {{"look": "{}"}}, "/Name": {{"Text": {{"text": {}}}}},
    "/Image": {{"Image": {{"sprite": {}}}}}}})",
                   kTints[pictureCount_++ % std::size(kTints)], Quoted(words),
                   Quoted(HasPicture(picture) ? picture : "gift"))) +
           "/Image";
  }

  std::string ButtonPath(const std::string& name) {
    if (row_ && TakeRowPart(kButton, name)) return before_ + "Button";
    // Only the first closing field gets the corner button of the window; another becomes a button
    // among the rest.
    if (!row_ && !closes_ && Closes(name)) {
      closes_ = true;
      return "Panel/Close";
    }
    return AddButton(name, "");
  }

  std::string AddButton(const std::string& name, std::string_view call) {
    // Quiet buttons are never marked as the next thing to do, even if they come first.
    const bool quiet = HasAny(name, {"Close", "Back", "Cancel", "Skip", "Info", "Help", "Exit"});
    const bool first = !quiet && !first_;
    // Read before emplace_back below, the size is the index that the new button will have.
    if (first) first_ = static_cast<int>(buttons_.size());
    return Add(buttons_.emplace_back(), "Buttons", name,
               Format(R"({{"use": "Stock/{}", "Text": {{"text": {}}}, "Button": {{"clicked": [{}]}}}})",
                      first ? "Button" : "SecondButton", Quoted(WordsOf(name)), call));
  }

  // Anything else is an object with that component; a row of a list waits there, switched off, to be copied.
  std::string OtherPath(const Class& described, const std::string& name) {
    // Classes that are not components get no path, and Fields then leaves the field out.
    if (!described.Is(Description<Component>::Table())) return {};
    if (Is(described, "platform::ListCell")) {
      if (row_) return {};
      // The prefix for the inner Writer, so that its paths count from the root of the window: a
      // field itemRow has its title at "Panel/Content/List/View/Content/Others/itemRow/Row/Title".
      // It must agree with the path that Add returns.
      const std::string place = Format("Panel/Content/List/View/Content/Others/{}/Row/", name);
      return Add(others_, "Others", name,
                 Format(R"({{"active": false, "RectTransform": {{}}, "/Row": {}}})",
                        Writer(place).Row(described))) +
             "/Row";
    }
    return Add(
        others_, "Others", name,
        Format(R"({{"RectTransform": {{"size": [10, 10]}}, {}: {{}}}})", Quoted(NameInContent(described))));
  }

  void Operations(const Class& described) {
    for (const Operation& operation : described.Operations()) {
      // A click has no argument to pass on, so operations that want one get no button.
      if (operation.argument || IsHook(operation.name)) continue;
      const std::string call = Quoted(Format(".{}", operation.name));
      // A closing operation gets no button of its own. The first one is called by the close button
      // unless a field has that already; later ones are dropped.
      if (!Closes(operation.name)) {
        AddButton(std::string(operation.name), call);
      } else if (!std::exchange(closes_, true)) {
        close_ = call;
      }
    }
  }

  // What to do next stands right, where the thumb is.
  std::string Buttons() const {
    std::vector<std::string> buttons = buttons_;
    if (first_ && buttons.size() > 1) {
      // In a grid of two columns index 1 is the upper right. Buy, Back becomes Back, Buy by
      // swapping the first two; Back, Skip, Buy becomes Back, Buy, Skip by moving index 2 forward.
      // The others keep their order.
      const auto first = buttons.begin() + *first_;
      *first_ == 0 ? std::rotate(first, first + 1, first + 2)
                   : std::rotate(buttons.begin() + 1, first, first + 1);
    }
    std::string members;
    for (const std::string& button : buttons) members += button;
    return members;
  }

  static std::string Grid(const std::string& members, int width, int height, int columns,
                          std::string_view align = "UpperLeft") {
    return Format(R"("RectTransform": {{}}, "GridGroup": {{"cellSize": [{}, {}], "spacing": [16, 16],
    "constraint": "Columns", "constraintCount": {}, "align": "{}"}}{})",
                  width, height, columns, align, members);
  }
  static std::string Column(const std::string& members) {
    return Format(R"("RectTransform": {{}}, "VerticalGroup": {{"spacing": 16, "stretchWidth": true}}{})",
                  members);
  }

  std::string Body() const {
    std::string body;
    const auto add = [&body](std::string_view name, const std::string& members, const std::string& group) {
      // Empty groups are left out, and the comma is written only after an earlier group, so the
      // JSON stays valid whichever groups exist.
      if (!members.empty()) body += Format("{}\"/{}\": {{{}}}", body.empty() ? "" : ",\n", name, group);
    };
    // Three pictures of 294 with two gaps of 16 take 914, and two values of 447 with one gap take
    // 910, so both grids are about equally wide.
    add("Pictures", pictures_, Grid(pictures_, 294, 210, 3));
    add("Texts", texts_, Column(texts_));
    add("Values", values_, Grid(values_, 447, 104, 2));
    add("Lines", lines_, Column(lines_));
    add("Lists", lists_, Column(lists_));
    add("Others", others_, Column(others_));
    return body;
  }

  // As high as its parts, as far as the screen goes: what is more can be scrolled.
  int Height() const {
    constexpr int kAround = 164 + 40, kFoot = 70;
    const auto lines = [](int count, int columns) { return (count + columns - 1) / columns; };
    // The factors are cell heights plus the gap of 16, such as 210 + 16 for pictures, and lines
    // rounds up. With 4 pictures, 3 values and 2 buttons this gives 274 + 2 * 226 + 2 * 120 + 128
    // = 1094.
    int height = kAround + kFoot + 226 * lines(pictureCount_, 3) + 120 * lines(valueCount_, 2) +
                 128 * lines(static_cast<int>(buttons_.size()), 2);
    const auto parts = [](const std::string& block) {
      int count = 0;
      // Looks for the start that Add writes, with two spaces. Members inside a widget are indented
      // by four and so are not counted; changing the indentation of either would change the
      // height.
      for (std::size_t at = 0; (at = block.find(",\n  \"/", at)) != block.npos; ++at) ++count;
      return count;
    };
    height += 120 * (parts(texts_) + parts(lines_)) + (kListHeight + 16) * parts(lists_);
    return std::clamp(height, 480, 1720);
  }

  static constexpr int kListHeight = 620;
  const std::string before_;
  std::size_t next_ = 0;
  // closes_ is true once a field or an operation has the close button, which Window then switches
  // on.
  bool row_ = false, closes_ = false;
  std::vector<std::string> buttons_;
  std::optional<int> first_;                     // of them: what to do next
  std::array<std::string, kRowParts> rowParts_;  // the words of the field that each one shows
  // close_ holds the quoted call of the close button and stays empty when a field has that button.
  std::string title_, close_;
  std::string pictures_, texts_, values_, lines_, lists_, others_, more_;
  int pictureCount_ = 0, valueCount_ = 0;
};

}  // namespace

// Drops a leading "On" and then marks at both ends, but leaves at least one part:
// "OnBuyBtnClicked" becomes "Buy", "txtPlayerName" becomes "Player name", and "Button" stays.
std::string WordsOf(std::string_view name) {
  auto parts = PartsOf(name);
  if (parts.size() > 1 && parts.front() == "On") parts.erase(parts.begin());
  const auto isMark = [](std::string part) {
    if (!part.empty()) part[0] = static_cast<char>(std::toupper(part[0]));
    return std::ranges::find(kMarks, part) != std::end(kMarks) || part == "Clicked" || part == "Click";
  };
  while (parts.size() > 1 && isMark(parts.front())) parts.erase(parts.begin());
  while (parts.size() > 1 && isMark(parts.back())) parts.pop_back();
  return Join(parts);
}

const Class* ClassOfTemplate(std::string_view path) {
  static const auto named =
      FromJson<std::map<std::string, std::string>>(ReadContent("plain_screens.json").value_or("{}"));
  const auto component = [](std::string_view name) -> const Class* {
    const Class* described = FindClass(name);
    return described && described->Is(Description<Component>::Table()) ? described : nullptr;
  };
  // An entry in the JSON file decides alone: if it names no component the result is null, and the
  // name is not tried.
  if (const auto known = named.find(std::string(path)); known != named.end()) return component(known->second);

  // Without a slash rfind gives npos, and npos + 1 is 0, so the whole path is the name.
  // "Screens/View - Event Shop" becomes "EventShop".
  std::string name(path.substr(path.rfind('/') + 1));
  if (name.starts_with("View - ")) name.erase(0, 7);
  std::erase(name, ' ');
  if (name.empty()) return nullptr;
  // "EventPass_Winter" is one of many that share EventPassPopup.
  for (const std::string& tried : {name, name.substr(0, name.find('_'))}) {
    // Names with a kind go before the bare one: for "Shop" ShopPopup is tried first and Shop last.
    for (const std::string_view kind : kKinds) {
      if (const Class* described = component(tried + std::string(kind))) return described;
    }
    if (const Class* described = component(tried)) return described;
  }
  return nullptr;
}

std::string WritePlainScreen(const Class& described, std::string_view path) {
  // The words count anywhere in the path, folders included, so a class that is no ListCell can be
  // written as a row too.
  const bool row = described.Is(Description<ListCell>::Table()) || HasAny(path, {"Item", "Cell", "Row"});
  return row ? Writer().Row(described) : Writer().Window(described, path);
}

}  // namespace platform
