import { readPlainColor } from '../drawing/color/read-color.ts'
import { cssWords } from './css-words.ts'

/** Letters of a `background` that are looked at: longer ones have pictures written into them. */
const longest = 500

/** The colour behind an element as six digits. */
export const cssGround = (css: ReadonlyMap<string, string>): string | undefined =>
  readPlainColor(css.get('background-color'))?.slice(1)

/** The colour that a `background` names. Pages may name a picture, its place and more beside it. */
export const colorOfBackground = (value: string): string =>
  cssWords(value.slice(0, longest)).find(word => readPlainColor(word)) ?? 'transparent'
