#pragma once
#include "engine/base/Enum.h"

// How a movement speeds up and slows down. Out-quad is the default where nothing else is said.
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
     OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
     InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce, Flash, InFlash,
     OutFlash)

// The share of the way at `time` from 0 to 1; may leave that range on the way, and ends at 1 (the flashes: at 0).
float Eased(Ease ease, float time);
