// Puts what the server tells at login where it belongs.
#pragma once

class Json;

void takeLoginResult(const Json& result);
