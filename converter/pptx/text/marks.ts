import { drawnFont } from '#common/fonts/drawn-font.ts'
import { scriptSize } from '#common/text/engine-measures.ts'
import type { MarkJson } from '../../document-json.ts'
import { shadowMark } from '../../drawing/shadow-mark.ts'
import { gradientMark } from '../../drawing/text-gradient.ts'
import { underlineMarks } from '../../drawing/underline.ts'
import { usualTextSize } from '../../drawing/usual-text-size.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { hasGreekLetters, isSymbolFont } from '../../fonts/symbol-fonts.ts'
import type { RunProperties } from './run-properties.ts'
import { themeFace } from './theme-faces.ts'

const usualFont = 'Arial'
/** pt */
export const usualSize = usualTextSize

export function fontOf({ latin }: RunProperties): string {
  if (!latin || themeFace.test(latin)) return usualFont
  if (!isSymbolFont(latin)) return latin
  return hasGreekLetters(latin) ? 'Times New Roman' : usualFont
}

/**
 * pt. The size of a text that was shrunk to fit its box is made whole before `letterShare` counts. Halves go down, so
 * that no line gets too wide.
 */
export function drawnSize({ size = usualSize, isShrunk, letterShare = 1 }: RunProperties): number {
  return Math.max(1, (isShrunk ? Math.ceil(size - 0.5) : size) * letterShare)
}

const knownMarks = new WeakMap<RunProperties, readonly MarkJson[]>()

/** The marks of a text that looks like this: the same ones for the same look. */
export function marksOf(run: RunProperties): readonly MarkJson[] {
  let marks = knownMarks.get(run)
  if (!marks) {
    marks = makeMarks(run)
    knownMarks.set(run, marks)
  }
  return marks
}

function makeMarks(run: RunProperties): MarkJson[] {
  const marks: MarkJson[] = [sizeMark(scriptedSize(run)), familyMark(run)]
  // A text that said nothing of these would inherit them from the layout.
  if (run.bold !== undefined) marks.push(toggle('strong', run.bold))
  if (run.italic !== undefined) marks.push(toggle('em', run.italic))
  marks.push(...underlineMarks(run.underline, run.underlineColor))
  if (run.strike) marks.push({ _: 'strike' })
  if (run.raise) marks.push({ _: run.raise > 0 ? 'superscript' : 'subscript' })
  if (run.spacing !== undefined) marks.push({ _: 'letter_spacing', value: run.spacing })
  if (run.color) marks.push({ _: 'color', value: run.color })
  // In the letters' own colour it would only make them bolder.
  if (run.outline && run.outline.color !== run.color) {
    marks.push({ _: 'text_outline', value: run.outline.color, width: run.outline.width })
  }
  if (run.gradient) marks.push(gradientMark(run.gradient))
  // It would show through letters with a gradient.
  if (run.relief && !run.gradient) marks.push(shadowMark(run.relief))
  if (run.highlight) marks.push({ _: 'background_color', value: run.highlight })
  return marks
}

const toggle = (name: 'em' | 'strong', isOn: boolean): MarkJson =>
  isOn ? { _: name } : { _: name, value: false }

/** Of its size, at which office programs draw raised text */
export const raisedShare = 2 / 3

/** The size to tell the engine, which draws raised text smaller than it is told, but by another share. */
function scriptedSize(run: RunProperties): number {
  const size = drawnSize(run)
  return run.raise ? (size * raisedShare) / scriptSize : size
}

function familyMark(run: RunProperties): MarkJson {
  const value = fontOf(run)
  const drawn = (face = value) => drawnFont(themeFace.test(face) ? value : face)
  return {
    ...(run.hasWideSigns && { hint: 'eastAsia' }),
    _: 'font_family',
    value: drawn(),
    eastAsia: drawn(run.eastAsia),
    complexScript: drawn(run.complexScript),
    fit: run.letterFit ?? 'apart',
  }
}
