// Columns by the numbers that scripts know: they count those of the row that aren't hidden, from 0.
#pragma once

#include "game/base/value.h"

class RecordType;

// Nothing for a number that no column has. Main thread only.
Value ScriptColumn(const RecordType& type, const void* row, int number);
