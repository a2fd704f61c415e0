import { plainFill } from '../../art/paint-elements.ts'
import { readRecords } from '../../art/records.ts'
import { readOptions } from '../../art/shape-options.ts'
import { BinaryView } from '../../container/binary-view.ts'
import { noFill, noLine } from '../../drawing/color/no-paint.ts'
import { solidFill } from '../../drawing/color/solid-fill.ts'
import { angleFromDegrees } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { colorOf, listColors, readColor } from '../colors.ts'
import { fontElement } from '../drawings/object-text.ts'
import type { WorkbookGlobals } from '../workbook-globals.ts'
import { type ChartRecord, ChartRecordType, findFirst } from './chart-records.ts'

const automaticFlag = 1

/** The colours that the program gives to series in turn begin with these numbers. */
const firstFill = 24
const firstLine = 32
const automaticCount = 8

export function automaticFill(index: number, globals: WorkbookGlobals): string {
  return colorOf(firstFill + (index % automaticCount), globals)
}

export function automaticLine(index: number, globals: WorkbookGlobals): string {
  return colorOf(firstLine + (index % automaticCount), globals)
}

const dashes = ['solid', 'dash', 'dot', 'dashDot', 'lgDashDotDot']
const unseenLine = 5
/** EMU by the weight of a line, which is -1 for a hairline */
const widths = [3175, 9525, 19_050, 28_575]

/** `a:ln`; `automatic` is the colour where the program chooses it. Without one, there is no line then. */
export function lineElement(record: ChartRecord | undefined, automatic?: string): XmlElement {
  const line = record?.open()
  const color = line && readColor(line)
  const pattern = line?.u16() ?? 0
  const weight = line?.i16() ?? 0
  const isAutomatic = !line || (line.u16() & automaticFlag) !== 0
  const shown = isAutomatic ? automatic : color
  if (!shown || (!isAutomatic && pattern === unseenLine)) {
    return noLine
  }
  return makeElement('a:ln', { w: widths[weight + 1] ?? widths[1] }, [
    solidFill(shown),
    makeElement('a:prstDash', { val: isAutomatic ? 'solid' : (dashes[pattern] ?? 'solid') }),
  ])
}

/** How an area is filled, by the records that say something of it. `automatic` is as for `lineElement`. */
export function areaElement(
  find: (type: number) => ChartRecord | undefined,
  globals: WorkbookGlobals,
  automatic?: string,
): XmlElement {
  const exact = find(ChartRecordType.exactFill)
  const area = find(ChartRecordType.area)?.open()
  const color = area && readColor(area)
  // the ground of the pattern
  area?.skip(4)
  const pattern = area?.u16() ?? 0
  const isAutomatic = !area || (area.u16() & automaticFlag) !== 0
  const shown = isAutomatic ? automatic : pattern > 0 ? color : undefined
  if (!shown) return noFill
  return (exact && readExactFill(exact, globals)) ?? solidFill(shown)
}

/** Newer programs store beside the nearest colour of the palette the very one, or a gradient. */
function readExactFill(record: ChartRecord, globals: WorkbookGlobals): XmlElement | undefined {
  const options = readOptions(readRecords(new BinaryView(record.open().rest())))
  const noPictures = { pictureId: () => undefined, pictureOf: () => undefined }
  return plainFill(options, { colors: listColors(globals), ...noPictures })
}

/** What the program chooses for a frame by itself. */
const usualFrame = { fill: 'ffffff', line: '000000' }
export const plotFrame: typeof usualFrame = { fill: 'c0c0c0', line: '808080' }

/** `c:spPr` of a frame, which has a line and an area. */
export function frameElement(
  frame: ChartRecord | undefined,
  globals: WorkbookGlobals,
  automatic = usualFrame,
): XmlElement {
  const find = (type: number) => findFirst(frame?.children, type)
  return makeElement('c:spPr', {}, [
    areaElement(find, globals, frame && automatic.fill),
    lineElement(find(ChartRecordType.line), frame && automatic.line),
  ])
}

/** `c:spPr` of what has a frame though the file says nothing of one. */
export const usualFrameElement = (): XmlElement =>
  makeElement('c:spPr', {}, [solidFill(usualFrame.fill), lineElement(undefined, usualFrame.line)])

/** What a text looks like, as `a:rPr` or `a:defRPr`. Undefined where the file says nothing of it. */
export function textLook(
  name: string,
  records: readonly ChartRecord[],
  color: string,
  globals: WorkbookGlobals,
): XmlElement | undefined {
  const index = findFirst(records, ChartRecordType.font)?.open().u16()
  const font = index === undefined ? undefined : globals.fonts[index]
  return font && fontElement(name, font, color)
}

/** `c:txPr` for a text that is turned by so many degrees, counterclockwise. */
export function textProperties(look: XmlElement | undefined, degrees = 0): XmlElement {
  const rot = degrees ? angleFromDegrees(-degrees) : undefined
  return makeElement('c:txPr', {}, [
    makeElement('a:bodyPr', { rot }),
    makeElement('a:p', {}, [makeElement('a:pPr', {}, [look])]),
  ])
}
