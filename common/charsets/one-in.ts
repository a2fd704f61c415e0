/** How likely something is that is seen once in so many times: its natural logarithm, so that likelihoods add up. */
export const oneIn = (times: number): number => -Math.log(times)
