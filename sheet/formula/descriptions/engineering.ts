// The notation is explained in read-descriptions.ts.
export const engineering = `
x: The place at which to compute it.
n: The order of the function, 0 or more.
number1: The first number.
number2: The second number.
inumber: A complex number in text, such as "3+4i".
inumber1: The first complex number in text, such as "3+4i".
inumber2: The second complex number in text.
places: How many digits the result has at least; zeros fill the rest.
shift: By how many binary digits to shift it.

BESSELI(x, n): The modified Bessel function of the first kind.
  = BESSELI(1.5,1) → 0.9817
BESSELJ(x, n): The Bessel function of the first kind.
  = BESSELJ(1.9,2) → 0.3299
BESSELK(x, n): The modified Bessel function of the second kind.
  = BESSELK(1.5,1) → 0.2774
BESSELY(x, n): The Bessel function of the second kind.
  = BESSELY(2.5,1) → 0.1459
BIN2DEC(number): Turns a binary number into a decimal one.
  number: A number of up to 10 binary digits. Ten digits that begin with 1 are below 0.
  = BIN2DEC("1010") → 10
BIN2HEX(number, [places]): Turns a binary number into a hexadecimal one.
  number: A number of up to 10 binary digits.
  = BIN2HEX("1010",4) → 000A
BIN2OCT(number, [places]): Turns a binary number into an octal one.
  number: A number of up to 10 binary digits.
  = BIN2OCT("1010") → 12
BITAND(number1, number2): The binary digits that are 1 in both of two numbers.
  = BITAND(5,3) → 1
BITLSHIFT(number, shift): Shifts the binary digits of a number to the left, which doubles it each time.
  number: A whole number, 0 or more.
  = BITLSHIFT(5,2) → 20
BITOR(number1, number2): The binary digits that are 1 in at least one of two numbers.
  = BITOR(5,3) → 7
BITRSHIFT(number, shift): Shifts the binary digits of a number to the right, which halves it each time.
  number: A whole number, 0 or more.
  = BITRSHIFT(20,2) → 5
BITXOR(number1, number2): The binary digits that are 1 in exactly one of two numbers.
  = BITXOR(5,3) → 6
COMPLEX(real, imaginary, [suffix]): Makes a complex number of its two parts.
  real: The real part.
  imaginary: The imaginary part.
  suffix: "i" or "j", the letter after the imaginary part; "i" if you leave it out.
  = COMPLEX(3,4) → 3+4i
DEC2BIN(number, [places]): Turns a decimal number into a binary one.
  number: A whole number from -512 to 511.
  = DEC2BIN(10) → 1010
DEC2HEX(number, [places]): Turns a decimal number into a hexadecimal one.
  number: A whole number.
  = DEC2HEX(90) → 5A
DEC2OCT(number, [places]): Turns a decimal number into an octal one.
  number: A whole number.
  = DEC2OCT(10) → 12
DELTA(number1, [number2]): 1 where two numbers are equal, and 0 where they differ.
  number2: The second number; 0 if you leave it out.
  = DELTA(3,3) → 1
ERF(lower_limit, [upper_limit]): The error function, from 0 up to a limit or between two.
  lower_limit: The limit, or the lower one of two.
  upper_limit: The upper limit.
  = ERF(1) → 0.8427
ERF.PRECISE(x): The error function from 0 up to a limit.
  x: The limit.
  = ERF.PRECISE(1) → 0.8427
ERFC(x): 1 less the error function.
  x: The lower limit.
  = ERFC(1) → 0.1573
ERFC.PRECISE(x): 1 less the error function.
  x: The lower limit.
  = ERFC.PRECISE(1) → 0.1573
GESTEP(number, [step]): 1 where a number reaches a threshold, and 0 where it doesn't.
  number: The number.
  step: The threshold; 0 if you leave it out.
  = GESTEP(5,4) → 1
HEX2BIN(number, [places]): Turns a hexadecimal number into a binary one.
  number: A number of up to 10 hexadecimal digits, from -512 to 511.
  = HEX2BIN("A",8) → 00001010
HEX2DEC(number): Turns a hexadecimal number into a decimal one.
  number: A number of up to 10 hexadecimal digits.
  = HEX2DEC("FF") → 255
HEX2OCT(number, [places]): Turns a hexadecimal number into an octal one.
  number: A number of up to 10 hexadecimal digits.
  = HEX2OCT("FF") → 377
IMABS(inumber): The distance of a complex number from 0.
  = IMABS("3+4i") → 5
IMAGINARY(inumber): The imaginary part of a complex number.
  = IMAGINARY("3+4i") → 4
IMARGUMENT(inumber): The angle of a complex number, in radians.
  = IMARGUMENT("1+i") → 0.7854
IMCONJUGATE(inumber): A complex number with the opposite sign before its imaginary part.
  = IMCONJUGATE("3+4i") → 3-4i
IMCOS(inumber): The cosine of a complex number.
  = IMREAL(IMCOS("1+i")) → 0.8337
IMCOSH(inumber): The hyperbolic cosine of a complex number.
  = IMREAL(IMCOSH("1+i")) → 0.8337
IMCOT(inumber): The cotangent of a complex number.
  = IMREAL(IMCOT("1+i")) → 0.2176
IMCSC(inumber): The cosecant of a complex number.
  = IMREAL(IMCSC("1+i")) → 0.6215
IMCSCH(inumber): The hyperbolic cosecant of a complex number.
  = IMREAL(IMCSCH("1+i")) → 0.3039
IMDIV(inumber1, inumber2): Divides one complex number by another.
  inumber1: What to divide, a complex number in text.
  inumber2: By what to divide it.
  = IMDIV("2+4i","2") → 1+2i
IMEXP(inumber): The number e to the power of a complex number.
  = IMEXP("0") → 1
IMLN(inumber): The natural logarithm of a complex number.
  = IMREAL(IMLN("3+4i")) → 1.6094
IMLOG10(inumber): The logarithm of a complex number to base 10.
  = IMREAL(IMLOG10("3+4i")) → 0.699
IMLOG2(inumber): The logarithm of a complex number to base 2.
  = IMREAL(IMLOG2("3+4i")) → 2.3219
IMPOWER(inumber, number): A complex number to the power of a number.
  number: The power.
  = ROUND(IMREAL(IMPOWER("1+2i",2)),6) → -3
IMPRODUCT(inumber1, [inumber2...]): Multiplies complex numbers.
  inumber2: Further complex numbers.
  = IMPRODUCT("1+2i","3-i") → 5+5i
IMREAL(inumber): The real part of a complex number.
  = IMREAL("3+4i") → 3
IMSEC(inumber): The secant of a complex number.
  = IMREAL(IMSEC("1+i")) → 0.4983
IMSECH(inumber): The hyperbolic secant of a complex number.
  = IMREAL(IMSECH("1+i")) → 0.4983
IMSIN(inumber): The sine of a complex number.
  = IMREAL(IMSIN("1+i")) → 1.2985
IMSINH(inumber): The hyperbolic sine of a complex number.
  = IMREAL(IMSINH("1+i")) → 0.635
IMSQRT(inumber): The square root of a complex number.
  = ROUND(IMREAL(IMSQRT("3+4i")),6) → 2
IMSUB(inumber1, inumber2): Takes one complex number from another.
  inumber1: From what to take it, a complex number in text.
  inumber2: What to take away.
  = IMSUB("5+3i","2+i") → 3+2i
IMSUM(inumber1, [inumber2...]): Adds complex numbers.
  inumber2: Further complex numbers.
  = IMSUM("1+i","2+2i") → 3+3i
IMTAN(inumber): The tangent of a complex number.
  = IMREAL(IMTAN("1+i")) → 0.2718
OCT2BIN(number, [places]): Turns an octal number into a binary one.
  number: A number of up to 10 octal digits, from -512 to 511.
  = OCT2BIN("12") → 1010
OCT2DEC(number): Turns an octal number into a decimal one.
  number: A number of up to 10 octal digits.
  = OCT2DEC("12") → 10
OCT2HEX(number, [places]): Turns an octal number into a hexadecimal one.
  number: A number of up to 10 octal digits.
  = OCT2HEX("377") → FF
`
