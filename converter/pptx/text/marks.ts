import { cssFont, measuringContext } from '#common/measuring-context.ts'
import type { MarkJson } from '../../document-json.ts'
import { underlineMarks } from '../../drawing/underline.ts'
import { drawnFont } from '../../fonts/drawn-font.ts'
import { isSymbolFont } from '../../fonts/symbol-fonts.ts'
import { round } from '../../round.ts'
import type { RunProperties } from './run-properties.ts'

const usualFont = 'Arial'
/** pt */
export const usualSize = 18

export const fontOf = ({ latin }: RunProperties): string =>
  latin && !isSymbolFont(latin) ? latin : usualFont

/** Whole points, as the engine draws them; halves go down, so that no line gets too wide. */
export function drawnSize({ size = usualSize }: RunProperties): number {
  return Math.max(1, Math.ceil(size - 0.5))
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
  const marks: MarkJson[] = [{ _: 'font_size', value: scriptedSize(run) }, familyMark(run)]
  // Without a word of their own, frames take these from the layout.
  if (run.bold !== undefined) marks.push(toggle('strong', run.bold))
  if (run.italic !== undefined) marks.push(toggle('em', run.italic))
  marks.push(...underlineMarks(run.underline, run.underlineColor))
  if (run.strike) marks.push({ _: 'strike' })
  if (run.raise) marks.push({ _: run.raise > 0 ? 'superscript' : 'subscript' })
  const spacing = spacingOf(run)
  if (spacing !== undefined) marks.push({ _: 'letter_spacing', value: spacing })
  if (run.color) marks.push({ _: 'color', value: run.color })
  if (run.outline) {
    marks.push({ _: 'text_outline', value: run.outline.color, width: run.outline.width })
  }
  if (run.gradient) {
    marks.push({ _: 'text_gradient', value: run.gradient.stops, deg: run.gradient.deg })
  }
  if (run.highlight) marks.push({ _: 'background_color', value: run.highlight })
  return marks
}

/** pt between letters, of which a line full of them is no wider */
const leastSpacing = 0.02

/**
 * Text in a broken size, such as 10.5 pt, is drawn in whole points. Its lines would end elsewhere: its letters stand
 * further apart or closer instead.
 */
function spacingOf(run: RunProperties): number | undefined {
  const { size = usualSize, spacing, raise, isWhole } = run
  const missing = raise || isWhole ? 0 : size - drawnSize(run)
  const ofLetter = missing && missing * letterWidth(drawnFont(fontOf(run)))
  return Math.abs(ofLetter) < leastSpacing ? spacing : round((spacing ?? 0) + ofLetter)
}

const typicalText = 'The text of a slide, with its words and the spaces between them'
const letterWidths = new Map<string, number>()

/** of a letter in usual texts, as a share of their size */
function letterWidth(font: string): number {
  let width = letterWidths.get(font)
  if (!width) {
    const context = measuringContext()
    if (!context) return 0.45
    context.font = cssFont(100, font)
    width = context.measureText(typicalText).width / typicalText.length / 100
    letterWidths.set(font, width)
  }
  return width
}

const toggle = (name: 'em' | 'strong', isOn: boolean): MarkJson =>
  isOn ? { _: name } : { _: name, value: false }

/** Office programs draw raised text at two thirds of its size, the engine at four fifths of what it is told. */
function scriptedSize(run: RunProperties): number {
  const size = drawnSize(run)
  return run.raise ? Math.max(1, Math.round((size * 2) / 3 / 0.8)) : size
}

export function familyMark(run: RunProperties): MarkJson {
  const value = fontOf(run)
  return {
    _: 'font_family',
    value: drawnFont(value),
    eastAsia: drawnFont(run.eastAsia ?? value),
    complexScript: drawnFont(run.complexScript ?? value),
  }
}
