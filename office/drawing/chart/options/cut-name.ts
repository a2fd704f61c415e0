import { startOfText } from '#common/text/code-points.ts'

/** Letters: no chart has room for more. */
const longestName = 500

/** Long names and titles are cut to their room, for which the whole of them would be measured. */
export function cutName(name: string): string {
  // A stored title may be a number.
  return startOfText(String(name), longestName)
}
