import { type FunctionalComponent, h, type VNode } from 'vue'
import type { ElementType } from './element.ts'

interface WrapProps {
  /**
   * Draw the content inside the element; false draws it bare. An object counts as true: callers hand on a
   * property of theirs that may hold settings of the element.
   */
  wrap?: boolean | object
  /** The bare content may be several nodes. */
  multiple?: boolean
}

/** A component that draws its slot inside an element of this type, or bare, as `wrap` says. */
export function withWrap(
  type: ElementType,
): FunctionalComponent<WrapProps> & { readonly componentName: string } {
  const WithWrap: FunctionalComponent<WrapProps> = ({ wrap, multiple }, { attrs, slots }) => {
    if (wrap) return h(type as FunctionalComponent, attrs, slots)
    const content: VNode[] = slots.default?.() ?? []
    return multiple ? content : ensureOnlyChild(content)
  }
  WithWrap.props = { wrap: [Boolean, Object], multiple: Boolean }
  WithWrap.inheritAttrs = false
  return Object.assign(WithWrap, { componentName: 'WithWrap' })
}

export function ensureOnlyChild<T>(children: readonly T[] | null | undefined): T | undefined {
  if (children && children.length > 1) throw new Error('expect only one child')
  return children?.[0]
}
