import { Fragment } from '../nodes/fragment.ts'
import { isText } from '../nodes/is-text.ts'
import type { Node } from '../nodes/node.ts'

/**
 * A part that was cut from a text has what the text inherited among its own marks. Without these it takes on the style
 * of a new block, as whole texts do.
 */
export function withOwnMarks(part: Node, text: Node): Node {
  const restored = part.mark(text.marksRaw)
  if (hasKnownMarks(text)) keepMarks(restored)
  return restored
}

/** Whether the node had its marks at the last update. The next one drops new marks that are inherited anyway. */
function hasKnownMarks(node: Node): boolean {
  return node.marksRaw.length > 0 && node.getState('cached_marks') === node.marksRaw
}

/** Has the next update take the node's marks for known ones. */
function keepMarks(node: Node): void {
  node.setState('cached_marks', node.marksRaw)
  // Without it the update wouldn't work out the marks in effect.
  node.setState('inherit', true)
}

/** Texts that the new parent gives the same look become one. */
export function joinTexts(nodes: readonly Node[]): Fragment {
  if (!nodes[0]?.isInline) return Fragment.create(nodes)
  const joined: Node[] = []
  for (const node of nodes) {
    const last = joined.at(-1)
    if (last && isText(last) && isText(node) && last.sameMarkup(node, true)) {
      const text = last.duplicateWithText(last.text + node.text)
      if (hasKnownMarks(last) || hasKnownMarks(node)) keepMarks(text)
      joined[joined.length - 1] = text
    } else joined.push(node)
  }
  return Fragment.create(joined)
}
