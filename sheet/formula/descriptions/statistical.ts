// The notation is explained in read-descriptions.ts.
export const statistical = `
number1: The first number, or cells with numbers.
number2: Further numbers or cells.
value1: The first value, or cells with values.
value2: Further values or cells.
array: The numbers.
array1: The first list.
array2: The second list.
known_y: The values that depend on the others.
known_x: The values on which they depend.
x: The value.
mean: The mean of the distribution.
standard_dev: Its standard deviation.
probability: The probability, from 0 to 1.
cumulative: TRUE for the probability of all values up to this one, FALSE for that of the value itself or, where values lie without gaps, how dense they are there.
alpha: The first parameter of the distribution.
beta: Its second parameter.
deg_freedom: The degrees of freedom.
deg_freedom1: The degrees of freedom above the fraction line.
deg_freedom2: The degrees of freedom below it.
tails: 1 for one side of the distribution, 2 for both.
criteria_range1: The cells that are tested first.
criteria1: Their condition, such as 5, "apple" or ">5".
criteria_range2: Further cells that are tested.
criteria2: The condition of each.
trials: How often it is tried.
probability_s: The probability that one try succeeds.
order: 0 or nothing counts from the largest number, 1 from the smallest.
significance: How many digits the result has; 3 if you leave it out.
k: Which one, counted from 1.

AVEDEV(number1, [number2...]): How far numbers are from their average, on average.
  = AVEDEV(1,2,3,6) → 1.5
AVERAGE(number1, [number2...]): The average of numbers. Texts and empty cells don't count.
  = AVERAGE(2,4,9) → 5
AVERAGEA(value1, [value2...]): The average of values. TRUE counts as 1, FALSE and words as 0.
  = AVERAGEA({2,4},TRUE) → 2.3333
AVERAGEIF(range, criteria, [average_range]): The average of the numbers for which a condition holds.
  range: The cells that are tested.
  criteria: The condition, such as 5, "apple" or ">5".
  average_range: The numbers, where they stand in other cells than the tested ones.
  = AVERAGEIF(A2:A9,"apple",B2:B9) | The average of those numbers in B2:B9 beside which "apple" stands.
AVERAGEIFS(average_range, criteria_range1, criteria1, [criteria_range2...], [criteria2...]): The average of the numbers for which all conditions hold.
  average_range: The numbers.
  = AVERAGEIFS(C2:C9,A2:A9,"apple",B2:B9,">5") | The average of those numbers in C2:C9 beside which "apple" and more than 5 stand.
BETA.DIST(x, alpha, beta, cumulative, [lower], [upper]): The beta distribution.
  lower: The least possible value; 0 if you leave it out.
  upper: The greatest possible value; 1 if you leave it out.
  = BETA.DIST(0.4,2,3,TRUE) → 0.5248
BETA.INV(probability, alpha, beta, [lower], [upper]): The value up to which the beta distribution has a probability.
  lower: The least possible value; 0 if you leave it out.
  upper: The greatest possible value; 1 if you leave it out.
  = BETA.INV(0.5248,2,3) → 0.4
BETADIST(x, alpha, beta, [lower], [upper]): The probability of all values up to x in the beta distribution. BETA.DIST is newer.
  lower: The least possible value; 0 if you leave it out.
  upper: The greatest possible value; 1 if you leave it out.
  = BETADIST(0.4,2,3) → 0.5248
BETAINV(probability, alpha, beta, [lower], [upper]): The value up to which the beta distribution has a probability. BETA.INV is newer.
  lower: The least possible value; 0 if you leave it out.
  upper: The greatest possible value; 1 if you leave it out.
  = BETAINV(0.5248,2,3) → 0.4
BINOM.DIST(number_s, trials, probability_s, cumulative): The probability that so many of several tries succeed.
  number_s: How many succeed.
  = BINOM.DIST(2,4,0.5,FALSE) → 0.375
BINOM.INV(trials, probability_s, alpha): The least number of successes up to which the binomial distribution reaches a probability.
  alpha: The probability to reach.
  = BINOM.INV(10,0.5,0.5) → 5
BINOMDIST(number_s, trials, probability_s, cumulative): The probability that so many of several tries succeed. BINOM.DIST is newer.
  number_s: How many succeed.
  = BINOMDIST(2,4,0.5,FALSE) → 0.375
CHIDIST(x, deg_freedom): The probability of more than a value in the chi-squared distribution. CHISQ.DIST.RT is newer.
  = CHIDIST(3.84,1) → 0.05
CHIINV(probability, deg_freedom): The value above which the chi-squared distribution has a probability. CHISQ.INV.RT is newer.
  = CHIINV(0.05,1) → 3.84
CHISQ.DIST(x, deg_freedom, [cumulative]): The chi-squared distribution.
  cumulative: TRUE for the probability of all values up to this one, FALSE or nothing for how dense they are there.
  = CHISQ.DIST(3.84,1,TRUE) → 0.95
CHISQ.DIST.RT(x, deg_freedom): The probability of more than a value in the chi-squared distribution.
  = CHISQ.DIST.RT(3.84,1) → 0.05
CHISQ.INV(probability, deg_freedom): The value up to which the chi-squared distribution has a probability.
  = CHISQ.INV(0.95,1) → 3.84
CHISQ.INV.RT(probability, deg_freedom): The value above which the chi-squared distribution has a probability.
  = CHISQ.INV.RT(0.05,1) → 3.84
CHISQ.TEST(actual_range, expected_range): The probability that counts differ from the expected ones by chance as much as these do.
  actual_range: The counts.
  expected_range: The expected ones, in a table of the same size.
  = CHISQ.TEST({20,30},{25,25}) → 0.1573
CHITEST(actual_range, expected_range): The probability that counts differ from the expected ones by chance as much as these do. CHISQ.TEST is newer.
  actual_range: The counts.
  expected_range: The expected ones, in a table of the same size.
  = CHITEST({20,30},{25,25}) → 0.1573
CONFIDENCE(alpha, standard_dev, size): How far the true mean may be from that of a sample. CONFIDENCE.NORM is newer.
  alpha: The probability that it is further away, such as 0.05.
  standard_dev: The standard deviation of all values.
  size: How large the sample is.
  = CONFIDENCE(0.05,2.5,50) → 0.693
CONFIDENCE.NORM(alpha, standard_dev, size): How far the true mean may be from that of a sample.
  alpha: The probability that it is further away, such as 0.05.
  standard_dev: The standard deviation of all values.
  size: How large the sample is.
  = CONFIDENCE.NORM(0.05,2.5,50) → 0.693
CONFIDENCE.T(alpha, standard_dev, size): How far the true mean may be from that of a small sample.
  alpha: The probability that it is further away, such as 0.05.
  standard_dev: The standard deviation of the sample.
  size: How large the sample is.
  = CONFIDENCE.T(0.05,1,50) → 0.284
CORREL(array1, array2): How closely two lists go together, from -1 to 1.
  = CORREL({1,2,3},{2,4,6}) → 1
COUNT(value1, [value2...]): How many numbers there are.
  = COUNT({1,2,"apple"}) → 2
COUNTA(value1, [value2...]): How many values there are, of any kind.
  = COUNTA({1,2,"apple"}) → 3
COUNTBLANK(range): How many cells of a range are empty.
  range: The range.
  = COUNTBLANK(A2:A9) | The number of empty cells in A2:A9.
COUNTIF(range, criteria): How many cells there are for which a condition holds.
  range: The cells.
  criteria: The condition, such as 5, "apple" or ">5".
  = COUNTIF(A2:A9,">5") | The number of cells in A2:A9 with more than 5.
COUNTIFS(criteria_range1, criteria1, [criteria_range2...], [criteria2...]): How many places there are at which all conditions hold.
  = COUNTIFS(A2:A9,"apple",B2:B9,">5") | The number of rows with "apple" in column A and more than 5 in column B.
COVAR(array1, array2): How much two lists vary together. COVARIANCE.P is newer.
  = COVAR({1,2,3},{2,4,6}) → 1.3333
COVARIANCE.P(array1, array2): How much two lists vary together, where they have all values.
  = COVARIANCE.P({1,2,3},{2,4,6}) → 1.3333
COVARIANCE.S(array1, array2): How much two lists vary together, where they are a sample.
  = COVARIANCE.S({1,2,3},{2,4,6}) → 2
CRITBINOM(trials, probability_s, alpha): The least number of successes up to which the binomial distribution reaches a probability. BINOM.INV is newer.
  alpha: The probability to reach.
  = CRITBINOM(10,0.5,0.5) → 5
DEVSQ(number1, [number2...]): The sum of the squares by which numbers differ from their average.
  = DEVSQ(1,2,3) → 2
EXPON.DIST(x, lambda, cumulative): The exponential distribution.
  lambda: How often it happens in each unit of time.
  = EXPON.DIST(1,2,TRUE) → 0.8647
EXPONDIST(x, lambda, cumulative): The exponential distribution. EXPON.DIST is newer.
  lambda: How often it happens in each unit of time.
  = EXPONDIST(1,2,TRUE) → 0.8647
F.DIST(x, deg_freedom1, deg_freedom2, cumulative): The F distribution.
  = F.DIST(4.1,2,10,TRUE) → 0.95
F.DIST.RT(x, deg_freedom1, deg_freedom2): The probability of more than a value in the F distribution.
  = F.DIST.RT(4.1,2,10) → 0.05
F.INV(probability, deg_freedom1, deg_freedom2): The value up to which the F distribution has a probability.
  = F.INV(0.95,2,10) → 4.10
F.INV.RT(probability, deg_freedom1, deg_freedom2): The value above which the F distribution has a probability.
  = F.INV.RT(0.05,2,10) → 4.10
F.TEST(array1, array2): The probability that the variances of two samples differ by chance as much as these do.
  = F.TEST({1,2,3,4},{1,2,3,4}) → 1
FDIST(x, deg_freedom1, deg_freedom2): The probability of more than a value in the F distribution. F.DIST.RT is newer.
  = FDIST(4.1,2,10) → 0.05
FINV(probability, deg_freedom1, deg_freedom2): The value above which the F distribution has a probability. F.INV.RT is newer.
  = FINV(0.05,2,10) → 4.10
FISHER(x): The Fisher transformation, which makes coefficients of correlation comparable.
  x: A number between -1 and 1.
  = FISHER(0.5) → 0.5493
FISHERINV(y): The inverse of the Fisher transformation.
  y: The transformed value.
  = FISHERINV(0.5493) → 0.5
FORECAST(x, known_y, known_x): The value at a place on the line that fits known ones best.
  x: The place.
  = FORECAST(4,{2,4,6},{1,2,3}) → 8
FTEST(array1, array2): The probability that the variances of two samples differ by chance as much as these do. F.TEST is newer.
  = FTEST({1,2,3,4},{1,2,3,4}) → 1
GAMMA(x): The gamma function, which goes on with factorials between the whole numbers.
  x: A number other than 0 and the whole ones below it.
  = GAMMA(5) → 24
GAMMA.DIST(x, alpha, beta, cumulative): The gamma distribution.
  = GAMMA.DIST(2,1,2,TRUE) → 0.6321
GAMMA.INV(probability, alpha, beta): The value up to which the gamma distribution has a probability.
  = GAMMA.INV(0.5,1,1) → 0.6931
GAMMADIST(x, alpha, beta, cumulative): The gamma distribution. GAMMA.DIST is newer.
  = GAMMADIST(2,1,2,TRUE) → 0.6321
GAMMAINV(probability, alpha, beta): The value up to which the gamma distribution has a probability. GAMMA.INV is newer.
  = GAMMAINV(0.5,1,1) → 0.6931
GAMMALN(x): The natural logarithm of the gamma function.
  x: A number above 0.
  = GAMMALN(4) → 1.7918
GAUSS(z): The probability that a value lies between the mean and so many standard deviations above it.
  z: How many standard deviations.
  = GAUSS(1) → 0.3413
GEOMEAN(number1, [number2...]): The geometric mean, for numbers that are multiplied, such as growth.
  = GEOMEAN(2,8) → 4
HARMEAN(number1, [number2...]): The harmonic mean, for rates such as speeds over the same distance.
  = HARMEAN(2,6) → 3
HYPGEOM.DIST(sample_s, number_sample, population_s, number_pop, cumulative): The probability that a sample that isn't put back has so many successes.
  sample_s: How many successes the sample has.
  number_sample: How large the sample is.
  population_s: How many successes there are in all.
  number_pop: How many things there are in all.
  = HYPGEOM.DIST(1,4,8,20,FALSE) → 0.3633
HYPGEOMDIST(sample_s, number_sample, population_s, number_pop): The probability that a sample that isn't put back has so many successes. HYPGEOM.DIST is newer.
  sample_s: How many successes the sample has.
  number_sample: How large the sample is.
  population_s: How many successes there are in all.
  number_pop: How many things there are in all.
  = HYPGEOMDIST(1,4,8,20) → 0.3633
INTERCEPT(known_y, known_x): Where the line that fits values best crosses the vertical axis.
  = INTERCEPT({3,5,7},{1,2,3}) → 1
KURT(number1, [number2...]): How much of the variation comes from few far values, compared with the normal distribution.
  = KURT(1,2,3,4,5) → -1.2
LARGE(array, k): The largest number, the second largest and so on.
  = LARGE({3,9,5},2) → 5
LOGINV(probability, mean, standard_dev): The value up to which the lognormal distribution has a probability. LOGNORM.INV is newer.
  = LOGINV(0.5,0,1) → 1
LOGNORM.DIST(x, mean, standard_dev, cumulative): The lognormal distribution, in which the logarithms are normal.
  mean: The mean of the logarithms.
  standard_dev: Their standard deviation.
  = LOGNORM.DIST(1,0,1,TRUE) → 0.5
LOGNORM.INV(probability, mean, standard_dev): The value up to which the lognormal distribution has a probability.
  mean: The mean of the logarithms.
  standard_dev: Their standard deviation.
  = LOGNORM.INV(0.5,0,1) → 1
LOGNORMDIST(x, mean, standard_dev): The probability of all values up to x in the lognormal distribution. LOGNORM.DIST is newer.
  mean: The mean of the logarithms.
  standard_dev: Their standard deviation.
  = LOGNORMDIST(1,0,1) → 0.5
MAX(number1, [number2...]): The largest number.
  = MAX(3,9,5) → 9
MAXA(value1, [value2...]): The largest value. TRUE counts as 1, FALSE and words as 0.
  = MAXA({-3,-9},FALSE) → 0
MAXIFS(max_range, criteria_range1, criteria1, [criteria_range2...], [criteria2...]): The largest of the numbers for which all conditions hold.
  max_range: The numbers.
  = MAXIFS(B2:B9,A2:A9,"apple") | The largest of those numbers in B2:B9 beside which "apple" stands.
MEDIAN(number1, [number2...]): The number in the middle: half of the others are smaller, half are larger.
  = MEDIAN(1,2,9) → 2
MIN(number1, [number2...]): The smallest number.
  = MIN(3,9,5) → 3
MINA(value1, [value2...]): The smallest value. TRUE counts as 1, FALSE and words as 0.
  = MINA({3,9},FALSE) → 0
MINIFS(min_range, criteria_range1, criteria1, [criteria_range2...], [criteria2...]): The smallest of the numbers for which all conditions hold.
  min_range: The numbers.
  = MINIFS(B2:B9,A2:A9,"apple") | The smallest of those numbers in B2:B9 beside which "apple" stands.
MODE(number1, [number2...]): The number that comes most often. MODE.SNGL is newer.
  = MODE(1,3,3,5) → 3
MODE.SNGL(number1, [number2...]): The number that comes most often.
  = MODE.SNGL(1,3,3,5) → 3
NEGBINOM.DIST(number_f, number_s, probability_s, cumulative): The probability that so many tries fail before a number of them has succeeded.
  number_f: How many fail.
  number_s: How many have to succeed.
  = NEGBINOM.DIST(1,1,0.5,FALSE) → 0.25
NEGBINOMDIST(number_f, number_s, probability_s): The probability that so many tries fail before a number of them has succeeded. NEGBINOM.DIST is newer.
  number_f: How many fail.
  number_s: How many have to succeed.
  = NEGBINOMDIST(1,1,0.5) → 0.25
NORM.DIST(x, mean, standard_dev, cumulative): The normal distribution.
  = NORM.DIST(110,100,10,TRUE) → 0.8413
NORM.INV(probability, mean, standard_dev): The value up to which the normal distribution has a probability.
  = NORM.INV(0.5,100,10) → 100
NORM.S.DIST(z, [cumulative]): The normal distribution with the mean 0 and the standard deviation 1.
  z: The value.
  cumulative: TRUE for the probability of all values up to this one, FALSE or nothing for how dense they are there.
  = NORM.S.DIST(1,TRUE) → 0.8413
NORM.S.INV(probability): The value up to which the normal distribution with the mean 0 and the standard deviation 1 has a probability.
  = NORM.S.INV(0.975) → 1.96
NORMDIST(x, mean, standard_dev, cumulative): The normal distribution. NORM.DIST is newer.
  = NORMDIST(110,100,10,TRUE) → 0.8413
NORMINV(probability, mean, standard_dev): The value up to which the normal distribution has a probability. NORM.INV is newer.
  = NORMINV(0.5,100,10) → 100
NORMSDIST(z): The probability of all values up to z in the normal distribution with the mean 0 and the standard deviation 1. NORM.S.DIST is newer.
  z: The value.
  = NORMSDIST(1) → 0.8413
NORMSINV(probability): The value up to which the normal distribution with the mean 0 and the standard deviation 1 has a probability. NORM.S.INV is newer.
  = NORMSINV(0.975) → 1.96
PEARSON(array1, array2): How closely two lists go together, from -1 to 1.
  = PEARSON({1,2,3},{6,4,2}) → -1
PERCENTILE(array, k): The number below which a part of all numbers lies. PERCENTILE.INC is newer.
  k: The part, from 0 to 1.
  = PERCENTILE({1,2,3,4,5},0.25) → 2
PERCENTILE.EXC(array, k): The number below which a part of all numbers lies, without the ends.
  k: The part, between 0 and 1.
  = PERCENTILE.EXC({1,2,3,4,5},0.5) → 3
PERCENTILE.INC(array, k): The number below which a part of all numbers lies.
  k: The part, from 0 to 1.
  = PERCENTILE.INC({1,2,3,4,5},0.25) → 2
PERCENTRANK(array, x, [significance]): Which part of all numbers is below a value. PERCENTRANK.INC is newer.
  = PERCENTRANK({1,2,3,4,5},2) → 0.25
PERCENTRANK.EXC(array, x, [significance]): Which part of all numbers is below a value, without the ends.
  = PERCENTRANK.EXC({1,2,3,4},2) → 0.4
PERCENTRANK.INC(array, x, [significance]): Which part of all numbers is below a value.
  = PERCENTRANK.INC({1,2,3,4,5},2) → 0.25
PERMUT(number, number_chosen): In how many ways some can be chosen of several, one after the other.
  number: How many there are.
  number_chosen: How many are chosen.
  = PERMUT(5,2) → 20
PERMUTATIONA(number, number_chosen): In how many ways some can be chosen of several, one after the other, each as often as you like.
  number: How many there are.
  number_chosen: How many are chosen.
  = PERMUTATIONA(5,2) → 25
PHI(x): How dense the normal distribution with the mean 0 and the standard deviation 1 is at a value.
  = PHI(0) → 0.3989
POISSON(x, mean, [cumulative]): The probability that something happens so many times. POISSON.DIST is newer.
  x: How often it happens.
  mean: How often it does on average.
  cumulative: TRUE for the probability of up to so many times, FALSE or nothing for that of exactly so many.
  = POISSON(2,3,FALSE) → 0.224
POISSON.DIST(x, mean, [cumulative]): The probability that something happens so many times.
  x: How often it happens.
  mean: How often it does on average.
  cumulative: TRUE for the probability of up to so many times, FALSE or nothing for that of exactly so many.
  = POISSON.DIST(2,3,FALSE) → 0.224
PROB(x_range, prob_range, lower_limit, [upper_limit]): The probability that a value lies between two limits.
  x_range: The possible values.
  prob_range: The probability of each; together they are 1.
  lower_limit: The lower limit.
  upper_limit: The upper limit; the lower one if you leave it out.
  = PROB({1,2,3},{0.2,0.3,0.5},2,3) → 0.8
QUARTILE(array, quart): The number below which a quarter, half or three quarters of all numbers lie. QUARTILE.INC is newer.
  quart: How many quarters, from 0 to 4.
  = QUARTILE({1,2,3,4,5},1) → 2
QUARTILE.EXC(array, quart): The number below which a quarter, half or three quarters of all numbers lie, without the ends.
  quart: How many quarters, from 1 to 3.
  = QUARTILE.EXC({1,2,3},1) → 1
QUARTILE.INC(array, quart): The number below which a quarter, half or three quarters of all numbers lie.
  quart: How many quarters, from 0 to 4.
  = QUARTILE.INC({1,2,3,4,5},1) → 2
RANK(number, ref, [order]): Which place a number has among others. RANK.EQ is newer.
  number: The number.
  ref: All numbers.
  = RANK(5,{3,9,5}) → 2
RANK.AVG(number, ref, [order]): Which place a number has among others. Equal numbers share the average of their places.
  number: The number.
  ref: All numbers.
  = RANK.AVG(2,{1,2,2,3}) → 2.5
RANK.EQ(number, ref, [order]): Which place a number has among others. Equal numbers all have the best of their places.
  number: The number.
  ref: All numbers.
  = RANK.EQ(2,{1,2,2,3}) → 2
RSQ(known_y, known_x): How well a line fits values, from 0 to 1.
  = RSQ({2,4,6},{1,2,3}) → 1
SKEW(number1, [number2...]): How uneven numbers are around their average, where they are a sample. Above 0, the far ones are larger.
  = SKEW(1,2,3) → 0
SKEW.P(number1, [number2...]): How uneven numbers are around their average, where they are all there are. Above 0, the far ones are larger.
  = SKEW.P(1,2,3) → 0
SLOPE(known_y, known_x): How steep the line is that fits values best.
  = SLOPE({3,5,7},{1,2,3}) → 2
SMALL(array, k): The smallest number, the second smallest and so on.
  = SMALL({3,9,5},2) → 5
STANDARDIZE(x, mean, standard_dev): How many standard deviations a value is above the mean.
  = STANDARDIZE(110,100,10) → 1
STDEV(number1, [number2...]): The standard deviation, where the numbers are a sample. STDEV.S is newer.
  = STDEV(1,2,3) → 1
STDEV.P(number1, [number2...]): The standard deviation, where the numbers are all there are.
  = STDEV.P(2,4) → 1
STDEV.S(number1, [number2...]): The standard deviation, where the numbers are a sample.
  = STDEV.S(1,2,3) → 1
STDEVA(value1, [value2...]): The standard deviation, where the values are a sample. TRUE counts as 1, FALSE and words as 0.
  = STDEVA({2,3},TRUE) → 1
STDEVP(number1, [number2...]): The standard deviation, where the numbers are all there are. STDEV.P is newer.
  = STDEVP(2,4) → 1
STDEVPA(value1, [value2...]): The standard deviation, where the values are all there are. TRUE counts as 1, FALSE and words as 0.
  ! Where texts and TRUE or FALSE shouldn't count, use STDEV.P.
  = STDEVPA({3},TRUE) → 1
STEYX(known_y, known_x): How far values are from the line that fits them best.
  = STEYX({1,2,4},{1,2,3}) → 0.4082
T.DIST(x, deg_freedom, cumulative): Student's t distribution.
  = T.DIST(1,10,TRUE) → 0.8296
T.DIST.2T(x, deg_freedom): The probability of values further from 0 than x, on both sides of Student's t distribution.
  = T.DIST.2T(2.228,10) → 0.05
T.DIST.RT(x, deg_freedom): The probability of more than a value in Student's t distribution.
  = T.DIST.RT(2.228,10) → 0.025
T.INV(probability, deg_freedom): The value up to which Student's t distribution has a probability.
  = T.INV(0.975,10) → 2.228
T.INV.2T(probability, deg_freedom): The distance from 0 beyond which Student's t distribution has a probability, on both sides together.
  = T.INV.2T(0.05,10) → 2.228
T.TEST(array1, array2, tails, type): The probability that the means of two samples differ by chance as much as these do.
  type: 1 for pairs, 2 for samples of the same variance, 3 for others.
  = T.TEST({1,2,3},{1,2,3},2,2) → 1
TDIST(x, deg_freedom, tails): The probability of values further from 0 than x in Student's t distribution. T.DIST.2T and T.DIST.RT are newer.
  = TDIST(2.228,10,2) → 0.05
TINV(probability, deg_freedom): The distance from 0 beyond which Student's t distribution has a probability, on both sides together. T.INV.2T is newer.
  = TINV(0.05,10) → 2.228
TRIMMEAN(array, percent): The average without the smallest and largest numbers.
  percent: Which part of the numbers is left out, half of it on each side.
  = TRIMMEAN({1,4,5,6,99},0.4) → 5
TTEST(array1, array2, tails, type): The probability that the means of two samples differ by chance as much as these do. T.TEST is newer.
  type: 1 for pairs, 2 for samples of the same variance, 3 for others.
  = TTEST({1,2,3},{1,2,3},2,2) → 1
VAR(number1, [number2...]): The variance, where the numbers are a sample. VAR.S is newer.
  = VAR(1,3,5) → 4
VAR.P(number1, [number2...]): The variance, where the numbers are all there are.
  = VAR.P(2,6) → 4
VAR.S(number1, [number2...]): The variance, where the numbers are a sample.
  = VAR.S(1,3,5) → 4
VARA(value1, [value2...]): The variance, where the values are a sample. TRUE counts as 1, FALSE and words as 0.
  = VARA({3,5},TRUE) → 4
VARP(number1, [number2...]): The variance, where the numbers are all there are. VAR.P is newer.
  = VARP(2,6) → 4
VARPA(value1, [value2...]): The variance, where the values are all there are. TRUE counts as 1, FALSE and words as 0.
  = VARPA({5},TRUE) → 4
WEIBULL(x, alpha, beta, cumulative): The Weibull distribution, which says how long things last. WEIBULL.DIST is newer.
  = WEIBULL(1,1,1,TRUE) → 0.6321
WEIBULL.DIST(x, alpha, beta, cumulative): The Weibull distribution, which says how long things last.
  = WEIBULL.DIST(1,1,1,TRUE) → 0.6321
Z.TEST(array, x, [sigma]): The probability that the mean of a sample is by chance as large as this one.
  x: The mean to compare it with.
  sigma: The standard deviation of all values; that of the sample if you leave it out.
  = Z.TEST({1,2,3},2) → 0.5
ZTEST(array, x, [sigma]): The probability that the mean of a sample is by chance as large as this one. Z.TEST is newer.
  x: The mean to compare it with.
  sigma: The standard deviation of all values; that of the sample if you leave it out.
  = ZTEST({1,2,3},2) → 0.5
`
