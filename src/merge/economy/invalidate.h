#pragma once

#include "core/constants/items.h"
#include "platform/stream/stream.h"

namespace Vestra {

// Asks the labels that show a currency to read it anew.
struct Invalidate {
  INNER_ENUM(TargetType, Exp, Energy, Gold, Jewel, EventCoin, All);
  INNER_ENUM(InvalidateType, Immediate, DelayedBefore, DelayedAfter);

  TargetType targetType;
  InvalidateType invalidateType;

  static void Publish(TargetType type);
  static platform::Stream<platform::Nothing> Receive(TargetType type);  // once a frame, like those below

  // Around the flight of an icon: before it starts, and after it has landed.
  static void DelayedPublish(TargetType type, bool onOff);
  static platform::Stream<platform::Nothing> DelayedReceive(TargetType type, bool onOff);
  static platform::Stream<platform::Nothing> DelayedReceiveSpecificTarget(TargetType type, bool onOff);

  static TargetType GetTargetType(ItemType itemType);
  static TargetType GetTargetType(std::string_view spriteName);
};

// The player lacks something; the bar that shows it shakes.
struct NotifyLack {
  std::string lackType;  // "Coins", "Diamonds"

  static void Publish(std::string type);
  static platform::Stream<platform::Nothing> Receive(std::string type);
};

}  // namespace Vestra
