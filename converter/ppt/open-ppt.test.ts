/*
 * Builds small presentations in memory, converts them to the document tree and checks the masters,
 * slides and objects that come out. A deck description goes through `buildPpt` to bytes, then
 * through a compound file, or straight from a map of streams, into `openPpt` and `convertPptx`.
 * Tests of damage find a record by its type in the finished bytes, overwrite or cut from there,
 * and compare the text of the slides that remain. Lengths are stored in 576 to the inch and
 * expected in 96 to the inch, so a stored number is six times the expected one.
 */
import { describe, expect, it } from 'vitest'
import { recordType } from '../art/records.ts'
import { CompoundFile } from '../container/compound-file.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import { type StreamFile, streamFileOf } from '../container/stream-file.ts'
import type { NodeJson } from '../document-json.ts'
import { FileImages } from '../images/file-images.ts'
import { convertPptx } from '../pptx/convert-pptx.ts'
import { nodesOfType, textOf } from '../pptx/testing/convert-deck.ts'
import { packStreams } from '../testing/pack-streams.ts'
import { openPpt } from './open-ppt.ts'
import { deckRecord } from './record-types.ts'
import { deckStream } from './saved-parts.ts'
import {
  type Bytes,
  buildPpt,
  placeholder,
  record,
  type TestDeck,
  type TestShape,
  text,
  u16,
  u32,
  wide,
} from './testing/build-ppt.ts'

const convert = (bytes: Uint8Array) => convertStreams(new CompoundFile(bytes))

/**
 * Takes streams rather than a whole file, so that a test can cut the deck stream or leave out
 * `Current User`. The second and third children of the converted document are the masters and the
 * slides. Errors from reading pass through to the caller, which the tests with `toThrow` and
 * `catch` rely on.
 */
function convertStreams(streams: StreamFile) {
  const file = openPpt(streams, new ReadingBudget())
  const images = new FileImages(file)
  const [, masters, slides] = convertPptx(file, images).content.data.content!
  return {
    images,
    masters: masters!.content!,
    slides: slides!.content!,
    /** the objects of a slide, back to front */
    objects: (slide = 0): NodeJson[] => slides!.content![slide]!.content![1]!.content!,
  }
}

const convertDeck = (deck: TestDeck) => convert(buildPpt(deck))

/**
 * Marks by their names. One without a value counts as true, while a stored `false` stays, because
 * `??` replaces only null and undefined. That keeps "turned off" apart from "not there".
 */
const marks = (node: NodeJson | undefined) =>
  Object.fromEntries(node?.marks?.map(({ _, value }) => [_, value ?? true]) ?? [])

/**
 * The order matters, since styles and fills name a colour by its index: 0x0300_0000 in the title
 * style gives index 3, #000080, and 0x0800_0004 in a fill gives index 4, #00ff00.
 */
const scheme: readonly Bytes[] = [
  [255, 255, 255],
  [0, 0, 0],
  [128, 128, 128],
  [0, 0, 128],
  [0, 255, 0],
  [255, 0, 0],
  [0, 0, 255],
  [128, 0, 128],
]

/** 32 pt, bold, in the fourth colour, centred */
const titleStyle = record(
  deckRecord.masterFormats,
  0,
  u16(1),
  [...u32(0x800), ...u16(1)],
  [...u32(0x7_0001), ...u16(1), ...u16(1), ...u16(32), ...u32(0x0300_0000)],
)

const master = { colors: scheme, records: [titleStyle] }

it('shows a title in the style of its master, and what it says of itself', () => {
  // Counts include the end of the text: 'Old file\vs' has 10 characters, so the paragraph covers
  // 11, and the two character runs below cover 3 + 8.
  const paragraph = [...u32(11), ...u16(0), ...u32(0)]
  const characters = [
    ...[...u32(3), ...u32(0x2_0000), ...u16(20)],
    ...[...u32(8), ...u32(0x4_0001), ...u16(0), ...u32(0xfe33_2211)],
  ]
  const title = text(0, 'Old file\vs', paragraph, characters)
  const { objects } = convertDeck({
    master,
    fonts: ['Arial', 'Georgia'],
    slides: [{ shapes: [{ place: [60, 120, 600, 90], role: [placeholder(13)], text: title }] }],
  })
  const [found] = objects()
  expect(found).toMatchObject({
    type: 'title_slide_holder',
    attrs: { transform: { left: 10, top: 20, width: 100, height: 15 } },
  })
  expect(nodesOfType(found!, 'paragraph')[0]?.attrs).toMatchObject({ textAlign: 'center' })
  // There are two stored runs but three nodes, because the vertical tab is a line break that
  // splits the second run into ' file' and 's'. The first run takes bold and colour from the
  // master and has only its own size; the second takes the size 32. In 0xfe33_2211 the lowest byte
  // is red, hence #112233.
  const runs = nodesOfType(found!, 'text')
  expect(runs.map(run => run.text)).toEqual(['Old', ' file', 's'])
  expect(marks(runs[0])).toMatchObject({ font_size: 20, strong: true, color: '#000080' })
  expect(marks(runs[1])).toMatchObject({ font_size: 32, color: '#112233' })
  // Needs the mark to be there with the value false. Were it merely missing, this would be
  // undefined, and bold from the master would not have been turned off.
  expect(marks(runs[1]).strong).toBe(false)
})

