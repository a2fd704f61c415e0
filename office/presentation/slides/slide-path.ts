import type { Node } from '#office/model/nodes/node.ts'
import { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { AbstractSlideNode } from './abstract-slide-node.ts'

/** 1 finds the outermost node, −1 the innermost. The depths may come in either order. */
function getAncestorTypeDepth(
  $pos: ResolvedPos,
  flag: KindName,
  direction = 1,
  from = 0,
  to = $pos.depth + 1,
): number {
  if (from < 0 || to < 0) return Number.NaN
  const low = Math.min(from, to)
  const end = Math.max(from, to)
  const high = end === $pos.depth + 1 && !$pos.self ? end - 1 : end
  for (let i = 0; i <= high - low; i++) {
    const depth = direction > 0 ? low + i : high - i
    if ($pos.node(depth).is(flag)) return depth
  }
  return Number.NaN
}

type AncestorSearch =
  Parameters<typeof getAncestorTypeDepth> extends [ResolvedPos, ...infer Rest] ? Rest : never

/** Of what a look-up gives without its depth: it may stand beside the way up from the position. */
interface FoundObject {
  readonly $pos?: undefined
  readonly depth?: undefined
  readonly pos: number
  readonly node: Node
}

type Found = DepthInfo | FoundObject

type Finder<A extends unknown[], F extends Found> = ($pos: ResolvedPos, ...args: A) => F | undefined

/** What each look-up gives of the node that it finds: its depth, itself, the position before it, or all. */
type Forms<Name extends string, A extends unknown[], F extends Found> = {
  [K in `get${Name}Depth` | `get${Name}Pos`]: ($pos: ResolvedPos, ...args: A) => number
} & { [K in `get${Name}Node`]: ($pos: ResolvedPos, ...args: A) => Node | undefined } & {
  [K in `get${Name}Data`]: Finder<A, F>
}

function formsOf<Name extends string, A extends unknown[], F extends Found>(
  name: Name,
  find: Finder<A, F>,
): Forms<Name, A, F> {
  return {
    [`get${name}Depth`]: ($pos: ResolvedPos, ...args: A) =>
      find($pos, ...args)?.depth ?? Number.NaN,
    [`get${name}Node`]: ($pos: ResolvedPos, ...args: A) => find($pos, ...args)?.node,
    [`get${name}Pos`]: ($pos: ResolvedPos, ...args: A) => find($pos, ...args)?.pos ?? Number.NaN,
    [`get${name}Data`]: find,
  } as Forms<Name, A, F>
}

function infoAt($pos: ResolvedPos, depth: number): DepthInfo | undefined {
  return Number.isNaN(depth) ? undefined : new DepthInfo($pos, depth)
}

const findAncestor = ($pos: ResolvedPos, ...search: AncestorSearch) =>
  infoAt($pos, getAncestorTypeDepth($pos, ...search))

const outermost = (flag: KindName) => ($pos: ResolvedPos) => findAncestor($pos, flag)

/** Down to that depth. */
const innermost =
  (flag: KindName) =>
  ($pos: ResolvedPos, depth = $pos.depth + 1) =>
    findAncestor($pos, flag, -1, 0, depth)

const findSlideContainer = innermost('isAbstractSlideContainer')
const findBox = innermost('isBox')
const findTextBlock = innermost('isAbstractTextBlock')
const findNote = innermost('isNote')

function findAbstractSlide($pos: ResolvedPos): DepthInfo | undefined {
  const container = findSlideContainer($pos, $pos.depth)
  if (!container) return undefined
  const isInside = container.depth < $pos.depth || $pos.self
  return isInside ? new DepthInfo($pos, container.depth + 1) : undefined
}

/** From anywhere in the slide, also from another child. */
function findChildOf(slide: DepthInfo | undefined, index: number): DepthInfo | undefined {
  if (!slide) return undefined
  const { $pos, depth } = slide
  const isInside = depth <= $pos.depth && $pos.index(depth) === index
  const hasNode = depth < $pos.depth || $pos.self
  if (isInside && hasNode) return new DepthInfo($pos, depth + 1)
  return new DepthInfo($pos.shrink(depth - 1).extendIndex(index))
}

const findBackground = (slide: DepthInfo | undefined) =>
  findChildOf(slide, (slide?.node as AbstractSlideNode | undefined)?.getBackgroundIdx() ?? 0)

interface ContentContainerInfo extends DepthInfo {
  /** of the container's content */
  readonly end: number
}

function findContentContainer($pos: ResolvedPos): ContentContainerInfo | undefined {
  const slide = findAbstractSlide($pos)
  const index = (slide?.node as AbstractSlideNode | undefined)?.getContentContainerIdx() ?? 1
  const info = findChildOf(slide, index)
  return info && Object.assign(info, { end: info.pos + info.node.nodeSize - 1 })
}

/** What the box around the position draws, or else the group. */
function findControlObject($pos: ResolvedPos): Found | undefined {
  const box = findBox($pos)
  if (box) return { pos: box.pos + 1, node: box.node.child(0) }
  const group = innermost('isObjectGroup')($pos)
  return group && { pos: group.pos, node: group.node }
}

/**
 * Finds what is around a position of a presentation. The node that starts at the position counts, too,
 * unless it says otherwise.
 */
export const SlidePath = {
  getAncestorTypeDepth,
  getAncestorTypeNode: ($pos: ResolvedPos, ...search: AncestorSearch) =>
    findAncestor($pos, ...search)?.node,
  getAncestorTypePos: ($pos: ResolvedPos, ...search: AncestorSearch) =>
    findAncestor($pos, ...search)?.pos ?? Number.NaN,
  getAncestorTypeData: findAncestor,

  ...formsOf('AbstractSlideContainer', findSlideContainer),
  ...formsOf('MasterContainer', outermost('isMasterContainer')),
  ...formsOf('LayoutContainer', outermost('isLayoutContainer')),
  ...formsOf('SlideContainer', outermost('isSlideContainer')),
  ...formsOf('AbstractSlide', findAbstractSlide),
  ...formsOf('Master', outermost('isMaster')),
  ...formsOf('Layout', outermost('isLayout')),
  ...formsOf('Slide', outermost('isSlide')),
  ...formsOf('Background', $pos => findBackground(findAbstractSlide($pos))),
  ...formsOf('MasterBackground', $pos => findBackground(outermost('isMaster')($pos))),
  ...formsOf('ContentContainer', findContentContainer),
  ...formsOf('Note', findNote),
  ...formsOf('FloatingObject', innermost('isFloatingObject')),
  ...formsOf('Holder', innermost('isHolder')),
  ...formsOf('MasterHolder', innermost('isMasterHolder')),
  ...formsOf('LayoutHolder', innermost('isLayoutHolder')),
  ...formsOf('ControlObject', findControlObject),
  ...formsOf('AbstractTextBlock', findTextBlock),
  ...formsOf('TextWrapper', $pos => findTextBlock($pos) ?? findNote($pos)),
  ...formsOf('Box', findBox),
  ...formsOf('WithTextBox', innermost('isWithTextBox')),
  ...formsOf('TopObjectGroup', ($pos, includeSelf = false) =>
    findAncestor($pos, 'isObjectGroup', 1, 0, $pos.depth + (includeSelf ? 1 : 0)),
  ),
  ...formsOf('ObjectGroup', ($pos, depth: number = $pos.depth) =>
    findAncestor($pos, 'isObjectGroup', -1, 0, depth),
  ),
  ...formsOf('TableCell', outermost('isTableCell')),
}
