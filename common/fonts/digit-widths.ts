import { boldCut } from './font-names.ts'

/**
 * How wide a digit is in terms of its font's size, normal and bold, in 1/1000, where it is much wider or narrower beside
 * the letters than in other fonts: cells of numbers would have a line too many.
 */
const widths: Readonly<Record<string, readonly [normal: number, bold?: number]>> = {
  bookantiqua: [500],
  cambria: [554],
  // By how wide columns of tables are that fit their numbers
  candara: [495],
  centurygothic: [554, 560],
  palatinolinotype: [500],
  trebuchetms: [524, 586],
}

/** By the font's key (`fontKey`), for the cut that is asked for. */
export function digitWidth(key: string, cut: number): number | undefined {
  const found = Object.hasOwn(widths, key) ? widths[key] : undefined
  return found && ((cut & boldCut && found[1]) || found[0])
}