/** The places of all records of a type, in their order */
function placesOf(type: number, file: Uint8Array): number[] {
  // A head starts with two bytes for version and instance, then the type, low byte first. As the
  // first two have to be zero here, records with another instance are not found. The places count
  // from the start of the given array, so those for a cut stream must be looked up in the stream,
  // not in the file around it.
  const head = [0, 0, ...u16(type)]
  const isHead = (at: number) => head.every((byte, index) => file[at + index] === byte)
  return Array.from(file.keys()).filter(isHead)
}

describe('a presentation with a damaged place', () => {
  const words = ['One', 'Two', 'Three']
  const whole = buildPpt({ slides: words.map(word => ({ shapes: [{ text: text(4, word) }] })) })
  const [, secondSlide] = placesOf(deckRecord.slide, whole)
  // The first entry found is the master's, so the slides start at index 1. The same holds wherever
  // entries are picked by index below.
  const [, firstEntry, secondEntry] = placesOf(deckRecord.slideEntry, whole)
  const [document] = placesOf(deckRecord.document, whole)

  it.each([
    ['where its parts are', placesOf(deckRecord.places, whole)[0]!, 100],
    ['where its document begins', document!, 56],
    ['in its whole document', document!, placesOf(deckRecord.master, whole)[0]! - document!],
    ['where a slide begins', secondSlide!, 40],
    ['where the shapes of a slide begin', secondSlide! + 40, 24],
    ['in the list of its slides', secondEntry!, 28],
    ['in the whole list', firstEntry! - 8, 50],
  ])('shows all slides: %s', (_, at, size) => {
    // Neither byte makes a known type: 0 is below 1000, and 0xa5a5 lies between 0x4000 and 0xf000.
    // They differ in the length they leave behind, which is zero for one and reaches far beyond
    // the end for the other.
    for (const byte of [0, 0xa5]) {
      // `fill` writes in place, so it gets a copy: the other cases and tests of this group read
      // the same `whole`.
      const { slides } = convert(whole.slice().fill(byte, at, at + size))
      expect(slides.map(textOf)).toEqual(words)
    }
  })

  it('has what is left of a slide in no place of another that is lost in front of it', () => {
    // Wipes the first slide and the head of the second in one stretch. The table of places is
    // still whole, and `listParts` divides the stretch at the places it names. Without that, 'Two'
    // would be taken for what is left of the first slide.
    const damaged = whole.slice().fill(0, placesOf(deckRecord.slide, whole)[0], secondSlide! + 40)
    expect(convert(damaged).slides.map(textOf)).toEqual(['', 'Two', 'Three'])
  })

  it('shows no master for titles that the lists have lost', () => {
    const slides = [2, 1].map(layout => ({ layout, shapes: [{ text: text(4, `${layout}`) }] }))
    const file = buildPpt({ slides })
    // Index 1 is the entry of the page with layout 2. The 28 bytes wiped are that entry as a
    // whole, while the page itself stays in the stream. It must not come up as a slide only
    // because it is still there.
    const entry = placesOf(deckRecord.slideEntry, file)[1]!
    expect(convert(file.fill(0, entry, entry + 28)).slides.map(textOf)).toEqual(['1'])
  })

  it('takes what is left of notes for no slide', () => {
    // Kind 2 in the head of a text is what `hasNotes` searches for. It is the trace that remains
    // once the head of the page is gone.
    const notes = { shapes: [1, 2, 3].map(() => ({ text: text(2, 'Hidden') })) }
    const slides = [
      { shapes: [{ text: text(4, 'One') }] },
      notes,
      { shapes: [{ text: text(4, 'Two') }] },
    ]
    const stream = new CompoundFile(buildPpt({ slides })).read(deckStream)!
    const [, from] = placesOf(deckRecord.slide, stream)
    const entry = placesOf(deckRecord.slideEntry, stream)[2]!
    // The document lists it elsewhere.
    stream.set(u16(3000), entry + 2)
    // Without the table of places, pages get their numbers in the order of the document's lists,
    // which now name only two slides. If the remains in the middle counted as a slide, they would
    // use up the number that belongs to 'Two'. `fill` changes `stream` itself before `slice`
    // copies the front of it.
    const cut = stream.fill(0, from, from! + 48).slice(0, placesOf(deckRecord.places, stream)[0])
    const { slides: shown } = convertStreams(streamFileOf({ [deckStream]: cut }))
    expect(shown.map(textOf)).toEqual(['One', 'Two'])
  })

  it('shows the members of a group that stand behind one that is lost', () => {
    const members = words.map(word => ({ text: text(4, word) }))
    const file = buildPpt({ slides: [{ shapes: [{ place: [0, 0, 600, 600], members }] }] })
    // The members' shapes are the last three in the file, so the second from the end is that of
    // 'Two'. Reading has to go on behind it inside the same group to reach 'Three'.
    const lost = placesOf(recordType.shape, file).at(-2)!
    expect(convert(file.fill(0xa5, lost, lost + 24)).slides.map(textOf)).toEqual(['OneThree'])
  })
})

