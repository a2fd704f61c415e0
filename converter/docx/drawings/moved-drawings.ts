import type { DrawingJson, NodeJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'

/** Whether it counts from the top of its page or cell. */
export const isOverPage = (node: NodeJson): boolean => configOf(node)?.alignment === 'over-page'

/** What text keeps clear of around a drawing that counts from its paragraph. */
export function obstacleOf(node: NodeJson): DrawingJson['obstacle'] {
  const config = configOf(node)
  return config?.alignment === 'over' ? config.obstacle : undefined
}

export const isObstacle = (node: NodeJson): boolean => obstacleOf(node) !== undefined

/** A drawing that counts from its paragraph, `down` px further down. */
export const lowered = (drawing: NodeJson, down: number): NodeJson =>
  withConfig(drawing, config => placeBelow(config, down))

function placeBelow({ top, obstacle }: DrawingJson, down: number): DrawingJson {
  return {
    top: round(Number(top) + down),
    ...(obstacle && {
      obstacle: { ...obstacle, top: obstacle.top + down, bottom: obstacle.bottom + down },
    }),
  }
}

/** The drawings of a paragraph that another one is to have, and the paragraph without them */
export interface LiftedDrawings {
  readonly lifted: readonly NodeJson[]
  readonly rest: NodeJson
}

export function liftDrawings(
  paragraph: NodeJson,
  isLifted: (node: NodeJson) => boolean,
): LiftedDrawings {
  const lifted = paragraph.content?.filter(isLifted) ?? []
  if (lifted.length === 0) return { lifted, rest: paragraph }
  const content = paragraph.content?.filter(node => !isLifted(node))
  return { lifted, rest: { ...paragraph, content } }
}

/** Moves those that count from the paragraph's start, where that stands `down` px higher than in the file. */
export function lowerDrawings(paragraph: NodeJson, down: number): NodeJson {
  if (!paragraph.content) return paragraph
  const content = paragraph.content.map(node =>
    configOf(node)?.alignment === 'over' ? lowered(node, down) : node,
  )
  return { ...paragraph, content }
}

/** Places what counts from the top of a cell by the cell's paragraph, whose lines begin `down` px below that. */
export function countFromParagraph(paragraph: NodeJson, down: number): NodeJson {
  const content = paragraph.content?.map(node =>
    isOverPage(node)
      ? withConfig(node, config => ({ alignment: 'over', ...placeBelow(config, -down) }))
      : node,
  )
  return { ...paragraph, content }
}

const noPadding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }

/**
 * Changes a drawing that stands at a place of its own: `change` gives what is new in its `config`. The paddings go, which members
 * of a group only have in a line.
 */
export function withConfig(node: NodeJson, change: (config: DrawingJson) => DrawingJson): NodeJson {
  const config = configOf(node)!
  return {
    ...node,
    attrs: { ...node.attrs, config: { ...config, ...noPadding, ...change(config) } },
  }
}
