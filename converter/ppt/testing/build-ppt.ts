/*
 * Builds small PowerPoint files byte by byte from plain descriptions, for tests. Everything is a
 * `record`, nested by passing finished bytes as content; `shapeRecord` and `pageRecord` make the
 * parts, and `buildPpt` writes them into one stream. Readers find their way backwards: the current
 * user stream gives the last edit, the edit gives its table of places, and the table gives the
 * offset of each numbered part. So parts are written before their table, and the table before its
 * edit.
 */
import { recordType } from '../../art/records.ts'
import { packStreams } from '../../testing/pack-streams.ts'
import { deckRecord } from '../record-types.ts'

export type Bytes = readonly number[]

/**
 * Low byte first; higher bits are dropped, so -1 becomes 255, 255.
 */
export const u16 = (value: number): Bytes => [value & 255, (value >> 8) & 255]
export const u32 = (value: number): Bytes => [...u16(value), ...u16(value >>> 16)]
export const wide = (text: string): Bytes => [...text].flatMap(sign => u16(sign.charCodeAt(0)))

/**
 * The header takes 8 bytes: the instance above four bits left at 0, the type, and the length of
 * the content without the header. An instance of 1 is thus written as 16, 0. Empty content adds
 * nothing, which lets callers pass `[]` for a record they leave out.
 */
export function record(type: number, instance: number, ...content: readonly Bytes[]): Bytes {
  const bytes = content.flat()
  return [...u16(instance << 4), ...u16(type), ...u32(bytes.length), ...bytes]
}

/** A number, or data of any length. */
export type Option = number | Bytes

/**
 * With nothing given, this is a shape of preset 1, one inch square, in the upper left corner.
 */
export interface TestShape {
  readonly preset?: number
  readonly id?: number
  readonly flags?: number
  /** left, top, width and height, in 576 to the inch */
  readonly place?: readonly [number, number, number, number]
  readonly options?: Readonly<Record<number, Option>>
  /** records that say what the shape is for */
  readonly role?: readonly Bytes[]
  /** records of its text */
  readonly text?: readonly Bytes[]
  /**
   * Their places are in the group's own space, which runs from 0 to 100 both ways. Even an empty
   * list makes the shape a group.
   */
  readonly members?: readonly TestShape[]
}

/** A text with the formats of its paragraphs and characters, if it has any. */
export function text(kind: number, words: string, ...formats: readonly Bytes[]): Bytes[] {
  const written = [
    record(deckRecord.textHead, 0, u32(kind)),
    record(deckRecord.wideText, 0, wide(words)),
  ]
  return formats.length > 0 ? [...written, record(deckRecord.textFormats, 0, ...formats)] : written
}

/**
 * The kind is at byte 4, where `readRole` looks for it.
 */
export const placeholder = (kind: number): Bytes =>
  record(deckRecord.placeholder, 0, u32(0), [kind, 0, 0, 0])

/** Shapes over the left or upper edge have longer numbers, in another order. */
function placeOf(left: number, top: number, right: number, bottom: number): Bytes {
  // `readPlace` tells the forms apart by length, 16 bytes or 8. It reads the short one as signed,
  // so sides beyond 32767 would come back negative.
  return left < 0 || top < 0
    ? [left, top, right, bottom].flatMap(u32)
    : [top, left, right, bottom].flatMap(u16)
}

function shapeRecord(shape: TestShape, isMember = false): Bytes {
  const { preset = 1, id = 0, flags = 0, options = {}, role, members } = shape
  const [left, top, width, height] = shape.place ?? [0, 0, 576, 576]
  const [right, bottom] = [left + width, top + height]
  const entries = Object.entries(options).map(([key, value]) => [Number(key), value] as const)
  // Each entry has 6 bytes. For data, the key's top bit is set and the number is the length; the
  // data itself follows after all entries. Options 5: 7 and 9: [1, 2, 3] give the pairs 5, 7 and
  // 0x8009, 3, then the bytes 1, 2, 3.
  const numbers = entries.flatMap(([key, value]) =>
    typeof value === 'number'
      ? [...u16(key), ...u32(value)]
      : [...u16(key | 0x8000), ...u32(value.length)],
  )
  // The order must be that of `numbers`, because only the lengths there tell where each piece
  // ends.
  const data = entries.flatMap(([, value]) => (typeof value === 'number' ? [] : value))
  const own = record(
    recordType.shape,
    0,
    members ? record(recordType.groupSpace, 0, [0, 0, 100, 100].flatMap(u32)) : [],
    record(recordType.shapeHead, preset, u32(id), u32(flags)),
    record(recordType.options, entries.length, numbers, data),
    isMember
      ? record(recordType.memberPlace, 0, [left, top, right, bottom].flatMap(u32))
      : record(recordType.place, 0, placeOf(left, top, right, bottom)),
    role ? record(recordType.role, 0, ...role) : [],
    shape.text ? record(recordType.text, 0, ...shape.text) : [],
  )
  if (!members) return own
  // The group's own shape comes first, ahead of the members.
  return record(recordType.group, 0, own, ...members.map(member => shapeRecord(member, true)))
}

export interface TestPage {
  readonly shapes?: readonly TestShape[]
  readonly background?: TestShape
  /** what it takes over: 1 the objects of its master, 2 its colours, 4 its background */
  readonly flags?: number
  readonly layout?: number
  /** red, green and blue, eight times */
  readonly colors?: readonly Bytes[]
  readonly records?: readonly Bytes[]
  /** the texts of its outline */
  readonly texts?: readonly Bytes[]
}

/**
 * Slides name their master by this id, and the master's entry in the document carries it, so both
 * must use the same value.
 */
const masterId = 0x8000_0000

