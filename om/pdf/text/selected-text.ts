/** What the range has of a layer of text, line by line. */
export function textWithin(layer: Element, range: Range): string {
  const { startContainer, startOffset, endContainer, endOffset } = range
  // Elements are visited for the sake of `BR`, which ends a line.
  const walker = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
  let text = ''
  while (walker.nextNode()) {
    const node = walker.currentNode
    if (!range.intersectsNode(node)) continue
    if (node instanceof Text) {
      // An offset counts characters only where its container is this text; in an element it counts
      // child nodes.
      const from = node === startContainer ? startOffset : 0
      text += node.data.slice(from, node === endContainer ? endOffset : undefined)
    } else if (node.nodeName === 'BR') text += '\n'
  }
  return text
}
