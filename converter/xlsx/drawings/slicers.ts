import type { OfficePackage } from '../../container/office-package.ts'
import type { Box } from '../../drawing/figure.ts'
import { readInteger, readPx } from '../../drawing/read-values.ts'
import { emuFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import {
  childElement,
  childrenNamed,
  descendant,
  elements,
  type XmlElement,
} from '../../xml/xml-element.ts'
import { readArea } from '../area.ts'
import { readItems } from '../pivots/pivot-cache.ts'
import { readWorkbook } from '../read-workbook.ts'
import type { CellsOfSheets } from './fill-caches.ts'

/** What people filter tables with: its name, and the entries that they choose from. */
interface Slicer {
  readonly caption: string
  readonly entries: readonly SlicerEntry[]
  readonly columns: number
  /** px */
  readonly rowHeight: number
}

interface SlicerEntry {
  readonly text: string
  readonly isChosen: boolean
}

export interface SlicerSource {
  readonly package: OfficePackage
  readonly sheetPart: string
  readonly cells: CellsOfSheets
}

/** The slicer, or timeline, that a drawing shows in newer programs, and which others replace by words. */
export function findSlicer(content: XmlElement): string | undefined {
  const [choice] = content.name === 'mc:AlternateContent' ? elements(content) : []
  const [frame] = choice ? elements(choice) : []
  const data = descendant(frame, 'a:graphic', 'a:graphicData')
  const slicer = data && elements(data).find(({ name }) => /:(?:time)?slicer$/i.test(name))
  return slicer?.attributes.name
}

/** px */
const headHeight = 30
const edge = 6
const gap = 2
const usualRowHeight = '241300'
const mostColumns = 50

/** The slicers of a sheet. There may be hundreds, so what describes them is read once. */
export class SheetSlicers {
  readonly #source: SlicerSource
  readonly #parts = new Map<string, readonly XmlElement[]>()
  /** by the name of their cache */
  readonly #entries = new Map<string | undefined, readonly SlicerEntry[]>()

  constructor(source: SlicerSource) {
    this.#source = source
  }

  /** The shapes of a slicer that fills `frame`, as elements of a drawing. */
  makeShapes(name: string, frame: Box): XmlElement[] {
    const { caption, entries, columns, rowHeight } = this.#readSlicer(name)
    const width = (frame.width - 2 * edge) / columns
    const rows = Math.max(0, Math.floor((frame.height - headHeight) / (rowHeight + gap)))
    const whole = { left: 0, top: 0, width: frame.width, height: frame.height }
    return [
      makeBox(whole, 'bg1'),
      makeBox({ ...whole, height: headHeight }, undefined, caption, true),
      ...entries.slice(0, rows * columns).map(({ text, isChosen }, at) => {
        const place = {
          left: edge + (at % columns) * width,
          top: headHeight + Math.floor(at / columns) * (rowHeight + gap),
          width: width - gap,
          height: rowHeight,
        }
        return makeBox(place, isChosen ? 'accent1' : 'bg1', text)
      }),
    ]
  }

  #readSlicer(name: string): Slicer {
    const listed = this.#partsOf(this.#source.sheetPart, 'slicer').flatMap(elements)
    const attributes = listed.find(one => one.attributes.name === name)?.attributes
    return {
      caption: attributes?.caption ?? name,
      entries: this.#entriesOf(attributes?.cache),
      columns: Math.min(mostColumns, Math.max(1, readInteger(attributes?.columnCount ?? '1'))),
      rowHeight: Math.max(10, readPx(attributes?.rowHeight ?? usualRowHeight)),
    }
  }

  #partsOf(part: string, type: string): readonly XmlElement[] {
    const key = `${type} ${part}`
    const parts = this.#parts.get(key) ?? readParts(this.#source.package, part, type)
    this.#parts.set(key, parts)
    return parts
  }

  #entriesOf(name: string | undefined): readonly SlicerEntry[] {
    const known = this.#entries.get(name)
    if (known) return known
    const { mainPart } = this.#source.package
    const cache = this.#partsOf(mainPart, 'slicerCache').find(one => one.attributes.name === name)
    const entries = cache ? this.#readEntries(cache).slice(0, mostEntries) : []
    this.#entries.set(name, entries)
    return entries
  }

  #readEntries(cache: XmlElement): SlicerEntry[] {
    const items = descendant(cache, 'x14:data', 'x14:tabular', 'x14:items')
    if (!items) return readTableEntries(cache, this.#source)
    const field = this.#partsOf(this.#source.package.mainPart, 'pivotCacheDefinition')
      .flatMap(one => childrenNamed(childElement(one, 's:cacheFields'), 's:cacheField'))
      .find(one => one.attributes.name === cache.attributes.sourceName)
    const values = readItems(childElement(field, 's:sharedItems'))
    return elements(items).flatMap(({ attributes }) => {
      const value = values[readInteger(attributes.x)]?.value
      return value === undefined
        ? []
        : { text: String(value ?? '(blank)'), isChosen: attributes.s === '1' }
    })
  }
}

