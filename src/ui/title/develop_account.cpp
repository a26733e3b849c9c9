#include "ui/title/develop_account.h"

#include "platform/object/described.h"

namespace Vestra {

DESCRIBE(DevelopAccount) {
  BASE(Component);
  FIELDS(_uid, _testMode, _unloadServerData, _overWrite, day, userGroupForce);
  OPERATIONS(Reset);
}

void DevelopAccount::Reset() {
  _uid.clear();
  _testMode = _overWrite = false;
}

}  // namespace Vestra
