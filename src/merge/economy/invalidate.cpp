#include "merge/economy/invalidate.h"

#include "platform/stream/broker.h"
#include "platform/stream/timing.h"

namespace Vestra {

using namespace platform;

namespace {

using enum Invalidate::InvalidateType;

Stream<Nothing> ReceiveOf(Invalidate::TargetType type, Invalidate::InvalidateType when, bool allToo) {
  return platform::Receive<Invalidate>()
      .Filter([=](const Invalidate& message) {
        const bool meant =
            message.targetType == type || (allToo && message.targetType == Invalidate::TargetType::All);
        return meant && message.invalidateType == when;
      })
      .GatherPerFrame();
}

}  // namespace

void Invalidate::Publish(TargetType type) { platform::Publish(Invalidate{type, Immediate}); }

Stream<Nothing> Invalidate::Receive(TargetType type) { return ReceiveOf(type, Immediate, true); }

void Invalidate::DelayedPublish(TargetType type, bool onOff) {
  platform::Publish(Invalidate{type, onOff ? DelayedAfter : DelayedBefore});
}

Stream<Nothing> Invalidate::DelayedReceive(TargetType type, bool onOff) {
  return ReceiveOf(type, onOff ? DelayedAfter : DelayedBefore, true);
}

Stream<Nothing> Invalidate::DelayedReceiveSpecificTarget(TargetType type, bool onOff) {
  return ReceiveOf(type, onOff ? DelayedAfter : DelayedBefore, false);
}

Invalidate::TargetType Invalidate::GetTargetType(ItemType itemType) {
  if (itemType >= ItemType::Gold_01 && itemType <= ItemType::Gold_06) return TargetType::Gold;
  if (itemType >= ItemType::Jewel_01 && itemType <= ItemType::Jewel_04) return TargetType::Jewel;
  if (itemType >= ItemType::XP_01 && itemType <= ItemType::XP_05) return TargetType::Exp;
  if (itemType >= ItemType::huoli_01 && itemType <= ItemType::huoli_05) return TargetType::Energy;
  return TargetType::All;
}

Invalidate::TargetType Invalidate::GetTargetType(std::string_view spriteName) {
  static constexpr std::pair<std::string_view, TargetType> words[] = {
      {"Coin", TargetType::Gold},
      {"shijian_yingbi_dengji", TargetType::EventCoin},
      {"yingbi_dengji", TargetType::Gold},
      {"Diamond", TargetType::Jewel},
      {"zuanshi_dengji", TargetType::Jewel},
      {"XP", TargetType::Exp},
      {"Energy", TargetType::Energy},
      {"huoli_0", TargetType::Energy}};
  for (const auto& [word, target] : words) {
    if (spriteName.contains(word)) return target;
  }
  return TargetType::All;
}

void NotifyLack::Publish(std::string type) { platform::Publish(NotifyLack{std::move(type)}); }

Stream<Nothing> NotifyLack::Receive(std::string type) {
  return platform::Receive<NotifyLack>()
      .Filter([type = std::move(type)](const NotifyLack& message) { return message.lackType == type; })
      .GatherPerFrame();
}

}  // namespace Vestra
