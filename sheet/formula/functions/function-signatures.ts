/** How a function takes an argument: as one value, as several, or handed on as it is. */
export type ArgumentKind = 'v' | 'r' | 'b'

/**
 * Functions that formulas can call, with the kinds of their arguments: "RANK:vrv". None means one value each. The last
 * kind holds for all further arguments, and so do those in brackets, in turns. The functions themselves say the
 * same in their `args`. This is for those who only read formulas, and can do without the code behind them.
 */
export class FunctionSignatures {
  /**
   * What stands behind the colon, by function name, such as "r(rv)". It stays text and is read one
   * character at a time, so a kind has to be a single letter. Nothing changes the map once it is
   * built.
   */
  readonly #kinds: ReadonlyMap<string, string>

  /**
   * Entries may be parted by any white space, so line breaks in a list mean nothing. With
   * `others`, its entries are taken over too, and `list` needs only what is new or different.
   */
  constructor(list: string, others?: FunctionSignatures) {
    const entries = list
      .trim()
      .split(/\s+/)
      .map((entry): [string, string] => {
        // "ABS" has no colon and so gets "v", while "RANK:vrv" gives the name "RANK" and the kinds
        // "vrv".
        const [name = '', kinds = 'v'] = entry.split(':')
        return [name, kinds]
      })
    // The own entries have to come last, as a later one replaces an earlier one of the same name:
    // IFERROR is "v" in `functionSignatures` but "vb" in `fileSignatures`. The map is a new one,
    // so `others` stays as it was.
    this.#kinds = new Map([...(others ? others.#kinds : []), ...entries])
  }

