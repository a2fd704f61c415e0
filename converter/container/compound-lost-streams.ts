import { viewOf } from '#common/view-of.ts'
import type { Stream } from './compound-directory.ts'

/** A stream that is known by its sectors. */
interface NamelessStream extends Stream {
  readonly content: Uint8Array
}

interface MainStream {
  readonly name: string
  readonly stream: NamelessStream
}

type Test = (content: DataView) => boolean

/** The first numbers of streams that have the text of an old office file. Their names are in small letters. */
const wordSignatures: ReadonlySet<number> = new Set([0xa5ec, 0xa5dc, 0xa697, 0xa698, 0xa699])
const wordVersions = { first: 0x60, last: 0x200 } as const
const newerWorkbook = 0x10_0809
const workbookStarts: ReadonlySet<number> = new Set([newerWorkbook, 0x08_0809])
const workbookPart = 5
const deckStart = 0x3e8_000f

const isWorkbook: Test = content =>
  workbookStarts.has(content.getUint32(0, true)) && content.getUint16(6, true) === workbookPart

const isWord: Test = content => {
  const version = content.getUint16(2, true)
  const isVersion = version >= wordVersions.first && version < wordVersions.last
  return isVersion && wordSignatures.has(content.getUint16(0, true))
}

const mainStreams: ReadonlyMap<string, Test> = new Map<string, Test>([
  ['workbook', isWorkbook],
  ['book', isWorkbook],
  ['worddocument', isWord],
  ['powerpoint document', content => content.getUint32(0, true) === deckStart],
])

/** Whether a main stream has files that are embedded in its own. Their folders stand beside it, in all files but presentations. */
const hostTests: ReadonlyMap<string, Test> = new Map<string, Test>([
  ['workbook', hasEmbeddedObject],
  ['worddocument', hasEmbeddingField],
])

/** Bytes that these tests read */
const leastSize = 8

/** The name of the stream that begins like this, if it has the text of an office file. */
export const mainStreamOf = (content: Uint8Array): string | undefined =>
  [...mainStreams].find(([, test]) => passes(content, test))?.[0]

/** Whether one of the streams that `read` gives has the text of an office file. */
export function hasMainStream(read: (name: string) => Uint8Array | undefined): boolean {
  return [...mainStreams].some(([name, test]) => passes(read(name), test))
}

/**
 * Tells by their content which of these streams an office file needs and `read` doesn't have, by name. One of `texts` may have
 * its text.
 */
export function nameStreams(
  nameless: readonly NamelessStream[],
  texts: readonly NamelessStream[],
  read: (name: string) => Uint8Array | undefined,
): Map<string, Stream> {
  const found = new Map<string, NamelessStream>()
  if (!hasMainStream(read)) {
    const mains = texts.flatMap(stream => {
      const name = mainStreamOf(stream.content)
      return name === undefined ? [] : [{ name, stream }]
    })
    // All but one are those of embedded files. Where these have no such files themselves, the one that has is known.
    const hosts =
      mains.length > 1
        ? mains.filter(({ name, stream }) => passes(stream.content, hostTests.get(name)))
        : mains
    const [main, other] = hosts.length === 0 ? newerOfTwoFormats(mains) : hosts
    if (main && !other) found.set(main.name, main.stream)
  }
  const contentOf = (name: string) => found.get(name)?.content ?? read(name)
  const add = (name: string, test: Test) => {
    if (passes(read(name), test)) return
    const stream = nameless.find(one => passes(one.content, test))
    if (stream) found.set(name, stream)
  }
  const word = contentOf('worddocument')
  // One that has lost its beginning says nothing of the others.
  if (word && passes(word, isWord) && word.length > wordPlaces.pieces + 8) {
    const view = viewOf(word)
    const isSecond = view.getUint16(wordPlaces.flags, true) & secondTableFlag
    add(isSecond ? '1table' : '0table', hasPiecesOf(view))
    add('data', content => content.getUint16(4, true) === pictureHeadSize)
  }
  if (contentOf('powerpoint document')) add('pictures', isPicture)
  return found
}

/** Excel can save a workbook for its older versions, too, in a stream of its own. Then no file is embedded. */
function newerOfTwoFormats(mains: readonly MainStream[]): readonly MainStream[] {
  const areBooks = mains.length === 2 && mains.every(({ name }) => name === 'workbook')
  return mains.filter(
    ({ stream }) => areBooks && viewOf(stream.content).getUint32(0, true) === newerWorkbook,
  )
}

function passes(content: Uint8Array | undefined, test: Test | undefined): boolean {
  return content !== undefined && content.length >= leastSize && test?.(viewOf(content)) === true
}

/** The record of an object in a workbook, what it says of a picture, and how it begins what it shows */
const objectRecord = { type: 0x5d, look: 8, source: 9, isControl: 0x10, embedded: 2 } as const

function hasEmbeddedObject(book: DataView): boolean {
  for (let at = 0; at + 4 <= book.byteLength; at += 4 + book.getUint16(at + 2, true)) {
    if (book.getUint16(at, true) !== objectRecord.type) continue
    const end = Math.min(at + 4 + book.getUint16(at + 2, true), book.byteLength - 12)
    let isControl = false
    for (let part = at + 4; part < end; part += 4 + book.getUint16(part + 2, true)) {
      const kind = book.getUint16(part, true)
      if (kind === objectRecord.look) {
        isControl = (book.getUint16(part + 4, true) & objectRecord.isControl) !== 0
      }
      const isSource = kind === objectRecord.source && !isControl
      // Its size, that of the formula and unused bytes stand before the formula.
      if (isSource && book.getUint8(part + 12) === objectRecord.embedded) return true
    }
  }
  return false
}

/** The mark that a field begins with, and what it says for an embedded file */
const embeddingField = '\x13 EMBED '

function hasEmbeddingField(word: DataView): boolean {
  const text = new TextDecoder('latin1').decode(word)
  const wide = Array.from(embeddingField, letter => `${letter}\0`).join('')
  return text.includes(embeddingField) || text.includes(wide)
}

/** Where a Word file says how the stream of its tables is called, and where in there the list of the text's pieces is */
const wordPlaces = { flags: 0x0a, pieces: 0x1a2 } as const
const secondTableFlag = 0x200
const pictureHeadSize = 0x44

/** These marks stand before the list and before what its pieces change, each with the length of what follows. */
const piecesMark = 2
const changesMark = 1

function hasPiecesOf(word: DataView): Test {
  const start = word.getUint32(wordPlaces.pieces, true)
  const end = start + word.getUint32(wordPlaces.pieces + 4, true)
  return content => {
    let at = start
    while (at + 5 <= Math.min(end, content.byteLength)) {
      const mark = content.getUint8(at)
      if (mark === piecesMark) return at + 5 + content.getUint32(at + 1, true) === end
      if (mark !== changesMark) return false
      at += 3 + content.getUint16(at + 1, true)
    }
    return false
  }
}

/** The types of records that have a picture */
const pictureTypes = { first: 0xf01a, last: 0xf02a } as const

const isPicture: Test = content => {
  const type = content.getUint16(2, true)
  return type >= pictureTypes.first && type <= pictureTypes.last
}

export const isPictures = (stream: Uint8Array): boolean => passes(stream, isPicture)

/** the type of the record that the text of a presentation has first in it */
const deckHead = 0x3e9

/** Surer than the test for whole streams, as pictures may have any bytes. */
export function beginsDeck(sector: Uint8Array): boolean {
  if (sector.length < 12) return false
  const view = viewOf(sector)
  return view.getUint32(0, true) === deckStart && view.getUint16(10, true) === deckHead
}
