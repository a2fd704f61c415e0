import { reservedFills } from '../xlsx/styles/reserved-fills.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import type { CellFormatRecord } from './cell-format-record.ts'
import { fixedColors } from './colors.ts'
import type { FontRecord, WorkbookGlobals } from './workbook-globals.ts'

/** From here on the program chooses the colour. */
const firstSystemColor = 64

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

/** `overlays` is what the rules of sheets change of cells. */
export function makeStyles(globals: WorkbookGlobals, overlays: readonly XmlElement[]): XmlElement {
  const { cellFormats, fonts, palette } = globals
  return makeElement('s:styleSheet', {}, [
    makeNumberFormats(globals),
    makeElement(
      's:fonts',
      {},
      fonts.map(font => makeElement('s:font', {}, listFontParts(font, 's:name'))),
    ),
    makeElement('s:fills', {}, [...reservedFills, ...cellFormats.map(makeFill)]),
    makeElement('s:borders', {}, cellFormats.map(makeBorder)),
    makeElement('s:cellXfs', {}, cellFormats.map(makeFormat)),
    makeElement('s:dxfs', {}, overlays),
    palette.length > 0 ? makePalette(palette) : undefined,
  ])
}

export function makeNumberFormats({ numberFormats }: WorkbookGlobals): XmlElement {
  const codes = [...numberFormats].map(([numFmtId, formatCode]) =>
    makeElement('s:numFmt', { numFmtId, formatCode }),
  )
  return makeElement('s:numFmts', {}, codes)
}

const positions: readonly (string | undefined)[] = [undefined, 'superscript', 'subscript']

export function listFontParts(
  font: FontRecord,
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

export function makeColor(name: string, color: number): XmlElement | undefined {
  return color < firstSystemColor ? makeElement(name, { indexed: color }) : undefined
}

function makeFill({ pattern, patternColor, groundColor }: CellFormatRecord): XmlElement {
  return makeElement('s:fill', {}, [
    makeElement('s:patternFill', { patternType: patternNames[pattern] ?? 'solid' }, [
      makeColor('s:fgColor', patternColor),
      makeColor('s:bgColor', groundColor),
    ]),
  ])
}

const lineNames = ['s:left', 's:right', 's:top', 's:bottom', 's:diagonal']

export function makeBorder({
  borders,
  diagonal,
}: Pick<CellFormatRecord, 'borders' | 'diagonal'>): XmlElement {
  return makeElement(
    's:border',
    { diagonalDown: diagonal?.isDown ? 1 : undefined, diagonalUp: diagonal?.isUp ? 1 : undefined },
    [...borders, ...(diagonal ? [diagonal] : [])].map(({ style, color }, line) =>
      // All kinds of lines look the same in a sheet.
      makeElement(lineNames[line]!, style > 0 ? { style: 'thin' } : {}, [
        makeColor('s:color', color),
      ]),
    ),
  )
}

function makeFormat(format: CellFormatRecord, index: number): XmlElement {
  const { font, numberFormat, wraps, rotation, shrinks, indent, readingOrder } = format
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
  const colors = [...fixedColors, ...palette].map(rgb => makeElement('s:rgbColor', { rgb }))
  return makeElement('s:colors', {}, [makeElement('s:indexedColors', {}, colors)])
}
