const firstCode = 33
/** DEL, which isn't printable, but counts as if it were. */
const lastCode = 127
const rowBytes = 12

// Lines end where browsers end them: before a bracket that opens, and after "-" and "?", so that addresses and long
// compounds have places to break. A number keeps its minus sign, though, and both keep the signs that close behind them.
const openers = '(<[{'
const afterHyphen = exceptFor('!$),./0123456789:;?]}')
const afterQuestionMark = exceptFor('!"\'),./:;?]}')

/**
 * Where a line may end between two printable ASCII characters (33 to 127). One row of 12 bytes for each
 * first character; in it, one bit for each second one.
 */
const asciiPairBreakTable = new Uint8Array((lastCode - firstCode + 1) * rowBytes)

for (const first of '!"#%&)*+,.:;=>\\]|}~') allowBreaks(first, openers)
allowBreaks('-', afterHyphen)
allowBreaks('?', afterQuestionMark)

function exceptFor(excluded: string): string {
  let text = ''
  for (let code = firstCode; code <= lastCode; code++) {
    const character = String.fromCharCode(code)
    if (!excluded.includes(character)) text += character
  }
  return text
}

function allowBreaks(first: string, seconds: string): void {
  const row = (first.charCodeAt(0) - firstCode) * rowBytes
  for (const second of seconds) {
    const bit = second.charCodeAt(0) - firstCode
    asciiPairBreakTable[row + (bit >> 3)]! |= 1 << (bit & 7)
  }
}

export function isPrintableAscii(unit: number): boolean {
  return unit >= firstCode && unit <= lastCode
}

/** Both have to be printable ASCII. */
export function mayBreakAsciiPair(first: number, second: number): boolean {
  const bit = second - firstCode
  const byte = asciiPairBreakTable[(first - firstCode) * rowBytes + (bit >> 3)]!
  return (byte & (1 << (bit & 7))) !== 0
}
