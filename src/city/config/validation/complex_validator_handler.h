#pragma once

namespace Ostrel {

// Checks the tables that are loaded together with their source files, for developers.
namespace ComplexValidatorHandler {
// Everything goes to the log. What keeps a quest or a collection from being finished raises.
void Validate();
}  // namespace ComplexValidatorHandler

}  // namespace Ostrel