  /**
   * A new set each time, in the order of the entries, with those of `others` first. Nothing is
   * sorted here, so the order of `functionNames` is just that in which its list is written.
   */
  get names(): ReadonlySet<string> {
    return new Set(this.#kinds.keys())
  }

  /**
   * Letter case matters, so names have to come in capitals as in the lists.
   */
  has(name: string): boolean {
    return this.#kinds.has(name)
  }

  /** Arguments are counted from 0. */
  getArgumentKind(functionName: string, argument: number): ArgumentKind {
    // An unknown name is no error here but is treated as taking one value each. Callers who need
    // to tell the difference have to ask `has`.
    const kinds = this.#kinds.get(functionName) ?? 'v'
    // The place of the bracket is also the number of kinds that stand before the turns.
    const start = kinds.indexOf('(')
    // VLOOKUP has "vrv", so argument 5 gets the kind at min(5, 2) = 2, which is "v".
    if (start === -1) return kinds[Math.min(argument, kinds.length - 1)] as ArgumentKind
    // Cuts off the closing bracket as the last character, so no further kinds can follow a group.
    const group = kinds.slice(start + 1, -1)
    // For SUMIFS with "r(rv)", `start` is 1 and the group is "rv". Argument 0 is "r" from before
    // the bracket, argument 3 is "r" from (3 - 1) % 2 = 0, and argument 4 is "v" from (4 - 1) % 2
    // = 1.
    const kind = argument < start ? kinds[argument] : group[(argument - start) % group.length]
    return kind as ArgumentKind
  }
}

/** Those of `functionTable`. */
export const functionSignatures = new FunctionSignatures(
  `
  ABS ACCRINT ACOS ACOSH ACOT ACOTH ADDRESS AND:r ARABIC ASIN ASINH ATAN ATAN2 ATANH AVEDEV:r
  AVERAGE:r AVERAGEA:r AVERAGEIF:rvr AVERAGEIFS:r(rv) BASE BESSELI BESSELJ BESSELK BESSELY BETA.DIST
  BETA.INV BETADIST BETAINV BIN2DEC BIN2HEX BIN2OCT BINOM.DIST BINOM.INV BINOMDIST BITAND BITLSHIFT
  BITOR BITRSHIFT BITXOR CEILING CEILING.MATH CEILING.PRECISE CHAR CHIDIST CHIINV CHISQ.DIST
  CHISQ.DIST.RT CHISQ.INV CHISQ.INV.RT CHISQ.TEST:r CHITEST:r CHOOSE:vb CLEAN CODE COLUMN:r
  COLUMNS:r COMBIN COMBINA COMPLEX CONCAT:r CONCATENATE CONFIDENCE CONFIDENCE.NORM CONFIDENCE.T
  CORREL:r COS COSH COT COTH COUNT:r COUNTA:r COUNTBLANK:r COUNTIF:rv COUNTIFS:(rv) COVAR:r
  COVARIANCE.P:r COVARIANCE.S:r CRITBINOM CSC CSCH CUMIPMT CUMPRINC DATE DATEDIF DATEVALUE DAY DAYS
  DAYS360 DB DDB DEC2BIN DEC2HEX DEC2OCT DECIMAL DEGREES DELTA DEVSQ:r DOLLAR DOLLARDE DOLLARFR
  EDATE EFFECT EOMONTH ERF ERF.PRECISE ERFC ERFC.PRECISE ERROR.TYPE EVEN EXACT EXP EXPON.DIST
  EXPONDIST F.DIST F.DIST.RT F.INV F.INV.RT F.TEST:r FACT FACTDOUBLE FALSE FDIST FILTER:r FIND FINV
  FISHER FISHERINV FIXED FLATTEN:r FLOOR FLOOR.MATH FLOOR.PRECISE FORECAST:vr FTEST:r FV
  FVSCHEDULE:vr GAMMA GAMMA.DIST GAMMA.INV GAMMADIST GAMMAINV GAMMALN GAMMALN.PRECISE GAUSS GCD:r
  GEOMEAN:r GESTEP HARMEAN:r HEX2BIN HEX2DEC HEX2OCT HLOOKUP:vrv HOUR HYPERLINK HYPGEOM.DIST
  HYPGEOMDIST IF:vb IFERROR IFNA IFS:(vb) IMABS IMAGINARY IMARGUMENT IMCONJUGATE IMCOS IMCOSH IMCOT
  IMCSC IMCSCH IMDIV IMEXP IMLN IMLOG10 IMLOG2 IMPORTRANGE IMPOWER IMPRODUCT:r IMREAL IMSEC IMSECH
  IMSIN IMSINH IMSQRT IMSUB IMSUM:r IMTAN INDEX:rv INDIRECT INT INTERCEPT:r IPMT IRR:rv ISBLANK
  ISDATE:r ISERR ISERROR ISEVEN ISLOGICAL ISNA ISNONTEXT ISNUMBER ISO.CEILING ISODD ISOWEEKNUM ISPMT
  ISTEXT KURT:r LARGE:rv LCM:r LEFT LEN LN LOG LOG10 LOGINV LOGNORM.DIST LOGNORM.INV LOGNORMDIST
  LOWER MATCH:vrv MAX:r MAXA:r MAXIFS:r(rv) MEDIAN:r MID MIN:r MINA:r MINIFS:r(rv) MINUTE MIRR:rv
  MOD MODE:r MODE.SNGL:r MONTH MROUND MULTINOMIAL:r N NA NEGBINOM.DIST NEGBINOMDIST NETWORKDAYS:vvr
  NETWORKDAYS.INTL:vvvr NOMINAL NORM.DIST NORM.INV NORM.S.DIST NORM.S.INV NORMDIST NORMINV NORMSDIST
  NORMSINV NOT NOW NPER NPV:vr OCT2BIN OCT2DEC OCT2HEX ODD OFFSET:rv OR:r PDURATION PEARSON:r
  PERCENTILE:rv PERCENTILE.EXC:rv PERCENTILE.INC:rv PERCENTRANK:rv PERCENTRANK.EXC:rv
  PERCENTRANK.INC:rv PERMUT PERMUTATIONA PHI PI PMT POISSON POISSON.DIST POWER PPMT PROB:rrv
  PRODUCT:r PROPER PV QUARTILE:rv QUARTILE.EXC:rv QUARTILE.INC:rv QUOTIENT RADIANS RAND RANDARRAY
  RANDBETWEEN RANK:vrv RANK.AVG:vrv RANK.EQ:vrv RATE REPLACE REPT RIGHT ROMAN ROUND ROUNDDOWN
  ROUNDUP ROW:r ROWS:r RRI RSQ:r SEARCH SEC SECH SECOND SEQUENCE SERIESSUM:vvvr SIGN SIN SINH SKEW:r
  SKEW.P:r SLN SLOPE:r SMALL:rv SORT:rv SORTBY:r(rv) SQRT SQRTPI STANDARDIZE STDEV:r STDEV.P:r
  STDEV.S:r STDEVA:r STDEVP:r STDEVPA:r STEYX:r SUBSTITUTE SUBTOTAL:vr SUM:r SUMIF:rvr SUMIFS:r(rv)
  SUMPRODUCT:r SUMSQ:r SUMX2MY2:r SUMX2PY2:r SUMXMY2:r SYD T T.DIST T.DIST.2T T.DIST.RT T.INV
  T.INV.2T T.TEST:rrv TAN TANH TBILLEQ TBILLPRICE TBILLYIELD TDIST TEXT TIME TIMEVALUE TINV TODAY
  TRANSPOSE:r TRIM TRIMMEAN:rv TRUE TRUNC TTEST:rrv TYPE:r UNICHAR UNICODE UNIQUE:rv UPPER VALUE
  VAR:r VAR.P:r VAR.S:r VARA:r VARP:r VARPA:r VLOOKUP:vrv WEEKDAY WEEKNUM WEIBULL WEIBULL.DIST
  WORKDAY:vvr WORKDAY.INTL:vvvr XIRR:rrv XLOOKUP:vrrv XNPV:vr XOR:r YEAR YEARFRAC Z.TEST:rv ZTEST:rv
  `,
)

/** In alphabetical order */
export const functionNames = functionSignatures.names

/** Those of `fileFunctionTable`. */
export const fileSignatures = new FunctionSignatures(
  `
  AGGREGATE:vvr BYCOL:r BYROW:r CELL:vr CHOOSECOLS:r CHOOSEROWS:r CONVERT DROP:rv FORECAST.LINEAR:vr FREQUENCY:r
  HSTACK:r IFERROR:vb IFNA:vb LAMBDA:b LET:b LINEST:rrv LOOKUP:vr MAKEARRAY:vvr MAP:r MMULT:r NUMBERVALUE REDUCE:r SCAN:r SWITCH:vb TAKE:rv TEXTAFTER:vrv TEXTBEFORE:vrv
  TEXTJOIN:vvr TEXTSPLIT:vrrv TOCOL:rv TOROW:rv TREND:rrrv VSTACK:r XMATCH:vrv
  `,
  functionSignatures,
)
