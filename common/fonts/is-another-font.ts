import { namedCssFont } from './css-font.ts'
import { isAsWide, measureSample, trialSize } from './device-fonts.ts'
import type { FontFigures } from './font-figures.ts'
import { successorOf } from './font-table.ts'

/** A font that is this much wider or narrower than the one it is called is another one. */
const tolerance = 0.02

/** Devices have their own fonts answer to names of usual ones, which may be much wider. */
export function isAnotherFont(name: string, { widths }: FontFigures): boolean {
  const width = measureSample(namedCssFont(trialSize, name))
  if (Math.abs(width / widths[0]! - 1) < tolerance) return false
  const successor = successorOf(name)
  if (successor && isAsWide(measureSample(namedCssFont(trialSize, successor)), width)) return true
  return ['sans-serif', 'serif', 'monospace'].some(own =>
    isAsWide(measureSample(`${trialSize}px ${own}`), width),
  )
}
