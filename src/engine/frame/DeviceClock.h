#pragma once

// The device's clock right now and on any thread, in seconds since 1970. It stands still with StopClock.
double DeviceTime();
// From now on it runs as if it had been set to this time.
void SetDeviceTime(double utc);
void ShiftDeviceTime(double seconds);
// From now on it only goes on, whatever the device is set to: what lasts some seconds would last until that time.
void HoldDeviceTime();
