#pragma once

void startScenes();  // call it at launch: makes these pages forget an account's data when it is put aside
