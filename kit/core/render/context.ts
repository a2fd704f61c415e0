import type { Slots, VNode, VNodeArrayChildren } from 'vue'
import {
  h as createElement,
  type ElementData,
  type ElementType,
  type SlotRecord,
} from './element.ts'
import { listenerKey } from './listener-key.ts'

/** What the framework hands a functional component beside its properties. */
export interface RenderContext {
  /** attributes, and listeners under their listener keys */
  readonly attrs: Readonly<Record<string, unknown>>
  readonly slots?: Slots
  emit?(event: string, ...values: unknown[]): void
}

export function emit(context: RenderContext, event: string, ...values: unknown[]): void {
  context.emit?.(event, ...values)
}

export function getAttrs(context: RenderContext): RenderContext['attrs'] {
  return context.attrs
}

/** The listener that the functional component was given for an event, if any. */
export function getListener(context: RenderContext, event: string): unknown {
  return context.attrs[listenerKey(event)]
}

export function getSlots(context: RenderContext): Slots {
  return context.slots ?? {}
}

export interface TransparentData extends ElementData {
  attrs: Record<string, unknown>
  scopedSlots?: SlotRecord
}

/**
 * Element data that hands on everything the functional component received, its slots only where
 * `carried` names "slots". Its `attrs` may be changed before it goes to `h`.
 */
export function getTransparentRawProps(
  context: RenderContext,
  carried: readonly string[] = ['slots'],
): TransparentData {
  const { slots = {}, emit: _emit, attrs, ...others } = context
  const data: TransparentData = { ...others, attrs: { ...attrs } }
  if (carried.includes('slots') && Object.keys(slots).length > 0) data.scopedSlots = slots
  return data
}

/** As the `h` of elements. Callers pass the builder of their component first, which isn't needed. */
export function h(
  _builder: unknown,
  type: ElementType,
  data: ElementData,
  children?: string | VNodeArrayChildren | SlotRecord | null,
): VNode {
  return createElement(type, data, children)
}
