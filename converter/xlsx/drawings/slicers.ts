import { once } from 'es-toolkit'
import { startOfText } from '#common/text/code-points.ts'
import { noFill } from '../../drawing/color/no-paint.ts'
import type { Box } from '../../drawing/figure.ts'
import { readFlag, readInteger, readPx } from '../../drawing/read-values.ts'
import { emuFromPx } from '../../drawing/units.ts'
import { makeElement } from '../../xml/make-element.ts'
import { elements, type XmlElement } from '../../xml/xml-element.ts'
import { findNewerFrame } from './newer-frame.ts'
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

/** px, to tell how many letters of a text can be seen at most */
const narrowLetter = 3

const inOneLine = { wrap: 'none', horzOverflow: 'clip', vertOverflow: 'clip' }
/** px between the sides of a box and its text */
const inset = 6
/** 1/100 pt */
const letterSize = 1100

interface Paint {
  /** a colour of the theme */
  readonly color: string
  /** 1/100000 of the colour; the rest is white */
  readonly tint?: number
}

const plainPaint: Paint = { color: 'bg1' }
const chosenPaint: Paint = { color: 'accent1', tint: 40_000 }
const linePaint: Paint = { color: 'tx1', tint: 30_000 }
const letterPaint: Paint = { color: 'tx1' }

type Place = Pick<Box, 'left' | 'top' | 'width' | 'height'>

interface BoxContent {
  /** Without it, the box has no line either. */
  readonly paint?: Paint
  readonly text?: string
  readonly isBold?: boolean
}

const makeFill = ({ color, tint }: Paint): XmlElement =>
  makeElement('a:solidFill', {}, [
    makeElement('a:schemeClr', { val: color }, [
      tint === undefined ? undefined : makeElement('a:tint', { val: tint }),
    ]),
  ])

function makeBox(place: Place, { paint, text = '', isBold = false }: BoxContent): XmlElement {
  return makeElement('xdr:sp', {}, [
    makeElement('xdr:spPr', {}, [
      makeElement('a:xfrm', {}, [
        makeElement('a:off', { x: emuFromPx(place.left), y: emuFromPx(place.top) }),
        makeElement('a:ext', { cx: emuFromPx(place.width), cy: emuFromPx(place.height) }),
      ]),
      makeElement('a:prstGeom', { prst: 'rect' }),
      paint ? makeFill(paint) : noFill,
      makeElement('a:ln', { w: emuFromPx(1) }, [paint ? makeFill(linePaint) : noFill]),
    ]),
    makeElement('xdr:txBody', {}, [
      makeElement('a:bodyPr', {
        ...inOneLine,
        anchor: 'ctr',
        lIns: emuFromPx(inset),
        rIns: emuFromPx(inset),
        tIns: 0,
        bIns: 0,
      }),
      makeElement('a:p', {}, [
        makeElement('a:r', {}, [
          makeElement('a:rPr', { sz: letterSize, b: isBold ? 1 : 0 }, [makeFill(letterPaint)]),
          makeElement('a:t', {}, [startOfText(text, Math.ceil(place.width / narrowLetter))]),
        ]),
      ]),
    ]),
  ])
}
