#pragma once

#include <string>

#include "core/results/request_result.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class Graphic;
class Text;
}  // namespace platform

// How the city shows numbers and speech.
namespace Ostrel::Utils {

// "3/5": red while there is too little and nobody has to check it, else green. What is there beyond the need
// is shown only when it can be.
void SetCounterColorsWithOutline(platform::Text& field, int curCount, int resultCount, bool shallCheck,
                                 bool canBeOver);

void SetOutLineShadow(platform::Text& field, const platform::Color& c);
void SetOutlineDarkGreen(platform::Text& field);
void SetOutlineDarkBlue(platform::Text& field);
void SetDefaultCounterColorWithOutline(platform::Text& field);
void SetNotEnoughCounterColorWithOutline(platform::Text& field);

// Writes the text letter by letter; the letters to come take their place already. False when the request was
// done before the end: then the text stays as it is.
platform::Task<bool> ShowTextCoroutine(platform::Ref<platform::Text> text, std::string localizationText,
                                       float oneLetterTime, platform::Ptr<Vestra::CustomWait> request = {});

// Bright and back, as long as it is there.
platform::Tween MakeBlinkingImage(platform::Graphic& image);

}  // namespace Ostrel::Utils
