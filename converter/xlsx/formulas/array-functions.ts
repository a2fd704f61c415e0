/** Where these take several values, everything is computed as in an array formula. */
export const arrayFunctions: ReadonlySet<string> = new Set(
  `
  CHISQ.TEST CHITEST CORREL COVAR COVARIANCE.P COVARIANCE.S F.TEST FILTER FLATTEN FORECAST FTEST
  INDEX INTERCEPT MODE MODE.SNGL PEARSON PROB RSQ SLOPE SORT SORTBY STEYX SUMPRODUCT SUMX2MY2
  SUMX2PY2 SUMXMY2 T.TEST TRANSPOSE TTEST UNIQUE XLOOKUP Z.TEST ZTEST
  `
    .trim()
    .split(/\s+/),
)
