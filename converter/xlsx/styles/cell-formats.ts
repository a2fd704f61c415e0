import { readFlag } from '../../drawing/read-values.ts'
import { localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readAlignment } from './alignment.ts'
import {
  type Borders,
  type CellFormat,
  type Diagonals,
  type FontJson,
  type FormatOverlay,
  usualSize,
} from './cell-format.ts'
import { checkBox } from './check-box.ts'
import { readFill, readOverlayFill } from './fills.ts'
import type { NumberFormatCodes } from './number-format-codes.ts'
import { reservedFills } from './reserved-fills.ts'
import type { SheetColors } from './sheet-colors.ts'

/** What `s:styleSheet` says of cells. */
export interface CellFormats {
  /** By the number that cells name. */
  readonly formats: readonly CellFormat[]
  /** By the number that tables and conditional formats name. */
  readonly overlays: readonly FormatOverlay[]
  readonly defaultFont: FontJson
}

const plainFormat: CellFormat = { font: {}, alignment: { v: 'bottom' }, numberFormat: '' }

export function readCellFormats(
  styleSheet: XmlElement | undefined,
  colors: SheetColors,
  codes: NumberFormatCodes,
): CellFormats {
  const partsIn = (list: string, part: string) =>
    childrenNamed(childElement(styleSheet, list), part)
  const fonts = withFewNames(partsIn('s:fonts', 's:font').map(font => readFont(font, colors)))
  const fills = partsIn('s:fills', 's:fill').map((fill, index) =>
    readFill(reservedFills[index] ?? fill, colors),
  )
  const borders = partsIn('s:borders', 's:border').map(border => ({
    border: readBorders(border, colors),
    diagonals: readDiagonals(border, colors),
  }))
  const formats = partsIn('s:cellXfs', 's:xf').map(format => {
    const { fontId, fillId, borderId, numFmtId, quotePrefix } = format.attributes
    const alignment = readAlignment(childElement(format, 's:alignment'))
    const formatId = Number(numFmtId ?? 0)
    const numberFormat = alignment.w ? codes.getLines(formatId) : codes.get(formatId)
    return {
      font: fonts[Number(fontId)] ?? {},
      fill: fills[Number(fillId)],
      alignment,
      ...borders[Number(borderId)],
      numberFormat: hasControl(format) ? checkBox.empty : numberFormat,
      ...(readFlag(quotePrefix) && { quotePrefix: true }),
    }
  })
  return {
    formats: formats.length ? formats : [plainFormat],
    overlays: partsIn('s:dxfs', 's:dxf').map(overlay => readOverlay(overlay, colors)),
    defaultFont: fonts[0] ?? {},
  }
}

/** Check boxes are the only controls that belong to the look of cells. */
function hasControl(format: XmlElement): boolean {
  const extensions = childrenNamed(childElement(format, 's:extLst'), 's:ext')
  return extensions.flatMap(elements).some(one => localName(one) === 'xfComplement')
}

/** Browsers look for some milliseconds for each font that they don't have. */
const mostFontNames = 100

/** Fonts of further names look as the default one. */
function withFewNames(fonts: readonly FontJson[]): readonly FontJson[] {
  const names = new Set<string>()
  return fonts.map(font => {
    if (!font.n || names.has(font.n)) return font
    if (names.size < mostFontNames) {
      names.add(font.n)
      return font
    }
    const { n: _, ...unnamed } = font
    return unnamed
  })
}

/** Sets nothing that the element doesn't name. */
export function readOverlay(overlay: XmlElement, colors: SheetColors): FormatOverlay {
  const font = childElement(overlay, 's:font')
  const fill = childElement(overlay, 's:fill')
  const border = childElement(overlay, 's:border')
  return {
    ...(font && { font: readFont(font, colors) }),
    ...(fill && { fill: readOverlayFill(fill, colors) }),
    ...(border && { border: readBorders(border, colors) }),
  }
}

/**
 * Raised and lowered texts, about as office programs draw them: how large they are, and how far above the line, as shares
 * of the size that the font has otherwise.
 */
const raisedFonts: ReadonlyMap<string, { readonly size: number; readonly rise: number }> = new Map([
  ['superscript', { size: 0.65, rise: 0.35 }],
  ['subscript', { size: 0.65, rise: -0.1 }],
])

export function readFont(font: XmlElement, colors: SheetColors): FontJson {
  const valueIn = (name: string) => childElement(font, name)?.attributes.val
  const isOn = (name: string) => {
    const flag = childElement(font, name)
    return flag !== undefined && !/^(?:0|false|none)$/.test(flag.attributes.val ?? '')
  }
  const name = valueIn('s:name') ?? valueIn('s:rFont')
  const raised = raisedFonts.get(valueIn('s:vertAlign') ?? '')
  const fullSize = Number(valueIn('s:sz')) || (raised ? usualSize : 0)
  const size = fullSize * (raised?.size ?? 1)
  const color = colors.readIn(font, 's:color')
  return {
    ...(name && { n: name }),
    ...(size > 0 && { sz: size }),
    ...(isOn('s:b') && { b: true }),
    ...(isOn('s:i') && { i: true }),
    ...(isOn('s:strike') && { s: true }),
    ...(isOn('s:u') && { u: true }),
    ...(color && { c: color.slice(1) }),
    ...(raised && { r: fullSize * raised.rise }),
  }
}

function readBorders(border: XmlElement, colors: SheetColors): Borders | undefined {
  const side = (...names: string[]): string | null =>
    colors.ofLine(elements(border).find(({ name }) => names.includes(name))) ?? null
  const sides: Borders = [
    side('s:top'),
    side('s:right', 's:end'),
    side('s:bottom'),
    side('s:left', 's:start'),
  ]
  return sides.some(color => color) ? sides : undefined
}

function readDiagonals(border: XmlElement, colors: SheetColors): Diagonals | undefined {
  const { diagonalDown, diagonalUp } = border.attributes
  const color = colors.ofLine(childElement(border, 's:diagonal'))
  if (!color) return undefined
  const [down, up] = [diagonalDown, diagonalUp].map(flag => (readFlag(flag) ? color : null))
  return down || up ? [down ?? null, up ?? null] : undefined
}
