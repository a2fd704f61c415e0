import { attempt } from '../attempt.ts'
import type { BinaryView } from '../container/binary-view.ts'
import { countingFormatOf } from '../counting-formats.ts'
import { levelCount } from '../docx/text-limits.ts'
import { property } from '../word-elements.ts'
import { makeElement } from '../xml/make-element.ts'
import type { XmlElement } from '../xml/xml-element.ts'
import { readCharacterFormat } from './character-format.ts'
import type { DocumentHead } from './document-head.ts'
import { readParagraphProperties } from './paragraph-format.ts'
import { noStyle, styleId } from './style-id.ts'

/** bytes of each list, of each use, and of what comes before the formats and the text of a level */
const [listSize, useSize, levelHeadSize] = [28, 16, 28]
/** Where a list, a use and the head of a level have what they say */
const listPlaces = { id: 0, styles: 8, flags: 26 } as const
const usePlaces = { list: 0, changeCount: 12 } as const
const levelPlaces = {
  start: 0,
  numberFormat: 4,
  flags: 5,
  follower: 15,
  characterSize: 24,
  paragraphSize: 25,
  restart: 26,
} as const
/** of a list: it has a single level */
const simpleFlag = 1
/** What a use changes of a level: the number to begin with, or all */
const changeFlags = { start: 0x10, level: 0x20 } as const
/** Below these flags, the number of the level */
const levelBits = 15
/** Above the alignment, in two bits */
const levelFlags = { isLegal: 4, restarts: 8 } as const

/** The lists of the document, and their uses, which paragraphs refer to by number. */
export function readNumbering(head: DocumentHead, fonts: readonly string[]): XmlElement {
  const lists = readLists(head, fonts)
  return makeElement('w:numbering', {}, [
    ...lists.values(),
    ...readUses(head.table('listUses'), lists, fonts),
  ])
}

/** By the id that uses refer to. The levels follow the table of lists, outside of its length. */
function readLists(head: DocumentHead, fonts: readonly string[]): Map<number, XmlElement> {
  const lists = new Map<number, XmlElement>()
  const { at, length } = head.placeOf('lists')
  if (length < 2) return lists
  const { tables } = head
  const count = tables.u16(at)
  let next = at + 2 + count * listSize
  for (let index = 0; index < count; index++) {
    const place = at + 2 + index * listSize
    const read = attempt('A list', () =>
      readList(tables.part(place, listSize), tables, next, fonts),
    )
    // Nobody knows where the levels of the next list begin.
    if (!read) break
    lists.set(read.id, read.element)
    next = read.end
  }
  return lists
}

/** `levelsAt` is the place of its levels among the tables, and `end` that behind them. */
function readList(
  list: BinaryView,
  tables: BinaryView,
  levelsAt: number,
  fonts: readonly string[],
): { id: number; element: XmlElement; end: number } {
  const isSimple = (list.u8(listPlaces.flags) & simpleFlag) !== 0
  const levels: XmlElement[] = []
  let at = levelsAt
  for (let level = 0; level < (isSimple ? 1 : levelCount); level++) {
    const style = list.u16(listPlaces.styles + level * 2)
    const { element, end } = readLevel(tables, at, { level, style, fonts })
    levels.push(element)
    at = end
  }
  const id = list.i32(listPlaces.id)
  const element = makeElement('w:abstractNum', { 'w:abstractNumId': String(id) }, levels)
  return { id, element, end: at }
}

/** First all uses, then, for each in turn, the levels in which it is unlike its list. */
function readUses(
  table: BinaryView,
  lists: ReadonlyMap<number, XmlElement>,
  fonts: readonly string[],
): XmlElement[] {
  if (table.length < 4) return []
  const count = Math.min(table.u32(0), Math.floor((table.length - 4) / useSize))
  let at = 4 + count * useSize
  return Array.from({ length: count }, (_, index) => {
    const use = table.part(4 + index * useSize, useSize)
    const list = use.i32(usePlaces.list)
    const children = [property('w:abstractNumId', list)]
    // Before the levels of each use stand four bytes that nobody needs. The use itself says how many levels follow.
    at += 4
    for (
      let change = use.u8(usePlaces.changeCount);
      change > 0 && at + 8 <= table.length;
      change--
    ) {
      const start = table.i32(at)
      const flags = table.u32(at + 4)
      const level = flags & levelBits
      at += 8
      const content = flags & changeFlags.start ? [property('w:startOverride', start)] : []
      if (flags & changeFlags.level) {
        const place = at
        const read = () => readLevel(table, place, { level, style: noStyle, fonts })
        const changed = attempt('A level of a list', read)
        if (changed) content.push(changed.element)
        // Behind a damaged one, nobody knows where the next begins.
        at = changed?.end ?? table.length
      }
      children.push(makeElement('w:lvlOverride', { 'w:ilvl': String(level) }, content))
    }
    const known = lists.has(list) ? children : []
    return makeElement('w:num', { 'w:numId': String(index + 1) }, known)
  })
}

const alignments = ['left', 'center', 'right']
const followers = ['tab', 'space', 'nothing']

interface LevelContext {
  /** from 0 */
  readonly level: number
  /** the number of the paragraph style that stands for the level */
  readonly style: number
  /** by number */
  readonly fonts: readonly string[]
}

function readLevel(
  view: BinaryView,
  at: number,
  { level, style, fonts }: LevelContext,
): { element: XmlElement; end: number } {
  const flags = view.u8(at + levelPlaces.flags)
  const paragraph = view.part(at + levelHeadSize, view.u8(at + levelPlaces.paragraphSize))
  const charactersAt = at + levelHeadSize + paragraph.length
  const characters = view.part(charactersAt, view.u8(at + levelPlaces.characterSize))
  const textAt = charactersAt + characters.length
  const length = view.u16(textAt)
  // A level builds on no style, so what it turns over was off.
  const isOn = () => false
  const children = [
    property('w:start', view.i32(at + levelPlaces.start)),
    property('w:numFmt', countingFormatOf(view.u8(at + levelPlaces.numberFormat))),
    property('w:lvlText', levelText(view.text(textAt + 2, length))),
    property('w:lvlJc', alignments[flags & 3] ?? 'left'),
    property('w:suff', followers[view.u8(at + levelPlaces.follower)] ?? 'tab'),
    ...(flags & levelFlags.isLegal ? [property('w:isLgl', 1)] : []),
    ...(flags & levelFlags.restarts
      ? [property('w:lvlRestart', view.u8(at + levelPlaces.restart))]
      : []),
    ...(style === noStyle ? [] : [property('w:pStyle', styleId(style))]),
    makeElement('w:pPr', {}, readParagraphProperties(paragraph)),
    readCharacterFormat([characters], { fonts, isOn }).properties,
  ]
  return {
    element: makeElement('w:lvl', { 'w:ilvl': String(level) }, children),
    end: textAt + 2 + length * 2,
  }
}

/** Where the number of a level goes, the text has the level's own number as a character. */
function levelText(text: string): string {
  let written = ''
  for (const character of text) {
    const code = character.charCodeAt(0)
    written += code < levelCount ? `%${code + 1}` : character
  }
  return written
}
