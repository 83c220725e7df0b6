#include <string>
#include "core/Clock.h"
#include "lobby/Scene_Lobby.h"
  # include "net/messages/Room.pb.h"
#include "Clock.h"
#include "core/offered/Old.h"
