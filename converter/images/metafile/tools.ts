import { findFont } from '#common/fonts/font-table.ts'
import type { PatternDots } from './pattern-dots.ts'
import type { EmbeddedPicture } from './svg-drawing.ts'

/** What a drawing's lines are made with. */
export interface Pen {
  readonly kind: 'pen'
  readonly color: string
  /** in the drawing's units; anything below a pixel is a hairline */
  readonly width: number
  /** The lowest four bits are the kind of its dashes, bits 8 and 9 the ends of its lines, 12 and 13 their corners. */
  readonly style: number
  /** of lines and gaps, in the drawing's units, for a style that has none of its own */
  readonly dashes?: readonly number[]
}

/** What a drawing's areas are filled with. */
export interface Brush {
  readonly kind: 'brush'
  /** null fills nothing */
  readonly color: string | null
  /** one of the six hatches */
  readonly hatch?: number
  /** a picture that is repeated, instead of the color */
  readonly tile?: EmbeddedPicture
  readonly dots?: PatternDots
}

export interface Font {
  readonly kind: 'font'
  /** In the drawing's units. Negative for the letters' height, positive for the line's. */
  readonly height: number
  /** of a usual letter, where it isn't the font's own; 0 otherwise */
  readonly width: number
  /** tenths of a degree, counter-clockwise */
  readonly escapement: number
  readonly weight: number
  readonly isItalic: boolean
  readonly isUnderlined: boolean
  readonly isStruckOut: boolean
  readonly charset: number
  readonly family: string
  /** the kind of font that takes its place where a device lacks it */
  readonly standIn: StandIn
}

export type StandIn = 'serif' | 'sans-serif' | 'monospace'

/** Something that takes a number in the file's list but is never drawn with, such as a palette. */
export interface OtherTool {
  readonly kind: 'other'
}

export type Tool = Pen | Brush | Font | OtherTool

/** The kind of dashes that nothing is seen of */
export const invisibleStyle = 5

export const blackPen: Pen = { kind: 'pen', color: '#000000', width: 0, style: 0 }
export const noPen: Pen = { ...blackPen, style: invisibleStyle }
export const noBrush: Brush = { kind: 'brush', color: null }
export const whiteBrush: Brush = solidBrush('#ffffff')
export const plainFont: Font = {
  kind: 'font',
  height: 0,
  width: 0,
  escapement: 0,
  weight: 400,
  isItalic: false,
  isUnderlined: false,
  isStruckOut: false,
  charset: 0,
  family: '',
  standIn: 'sans-serif',
}

export function solidBrush(color: string): Brush {
  return { kind: 'brush', color }
}

const serif = 1
const monospace = 3

/** `kind` is a byte of a stored font: its upper half names the form of the letters, or is 0, and then the font's name tells. */
export function standInOf(family: string, kind = 0): StandIn {
  const known = kind >> 4 ? undefined : findFont(family)?.kind
  if (kind >> 4 === serif || known === 'serif') return 'serif'
  return kind >> 4 === monospace || known === 'mono' ? 'monospace' : 'sans-serif'
}

/** `style` is 0 for one color, 1 for none, 2 for a hatch. */
export function brushOf(style: number, color: string, hatch: number): Brush {
  if (style === 1) return noBrush
  return style === 2 ? { kind: 'brush', color, hatch } : solidBrush(color)
}

/** A color is stored with red in its lowest byte. */
export function colorText(color: number): string {
  const swapped = ((color & 0xff) << 16) | (color & 0xff00) | ((color >> 16) & 0xff)
  return `#${swapped.toString(16).padStart(6, '0')}`
}
