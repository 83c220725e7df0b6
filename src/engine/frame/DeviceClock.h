#pragma once

// The device's clock right now and on any thread, in seconds since 1970. It stands still with StopClock.
double DeviceTime();
