/*
 * Reads the lines of an animation file, such as "alpha 0 > 1 in 0.12" or "Middle at 0.5", and
 * carries them out on objects. Unspell splits a line into words and checks its form; Make later
 * looks up the object and the value and builds a movement from two functions, one that gives the
 * start and one that writes the numbers. Angles, places and switches alike pass through as the
 * numbers of a Color. Shifts, which the caller hands to Make, remembers how far each object is
 * moved off its own place, and CallByName runs the operations that calls name.
 */
#include "platform/motion/clip_lines.h"

#include <algorithm>
#include <optional>

#include "platform/draw/world/renderer.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"

namespace platform {

namespace {

// Up to four numbers: a size, a place, a colour.
using Numbers = Color;

// Something of an object that animations change.
struct AnimatedValue {
  std::string_view name;
  bool isEven;  // one number stands for all of them
  Numbers (*get)(SceneObject& object);
  void (*set)(SceneObject& object, const Numbers& numbers);
};

Numbers FromVector(const Vector3& v) { return {v.x, v.y, v.z, 0}; }
Vector3 ToVector(const Numbers& n) { return {n.r, n.g, n.b}; }

// An object of the user interface without anything of its own to fade is faded with all that is below it.
template <class Use>
auto UseLook(SceneObject& object, Use use) {
  // A group goes before a graphic on the same object. The use has to return the same type for each
  // of the looks.
  if (const auto group = object.Find<CanvasGroup>()) return use(*group);
  if (const auto graphic = object.Find<Graphic>()) return use(*graphic);
  if (const auto sprite = object.Find<SpriteRenderer>()) return use(*sprite);
  return use(object.Add<CanvasGroup>());
}

// Unlike a fade this adds nothing: without a graphic or a sprite the use is not run, so GetColor
// gives a default Color and SetColor has no effect.
template <class Use>
void UseColor(SceneObject& object, Use use) {
  if (const auto graphic = object.Find<Graphic>()) return use(*graphic);
  if (const auto sprite = object.Find<SpriteRenderer>()) use(*sprite);
}

// Even reading can change the object, as UseLook adds a CanvasGroup when it finds no look.
Numbers GetAlpha(SceneObject& object) {
  return UseLook(object, [](const auto& look) { return Numbers{AlphaOf(look), 0, 0, 0}; });
}
void SetAlpha(SceneObject& object, const Numbers& alpha) {
  UseLook(object, [&](auto& look) { look.SetAlpha(alpha.r); });
}
Numbers GetColor(SceneObject& object) {
  Numbers color;
  UseColor(object, [&](const auto& look) { color = look.GetColor(); });
  return color;
}
void SetColor(SceneObject& object, const Numbers& color) {
  UseColor(object, [&](auto& look) { look.SetColor(color); });
}

// Setters may use fewer numbers than they get: position keeps the z of the object, and anchor puts
// both corners on one point. Active is on above 0.5, so a linear move from 0 to 1 switches just
// after half of its time.
constexpr AnimatedValue kValues[] = {
    {"alpha", false, GetAlpha, SetAlpha},
    {"color", false, GetColor, SetColor},
    {"size", true, [](SceneObject& o) { return FromVector(RectTransform::Of(o).SizeDelta()); },
     [](SceneObject& o, const Numbers& n) { RectTransform::Of(o).SetSizeDelta({n.r, n.g}); }},
    {"position", false, [](SceneObject& o) { return FromVector(o.LocalPosition()); },
     [](SceneObject& o, const Numbers& n) { o.SetLocalPosition({n.r, n.g, o.LocalPosition().z}); }},
    {"anchor", false, [](SceneObject& o) { return FromVector(RectTransform::Of(o).AnchorMin()); },
     [](SceneObject& o, const Numbers& n) { RectTransform::Of(o).SetAnchors({n.r, n.g}, {n.r, n.g}); }},
    {"scale", true, [](SceneObject& o) { return FromVector(o.LocalScale()); },
     [](SceneObject& o, const Numbers& n) { o.SetLocalScale(ToVector(n)); }},
    {"angle", false, [](SceneObject& o) { return Numbers{o.LocalAngle(), 0, 0, 0}; },
     [](SceneObject& o, const Numbers& n) { o.SetLocalAngle(n.r); }},
    {"active", false, [](SceneObject& o) { return Numbers{o.IsSwitchedOn() ? 1.0f : 0.0f, 0, 0, 0}; },
     [](SceneObject& o, const Numbers& n) { o.SetActive(n.r > 0.5f); }},
};

// Cuts the next word off the front, so " 0 > 1" gives "0" and leaves " > 1". At the end of the
// text the word is empty, which callers use as the sign to stop.
std::string_view TakeWord(std::string_view& text) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  const std::string_view word = text.substr(0, text.find(' '));
  text.remove_prefix(word.size());
  return word;
}

// The word is gone from the text even when it is no number; who wants to go on after a failure
// must try on a copy.
bool TakeNumber(std::string_view& text, float& number) {
  return FromText(typeOf<float>, &number, TakeWord(text));
}

// Takes "on", "off", a colour after "#", or one to four numbers with commas; anything else gives
// nothing. Numbers left out are 0, so "0,40" becomes 0, 40, 0, 0.
std::optional<Numbers> ReadNumbers(std::string_view text, bool isEven) {
  if (text == "on") return Numbers{1, 0, 0, 0};
  if (text == "off") return Numbers{0, 0, 0, 0};
  if (Color color; text.starts_with('#') && color.Unspell(text)) return color;
  float parts[4] = {};
  int count = 0;
  while (!text.empty() && count < 4) {
    const std::string_view part = text.substr(0, text.find(','));
    if (!FromText(typeOf<float>, &parts[count++], part)) return {};
    text.remove_prefix(std::min(part.size() + 1, text.size()));
  }
  // Text left over here means a fifth number.
  if (count == 0 || !text.empty()) return {};
  // "scale 0.5" sets x, y and z to 0.5; without this y and z would be 0.
  if (count == 1 && isEven) std::fill_n(parts + 1, 3, parts[0]);
  return Numbers{parts[0], parts[1], parts[2], parts[3]};
}

// A number of a component, which looks at it by itself.
struct FieldPlace {
  // Tested before each use, since the component can go while the movement still runs: Get then
  // gives 0 and Set does nothing.
  Ref<Component> component;
  const Field* field;

