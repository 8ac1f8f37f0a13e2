#pragma once

class Json;

// Puts what the server tells at login where it belongs.
void takeLoginResult(const Json& result);