it('shows the text of a shape whose beginning is damaged, in its place', () => {
  const shapes = ['one', 'two'].map(words => ({
    place: [60, 120, 600, 90] as const,
    text: text(4, words),
  }))
  const file = buildPpt({ slides: [{ shapes }] })
  // Both shapes have the same place, and the last one loses its first 32 bytes. Its anchor and its
  // text stand behind them, so it should still come second and with its full frame.
  const second = placesOf(recordType.shape, file).at(-1)!
  const { objects } = convert(file.slice().fill(0, second, second + 32))
  expect(objects().map(textOf)).toEqual(['one', 'two'])
  expect(objects()[1]?.attrs?.transform).toMatchObject({
    left: 10,
    top: 20,
    width: 100,
    height: 15,
  })
})

it('shows texts of slides that stand behind a damaged place of their list', () => {
  const numbers = [0, 1, 2]
  const shapes = numbers.map(at => ({ text: [record(deckRecord.outlineText, 0, u32(at))] }))
  // The head of a text carries its index as the instance. That is how 'b1' and 'b2' still reach
  // the right shapes when 'b0' is lost; counting from the first text that is left would move them
  // up by one.
  const slides = ['a', 'b', 'c'].map(name => ({
    shapes,
    texts: numbers.flatMap(at => [
      record(deckRecord.textHead, at, u32(4)),
      record(deckRecord.wideText, 0, wide(name + at)),
    ]),
  }))
  const file = buildPpt({ slides })
  const [, , second] = placesOf(deckRecord.slideEntry, file)
  const shown = (from: number, to: number) =>
    convert(file.slice().fill(0, second! + from, second! + to)).slides.map(textOf)
  const entrySize = 28
  // A head record of 8 + 4 bytes and a text record of 8 + 4, as two wide characters take four
  // bytes. The three ranges below therefore wipe 'b0', then the entry of the second slide as well,
  // then also 'a2', the text in front of that entry.
  const textSize = 24
  expect(shown(entrySize, entrySize + textSize)).toEqual(['a0a1a2', 'b1b2', 'c0c1c2'])
  expect(shown(0, entrySize + textSize)).toEqual(['a0a1a2', 'b1b2', 'c0c1c2'])
  expect(shown(-textSize, entrySize + textSize)).toEqual(['a0a1', 'b1b2', 'c0c1c2'])
})

it('reads each part where the newest edit put it', () => {
  const page = (words: string) => ({ shapes: [{ text: text(4, words) }] })
  // `changes` has the index of a slide and its newer state, which is saved behind the first. The
  // stream then holds both 'two' and 'changed' for one slide, and only the later may show.
  const { slides } = convertDeck({
    slides: [page('one'), page('two')],
    changes: { 1: page('changed') },
  })
  expect(slides.map(textOf)).toEqual(['one', 'changed'])
})

