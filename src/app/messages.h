#pragma once

namespace Vestra {

// Publish(ReloadMain()): the whole game begins anew with its main scene.
struct ReloadMain {};

}  // namespace Vestra
