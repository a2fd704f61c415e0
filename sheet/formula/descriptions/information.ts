// The notation is explained in read-descriptions.ts.
export const information = `
value: The value, or the cell that has it.
number: The number.

ERROR.TYPE(error_val): The number that stands for an error, so that errors can be told apart.
  error_val: The error, or the cell that shows it.
  = ERROR.TYPE(1/0) → 2
  = ERROR.TYPE(NA()) → 7
ISBLANK(value): Whether a cell is empty.
  = ISBLANK(B2) | TRUE while nothing stands in B2.
ISDATE(value): Whether a value is a date.
  = ISDATE(DATE(2024,2,29)) → TRUE
ISERR(value): Whether a value is an error other than #N/A.
  = ISERR(1/0) → TRUE
  = ISERR(NA()) → FALSE
ISERROR(value): Whether a value is an error.
  = ISERROR(1/0) → TRUE
ISEVEN(number): Whether a number is even. What follows the decimal point doesn't count.
  = ISEVEN(4) → TRUE
ISLOGICAL(value): Whether a value is TRUE or FALSE.
  = ISLOGICAL(1>2) → TRUE
ISNA(value): Whether a value is the error #N/A, which says that something wasn't found.
  = ISNA(MATCH(5,{1,2,3},0)) → TRUE
ISNONTEXT(value): Whether a value is anything but a text. Empty cells are no texts.
  = ISNONTEXT(12) → TRUE
ISNUMBER(value): Whether a value is a number. Dates are numbers too.
  = ISNUMBER("12") → FALSE
ISODD(number): Whether a number is odd. What follows the decimal point doesn't count.
  = ISODD(4) → FALSE
ISTEXT(value): Whether a value is a text.
  = ISTEXT("12") → TRUE
N(value): The value as a number: 1 for TRUE, and 0 for FALSE and texts.
  = N(TRUE) → 1
  = N("apple") → 0
NA(): The error #N/A, for values that aren't known yet.
  = NA() → #N/A
TYPE(value): The number that stands for the kind of a value.
  ! These are the kinds:
  | Value | Result |
  | A number or an empty cell | 1 |
  | A text | 2 |
  | TRUE or FALSE | 4 |
  | An error | 16 |
  | A list or table | 64 |
  = TYPE("apple") → 2
`
