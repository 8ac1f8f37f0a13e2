#pragma once

// What the phone's activity reports by itself goes to the feature that it concerns.
void listenToActivity();
