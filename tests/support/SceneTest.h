#pragma once

#include "tests/support/TestStage.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {

/// The fixture of every test that needs a scene or the preferences.
class SceneTest : public testing::Test, public CapturedLog, public TestStage {};

} // namespace Dravelin