const readParts = (file: OfficePackage, part: string, type: string): XmlElement[] =>
  [...file.relationshipsOf(part).values()].flatMap(one =>
    one.type === type && !one.external ? (file.readXml(one.target) ?? []) : [],
  )

/** Those of a table are the different values of its column. */
function readTableEntries(
  cache: XmlElement,
  { package: file, cells }: SlicerSource,
): SlicerEntry[] {
  const [extension] = childrenNamed(childElement(cache, 'x14:extLst'), 's:ext')
  const column = childElement(extension, 'x15:tableSlicerCache')?.attributes
  const workbook = column && file.readXml(file.mainPart)
  for (const { part, name } of workbook ? readWorkbook(file, workbook).sheets : []) {
    const table = readParts(file, part, 'table').find(one => one.attributes.id === column!.tableId)
    const area = readArea(table?.attributes.ref)
    const rows = cells.get(name)
    if (!table || !area || !rows) continue
    const columns = childrenNamed(childElement(table, 's:tableColumns'), 's:tableColumn')
    const at = area.left + columns.findIndex(one => one.attributes.id === column!.column)
    const texts = new Set<string>()
    for (let row = area.top + 1; row <= area.bottom && texts.size < mostEntries; row++) {
      const value = rows[row]?.[at]?.v
      if (typeof value === 'string' || typeof value === 'number') texts.add(String(value))
    }
    return [...texts].sort().map(text => ({ text, isChosen: true }))
  }
  return []
}

/** No drawing has room for more. */
const mostEntries = 500
/** px; of a longer text the end can't be seen */
const narrowLetter = 3

type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

function makeBox(place: Place, color?: string, text = '', isBold = false): XmlElement {
  const paint = (name: string, tint?: number) =>
    makeElement('a:solidFill', {}, [
      makeElement('a:schemeClr', { val: name }, [
        tint === undefined ? undefined : makeElement('a:tint', { val: tint }),
      ]),
    ])
  return makeElement('xdr:sp', {}, [
    makeElement('xdr:spPr', {}, [
      makeElement('a:xfrm', {}, [
        makeElement('a:off', { x: emuFromPx(place.left), y: emuFromPx(place.top) }),
        makeElement('a:ext', { cx: emuFromPx(place.width), cy: emuFromPx(place.height) }),
      ]),
      makeElement('a:prstGeom', { prst: 'rect' }),
      color ? paint(color, color === 'accent1' ? 40_000 : undefined) : makeElement('a:noFill'),
      makeElement('a:ln', { w: 9525 }, [color ? paint('tx1', 30_000) : makeElement('a:noFill')]),
    ]),
    makeElement('xdr:txBody', {}, [
      makeElement('a:bodyPr', { anchor: 'ctr', lIns: 57_150, rIns: 57_150, tIns: 0, bIns: 0 }),
      makeElement('a:p', {}, [
        makeElement('a:r', {}, [
          makeElement('a:rPr', { sz: 1100, b: isBold ? 1 : 0 }, [paint('tx1')]),
          makeElement('a:t', {}, [text.slice(0, Math.ceil(place.width / narrowLetter))]),
        ]),
      ]),
    ]),
  ])
}
