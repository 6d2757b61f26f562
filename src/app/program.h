#pragma once

// The whole program, from the command line to its end.
int runProgram(int argc, char** argv);
