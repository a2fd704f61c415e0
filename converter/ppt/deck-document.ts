import { type ArtRecord, findRecord, readRecord, readRecords, recordType } from '../art/records.ts'
import { BinaryView, nothing } from '../container/binary-view.ts'
import type { DeckFile } from './deck-file.ts'
import { lostType, readInnerRecords, readIntactRecords } from './intact-records.ts'
import { laterRecords } from './later-records.ts'
import { deckRecord } from './record-types.ts'
import { hasWords, splitTexts } from './text/stored-text.ts'

/** A slide or master as the document lists it. */
export interface PageEntry {
  readonly id: number
  readonly partNumber: number
  /** the texts of its outline, by the numbers that its shapes have for them */
  readonly texts: ReadonlyMap<number, ArtRecord[]>
}

interface ListedPages {
  readonly pages: readonly PageEntry[]
  /** The texts behind damaged places, by the number of the page that follows: they belong to the one before it. */
  readonly lostTexts: ReadonlyMap<number | undefined, ArtRecord[][]>
  readonly isWhole: boolean
}

interface TextNumbering {
  /** the number of the text on its page */
  readonly text: number
  readonly record: ArtRecord
}

/** Which list of pages a record is, by its instance */
const lists = { slides: 0, masters: 1 } as const
/** in the document's head */
const headOffset = { width: 0, height: 4, firstNumber: 32, leavesTitlesBare: 37 } as const
/** What most presentations say there, for those that have lost it: slides of 10 × 7.5 inches, from number 1 on */
const usualHead = new BinaryView(new Uint8Array(40))
const usualHeadView = new DataView(usualHead.bytes.buffer)
usualHeadView.setInt32(headOffset.width, 5760, true)
usualHeadView.setInt32(headOffset.height, 4320, true)
usualHeadView.setUint16(headOffset.firstNumber, 1, true)

/** in the entry of a slide or master */
const entryOffset = { part: 0, id: 12 } as const
/** bytes; what is shorter in a damaged file names no page */
const entrySize = 16

/** Slides have lower ids than masters. */
const firstMasterId = 0x8000_0000

/** Whether a page that no list names is a slide. Masters for titles are stored like one, and a page without its head may be anything. */
function isSurelySlide({ content }: ArtRecord): boolean {
  const head = readRecord(content, 0)
  if (head?.type !== deckRecord.pageHead || head.content.length < 4) return false
  return head.content.u32(0) !== titleMasterLayout
}

const titleMasterLayout = 2

/** What the document says of all slides. */
export class DeckDocument {
  readonly records: readonly ArtRecord[]
  /** Lengths are in 576 to the inch. */
  readonly width: number
  readonly height: number
  /** the number that the first slide shows */
  readonly firstNumber: number
  /** Slides with the layout of a title show no date, footer and number. */
  readonly leavesTitlesBare: boolean
  /** the fonts and usual formats of all texts */
  readonly environment: readonly ArtRecord[]
  /** by the number that texts have for them; damaged files may leave gaps */
  readonly fonts: readonly string[]
  readonly slides: readonly PageEntry[]
  readonly masters: readonly PageEntry[]
  /** in the order of their numbers, from 1 */
  readonly pictures: readonly ArtRecord[]

  constructor(file: DeckFile) {
    this.records = readIntactRecords(file.document.content)
    const isDamaged = this.records.some(({ type }) => type === lostType)
    const stored = findRecord(this.records, deckRecord.documentHead)?.content
    if (!stored && !isDamaged) throw new Error('The presentation says nothing of its slides.')
    const head = stored ?? usualHead
    this.width = head.i32(headOffset.width)
    this.height = head.i32(headOffset.height)
    this.firstNumber = head.u16(headOffset.firstNumber)
    this.leavesTitlesBare = head.u8(headOffset.leavesTitlesBare) !== 0
    this.environment = readInnerRecords(this.records, deckRecord.environment)
    this.fonts = readFonts(this.environment)
    this.masters = this.#listMasters(file)
    const listed = this.#listPages(lists.slides)
    const { pages, isWhole } = listed
    const isFound = ({ partNumber }: PageEntry) => file.part(partNumber)?.type === deckRecord.slide
    const isComplete = !file.isSavedOnce || (isWhole && pages.every(isFound))
    const slides = isComplete ? pages : this.#addLost(listed, file)
    this.#addNumberings([...this.masters, ...slides])
    // Those behind the end of a file that is cut off have no place, but their texts may stand here.
    this.slides = slides.filter(
      ({ partNumber, texts }) =>
        file.part(partNumber) || (file.isDamaged && [...texts.values()].some(hasWords)),
    )
    const drawings = readInnerRecords(this.records, deckRecord.sharedDrawing)
    const shared = readInnerRecords(drawings, recordType.allDrawings)
    this.pictures = listPictures(findRecord(shared, recordType.pictures)?.content ?? nothing)
  }

