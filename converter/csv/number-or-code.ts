/**
 * What tells codes from numbers, which are written in digits, too. Codes count nothing: they stay as they are written, and
 * stand where words do.
 */
export interface CodeRule {
  /** No number looks like this. Days and times may, and are read first. */
  readonly sure: RegExp
  /** In a column with sure ones such fields are codes, too, though elsewhere they are numbers, days or times. */
  readonly alike: RegExp
}

export const codeRules: readonly CodeRule[] = [
  // No number begins with 0. Postcodes ("01067" beside "10115"), months and numbers of customers do.
  { sure: /^0\d+$/, alike: /^\d+$/ },
  // No cell keeps as many digits of a number, and nobody counts so far: cards, accounts and parcels.
  { sure: /^-?\d{16,}$/, alike: /^\d+$/ },
  // Telephones have groups of any length, with signs that numbers lack: "(0221) 12345", "212.555.0199".
  { sure: /^(?=.*\D)[+(]?\d[\d ()./-]{6,}\d$/, alike: /^\d+$/ },
  // A number has one point. Versions and chapters may have more, so "1.10" follows "1.9.2".
  { sure: /^\d+(?:\.\d+){2,}$/, alike: /^\d+(?:\.\d+)*$/ },
  // Minutes have two digits, so "3:1" is the result of a match, and "10:12" another one.
  { sure: /^\d+:\d$/, alike: /^\d+:\d+$/ },
  // British banks have numbers like days ("20-12-30"), but not all of them are days ("20-45-67").
  { sure: /^\d\d-\d\d-\d\d$/, alike: /^\d\d-\d\d-\d\d$/ },
]

const sureCode = new RegExp(codeRules.map(({ sure }) => sure.source).join('|'))

/** Whether digits alone are no whole number, wherever they stand. */
export const isCode = (text: string): boolean => /^-?\d+$/.test(text) && sureCode.test(text)
