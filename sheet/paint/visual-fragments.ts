import type { TextFragment, TextLine } from '#office/text/cells/text-block.ts'

/**
 * The fragments as they stand from left to right. A fragment's level says how deep it lies in texts of the other
 * direction: from the highest level down, each run of fragments on that level or above is turned.
 */
export function getVisualFragments(line: TextLine): readonly TextFragment[] {
  if (line.fragments.length < 2) return line.fragments
  const fragments = [...line]
  let highest = 0
  for (const fragment of fragments) highest = Math.max(highest, fragment.getLevel())
  for (let level = highest; level > 0; level--) {
    for (let from = 0; from < fragments.length; from++) {
      let to = from
      while (to < fragments.length && fragments[to]!.getLevel() >= level) to++
      if (to - from > 1) fragments.splice(from, to - from, ...fragments.slice(from, to).reverse())
      from = to
    }
  }
  return fragments
}
