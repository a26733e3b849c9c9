#pragma once

#include "core/constants/items.h"
#include "platform/loop/time.h"

// The small formulas of the boards.
namespace Vestra {

struct IGDEConsumedByProbability;
struct IGDEProductsByProbability;

namespace BubbleCalculator {
// How long a bubble lives before it bursts; diamonds unlock it until then.
inline constexpr platform::TimeSpan BubbleUnlockTime = platform::TimeSpan::Minutes(1);
platform::TimeSpan BubbleLeftTime(platform::DateTime createTime);
bool BubbleTimeout(platform::DateTime createTime);
int BubbleUnlockJewel(ItemType type);
bool BubbleSpeedAd(ItemType type);
bool SpawnBubble(ItemType type, int seed);
}  // namespace BubbleCalculator

// What it costs to skip the rest of a time: its share of the full price, and never nothing.
namespace CalcFund {
int CalcJewelProgressTime(int jewel, double progressTime, double totalTime);
int CalcJewelProgressTime(int jewel, platform::DateTime startTime, platform::DateTime endTime,
                          platform::DateTime progressTime);
}  // namespace CalcFund

// What an item of a currency is worth; 0 for all others.
namespace CalcItem {
int GetGold(ItemType type);
int GetExp(ItemType type);
int GetJewel(ItemType type);
int GetEnergy(ItemType type);
int GetLobbyEventExp(ItemType type);
}  // namespace CalcItem

// The same seed gives the same item, so that starting anew changes nobody's luck.
namespace ProductCalculator {
ItemType RandomSelectProduct(const IGDEProductsByProbability& data, int seed);
ItemType RandomSelectConsume(const IGDEConsumedByProbability& data, int seed);
}  // namespace ProductCalculator

}  // namespace Vestra
