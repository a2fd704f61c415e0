declare module 'jstat' {
  interface Distribution<Parameters extends readonly number[]> {
    /** The density at a value, or the probability of a count. */
    pdf(x: number, ...parameters: Parameters): number
    /** The probability of all up to it. */
    cdf(x: number, ...parameters: Parameters): number
    /** The value up to which the probability is `p`. */
    inv(p: number, ...parameters: Parameters): number
  }

  /** Its functions call one another through this object, so one that is replaced here is replaced for all others. */
  const jStat: {
    beta: Distribution<[alpha: number, beta: number]>
    centralF: Distribution<[freedom1: number, freedom2: number]>
    chisquare: Distribution<[freedom: number]>
    exponential: Distribution<[rate: number]>
    gamma: Distribution<[shape: number, scale: number]>
    lognormal: Distribution<[mean: number, deviation: number]>
    normal: Distribution<[mean: number, deviation: number]>
    studentt: Distribution<[freedom: number]>

    mean(values: readonly number[]): number
    geomean(values: readonly number[]): number
    sumsqerr(values: readonly number[]): number
    variance(values: readonly number[], isSample?: boolean): number
    stdev(values: readonly number[], isSample?: boolean): number
    covariance(xs: readonly number[], ys: readonly number[]): number

    /** 1 less the error function. */
    erfc(x: number): number
    /** The x for which `erfc` gives y. */
    erfcinv(y: number): number
    gammafn(x: number): number
    gammaln(x: number): number
    loggam(x: number): number
    /** The regularized incomplete gamma function, from 0 to x. */
    lowRegGamma(a: number, x: number): number
    /** The regularized incomplete beta function, from 0 to x. */
    ibeta(x: number, a: number, b: number): number
    /** The continued fraction inside `ibeta`. */
    betacf(x: number, a: number, b: number): number
  }
  export default jStat
}
