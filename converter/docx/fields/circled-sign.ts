/** "\o\ac(○,1)": a circle with a sign in it, as word processors write it */
const signInCircle = /^\s*eq\s+\\o\s*\\ac\s*\(\s*[○◯〇]\s*[,;]\s*([^\s(),;]{1,2})\s*\)/i

/** The ranges of Unicode in which letters, numbers and words have a circle around them, such as "①" and "Ⓐ" */
const circled = [
  [0x2460, 0x2473],
  [0x24b6, 0x24ea],
  [0x3251, 0x325f],
  [0x3280, 0x32bf],
] as const

/** By what stands in the circle. Unicode's normal form of a circled sign (NFKC) is that: "1" for "①". */
let known: Map<string, string> | undefined

/** The single sign for what an `EQ` field draws with a circle around it ("①" for a "1"), if Unicode has one. */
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
