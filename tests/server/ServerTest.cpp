#include <gtest/gtest.h>
TEST(Server, Later) {}
