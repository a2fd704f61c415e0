const space = 0x20
const slash = 0x2f
const colon = 0x3a
const tagStart = 0x3c
const tagEnd = 0x3e

/**
 * Where the next tag of this name begins, whatever its prefix, in an XML text in UTF-8. -1 for none. The
 * name of a closing tag begins with "/".
 */
export function findTag(xml: Uint8Array, name: string, from = 0): number {
  let at = xml.indexOf(tagStart, from)
  while (at !== -1 && !isNamed(xml, at, name)) at = xml.indexOf(tagStart, at + 1)
  return at
}

/** The last one in the text. */
export function findLastTag(xml: Uint8Array, name: string): number {
  let at = xml.lastIndexOf(tagStart)
  while (at !== -1 && !isNamed(xml, at, name))
    at = at === 0 ? -1 : xml.lastIndexOf(tagStart, at - 1)
  return at
}

function isNamed(xml: Uint8Array, at: number, name: string): boolean {
  const isClosing = name.charCodeAt(0) === slash
  if ((xml[at + 1] === slash) !== isClosing) return false
  const start = at + (isClosing ? 2 : 1)
  let local = start
  let end = start
  for (; end < xml.length; end++) {
    const code = xml[end]!
    if (code === colon) local = end + 1
    // At "<", too: otherwise a text of nothing else would be gone through anew from each one.
    else if (code <= space || code === slash || code === tagEnd || code === tagStart) break
  }
  const offset = isClosing ? 1 : 0
  if (end - local !== name.length - offset) return false
  for (let index = offset; index < name.length; index++) {
    if (xml[local + index - offset] !== name.charCodeAt(index)) return false
  }
  return true
}