describe('a damaged presentation that was saved twice', () => {
  const page = (words: string) => ({ shapes: [{ text: text(4, words) }] })
  const slides = ['one', 'two', 'three'].map(page)
  const file = buildPpt({ slides, changes: { 1: page('changed') } })
  // Slides stand in the order they were saved: three from the first save, then the changed one at
  // index 3. After `slice(2)` that is the second element.
  const [, changedSlide] = placesOf(deckRecord.slide, file).slice(2)
  const [firstTable, secondTable] = placesOf(deckRecord.places, file)
  // An edit follows its table directly, so the range from a table to its edit wipes the table. An
  // edit takes 36 bytes, a head of 8 and a content of 28; cases that wipe 8 bytes destroy its head
  // alone.
  const [firstEdit, secondEdit] = placesOf(deckRecord.lastEdit, file)

  it.each([
    ['an edit', firstEdit!, firstEdit! + 8],
    ['the newest edit', secondEdit!, secondEdit! + 8],
    ['the first table of places', firstTable!, firstEdit!],
    ['the newest table', secondTable!, secondEdit!],
    ['the newest table and edit', secondTable!, secondEdit! + 36],
  ])('shows its newest state without %s', (_, from, to) => {
    expect(convert(file.slice().fill(0, from, to)).slides.map(textOf)).toEqual([
      'one',
      'changed',
      'three',
    ])
  })

  it('shows the other slides where the newest one is cut off', () => {
    const whole = new CompoundFile(buildPpt({ slides, changes: { 2: page('changed') } }))
    const stream = whole.read(deckStream)!
    // The last shape belongs to the newer state of the third slide, so the cut takes its text, the
    // newest table and the newest edit. An empty third slide is expected, not 'three': what was
    // replaced must stay hidden even if the replacement can't be read. `Current User` is still
    // that of the complete file.
    const cut = stream.slice(0, placesOf(recordType.shape, stream).at(-1))
    const streams = { [deckStream]: cut, 'Current User': whole.read('Current User')! }
    expect(convertStreams(streamFileOf(streams)).slides.map(textOf)).toEqual(['one', 'two', ''])
  })

  it('shows no older state of a slide whose newest one is lost', () => {
    // Wipes the changed slide and the table behind it, but leaves the edit. The gap could have
    // held any of the pages, so older places can't be relied on, and an error is expected instead
    // of a deck that shows 'two'.
    const damaged = file.slice().fill(0, changedSlide, secondEdit)
    expect(() => convert(damaged)).toThrow('never saved')
  })
})

it('shows the slides in front of the end of a presentation that is cut off', () => {
  const page = (words: string) => ({ shapes: [{ text: text(4, words) }] })
  const stream = new CompoundFile(buildPpt({ slides: ['one', 'two', 'three'].map(page) })).read(
    deckStream,
  )!
  // The cut also takes the table and the edit, which stand behind the slides. The numbers of the
  // first two then have to come from the document's list. The third slide has no texts in that
  // list, so nothing of it is left to show.
  const end = placesOf(deckRecord.slide, stream)[2]!
  const { slides } = convertStreams(streamFileOf({ [deckStream]: stream.slice(0, end) }))
  expect(slides.map(textOf)).toEqual(['one', 'two'])
})

describe('a presentation that is cut off in front of slides whose texts are listed', () => {
  // The shapes hold only the index of a text, and the words stand in the document's list of
  // slides. As the document is in front of the pages, the words outlast a cut that takes the
  // pages. `at && 1` gives kind 0 for the first text and 1 for the others.
  const listed = (...words: readonly string[]) => ({
    shapes: words.map((_, at) => ({ text: [record(deckRecord.outlineText, 0, u32(at))] })),
    // a title, then what stands below it
    texts: words.flatMap((word, at) => text(at && 1, word)),
  })
  const frames = [
    { place: [60, 120, 600, 90] as const, role: [placeholder(1)] },
    { place: [60, 240, 600, 120] as const, role: [placeholder(2)] },
  ]
  const unlisted = { shapes: [{ text: text(4, 'Gone') }] }
  // The third slide keeps its words in its own shape, so it is gone after the cuts below. 'Three'
  // then moves up to index 2.
  const slides = [listed('One', 'a'), listed('Two', 'b'), unlisted, listed('Three', 'c', 'd')]
  const file = buildPpt({ master: { ...master, shapes: frames }, slides })
  const stream = new CompoundFile(file).read(deckStream)!
  const showUntil = (end: number) =>
    convertStreams(streamFileOf({ [deckStream]: stream.slice(0, end) }))

  it('shows them in the frames of their master', () => {
    const [, secondSlide] = placesOf(deckRecord.slide, stream)
    // The cut falls inside the stream behind the start of the second slide, so the last two pages
    // are missing altogether.
    const lastShape = placesOf(recordType.shape, stream).filter(at => at > secondSlide!)[2]!
    const { slides: shown, objects } = showUntil(lastShape)
    expect(shown.map(textOf)).toEqual(['Onea', 'Twob', 'Threecd'])
    // The body frame of the master, 600 wide, becomes 100 px. Two texts, 'c' and 'd', share it
    // side by side: 50 px at left 10 and 50 px at left 60.
    expect(objects(2).map(({ attrs }) => attrs?.transform)).toMatchObject([
      { left: 10, top: 20, width: 100, height: 15 },
      { left: 10, top: 40, width: 50, height: 20 },
      { left: 60, top: 40, width: 50, height: 20 },
    ])
  })

  it('shows them without a master, too', () => {
    // Only the document is left in front of the first master. The slides have to be made from its
    // list alone, without frames to put the texts in.
    const { slides: shown } = showUntil(placesOf(deckRecord.master, stream)[0]!)
    expect(shown.map(textOf)).toEqual(['Onea', 'Twob', 'Threecd'])
  })

  it('shows the first ones where their list is cut off, too', () => {
    // Index 3 is the entry of the third slide, behind those of the master, 'One' and 'Two'. The
    // document itself is incomplete here, and what its list still has counts.
    const { slides: shown } = showUntil(placesOf(deckRecord.slideEntry, stream)[3]!)
    expect(shown.map(textOf)).toEqual(['Onea', 'Twob'])
  })
})