  float Get() const {
    if (!component) return 0;
    const void* value = field->In(static_cast<const void*>(component.Get()));
    if (field->type->kind == Kind::Single) return *static_cast<const float*>(value);
    return static_cast<float>(LoadWhole(*field->type, value));
  }
  void Set(float number) const {
    if (component) StoreFraction(*field->type, field->In(static_cast<void*>(component.Get())), number);
  }
};

// For "TestGauge.range" the part before the first dot must be the exact name of the class, while
// the field may be in any case. The first component of that class decides: if it lacks the field,
// or the field is no number, no further one is tried.
std::optional<FieldPlace> FindNumber(SceneObject& object, std::string_view path) {
  const std::size_t dot = path.find('.');
  if (dot == path.npos) return {};
  for (const Ptr<Component>& component : object.Components()) {
    const Class* described = ClassOf(*component);
    if (!described || described->Name() != path.substr(0, dot)) continue;
    const Field* field = described->FindFieldInAnyCase(path.substr(dot + 1));
    if (!field) return {};
    const Kind kind = field->type->kind;
    const bool isNumber = kind == Kind::Single || kind == Kind::Whole || kind == Kind::Positive;
    return isNumber ? std::optional(FieldPlace{component, field}) : std::nullopt;
  }
  return {};
}

void ShowPicture(SceneObject& object, const Ptr<Sprite>& sprite) {
  if (const auto image = object.Find<Image>()) image->SetSprite(sprite);
  if (const auto renderer = object.Find<SpriteRenderer>()) renderer->SetSprite(sprite);
}

// From what it is now, when the text names no start.
template <class Read, class Write>
Ptr<internal::Movement> MakeMovement(std::string_view from, const Numbers& to, bool isEven, Read read,
                                     Write write) {
  // A given start is read once, here; otherwise the value is fetched when the movement asks for
  // its start, not when it is made. So "scale > 1" sets out from the scale at that moment.
  const auto start = [read, given = ReadNumbers(from, isEven)] { return given ? *given : read(); };
  return New<internal::ValueMovement<Numbers, decltype(start), Write>>(start, to, write);
}

}  // namespace

