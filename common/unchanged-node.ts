/** As JSON, like the document that it is a part of. */
interface TreeNode {
  readonly type: string
  readonly content?: readonly this[]
}

/**
 * Stands for a page that hasn't changed since the document was last sent: a large deck comes several times, each time with
 * more slides.
 */
export const unchangedNode = { type: 'unchanged' } as const

/** Puts the pages of `known` where a later state of the same document leaves them out. */
export function fillUnchanged<Node extends TreeNode>(document: Node, known: Node): Node {
  const parts = document.content?.map((part, index) => {
    const former = known.content?.[index]?.content
    const content = part.content?.map((page, at) =>
      page.type === unchangedNode.type ? (former?.[at] ?? page) : page,
    )
    return { ...part, ...(content && { content }) }
  })
  return { ...document, ...(parts && { content: parts }) }
}
