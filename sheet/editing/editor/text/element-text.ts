import type { TextRange } from '../../../shared/text-selection.ts'

/** A piece of an element's text: a text node, or a line break. */
export interface TextLeaf {
  readonly node: Text | HTMLBRElement
  readonly text: string
  /** Offset into the text of the whole element, in UTF-16 units */
  readonly start: number
}

export function listLeaves(root: Node): TextLeaf[] {
  const leaves: TextLeaf[] = []
  const walker = document.createTreeWalker(root, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
  let start = 0
  while (walker.nextNode()) {
    const node = walker.currentNode
    const isBreak = node instanceof HTMLBRElement
    if (!isBreak && !(node instanceof Text)) continue
    const text = isBreak ? '\n' : node.data
    leaves.push({ node, text, start })
    start += text.length
  }
  return leaves
}

/** What is selected of the element's text. Null when the selection is elsewhere. */
export function getTextRange(root: HTMLElement): TextRange | null {
  const selection = document.getSelection()
  if (!selection || selection.rangeCount === 0) return null
  const range = selection.getRangeAt(0)
  if (!root.contains(range.startContainer) || !root.contains(range.endContainer)) return null
  const start = toOffset(root, range.startContainer, range.startOffset)
  if (range.collapsed) return { start, end: start }
  return { start, end: toOffset(root, range.endContainer, range.endOffset) }
}

export function selectText(root: HTMLElement, { start, end }: TextRange): void {
  const leaves = listLeaves(root)
  const from = toPoint(root, leaves, start)
  const to = start === end ? from : toPoint(root, leaves, end)
  document.getSelection()?.setBaseAndExtent(...from, ...to)
}

function toOffset(root: HTMLElement, node: Node, offset: number): number {
  const before = document.createRange()
  before.setStart(root, 0)
  before.setEnd(node, offset)
  const last = listLeaves(before.cloneContents()).at(-1)
  return last ? last.start + last.text.length : 0
}

/** Between two texts, the end of the first one: what is typed there looks like it. */
function toPoint(
  root: HTMLElement,
  leaves: readonly TextLeaf[],
  offset: number,
): [node: Node, offset: number] {
  for (const { node, text, start } of leaves) {
    if (node instanceof Text) {
      if (offset <= start + text.length) return [node, offset - start]
    } else if (offset <= start) {
      const parent = node.parentNode!
      return [parent, Array.prototype.indexOf.call(parent.childNodes, node)]
    }
  }
  return [root, root.childNodes.length]
}
