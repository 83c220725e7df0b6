// What tests of the lower folders need.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Libraries.h"