it('takes the texts of the outline, with their links', () => {
  // Together with the leading zeros, `head` puts the target's id at byte 4, the kind of action at
  // 8, the jump at 10 and the kind of link at 12, where `DeckLinks` reads them. Kinds 7 and 8 lie
  // beyond its list of jumps, so it looks up the target instead.
  const action = (...head: Bytes) =>
    record(deckRecord.action, 0, record(deckRecord.actionHead, 0, u32(0), head, [0, 0, 0]))
  const range = (from: number, to: number) => record(deckRecord.linkedText, 0, u32(from), u32(to))
  const outline = [
    ...text(4, 'abcde'),
    ...[action(...u32(1), 4, 0, 0, 0, 8), range(0, 1)],
    ...[action(...u32(2), 4, 0, 0, 0, 7), range(1, 2)],
    ...[action(...u32(0), 3, 0, 1, 0, 0), range(2, 3)],
    ...[action(...u32(3), 4, 0, 0, 0, 8), range(3, 4)],
    ...[action(...u32(9), 4, 0, 0, 0, 7), range(4, 5)],
  ]
  // The instance tells what the string is: 1 for an address, 3 for a place in the deck.
  // '257,2,Next' leads to the second slide by its leading id, as the ids start at 256.
  const target = (id: number, instance: number, address: string) =>
    record(
      deckRecord.link,
      0,
      record(deckRecord.linkHead, 0, u32(id)),
      record(deckRecord.string, instance, wide(address)),
    )
  const { objects, slides } = convertDeck({
    slides: [
      { shapes: [{ text: [record(deckRecord.outlineText, 0, u32(0))] }], texts: outline },
      {},
    ],
    records: [
      record(
        deckRecord.links,
        0,
        target(1, 1, 'https://example.org/'),
        target(2, 3, '257,2,Next'),
        target(3, 1, 'javascript:alert(1)'),
      ),
    ],
  })
  const marks = (name: string) =>
    nodesOfType(objects()[0]!, 'text').map(run => run.marks?.find(({ _ }) => _ === name))
  // One result for each letter of 'abcde'. The fourth has an address with a script and the fifth
  // names target 9, which isn't in the list; neither gets an `href`.
  expect(marks('link').map(link => link?.href)).toEqual([
    'https://example.org/',
    `#${slides[1]?.attrs?.id}`,
    '#jump=nextslide',
    undefined,
    undefined,
  ])
  // Letters whose link leads nowhere still have to look like links, so the underline is expected
  // on the last two as well.
  expect(marks('underline')).not.toContain(undefined)
})

const numbered = record(deckRecord.numbering, 0, [
  ...u32(0x300_0000),
  ...u16(1),
  ...u16(3),
  ...u16(5),
  ...u32(0),
  ...u32(0),
])

/**
 * `laterRecords` walks down exactly this nesting and skips an extension whose string isn't
 * '___PPT9'. The same wrapper serves a shape and the settings of the document.
 */
const extension = (content: Bytes) =>
  record(
    deckRecord.extensions,
    0,
    record(
      deckRecord.extension,
      0,
      record(deckRecord.string, 0, wide('___PPT9')),
      record(deckRecord.extensionContent, 0, content),
    ),
  )

