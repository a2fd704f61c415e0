import { once } from 'es-toolkit'
import type { Box } from '../../drawing/figure.ts'
import { readFlag, readInteger, readPx } from '../../drawing/read-values.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { findNewerFrame } from './newer-frame.ts'
import { chosenPaint, makeBox, plainPaint } from './slicer-box.ts'
import {
  mostEntries,
  readAllTables,
  readParts,
  readSlicerEntries,
  type SlicedData,
  type SlicerEntry,
  type SlicerSource,
} from './slicer-entries.ts'

/** What people filter tables with: its name, and the entries that they choose from. */
interface Slicer {
  /** Undefined where it isn't shown. */
  readonly caption: string | undefined
  /** from the first one in view on */
  readonly entries: readonly SlicerEntry[]
  readonly columns: number
  /** px */
  readonly rowHeight: number
}

/** The name of the slicer, or timeline, that a drawing shows in newer programs. */
export function findSlicer(content: XmlElement): string | undefined {
  const shown = findNewerFrame(content)?.shown
  return shown?.find(({ name }) => /:(?:time)?slicer$/i.test(name))?.attributes.name
}

/** px */
const headHeight = 30
const edge = 6
const gap = 2
const leastRowHeight = 10
/** EMU, as files write it */
const usualRowHeight = '241300'

/** The slicers of a sheet. There may be hundreds, so what describes them is read once. */
export class SheetSlicers {
  readonly #source: SlicerSource
  readonly #parts = new Map<string, readonly XmlElement[]>()
  /** by the name of their cache */
  readonly #entries = new Map<string | undefined, readonly SlicerEntry[]>()

  readonly #sliced: SlicedData

  constructor(source: SlicerSource) {
    this.#source = source
    const file = source.package
    this.#sliced = {
      listPivotCaches: () => this.#partsOf(file.mainPart, 'pivotCacheDefinition'),
      listTables: once(() => readAllTables(file)),
    }
  }

  /** The shapes of a slicer that fills `frame`, as elements of a drawing. */
  makeShapes(name: string, frame: Box): XmlElement[] {
    const { caption, entries, columns, rowHeight } = this.#readSlicer(name)
    const width = (frame.width - 2 * edge) / columns
    const top = caption === undefined ? edge : headHeight
    const rows = Math.max(0, Math.floor((frame.height - top) / (rowHeight + gap)))
    const whole = { left: 0, top: 0, width: frame.width, height: frame.height }
    return [
      makeBox(whole, { paint: plainPaint }),
      ...(caption
        ? [makeBox({ ...whole, height: headHeight }, { text: caption, isBold: true })]
        : []),
      ...entries.slice(0, Math.min(rows * columns, mostEntries)).map(({ text, isChosen }, at) => {
        const place = {
          left: edge + (at % columns) * width,
          top: top + Math.floor(at / columns) * (rowHeight + gap),
          width: Math.max(0, width - gap),
          height: rowHeight,
        }
        return makeBox(place, { paint: isChosen ? chosenPaint : plainPaint, text })
      }),
    ]
  }

  #readSlicer(name: string): Slicer {
    const listed = this.#partsOf(this.#source.sheetPart, 'slicer').flatMap(elements)
    const attributes = listed.find(one => one.attributes.name === name)?.attributes
    const first = readInteger(attributes?.startItem)
    return {
      caption: readFlag(attributes?.showCaption ?? '1') ? (attributes?.caption ?? name) : undefined,
      entries: this.#entriesOf(attributes?.cache).filter(({ at }) => at >= first),
      columns: Math.max(1, readInteger(attributes?.columnCount ?? '1')),
      rowHeight: Math.max(leastRowHeight, readPx(attributes?.rowHeight ?? usualRowHeight)),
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
    const entries = cache ? readSlicerEntries(cache, this.#sliced, this.#source) : []
    this.#entries.set(name, entries)
    return entries
  }
}
