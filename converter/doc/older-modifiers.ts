import { BinaryView } from '../container/binary-view.ts'
import { characterCodes, paragraphCodes, rowCodes, sectionCodes } from './modifier-codes.ts'
import { unlessCut } from './modifiers.ts'

/** What became of a modifier of files before 1997, whose codes are single bytes. */
interface OlderModifier {
  /** bytes of the value; undefined where the length stands before it */
  readonly size: number | undefined
  /** Today's modifiers with their values; none for what nobody reads. */
  write(value: BinaryView): readonly number[]
}

/** Brings a list of older modifiers into today's form. */
export function modernList(list: BinaryView): BinaryView {
  const bytes: number[] = []
  for (let at = 0; at < list.length; ) {
    const code = list.u8(at++)
    const older = olderModifiers.get(code)
    if (!older) break
    let { size } = older
    if (code === tableDefinition) {
      if (at + 2 > list.length) break
      // The length counts one byte more than there are, as in `forEachModifier`.
      size = Math.max(0, list.u16(at) - 1)
      at += 2
    } else if (size === undefined) {
      if (at >= list.length) break
      size = list.u8(at++)
    }
    if (at + size > list.length) break
    const value = list.part(at, size)
    for (const byte of unlessCut(() => older.write(value)) ?? []) bytes.push(byte)
    at += size
  }
  return new BinaryView(Uint8Array.from(bytes))
}

/** Like `modernList`, for a list that begins with the number of a style. */
export function modernFormat(format: BinaryView): BinaryView {
  if (format.length < 2) return format
  const list = modernList(format.from(2))
  return new BinaryView(Uint8Array.of(...format.part(0, 2).bytes, ...list.bytes))
}

const tableDefinition = 190

const u16 = (value: number) => [value & 255, (value >> 8) & 255]

/** With the same value. */
const same =
  (...codes: readonly number[]) =>
  (value: BinaryView) =>
    codes.flatMap(code => [...u16(code), ...value.bytes])

/** The length goes before the value. */
const sameLong = (code: number) => (value: BinaryView) => [
  ...u16(code),
  value.length,
  ...value.bytes,
]

/** For what nobody reads. */
const dropped = () => []

const border = (code: number) => (value: BinaryView) => [...u16(code), ...modernBorder(value, 0)]

/** The width is in three quarters of a point; today it is in eighths. Then come the colour and the distance from the text. */
function modernBorder(view: BinaryView, at: number): number[] {
  const bits = view.u16(at)
  const width = bits & 7
  // Widths of 6 and 7 stand for dotted and dashed lines, which have these numbers as kinds today.
  const kind = width > 5 ? width : (bits >> 3) & 3
  return [width > 5 ? 6 : width * 6, kind, (bits >> 6) & 31, (bits >> 11) & 31]
}

/** Cells had ten bytes each; their borders follow two bytes of flags. */
function modernCells(value: BinaryView): number[] {
  const count = value.u8(0)
  const edges = 1 + (count + 1) * 2
  const written = [...value.part(0, edges).bytes]
  for (let at = edges; at + 10 <= value.length; at += 10) {
    // Of the flags, only those of merged cells are the same today.
    written.push(...u16(value.u16(at) & 3), 0, 0)
    for (let side = 0; side < 4; side++) written.push(...modernBorder(value, at + 2 + side * 2))
  }
  return [...u16(rowCodes.cells), ...u16(written.length + 1), ...written]
}

function modernTableBorders(value: BinaryView): number[] {
  const written: number[] = []
  for (let side = 0; side < 6; side++) written.push(...modernBorder(value, side * 2))
  return [...u16(rowCodes.olderBorders), written.length, ...written]
}

/** The sign had one byte, in a font that has its signs in a range of their own today. */
function modernSymbol(value: BinaryView): number[] {
  return [...u16(characterCodes.symbol), ...u16(value.u16(0)), value.u8(2), 0xf0]
}

function modernPicturePlace(value: BinaryView): number[] {
  return value.length < 4 ? [] : [...u16(characterCodes.dataPlace), ...value.part(0, 4).bytes]
}

