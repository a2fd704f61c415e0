import { readShare } from './lengths.ts'

/** How far letters are moved from the line that they stand on (`style:text-position`). */
export interface TextPosition {
  /** in sizes of the text; below 0 for letters that are lowered */
  readonly raise: number
  /** of the letters' size; undefined where that is left to the reader */
  readonly scale: number | undefined
}

/** How far "super" and "sub" move letters, in sizes of the text */
const usualRaise = 0.33

/** Reads "super 58%" or "-33% 58%". */
export function readTextPosition(text = ''): TextPosition {
  const [place = '', scale] = text.split(/\s+/)
  const named = place === 'super' ? usualRaise : place === 'sub' ? -usualRaise : undefined
  return { raise: named ?? readShare(place) ?? 0, scale: readShare(scale) }
}
