import type { FoundNode } from '#office/model/nodes/content-query.ts'

/** The children of a container. Their offsets count from where its own does. */
export function placedChildren({ node: container, offset: start }: FoundNode): FoundNode[] {
  return Array.from(container.iterateChildren(), ({ node, offset }) => ({
    node,
    offset: start + 1 + offset,
  }))
}
