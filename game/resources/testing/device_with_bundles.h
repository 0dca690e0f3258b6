// The fixture of tests that need resources.
#pragma once

#include "game/resources/testing/test_device.h"

#include <gtest/gtest.h>

class DeviceWithBundles : public testing::Test, protected TestDevice {
protected:
    template <class Condition>
    static void RunUntil(Condition condition)
    {
        EXPECT_TRUE(Reaches(condition));
    }
};
