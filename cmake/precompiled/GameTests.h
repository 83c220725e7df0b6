// What tests of the game need.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Screens.h"
#include "net/messages/account.pb.h"
#include "net/messages/rooms.pb.h"
