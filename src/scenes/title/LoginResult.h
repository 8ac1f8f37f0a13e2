// Applies what the server sends at login, like the country, the special bundle and prices.
#pragma once

class Json;

void takeLoginResult(const Json& result);