  #listMasters(file: DeckFile): readonly PageEntry[] {
    const { pages } = this.#listPages(lists.masters)
    if (pages.length > 0) return pages
    // A single one is that of all slides, whatever its id was.
    const [partNumber, ...others] = file.pagesOf(deckRecord.master)
    const isKnown = partNumber !== undefined && others.length === 0
    return isKnown ? [{ id: 0, partNumber, texts: new Map() }] : []
  }

  /** A file that was saved once has its slides in the order of their list. */
  #addLost({ pages, lostTexts }: ListedPages, file: DeckFile): readonly PageEntry[] {
    const masters = new Set(this.masters.map(({ partNumber }) => partNumber))
    const known = new Map(pages.map(entry => [entry.partNumber, entry]))
    const shown = file
      .pagesOf(deckRecord.slide)
      .filter(
        partNumber =>
          known.has(partNumber) ||
          (!masters.has(partNumber) && isSurelySlide(file.part(partNumber)!)),
      )
    // Nothing is to be added where only a slide itself is lost.
    const all = shown.every(partNumber => known.has(partNumber))
      ? pages
      : shown.map(
          partNumber => known.get(partNumber) ?? { id: -partNumber, partNumber, texts: new Map() },
        )
    return all.map((entry, index) => {
      const texts = new Map(entry.texts)
      for (const text of lostTexts.get(all[index + 1]?.partNumber) ?? []) {
        const number = text[0]!.instance
        if (!texts.has(number)) texts.set(number, text)
      }
      return { ...entry, texts }
    })
  }

  #listPages(list: number): ListedPages {
    const pages: { id: number; partNumber: number; records: ArtRecord[] }[] = []
    const lostTexts = new Map<number | undefined, ArtRecord[][]>()
    const at = this.records.findIndex(
      ({ type, instance }) => type === deckRecord.slideList && instance === list,
    )
    // Damage to its head may have made it shorter.
    let isWhole = at !== -1 && this.records[at + 1]?.type !== lostType
    let open: ArtRecord[] = []
    let isLost = false
    const close = (next?: number) => {
      if (isLost) lostTexts.set(next, splitTexts(open))
      isLost = false
      open = []
    }
    for (const record of readInnerRecords(this.records, deckRecord.slideList, list)) {
      const { type, content } = record
      if (type === lostType) {
        isWhole = false
        isLost = true
        open = []
      } else if (type === deckRecord.slideEntry && content.length >= entrySize) {
        const id = content.u32(entryOffset.id)
        const partNumber = content.u32(entryOffset.part)
        // Behind a damaged place, the entries of the other list may follow.
        if (at === -1 && id >= firstMasterId !== (list === lists.masters)) continue
        close(partNumber)
        pages.push({ id, partNumber, records: open })
      } else open.push(record)
    }
    close()
    const entries = pages.map(({ id, partNumber, records }) => ({
      id,
      partNumber,
      texts: new Map(splitTexts(records).entries()),
    }))
    return { pages: entries, lostTexts, isWhole }
  }

  #addNumberings(pages: readonly PageEntry[]): void {
    const numberings = this.#readNumberings()
    for (const { id, texts } of pages) {
      for (const { text, record } of numberings.get(id) ?? []) texts.get(text)?.push(record)
    }
  }

  /** By page: what a later version added to its texts stands apart from them. */
  #readNumberings(): Map<number, TextNumbering[]> {
    const found = new Map<number, TextNumbering[]>()
    const list = findRecord(
      laterRecords(readInnerRecords(this.records, deckRecord.settings)),
      deckRecord.outlineNumberings,
    )
    let ofText: TextNumbering[] = []
    let text = 0
    for (const record of list ? readRecords(list.content) : []) {
      if (record.type === deckRecord.outlineNumberingsHead) {
        // Nobody knows whose numbers follow.
        if (record.content.length < 4) break
        const page = record.content.u32(0)
        ofText = found.get(page) ?? []
        found.set(page, ofText)
        text = record.instance
      } else if (record.type === deckRecord.numbering) ofText.push({ text, record })
    }
    return found
  }
}

/** bytes of a picture's entry with its head */
const pictureSize = 44

/** Lost ones keep their numbers. */
function listPictures(list: BinaryView): ArtRecord[] {
  return readIntactRecords(list).flatMap(record =>
    record.type === lostType
      ? new Array<ArtRecord>(Math.round(record.content.length / pictureSize)).fill(record)
      : record,
  )
}

/** letters of a font's name, with those that fill it up */
const nameLength = 32

function readFonts(environment: readonly ArtRecord[]): string[] {
  const fonts: string[] = []
  const list = findRecord(environment, deckRecord.fonts)
  for (const { type, instance, content } of list ? readRecords(list.content) : []) {
    if (type !== deckRecord.font || content.length < nameLength * 2) continue
    fonts[instance] = content.text(0, nameLength).split('\0')[0] ?? ''
  }
  return fonts
}
