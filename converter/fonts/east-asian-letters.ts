/** Splitting a text at it gives other letters and East Asian ones in turns. */
export const eastAsianLetters =
  /([\u1100-\u11ff\u2e80-\ua4cf\uac00-\ud7ff\uf900-\ufaff\ufe30-\ufe4f\uff00-\uffef]+)/

/** Points, commas, quotes and brackets, of which some may stand behind the end of a line. */
export const eastAsianPoint =
  /[\u3001-\u3003\u3008-\u3011\uff01-\uff0f\uff1a-\uff20\uff3b-\uff40\uff5b-\uff60”’]/
