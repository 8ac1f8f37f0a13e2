#pragma once

void sendRobotReports();  // the results of robot matches that the server has not answered yet
