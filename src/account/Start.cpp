#include "Api.h"

void startAccount() {}
