import { type ArtRecord, findRecord, readRecords, recordType } from '../art/records.ts'
import { nothing } from '../container/binary-view.ts'
import type { DeckFile } from './deck-file.ts'
import { laterRecords } from './later-records.ts'
import { deckRecord } from './record-types.ts'
import { splitTexts } from './text/stored-text.ts'

/** A slide or master as the document lists it. */
export interface PageEntry {
  readonly id: number
  readonly partNumber: number
  /** the texts of its outline, which its shapes refer to by number */
  readonly texts: readonly (readonly ArtRecord[])[]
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

/** in the entry of a slide or master */
const entryOffset = { part: 0, id: 12 } as const
/** bytes; what is shorter in a damaged file names no page */
const entrySize = 16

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

  constructor({ document }: DeckFile) {
    this.records = readRecords(document.content)
    const head = findRecord(this.records, deckRecord.documentHead)?.content
    if (!head) throw new Error('The presentation says nothing of its slides.')
    this.width = head.i32(headOffset.width)
    this.height = head.i32(headOffset.height)
    this.firstNumber = head.u16(headOffset.firstNumber)
    this.leavesTitlesBare = head.u8(headOffset.leavesTitlesBare) !== 0
    this.environment = this.#inner(deckRecord.environment)
    this.fonts = readFonts(this.environment)
    this.slides = this.#listPages(lists.slides)
    this.masters = this.#listPages(lists.masters)
    const shared = readRecords(
      findRecord(this.#inner(deckRecord.sharedDrawing), recordType.allDrawings)?.content ?? nothing,
    )
    const pictures = findRecord(shared, recordType.pictures)
    this.pictures = pictures ? readRecords(pictures.content) : []
  }

  #inner(type: number, instance?: number): ArtRecord[] {
    const record = findRecord(this.records, type, instance)
    return record ? readRecords(record.content) : []
  }

  #listPages(list: number): PageEntry[] {
    const pages: { id: number; partNumber: number; records: ArtRecord[] }[] = []
    for (const record of this.#inner(deckRecord.slideList, list)) {
      const { type, content } = record
      if (type === deckRecord.slideEntry && content.length >= entrySize) {
        pages.push({
          id: content.u32(entryOffset.id),
          partNumber: content.u32(entryOffset.part),
          records: [],
        })
      } else pages.at(-1)?.records.push(record)
    }
    const numberings = this.#readNumberings()
    return pages.map(({ id, partNumber, records }) => {
      const texts = splitTexts(records)
      for (const { text, record } of numberings.get(id) ?? []) texts[text]?.push(record)
      return { id, partNumber, texts }
    })
  }

  /** By page: what a later version added to its texts stands apart from them. */
  #readNumberings(): Map<number, TextNumbering[]> {
    const found = new Map<number, TextNumbering[]>()
    const list = findRecord(
      laterRecords(this.#inner(deckRecord.settings)),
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
