/*
 * Builds the workbook's style sheet from its fonts, cell formats, number formats and palette.
 * Elements refer to each other by position, so the order of the lists matters: each cell format
 * gets a fill and a border of its own, at the place of the format. Fonts are shared instead, with
 * extra ones added behind the stored ones for exact colours. The helpers for fonts, colours and
 * borders also serve callers that need only a part of a style.
 */
import { reservedFills } from '../xlsx/styles/reserved-fills.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { CellColor, CellFormatRecord } from './cell-format-record.ts'
import { fixedColors } from './colors.ts'
import type { FontRecord } from './font-record.ts'
import type { WorkbookGlobals } from './workbook-globals.ts'

/** Colours from this number on are the system's. */
const firstSystemColor = 64

/** The names that modern files have for alignments and patterns, by the numbers of the old format */
const horizontal = [
  undefined,
  'left',
  'center',
  'right',
  'fill',
  'justify',
  'centerContinuous',
  'distributed',
]
const vertical = ['top', 'center', 'bottom', 'justify', 'distributed']
/**
 * The place in the list is the stored number: 0 is 'none', 1 is 'solid', 18 is 'gray0625'.
 * Inserting or sorting names would change the patterns of cells.
 */
export const patternNames = [
  'none',
  'solid',
  'mediumGray',
  'darkGray',
  'lightGray',
  'darkHorizontal',
  'darkVertical',
  'darkDown',
  'darkUp',
  'darkGrid',
  'darkTrellis',
  'lightHorizontal',
  'lightVertical',
  'lightDown',
  'lightUp',
  'lightGrid',
  'lightTrellis',
  'gray125',
  'gray0625',
]

/** `overlays` are the looks that the conditional formats of all sheets give to cells (`s:dxf`). */
export function makeStyles(globals: WorkbookGlobals, overlays: readonly XmlElement[]): XmlElement {
  const { cellFormats, palette } = globals
  // Fonts are made first, since `makeFormat` needs the final font number of each format.
  const { fonts, fontIds } = makeFonts(globals)
  return makeElement('s:styleSheet', {}, [
    makeNumberFormats(globals),
    makeElement('s:fonts', {}, fonts),
    makeElement('s:fills', {}, [...reservedFills, ...cellFormats.map(makeFill)]),
    makeElement('s:borders', {}, cellFormats.map(makeBorder)),
    makeElement(
      's:cellXfs',
      {},
      cellFormats.map((format, index) => makeFormat(format, index, fontIds[index]!)),
    ),
    makeElement('s:dxfs', {}, overlays),
    palette.length > 0 ? makePalette(palette) : undefined,
  ])
}

/** Cells whose letters have an exact colour get a font of that colour. */
function makeFonts({ fonts, cellFormats }: WorkbookGlobals): {
  readonly fonts: readonly XmlElement[]
  /** by the number of a cell's format */
  readonly fontIds: readonly number[]
} {
  const make = (font: ColoredFont) => makeElement('s:font', {}, listFontParts(font, 's:name'))
  // Stored fonts keep their places, so their numbers remain valid; additions go only to the end.
  const made = fonts.map(make)
  const known = new Map<string, number>()
  const fontIds = cellFormats.map(({ font, textColor }) => {
    const record = fonts[font]
    // Without an exact colour, or without such a font, the stored number is passed on as it is.
    if (!record || !textColor) return font
    // Formats with the same font and the same colour share one added font.
    const key = JSON.stringify([font, textColor])
    // `push` returns the new length, so the new place is one less. With 5 stored fonts, the first
    // added one gets 5, and the next format with the same key gets 5 again without a push.
    const index = known.get(key) ?? made.push(make({ ...record, color: textColor })) - 1
    known.set(key, index)
    return index
  })
  return { fonts: made, fontIds }
}

export function makeNumberFormats({ numberFormats }: WorkbookGlobals): XmlElement {
  const codes = [...numberFormats].map(([numFmtId, formatCode]) =>
    makeElement('s:numFmt', { numFmtId, formatCode }),
  )
  return makeElement('s:numFmts', {}, codes)
}

