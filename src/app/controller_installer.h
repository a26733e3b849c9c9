/*
 * Declares the one call that fills a container with controllers.
 */
#pragma once

namespace platform {
class Container;
}

namespace Vestra::ControllerInstaller {

void Install(platform::Container& container);

}  // namespace Vestra::ControllerInstaller
