// What others use of rooms/seasons.
#pragma once
