#include "Api.h"

void startSocial() {}
