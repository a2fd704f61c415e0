import { decodeXml, inUtf8 } from './parse-xml.ts'

/**
 * Characters in which an unpacked text may be wrong before its tags are, and their share of what comes before in a short
 * one: measured in damaged files, of which 1 in 30 has more.
 */
const mostUnnoticed = 1000
const shareUnnoticed = 1 / 4

/** Any of what XML consists of, without the signs that no text has or that stand for bytes of no letter. */
const piece =
  /<(\/?)([A-Za-z_][\w.:-]*)(?:\s+[\w.:-]+\s*=\s*(?:"[^"<]*"|'[^'<]*'))*\s*(\/?)>|[^<&\p{Cc}\ufffd]+|[\t\n\r]+|&#?\w+;|<\?[^>]*>|<!--[\s\S]*?-->|<![^>]*>/uy

/**
 * What can be trusted of a damaged XML text: up to the end of the last element that is whole. Where `isWrong`, letters
 * have become others somewhere, instead of the text being cut off.
 */
export function wholeStart(xml: Uint8Array, isWrong: boolean): Uint8Array {
  const text = decodeXml(inUtf8(xml))
  /** where elements end */
  const ends: number[] = []
  const open: string[] = []
  let at = 0
  piece.lastIndex = 0
  for (let found = piece.exec(text); found; found = piece.exec(text)) {
    const [, closing, name, isEmpty] = found
    if (closing && open.pop() !== name) break
    at = piece.lastIndex
    if (closing || isEmpty) ends.push(at)
    else if (name) open.push(name)
  }
  // Some programs only call it longer than it is.
  if (at === text.length && open.length === 0) return xml
  const limit = isWrong ? at - Math.min(mostUnnoticed, at * shareUnnoticed) : at
  const end = ends.findLast(place => place <= limit) ?? 0
  return new TextEncoder().encode(text.slice(0, end))
}
