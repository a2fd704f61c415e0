import type { Node } from '#office/model/nodes/node.ts'
import { DepthInfo } from '#office/model/positions/depth-info.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { KindName } from '#office/model/schema/kinds.ts'
import type { AbstractSlideNode } from './abstract-slide-node.ts'

/**
 * Finds a node with the flag among those around the position: the outermost for direction 1, the innermost for −1. The
 * node that starts at the position counts as the deepest, at `$pos.depth + 1`. `from` and `to` may come in either order.
 */
function findAncestor(
  $pos: ResolvedPos,
  flag: KindName,
  direction = 1,
  from = 0,
  to = $pos.depth + 1,
): DepthInfo | undefined {
  if (from < 0 || to < 0) return undefined
  const low = Math.min(from, to)
  const end = Math.max(from, to)
  const high = end === $pos.depth + 1 && !$pos.self ? end - 1 : end
  for (let i = 0; i <= high - low; i++) {
    const depth = direction > 0 ? low + i : high - i
    if ($pos.node(depth).is(flag)) return new DepthInfo($pos, depth)
  }
  return undefined
}

/** A node that needn't be around the position, and so has no depth. */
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

const outermost = (flag: KindName) => ($pos: ResolvedPos) => findAncestor($pos, flag)

/** Looks no deeper than `depth`. */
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

/** The slide's child with that index, also where the position is in another child. */
function findChildOf(slide: DepthInfo, index: number): DepthInfo {
  const { $pos, depth } = slide
  const isInside = depth <= $pos.depth && $pos.index(depth) === index
  const hasNode = depth < $pos.depth || $pos.self
  if (isInside && hasNode) return new DepthInfo($pos, depth + 1)
  return new DepthInfo($pos.shrink(depth - 1).extendIndex(index))
}

const findBackground = (slide: DepthInfo | undefined) =>
  slide && findChildOf(slide, (slide.node as AbstractSlideNode).getBackgroundIdx())

interface ContentContainerInfo extends DepthInfo {
  /** of the container's content */
  readonly end: number
}

function findContentContainer($pos: ResolvedPos): ContentContainerInfo | undefined {
  const slide = findAbstractSlide($pos)
  if (!slide) return undefined
  const info = findChildOf(slide, (slide.node as AbstractSlideNode).getContentContainerIdx())
  return Object.assign(info, { end: info.pos + info.node.nodeSize - 1 })
}

/** What is drawn in the box around the position, or else the group around it. */
function findControlObject($pos: ResolvedPos): Found | undefined {
  const box = findBox($pos)
  if (box) return { pos: box.pos + 1, node: box.node.child(0) }
  const group = innermost('isObjectGroup')($pos)
  return group && { pos: group.pos, node: group.node }
}

/**
 * Finds what is around a position of a presentation. The node that starts at the position counts, too, except for
 * `ObjectGroup` and `TopObjectGroup`, which have to be asked for it.
 */
export const SlidePath = {
  ...formsOf('AncestorType', findAncestor),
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
