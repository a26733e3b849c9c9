#pragma once

// What nearly every file of the game includes, compiled once for all of them. Nobody includes this file.

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <numeric>
#include <optional>
#include <ranges>
#include <set>
#include <span>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <variant>
#include <vector>

#include "platform/container/container.h"
#include "platform/data/json_object.h"
#include "platform/loop/task.h"
#include "platform/motion/tweens/tween.h"
#include "platform/object/described.h"
#include "platform/object/ordered_map.h"
#include "platform/scenes/scene_object.h"
#include "platform/scenes/template.h"
#include "platform/stream/collections.h"
#include "platform/stream/property.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/rect_transform.h"
