/**
 * Outside array formulas a range stands for its cell in the formula's own row or column wherever one
 * value is wanted: beside operators, and in these arguments, counted from 0.
 */
const all = 'all'

const scalarNames = `
  ABS ACOS ACOSH ASIN ASINH ATAN ATAN2 ATANH CEILING CHAR CLEAN CODE COS COSH DATE DATEVALUE DAY
  DEGREES DOLLAR EDATE EOMONTH EVEN EXACT EXP FACT FIND FIXED FLOOR HOUR INT ISBLANK ISERR ISERROR
  ISEVEN ISLOGICAL ISNA ISNONTEXT ISNUMBER ISODD ISTEXT LEFT LEN LN LOG LOG10 LOWER MID MINUTE MOD
  MONTH MROUND NOT ODD POWER PROPER QUOTIENT RADIANS REPLACE REPT RIGHT ROUND ROUNDDOWN ROUNDUP
  SEARCH SECOND SIGN SIN SINH SQRT SUBSTITUTE TAN TANH TEXT TIME TIMEVALUE TRIM TRUNC UPPER VALUE
  WEEKDAY WEEKNUM YEAR
`

const scalarArguments: ReadonlyMap<string, readonly number[] | typeof all> = new Map<
  string,
  readonly number[] | typeof all
>([
  ...scalarNames
    .trim()
    .split(/\s+/)
    .map(name => [name, all] as const),
  ['CHOOSE', [0]],
  ['COUNTIF', [1]],
  ['HLOOKUP', [0, 2, 3]],
  ['IF', [0]],
  ['INDEX', [1, 2]],
  ['LARGE', [1]],
  ['MATCH', [0]],
  ['SMALL', [1]],
  ['SUMIF', [1]],
  ['VLOOKUP', [0, 2, 3]],
])

export function takesOneValue(functionName: string, argument: number): boolean {
  const which = scalarArguments.get(functionName)
  return which === all || (which?.includes(argument) ?? false)
}

/** Inside these everything is computed as in an array formula. */
export const arrayFunctions: ReadonlySet<string> = new Set(
  `
  CHITEST CORREL COVAR FORECAST FREQUENCY FTEST GROWTH INTERCEPT LINEST LOGEST LOOKUP MDETERM
  MINVERSE MMULT MODE PEARSON PROB RSQ SLOPE STEYX SUMPRODUCT SUMX2MY2 SUMX2PY2 SUMXMY2 TRANSPOSE
  TREND TTEST ZTEST FILTER SORT SORTBY UNIQUE SEQUENCE XLOOKUP XMATCH
  `
    .trim()
    .split(/\s+/),
)
