import { isDom } from '../dom/node-kinds.ts'

/** The place of the children in a render spec. */
export const contentHole = 0

/** Attributes whose value is null or missing aren't written. */
export type RenderAttrs = Readonly<Record<string, unknown>>

/**
 * The DOM of one node or mark: a ready DOM node, a text, or [tag, attributes, ...children]. The
 * attributes may be left out.
 */
export type RenderSpec = Node | string | RenderStructure

export interface RenderStructure extends ReadonlyArray<RenderSlot> {
  readonly 0: string
}

/** A function among the children is called with the new element. */
export type RenderSlot =
  RenderSpec | RenderAttrs | typeof contentHole | ((element: Element) => void) | null | undefined

/** Whether the slot holds attributes. As these may be left out, it may also be the first child. */
export function isAttrs(slot: unknown): slot is RenderAttrs {
  return typeof slot === 'object' && slot !== null && !Array.isArray(slot) && !isDom(slot)
}

/** What elements are drawn into. */
export type RenderContainer = Element | DocumentFragment

export type RenderTarget = 'editor' | 'viewer' | 'general' | 'clipboard'
