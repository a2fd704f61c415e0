import { joinBytes } from '../container/join-bytes.ts'
import { backslash, close, open, scanControl, space } from './scan-rtf.ts'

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
const longestGap = 64

/** Tabs, line ends and form feeds, which files have between words */
const blanks = new Set([9, 10, 12, 13])

/** Letters beyond these are written by their numbers. Some programs write them as they are, though. */
const lastSign = 126

const latin = new TextDecoder('latin1')
const isControl = (code: number) => code < space && !blanks.has(code)
const silent = { control() {}, text() {}, binary() {} }

/**
 * A damaged place takes brackets away or brings some along. Then the groups behind it aren't those that they were: the
 * file ends too early, or its text belongs to a list of fonts. How many brackets close behind the place tells how many
 * groups are open there. Gives the file with as many open groups, and without that place.
 *
 * `end` is where the outermost group seems to end, if it does. Sound files may have anything behind it.
 */
export function mendBrackets(bytes: Uint8Array, end = 0): Uint8Array | undefined {
  const rest = latin.decode(bytes.subarray(end))
  if (!/\}\s*$/.test(rest) || (end > 0 && !/\\pard?\b/.test(rest))) return
  const { places, depth } = findDamage(bytes)
  if (places.length !== 1) return
  const damage = withCutWord(bytes, places[0]!)
  const after = damage.after - depth
  // Something else may follow then, such as a second file.
  const isSound = end > 0 && depth >= 0 && (end <= damage.start || end > damage.end)
  if (isSound || damage.before < 1 || after < 1) return
  return joinBytes([
    bytes.subarray(0, damage.start),
    new TextEncoder().encode(bracketsBetween(bytes, damage, after)),
    bytes.subarray(damage.end),
  ])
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
  let depth = 0
  let at = 0
  while (at < bytes.length) {
    const code = bytes[at]!
    const start = at
    if (code === backslash) at = scanControl(bytes, at + 1, silent)
    else at++
    if (code === open) depth++
    else if (code === close) depth--
    else if (isUnusual(code)) {
      let place = places.at(-1)
      if (!place || start - place.end > longestGap) {
        place = { start, end: at, before: depth, after: depth }
        places.push(place)
      }
      place.end = at
      place.after = depth
    }
  }
  return { places, depth }
}

/** A group whose first word was cut has lost its beginning, too. */
function withCutWord(bytes: Uint8Array, damage: Damage): Damage {
  const before = latin.decode(bytes.subarray(Math.max(0, damage.start - longestGap), damage.start))
  const cut = /\{(?:\\\*)?\\?[a-z]*$/.exec(before)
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
