import { isElementCategory } from '#office/model/dom/element-categories.ts'
import { isElementNode } from '#office/model/dom/node-kinds.ts'

/** Adds empty paragraphs before and after blocks such as tables, where no paragraph or list stands there. */
export function separateBlocks(root: Element, selector: string): void {
  for (const block of root.querySelectorAll(selector)) {
    const { previousSibling, nextSibling } = block
    if (!isTextblockElement(previousSibling)) block.before(newParagraph(block))
    if (!isTextblockElement(nextSibling)) block.after(newParagraph(block))
  }
}

function newParagraph({ ownerDocument }: Element): Element {
  return ownerDocument.createElement('p')
}

function isTextblockElement(node: Node | null): boolean {
  if (!node || !isElementNode(node)) return false
  return isElementCategory(node, 'textblock') || isElementCategory(node, 'list')
}
