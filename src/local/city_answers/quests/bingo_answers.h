#pragma once

namespace Vestra {

class LocalCity;

void MarkWholeBingoCard(LocalCity& city);  // for developers

}  // namespace Vestra
