/** em between East Asian text and the words or numbers of other scripts in it */
export const scriptGap = 0.25

/** Wide letters and Roman numbers of a single sign are set like East Asian ones. */
const otherScript =
  /^(?![\u2160-\u2188\uff00-\uffef])[\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\d]/u

/** Whether there is a gap between two code units that follow each other. */
export function hasGapBetween(before: number, after: number): boolean {
  const isAfter = isEastAsian(after)
  if (isEastAsian(before) === isAfter) return false
  return otherScript.test(String.fromCharCode(isAfter ? before : after))
}

/** The offset of the first gap from an offset on, which doesn't count itself; −1 if there is none. */
export function findScriptGap(text: string, from = 0): number {
  for (let at = from + 1; at < text.length; at++) {
    if (hasGapBetween(text.charCodeAt(at - 1), text.charCodeAt(at))) return at
  }
  return -1
}

export function countScriptGaps(text: string): number {
  let count = 0
  for (let at = findScriptGap(text); at > 0; at = findScriptGap(text, at)) count++
  return count
}

/** The two voicing marks that stand alone, the double hyphen and the middle dot: no gaps beside these. */
const signsAmongKana: readonly number[] = [0x309b, 0x309c, 0x30a0, 0x30fb]

/** Kana and ideographs, without their punctuation. */
function isEastAsian(unit: number): boolean {
  if (unit < 0x3005) return false
  return (
    unit <= 0x3007 ||
    (unit >= 0x3040 && unit <= 0x30ff && !signsAmongKana.includes(unit)) ||
    (unit >= 0x3400 && unit <= 0x4dbf) ||
    (unit >= 0x4e00 && unit <= 0x9fff) ||
    (unit >= 0xf900 && unit <= 0xfaff)
  )
}
