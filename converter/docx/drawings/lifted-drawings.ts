import type { DrawingJson, NodeJson } from '../../document-json.ts'

const configOf = ({ attrs }: NodeJson) => attrs?.config as DrawingJson | undefined

/** Whether it counts from the top of its page or cell. */
export const isOverPage = (node: NodeJson): boolean => configOf(node)?.alignment === 'over-page'

/** Whether text keeps clear of it, and it counts from its paragraph. */
export const isObstacle = (node: NodeJson): boolean =>
  configOf(node)?.alignment === 'over' && configOf(node)?.obstacle !== undefined

/** px from the top of its paragraph */
export const topOfObstacle = (drawing: NodeJson): number => configOf(drawing)?.obstacle?.top ?? 0

/** An obstacle so many px further down. */
export function movedDown(drawing: NodeJson, by: number): NodeJson {
  const { top = 0, obstacle, ...config } = configOf(drawing)!
  const { left, right } = obstacle!
  const moved = { left, right, top: obstacle!.top + by, bottom: obstacle!.bottom + by }
  return {
    ...drawing,
    attrs: { ...drawing.attrs, config: { ...config, top: top + by, obstacle: moved } },
  }
}

/** The drawings of a paragraph that another one is to have, and the paragraph without them. */
export function liftDrawings(
  paragraph: NodeJson,
  isLifted: (node: NodeJson) => boolean,
): { readonly lifted: readonly NodeJson[]; readonly rest: NodeJson } {
  const lifted = paragraph.content?.filter(isLifted) ?? []
  if (lifted.length === 0) return { lifted, rest: paragraph }
  const content = paragraph.content?.filter(node => !isLifted(node))
  return { lifted, rest: { ...paragraph, content } }
}
