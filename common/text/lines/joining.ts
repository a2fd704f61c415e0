import { codePointBefore } from '#common/text/code-points.ts'
import { joining, type ScriptRules } from '../characters/script-rules.ts'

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

/** A bit beside those of `joining`, for characters that were looked up: many have none of the others. */
const known = 16

/** Nothing before it joins, but for the soft hyphen, which letters join across. */
const firstJoiningCode = 0x300
const softHyphen = 0xad

/**
 * What is known of each character so far: the line breaker asks for the same ones over and over. There is only one set of rules,
 * `all-scripts.ts`, so this holds for whatever text brings them.
 */
const knownClasses = new Uint8Array(0x10000)

function joiningClassOf(code: number, scripts: ScriptRules): number {
  if (code < firstJoiningCode) return code === softHyphen ? joining.transparent : 0
  if (code >= knownClasses.length) return scripts.findJoiningClass(code)
  const found = knownClasses[code] || scripts.findJoiningClass(code) | known
  knownClasses[code] = found
  return found
}

const lengthOf = (code: number) => (code > 0xffff ? 2 : 1)

/**
 * Code units of marks between two letters. Where there are more, the letters count as parted: each piece of a text that consists of
 * marks would go through all the others.
 */
const mostMarks = 200

/** Whether the text before the offset joins a letter that follows. */
export function hasJoiningBefore(
  text: string,
  offset: number,
  scripts: ScriptRules | undefined,
): boolean {
  if (!scripts) return false
  const end = Math.max(0, offset - mostMarks)
  let at = offset
  while (at > end) {
    const code = codePointBefore(text, at)
    const found = joiningClassOf(code, scripts)
    if (!(found & joining.transparent)) return (found & (joining.following | joining.causing)) !== 0
    at -= lengthOf(code)
  }
  return false
}

/** Whether the text from the offset on joins a letter before it. */
export function hasJoiningAfter(
  text: string,
  offset: number,
  scripts: ScriptRules | undefined,
): boolean {
  if (!scripts) return false
  const end = Math.min(text.length, offset + mostMarks)
  let at = offset
  while (at < end) {
    const code = text.codePointAt(at)!
    const found = joiningClassOf(code, scripts)
    if (!(found & joining.transparent)) return (found & (joining.preceding | joining.causing)) !== 0
    at += lengthOf(code)
  }
  return false
}

/** Adds zero-width joiners where the piece's outer letters keep a joined form. */
export function addJoiners(
  text: string,
  scripts: ScriptRules | undefined,
  rule: JoiningRule = {},
): DisplayTextResult {
  const hasPrecedingJoiner = rule.preceding ?? false
  const hasSubsequentJoiner = rule.subsequent ?? false
  const first = scripts && findFirstJoined(text, hasPrecedingJoiner, scripts)
  const prefixedJoiner =
    first === undefined ? '' : markDirection(first, rightToLeftMark, '', scripts)
  const prefixed = prefixedJoiner + text
  const last = scripts && findLastJoined(prefixed, hasSubsequentJoiner, scripts)
  const suffixedJoiner = last === undefined ? '' : markDirection(last, '', rightToLeftMark, scripts)
  return {
    text: prefixed + suffixedJoiner,
    hasPrecedingJoiner,
    hasSubsequentJoiner,
    prefixedJoiner,
    suffixedJoiner,
  }
}

/** The joiner itself has no direction: beside a right-to-left letter a mark keeps it on its side. */
function markDirection(
  letter: number,
  before: string,
  after: string,
  scripts: ScriptRules | undefined,
): string {
  return scripts?.isRightToLeftLetter(letter) ? before + joiner + after : joiner
}

/** The text's first letter, behind any marks, if its form joins something before it. `isJoined` tells of a letter before the text. */
function findFirstJoined(
  text: string,
  isJoined: boolean,
  scripts: ScriptRules,
): number | undefined {
  let joined = isJoined
  for (let at = 0; at < text.length; ) {
    const code = text.codePointAt(at)!
    const found = joiningClassOf(code, scripts)
    if (found & joining.causing) joined = true
    else if (!(found & joining.transparent))
      return joined && found & joining.preceding ? code : undefined
    at += lengthOf(code)
  }
  return undefined
}

/** The same for the text's last letter and what is behind it. */
function findLastJoined(text: string, isJoined: boolean, scripts: ScriptRules): number | undefined {
  let joined = isJoined
  for (let at = text.length; at > 0; ) {
    const code = codePointBefore(text, at)
    const found = joiningClassOf(code, scripts)
    if (found & joining.causing) joined = true
    else if (!(found & joining.transparent))
      return joined && found & joining.following ? code : undefined
    at -= lengthOf(code)
  }
  return undefined
}
