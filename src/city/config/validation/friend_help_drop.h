#pragma once

namespace Ostrel {

// What friends bring along when they help, as the source files of the configuration say.
namespace ValidateFriendHelpDrop {
bool ExistItemId(int itemId);
}

}  // namespace Ostrel
