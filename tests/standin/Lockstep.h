#pragma once

namespace standin {

// Returns when all other threads of the process sleep. What is sent over loopback wakes its reader at once, so by then the
// game's lines have sent all they were given and handled all that has come. It gives up on a thread that never sleeps,
// and notes that in the test's log.
void awaitOtherThreads();

}  // namespace standin