Vector3 Shifts::Of(const SceneObject& object) const {
  const auto shift = std::ranges::find(shifts_, &object, [](const Shift& s) { return s.object.Get(); });
  return shift == shifts_.end() ? Vector3() : shift->way;
}

// Takes the old shift off and puts the new one on, so other changes to the position survive. At x
// 100 a shift of 40 gives 140, a later one of 10 gives 110, and 0 gives 100 again.
void Shifts::Set(SceneObject& object, const Vector3& way) {
  object.SetLocalPosition(object.LocalPosition() + way - Of(object));
  // Comes after Of has read the old shift. Entries whose object is gone leave with it, and a shift
  // of zero is not stored, as Of gives zero for unknown objects anyway.
  std::erase_if(shifts_, [&](const Shift& s) { return !s.object || s.object == &object; });
  if (way != Vector3()) shifts_.push_back({object, way});
}

// Fills a separate move and takes it over at the end, so a refused line leaves this one as it was.
// Whether the value exists is not checked here; that shows in Make.
bool ClipMove::Unspell(std::string_view text) {
  ClipMove read;
  read.text_ = text;
  read.value_ = TakeWord(text);
  read.to_ = TakeWord(text);
  // The goal may stand alone, after ">", or after a start and ">". In "alpha 0 > 1" the 0 is first
  // taken for the goal and becomes the start once ">" follows it.
  if (read.to_ == ">") {
    read.to_ = TakeWord(text);
  } else if (std::string_view rest = text; TakeWord(rest) == ">") {
    read.from_ = std::exchange(read.to_, TakeWord(rest));
    text = rest;
  }
  // A sprite has the name of a picture as its goal, so that is not checked as a number.
  const bool isNumber = read.value_ != "sprite";
  if (read.to_.empty() || (isNumber && !ReadNumbers(read.to_, false)) ||
      (!read.from_.empty() && !ReadNumbers(read.from_, false)))
    return false;

  auto& options = read.options_;
  for (std::string_view word = TakeWord(text); !word.empty(); word = TakeWord(text)) {
    if (word == "in") {
      if (!TakeNumber(text, options.seconds)) return false;
    } else if (word == "after") {
      if (!TakeNumber(text, options.delay)) return false;
    } else if (word == "times") {
      // Fewer than one round is refused, and a fraction is cut off: 2.7 becomes 2.
      float ways = 0;
      if (!TakeNumber(text, ways) || ways < 1) return false;
      options.ways = static_cast<int>(ways);
    } else if (word == "endless") {
      options.ways = kEndless;
    } else if (word == "back") {
      options.loop = Loop::ThereAndBack;
    } else if (word == "of") {
      // Takes the whole rest after one space, so "of" must come last: in "of Wheel endless" the
      // object would be "Wheel endless".
      read.object_ = text.substr(std::min<std::size_t>(1, text.size()));  // its path may have spaces
      text = {};
    } else if (FromName(word, options.ease)) {
      // The strength is optional. It is tried on a copy, so that in "OutBack of Wheel" the "of"
      // stays in the text for the next turn.
      std::string_view rest = text;
      if (TakeNumber(rest, options.strength)) text = rest;
    } else {
      return false;
    }
  }
  *this = std::move(read);
  return true;
}

