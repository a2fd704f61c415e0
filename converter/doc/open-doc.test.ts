/*
 * Builds old Word files byte by byte, opens them with `openDoc`, and checks the document that
 * comes out, for sound files as well as damaged ones. Most tests pass a description to `buildDoc`
 * or `buildOlderDoc`, in some cases overwrite bytes of the result, and then look either at the
 * blocks after `convertDocx` or at the XML parts that the opened file hands out. Formats are given
 * as raw modifiers, and tables as raw bytes, so places and lengths in them have to agree with the
 * text that is built. Texts are compared in the form of `textOf`, where a bar stands at the end of
 * each paragraph.
 */
import { describe, expect, it, vi } from 'vitest'
import { CompoundFile } from '../container/compound-file.ts'
import { ReadingBudget } from '../container/reading-budget.ts'
import type { StreamFolder } from '../container/stream-file.ts'
import type { NodeJson } from '../document-json.ts'
import { convertDocx } from '../docx/convert-docx.ts'
import { marksOf, rootPart, textOf } from '../docx/testing/convert-body.ts'
import { addChartFile } from '../odf/chart/add-chart-file.ts'
import { makeOdf } from '../odf/testing/make-odf.ts'
import { childElement, elements, wholeText } from '../xml/xml-element.ts'
import { headPlaces, tableNumbers } from './document-head.ts'
import { openDoc } from './open-doc.ts'
import {
  buildDoc,
  modifier,
  type TestFile,
  type TestParagraph,
  u16,
  u32,
} from './testing/build-doc.ts'
import { buildOlderDoc } from './testing/build-older-doc.ts'

const read = (file: TestFile) => readBytes(buildDoc(file))

/**
 * Gives both views of a file: `opened` for its XML parts, and `blocks` for the content after the
 * whole conversion. The budget is made anew for each call, so nothing that one file uses up counts
 * against the next one.
 */
function readBytes(bytes: Uint8Array) {
  const opened = openDoc(new CompoundFile(bytes), new ReadingBudget())
  const payload = convertDocx(opened, { nameOf: part => part, nameOfDrawing: svg => svg })
  return { opened, blocks: rootPart(payload, 'edit_area').content! }
}

/** The file with a damaged place in what its text begins with, mostly a whole sector */
function withoutHead(file: Uint8Array, byte = 0, from = 0, to = 512): Uint8Array {
  // The head is found by its first two bytes, EC A5, since its place depends on how the container
  // was built. `from` and `to` count from there, and `to` is no longer part of the damage.
  const start = file.findIndex((_, at) => file[at] === 0xec && file[at + 1] === 0xa5)
  // The copy matters: several tests read the sound file after the damaged one and compare the two.
  return file.slice().fill(byte, start + from, start + to)
}

/** The file with other numbers at places of what its text begins with */
function withNumbers(file: Uint8Array, numbers: Readonly<Record<number, number>>): Uint8Array {
  // Each key is a place in the head and each number takes four bytes there, low byte first.
  // Neighbouring places must therefore be at least four apart, or one number overwrites part of
  // another.
  const start = file.findIndex((_, at) => file[at] === 0xec && file[at + 1] === 0xa5)
  const changed = file.slice()
  for (const [at, number] of Object.entries(numbers)) changed.set(u32(number), start + Number(at))
  return changed
}

/**
 * Places in the head where the lengths of the texts stand, counted in characters with their
 * paragraph ends. The texts follow each other, so lowering the length of the body turns what comes
 * behind it into notes or boxes.
 */
const [bodyLength, footnotesLength, endnotesLength, boxesLength] = [0x4c, 0x50, 0x60, 0x64] as const

/** Outline, colours, size in px and text. */
const shapesIn = (nodes: readonly NodeJson[]): unknown[][] =>
  nodes.flatMap(node => {
    // Other nodes are searched through to their children. The search ends at a shape, so a shape
    // within another one isn't listed by itself, but its text is part of the last item of the
    // outer one.
    if (node.type !== 'shape' && node.type !== 'connector') return shapesIn(node.content ?? [])
    const { type, fill, stroke, width, height } = node.attrs!.config as Record<string, unknown>
    return [[type, fill, stroke, width, height, textOf(node.content ?? [])]]
  })

/**
 * The carriage return is a character of its own in the file: `plain('text')` takes up five places,
 * which the tables of places below have to count.
 */
const plain = (text: string): TestParagraph => ({ runs: [[`${text}\r`]] })

/**
 * Characters such as 0x01 or 0x13 have a special meaning in a text where this modifier marks them,
 * so most runs with fields, pictures or notes carry it.
 */
const isSign = modifier(0x0855, 1)
const bold = modifier(0x0835, 1)

