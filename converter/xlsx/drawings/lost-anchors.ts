/*
 * Gives charts and pictures a place again when the drawing that should anchor them is cut short or
 * can't be read. The links of the drawing are compared with all attribute values left in its XML,
 * and a link to an existing chart or image that none of them mentions counts as lost. Anchors made
 * for these are appended to those that survived, so callers get an ordinary drawing root either
 * way.
 */
import { pictureSize } from '#common/pictures/picture-size.ts'
import type { SheetSnapshot } from '#sheet/model/workbook/snapshot.ts'
import { SheetConstants } from '#sheet/shared/constants.ts'
import type { OfficePackage } from '../../container/office-package.ts'
import { emuFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { wholeStart } from '../../xml/whole-start.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'

/** px. Programs make charts as large. */
const usualSize = { width: 480, height: 288 }

/**
 * The root of a sheet's drawing. Where damage has taken some of its anchors, the charts and pictures that only its links still
 * know stand beside the cells, one below the other.
 */
export function readAnchors(
  file: OfficePackage,
  part: string,
  sheet: SheetSnapshot,
): XmlElement | undefined {
  const root = file.readXml(part)
  const named = new Set<string>()
  if (root) addValues(root, named)
  const lost = [...file.relationshipsOf(part)].filter(
    ([id, { type, target, external }]) =>
      !external && (type === 'chart' || type === 'image') && !named.has(id) && file.has(target),
  )
  // An unused link alone proves nothing, so a readable drawing must also be incomplete before
  // anything is added. Without a root all links found above are restored.
  if (lost.length === 0 || (root && isWhole(file, part))) return root
  // Columns count from zero: with three in use this is 4, which leaves column 3 empty as a gap.
  const col = countUsedCols(sheet) + 1
  let row = 1
  const anchors = lost.map(([id, { type, target }]) => {
    const isChart = type === 'chart'
    const size = isChart ? usualSize : fitPicture(file.readBytes(target))
    const anchor = anchorAt(row, col, size, isChart ? chartFrame(id) : picture(id))
    // Rounded up to full rows, plus an empty one, so that the next anchor can't overlap this one.
    row += Math.ceil(size.height / SheetConstants.ROW_HEIGHT) + 1
    return anchor
  })
  return makeElement('xdr:wsDr', {}, [...(root ? elements(root) : []), ...anchors])
}

/** The values of all attributes, ids among them. */
function addValues(element: XmlElement, values: Set<string>): void {
  for (const name in element.attributes) values.add(element.attributes[name]!)
  for (const child of elements(element)) addValues(child, values)
}

/**
 * Compares by identity, not content: the part is whole only if `wholeStart` hands back the very
 * same array.
 */
function isWhole(file: OfficePackage, part: string): boolean {
  const bytes = file.readBytes(part)
  return !bytes || wholeStart(bytes, false) === bytes
}

function countUsedCols({ cells }: SheetSnapshot): number {
  let count = 0
  for (const row of Object.values(cells ?? {})) {
    for (const col of Object.keys(row ?? {})) count = Math.max(count, Number(col) + 1)
  }
  return count
}

/**
 * Shrinks to fit the usual size in both directions but never enlarges: 960 × 288 px is scaled by
 * 0.5 to 480 × 144. A picture whose size can't be read gets the usual one.
 */
function fitPicture(bytes: Uint8Array | undefined): typeof usualSize {
  const { width, height } = (bytes && pictureSize(bytes)) ?? usualSize
  const scale = Math.min(1, usualSize.width / width, usualSize.height / height)
  return { width: width * scale, height: height * scale }
}

function anchorAt(
  row: number,
  col: number,
  { width, height }: typeof usualSize,
  content: XmlElement,
): XmlElement {
  // The entries keep the order written here, which is the one the format prescribes for these
  // children.
  const from = Object.entries({ col, colOff: 0, row, rowOff: 0 }).map(([name, value]) =>
    makeElement(`xdr:${name}`, {}, [String(value)]),
  )
  const size = { cx: emuFromPx(width), cy: emuFromPx(height) }
  return makeElement('xdr:oneCellAnchor', {}, [
    makeElement('xdr:from', {}, from),
    makeElement('xdr:ext', size),
    content,
  ])
}

function chartFrame(id: string): XmlElement {
  const data = makeElement('a:graphicData', {}, [makeElement('c:chart', { 'r:id': id })])
  return makeElement('xdr:graphicFrame', {}, [makeElement('a:graphic', {}, [data])])
}

function picture(id: string): XmlElement {
  const fill = [
    makeElement('a:blip', { 'r:embed': id }),
    makeElement('a:stretch', {}, [makeElement('a:fillRect')]),
  ]
  return makeElement('xdr:pic', {}, [
    makeElement('xdr:blipFill', {}, fill),
    makeElement('xdr:spPr', {}, [makeElement('a:prstGeom', { prst: 'rect' })]),
  ])
}