/**
 * Covers two characters, a one-letter text and its end. The numbering only applies to a paragraph
 * that has its bullet turned on.
 */
const bullet = [...u32(2), ...u16(0), ...u32(0x1), ...u16(1)]

it('numbers a list, and indents it as its ruler says', () => {
  // 240 and 60 units are 40 px for the text and 10 px for the number.
  const ruler = record(deckRecord.ruler, 0, u32(0x108), u16(240), u16(60))
  const { objects } = convertDeck({
    slides: [{ shapes: [{ role: [extension(numbered)], text: [...text(4, 'a', bullet), ruler] }] }],
  })
  const [block] = nodesOfType(objects()[0]!, 'shape_text_block')
  expect(Object.values(block?.attrs?.listMap as object)).toMatchObject([
    { type: 'ol', configs: [{ format: 'decimal', text: '%1.', start: 5 }] },
  ])
  // The text begins at 40 px, the number 30 px before it.
  expect(nodesOfType(objects()[0]!, 'paragraph')[0]?.attrs).toMatchObject({ indentLeft: 10 })
})

it('numbers a list of the outline, for which the document says so', () => {
  // The head names the slide by its id, 256 for the first one. Only 'b' is numbered, from the 5 in
  // `numbered`, and 'a' keeps its plain bullet.
  const head = record(deckRecord.outlineNumberingsHead, 1, u32(256), u32(1))
  const list = record(deckRecord.outlineNumberings, 0, head, numbered)
  const { objects } = convertDeck({
    slides: [
      {
        shapes: [0, 1].map(at => ({ text: [record(deckRecord.outlineText, 0, u32(at))] })),
        texts: [...text(0, 'a', bullet), ...text(1, 'b', bullet)],
      },
    ],
    records: [record(deckRecord.settings, 0, extension(list))],
  })
  expect(objects().map(textOf)).toEqual(['•\u2060a', '5.\u2060b'])
})

it('writes date, footer and number where the master has room and the slide shows them', () => {
  const room = (kind: number, place: number) => ({
    place: [place, 0, 60, 60] as const,
    role: [placeholder(kind)],
    text: text(4, ''),
  })
  const lines = (flags: number, instance: number) =>
    record(
      deckRecord.pageLines,
      instance,
      record(deckRecord.pageLinesHead, 0, u16(0), u16(flags)),
      record(deckRecord.string, 0, wide('May 1999')),
      record(deckRecord.string, 2, wide('Foot')),
    )
  // The document's lines apply to a slide without its own, so the first shows date, footer and
  // number. The second brings lines with only 0x20 set, which leaves the footer. The third is a
  // title slide, which the deck leaves bare, and the fourth shows nothing because of its flags.
  const deck = {
    master: { ...master, shapes: [room(7, 0), room(9, 60), room(8, 120)] },
    slides: [{}, { records: [lines(0x20, 0)] }, { layout: 0 }, { flags: 6 }],
    records: [lines(0x2d, 3)],
    leavesTitlesBare: true,
  }
  const { objects, slides } = convertDeck(deck)
  expect(slides.map(textOf)).toEqual(['May 1999Foot', 'Foot', '', ''])
  // The number is a node of its own and adds nothing to `textOf`, so the texts above can't tell
  // whether it is there.
  expect(objects().flatMap(object => nodesOfType(object, 'page_number'))).toHaveLength(1)
})

it('shows a master in the colours of the slide', () => {
  const boxOfMaster = { options: { 385: 0x0800_0004 } }
  const own = scheme.map((color, index) => (index === 4 ? [1, 2, 3] : color))
  const { masters, slides } = convertDeck({
    master: { ...master, shapes: [boxOfMaster] },
    slides: [{}, { flags: 5, colors: own }, {}],
  })
  // Follows each slide to the master it names. The second slide needs a variant painted with its
  // own fifth colour, and the third shows that this leaves the shared master green.
  const fills = slides.map(({ attrs }) => {
    const below = masters.find(one => one.attrs?.id === attrs?.master_id)!
    return nodesOfType(below, 'shape')[0]?.attrs?.fill_config
  })
  expect(fills).toMatchObject([{ fill: '#00ff00' }, { fill: '#010203' }, { fill: '#00ff00' }])
})

it('has shapes that reach over the edge of a slide in their place', () => {
  const { objects } = convertDeck({ slides: [{ shapes: [{ place: [-60, 120, 600, 90] }] }] })
  expect(objects()[0]?.attrs?.transform).toMatchObject({
    left: -10,
    top: 20,
    width: 100,
    height: 15,
  })
})

