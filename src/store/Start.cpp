#include "Api.h"

void startStore() {}
