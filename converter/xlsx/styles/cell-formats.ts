/*
 * Turns the style sheet's element tree into the formats that cells name by number and the overlays
 * of tables and conditional formats. Fonts, fills and borders are read into lists first, since a
 * cell format points to them by position. Each one is then joined with its alignment and number
 * format into a single look. Overlays hold their parts inside themselves, so `readOverlay` needs
 * none of those lists.
 */
import { readFlag } from '../../drawing/read-values.ts'
import { localName } from '../../xml/local-name.ts'
import { childElement, childrenNamed, elements, type XmlElement } from '../../xml/xml-element.ts'
import { readAlignment } from './alignment.ts'
import { readBorders, readDiagonals } from './borders.ts'
import type { CellFormat, FontJson, FormatOverlay } from './cell-format.ts'
import { checkBox } from './check-box.ts'
import { readFill, readOverlayFill } from './fills.ts'
import { readFont, withFewNames } from './fonts.ts'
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
  // `withFewNames` only drops names and keeps length and order, so `fontId` still works as an
  // index.
  const fonts = withFewNames(partsIn('s:fonts', 's:font').map(font => readFont(font, colors)))
  // Entries at the reserved positions are replaced by the reserved fills, whatever the file has
  // there. The others keep their places, as `fillId` counts from the start of the whole list.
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
    // Only a cell that wraps its text can show a code of several lines.
    const numberFormat = alignment.w ? codes.getLines(formatId) : codes.get(formatId)
    // A missing id becomes NaN, which finds nothing in a list: the font is then empty, the fill
    // undefined, and spreading the missing border adds no keys.
    return {
      font: fonts[Number(fontId)] ?? {},
      fill: fills[Number(fillId)],
      alignment,
      ...borders[Number(borderId)],
      numberFormat: hasControl(format) ? checkBox.empty : numberFormat,
      ...(readFlag(quotePrefix) && { quotePrefix: true }),
    }
  })
  // `CellStyles.idOf` falls back to the first format for unknown numbers, so this list must never
  // be empty.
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

/** Sets nothing that the element doesn't name. */
export function readOverlay(overlay: XmlElement, colors: SheetColors): FormatOverlay {
  const font = childElement(overlay, 's:font')
  const fill = childElement(overlay, 's:fill')
  const border = childElement(overlay, 's:border')
  // A part that is absent leaves no key. A fill that is there with the pattern "none" does leave
  // one, with the value undefined.
  return {
    ...(font && { font: readFont(font, colors) }),
    ...(fill && { fill: readOverlayFill(fill, colors) }),
    ...(border && { border: readBorders(border, colors) }),
  }
}
