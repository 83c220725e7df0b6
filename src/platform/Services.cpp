#include "platform/Services.h"

Services& Platform() {
  static auto& services = *new Services;  // never freed: errors may be reported until the process is gone
  return services;
}