/** `number` is that of its drawing. */
function pageRecord(type: number, page: TestPage, number: number): Bytes {
  // Flags of 7 are 1 + 2 + 4: by default a page takes over everything from its master.
  const { shapes = [], background, flags = 7, layout = 1, colors, records = [] } = page
  // The outermost group begins with an empty shape of its own, before those of the page.
  const all = record(
    recordType.group,
    0,
    record(recordType.shape, 0, record(recordType.shapeHead, 0, u32(0), u32(0))),
    ...shapes.map(shape => shapeRecord(shape)),
  )
  const head = record(recordType.drawingHead, number, u32(0), u32(0))
  // The background stands beside the group, not among its shapes.
  const ground = background ? shapeRecord(background) : []
  const drawing = record(recordType.drawing, 0, head, all, ground)
  const master = type === deckRecord.master ? 0 : masterId
  // Each colour is filled up to four bytes, so eight take 32.
  const scheme = colors?.flatMap(color => [...color, 0])
  return record(
    type,
    0,
    record(
      deckRecord.pageHead,
      0,
      u32(layout),
      new Array(8).fill(0),
      u32(master),
      u32(0),
      u16(flags),
      u16(0),
    ),
    record(deckRecord.drawing, 0, drawing),
    scheme ? record(deckRecord.colorScheme, 1, scheme) : [],
    ...records,
  )
}

export interface TestDeck {
  readonly slides: readonly TestPage[]
  readonly master?: TestPage
  readonly fonts?: readonly string[]
  /** more records of the document */
  readonly records?: readonly Bytes[]
  readonly pictures?: Bytes
  /** Slides that were changed by a later edit, by their place in the deck. */
  readonly changes?: Readonly<Record<number, TestPage>>
  readonly leavesTitlesBare?: boolean
  /** The part that describes how the others are encrypted. They are left to be. */
  readonly encryption?: Bytes
}

/** A PowerPoint file of 1997, 10 inches wide and 7.5 high. Its slides have the ids 256, 257 … */
export function buildPpt(deck: TestDeck): Uint8Array {
  const { slides, master = {}, fonts = [], records = [], changes = {}, pictures, encryption } = deck
  // `part` is the number in the table of places, `id` the one by which slides and masters are
  // known.
  const entry = (part: number, id: number) =>
    record(deckRecord.slideEntry, 0, u32(part), u32(0), u32(0), u32(id), u32(0))
  // 5760 and 4320 are 10 and 7.5 inches in 576ths.
  const head = [
    ...[5760, 4320, 5760, 4320, 1, 1, 0, 0].flatMap(u32),
    ...u16(1),
    ...u16(0),
    ...[0, deck.leavesTitlesBare ? 1 : 0, 0, 0],
  ]
  // A name takes 32 characters, or 64 bytes, filled up with zeros; the instance holds its index.
  const names = fonts.map((name, index) => {
    const letters = wide(name.padEnd(32, '\0'))
    return record(deckRecord.font, index, letters, u32(0))
  })
  // The texts of a slide's outline directly follow its entry in the list, ahead of the next
  // slide's entry.
  const document = record(
    deckRecord.document,
    0,
    record(deckRecord.documentHead, 0, head),
    record(deckRecord.environment, 0, record(deckRecord.fonts, 0, ...names)),
    record(deckRecord.slideList, 1, entry(2, masterId)),
    record(
      deckRecord.slideList,
      0,
      ...slides.map(({ texts = [] }, index) => [...entry(3 + index, 256 + index), ...texts.flat()]),
    ),
    ...records,
  )
  const stream: number[] = []
  const write = (bytes: Bytes): number => {
    const at = stream.length
    // Pushed one by one, since spreading a long array into a single call can exceed the engine's
    // limit on arguments.
    for (const byte of bytes) stream.push(byte)
    return at
  }
  // Writes a table of places and the edit that points to it, and returns the edit's offset.
  // `before` is the offset of the previous edit, 0 for the first. It reads `parts`, so it can only
  // be called once that is set.
  const edit = (before: number, places: Readonly<Record<number, number>>): number => {
    // The low 20 bits hold the part's number, the bits above them how many places follow, here
    // one.
    const entries = Object.entries(places).map(([number, at]) => [
      ...u32(Number(number) | (1 << 20)),
      ...u32(at),
    ])
    const table = write(record(deckRecord.places, 0, ...entries))
    return write(
      record(
        deckRecord.lastEdit,
        0,
        [0, 0, before, table, 1, parts.length, 0].flatMap(u32),
        encryption ? u32(parts.length) : [],
      ),
    )
  }
  // Something stands first: places of 0 mean that there is none.
  write(record(0, 0))
  // A part's number is its index plus 1: the document is 1, the master 2 and the slides start at
  // 3. The encryption comes last, so that `parts.length` is its number.
  const parts = [
    document,
    pageRecord(deckRecord.master, master, 1),
    ...slides.map((slide, index) => pageRecord(deckRecord.slide, slide, 2 + index)),
    ...(encryption ? [record(12_052, 0, encryption)] : []),
  ]
  let last = edit(0, Object.fromEntries(parts.map((part, index) => [1 + index, write(part)])))
  // A later edit lists only what it wrote again. A change to slide 0 adds new copies of parts 1
  // and 3; the others are still found through the edit before, and the old copies stay in the
  // stream.
  for (const [index, page] of Object.entries(changes)) {
    const changed = pageRecord(deckRecord.slide, page, 2 + Number(index))
    last = edit(last, { 1: write(document), [3 + Number(index)]: write(changed) })
  }
  return packStreams({
    'Current User': Uint8Array.from(record(4086, 0, u32(20), u32(0xe391_c05f), u32(last))),
    'PowerPoint Document': Uint8Array.from(stream),
    ...(pictures && { Pictures: Uint8Array.from(pictures) }),
  })
}
