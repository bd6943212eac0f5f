#pragma once

// The first map of a session greets the player with the day's first turn of the wheel, or else with a mail that has
// something in it. A report of the time away comes before.
void Greet();
