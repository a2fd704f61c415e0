import type { NodeJson, PageSectionJson } from '../../document-json.ts'
import { configOf } from '../../node-attrs.ts'

/**
 * Text flows around what a header holds far below itself. The engine knows this only of the text's own drawings, so it
 * gets those that no page but the first one shows. `nodes` are all headers and footers.
 */
export function takeDrawingsInText(
  nodes: readonly NodeJson[],
  [first, ...others]: readonly PageSectionJson[],
): NodeJson[] {
  return (['header', 'footer'] as const).flatMap(type => {
    const { cover: name, ...later } = first?.[type] ?? {}
    const isShared = [later, ...others.map(each => each[type])].some(
      shown => shown && Object.values(shown).includes(name),
    )
    const node = nodes.find(each => each.type === type && each.attrs?.type === name)
    return name && !isShared ? (node?.content ?? []).flatMap(takeObstacles) : []
  })
}

function takeObstacles(block: NodeJson): NodeJson[] {
  const taken = block.content?.filter(isObstacle) ?? []
  if (taken.length > 0) block.content = block.content!.filter(node => !isObstacle(node))
  return taken
}

function isObstacle(node: NodeJson): boolean {
  return configOf(node)?.obstacle !== undefined
}
