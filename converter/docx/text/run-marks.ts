import type { MarkJson } from '../../document-json.ts'
import { shadowMark } from '../../drawing/shadow-mark.ts'
import { gradientMark } from '../../drawing/text-gradient.ts'
import { underlineMarks } from '../../drawing/underline.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { round } from '../../round.ts'
import type { EastAsianFonts } from '../styles/east-asian-fonts.ts'
import { isDark, type TextColor } from '../styles/palette.ts'
import type { RunProperties } from '../styles/run-properties.ts'
import type { StyleSheet } from '../styles/style-sheet.ts'
import type { DrawnLetters } from './drawn-letters.ts'
import { type BaseFont, familyMark, sameFamily, sizeOf } from './run-font.ts'
import type { TextStyle } from './run-format.ts'

/** All that a run's properties say of its looks, where that differs from what its paragraph has anyway. */
export function marksOfRun(
  run: RunProperties,
  { size, raised }: DrawnLetters,
  { base, onDarkGround, color: shapeColor }: TextStyle,
  { eastAsianFonts, hasDotsBelow }: Pick<StyleSheet, 'eastAsianFonts' | 'hasDotsBelow'>,
): MarkJson[] {
  const ground = groundOf(run)
  const color = textColor(run, ground ? isDark(ground) : onDarkGround, shapeColor)
  const { marks: painted, outline } = paintLetters(run, color, ground, onDarkGround)
  const marks = [...fontMarks(run, size, base, eastAsianFonts), ...painted]
  if (ground) marks.push({ _: 'background_color', value: ground })
  if (raised) marks.push({ _: `${raised}script` })
  marks.push(...underlineMarks(run.underline, ownColor(run.underlineColor) ?? outline))
  if (run.strike || run.doubleStrike) {
    marks.push(outline ? { _: 'strike', color: outline } : { _: 'strike' })
  }
  const { edge } = run
  // Around letters of its colour nobody would see it.
  if (edge?.color && !outline && (blendOf(run) || edge.color !== (color ?? '#000000'))) {
    marks.push({ _: 'text_outline', value: edge.color, width: edge.width })
  }
  const spacing = round((run.spacing ?? 0) + stretchedSpacing(run.stretch, sizeOf(run)))
  if (spacing) marks.push({ _: 'letter_spacing', value: spacing })
  return [...marks, ...frameMarks(run), ...emphasisMarks(run, hasDotsBelow)]
}

function fontMarks(
  run: RunProperties,
  size: number,
  base: BaseFont,
  eastAsianFonts: EastAsianFonts | undefined,
): MarkJson[] {
  const marks: MarkJson[] = []
  if (size !== base.size) marks.push(sizeMark(size))
  const family = familyMark(run, eastAsianFonts)
  if (!sameFamily(family, base.family)) marks.push(family)
  if (run.complex ? run.complexItalic : run.italic) marks.push({ _: 'em' })
  if (run.complex ? run.complexBold : run.bold) marks.push({ _: 'strong' })
  return marks
}

interface PaintedLetters {
  readonly marks: MarkJson[]
  /** Letters with an outline are as white as their paper. Lines at them take its colour, or nobody would see them. */
  readonly outline: string | undefined
}

/** What the letters themselves are painted in, and the shadow that they throw. */
function paintLetters(
  run: RunProperties,
  color: string | undefined,
  ground: string | undefined,
  onDarkGround: boolean,
): PaintedLetters {
  const marks: MarkJson[] = []
  let outline: string | undefined
  if (run.outlined) {
    marks.push({ _: 'color', value: ground ?? '#ffffff' })
    outline = color ?? '#000000'
  } else if (run.relief && isPaperOrInk(color, ground !== undefined || onDarkGround)) {
    marks.push(...reliefMarks(ground))
    if (!ground) outline = '#808080'
  } else if (color) marks.push({ _: 'color', value: color })
  if (outline) marks.push({ _: 'text_outline', value: outline, width: outlineWidth })
  const shadow = [run.shadow, run.glow].find(each => each && each.distance + each.blur > 0)
  const blend = blendOf(run)
  // Through letters in several colours their shadow would be seen.
  if (blend) marks.push(gradientMark(blend))
  else if (shadow) marks.push(shadowMark(shadow))
  return { marks, outline }
}

/** The colours that run into each other in the letters. */
const blendOf = ({ gradient, color, outlined }: RunProperties) =>
  gradient?.nearest === color && !outlined ? gradient : undefined

function frameMarks({ frame }: RunProperties): MarkJson[] {
  if (!frame?.color) return []
  return [{ _: 'text_frame', value: ownColor(frame.color) ?? '#000000', width: frame.width }]
}

function emphasisMarks({ emphasis = 'none' }: RunProperties, hasDotsBelow: boolean): MarkJson[] {
  if (emphasis === 'none') return []
  const value = emphasis === 'underDot' ? 'dot' : emphasis
  // Simplified Chinese has its dots below.
  const isBelow = value === 'dot' && (value !== emphasis || hasDotsBelow)
  return [{ _: 'emphasis_marks', value, ...(isBelow && { below: true }) }]
}

/** pt */
const outlineWidth = 0.4

/** Letters in relief keep any other colour. White ones can be seen on a ground alone. */
function isPaperOrInk(color: string | undefined, hasGround: boolean): boolean {
  return !color || color === '#000000' || (color === '#ffffff' && !hasGround)
}

/** Letters in relief are as white as their paper. They have a grey outline there, and throw a shadow on a light ground. */
function reliefMarks(ground: string | undefined): MarkJson[] {
  const white = { _: 'color', value: '#ffffff' } as const
  return !ground || isDark(ground)
    ? [white]
    : [white, { _: 'text_shadow', value: '#404040ff', x: 1, y: 1, blur: 0 }]
}

/** em that letters may lose between them before they touch */
const closest = -0.08

/** pt between letters of the usual width that take up the room of wider or narrower ones */
function stretchedSpacing(stretch: number | undefined, size: number): number {
  return stretch === undefined ? 0 : Math.max(closest, (stretch - 1) / 2) * size
}

function groundOf({ highlight, shading }: RunProperties): string | undefined {
  if (highlight && highlight !== 'none') return highlight
  return shading && shading !== 'none' ? shading : undefined
}

/**
 * Undefined for letters as black as the engine's. In a shape that gives its text a colour, black ones say so, too. A shape's
 * black counts as no choice, like "auto": on a dark ground it turns white.
 */
function textColor(
  { color }: RunProperties,
  onDarkGround: boolean,
  shapeColor: string | undefined,
): string | undefined {
  const black = shapeColor && '#000000'
  const own = color === undefined && shapeColor !== '#000000' ? shapeColor : ownColor(color)
  if (own) return own === '#000000' ? black : own
  return onDarkGround ? '#ffffff' : black
}

function ownColor(color: TextColor | undefined): string | undefined {
  return color === 'auto' ? undefined : color
}
