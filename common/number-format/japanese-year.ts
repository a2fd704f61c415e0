/** The first day of each emperor's reign, as the number yyyymmdd; the last reign first. */
const reigns = [
  [20190501, '令和', 'R'],
  [19890108, '平成', 'H'],
  [19261225, '昭和', 'S'],
  [19120730, '大正', 'T'],
  [18680101, '明治', 'M'],
] as const

export interface JapaneseYear {
  /** by how many letters ask for it, one to three */
  readonly names: readonly [letter: string, sign: string, name: string]
  /** of the reign, from 1 on */
  readonly year: number
}

export function toJapaneseYear(year: number, month: number, day: number): JapaneseYear {
  const date = 10_000 * year + 100 * month + day
  const [start, name, letter] = reigns.find(([first]) => date >= first) ?? reigns.at(-1)!
  return { names: [letter, name[0]!, name], year: year - Math.floor(start / 10_000) + 1 }
}
