#pragma once

namespace platform {

// What a container calls for those of its objects that name these among their interfaces. They are made when
// the container starts.
struct IInitialize {
  virtual void Initialize() = 0;  // once, when all others that are made at the start stand
};
struct IFixedStep {
  virtual void FixedStep(float seconds) = 0;  // unscaled
};
struct IDispose {
  virtual void Dispose() = 0;
};

}  // namespace platform
