import {
  type Component,
  h as createNode,
  type DirectiveModifiers,
  resolveDirective,
  type VNode,
  type VNodeArrayChildren,
  withDirectives,
} from 'vue'
import { listenerKey } from './listener-key.ts'

/*
 * Builds elements from records that keep properties, listeners and attributes apart, the form in
 * which some of the kit's render functions and its users' are written.
 */

type Members = Readonly<Record<string, unknown>>

/** Slot functions by name. */
export type SlotRecord = Members

export interface DirectiveData {
  /** as registered, such as "tooltip" */
  readonly name: string
  readonly value?: unknown
  readonly argument?: string
  readonly modifiers?: DirectiveModifiers
}

export interface ElementData {
  readonly props?: Members | null
  readonly on?: Members | null
  readonly nativeOn?: Members | null
  readonly domProps?: Members | null
  readonly attrs?: Members | null
  readonly scopedSlots?: SlotRecord | null
  readonly directives?: readonly DirectiveData[]
  /** class, style, key, ref and the like */
  readonly [other: string]: unknown
}

export type ElementType = string | Component

export function h(
  type: ElementType,
  data: ElementData,
  children?: string | VNodeArrayChildren | SlotRecord | null,
): VNode {
  const { scopedSlots, directives } = data
  if (scopedSlots && children) {
    throw new Error('h function will confuse with children and slots together')
  }
  const content = scopedSlots ? transSlots(scopedSlots) : children
  const node = createNode(type as Component, transRawProps(data), content as SlotRecord)
  return directives ? transDirective(node, directives) : node
}

/** The flat record that the framework takes. On a clash of names, the later group wins. */
export function transRawProps(data: ElementData): Record<string, unknown> {
  const { props, on, nativeOn, domProps, attrs, scopedSlots, directives, ...others } = data
  return { ...others, ...props, ...listeners(on), ...listeners(nativeOn), ...domProps, ...attrs }
}

/** Directives are found by name, so this only works while a component renders. */
export function transDirective(node: VNode, directives: readonly DirectiveData[]): VNode {
  return withDirectives(
    node,
    directives.map(({ name, value, argument, modifiers }) => [
      resolveDirective(name),
      value,
      argument,
      modifiers ?? {},
    ]),
  )
}

/** Gives the slots back: the framework takes them in the form that callers have them in. */
export function transSlots<S extends SlotRecord>(slots: S): S {
  return slots
}

function listeners(group: Members | null | undefined): Members {
  return Object.fromEntries(
    Object.entries(group ?? {}).map(([event, listener]) => [listenerKey(event), listener]),
  )
}
