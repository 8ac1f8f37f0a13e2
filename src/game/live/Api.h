// What others use of game/live.
#pragma once
