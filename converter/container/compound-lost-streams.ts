import { viewOf } from '#common/view-of.ts'
import type { Stream } from './compound-directory.ts'

/** A stream that is known by its sectors. */
interface NamelessStream extends Stream {
  readonly content: Uint8Array
}

type Test = (content: DataView) => boolean

/** The first numbers of streams that have the text of an old office file. Their names are in small letters. */
const wordSignatures: ReadonlySet<number> = new Set([0xa5ec, 0xa5dc, 0xa697, 0xa698, 0xa699])
const wordVersions = { first: 0x60, last: 0x200 } as const
const workbookStarts: ReadonlySet<number> = new Set([0x10_0809, 0x08_0809])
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

/** Bytes that these tests read */
const leastSize = 8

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
    const [main, ...others] = texts.flatMap(stream => {
      const name = [...mainStreams].find(([, test]) => passes(stream.content, test))?.[0]
      return name === undefined ? [] : [{ name, stream }]
    })
    // All but one are those of embedded files, and nothing tells which one isn't.
    if (main && others.length === 0) found.set(main.name, main.stream)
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

function passes(content: Uint8Array | undefined, test: Test): boolean {
  return content !== undefined && content.length >= leastSize && test(viewOf(content))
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
