import { type ArtRecord, findRecord, readRecords, recordType } from '../art/records.ts'
import { lostType, readInnerRecords, readIntactRecords } from './intact-records.ts'
import { hasRoom, isDocument, isPage, type Save, type StoredPart } from './lost-parts.ts'
import { readPlaces } from './places-table.ts'
import { deckRecord } from './record-types.ts'

/** that programs give to the part with the whole document */
export const documentNumber = 1

interface PlacedParts {
  readonly places: readonly (readonly [number: number, at: number])[]
  readonly isWhole: boolean
  /** the numbers of pages that the save may have had where it is damaged */
  readonly unsure: readonly number[]
}

/**
 * Where the parts of a damaged file are, by their numbers. Takes save after save, from the oldest on. A page that may have been
 * saved again where the file is damaged has no place: nobody is to see an older state of it.
 */
export class LostPlaces {
  readonly places = new Map<number, number>()
  /** the numbers of all parts so far */
  readonly #known = new Set<number>()
  /** the numbers of pages by those of their drawings, which a page keeps whenever it is saved */
  readonly #ofDrawings = new Map<number, number>()

  add(save: Save): void {
    const listed = save.table ? [...readPlaces(save.table)] : []
    const named = new Set(listed.map(([, at]) => at))
    const isNamed = (part: StoredPart) => named.has(part.at) || !(isPage(part) || isDocument(part))
    const drawings = new Map(save.parts.filter(isPage).map(page => [page.at, drawingOf(page)]))
    const placed = this.#placeParts(save, drawings)
    let found: PlacedParts['places'] = listed
    // Where its order tells all, that counts: a damaged table may have all places at wrong numbers.
    if (placed?.isWhole || !save.parts.every(isNamed)) {
      if (!placed) this.places.clear()
      for (const number of placed?.unsure ?? []) this.places.delete(number)
      // Behind a damaged place, only the table still tells which pages are there.
      found = placed?.isWhole ? placed.places : [...(placed?.places ?? []), ...listed]
    }
    for (const [number, at] of found) {
      this.places.set(number, at)
      this.#known.add(number)
      const drawing = drawings.get(at)
      if (drawing !== undefined) this.#ofDrawings.set(drawing, number)
    }
  }

  /**
   * Even without its table, a save has its masters and slides in the order of the document's lists. Their drawings tell which ones
   * were there before, and the others are new. Undefined where there are more of them than numbers,
   * or these are damaged.
   */
  #placeParts(
    { parts, isCutOff }: Save,
    drawings: ReadonlyMap<number, number | undefined>,
  ): PlacedParts | undefined {
    const [document, ...others] = parts.filter(isDocument)
    if (!document || others.length > 0) return undefined
    const isFirst = this.#known.size === 0
    // What is lost may have held a newer save, with any of the pages.
    const isSaveLost = parts.some(
      ({ record }) =>
        record.type === lostType && record.content.length > document.record.content.length,
    )
    if (isSaveLost && !isFirst) return undefined
    // Where nothing else is left, the first slides may still stand in a list that is cut off.
    const isAlone = isFirst && isCutOff && parts.length === 1
    const listed = listPages(document) ?? (isAlone ? [] : undefined)
    if (!listed) return undefined
    const positions = new Map(listed.map((number, index) => [number, index]))
    const added = listed.filter(number => !this.#known.has(number)).reverse()
    const places: [number, number][] = [[documentNumber, document.at]]
    let isWhole = !isCutOff
    /** in the lists, behind the last page so far */
    let next = 0
    for (const part of parts) {
      const drawing = drawings.get(part.at)
      if (hasRoom(part, parts.length) || (isPage(part) && drawing === undefined && !isFirst)) {
        isWhole = false
        break
      }
      if (!isPage(part)) continue
      const former = this.#ofDrawings.get(drawing ?? -1)
      const number = former !== undefined && positions.has(former) ? former : added.pop()
      if (number === undefined) return undefined
      places.push([number, part.at])
      next = positions.get(number)! + 1
    }
    isWhole &&= added.length === 0
    return { places, isWhole, unsure: isWhole ? [] : listed.slice(next) }
  }
}

/** The numbers of masters and slides in their order. Undefined where the lists are damaged. */
function listPages({ record }: StoredPart): number[] | undefined {
  const records = readIntactRecords(record.content)
  const numbers: number[] = []
  for (const instance of [1, 0]) {
    for (const { type, content } of readInnerRecords(records, deckRecord.slideList, instance)) {
      if (type === lostType) return undefined
      if (type === deckRecord.slideEntry && content.length >= 4) numbers.push(content.u32(0))
    }
  }
  return numbers
}

const drawingPath = [deckRecord.drawing, recordType.drawing, recordType.drawingHead]

function drawingOf({ record }: StoredPart): number | undefined {
  // Leads there even in a page that is cut off behind it
  const head = drawingPath.reduce<ArtRecord | undefined>(
    (outer, type) => outer && findRecord(readRecords(outer.content), type),
    record,
  )
  if (head) return head.instance
  const drawing = readInnerRecords(readIntactRecords(record.content), deckRecord.drawing)
  const drawn = readInnerRecords(drawing, recordType.drawing)
  return findRecord(drawn, recordType.drawingHead)?.instance
}
