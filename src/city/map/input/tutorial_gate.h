#pragma once

#include "city/map/input/map_object.h"
#include "platform/stream/stream.h"

// What the map asks of the tutorials. While none runs, the player may do everything.
namespace Ostrel::TutorialGate {

bool IsActive();
bool LetsPress(const platform::Ref<IMapObject>& object);
bool LetsTap(const platform::Ref<IMapObject>& object);
bool LetsHold(const platform::Ref<IMapObject>& object);
bool LetsTapLand();
bool LetsDrag();

bool IsFirstTutorialFinished();
platform::SignalStream FirstTutorialFinished();  // once; at once when it is over already
platform::SignalStream Starts();

}  // namespace Ostrel::TutorialGate
