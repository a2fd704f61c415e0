import { decodeXml, inUtf8 } from './parse-xml.ts'

/**
 * Damage shows at the first tag that can't be right, but letters before it may be wrong already. So this many characters
 * before the tag are given up, too, or in a short text this share of all that are before it. In 29 of 30 damaged files
 * that was enough.
 */
const mostUnnoticed = 1000
const shareUnnoticed = 1 / 4

/** It is in no sound XML, neither between tags nor in their values. Those from U+007F on may be: they often stand for quotes. */
const controlCharacter = /(?![\t\n\r\x7f-\x9f])\p{Cc}/u

/**
 * A tag, a text, white space, an entity, an instruction, a comment, a text that isn't escaped or a declaration. U+FFFD, which
 * stands for bytes that are no letter, is in no sound text. What lacks its end is none of them: looking for that from each of
 * many comments would take hours.
 */
const piece =
  /<(\/?)([A-Za-z_][\w.:-]*)(?:\s+[\w.:-]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))*\s*(\/?)>|[^<&\ufffd]+|&#?\w+;|<\?[^>]*>|<!--[\s\S]*?-->|<!\[CDATA\[[\s\S]*?\]\]>|<!(?!--|\[CDATA\[)[^>]*>/uy

/**
 * What can be trusted of a damaged XML text: up to the end of the last element that is whole. Where `isWrong`, letters
 * have become others somewhere, instead of the text being cut off.
 */
export function wholeStart(xml: Uint8Array, isWrong: boolean): Uint8Array {
  const text = decodeXml(inUtf8(xml))
  /** where elements end */
  const ends: number[] = []
  const open: string[] = []
  const [readable] = text.split(controlCharacter, 1)
  let at = 0
  piece.lastIndex = 0
  for (let found = piece.exec(readable!); found; found = piece.exec(readable!)) {
    const [, closing, name, isEmpty] = found
    if (closing && open.pop() !== name) break
    at = piece.lastIndex
    if (closing || isEmpty) ends.push(at)
    else if (name) open.push(name)
  }
  // All of it is whole: some programs only state a wrong length.
  if (at === text.length && open.length === 0) return xml
  const limit = isWrong ? at - Math.min(mostUnnoticed, at * shareUnnoticed) : at
  const end = ends.findLast(place => place <= limit) ?? 0
  return new TextEncoder().encode(text.slice(0, end))
}
