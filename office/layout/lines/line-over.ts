import type { DrawingConfig, Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { LineCreator } from './line-creator.ts'

export const lineOverClass = 'orli-o-doc-pm-line-over'

/**
 * Drawings that lie over the text come first in their paragraph. They get a line without height before
 * its others, so that the text's own lines know nothing of them. They stand `down` px lower than the file
 * has them.
 */
export function takeLineOver(
  paragraph: Node,
  container: Element,
  creator: LineCreator,
  down: number,
): HTMLElement | undefined {
  let first = container.firstElementChild
  if (!first || !holdsDrawingOver(first)) return undefined
  const fragment = container.ownerDocument.createDocumentFragment()
  for (; first && holdsDrawingOver(first); first = container.firstElementChild) {
    fragment.append(first)
  }
  const line = creator.createLine(fragment, { offset: 0, height: 0 })
  line.classList.add(lineOverClass)
  // They count from the paragraph's start, above its padding.
  const padding = paragraphState(paragraph).css_attrs?.paddingTop ?? 0
  line.style.setProperty('--orli-over-text-down', `${down - padding}px`)
  return line
}

/** What the text keeps out of because of the drawings over it, below the paragraph's padding. */
export function findObstacles(paragraph: Node): Obstacle[] {
  const padding = paragraphState(paragraph).css_attrs?.paddingTop ?? 0
  return findDrawingsOver(paragraph).flatMap(({ alignment, obstacle }) => {
    if (!obstacle || alignment !== 'over') return []
    return [{ ...obstacle, top: obstacle.top - padding, bottom: obstacle.bottom - padding }]
  })
}

/** They come first in their paragraph, so the first other node ends the search. */
export function findDrawingsOver(paragraph: Node): DrawingConfig[] {
  const configs: DrawingConfig[] = []
  for (const node of paragraph.getContent()) {
    if (!isDrawingOver(node)) break
    configs.push(node.attrs.config as DrawingConfig)
  }
  return configs
}

function holdsDrawingOver(element: Element): boolean {
  const node = PmElement.fly(element)?.getNode()
  return node !== undefined && isDrawingOver(node)
}

function isDrawingOver(node: Node): boolean {
  return node.is('Drawing') && node.type.liesOverText(node)
}
