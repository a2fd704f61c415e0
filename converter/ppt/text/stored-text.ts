import { type ArtRecord, findRecord, readRecords } from '../../art/records.ts'
import { attempt } from '../../attempt.ts'
import type { BinaryView } from '../../container/binary-view.ts'
import { narrowText } from '../../container/narrow-text.ts'
import type { ReadingBudget } from '../../container/reading-budget.ts'
import { deckRecord, onClick } from '../record-types.ts'
import { type CharacterFormat, readCharacterFormat } from './character-format.ts'
import { Cursor } from './cursor.ts'
import { readNumberings } from './numberings.ts'
import { type Numbering, type ParagraphFormat, readParagraphFormat } from './paragraph-format.ts'
import { type Ruler, readRuler } from './ruler.ts'
import { textKind } from './text-styles.ts'

export interface ParagraphRun {
  /** the first character after it */
  readonly end: number
  readonly level: number
  readonly format: ParagraphFormat
}

export interface CharacterRun {
  readonly end: number
  readonly format: CharacterFormat
}

export interface TextLink {
  readonly from: number
  readonly to: number
  /** what a click does */
  readonly action: ArtRecord
}

/** A character that stands for something else, such as the number of the slide. */
export interface TextSign {
  readonly kind: 'number' | 'today' | 'date' | 'header' | 'footer'
  /** in which form today's date shows */
  readonly dateForm: number
}

/** A text with the records that say how it looks. Paragraphs end with a carriage return. */
export interface StoredText {
  /** one of `textKind` */
  readonly kind: number
  readonly text: string
  readonly paragraphs: readonly ParagraphRun[]
  readonly characters: readonly CharacterRun[]
  readonly ruler: Ruler
  /**
   * By the number that characters have for them. Texts in the list of their slide bring these along; a text that is stored in
   * its shape has none, as they stand in the shape's data beside it (`ShapeRole`).
   */
  readonly numberings: readonly (Numbering | undefined)[]
  /** by the place of the character */
  readonly signs: ReadonlyMap<number, TextSign>
  /** in the order of the text */
  readonly links: readonly TextLink[]
}

const signTypes: ReadonlyMap<number, TextSign['kind']> = new Map([
  [deckRecord.numberSign, 'number'],
  [deckRecord.dateSign, 'today'],
  [deckRecord.formattedDateSign, 'today'],
  [deckRecord.pageDateSign, 'date'],
  [deckRecord.headerSign, 'header'],
  [deckRecord.footerSign, 'footer'],
])

/** Takes the records of one text. */
export function readStoredText(records: readonly ArtRecord[], budget: ReadingBudget): StoredText {
  const head = findRecord(records, deckRecord.textHead)
  const text = readCharacters(records)
  budget.readText(text.length)
  const formats = findRecord(records, deckRecord.textFormats)
  const ruler = findRecord(records, deckRecord.ruler)
  return {
    kind: head ? head.content.u32(0) : textKind.other,
    text,
    ...(formats ? readRuns(formats.content, text.length, budget) : noRuns),
    ruler: (ruler && attempt('A ruler', () => readRuler(ruler.content))) ?? {},
    numberings: readNumberings(records),
    signs: readSigns(records),
    links: readLinks(records),
  }
}

/** Texts of one slide that stand together: each begins with a record of its own. */
export function splitTexts(records: readonly ArtRecord[]): ArtRecord[][] {
  const texts: ArtRecord[][] = []
  for (const record of records) {
    if (record.type === deckRecord.textHead) texts.push([])
    texts.at(-1)?.push(record)
  }
  return texts
}

export const hasWords = (text: readonly ArtRecord[]): boolean => readCharacters(text).trim() !== ''

const titles: ReadonlySet<number> = new Set([textKind.title, textKind.centredTitle])

export function isTitle(text: readonly ArtRecord[]): boolean {
  const head = findRecord(text, deckRecord.textHead)?.content
  return head !== undefined && head.length >= 4 && titles.has(head.u32(0))
}

function readCharacters(records: readonly ArtRecord[]): string {
  const wide = findRecord(records, deckRecord.wideText)?.content
  if (wide) return wide.text(0, wide.length >> 1)
  const narrow = findRecord(records, deckRecord.narrowText)?.content
  return narrow ? narrowText(narrow.bytes) : ''
}

const noRuns = { paragraphs: [], characters: [] }

/** Formats of all paragraphs, then those of all characters. Each counts the end of the text as one more. */
function readRuns(
  content: BinaryView,
  length: number,
  budget: ReadingBudget,
): Pick<StoredText, 'paragraphs' | 'characters'> {
  const paragraphs: ParagraphRun[] = []
  const characters: CharacterRun[] = []
  // What was read before the damage still counts.
  attempt('The format of a text', () => {
    const cursor = new Cursor(content)
    for (let end = 0; end <= length && !cursor.isAtEnd; ) {
      end += cursor.u32()
      const level = cursor.u16()
      paragraphs.push({ end, level, format: readParagraphFormat(cursor) })
    }
    for (let end = 0; end <= length && !cursor.isAtEnd; ) {
      end += cursor.u32()
      characters.push({ end, format: readCharacterFormat(cursor) })
    }
  })
  budget.addElements(paragraphs.length + characters.length)
  return { paragraphs, characters }
}

/** Each record says where its sign stands, and those of some dates add a byte for their form. */
function readSigns(records: readonly ArtRecord[]): ReadonlyMap<number, TextSign> {
  const signs = new Map<number, TextSign>()
  for (const { type, content } of records) {
    const kind = signTypes.get(type)
    if (!kind || content.length < 4) continue
    const dateForm = type === deckRecord.dateSign && content.length > 4 ? content.u8(4) : 0
    signs.set(content.u32(0), { kind, dateForm })
  }
  return signs
}

/** The record of a click's action stands before that of the characters which it is for. */
function readLinks(records: readonly ArtRecord[]): TextLink[] {
  const links: TextLink[] = []
  records.forEach(({ type, content }, index) => {
    const before = records[index - 1]
    if (type !== deckRecord.linkedText || content.length < 8) return
    if (before?.type !== deckRecord.action || before.instance !== onClick) return
    const action = findRecord(readRecords(before.content), deckRecord.actionHead)
    if (action) links.push({ from: content.u32(0), to: content.u32(4), action })
  })
  return links.sort((a, b) => a.from - b.from)
}
