#pragma once

#include "PrecompiledWithoutScreen.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
