import { joinBytes } from '../container/join-bytes.ts'
import { backslash, close, lineFeed, open, scanControl, space } from './scan-rtf.ts'

/** A place that was overwritten */
interface Damage {
  readonly start: number
  end: number
  /** open groups in front of it */
  readonly before: number
  /** open groups behind it, by the brackets in front of that */
  after: number
}

/** Bytes with only usual signs that may lie between unusual ones of the same place */
const longestGap = 128

/** Tabs, line ends and form feeds, which files have between words */
const blanks = new Set([9, 10, 12, 13])

/** Letters beyond these are written by their numbers. Some programs write them as they are, though. */
const lastSign = 126

/** Signs at the end of a file by which it is compared with another. `\par}` with a line end has as many. */
const endLength = 6

const isControl = (code: number) => code < space && !blanks.has(code)
const latin = new TextDecoder('latin1')

/**
 * A damaged place takes brackets away or brings some along. Then the groups behind it aren't those that they were: the
 * file ends too early, or its text belongs to a list of fonts. Gives the file with groups that end where they should.
 *
 * `end` is where the outermost group seems to end, if it does. Sound files may have anything behind it.
 */
export function mendBrackets(bytes: Uint8Array, end = 0): Uint8Array | undefined {
  const [rest] = latin.decode(bytes.subarray(end)).split('{\\rtf', 1)
  if (end > 0 && !/\\(?:pard?\b|[\r\n])/.test(rest!)) return
  // A file that was cut off has lost nothing but its end. Some programs write a zero behind that.
  if (!/\}\s*\0?$/.test(latin.decode(bytes.subarray(-longestGap)))) return
  const { places, depth } = findDamage(bytes.subarray(0, bytes.lastIndexOf(close) + 1))
  // Behind a damaged place, a header may seem to end the file, and often ends in the same way.
  const isWhole = places.every(({ start }) => start >= end)
  if (end > 0 && isWhole && isWrittenOver(bytes, end)) return
  const damage = places.length === 1 ? withCutWord(bytes, places[0]!) : undefined
  // Lines that end with a backslash prove nothing then: a longer file may have left them.
  const paragraph = depth < 0 ? /\\pard?\b/ : /\\pard\b/
  if (end > 0 && !damage && !paragraph.test(rest!)) return
  // How many brackets close behind the place tells how many groups are open there.
  const after = damage ? damage.after - depth : 0
  if (damage && damage.before > 0 && after > 0) {
    return replace(bytes, damage.start, damage.end, bracketsBetween(bytes, damage, after))
  }
  return end > 0 ? withoutEarlyEnds(bytes) : withEndedList(bytes, depth)
}

/**
 * Whether the file was written over a longer one, of which the rest is still there: that ends in the same way, as programs
 * have a way of their own to end files.
 */
function isWrittenOver(bytes: Uint8Array, end: number): boolean {
  const last = bytes.lastIndexOf(close) + 1
  const [here, there] = [end, last].map(at => latin.decode(bytes.subarray(at - endLength, at)))
  return here === there
}

function replace(bytes: Uint8Array, start: number, end: number, text: string): Uint8Array {
  return joinBytes([bytes.subarray(0, start), new TextEncoder().encode(text), bytes.subarray(end)])
}

/** Calls back for each bracket, word or other sign with the groups that are open behind it. Gives those at the end. */
function walk(
  bytes: Uint8Array,
  visit: (start: number, end: number, depth: number, word: string) => void,
): number {
  let word = ''
  const handler = {
    control(found: string) {
      word = found
    },
    text() {},
    binary() {},
  }
  let depth = 0
  let at = 0
  while (at < bytes.length) {
    const start = at
    const code = bytes[at++]!
    word = ''
    if (code === backslash) at = scanControl(bytes, at, handler)
    else if (code === open) depth++
    else if (code === close) depth--
    visit(start, at, depth, word)
  }
  return depth
}

/** Ends of the outermost group in front of the last one become blanks that aren't shown. */
function withoutEarlyEnds(bytes: Uint8Array): Uint8Array {
  const mended = bytes.slice()
  const last = bytes.lastIndexOf(close)
  let early = 0
  walk(bytes, (start, _, depth) => {
    if (bytes[start] !== close || depth + early > 0 || start === last) return
    mended[start] = lineFeed
    early++
  })
  return mended
}

/** Ends the lists in front of the text, if all of it belongs to them. */
function withEndedList(bytes: Uint8Array, unended: number): Uint8Array | undefined {
  const starts: number[] = []
  /** where the groups around the first paragraph begin, and the paragraph itself */
  let first: number[] | undefined
  walk(bytes, (start, _, depth, word) => {
    if (bytes[start] === open) starts[depth - 1] = start
    else if (word === 'pard' || word === 'sectd') first ??= [...starts.slice(0, depth), start]
  })
  const text = first?.[unended + 1]
  if (text === undefined || first?.[unended] !== starts[unended]) return
  return replace(bytes, text, text, '}'.repeat(unended))
}

/**
 * The places with signs that no text has, and how many groups stay open at the end of the file. Letters beyond ASCII
 * belong to such a place if there are none elsewhere. Alone they prove nothing.
 */
function findDamage(bytes: Uint8Array) {
  const found = findPlaces(bytes, code => isControl(code) || code > lastSign)
  const [first, second] = found.places
  const isProven = first && !second && bytes.subarray(first.start, first.end).some(isControl)
  return isProven ? found : findPlaces(bytes, isControl)
}

function findPlaces(bytes: Uint8Array, isUnusual: (code: number) => boolean) {
  const places: Damage[] = []
  const depth = walk(bytes, (start, end, depth) => {
    if (!isUnusual(bytes[start]!)) return
    let place = places.at(-1)
    if (!place || start - place.end > longestGap) {
      place = { start, end, before: depth, after: depth }
      places.push(place)
    }
    place.end = end
    place.after = depth
  })
  return { places, depth }
}

/** A group whose first word was cut has lost its beginning, too. */
function withCutWord(bytes: Uint8Array, damage: Damage): Damage {
  const before = latin.decode(bytes.subarray(Math.max(0, damage.start - longestGap), damage.start))
  const cut = /(?<!\\)\{(?:\\\*)?(?:\\[a-z]*)?$/.exec(before)
  if (!cut) return damage
  return { ...damage, start: damage.start - cut[0].length, before: damage.before - 1 }
}

/** Ends the groups that lost their ends, or begins those that lost their beginnings. */
function bracketsBetween(bytes: Uint8Array, damage: Damage, after: number): string {
  const missing = after - damage.before
  if (missing <= 0) return '}'.repeat(-missing)
  if (missing === 1 && isInText(bytes, damage)) return '{'
  // Nobody knows what these groups were.
  return `{\\*\\lost ${'{'.repeat(missing - 1)}`
}

/**
 * Whether the only group without a beginning has words of a paragraph: it has nothing else, there are paragraphs before
 * it, and the file hides no text.
 */
function isInText(bytes: Uint8Array, { start, end }: Damage): boolean {
  const before = latin.decode(bytes.subarray(0, start))
  const rest = latin.decode(bytes.subarray(end, bytes.indexOf(close, end)))
  const hidden = /\\(?:v|deleted)\b/
  return (
    /\\pard\b/.test(before) &&
    / /.test(rest) &&
    !/\{|\\pard?\b/.test(rest) &&
    !hidden.test(before + rest)
  )
}
