#pragma once
// For benchmarks that play a Session.
#include <ctime>
#include <functional>

// That this thread has spent on a processor
inline double ThreadMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// Frames are drawn, and not only laid out.
inline bool drawsFrames = false;

// After each frame, with how many of those the local servers have taken in it.
inline std::function<void(double ofServers)> frameEnded;
