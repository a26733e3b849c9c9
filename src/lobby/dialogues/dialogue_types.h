#pragma once

#include <vector>

#include "platform/object/counted.h"
#include "platform/object/enum.h"

namespace Vestra {

class GDEDialogueData;

// One row is spoken; several are the answers of a choice; with none the conversation is over.
using DialogueLine = std::vector<platform::Ref<GDEDialogueData>>;

ENUM(DialogueType, Normal, Selectable);
ENUM(DialoguePosType, Left, Center, Right);
ENUM(DialogueCharPosType, Left, Center, Right);
ENUM(DialogueQuestType, Default, Selector, Quest);

// The picture of an expression ends with its number plus one.
ENUM(DialogueExpressionType, IDLE = 0, POSITIVE = 1, NEGATIVE = 2, SHOCK = 3, ANGRY = 4, PHONE = 5,
     THINKING = 6, IDLE2 = 9, NEGATIVE2 = 19, SHOCK2 = 29, POSITIVE2 = 39, HALLOWEEN_IDLE = 100,
     HALLOWEEN_POSITIVE = 101, HALLOWEEN_NEGATIVE = 102, HALLOWEEN_SHOCK = 103, HALLOWEEN_IDLE2 = 109,
     DRESSED_IDLE = 200, DRESSED_POSITIVE = 201, DRESSED_NEGATIVE = 202, DRESSED_SHOCK = 203,
     DRESSED_ANGRY = 204, XMAS_IDLE = 300, XMAS_POSITIVE = 301, XMAS_NEGATIVE2 = 319, XMAS2_IDLE = 400,
     XMAS2_POSITIVE = 401, SPRING_IDLE = 500, SPRING_POSITIVE = 501, SPRING_NEGATIVE = 502,
     SPRING_SHOCK = 503, SPRING_IDLE2 = 509, FIRSTORLISA_IDLE = 0, FIRSTORLISA_POSITIVE = 1,
     FIRSTORLISA_NEGATIVE = 2, FIRSTORLISA_SHOCK = 3, FIRSTORLISA_ANGRY = 4, FIRSTORLISA_NEGATIVE2 = 19,
     FIRSTORLISA_SHOCK2 = 29);

}  // namespace Vestra
