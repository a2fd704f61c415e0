import { descendant, type XmlElement } from '../../xml/xml-element.ts'
import type { PaintColor } from '../color/paint-color.ts'
import type { ColorSource } from '../color/read-color.ts'
import type { BlendedPaint } from '../figure.ts'
import { findFill, readPaint } from '../read-fill.ts'
import { readInteger, readPx } from '../read-values.ts'
import { usualLineWidth } from '../units.ts'
import { childValue } from './child-values.ts'
import { changeColor, shadeColor } from './shade-color.ts'

/** What a row of styles has in common. */
interface StyleRow {
  /** Light texts stand on the theme's dark colour. */
  readonly isDark?: boolean
  /** in widths of the theme's thinnest line */
  readonly lineWidth: number
  /** Bars and slices are filled with the theme's most intense fill, not with a plain colour. */
  readonly isIntense?: boolean
  readonly border?: 'light' | 'dark'
}

const rows: readonly StyleRow[] = [
  { lineWidth: 3 },
  { lineWidth: 5, border: 'light' },
  { lineWidth: 5, isIntense: true },
  { lineWidth: 7, isIntense: true },
  { lineWidth: 5, border: 'dark' },
  { lineWidth: 5, isIntense: true, isDark: true },
]
const stylesInRow = 8
const usualStyle = 2

const accentCount = 6

/** How much of the text's colour is in axes and grids whose colour the file leaves open: black gives "#868686". */
const lineTint = 0.762
/** the same for the lines between those of the grid: black gives "#bcbcbc" */
const minorLineTint = 0.5
/** how much of the dark text colour is in the greys of colourless charts, in turn */
const greys = [0.885, 0.55, 0.78, 0.925, 0.7, 0.3]

/** A line or border as it is drawn. */
export interface DrawnLine {
  readonly paint: PaintColor
  /** px */
  readonly width: number
}

/**
 * How series look that set nothing themselves. Files name one of 48 styles: six rows, each in greys, in all
 * accents of the theme, and in shades of every single one.
 */
export class AutomaticLook {
  readonly #source: ColorSource
  readonly #row: StyleRow
  /** The style's place in its row: 0 has greys, 1 all accents, each further one the shades of a single accent. */
  readonly #coloring: number
  readonly #seriesCount: number

  /** `space` is the `c:chartSpace`. */
  constructor(space: XmlElement, source: ColorSource, seriesCount: number) {
    const fallback = descendant(space, 'mc:AlternateContent', 'mc:Fallback')
    const style = readInteger(childValue(space, 'c:style') ?? childValue(fallback, 'c:style'))
    const at = (style >= 1 && style <= rows.length * stylesInRow ? style : usualStyle) - 1
    this.#source = source
    this.#row = rows[Math.floor(at / stylesInRow)]!
    this.#coloring = at % stylesInRow
    this.#seriesCount = seriesCount
  }

  /** The colour of the series, or of the slice among `count`, at that place. */
  colorOf(index: number, count = this.#seriesCount): PaintColor {
    const place = Math.max(0, index)
    const all = Math.max(count, place + 1)
    if (this.#coloring > 1) {
      return shadeColor(this.#accent(this.#coloring - 2), (place + 1) / (all + 1))
    }
    // With more series than accents, the accents repeat in rounds, from darker ones to lighter ones.
    const rounds = Math.ceil(all / accentCount)
    const round = Math.floor(place / accentCount)
    const color =
      this.#coloring === 1
        ? this.#accent(place % accentCount)
        : changeColor(this.#themeColor('dk1'), 'tint', greys[place % accentCount]!)
    return shadeColor(color, (round + 1) / (rounds + 1))
  }

  fillOf(index: number, count?: number): PaintColor | BlendedPaint {
    const placeholder = this.colorOf(index, count)
    const fill = this.#row.isIntense && this.#source.theme.fillStyles?.[2]
    return (fill && readPaint(fill, { ...this.#source, placeholder })) || placeholder
  }

  lineOf(index: number): DrawnLine {
    return this.#drawLine(this.colorOf(index), this.#row.lineWidth)
  }

  /** The colour behind the whole chart; undefined for the usual white. */
  get background(): string | undefined {
    return this.#row.isDark ? this.#themeColor('dk1').color : undefined
  }

  /** What texts without a colour of their own are written in, also light on dark slides. */
  get textColor(): string {
    const { theme, aliases } = this.#source
    const name = this.#row.isDark ? 'lt1' : (aliases?.get('tx1') ?? 'dk1')
    return theme.colors.get(name) ?? (this.#row.isDark ? '#ffffff' : '#000000')
  }

  /** The colour of axes and grids. */
  get gridColor(): string {
    return this.#fadeText(lineTint)
  }

  get minorGridColor(): string {
    return this.#fadeText(minorLineTint)
  }

  #fadeText(share: number): string {
    const text = { color: this.textColor, opacity: 1 }
    return changeColor(text, this.#row.isDark ? 'shade' : 'tint', share).color
  }

  /** The border around bars, areas and slices. */
  borderOf(index: number): DrawnLine | undefined {
    const { border } = this.#row
    if (!border) return undefined
    if (border === 'light') return this.#drawLine(this.#themeColor('lt1'), 1)
    return this.#drawLine(changeColor(this.colorOf(index), 'shade', 0.5), 1)
  }

  #drawLine(placeholder: PaintColor, widths: number): DrawnLine {
    const style = this.#source.theme.lineStyles?.[0]
    const paint = readPaint(findFill(style), { ...this.#source, placeholder }) ?? placeholder
    return { paint, width: widths * readPx(style?.attributes.w ?? usualLineWidth) }
  }

  #accent(at: number): PaintColor {
    return this.#themeColor(`accent${at + 1}`)
  }

  /** The usual theme's first accent for any colour that the file's theme lacks. */
  #themeColor(name: string): PaintColor {
    return { color: this.#source.theme.colors.get(name) ?? '#4f81bd', opacity: 1 }
  }
}
