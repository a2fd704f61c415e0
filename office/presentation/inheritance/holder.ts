import { MatrixUtil } from '#office/drawing/math/matrix-util.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { STATE_NONE } from '#office/model/state/ranks.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import { floatingState } from '../floating/floating-state.ts'
import type { AbstractSlideNode } from '../slides/abstract-slide-node.ts'
import { type HolderTypeName, holderTypeOf } from '../slides/holder-match.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import { inheritedSource, inheritValues, mergeValue } from './inherited-values.ts'

// A holder is a placeholder. It inherits its place and looks from one of the same kind on its layout, or else on the
// master. The text inside inherits in the same way, level by level.

/** Of holders on layouts and slides, which inherit. */
export const heirHolder: SlideUpdates = {
  UPDATE_START: { find_inherited_holder: findInheritedHolder },
  UPDATE_END: { clear_inherited_holder: clearInheritedHolder },
}

/** Of holders on masters and layouts, which others inherit from. */
export const sourceHolder: SlideUpdates = {
  INHERITED_START: { find_inherit_holder: markHeirs },
  INHERITED_END: { clear_inherit_holder: (_node, state) => state.setInheritHolder() },
}

/**
 * The holders of the same kind on a master, layout or slide, or, where that has none, on `otherwise`. The holder inherits
 * from them, or they from it. A subtitle goes with a body where neither has a subtitle.
 */
export function getInheritHolders(
  holder: Node,
  slide: AbstractSlideNode,
  otherwise?: AbstractSlideNode,
): readonly Node[] {
  const kind = holderTypeOf(holder)!
  const kinds = kind === 'sub_title' ? [kind, 'body' as const] : [kind]
  for (const wanted of kinds) {
    for (const place of otherwise ? [slide, otherwise] : [slide]) {
      const found = holdersOf(place, wanted, holder)
      if (found.length > 0) return found
    }
  }
  return emptyArray
}

function holdersOf(
  slide: AbstractSlideNode,
  kind: HolderTypeName,
  { attrs }: Node,
): readonly Node[] {
  return slide.getHolderByType(kind, attrs.type_id as string | undefined)
}

function findInheritedHolder(node: Node, state: PresentationState): number {
  const [nearest, next] = state.getInheritedSlide() ?? emptyArray
  const holder = nearest && getInheritHolders(node, nearest, next)[0]
  state.setInheritedHolder(holder)
  return inheritValues(node, inheritedSource(node, holder), ['transform'])
}

/** Everything inside a holder knows its kind. */
export function takeHolderType(node: Node, parent: Node): void {
  const holderType = parent.getState('holder_type')
  if (node.getState('holder_type') !== holderType) node.setState('holder_type', holderType)
}

function clearInheritedHolder(node: Node, state: PresentationState): void {
  state.setInheritedHolder()
  clearInheritFlag(node)
}

/** A holder is never in a group: its own place is where it lies on the slide. */
export function mergeHolderPlace(node: Node): number {
  const rank = mergeValue(node, 'transform')
  if (rank === STATE_NONE) return STATE_NONE
  node.setState('transform_matrix', MatrixUtil.fromTransform(floatingState(node).transform))
  return rank
}

function markHeirs(node: Node, state: PresentationState): number {
  const slides = state.getInheritSlide() ?? emptyArray
  const heirs = slides.flatMap(slide => findHeirs(node, slide))
  state.setInheritHolder(heirs)
  return StateUpdater.maybeInherited(node, heirs)
}

function findHeirs(holder: Node, slide: AbstractSlideNode): readonly Node[] {
  const heirs = getInheritHolders(holder, slide)
  // Subtitles inherit from a body where there is no subtitle to inherit from. Each finds out by itself when it is updated.
  if (holderTypeOf(holder) !== 'body') return heirs
  return [...heirs, ...holdersOf(slide, 'sub_title', holder)]
}
