/** Points of the largest canvas that iPhones draw on. A larger one stays empty there without a word. */
export const mostPhonePoints = 2 ** 24
