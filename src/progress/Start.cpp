#include "Api.h"

void startProgress() {}