it('lets shapes take from their model what they leave open, and groups scale their members', () => {
  // The lowest byte of a colour is red, so 0x00ff_0000 is blue. 19 050 EMU at 9525 to the pixel
  // make a stroke of 2.
  const painted = { 385: 0x00ff_0000, 447: 0x0010_0010, 459: 19_050, 511: 0x0008_0008 }
  const model = { id: 7, role: [placeholder(1)], options: painted }
  const { objects } = convertDeck({
    master: { ...master, shapes: [model] },
    slides: [
      {
        shapes: [
          {
            place: [600, 600, 1200, 600],
            members: [{ place: [0, 0, 50, 100], options: { 769: 7 } }, { place: [50, 0, 50, 50] }],
          },
        ],
      },
    ],
  })
  // The members span 100 by 100 in the group's own lengths, and the group is 200 by 100 px. Widths
  // therefore double and heights stay: the second member goes from left 50 to 100, and from 50 by
  // 50 to 100 by 50.
  expect(objects()).toMatchObject([
    {
      type: 'object_group',
      attrs: { transform: { left: 100, top: 100, width: 200, height: 100 } },
      content: [
        {
          attrs: { transform: { left: 0, top: 0, width: 100, height: 100 } },
          content: [
            { attrs: { fill_config: { fill: '#0000ff' }, stroke_config: { 'stroke-width': 2 } } },
          ],
        },
        { attrs: { transform: { left: 100, top: 0, width: 100, height: 50 } } },
      ],
    },
  ])
})

it('has the rows of a table grow with their text, whatever height they were stored with', () => {
  const cell = (words: string, place: TestShape['place']) => ({ place, text: text(4, words) })
  const line = { preset: 20, options: { 448: 0x0000_00ff, 459: 12_700, 511: 0x0008_0008 } }
  const members: TestShape[] = [
    cell('head', [0, 0, 100, 1]),
    cell('a', [0, 1, 50, 1]),
    cell('b', [50, 1, 50, 1]),
    { ...line, place: [0, 1, 100, 0] },
    // across the last cell
    { ...line, options: { ...line.options, 448: 0x00ff_0000 }, place: [50, 1, 50, 1] },
  ]
  // The frame is 96 px high, which would make two rows of 48. The expected height of 1 leaves the
  // rows to grow with what they contain.
  const table = { place: [576, 576, 1152, 576] as const, options: { 927: 1 }, members }
  const { objects } = convertDeck({ slides: [{ shapes: [table] }] })
  const rows = nodesOfType(objects()[0]!, 'table_row')
  expect(rows.map(row => [row.attrs?.height, textOf(row)])).toEqual([
    [1, 'head'],
    [1, 'ab'],
  ])
  // The second cell is skipped because the head spans both columns. The red line between the rows
  // is a border of the cells on either side, while the blue one runs diagonally and must not
  // replace it.
  const [head, , below, crossed] = nodesOfType(objects()[0]!, 'table_cell')
  expect(head?.attrs).toMatchObject({ colspan: 2, borderBottomColor: '#ff0000' })
  expect(below?.attrs).toMatchObject({ borderTopColor: '#ff0000', borderBottomWidth: 0 })
  expect(crossed?.attrs?.borderTopColor).toBe('#ff0000')
})

it('shows all cells of a table that lie over each other, also where it has gaps', () => {
  const cell = (words: string, place: TestShape['place']) => ({ place, text: text(4, words) })
  const members = [
    cell('a', [0, 0, 50, 10]),
    cell('b', [0, 0, 50, 10]),
    cell('c', [90, 90, 10, 10]),
  ]
  const table = { place: [576, 576, 1152, 576] as const, options: { 927: 1 }, members }
  const { objects } = convertDeck({ slides: [{ shapes: [table] }] })
  expect(textOf(objects()[0]!)).toBe('abc')
})

it('keeps the text of a mirrored shape upright, and in its middle as a whole', () => {
  const flipped = { flags: 0x80, options: { 133: 2, 135: 4 }, text: text(4, 'a') }
  const { objects } = convertDeck({ slides: [{ shapes: [flipped] }] })
  const [shown] = objects().filter(object => textOf(object) === 'a')
  // Upright: its height counts downwards.
  expect(shown?.attrs?.transform).toMatchObject({ top: 0, height: 96 })
  expect(shown?.attrs?.transform).not.toHaveProperty('deg')
  expect(nodesOfType(shown!, 'paragraph')[0]?.attrs?.textAlign).toBe('center')
})

