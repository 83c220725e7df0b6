#include "net/messages/items.pb.h"
#include "server/items/Buy.h"
#include "shell/player/MyPlayer.h"