// With "after 0.5 in 1 times 3" this is 0.5 + 1 * 3 = 3.5. A number of ways below 1 counts as one
// round.
float ClipMove::End() const {
  return options_.delay + options_.seconds * static_cast<float>(std::max(options_.ways, 1));
}

// Gives an empty Ptr, after a warning, when the object or the value is not found; Animator::Enter
// leaves such a move out and plays the others. The movement keeps the address of shifts, which
// must therefore outlive it.
Ptr<internal::Movement> ClipMove::Make(SceneObject& animated, Counted& owner, Shifts& shifts) const {
  const Ref<SceneObject> found = object_.empty() ? Ref<SceneObject>(animated) : animated.FindChild(object_);
  if (!found) {
    LogWarning("{} has no \"{}\" to animate", animated.PathText(), object_);
    return {};
  }
  SceneObject* const object = found.Get();
  // The fixed names are tried first, then "sprite" and "shift", and last a field of a component.
  const auto value = std::ranges::find(kValues, value_, &AnimatedValue::name);
  const bool isKnown = value != std::end(kValues), isEven = isKnown && value->isEven;
  // The goal of a sprite is usually no number and falls back to zeros, which its movement ignores.
  const Numbers to = ReadNumbers(to_, isEven).value_or(Numbers());

  Ptr<internal::Movement> movement;
  if (isKnown) {
    movement = MakeMovement(
        from_, to, isEven, [=] { return value->get(*object); },
        [=](const Numbers& n) { value->set(*object, n); });
  } else if (value_ == "sprite") {
    // The picture is loaded once, while the movement is made, and not at each step.
    movement = MakeMovement(
        from_, to, isEven, [] { return Numbers(); },
        [=, sprite = Sprite::Load(to_)](const Numbers&) { ShowPicture(*object, sprite); });
  } else if (value_ == "shift") {
    movement = MakeMovement(
        from_, to, isEven, [=, all = &shifts] { return FromVector(all->Of(*object)); },
        [=, all = &shifts](const Numbers& n) { all->Set(*object, ToVector(n)); });
  } else if (const auto number = FindNumber(*object, value_)) {
    movement = MakeMovement(
        from_, to, isEven, [=] { return Numbers{number->Get(), 0, 0, 0}; },
        [=](const Numbers& n) { number->Set(n.r); });
  } else {
    LogWarning("{} has no \"{}\" that could be animated", object->PathText(), value_);
    return {};
  }
  movement->options = options_;
  // The functions above hold the object by a bare pointer; here the movement gets a Ref to it as
  // its subject.
  movement->options.subject = found;
  movement->options.owner = owner;
  return movement;
}

// "Middle at 0.5" has its own time, while "Appeared" alone leaves isAtEnd_ as it is. After the
// number nothing more may follow.
bool ClipCall::Unspell(std::string_view text) {
  ClipCall read;
  read.text_ = text;
  read.operation_ = TakeWord(text);
  if (const std::string_view word = TakeWord(text); !word.empty()) {
    read.isAtEnd_ = false;
    if (word != "at" || !TakeNumber(text, read.at_) || !TakeWord(text).empty()) return false;
  }
  *this = std::move(read);
  return !operation_.empty();
}

// Runs the operation on each component that has it, not just the first. False means that none
// knows it, which AddCall turns into a warning.
bool CallByName(SceneObject& object, std::string_view name) {
  bool isKnown = false;
  // Goes over a copy of the list, because an operation may add or remove components or destroy the
  // object.
  for (const Ptr<Component>& component : std::vector(object.Components())) {
    const Class* described = ClassOf(*component);
    const Operation* operation = described ? described->FindOperation(name) : nullptr;
    // Only operations without an argument fit, as a call has none to give.
    if (!operation || operation->argument) continue;
    isKnown = true;
    // An earlier operation in this loop may have taken the component off its object.
    if (component->HasObject()) operation->call(operation->method, component.Get(), nullptr);
  }
  return isKnown;
}

}  // namespace platform