it('keeps the lines of a text that wraps as they are aligned, in the middle of its shape', () => {
  const leftOf = (anchor: number) => {
    const shape = { options: { 135: anchor }, text: text(4, 'a') }
    const [shown] = convertDeck({ slides: [{ shapes: [shape] }] }).objects()
    const [block] = nodesOfType(shown!, 'shape_text_block')
    return Number(Object(block?.attrs?.padding).left)
  }
  expect(leftOf(3) - leftOf(0)).toBeGreaterThan(20)
})

it('shows a picture of the deck, and leaves hidden slides out of the show', async () => {
  // 17 bytes precede the data: one id of 16, as the lowest bit of the instance 0x6e0 is clear, and
  // one more byte. What remains, 1, 2, 3, is 'AQID' in base64.
  const png = record(0xf01e, 0x6e0, new Array(17).fill(0), [1, 2, 3])
  const entry = [...new Array(28).fill(0), ...u32(0), ...u32(0)]
  const pictures = record(recordType.pictures, 1, record(recordType.picture, 6, entry))
  const hidden = record(deckRecord.showSettings, 0, u32(0), u32(0), u16(0), u16(4), u32(0))
  // Text takes the colour that stands beside its picture.
  const letters = { 192: wide('Fin\0'), 384: 2, 385: 0x99ccff, 390: 1, 447: 0x0010_0010 }
  const onGround = { 260: 1, 385: 0x99ccff, 447: 0x0010_0010 }
  const shapes = [{ preset: 75, options: { 260: 1 } }, { options: letters }]
  const { images, objects, slides } = convertDeck({
    master,
    slides: [{ shapes: [...shapes, { preset: 75, options: onGround }], records: [hidden] }],
    records: [record(deckRecord.sharedDrawing, 0, record(recordType.allDrawings, 0, pictures))],
    pictures: png,
  })
  const name = objects()[0]?.content?.[0]?.attrs?.file_id as string
  expect(await images.urlOf(name)).toBe('data:image/png;base64,AQID')
  expect(slides[0]?.attrs?.is_visible).toBe(false)
  expect(marks(nodesOfType(objects()[2]!, 'text')[0]).color).toBe('#ffcc99')
  const [ground] = nodesOfType(objects().at(-2)!, 'shape')
  expect(ground?.attrs?.fill_config).toMatchObject({ fill: '#ffcc99' })
})

it('ends soon whatever is damaged', () => {
  // A hundred groups inside each other test the depth, and the master's shape 1, which names
  // itself as its model, tests a circle. The text beside them must still come out.
  const deep = (depth: number): object => ({ members: depth ? [deep(depth - 1)] : [] })
  const file = buildPpt({
    master: { ...master, shapes: [{ id: 1, options: { 769: 1 } }] },
    slides: [{ shapes: [deep(100), { options: { 769: 1 }, text: text(0, 'text') }] }],
  })
  expect(textOf(convert(file).slides[0]!)).toBe('text')
  // The limit of a test ends this one where a damaged number makes the reader count for long.
  for (let at = 0x600; at < file.length; at += 31) {
    const broken = file.slice()
    broken.fill(0xff, at, at + 4)
    try {
      convert(broken)
    } catch {
      // It has no slides any more.
    }
  }
})

it('reads the newer of two presentations that a file has for older programs, too', () => {
  const newer = new CompoundFile(buildPpt({ slides: [{ shapes: [] }] }))
  const bytes = packStreams({
    PP97_DUALSTORAGE: new Uint8Array(),
    'PowerPoint Document': new Uint8Array(5000),
    'Current User': newer.read('Current User')!,
    'POWERPOINT DOCUMENT': newer.read('PowerPoint Document')!,
  })
  // The last two streams lie in the folder that the first one is made.
  const view = new DataView(bytes.buffer)
  // The header takes one sector of 512 bytes and has the first sector of the directory at 0x30.
  // Entries are 128 bytes long, with the root first. The changes below turn entry 1 into a folder,
  // make entry 3 its child and end the chain of siblings at entry 2, so that the newer streams
  // belong to the folder.
  const directory = (1 + view.getUint32(0x30, true)) * 512
  view.setUint8(directory + 128 + 0x42, 1)
  view.setUint32(directory + 128 + 0x4c, 3, true)
  view.setUint32(directory + 256 + 0x48, 0xffff_ffff, true)
  expect(convert(bytes).slides).toHaveLength(1)
})