/** By code: the size of the value, and today's code where there is one. */
const sameValues: readonly (readonly [code: number, size: number, ...modern: number[]])[] = [
  [2, 2, paragraphCodes.style],
  [4, 1],
  [5, 1, paragraphCodes.paperAlignment],
  [6, 1],
  [7, 1, paragraphCodes.keepLines],
  [8, 1, paragraphCodes.keepNext],
  [9, 1, paragraphCodes.pageBreakBefore],
  [10, 1],
  [11, 1],
  [13, 1],
  [14, 1, paragraphCodes.noLineNumbers],
  [16, 2, paragraphCodes.paperRight],
  [17, 2, paragraphCodes.paperLeft],
  [18, 2],
  [19, 2, paragraphCodes.olderFirstLine],
  [20, 4, paragraphCodes.lineHeight],
  [21, 2, paragraphCodes.spaceBefore],
  [22, 2, paragraphCodes.spaceAfter],
  [24, 1, paragraphCodes.isInTable],
  [25, 1, paragraphCodes.endsRow],
  [26, 2, paragraphCodes.frameX],
  [27, 2, paragraphCodes.frameY],
  [28, 2, paragraphCodes.frameWidth],
  [29, 1, paragraphCodes.frameOrigin],
  [30, 2],
  [31, 2],
  [32, 2],
  [33, 2],
  [34, 2],
  [35, 2],
  [36, 2],
  [37, 1, paragraphCodes.frameWrap],
  [43, 2],
  [44, 1],
  [45, 2, paragraphCodes.frameHeight],
  [46, 2, paragraphCodes.dropCap],
  [47, 2, paragraphCodes.olderShading],
  [48, 2, paragraphCodes.frameGapDown],
  [49, 2, paragraphCodes.frameGapAcross],
  [50, 1],
  [51, 1, paragraphCodes.widowControl],
  [65, 1, characterCodes.deleted],
  [66, 1, characterCodes.inserted],
  [67, 1],
  [69, 2],
  [70, 4],
  [71, 1, characterCodes.isFormData],
  [72, 2],
  [73, 3],
  [75, 1],
  [80, 2, characterCodes.style],
  [83, 0],
  [85, 1, characterCodes.bold],
  [86, 1, characterCodes.italic],
  [87, 1, characterCodes.struck],
  [88, 1, characterCodes.outlined],
  [89, 1, characterCodes.shadowed],
  [90, 1, characterCodes.smallCapitals],
  [91, 1, characterCodes.capitals],
  [92, 1, characterCodes.hidden],
  [93, 2, characterCodes.latinFont, characterCodes.eastAsianFont, characterCodes.otherFont],
  [94, 1, characterCodes.underline],
  [95, 3],
  [96, 2, characterCodes.spacing],
  [97, 2],
  [98, 1, characterCodes.numberedColor],
  [99, 2, characterCodes.size],
  [100, 1],
  [101, 2, characterCodes.position],
  [102, 1],
  [104, 1, characterCodes.script],
  [107, 2, characterCodes.kernedFrom],
  [109, 2],
  [110, 2],
  [111, 2],
  [112, 2],
  [117, 1, characterCodes.isSign],
  [118, 1],
  [119, 1],
  [121, 2],
  [122, 2],
  [123, 2],
  [124, 2],
  [131, 1],
  [132, 1],
  [136, 3],
  [137, 3],
  [138, 1],
  [139, 1],
  [140, 2],
  [141, 2],
  [142, 1, sectionCodes.begin],
  [143, 1, sectionCodes.hasTitlePage],
  [144, 2, sectionCodes.columnCount],
  [145, 2],
  [146, 1],
  [147, 1, sectionCodes.numberFormat],
  [148, 2],
  [149, 2],
  [150, 1, sectionCodes.restartsNumbers],
  [151, 1],
  [152, 1, sectionCodes.lineNumberRestart],
  [153, 1, sectionCodes.headers],
  [154, 2, sectionCodes.lineNumbers],
  [155, 2],
  [156, 2, sectionCodes.headerDistance],
  [157, 2, sectionCodes.footerDistance],
  [158, 1],
  [159, 1, sectionCodes.verticalAlignment],
  [160, 2],
  [161, 2, sectionCodes.olderFirstNumber],
  [162, 1],
  [163, 2],
  [164, 2, sectionCodes.pageWidth],
  [165, 2, sectionCodes.pageHeight],
  [166, 2, sectionCodes.leftMargin],
  [167, 2, sectionCodes.rightMargin],
  [168, 2, sectionCodes.topMargin],
  [169, 2, sectionCodes.bottomMargin],
  [170, 2, sectionCodes.gutter],
  [171, 2],
  [182, 2, rowCodes.side],
  [183, 2],
  [184, 2, rowCodes.gap],
  [185, 1, rowCodes.olderKeepTogether],
  [186, 1, rowCodes.isHeading],
  [189, 2, rowCodes.height],
  [192, 4],
  [193, 5],
  [194, 4],
  [195, 2],
  [196, 4],
  [197, 2, rowCodes.merge],
  [198, 2],
  [199, 5],
  [200, 4],
]

const withLength = (write: OlderModifier['write']): OlderModifier => ({ size: undefined, write })

const olderModifiers: ReadonlyMap<number, OlderModifier> = new Map<number, OlderModifier>([
  ...sameValues.map(([code, size, ...modern]): [number, OlderModifier] => [
    code,
    { size, write: same(...modern) },
  ]),
  // Nobody reads these, but their lengths tell where the next modifier begins.
  ...[3, 12, 52, 77, 79, 81, 82, 103, 105, 106, 108, 120, 133, 188].map(
    (code): [number, OlderModifier] => [code, withLength(dropped)],
  ),
  [15, withLength(sameLong(paragraphCodes.tabs))],
  [23, withLength(sameLong(paragraphCodes.tabChange))],
  [38, { size: 2, write: border(paragraphCodes.olderTopBorder) }],
  [39, { size: 2, write: border(paragraphCodes.olderLeftBorder) }],
  [40, { size: 2, write: border(paragraphCodes.olderBottomBorder) }],
  [41, { size: 2, write: border(paragraphCodes.olderRightBorder) }],
  [42, { size: 2, write: border(paragraphCodes.olderBorderBetween) }],
  [68, withLength(modernPicturePlace)],
  [74, withLength(modernSymbol)],
  [187, { size: 12, write: modernTableBorders }],
  [tableDefinition, withLength(modernCells)],
  [191, withLength(sameLong(rowCodes.olderShading))],
])
