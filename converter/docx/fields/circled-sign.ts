/** "\o\ac(○,1)": a circle with a sign in it, as word processors write it */
const signInCircle = /^\s*eq\s+\\o\s*\\ac\s*\(\s*[○◯〇]\s*[,;]\s*([^\s(),;]{1,2})\s*\)/i

/** Letters, numbers and words for which there is one sign with a circle around them, as "①" is for "1" */
const circled = [
  [0x2460, 0x2473],
  [0x24b6, 0x24ea],
  [0x3251, 0x325f],
  [0x3280, 0x32bf],
] as const

let known: Map<string, string> | undefined

/** The sign that the code of an `EQ` field draws a circle around, together with that, if there is such a one. */
export function findCircledSign(code: string): string | undefined {
  const [, inside] = signInCircle.exec(code) ?? []
  if (!inside) return undefined
  if (!known) {
    known = new Map()
    for (const [first, last] of circled) {
      for (let at = first; at <= last; at++) {
        const sign = String.fromCharCode(at)
        known.set(sign.normalize('NFKC'), sign)
      }
    }
  }
  return known.get(inside.normalize('NFKC'))
}
