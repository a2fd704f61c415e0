// The notation is explained in read-descriptions.ts.
export const mathAndTrigonometry = `
number: The number.
number1: The first number, or cells with numbers.
number2: Further numbers or cells.
angle: The angle, in radians.
num_digits: How many digits follow the decimal point; below 0 it rounds to tens, hundreds and so on.
significance: The step: the result is a multiple of it.
array_x: The first list.
array_y: The second list, as long as the first.

ABS(number): A number without its sign.
  = ABS(-3) → 3
ACOS(number): The angle that has a cosine, in radians.
  number: The cosine, from -1 to 1.
  = ACOS(0.5) → 1.0472
ACOSH(number): The inverse of the hyperbolic cosine.
  number: A number from 1 on.
  = ACOSH(10) → 2.9932
ACOT(number): The angle that has a cotangent, in radians.
  number: The cotangent.
  = ACOT(1) → 0.7854
ACOTH(number): The inverse of the hyperbolic cotangent.
  number: A number above 1 or below -1.
  = ACOTH(2) → 0.5493
ASIN(number): The angle that has a sine, in radians.
  number: The sine, from -1 to 1.
  = ASIN(0.5) → 0.5236
ASINH(number): The inverse of the hyperbolic sine.
  = ASINH(1) → 0.8814
ATAN(number): The angle that has a tangent, in radians.
  number: The tangent.
  = ATAN(1) → 0.7854
ATAN2(x_num, y_num): The angle at which a point lies, in radians.
  x_num: How far the point is to the right.
  y_num: How far it is up.
  = ATAN2(1,1) → 0.7854
ATANH(number): The inverse of the hyperbolic tangent.
  number: A number between -1 and 1.
  = ATANH(0.5) → 0.5493
BASE(number, radix, [min_length]): A number written in another base than ten.
  number: A whole number, 0 or more.
  radix: The base, from 2 to 36: how many different digits there are.
  min_length: How long the result is at least; zeros fill the rest.
  = BASE(5,2,8) → 00000101
CEILING(number, significance): Rounds a number up to a multiple.
  = CEILING(2.5,1) → 3
CEILING.MATH(number, [significance], [mode]): Rounds a number up to a multiple. You choose what becomes of numbers below 0.
  significance: The step; 1 if you leave it out.
  mode: A number other than 0 rounds those below 0 away from 0.
  = CEILING.MATH(-2.5) → -2
  = CEILING.MATH(-2.5,1,1) → -3
CEILING.PRECISE(number, [significance]): Rounds a number up to a multiple, whatever its sign.
  significance: The step; 1 if you leave it out.
  = CEILING.PRECISE(-2.5) → -2
COMBIN(number, number_chosen): In how many ways some can be chosen of several, whatever their order.
  number: How many there are.
  number_chosen: How many are chosen.
  = COMBIN(5,2) → 10
COMBINA(number, number_chosen): In how many ways some can be chosen of several, each as often as you like, whatever their order.
  number: How many there are.
  number_chosen: How many are chosen.
  = COMBINA(5,2) → 15
COS(angle): The cosine of an angle.
  = COS(PI()/3) → 0.5
COSH(number): The hyperbolic cosine of a number.
  = COSH(1) → 1.5431
COT(angle): The cotangent of an angle.
  = COT(1) → 0.6421
COTH(number): The hyperbolic cotangent of a number.
  = COTH(1) → 1.3130
CSC(angle): The cosecant of an angle.
  = CSC(1) → 1.1884
CSCH(number): The hyperbolic cosecant of a number.
  = CSCH(1) → 0.8509
DECIMAL(text, radix): The number that a text stands for in another base than ten.
  text: The digits.
  radix: The base, from 2 to 36: how many different digits there are.
  = DECIMAL("ff",16) → 255
DEGREES(angle): An angle in degrees.
  = DEGREES(PI()) → 180
EVEN(number): Rounds a number away from 0 to an even one.
  = EVEN(2.5) → 4
EXP(number): The number e to the power of a number.
  number: The power.
  = EXP(1) → 2.7183
FACT(number): The product of all whole numbers up to a number.
  number: A number from 0 to 170.
  = FACT(5) → 120
FACTDOUBLE(number): The product of every second whole number down from a number.
  = FACTDOUBLE(7) → 105
FLOOR(number, significance): Rounds a number down to a multiple.
  = FLOOR(2.5,1) → 2
FLOOR.MATH(number, [significance], [mode]): Rounds a number down to a multiple. You choose what becomes of numbers below 0.
  significance: The step; 1 if you leave it out.
  mode: A number other than 0 rounds those below 0 towards 0.
  = FLOOR.MATH(-2.5) → -3
  = FLOOR.MATH(-2.5,1,1) → -2
FLOOR.PRECISE(number, [significance]): Rounds a number down to a multiple, whatever its sign.
  significance: The step; 1 if you leave it out.
  = FLOOR.PRECISE(-2.5) → -3
GAMMALN.PRECISE(x): The natural logarithm of the gamma function.
  x: A number above 0.
  = GAMMALN.PRECISE(4) → 1.7918
GCD(number1, [number2...]): The largest whole number that divides all numbers.
  = GCD(12,18) → 6
INT(number): Rounds a number down to a whole one.
  = INT(-3.2) → -4
ISO.CEILING(number, [significance]): Rounds a number up to a multiple, whatever its sign.
  significance: The step; 1 if you leave it out.
  = ISO.CEILING(-2.5) → -2
LCM(number1, [number2...]): The smallest whole number that all numbers divide.
  = LCM(4,6) → 12
LN(number): The natural logarithm of a number.
  number: A number above 0.
  = LN(10) → 2.3026
LOG(number, [base]): The logarithm of a number.
  number: A number above 0.
  base: The base; 10 if you leave it out.
  = LOG(8,2) → 3
LOG10(number): The logarithm of a number to base 10.
  number: A number above 0.
  = LOG10(1000) → 3
MOD(number, divisor): What is left when a number is divided.
  divisor: By what to divide it. The result has its sign.
  = MOD(7,3) → 1
MROUND(number, multiple): Rounds a number to the nearest multiple.
  multiple: The step, with the sign of the number.
  = MROUND(10,3) → 9
MULTINOMIAL(number1, [number2...]): In how many ways things can be sorted into groups of these sizes.
  = MULTINOMIAL(2,3) → 10
ODD(number): Rounds a number away from 0 to an odd one.
  = ODD(1.5) → 3
PI(): The number π, the way around a circle for each unit across.
  = PI() → 3.14159
POWER(number, power): A number to the power of another.
  power: The power.
  = POWER(2,10) → 1024
PRODUCT(number1, [number2...]): Multiplies numbers. Texts and empty cells don't count.
  = PRODUCT(2,3,4) → 24
QUOTIENT(numerator, denominator): Divides one number by another and leaves out the rest.
  numerator: What to divide.
  denominator: By what to divide it.
  = QUOTIENT(7,2) → 3
RADIANS(angle): An angle in radians.
  angle: The angle, in degrees.
  = RADIANS(180) → 3.1416
RAND(): A number by chance, from 0 up to 1. It changes whenever the sheet is calculated.
  = RAND() | A number from 0 up to 1.
RANDARRAY([rows], [columns], [min], [max], [whole_number]) since 3.4: A table of numbers by chance. They change whenever the sheet is calculated.
  rows: How many rows it has; 1 if you leave it out.
  columns: How many columns it has; 1 if you leave it out.
  min: The least number; 0 if you leave it out.
  max: The greatest number; 1 if you leave it out.
  whole_number: TRUE gives whole numbers.
  = RANDARRAY(3,1,1,6,TRUE) | Three throws of a die, below each other.
RANDBETWEEN(bottom, top): A whole number by chance. It changes whenever the sheet is calculated.
  bottom: The least number.
  top: The greatest number.
  = RANDBETWEEN(1,6) | A throw of a die.
ROMAN(number, [form]): A number in Roman letters.
  number: A whole number from 0 to 3999.
  form: How short the result may be, from 0 or nothing (as usual) to 4 (as short as can be).
  = ROMAN(1999) → MCMXCIX
  = ROMAN(1999,4) → MIM
ROUND(number, num_digits): Rounds a number.
  = ROUND(2.345,2) → 2.35
  = ROUND(1234.5,-2) → 1200
ROUNDDOWN(number, num_digits): Rounds a number towards 0.
  = ROUNDDOWN(2.349,2) → 2.34
ROUNDUP(number, num_digits): Rounds a number away from 0.
  = ROUNDUP(2.341,2) → 2.35
SEC(angle): The secant of an angle.
  = SEC(1) → 1.8508
SECH(number): The hyperbolic secant of a number.
  = SECH(1) → 0.6481
SEQUENCE(rows, [columns], [start], [step]) since 3.4: A table of numbers that follow each other.
  rows: How many rows it has.
  columns: How many columns it has; 1 if you leave it out.
  start: The first number; 1 if you leave it out.
  step: By how much each is larger than the one before; 1 if you leave it out.
  = SEQUENCE(2,3) → {1,2,3;4,5,6}
SERIESSUM(x, n, m, coefficients): The sum of powers of a number, each with a factor.
  x: The number.
  n: The power of the first part.
  m: By how much the power grows from part to part.
  coefficients: The factor of each part.
  = SERIESSUM(2,0,1,{1,1,1}) → 7
SIGN(number): 1 for a number above 0, -1 for one below, and 0 for 0.
  = SIGN(-3) → -1
SIN(angle): The sine of an angle.
  = SIN(PI()/6) → 0.5
SINH(number): The hyperbolic sine of a number.
  = SINH(1) → 1.1752
SQRT(number): The square root of a number.
  number: A number, 0 or more.
  = SQRT(16) → 4
SQRTPI(number): The square root of a number times π.
  number: A number, 0 or more.
  = SQRTPI(1) → 1.7725
SUBTOTAL(function_num, ref1, [ref2...]): Sums up a range without the rows that a filter hides, and without other subtotals in it.
  function_num: How to sum it up: 1 average, 2 count of numbers, 3 count of values, 4 largest, 5 smallest, 6 product, 7 standard deviation of a sample, 8 of all, 9 sum, 10 variance of a sample, 11 of all. With 100 more, rows hidden by hand don't count either.
  ref1: The range.
  ref2: Further ranges.
  = SUBTOTAL(9,B2:B9) | The sum of those numbers in B2:B9 that the filter shows.
  = SUBTOTAL(101,B2:B9) | The average of those that aren't hidden in any way.
SUM(number1, [number2...]): Adds numbers. Texts and empty cells don't count.
  = SUM(1,2,3) → 6
  = SUM(B2:B9) | The sum of all numbers in B2:B9.
SUMIF(range, criteria, [sum_range]): Adds the numbers for which a condition holds.
  range: The cells that are tested.
  criteria: The condition, such as 5, "apple" or ">5".
  sum_range: The numbers, where they stand in other cells than the tested ones.
  = SUMIF(A2:A9,"apple",B2:B9) | The sum of those numbers in B2:B9 beside which "apple" stands.
SUMIFS(sum_range, criteria_range1, criteria1, [criteria_range2...], [criteria2...]): Adds the numbers for which all conditions hold.
  sum_range: The numbers.
  criteria_range1: The cells that are tested first, as many as there are numbers.
  criteria1: Their condition, such as 5, "apple" or ">5".
  criteria_range2: Further cells that are tested.
  criteria2: The condition of each.
  = SUMIFS(C2:C9,A2:A9,"apple",B2:B9,">5") | The sum of those numbers in C2:C9 beside which "apple" and more than 5 stand.
SUMPRODUCT(array1, [array2...]): Multiplies what stands at the same places of several tables, and adds the results.
  array1: The first table.
  array2: Further tables of the same size.
  = SUMPRODUCT({1,2},{3,4}) → 11
SUMSQ(number1, [number2...]): Adds the squares of numbers.
  = SUMSQ(3,4) → 25
SUMX2MY2(array_x, array_y): Adds the differences between the squares of two lists.
  = SUMX2MY2({3,4},{1,2}) → 20
SUMX2PY2(array_x, array_y): Adds the squares of two lists.
  = SUMX2PY2({3,4},{1,2}) → 30
SUMXMY2(array_x, array_y): Adds the squares of the differences between two lists.
  = SUMXMY2({3,4},{1,2}) → 8
TAN(angle): The tangent of an angle.
  = TAN(PI()/4) → 1
TANH(number): The hyperbolic tangent of a number.
  = TANH(1) → 0.7616
TRUNC(number, [num_digits]): Cuts off the digits of a number after the decimal point.
  num_digits: How many of them stay; none if you leave it out.
  = TRUNC(-3.7) → -3
`
