#pragma once

#include "SmileyScrollNode.h"
