import { readPlainColor } from '../drawing/color/read-color.ts'
import { cssWords } from './css-words.ts'

/** Letters of a `background` that are looked at: longer ones have pictures written into them. */
const longest = 500

/** The colour behind an element as six digits. Pages may name a picture, its place and more beside it. */
export function cssGround(css: ReadonlyMap<string, string>): string | undefined {
  const own = css.get('background-color')
  const words = own === undefined ? cssWords(css.get('background')?.slice(0, longest)) : [own]
  return words.map(word => readPlainColor(word)?.slice(1)).find(Boolean)
}
