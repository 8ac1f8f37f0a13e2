// The stand-in server, as the tests include it.
#pragma once

#include "standin/FakeServer.h"
