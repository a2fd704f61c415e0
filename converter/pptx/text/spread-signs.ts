import { isStandIn } from '#common/fonts/drawn-font.ts'
import { round } from '../../round.ts'
import { drawnSize, fontOf } from './marks.ts'
import type { TextRun } from './read-runs.ts'

/**
 * The closest spacing around a stop, as a share of the letters' size: fonts that stand in for others leave 0.07 to
 * 0.09 free on either side of one.
 */
const closest = -0.08

/** With the letter before them, as the space between letters is added behind each. */
const narrowSigns = /([^\s.,:;/!|'][.,:;/!|']+)/u

/**
 * Fonts that stand in for others have narrower stops and slashes. Where the letters of a text are set closer, the
 * next one would cover these: "2.1" would read "21".
 */
export function spreadSigns(run: TextRun): readonly TextRun[] {
  const { text, look } = run
  const spacing = closest * drawnSize(look)
  const isClose = look.spacing !== undefined && look.spacing < spacing
  if (!isClose || !narrowSigns.test(text) || !isStandIn(fontOf(look))) return [run]
  const spread = { ...look, spacing: round(spacing) }
  return text
    .split(narrowSigns)
    .map((piece, at) => ({ ...run, text: piece, look: at % 2 ? spread : look }))
    .filter(({ text }) => text !== '')
}
