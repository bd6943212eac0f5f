#pragma once

// What greets the player once a map stands: the report of the time away, else the day's first turn of the wheel, else
// a mail with something in it.
void ShowNextWelcome();  // what follows the report
