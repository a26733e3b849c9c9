#pragma once

#include "platform/object/enum.h"

namespace Ostrel {

// How the city's server can be reached. All but the first two stop the game.
ENUM(NetStatus, Normal, SlowPing, Disconnect, InitFail, Banned, TechWork, ErrorSession, DownloadError,
     ConfigsLoadError, UnknownError, Sign, MSGINDX, WrongVersion, ClientException, OtherServerError,
     ClientExceptionOnInit, ProxyResponse);

}  // namespace Ostrel
