import type { NodeJson } from '../../document-json.ts'

/** A header or footer, and how much of the document has it. */
export interface DecorationShare {
  readonly content: readonly NodeJson[]
  /** 0 to 1 */
  readonly share: number
}

/**
 * All pages show one header, while the chapters of a book have their own. Takes out of `blocks` what less than
 * half of the document has, such as the chapter's title. What stands between two tabs stays or goes together.
 */
export function keepCommonText(
  blocks: readonly NodeJson[],
  decorations: readonly DecorationShare[],
): void {
  const shares = new Map<string, number>()
  for (const { content, share } of decorations) {
    const texts = new Set(paragraphsIn(content).flatMap(segmentsOf).map(textOf))
    for (const text of texts) shares.set(text, (shares.get(text) ?? 0) + share)
  }
  for (const paragraph of paragraphsIn(blocks)) {
    const kept = segmentsOf(paragraph).map(segment =>
      (shares.get(textOf(segment)) ?? 0) < 0.5
        ? segment.filter(node => node.type !== 'text')
        : segment,
    )
    if (paragraph.content) paragraph.content = kept.flat()
  }
}

/** Also those in tables and boxes. */
function paragraphsIn(nodes: readonly NodeJson[]): NodeJson[] {
  return nodes.flatMap(node => {
    const inner = paragraphsIn(node.content ?? [])
    return node.type === 'paragraph' ? [node, ...inner] : inner
  })
}

/** Each begins with the tab or line end before it. */
function segmentsOf({ content = [] }: NodeJson): NodeJson[][] {
  const segments: NodeJson[][] = [[]]
  for (const node of content) {
    if (node.type === 'tab' || node.type === 'hard_break') segments.push([])
    segments.at(-1)!.push(node)
  }
  return segments
}

/** Numbers of the page are the same everywhere, whatever text was stored for them. */
function textOf(nodes: readonly NodeJson[]): string {
  return nodes
    .map(({ text = '', marks }) => (marks?.some(({ _ }) => _ === 'page_field') ? '#' : text))
    .join('')
    .trim()
}
