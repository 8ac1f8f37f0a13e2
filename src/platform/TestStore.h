// A store that takes no money, so that every step of a purchase can run beside the stand-in server. No other server accepts its receipts.
#pragma once

namespace platform {

inline constexpr const char* testStoreSwitch = "BRISKO_TEST_STORE";  // in the environment
inline constexpr const char* testStoreSignature = "test-store";

void answerAsTestStore();  // after `answerAsDesktop`

}  // namespace platform
