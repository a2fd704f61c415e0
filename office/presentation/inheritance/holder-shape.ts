import { isEqual } from 'es-toolkit'
import { own } from '#common/own.ts'
import type { AttrValues } from '#office/model/attrs/attr-values.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { clearInheritFlag } from '#office/model/state/inherit-flag.ts'
import { StateUpdater } from '#office/model/state/state-updater.ts'
import { emptyArray } from '#office/model/values/empty.ts'
import type { OutlinePaint } from '../floating/outline.ts'
import type { PresentationState } from '../state/presentation-state.ts'
import type { SlideUpdates } from '../state/register-updates.ts'
import { inheritedSource, inheritValues } from './inherited-values.ts'

// The outline and fill of a holder. Whether there is one is inherited whole, its settings one by one.

export const paintKeys = ['stroke', 'stroke_config', 'fill', 'fill_config'] as const

/** Of holders on layouts and slides, which inherit the shape's paint. */
export const heirHolderShape: SlideUpdates = {
  UPDATE_START: { find_inherited_holder_shape: findInheritedShape },
  UPDATE_END: { clear_inherited_holder_shape: clearInheritedShape },
}

/** Of holders on masters and layouts, which others inherit it from. */
export const sourceHolderShape: SlideUpdates = {
  INHERITED_START: { find_inherit_holder_shape: markHeirs },
  INHERITED_END: { clear_inherit_holder_shape: (_node, state) => state.setInheritHolderShape() },
}

function findInheritedShape(node: Node, state: PresentationState): number {
  const shape = state.getInheritedHolder()?.firstChild ?? undefined
  state.setInheritedHolderShape(shape)
  return inheritValues(node, inheritedSource(node, shape), paintKeys)
}

function clearInheritedShape(node: Node, state: PresentationState): void {
  state.setInheritedHolderShape()
  clearInheritFlag(node)
}

/** The paint in effect: the shape's own settings, and for the others those that it inherits. */
export function mergeHolderPaint(node: Node): OutlinePaint {
  return {
    stroke: mergeFlag(node, 'stroke'),
    stroke_config: mergeSettings(node, 'stroke_config'),
    fill: mergeFlag(node, 'fill'),
    fill_config: mergeSettings(node, 'fill_config'),
  }
}

function mergeFlag(node: Node, key: 'stroke' | 'fill'): boolean {
  return (own(node.attrs, key) ?? node.getState(`inherited_${key}`)) === true
}

function mergeSettings(node: Node, key: 'stroke_config' | 'fill_config'): AttrValues | undefined {
  const settings = own(node.attrs, key) as AttrValues | undefined
  const inherited = node.getState<AttrValues>(`inherited_${key}`)
  if (!settings) return inherited
  const merged = { ...inherited, ...settings }
  const before = node.getState<AttrValues>(key)
  return isEqual(before, merged) ? before : merged
}

function markHeirs(node: Node, state: PresentationState): number {
  const heirs = (state.getInheritHolder() ?? emptyArray).map(holder => holder.child(0))
  state.setInheritHolderShape(heirs)
  return StateUpdater.maybeInherited(node, heirs)
}
