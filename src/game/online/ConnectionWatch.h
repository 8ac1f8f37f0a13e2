#pragma once

// Judges the line to the match server by how many snapshots a second brings.
class ConnectionWatch {
 public:
  void snapshotCame() { ++packetsThisSecond; }
  void step(float dt, bool nearTheEnd);  // in the last seconds a host may fall silent for good reason
  void recovered();

  bool connectionProblem = false;

 private:
  int packetsThisSecond = 0, problemScore = 0;
  float problemClock = 0;
  bool skipProblemCheck = true;  // the first frame may have taken long
};
