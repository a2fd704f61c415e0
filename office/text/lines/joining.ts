import { codePointBefore, inCodePointRanges } from '#office/model/values/code-points.ts'
import { getCharClassRanges, getRightToLeftRanges } from '../characters/char-classes.ts'

/** Whether a piece of text joins the letter before it and the one after it. */
export interface JoiningRule {
  readonly preceding?: boolean
  readonly subsequent?: boolean
}

/** A piece as it has to be drawn alone to keep the letter shapes that it has in its line. */
export interface DisplayTextResult {
  readonly text: string
  readonly hasPrecedingJoiner: boolean
  readonly hasSubsequentJoiner: boolean
  readonly prefixedJoiner: string
  readonly suffixedJoiner: string
}

const joiner = '\u200d'
const rightToLeftMark = '\u200f'

const joinsFollowing = 1
const joinsPreceding = 2
const transparent = 4
const causing = 8
const known = 16

/** Nothing before it joins, but for the soft hyphen, which letters join across. */
const firstJoiningCode = 0x300
const softHyphen = 0xad

/** What is known of each character so far: the line breaker asks for the same ones over and over. */
const knownClasses = new Uint8Array(0x10000)

function joiningClassOf(code: number): number {
  if (code < firstJoiningCode) return code === softHyphen ? transparent : 0
  if (code >= knownClasses.length) return findJoiningClass(code)
  const found = knownClasses[code] || findJoiningClass(code) | known
  knownClasses[code] = found
  return found
}

/** What a letter's shape depends on, in Arabic and in the scripts that join like it. Most texts never ask. */
function readJoiningSets() {
  return {
    joinsFollowing: getCharClassRanges('joiningTypeLeft', 'joiningTypeDual'),
    joinsPreceding: getCharClassRanges('joiningTypeRight', 'joiningTypeDual'),
    transparent: getCharClassRanges('joiningTypeTransparent'),
    causing: getCharClassRanges('joiningTypeCausing'),
    rightToLeft: getRightToLeftRanges(),
  }
}

let joiningSets: ReturnType<typeof readJoiningSets> | undefined

function findJoiningClass(code: number): number {
  joiningSets ??= readJoiningSets()
  const sets = joiningSets
  return (
    (inCodePointRanges(sets.joinsFollowing, code) ? joinsFollowing : 0) |
    (inCodePointRanges(sets.joinsPreceding, code) ? joinsPreceding : 0) |
    (inCodePointRanges(sets.transparent, code) ? transparent : 0) |
    (inCodePointRanges(sets.causing, code) ? causing : 0)
  )
}

const lengthOf = (code: number) => (code > 0xffff ? 2 : 1)

/** Whether the text before the offset joins a letter that follows. */
export function hasJoiningBefore(text: string, offset: number): boolean {
  let at = offset
  while (at > 0) {
    const code = codePointBefore(text, at)
    const joining = joiningClassOf(code)
    if (!(joining & transparent)) return (joining & (joinsFollowing | causing)) !== 0
    at -= lengthOf(code)
  }
  return false
}

/** Whether the text from the offset on joins a letter before it. */
export function hasJoiningAfter(text: string, offset: number): boolean {
  let at = offset
  while (at < text.length) {
    const code = text.codePointAt(at)!
    const joining = joiningClassOf(code)
    if (!(joining & transparent)) return (joining & (joinsPreceding | causing)) !== 0
    at += lengthOf(code)
  }
  return false
}

/** Adds zero-width joiners where the piece's outer letters keep a joined form. */
export function addJoiners(text: string, rule: JoiningRule = {}): DisplayTextResult {
  const hasPrecedingJoiner = rule.preceding ?? false
  const hasSubsequentJoiner = rule.subsequent ?? false
  const first = findFirstJoined(text, hasPrecedingJoiner)
  const prefixedJoiner = first === undefined ? '' : markDirection(first, rightToLeftMark, '')
  const prefixed = prefixedJoiner + text
  const last = findLastJoined(prefixed, hasSubsequentJoiner)
  const suffixedJoiner = last === undefined ? '' : markDirection(last, '', rightToLeftMark)
  return {
    text: prefixed + suffixedJoiner,
    hasPrecedingJoiner,
    hasSubsequentJoiner,
    prefixedJoiner,
    suffixedJoiner,
  }
}

/** The joiner itself has no direction: beside a right-to-left letter a mark keeps it on its side. */
function markDirection(letter: number, before: string, after: string): string {
  joiningSets ??= readJoiningSets()
  return inCodePointRanges(joiningSets.rightToLeft, letter) ? before + joiner + after : joiner
}

function findFirstJoined(text: string, isJoined: boolean): number | undefined {
  let joined = isJoined
  for (let at = 0; at < text.length; ) {
    const code = text.codePointAt(at)!
    const joining = joiningClassOf(code)
    if (joining & causing) joined = true
    else if (!(joining & transparent)) return joined && joining & joinsPreceding ? code : undefined
    at += lengthOf(code)
  }
  return undefined
}

function findLastJoined(text: string, isJoined: boolean): number | undefined {
  let joined = isJoined
  for (let at = text.length; at > 0; ) {
    const code = codePointBefore(text, at)
    const joining = joiningClassOf(code)
    if (joining & causing) joined = true
    else if (!(joining & transparent)) return joined && joining & joinsFollowing ? code : undefined
    at -= lengthOf(code)
  }
  return undefined
}
