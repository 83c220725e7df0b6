#include "net/messages/Room.pb.h"
#include "units/Unit.h"
