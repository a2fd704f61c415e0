// The notation is explained in read-descriptions.ts.
export const logical = `
logical1: A condition, or cells with several.
logical2: Further conditions.

AND(logical1, [logical2...]): Whether all conditions hold.
  = AND(2>1,3>1) → TRUE
  = AND(2>1,0>1) → FALSE
FALSE(): The value FALSE.
  = FALSE() → FALSE
IF(logical_test, value_if_true, [value_if_false]): One value where a condition holds, and another one where it doesn't.
  logical_test: The condition.
  value_if_true: The result where it holds.
  value_if_false: The result where it doesn't; FALSE if you leave it out.
  = IF(7>5,"more","less") → more
IFERROR(value, [value_if_error]): A value or, where that is an error, another one.
  value: What may be an error.
  value_if_error: The result in that case; an empty text if you leave it out.
  = IFERROR(1/0,"none") → none
  = IFERROR(6/2,"none") → 3
IFNA(value, value_if_na): A value or, where that is the error #N/A, another one. Other errors stay.
  value: What may not be found.
  value_if_na: The result in that case.
  = IFNA(MATCH(5,{1,2,3},0),"not there") → not there
IFS(logical_test1, value_if_true1, [logical_test2...], [value_if_true2...]): The value that belongs to the first condition that holds.
  logical_test1: The condition that is looked at first.
  value_if_true1: The result where it holds.
  logical_test2: Further conditions, which are looked at in turn.
  value_if_true2: The result of each.
  = IFS(7>9,"high",7>5,"middle",TRUE,"low") → middle
NOT(logical): The opposite of a condition.
  logical: The condition.
  = NOT(2>1) → FALSE
OR(logical1, [logical2...]): Whether at least one condition holds.
  = OR(2>1,0>1) → TRUE
TRUE(): The value TRUE.
  = TRUE() → TRUE
XOR(logical1, [logical2...]): Whether an odd number of conditions hold; of two, whether exactly one does.
  = XOR(2>1,3>1) → FALSE
`
