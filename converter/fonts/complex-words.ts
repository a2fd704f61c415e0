/**
 * Hebrew, Arabic and the scripts of South Asia, with the spaces, signs and numbers that follow their words.
 * Splitting a text at it gives other text and such words in turns.
 */
export const complexWords =
  /([\u0590-\u0eff\ufb1d-\ufdff\ufe70-\ufefe][\u0590-\u0eff\ufb1d-\ufdff\ufe70-\ufefe\P{L}]*)/u
