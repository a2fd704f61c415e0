import { viewOf } from '#common/view-of.ts'

/** Ids of names, as fonts number them: the full one, and the one for programs */
const fullNames = new Set([4, 6])
/** No font has more names in its languages. */
const mostNames = 1000
const mostTables = 100
/** Bytes. Longer ones are told apart by these. */
const longestName = 200

/**
 * What a TrueType or OpenType font says of its cut: its names, weight and slant. Two copies say the same, also where each
 * holds other letters. Undefined for a font that lacks one of these tables, or ends too early.
 */
export function fontIdentity(bytes: Uint8Array): string | undefined {
  const view = viewOf(bytes)
  try {
    const tables = readTables(view)
    const [names, weights, head] = ['name', 'OS/2', 'head'].map(tag => tables.get(tag))
    if (names === undefined || weights === undefined || head === undefined) return undefined
    const weight = view.getUint16(weights + 4)
    const slant = view.getUint16(head + 44)
    return [weight, slant, ...readNames(view, names)].join('\n')
  } catch (error) {
    // The font ends too early. Browsers may read it all the same.
    if (error instanceof RangeError) return undefined
    throw error
  }
}

/** Where each begins. A header of 12 bytes is followed by 16 for each table: name, sum, place and length. */
function readTables(view: DataView): ReadonlyMap<string, number> {
  const tables = new Map<string, number>()
  const count = Math.min(view.getUint16(4), mostTables)
  for (let at = 12; at < 12 + 16 * count; at += 16) {
    const tag = Array.from({ length: 4 }, (_, byte) => view.getUint8(at + byte))
    tables.set(String.fromCharCode(...tag), view.getUint32(at + 8))
  }
  return tables
}

/** The table of names begins with 6 bytes, followed by 12 for each name, of which the last 6 are id, length and place. */
function readNames(view: DataView, table: number): readonly string[] {
  const count = Math.min(view.getUint16(table + 2), mostNames)
  const texts = table + view.getUint16(table + 4)
  const names = new Set<string>()
  for (let at = table + 6; at < table + 6 + 12 * count; at += 12) {
    if (!fullNames.has(view.getUint16(at + 6))) continue
    const start = texts + view.getUint16(at + 10)
    const length = Math.min(view.getUint16(at + 8), longestName)
    const letters = Array.from({ length }, (_, byte) => view.getUint8(start + byte))
    // Names are stored in one or two bytes a letter. Without the empty ones, Latin names are the same in both.
    names.add(String.fromCharCode(...letters.filter(Boolean)))
  }
  return [...names].sort()
}
