import { readPx } from './read-values.ts'
import { pxFromEmu } from './units.ts'

/** EMU that shapes and cells keep free around their text where they don't say it: 0.1 and 0.05 inch */
export const usualInset = { beside: 91_440, above: 45_720 } as const

/** px of what a file says; above a text there is as much as below it. */
export const readInset = (text: string | undefined, side: keyof typeof usualInset): number =>
  text === undefined ? pxFromEmu(usualInset[side]) : readPx(text)
