/** Browsers and office programs show letters from this weight on with the bold ones of their font. */
const leastBold = 600

/** As style sheets write it, too: "bold", "bolder", "700" */
export const isBoldWeight = (weight: string | number | undefined): boolean =>
  /^bold/.test(String(weight)) || Number(weight) >= leastBold
