#pragma once

namespace Vestra {

// Publish(ReloadMain()): the whole game begins anew with its main scene.
struct ReloadMain {};

// Publish(GoodsArrive()): what was paid for is about to be put into the save. His game may have gone on
// elsewhere, so the save is not sent until the cloud has answered.
struct GoodsArrive {};

}  // namespace Vestra
