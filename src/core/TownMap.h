#pragma once

// The map where everybody arrives and comes back to.
constexpr int townMapID = 10000;
