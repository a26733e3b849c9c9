/*
 * Formats counters, recolours letters with their shadows, reveals a text letter by letter and
 * makes pictures blink. Counters either carry colour tags in the text or set the colour of the
 * field. The reveal is a coroutine that rewrites the whole text at each step, as one visible and
 * one transparent part.
 */
#include "core/widgets/city_texts.h"

#include "core/graphics/materials.h"
#include "core/widgets/tweens.h"
#include "platform/data/text_encoding.h"
#include "platform/draw/text/arabic.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/ui/graphics/effects.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/graphics/theme.h"

namespace Ostrel {

using namespace platform;
using Vestra::Extensions::HexToColor;

void Utils::SetCounterColorsWithOutline(Text& field, int curCount, int resultCount, bool shallCheck,
                                        bool canBeOver) {
  // This returns before the outline is touched, so the outline keeps whatever colour it had.
  if (curCount < resultCount && !shallCheck) {
    return field.SetText(Format("<color=#FF6464> {}</color>/{}", curCount, resultCount));
  }
  SetOutlineDarkGreen(field);
  // With 7 of 5 this gives 5/5, or 7/5 when canBeOver is set.
  const int shown = canBeOver ? curCount : std::min(curCount, resultCount);
  field.SetText(Format("<color=#c6e745> {}/{}</color>", shown, resultCount));
}

void Utils::SetOutLineShadow(Text& field, const Color& c) {
  // An OutlineEffect is found here too, as it counts as a ShadowEffect.
  for (const Ref<ShadowEffect>& effect : field.Object().FindAll<ShadowEffect>()) effect->SetColor(c);
}

void Utils::SetOutlineDarkGreen(Text& field) { SetOutLineShadow(field, HexToColor("4C6600")); }
void Utils::SetOutlineDarkBlue(Text& field) { SetOutLineShadow(field, HexToColor("3E596F")); }

namespace {

// What has an outline is bright and lies on a picture; anything else is written on paper or on a button.
Color LetterColor(const Text& field, const Color& onPicture, std::string_view onPaper) {
  Color color = onPicture;
  if (!field.Object().Find<OutlineEffect>()) Theme::FindColor(onPaper, color);
  return color;
}

}  // namespace

void Utils::SetDefaultCounterColorWithOutline(Text& field) {
  field.SetColor(LetterColor(field, Color::White, "ink"));
  SetOutlineDarkGreen(field);
}

void Utils::SetNotEnoughCounterColorWithOutline(Text& field) {
  field.SetColor(LetterColor(field, HexToColor("FFE633"), "red"));
  SetOutLineShadow(field, HexToColor("6D3300"));
}

namespace {

// The letters on one side of the edge are there, the others only take their room.
void ShowUpTo(Text& text, std::string_view whole, std::size_t edge, bool fromTheEnd) {
  const Color color = text.GetColor();
  // Rounds to the nearest whole number: 0.5 becomes 128, written as 80.
  const auto byte = [](float part) { return static_cast<int>(Clamp01(part) * 255 + 0.5f); };
  const std::string shown =
      Format("{:02X}{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
  const std::string_view hidden = "00000000";
  // The edge counts bytes and has to fall between two letters, or the tags would split one.
  text.SetText(Format("<color=#{}>{}</color><color=#{}>{}</color>", fromTheEnd ? hidden : shown,
                      whole.substr(0, edge), fromTheEnd ? shown : hidden, whole.substr(edge)));
}

// Steps back over UTF-8 continuation bytes (10xxxxxx) to the first byte of a letter: in a text of
// three-byte letters, 9 becomes 6. The end must be above 0, or the decrement wraps around.
std::size_t LastLetterBefore(std::string_view text, std::size_t end) {
  const auto continues = [&](std::size_t at) { return (text[at] & 0xC0) == 0x80; };
  do --end;
  while (end > 0 && continues(end));
  return end;
}

}  // namespace

Task<bool> Utils::ShowTextCoroutine(Ref<Text> text, std::string localizationText, float oneLetterTime,
                                    Ptr<Vestra::CustomWait> request) {
  const bool fromTheEnd = BeginsAtItsEnd(localizationText);
  std::size_t edge = fromTheEnd ? localizationText.size() : 0;
  // For an empty text both ends are 0, so the task is done at once with true.
  while (edge != (fromTheEnd ? 0 : localizationText.size())) {
    if (fromTheEnd) {
      edge = LastLetterBefore(localizationText, edge);
    } else {
      NextLetter(localizationText, edge);
    }
    // The field may have gone during the wait, so this is asked at each step.
    if (!text) co_return false;
    ShowUpTo(*text, localizationText, edge, fromTheEnd);
    // Asked after the letter is written: a request that is done during a wait still lets one more
    // letter appear.
    if (request && !request->KeepWaiting()) co_return false;
    co_await Seconds(oneLetterTime);
  }
  co_return true;
}

// The faces of buttons have colours of their own, so light is added to them.
Tween Utils::MakeBlinkingImage(Graphic& image) {
  constexpr float light = 0.25f;
  const Tween blinking = Animate(&image, 0.0f, light, 0.5f, [shown = &image](float added) {
    Graphic::Effects effects = shown->GetEffects();
    effects.added = {added, added, added, 0};
    shown->SetEffects(effects);
  });
  return Vestra::TweenExt::TakeUntilDestroy(blinking.Repeated(kEndless, Loop::ThereAndBack), image.Object());
}

}  // namespace Ostrel