/**
 * Widens the colour, so that a font can have either a palette number or an exact colour.
 */
type ColoredFont = Omit<FontRecord, 'color'> & { readonly color: CellColor }

/** by `FontRecord.position` */
const positions: readonly (string | undefined)[] = [undefined, 'superscript', 'subscript']

/**
 * Fonts of cells and of text runs have the same parts, but name the typeface by different
 * elements. Parts that are off are left undefined in the list.
 */
export function listFontParts(
  font: ColoredFont,
  nameElement: 's:name' | 's:rFont',
): (XmlElement | undefined)[] {
  const flag = (name: string, isOn: boolean) => (isOn ? makeElement(name) : undefined)
  return [
    flag('s:b', font.isBold),
    flag('s:i', font.isItalic),
    flag('s:strike', font.isStruck),
    flag('s:u', font.isUnderlined),
    positions[font.position]
      ? makeElement('s:vertAlign', { val: positions[font.position] })
      : undefined,
    makeElement('s:sz', { val: font.size }),
    makeColor('s:color', font.color),
    makeElement(nameElement, { val: font.name }),
  ]
}

export function makeColor(name: string, color: CellColor): XmlElement | undefined {
  // An exact colour is an object already, and its entries become the attributes. Numbers refer to
  // the palette: 10 gives `indexed` 10, while 64 gives no element.
  if (typeof color !== 'number') return makeElement(name, color)
  return color < firstSystemColor ? makeElement(name, { indexed: color }) : undefined
}

/**
 * A pattern number without a name, such as 19, falls back to 'solid'.
 */
function makeFill({ pattern, patternColor, groundColor }: CellFormatRecord): XmlElement {
  return makeElement('s:fill', {}, [
    makeElement('s:patternFill', { patternType: patternNames[pattern] ?? 'solid' }, [
      makeColor('s:fgColor', patternColor),
      makeColor('s:bgColor', groundColor),
    ]),
  ])
}

/**
 * Names go by position, so `borders` has to hold left, right, top and bottom in this order,
 * including sides without a line. Otherwise the diagonal, which is appended, would get the name of
 * a side.
 */
const lineNames = ['s:left', 's:right', 's:top', 's:bottom', 's:diagonal']

export function makeBorder({
  borders,
  diagonal,
}: Pick<CellFormatRecord, 'borders' | 'diagonal'>): XmlElement {
  return makeElement(
    's:border',
    { diagonalDown: diagonal?.isDown ? 1 : undefined, diagonalUp: diagonal?.isUp ? 1 : undefined },
    [...borders, ...(diagonal ? [diagonal] : [])].map(({ style, color }, line) =>
      // The sheet draws all kinds of lines alike.
      makeElement(lineNames[line]!, style > 0 ? { style: 'thin' } : {}, [
        makeColor('s:color', color),
      ]),
    ),
  )
}

function makeFormat(format: CellFormatRecord, index: number, font: number): XmlElement {
  const { numberFormat, wraps, rotation, shrinks, indent, readingOrder } = format
  // Reserved fills come first in the list, so format 0 has the fill right behind them. Borders
  // have no reserved entries, and the index serves as it is.
  const fillId = reservedFills.length + index
  const attributes = { fontId: font, fillId, borderId: index, numFmtId: numberFormat }
  return makeElement('s:xf', attributes, [
    makeElement('s:alignment', {
      horizontal: horizontal[format.horizontal],
      vertical: vertical[format.vertical],
      wrapText: wraps ? 1 : undefined,
      textRotation: rotation || undefined,
      shrinkToFit: shrinks ? 1 : undefined,
      indent: indent || undefined,
      readingOrder: readingOrder || undefined,
    }),
  ])
}

function makePalette(palette: readonly string[]): XmlElement {
  // The fixed colours fill the first places. Without them, each number that refers to the
  // workbook's own palette would point to a wrong colour.
  const colors = [...fixedColors, ...palette].map(rgb => makeElement('s:rgbColor', { rgb }))
  return makeElement('s:colors', {}, [makeElement('s:indexedColors', {}, colors)])
}
