#pragma once

namespace platform {
class Container;
}

// Binds the services that all merge boards share.
namespace Vestra::MissionGameInstaller {
void Install(platform::Container& container);
}