describe('the text of an old Word file', () => {
  it('is read in its order from pieces of both widths', () => {
    // The middle paragraph has letters that need two bytes each, while the others fit into one, so
    // the text needs pieces of both kinds. The character 0x1f is a hyphen that shows at line ends,
    // which Unicode has as U+00AD.
    const last = plain('Four-\x1fteen')
    const { blocks } = read({ paragraphs: [plain('One'), plain('Два — три'), last] })
    expect(textOf(blocks)).toBe('One|Два — три|Four-\u00adteen|')
  })

  it.each([
    [0, 0, 512],
    [0xa5, 0, 512],
    // Names another stream for the tables.
    [0xff, 0, 32],
    [0, 32, 232],
    // Names tables where there are none.
    [0xff, 154, 512],
  ])('keeps its words and their look without its beginning (%i from %i to %i)', (...damage) => {
    // The title has its look from a style and the word in the middle from its own run, so the
    // marks can agree at the end only if both the styles and the formats of characters are found
    // again.
    const title = { runs: [['Title\r']], style: 1, modifiers: [modifier(0x2403, 1)] } as const
    const text = { runs: [['some '], ['bold', bold], [' words\r']] } as const
    const styles = [{ name: 'heading 1', run: modifier(0x4a43, ...u16(40)) }]
    // Begins like the list of the text's pieces, but names a place outside of the file.
    const commentRangeTags = [2, ...[16, 0, 5].flatMap(u32), 0, 0, ...u32(0xff_ffff), 0, 0]
    // The decoy is consistent in its lengths: 16 bytes are the places 0 and 5 with four bytes
    // each, and one record of eight bytes. Just the place in that record, 0xffffff, tells that it
    // isn't the list of pieces.
    const file = buildDoc({ paragraphs: [title, text], styles, tables: { commentRangeTags } })
    const damaged = readBytes(withoutHead(file, ...damage)).blocks
    expect(textOf(damaged)).toBe('Title|some bold words|')
    expect(marksOf(damaged)).toEqual(marksOf(readBytes(file).blocks))
  })

  it.each([
    ['where they are its last texts', [], 'text|', 'Logo'],
    ['but not what may be another text', [plain('Note')], 'text|Logo||||Note|', ''],
  ])('has its headers without its beginning, %s', (_, behind, body, header) => {
    // Here the last section ends: "text" and "Logo" take five characters each with their ends, and
    // the three empty paragraphs one each, which makes 13. "Note" adds five more, so the end is 18
    // in the second case.
    const end = 13 + behind.length * 5
    const sections = [...[0, end].flatMap(u32), ...new Array(8).fill(0), ...u32(-1)]
    // Behind the lines above notes, the second text is that of usual pages.
    const headerTexts = [...new Array(8).fill(0), ...new Array(6).fill(6)].flatMap(u32)
    // Of the places of headers, the eighth is 0 and the ninth is 6, so the text with index 7 has
    // six characters: "Logo", its end, and one more paragraph end. All others are empty. That
    // index is also the number in the name of the part, `header7.xml`.
    const paragraphs = [...['text', 'Logo', '', '', ''].map(plain), ...behind]
    const file = buildDoc({ paragraphs, tables: { sections, headerTexts } })
    // Without the head, nothing tells how long the body is. What stands behind the last section
    // can be taken for headers, but in the second case the sections reach over "Note", and so
    // everything stays in the body.
    const { opened, blocks } = readBytes(withoutHead(file))
    expect(textOf(blocks)).toBe(body)
    expect(wholeText(opened.readXml('word/header7.xml')!)).toBe(header)
  })

  it.each([
    ['the list of its pieces', { pieces: [0, 0] }],
    ['all lists', { pieces: [], characterPages: [], paragraphPages: [], styles: [] }],
  ])('keeps its words and their look without %s', (_, tables) => {
    const narrow = { runs: [['some '], ['bold', bold], [' words\r']] } as const
    // The 300 signs take 600 bytes, more than one sector of 512. Their low bytes run through all
    // 256 values, among them 0x0d and 0, so a reader that takes wide text for narrow would find
    // paragraph ends and zeros within it.
    const signs = Array.from({ length: 300 }, (_sign, index) => 0x4e01 + index)
    const wide = { runs: [[String.fromCharCode(...signs)], ['\u4e8c\r', bold]] } as const
    // Without a list of pieces, the order in the file is the only one left, so the paragraphs have
    // to be stored in the order in which they are read.
    const file = { paragraphs: [narrow, wide, narrow], isOrdered: true }
    // The damaged file is measured against the sound one rather than against fixed marks, so the
    // test says that nothing changes, whatever the look of these runs is.
    const [sound, damaged] = [read(file).blocks, read({ ...file, tables }).blocks]
    expect(textOf(damaged)).toBe(textOf(sound))
    expect(marksOf(damaged)).toEqual(marksOf(sound))
  })

  it('has a page number for a zero that is marked as a sign, and nothing for those of a damaged place', () => {
    const symbol = modifier(0x6a09, 0, 0, ...u16(0xf0b0))
    // Three zeros stand in a row between "a" and "b": a plain one, one marked as a sign, and one
    // with a symbol but no mark. Such a row counts as damage. The lone marked zero behind "b" is
    // the one that becomes a page number.
    const runs = [['a\0'], ['\0', isSign], ['\0', symbol], ['b'], ['\0', isSign], ['\r']] as const
    const { opened } = read({ paragraphs: [{ runs }] })
    const text = JSON.stringify(opened.readXml('word/document.xml'))
    expect(text.match(/w:(?:pgNum|sym)"/g)).toEqual(['w:pgNum"'])
  })

  it('leaves out pieces that were deleted, also without its beginning', () => {
    // "gone" comes first in the file, and refers to the first list of changes.
    const [gone, kept] = [1024, 1028].map(place => u32((place * 2) | 0x4000_0000))
    // Two pieces, from 0 to 4 and from 4 to 9. Each record has two bytes of flags, the place, and
    // two bytes for its changes. In the place of a narrow piece the byte is doubled and bit 30 is
    // set: 1024 becomes 0x40000800.
    const table = [...[0, 4, 9].flatMap(u32), 0, 0, ...gone!, 1, 0, 0, 0, ...kept!, 0, 0]
    // A list of changes begins with 1 and its length, here six bytes: two modifiers with a code of
    // two bytes and a value of one. Bold comes first, so the deletion is found only by reading the
    // list to its end.
    const changes = [1, ...u16(6), ...bold, ...modifier(0x0800, 1)]
    // The lists of changes stand before the table of pieces, which begins with 2 and a length of
    // four bytes. The table has 28 bytes: three places of four and two records of eight.
    const pieces = [...changes, 2, ...u32(table.length), ...table]
    const file = buildDoc({ paragraphs: [{ runs: [['gonekept\r']] }], tables: { pieces } })
    const texts = [file, withoutHead(file)].map(bytes => textOf(readBytes(bytes).blocks))
    expect(texts).toEqual(['kept|', 'kept|'])
  })

  it('has nothing in place of a piece that is damaged in the list', () => {
    const kept = u32((1028 * 2) | 0x4000_0000)
    // The eight zeros are the whole record of the first piece, whose place is thus 0, where no
    // text can be. The second one is sound and begins four bytes behind the first, at 1028.
    const table = [...[0, 4, 9].flatMap(u32), ...new Array(8).fill(0), 0, 0, ...kept, 0, 0]
    const pieces = [2, ...u32(table.length), ...table]
    const { blocks } = read({ paragraphs: [plain('lostkept')], tables: { pieces } })
    // None of the letters of the lost piece appear, and none are guessed from elsewhere in the
    // file. What remains of it is an empty paragraph before "kept".
    expect(textOf(blocks)).toBe('|kept|')
  })

  it('begins with its first piece, also where the list has lost the place of that', () => {
    // The letter "ł" makes this text wide, so each of the five characters of the first piece takes
    // two bytes. The second piece begins at 1024 + 5 * 2 = 1034, without the bit that marks narrow
    // text.
    const table = [...[0, 5, 10].flatMap(u32), ...new Array(8).fill(0), 0, 0, ...u32(1034), 0, 0]
    const pieces = [2, ...u32(table.length), ...table]
    const file = buildDoc({ paragraphs: [plain('łost kept')], tables: { pieces } })
    // The record of the first piece has no place, but the head says where the text starts, and
    // that is enough to find this one piece.
    const { blocks } = readBytes(withNumbers(file, { [headPlaces.textStart]: 1024 }))
    expect(textOf(blocks)).toBe('łost kept|')
  })

  it.each([
    ['', [], 'text|box|'],
    [', but for those that may have been deleted', modifier(0x0800, 1), 'text|'],
  ])('has the texts of boxes behind it where their places are lost%s', (_, look, expected) => {
    // The body has six characters: "text", the sign that holds a drawing, and the paragraph end.
    // The box text behind it has four. Those are the two lengths written into the head below.
    const paragraphs = [{ runs: [['text'], ['\u0008', look], ['\r']] as const }, plain('box')]
    const file = buildDoc({ paragraphs, tables: { drawings: [0] } })
    // Behind 0x9a, the head has eight bytes for each table, its place and then its length, so
    // adding 4 gives the length. A length of a million reaches beyond the file, which makes the
    // table of drawings unreadable.
    const drawingsLength = 0x9a + tableNumbers.drawings * 8 + 4
    const numbers = { [bodyLength]: 6, [boxesLength]: 4, [drawingsLength]: 1e6 }
    // Where the sign of the drawing was deleted, its box may have gone with it. Nothing tells
    // which box belongs to which sign any more, so the text is then left out rather than shown.
    expect(textOf(readBytes(withNumbers(file, numbers)).blocks)).toBe(expected)
  })

  it('leaves out what was deleted, and what may have been where its format is lost', () => {
    const gone = ['gone, ', modifier(0x0800, 1)] as const
    const runs = [gone, ['kept, '], gone, ['kept\r']] as const
    const tables = { changeAuthors: new Array(30).fill(0) }
    const file = buildDoc({ paragraphs: [{ runs }], tables, isOrdered: true })
    expect(textOf(readBytes(file).blocks)).toBe('kept, kept|')
    // The page of formats begins with the places of the runs.
    const places = file.findIndex((_, at) => file[at] === 0xec && file[at + 1] === 0xa5) + 1536
    // Overwrites one of the places in the page of formats. Each has four bytes, so byte 8 is where
    // the second "gone, " begins, and byte 12 is where the last "kept" begins.
    const damaged = (byte: number, at: number) =>
      textOf(readBytes(file.slice().fill(byte, places + at, places + at + 4)).blocks)
    // A wrong place takes the format from the runs next to it, and a run without a format may have
    // been deleted. With the fourth place at 0, the last "kept" is left out; with the third one at
    // 0xffffffff, it is the "kept, " before it.
    expect(damaged(0, 12)).toBe('kept, |')
    expect(damaged(0xff, 8)).toBe('kept|')
    // With the whole page gone, no run could be told from a deleted one, so the file is refused
    // instead of showing text that its writer had removed.
    expect(() => readBytes(file.slice().fill(0, places, places + 512))).toThrow('deleted')
  })

  it('keeps its notes without the lists of them, each kind by the style of its numbers', () => {
    const [one, other] = [1, 2].map(style => modifier(0x4a30, ...u16(style)))
    const body = { runs: [['a'], ['\x02', other!], ['b'], ['\x02', one!], ['\r']] } as const
    const note = (text: string, style: readonly number[]) =>
      ({ runs: [['\x02', style], [`${text}\r`]] }) as const
    // In the body the endnote comes first, with the second style, so the order of the references
    // can't tell the kinds apart. The notes themselves repeat the style of their reference, and
    // that is what joins them.
    const paragraphs = [body, note('foot', one!), plain(''), note('end', other!), plain('')]
    const file = buildDoc({ paragraphs })
    // Body: "a", a sign, "b", a sign and the end make 5. Footnotes: sign, "foot" and its end, and
    // the empty paragraph make 7. Endnotes likewise make 6 with "end".
    const lengths = { [bodyLength]: 5, [footnotesLength]: 7, [endnotesLength]: 6 }
    const { opened } = readBytes(withNumbers(file, lengths))
    const [footnotes, endnotes] = ['footnotes', 'endnotes'].map(kind =>
      wholeText(opened.readXml(`word/${kind}.xml`)!),
    )
    expect([footnotes, endnotes]).toEqual(['foot', 'end'])
    const text = JSON.stringify(opened.readXml('word/document.xml'))
    expect(text).toMatch(/"a".*w:endnoteReference.*"b".*w:footnoteReference/)
  })

  it('shows the result of a field, as a link where it is one', () => {
    // A field begins with 0x13; up to 0x14 stands its instruction, then its result up to 0x15. The
    // instruction must not show up in the text, but the link is taken from it.
    const runs = [
      ['see '],
      ['\x13', isSign],
      [' HYPERLINK "https://example.org/" '],
      ['\x14', isSign],
      ['there'],
      ['\x15', isSign],
      ['\r'],
    ] as const
    const { blocks } = read({ paragraphs: [{ runs }] })
    expect(textOf(blocks)).toBe('see there|')
    expect(marksOf(blocks)[1]).toContain('link')
  })

  it('shows the boxes of a form as they are ticked', () => {
    // Each blank is described in 26 bytes: a head of 6, what kind it is with the answer, and no texts.
    const blank = (bits: number) => [
      ...u32(26),
      ...u16(6),
      ...u32(-1),
      ...u16(bits),
      ...u32(0),
      0,
      0,
      0,
      0,
      0,
      0,
      0,
      0,
      0,
      0,
    ]
    // `place` is the byte in the data at which the blank of this sign begins. Each blank has 26
    // bytes, so the second one begins at 26.
    const box = (place: number) =>
      [
        ['\x13', isSign],
        [' FORMCHECKBOX '],
        ['\x01', isSign, modifier(0x0806, 1), modifier(0x6a03, ...u32(place))],
        ['\x14\x15', isSign],
      ] as const
    const paragraphs = [{ runs: [...box(0), ...box(26), ['\r']] as const }]
    // The lowest bits say that the blank is a box to tick, and the answer begins at bit 2. The
    // value 1 is therefore an empty box, and 1 | (1 << 2) = 5 a ticked one.
    const { blocks } = read({ paragraphs, data: [...blank(1), ...blank(1 | (1 << 2))] })
    expect(textOf(blocks)).toBe('☐☒|')
  })

  it('has no more choices in its forms than a file may have elements, however many blanks share a list', () => {
    const count = 300
    // A head of 6 bytes, the kind of blank, no name, the first choice, five empty texts, and the list.
    const noTexts = new Array<number>(26).fill(0)
    // Each choice is an empty text, given by two zero bytes for its length. So 300 choices cost
    // the file 600 bytes, but each still counts as an element once it is read.
    const list = [...u16(-1), ...u16(count), ...u16(0), ...new Array<number>(2 * count).fill(0)]
    const blank = [...u16(6), ...u32(-1), ...u16(2), ...u32(0), ...noTexts, ...list]
    const sign = [isSign, modifier(0x0806, 1), modifier(0x6a03, ...u32(0))] as const
    // All ten signs name byte 0 of the data and share one list. A single reading of it has 300
    // choices and stays below the limit of 2000, but ten of them make 3000. The budget has to
    // count each use, not each stored list.
    const runs = [
      ['\x13', isSign],
      ['\x01'.repeat(10), ...sign],
      ['\x14\x15', isSign],
      ['\r'],
    ] as const
    // The length at the beginning counts its own four bytes, too.
    const file = buildDoc({ paragraphs: [{ runs }], data: [...u32(blank.length + 4), ...blank] })
    const budget = new ReadingBudget(undefined, { unpacked: 1e6, text: 1e6, elements: 2000 })
    expect(() => openDoc(new CompoundFile(file), budget)).toThrow('too many elements')
  })
})

it('takes formats from the style below, which characters may be unlike', () => {
  const styles = [{ name: 'Loud', base: 0, run: [...bold, ...modifier(0x4a43, ...u16(40))] }]
  // The value 0x81 means the opposite of what the style says, unlike 0 and 1, which set it
  // outright. The style is bold, so these characters are not. The size of 40 is in half points and
  // gives 20.
  const runs = [['loud '], ['not bold\r', modifier(0x0835, 0x81)]] as const
  const marks = marksOf(read({ styles, paragraphs: [{ style: 1, runs }] }).blocks)
  expect(marks[0]).toContain('strong')
  expect(marks[0]).toContain('font_size 20')
  expect(marks[1]).not.toContain('strong')
  // Characters may have a style of their own, which counts, too.
  const own = modifier(0x4a30, ...u16(1))
  // Here the paragraph keeps the usual style and the characters name the bold one themselves. The
  // opposite then refers to that style, so the text isn't bold either.
  const quiet = [['quiet\r', own, modifier(0x0835, 0x81)]] as const
  const [ownMarks] = marksOf(read({ styles, paragraphs: [{ runs: quiet }] }).blocks)
  expect(ownMarks).not.toContain('strong')
})

it.each([
  ['page', '\x0c'],
  ['column', '\x0e'],
])('ends a paragraph with its %s where its format ends there, too', (_what, end) => {
  // The first paragraph has no carriage return: the break itself is its last character, and its
  // centring ends there. In the second one the same character stands in the middle of a paragraph.
  const centred = modifier(0x2461, 1)
  const { blocks } = read({
    paragraphs: [{ runs: [[`Pause${end}`]], modifiers: [centred] }, plain(`Part${end}two`)],
  })
  const centredTexts = blocks.filter(({ attrs }) => attrs?.textAlign === 'center')
  expect([textOf(centredTexts), textOf(blocks)]).toEqual([
    'Pause|',
    expect.stringMatching(/Part.*two/),
  ])
})

it('has no empty line at the top of a column where the one before ends together with a paragraph', () => {
  const { blocks } = read({ paragraphs: [{ runs: [['One\x0e']] }, plain('Two')] })
  // Exactly three blocks: the break must not leave an empty paragraph behind it, which would push
  // "Two" down by a line.
  expect(blocks.map(({ type }) => type)).toEqual(['paragraph', 'page_break', 'paragraph'])
})

it('has text on the side of the paper that the file names, whoever says that it runs from right to left', () => {
  const runsLeft = modifier(0x2441, 1)
  const onPaper = modifier(0x2403, 2)
  const styles = [{ name: 'Arabic', base: 0, paragraph: runsLeft }]
  const runs = [['\u0645\r']] as const
  // Alignment on paper names a side that doesn't turn with the direction of the text. Whether the
  // direction comes from the style or from the paragraph, it has to be known before that side is
  // translated, or the two results would differ.
  const [byStyle] = read({ styles, paragraphs: [{ style: 1, runs, modifiers: [onPaper] }] }).blocks
  const [byItself] = read({ paragraphs: [{ runs, modifiers: [runsLeft, onPaper] }] }).blocks
  expect(byStyle!.attrs).toEqual(byItself!.attrs)
})

it('indents text that runs from right to left once, though the file says it on paper and by direction', () => {
  const runsLeft = modifier(0x2441, 1)
  // Both modifiers say 600 for the same edge, one of them by the side of the paper and the other
  // by the direction of the text. The result must be 600 in both cases, neither 1200 nor an indent
  // at each side.
  const [onPaper, byDirection] = [modifier(0x840e, ...u16(600)), modifier(0x845e, ...u16(600))]
  const indents = [[onPaper, byDirection], [onPaper]].map(modifiers => {
    const runs = [['\u05d0\r']] as const
    const { opened } = read({ paragraphs: [{ runs, modifiers: [runsLeft, ...modifiers] }] })
    return /"w:ind","attributes":(\{.*?\})/.exec(
      JSON.stringify(opened.readXml('word/document.xml')),
    )?.[1]
  })
  expect(indents).toEqual(['{"w:left":"600"}', '{"w:left":"600"}'])
})

it.each([
  ['raised', [modifier(0x4845, ...u16(8))], 'superscript'],
  ['lowered', [modifier(0x4845, ...u16(-8))], 'subscript'],
  ['narrowed', [modifier(0x4852, ...u16(90))], 'letter_spacing -0.5'],
  ['shaded', [modifier(0x0839, 1)], 'text_shadow'],
  // Boxes to tick are written so.
  ['framed', [modifier(0x6865, 4, 1, 1, 0)], 'text_frame #000000'],
])('has %s letters', (_look, modifiers, mark) => {
  // The run with the look consists of blanks, since a frame or a shade has to survive there, too.
  // The letter behind it has no modifier and shows that the look ends with its run.
  const { blocks } = read({ paragraphs: [{ runs: [['  ', ...modifiers], ['a\r']] }] })
  const [own, others] = marksOf(blocks)
  expect([own?.includes(mark), others?.includes(mark)], own).toEqual([true, false])
})

it('stresses Chinese words by dots below them', () => {
  const paragraphs = [{ runs: [['务必\r', modifier(0x2a34, 1)]] }] as const
  const { blocks } = read({ eastAsia: 0x804, paragraphs })
  expect(blocks[0]!.content![0]!.marks).toMatchObject([{ _: 'emphasis_marks', below: true }])
})

it('has wider spaces in rows where an East Asian program says so, which others leave unsaid', () => {
  const spacingIn = (eastAsia: number, bits: number) => {
    // Byte 9 of the settings has a bit, 0x80, that turns the wider spaces off. So zero means on
    // for an East Asian program, while a program of another language leaves the spaces alone even
    // then.
    const settings = new Array(84).fill(0).with(9, bits)
    const { blocks } = read({ eastAsia, paragraphs: [plain('a    b')], tables: { settings } })
    return marksOf(blocks).some(marks => marks.includes('letter_spacing'))
  }
  const [chinese, english] = [0x804, 0x409]
  expect(spacingIn(chinese, 0)).toBe(true)
  expect(spacingIn(chinese, 0x80)).toBe(false)
  expect(spacingIn(english, 0)).toBe(false)
})

it('writes capitals as the language of the text has them', () => {
  const [caps, language] = [modifier(0x083b, 1), (id: number) => modifier(0x4873, ...u16(id))]
  // Two languages in one paragraph: 0x41f is Turkish, where the capital of "i" keeps its dot, and
  // 0x409 is English. The language has to be asked for each run, not for the whole document.
  const runs = [['i', caps, language(0x41f)], ['i', caps, language(0x409)], ['\r']] as const
  expect(textOf(read({ paragraphs: [{ runs }] }).blocks)).toBe('İI|')
})

it('reads files of 1995 in the character sets of their fonts, or else of their language', () => {
  const russian = 0x419
  // Files this old have modifiers with codes of one byte: 85 takes one byte of value and 93 takes
  // two, the number of a font. `modernList` brings them into the form that the rest of the reader
  // knows.
  const [bold, font] = [85, 93]
  const runs = [
    [[0xc4, 0xe0, 0x2c, 0x20]],
    // What comes before is a sign that was cut short.
    [[0xed, 0xe5, 0xf2, 0x2c, 0x20], 74, 1, 0, bold, 1],
    [[0xf8, 0x0d], font, 1, 0],
  ] as const
  // The first font has the character set 0 and the second one 238. Only the last run names the
  // second font, so its 0xf8 is "ř", where the Russian set would have "ш". The other runs are read
  // in the set of the language.
  const easternEurope = 238
  const payload = convertDocx(
    openDoc(
      new CompoundFile(buildOlderDoc(russian, runs, [0, easternEurope])),
      new ReadingBudget(),
    ),
    { nameOf: part => part, nameOfDrawing: svg => svg },
  )
  const blocks = rootPart(payload, 'edit_area').content!
  expect(textOf(blocks)).toBe('Да, нет, ř|')
  // The cut sign, code 74, says that it has one byte where three are read. It is dropped, but its
  // length still leads to the next modifier, so the second run is bold.
  expect(marksOf(blocks).map(marks => marks.includes('strong'))).toEqual([false, true, false])
})

it.each([
  ['beginning', 0, 512],
  ['length', 0x34, 0x58],
])('reads files of 1995 that lost their %s', (_, from, to) => {
  // The byte 0xe1 is "α" in the Greek set of the second font and "á" in the usual one of English.
  // The expected text thus proves that the list of fonts was found, too, and not just the letters.
  const [bold, font, greek] = [85, 93, 161]
  const runs = [
    [[0x61, 0x20], bold, 1],
    [[0xe1, 0x0d], font, 1, 0],
  ] as const
  const bytes = buildOlderDoc(0x409, runs, [0, greek])
  const start = bytes.findIndex((_byte, at) => bytes[at] === 0xdc && bytes[at + 1] === 0xa5)
  const { blocks } = readBytes(bytes.fill(0, start + from, start + to))
  expect(textOf(blocks)).toBe('a α|')
  expect(marksOf(blocks).map(marks => marks.includes('strong'))).toEqual([true, false])
})

it('reads what is left where files of 1995 lost their first paragraph, too', () => {
  // The text begins 768 bytes behind the start of the head, and the first paragraph has two bytes,
  // so clearing 770 takes away the head together with "a" and its end.
  const bytes = buildOlderDoc(0x409, [[[0x61, 0x0d]], [[0x62, 0x63, 0x0d]]])
  const start = bytes.findIndex((_byte, at) => bytes[at] === 0xdc && bytes[at + 1] === 0xa5)
  expect(textOf(readBytes(bytes.fill(0, start, start + 770)).blocks)).toBe('bc|')
})

it('reads what is left where zeros stand before the text, but none that may be embedded in it', () => {
  const runs = [[[0x61, 0x0d]], [[0x62, 0x63, 0x0d]], [[0x64, 0x0d]]] as const
  const bytes = buildOlderDoc(0x409, runs)
  const start = bytes.findIndex((_byte, at) => bytes[at] === 0xdc && bytes[at + 1] === 0xa5)
  // A second document without its container, cut at its own head. `start` comes from the first
  // file and fits because both are built in the same way.
  const embedded = buildOlderDoc(0x409, [[[0x65, 0x0d, 0x66, 0x0d]]]).subarray(start)
  const version = 0x65
  embedded.set([version], 2)
  const blank = bytes.slice().fill(0, 0, start + 770)
  expect(textOf(readBytes(blank).blocks)).toBe('bc|d|')
  // With the head of the outer file gone, the text behind a second head might belong to an
  // embedded document. Showing it as the text of this file would be wrong, so opening has to fail.
  expect(() => readBytes(Uint8Array.from([...blank, ...embedded]))).toThrow('no compound file')
})

it('refuses files of 1995 that lost the list of their last changes, rather than show an old text', () => {
  const bytes = buildOlderDoc(0x409, [[[0x61, 0x0d]]])
  const start = bytes.findIndex((_byte, at) => bytes[at] === 0xdc && bytes[at + 1] === 0xa5)
  // The flags stand at byte 10 of the head, and the value 4 says that the last changes were only
  // appended. The order of the text is then known from the list of pieces alone, and this file has
  // none.
  const [flags, quicklySaved] = [start + 0x0a, 4]
  expect(() => readBytes(bytes.fill(quicklySaved, flags, flags + 1))).toThrow('pieces')
})

it.each([
  ['Croatian', 0x41a, 'Č'],
  ['Serbian in Cyrillic letters', 0xc1a, 'И'],
  ['Albanian', 0x41c, 'Č'],
  ['Macedonian', 0x42f, 'И'],
  ['Lithuanian', 0x427, 'Č'],
  ['Farsi', 0x429, 'ب'],
])('reads files of 1995 in %s', (_name, language, letter) => {
  // One byte, 0xc8, is read in each language. It is "Č" in the sets for Central Europe and for the
  // Baltic, "И" in the Cyrillic one and "ب" in the Arabic one. No fonts are given, so the language
  // alone decides.
  const file = openDoc(
    new CompoundFile(buildOlderDoc(language, [[[0xc8, 0x0d]]])),
    new ReadingBudget(),
  )
  expect(wholeText(file.readXml(file.mainPart)!)).toBe(letter)
})

it('reads files of 1995 whose list of fonts is cut short', () => {
  // The character set also serves to find the entry: its last occurrence in the file belongs to
  // the second font, whose length stands four bytes before it. A length of 200 then runs beyond
  // the list.
  const mark = 238
  const bytes = buildOlderDoc(0x409, [[[0x61, 0x0d]]], [0, mark])
  // The length of the second font
  bytes[bytes.lastIndexOf(mark) - 4] = 200
  const file = openDoc(new CompoundFile(bytes), new ReadingBudget())
  expect(wholeText(file.readXml(file.mainPart)!)).toBe('a')
})

it('draws the lines, boxes and groups of files of 1995', () => {
  const sign = [[0x08], 117, 1] as const
  const letters = (text: string) => [...text].map(letter => letter.charCodeAt(0))
  /** Its kind and size, then its place, and what is special about the kind. */
  const object = (kind: number, box: readonly number[], ...rest: readonly number[][]) => {
    // The length in the head of an object counts the head's first four bytes, too, which are the
    // kind and the length itself. `readObjects` steps by this number, so a wrong one would shift
    // all objects that follow.
    const bytes = [...box.flatMap(u16), ...rest.flat()]
    return [...u16(kind), ...u16(4 + bytes.length), ...bytes]
  }
  // Colours have red in their lowest byte, so 0xff is red and 0xff00 is green.
  const [red, green, white] = [u32(0xff), u32(0xff00), u32(0xffffff)]
  // A line is described by its colour, its width and its kind of dashes, in eight bytes. Kind 5
  // below stands for no line at all, which `readLine` answers with undefined.
  const thick = [...red, ...u16(40), ...u16(0)]
  const hidden = [...red, ...u16(40), ...u16(5)]
  const flat = new Array(6).fill(0)
  const noArrows = [0, 0, 0, 0]
  const line = object(1, [0, 0, 3000, 0], [0, 3000, 0, 0].flatMap(u16), thick, noArrows, flat)
  const filled = [...white, ...green, ...u16(1)]
  // The places add up to those that `readObject` uses: 12 bytes of head, 8 for the line, 10 for
  // the ground and 6 of padding put the flags at 36 and the margin at 38.
  const box = object(2, [150, 300, 1500, 750], hidden, filled, flat, u16(0), u16(0))
  const open = [...white, ...white, ...u16(0)]
  const ellipse = object(4, [0, 0, 750, 750], thick, open, flat)
  // Kind 0 opens the group and moves the corner for its members to 1500 from the left; kind 8
  // closes it again. The ellipse comes before the box but has no text of its own, so the group's
  // one text must go to the box.
  const group = [
    ...object(0, [1500, 0, 0, 0], u16(2)),
    ...ellipse,
    ...box,
    ...object(8, [0, 0, 0, 0]),
  ]
  const corners = [0, 0, 750, 0, 300, 450]
  const isClosed = 1
  // An outline has two arrow fields before the padding, so its flags stand at 40 and its points
  // from 42 on. Each point takes four bytes, and their number follows from the length of the
  // object.
  const triangle = object(
    6,
    [0, 0, 750, 450],
    ...[thick, open, noArrows, flat, u16(isClosed), corners.flatMap(u16)],
  )
  const drawings = [
    { character: 0, objects: line },
    { character: 1, objects: box, textLength: 3 },
    { character: 2, objects: group, textLength: 4 },
    { character: 3, objects: triangle },
  ]
  // Each of the four signs holds one drawing, by its character from 0 to 3. Then comes the body,
  // and behind it the texts of the boxes: "in" with its end has the length 3, and "too" the length
  // 4.
  const runs = [sign, sign, sign, sign, [letters('text\rin\rtoo\r')]] as const
  const file = openDoc(
    new CompoundFile(buildOlderDoc(0x409, runs, [], drawings)),
    new ReadingBudget(),
  )
  const options = { nameOf: (part: string) => part, nameOfDrawing: (svg: string) => svg }
  const blocks = rootPart(convertDocx(file, options), 'edit_area').content!
  // Sizes are in pixels, of which one is 15 twips: the line of 3000 is 200 long, and the box of
  // 1500 by 750 is 100 by 50. The outline isn't among these four; its points are compared below.
  expect(shapesIn(blocks).slice(0, 4)).toEqual([
    ['line', 'none', '#ff0000', 200, 0, ''],
    ['rect', '#00ff00', 'none', 100, 50, 'in|'],
    ['ellipse', 'none', '#ff0000', 50, 50, '|'],
    ['rect', '#00ff00', 'none', 100, 50, 'too|'],
  ])
  expect(textOf(blocks)).toContain('text|')
  const points = JSON.stringify(file.readXml('word/document.xml')).matchAll(
    /"a:pt","attributes":{"x":"(\d+)","y":"(\d+)"}/g,
  )
  expect([...points].flatMap(([, x, y]) => [Number(x), Number(y)])).toEqual(corners)
})

it('has the headers of a section without any text on the pages of the next one', () => {
  const usual = [0, 0, 0xff, 0xff, 0xff, 0xff, 0, 0, 0, 0, 0, 0]
  // The first section goes from 0 to 0 and is empty, the second one from 0 to 5. Six texts of
  // headers belong to each. Those of the second are empty here, which means that it goes on with
  // the headers of the one before.
  const sections = [...[0, 0, 5].flatMap(u32), ...usual, ...usual]
  // Behind the lines above notes, the second text is that of usual pages.
  const headerTexts = [...new Array(8).fill(0), ...new Array(11).fill(6)].flatMap(u32)
  const paragraphs = [plain('text'), plain('Logo'), plain('')]
  const { opened } = read({ paragraphs, headers: 2, tables: { sections, headerTexts } })
  const body = childElement(opened.readXml('word/document.xml'), 'w:body')
  const section = childElement(body, 'w:sectPr')
  // The section without text gives no page of its own, so its header would be lost if it weren't
  // handed on to the section that remains.
  expect(childElement(section, 'w:headerReference')?.attributes['w:type']).toBe('default')
})

// The first two bytes are the length of the list behind them, three bytes for one modifier. All
// five values are below 0x80, so as characters they are stored in one byte each and can be read
// back as they are.
it('counts the pages of a section from 0 where they begin anew and the file names no number', () => {
  // The text of the header comes first in the file, right behind its head: here it is the format of the section.
  const restart = [3, 0, ...modifier(0x3011, 1)]
  const paragraphs = [plain('text'), plain(String.fromCharCode(...restart))]
  // One section over the five characters of "text" with its end. Its record names byte 1024 as the
  // place of its format, which is where the text of the header was put.
  const sections = [...[0, 5].flatMap(u32), 0, 0, ...u32(1024), ...new Array(6).fill(0)]
  const { opened } = read({ paragraphs, headers: 1, tables: { sections } })
  const body = childElement(opened.readXml('word/document.xml'), 'w:body')
  const numbers = childElement(childElement(body, 'w:sectPr'), 'w:pgNumType')
  expect(numbers?.attributes).toEqual({ 'w:start': '0' })
})

describe('tables', () => {
  const inTable = modifier(0x2416, 1)
  const cell = (text: string): TestParagraph => ({ runs: [[`${text}\x07`]], modifiers: [inTable] })
  // Ends a row and defines its cells by their edges in twips. There is one cell less than edges:
  // `rowEnd(0, 3000)` gives one cell, and a value of five bytes. The length before it is written
  // as 6, since files count one more than there are.
  const rowEnd = (...edges: number[]): TestParagraph => {
    const value = [edges.length - 1, ...edges.flatMap(u16)]
    const definition = modifier(0xd608, ...u16(value.length + 1), ...value)
    return { runs: [['\x07']], modifiers: [inTable, modifier(0x2417, 1), definition] }
  }
  const placed = (row: TestParagraph, place: number): TestParagraph => ({
    ...row,
    modifiers: [...row.modifiers!, modifier(0x940e, ...u16(place))],
  })

  it('have text that runs up or down', () => {
    const [up, down] = [3, 1]
    const row = rowEnd(0, 1500, 3000)
    // The value names a range of cells whose end isn't part of it, so `cell, cell + 1` turns just
    // that one. The directions are 3 for upwards and 1 for downwards.
    const turned = (cell: number, to: number) => modifier(0x7629, cell, cell + 1, ...u16(to))
    const modifiers = [...row.modifiers!, turned(0, up), turned(1, down)]
    const { opened } = read({ paragraphs: [cell('a'), cell('b'), { ...row, modifiers }] })
    const part = JSON.stringify(opened.readXml('word/document.xml'))
    expect(part.match(/btLr|tbRl/g)).toEqual(['btLr', 'tbRl'])
  })

  it('stand where the frame of their first paragraph does', () => {
    const framed = (text: string) => {
      const { runs, modifiers } = cell(text)
      return { runs, modifiers: [...modifiers!, modifier(0x8418, ...u16(3000))] }
    }
    const row = rowEnd(0, 1500, 3000)
    const { opened } = read({
      paragraphs: [framed('a'), cell('b'), row, framed('c'), cell('d'), row],
    })
    const part = JSON.stringify(opened.readXml('word/document.xml'))
    // Both rows have the same frame and stay one table. The place moves from the paragraph to the
    // table, so no paragraph may keep a frame of its own, or the text would be moved twice.
    expect(part.match(/w:tblpX":"\d+|w:framePr|"w:tbl"/g)).toEqual(['"w:tbl"', 'w:tblpX":"3000'])
  })

  it('hold a frame in their first cell together with the text behind it', () => {
    const initial: TestParagraph = {
      runs: [['D\r']],
      modifiers: [inTable, modifier(0x442c, ...u16(0x11))],
    }
    const { opened } = read({
      paragraphs: [initial, cell('rop'), cell('b'), rowEnd(0, 1500, 3000)],
    })
    const part = JSON.stringify(opened.readXml('word/document.xml'))
    // The order of the matches shows that the frame lies inside the first cell. It must not be
    // taken for a frame of the table, which would show as a place of the table, `w:tblpX`.
    expect(part.match(/w:tblpX|w:framePr|"w:tbl"|"w:tc"/g)).toEqual([
      '"w:tbl"',
      '"w:tc"',
      'w:framePr',
      '"w:tc"',
    ])
  })

  it('have no line where a cell says so, and the table’s own where it says nothing', () => {
    const silent = [0, 0, 0, 0]
    const none = [255, 255, 255, 255]
    // One cell from 0 to 3000, then 20 bytes about it: four of flags and four for each side, from
    // the top on to the left. So the top has 255 in all its bytes, which means no line, and the
    // left side has zeros, which means nothing is said.
    const value = [1, ...u16(0), ...u16(3000), ...silent, ...none, ...silent, ...silent, ...silent]
    const definition = modifier(0xd608, ...u16(value.length + 1), ...value)
    const line = [8, 1, 0, 0]
    // The lines of the table itself: six of four bytes each, 24 in all. The width of 8 is in
    // eighths of a point and thus one point, which the silent left side takes over.
    const lines = modifier(0xd605, 24, ...Array.from({ length: 6 }, () => line).flat())
    const modifiers = [inTable, modifier(0x2417, 1), lines, definition]
    const { blocks } = read({
      paragraphs: [cell('a'), { runs: [['\x07']], modifiers }, plain('')],
    })
    const { attrs } = blocks.find(({ type }) => type === 'table')!.content![0]!.content![0]!
    expect([attrs?.borderTopWidth, attrs?.borderLeftWidth]).toEqual([0, 1])
  })

  it('give the cells of all rows one grid', () => {
    const { blocks } = read({
      paragraphs: [
        cell('wide'),
        rowEnd(0, 3000),
        cell('left'),
        cell('right'),
        rowEnd(0, 1500, 3000),
        plain('below'),
      ],
    })
    const table = blocks.find(({ type }) => type === 'table')
    const spans = table!.content!.map(row => row.content!.map(({ attrs }) => attrs?.colspan))
    // The row with one cell is 3000 wide, or 200 pixels, and the other row has an edge at 1500.
    // The grid takes the edges of both rows, so there are two columns of 100, and the wide cell
    // spans both.
    expect(table!.attrs?.colgroup).toEqual([{ width: 100 }, { width: 100 }])
    expect(spans[0]![0]).toBe(2)
    expect(textOf(table!.content![1]!.content!)).toBe('left|right|')
    expect(textOf([blocks.at(-1)!])).toBe('below|')
  })

  it('end where the next row stands elsewhere', () => {
    const centered = -4
    const { blocks } = read({
      paragraphs: [
        cell('a'),
        rowEnd(0, 3000),
        cell('b'),
        rowEnd(0, 3000),
        cell('c'),
        placed(rowEnd(0, 3000), centered),
        plain(''),
      ],
    })
    const tables = blocks.filter(({ type }) => type === 'table')
    expect(tables.map(({ content }) => textOf(content!))).toEqual(['a|b|'])
    // The third row is centred and can't share a table with the two before it. It becomes a table
    // inside a shape of its own, so the blocks at the top level have just one table.
    expect(shapesIn(blocks).map(shape => shape.at(-1))).toEqual(['|c|'])
  })

  it('keep the distance to the text around them that their rows say, if they stand beside it', () => {
    const left = modifier(0x9410, ...u16(142))
    const below = modifier(0x941f, ...u16(85))
    const distancesOf = (row: TestParagraph) => {
      const modifiers = [...row.modifiers!, left, below]
      const { opened } = read({ paragraphs: [cell('a'), { ...row, modifiers }, plain('')] })
      const part = JSON.stringify(opened.readXml('word/document.xml'))
      return part.match(/"w:(?:left|bottom)FromText":"\d+"/g)
    }
    expect(distancesOf(placed(rowEnd(0, 3000), 100))).toEqual([
      '"w:leftFromText":"142"',
      '"w:bottomFromText":"85"',
    ])
    // The same distances without a place: the row then stands in the flow of the text, with
    // nothing beside it, and they are left out.
    expect(distancesOf(rowEnd(0, 3000))).toBeNull()
  })

  it('may stand in a cell of another one', () => {
    // Cells of an inner table end with a carriage return like usual paragraphs. The depth of 2 and
    // the modifiers 0x244b and 0x244c say that a cell or a row ends there.
    const deep = modifier(0x6649, ...u32(2))
    const innerCell: TestParagraph = {
      runs: [['inner\r']],
      modifiers: [inTable, deep, modifier(0x244b, 1)],
    }
    const innerEnd: TestParagraph = {
      runs: [['\r']],
      modifiers: [inTable, deep, modifier(0x244b, 1), modifier(0x244c, 1), modifier(0x9602, 90, 0)],
    }
    const { blocks } = read({
      paragraphs: [innerCell, innerEnd, cell('outer'), rowEnd(0, 3000), plain('')],
    })
    const outer = blocks.find(({ type }) => type === 'table')!.content![0]!.content![0]!
    expect(outer.content!.map(({ type }) => type)).toContain('table')
    // The engine needs a paragraph before the table.
    expect(textOf([outer])).toBe('|inner|outer|')
    const { attrs } = outer.content!.find(({ type }) => type === 'table')!
    // The outer cell has no room around its text.
    expect(attrs!.indent).toBe(-6.5)
  })
})

it('numbers the paragraphs of a list, also where the next one is damaged', () => {
  // The level counts from 3. The first 28 bytes are fixed, then comes the length of its text, 2,
  // and the text itself: the character 0, where the number goes, and a full stop.
  const level = [...u32(3), 0, 0, ...new Array(22).fill(0), ...u16(2), ...u16(0), ...u16(0x2e)]
  const list = [...u32(77), ...u32(0), ...new Array(9).fill(u16(0xfff)).flat(), 1, 0]
  // A second list, whose text goes on beyond the file
  const damaged = [...u32(78), ...list.slice(4)]
  const endless = [...level.slice(0, 28), ...u16(0xffff)]
  // Joins the number that paragraphs name to a list: item 1 is this first use, which points to the
  // list with the id 77. Without it the paragraphs would have no list.
  const use = [...u32(77), ...new Array(12).fill(0)]
  const item = (text: string): TestParagraph => ({
    runs: [[`${text}\r`]],
    modifiers: [modifier(0x460b, ...u16(1)), modifier(0x260a, 0)],
  })
  // The levels follow behind all lists, in the same order, so the first list's level can be read
  // before the damaged one is met. What was read up to there has to survive.
  const { opened, blocks } = read({
    paragraphs: [item('a'), item('b')],
    tables: {
      listUses: [...u32(1), ...use, ...u32(0xffff_ffff)],
      // Its length doesn't count the levels.
      lists: [...u16(2), ...list, ...damaged, ...level, ...endless],
    },
  })
  expect(opened.has('word/numbering.xml')).toBe(true)
  expect(blocks.map((block: NodeJson) => typeof block.attrs?.listId)).toEqual(['string', 'string'])
})

/** A part of a drawing. */
const record = (type: number, instance: number, content: readonly number[]) => [
  ...u16((instance << 4) | (type === 0xf004 ? 15 : 0)),
  ...u16(type),
  ...u32(content.length),
  ...content,
]

it.each([
  ['in its scale', 500, 0],
  ['beside it', 1000, 720],
])(
  'keeps a picture that stands in the text, with the line around it, and its cut %s',
  (_case, share, cut) => {
    const png = [0x89, 0x50, 0x4e, 0x47, 1, 2, 3]
    const shape = record(0xf004, 0, [
      ...record(0xf00a, 75, [...u32(1), ...u32(0)]),
      // The left half of it is cut off.
      ...record(0xf00b, 2, [...u16(0x102), ...u32(32_768), ...u16(0x4104), ...u32(1)]),
    ])
    const picture = record(0xf01e, 0x6e0, [...new Array(17).fill(0), ...png])
    // The size covers the head of 68 bytes, the shape and the picture together. The picture itself
    // has 17 bytes before its PNG data.
    const size = 68 + shape.length + picture.length
    const head = [...u32(size), ...u16(68), ...u16(0x64), ...new Array(60).fill(0)]
    // Width, height and the two scales in thousandths, in two bytes each. The width of 1440 is
    // halved in either case: by the scale of 500, or by cutting 720 off the left. Both end at 720
    // twips, or 48 pixels.
    head.splice(28, 8, ...u16(1440), ...u16(720), ...u16(share), ...u16(1000))
    head.splice(36, 2, ...u16(cut))
    // A red line of 3/4 pt at the upper side
    head.splice(46, 3, 6, 1, 6)
    const { opened, blocks } = read({
      paragraphs: [{ runs: [['\x01', isSign, modifier(0x6a03, ...u32(0))], ['\r']] }],
      data: [...head, ...shape, ...picture],
    })
    // The cut of the shape is in parts of 65536, so 32768 is one half, which becomes 50000 in
    // parts of 100000.
    const crop = { l: 50_000, t: 0, r: 0, b: 0 }
    const config = { stroke: '#ff0000', 'stroke-width': 1, width: 48, height: 48, crop }
    expect(blocks[0]!.content![0]).toMatchObject({ type: 'picture', attrs: { config } })
    expect([...opened.readBytes('media/image1.png')!]).toEqual(png)
  },
)

it('draws the chart that is stored beside its picture, which may be empty', () => {
  const series = '<chart:series chart:class="chart:bar"/>'
  const content = `<chart:chart chart:class="chart:bar"><chart:plot-area>${series}</chart:plot-area></chart:chart>`
  const chart = makeOdf('chart', { content })
  const streams = new CompoundFile(
    buildDoc({
      paragraphs: [
        {
          runs: [
            ['\x13', isSign],
            [' EMBED '],
            ['\x14', isSign, modifier(0x6a03, ...u32(9)), modifier(0x080a, 1)],
            ['\x01', isSign, modifier(0x6a03, ...u32(0))],
            ['\x15', isSign],
            // Belongs to no object.
            ['\x01', isSign, modifier(0x6a03, ...u32(0))],
            ['\r'],
          ],
        },
      ],
      // What the picture takes up, and nothing that could be drawn
      data: [...u32(68), ...new Array(24).fill(0), ...u16(1440), ...u16(720)].concat(
        new Array(36).fill(0),
      ),
    }),
  )
  // A folder with a single folder in it. Objects are found under an underscore and their number,
  // so the 9 in the modifier above leads to "_9".
  const folderOf = (name: string, inner: StreamFolder): StreamFolder => ({
    read: () => undefined,
    folder: asked => (asked === name ? inner : undefined),
  })
  const object = { read: () => chart, folder: () => undefined }
  const file = {
    read: (name: string) => streams.read(name),
    hasOwn: () => true,
    folder: () => folderOf('_9', object),
  }
  const opened = openDoc(file, new ReadingBudget(), addChartFile)
  const payload = convertDocx(opened, { nameOf: part => part, nameOfDrawing: svg => svg })
  const [paragraph] = rootPart(payload, 'edit_area').content!
  // Both pictures name the same place in the data. The first one belongs to the object and gives
  // way to its chart; the other one stands outside of the field and stays an empty picture.
  expect(paragraph!.content!.map(({ type }) => type)).toEqual(['chart', 'picture'])
})

it('shows the picture that an object has in its own folder, which is read once', () => {
  const isObject = modifier(0x080a, 1)
  // Two characters share one object. They are two pictures in the text, but `ObjectPictures` keeps
  // what it has read by the object's number.
  const streams = new CompoundFile(
    buildDoc({
      paragraphs: [{ runs: [['\x01\x01', isSign, modifier(0x6a03, ...u32(9)), isObject], ['\r']] }],
    }),
  )
  // Width and height stand at 20 and 24, in twips: 1440 and 720 are 96 and 48 pixels. The metafile
  // needs more than eight bytes, since its head is cut off.
  const sizes = [...new Array(20).fill(0), ...u32(1440), ...u32(720)]
  const parts = new Map([
    ['\u0003META', new Uint8Array(40)],
    ['\u0003PIC', Uint8Array.from(sizes)],
  ])
  const object = { read: (name: string) => parts.get(name), folder: () => undefined }
  const openFolder = vi.fn(() => object)
  const objects = { read: () => undefined, folder: openFolder }
  const file = {
    read: (name: string) => streams.read(name),
    hasOwn: () => true,
    folder: () => objects,
  }
  const payload = convertDocx(openDoc(file, new ReadingBudget()), {
    nameOf: part => part,
    nameOfDrawing: svg => svg,
  })
  const [picture] = rootPart(payload, 'edit_area').content![0]!.content!
  expect(picture!.attrs!.config).toMatchObject({ width: 96, height: 48 })
  // The second character must be answered from what the first one left behind. Files may repeat
  // such a character thousands of times, and each reading would unpack the object again.
  expect(openFolder).toHaveBeenCalledTimes(1)
})

it('draws a shape in its line, without the empty picture that keeps its place', () => {
  const fromCharacterAndLine = [...u16(0x390), ...u32(3), ...u16(0x392), ...u32(3)]
  const shape = record(0xf004, 0, [
    ...record(0xf00a, 1, [...u32(7), ...u32(0)]),
    ...record(0xf00b, 2, fromCharacterAndLine),
  ])
  const drawing = record(0xf002, 0, record(0xf003, 0, shape))
  // The anchor carries the id 7 of the shape and its box, 1440 by 720. In the table it belongs to
  // the character at 1, which is the sign behind "a".
  const anchor = [...u32(7), ...u32(0), ...u32(0), ...u32(1440), ...u32(720), ...u16(0), ...u32(0)]
  const runs = [['a'], ['\x08\x01', isSign, modifier(0x6a03, ...u32(0))], ['b\r']] as const
  const empty = record(0xf004, 0, record(0xf00a, 1, [...u32(1), ...u32(0)]))
  const head = [...u32(68 + empty.length), ...u16(68), ...u16(0x64), ...new Array(60).fill(0)]
  const { blocks } = read({
    paragraphs: [{ runs }],
    data: [...head, ...empty],
    tables: {
      drawings: [...record(0xf000, 0, []), 0, ...drawing],
      shapes: [...u32(1), ...u32(4), ...anchor],
    },
  })
  // The character 0x01 right behind the shape has a picture without content that keeps room in the
  // line. Shown as well, it would add a fourth node between the shape and "b".
  expect(blocks[0]!.content!.map(({ type }) => type)).toEqual(['text', 'shape', 'text'])
})

it('has pages of the colour that lies behind the text, where it is seen', () => {
  const ground = record(0xf004, 0, [
    ...record(0xf00a, 1, [...u32(7), ...u32(0x400)]),
    ...record(0xf00b, 1, [...u16(0x181), ...u32(0xccf2ff)]),
  ])
  const drawings = [...record(0xf000, 0, []), 0, ...record(0xf002, 0, ground)]
  const colorIn = (flags: number) => {
    const settings = new Array(600).fill(0).with(598, flags)
    const { opened } = read({ paragraphs: [plain('a')], tables: { drawings, settings } })
    return childElement(opened.readXml('word/document.xml'), 'w:background')?.attributes['w:color']
  }
  // The colour has red in its lowest byte, so 0xccf2ff is written the other way round as fff2cc.
  // Without the bit 0x80 in the settings the ground is stored but not shown, and the page has no
  // colour.
  expect([colorIn(0x80), colorIn(0)]).toEqual(['fff2cc', undefined])
})

describe('a file that is no good', () => {
  it('is refused when it needs a password', () => {
    const bytes = buildDoc({ paragraphs: [plain('secret')], flags: 0x100 })
    expect(() => openDoc(new CompoundFile(bytes), new ReadingBudget())).toThrow('password')
  })

  it.each([
    ['', {}],
    [' and the list of its pieces', { pieces: [] }],
  ])('is refused when nothing is left of its text%s', (_, tables) => {
    const bytes = buildDoc({ paragraphs: [plain('text')], isOrdered: true, tables })
    const text = bytes.findIndex((byte, at) => byte === 0xec && bytes[at + 1] === 0xa5) + 1024
    // The sound file has to open first, in the second case without its list of pieces. So the
    // refusal below comes from the five cleared bytes of "text" and its end.
    expect(readBytes(bytes).blocks).toHaveLength(1)
    expect(() => readBytes(bytes.fill(0, text, text + 5))).toThrow('text')
  })

  it('ends in a document or an error, whichever byte is wrong', () => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const good = buildDoc({ paragraphs: [plain('One'), plain('Два'), plain('Three')] })
    let opened = 0
    // The step of 7 has no divisor in common with fields of two, four or eight bytes, so over time
    // it hits each byte of such fields. The first 512 bytes, the head of the container, stay as
    // they are.
    for (let at = 512; at < good.length; at += 7) {
      const bytes = good.slice()
      // Turning all bits round changes the byte whatever it was, which writing a fixed value
      // wouldn't.
      bytes[at] = bytes[at]! ^ 0xff
      try {
        convertDocx(openDoc(new CompoundFile(bytes), new ReadingBudget()), {
          nameOf: part => part,
          nameOfDrawing: svg => svg,
        })
        opened++
      } catch (error) {
        expect(error).toBeInstanceOf(Error)
      }
    }
    // Guards the loop above: if each of the files were refused, it would pass without testing the
    // conversion at all.
    expect(opened).toBeGreaterThan(0)
  })
})

describe('a damaged file', () => {
  // With 600 letters a paragraph is longer than a sector of 512 bytes, so the text spans several
  // of them and can be cut in the middle.
  const first = 'a'.repeat(600)
  const paragraphs = [plain(first), plain('b'.repeat(600)), plain('c')]
  const textIn = (bytes: Uint8Array) => {
    const file = openDoc(new CompoundFile(bytes), new ReadingBudget())
    return elements(childElement(file.readXml(file.mainPart), 'w:body')!).map(wholeText)
  }

  it.each(['styles', 'characterPages', 'paragraphPages', 'sections', 'settings'] as const)(
    'shows its text when the table "%s" has a wrong length',
    name => {
      const bytes = buildDoc({ paragraphs })
      // Compound files have sectors of 512 bytes, and the head begins one of them.
      const head = bytes.findIndex((byte, at) => at % 512 === 0 && byte === 0xec)
      bytes.set(u32(0x7fff_ffff), head + 0x9a + tableNumbers[name] * 8 + 4)
      expect(textIn(bytes)).toEqual([first, 'b'.repeat(600), 'c'])
    },
  )

  it('shows its text when that is said to be longer than the file', () => {
    // From the first character on, narrow ones at byte 1024
    const pieces = [...u32(0), ...u32(0x7fff_ffff), 0, 0, ...u32(2048 | 0x4000_0000), 0, 0]
    const tables = { pieces: [2, ...u32(pieces.length), ...pieces] }
    expect(textIn(buildDoc({ paragraphs: [plain('whole')], tables }))).toEqual(['whole'])
  })

  it('shows the text that can be found when a chain of its sectors ends too early', () => {
    const bytes = buildDoc({ paragraphs })
    // Sectors are counted from behind the first 512 bytes of the container, hence the 1 taken off.
    // The list of chains begins at byte 512, with four bytes for each sector.
    const start = bytes.findIndex((byte, at) => at % 512 === 0 && byte === 0xec) / 512 - 1
    // The first paragraph comes last in the file: of it, the sectors after the fourth are lost.
    bytes.set(u32(0xffff_fffe), 512 + (start + 3) * 4)
    // Four sectors keep 2048 bytes: 1024 up to the text, then 2 for "c" and 601 for the second
    // paragraph. About 421 letters of the first one are left, so its length is checked as a range.
    const [cut, ...others] = textIn(bytes)
    expect(cut).toMatch(/^a+$/)
    expect(cut!.length).toBeLessThan(600)
    expect(others).toEqual(['b'.repeat(600), 'c'])
  })
})
