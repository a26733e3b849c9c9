#pragma once

namespace Vestra {

struct ReloadMain {};  // asks for a full restart of both games

}  // namespace Vestra
