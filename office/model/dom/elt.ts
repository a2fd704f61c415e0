import { isList } from '#common/is-list.ts'
import { setInlineStyle } from './css-values.ts'

export type EltChild = Node | string | null | undefined | readonly EltChild[]

export type EltAttributes = Readonly<Record<string, unknown>> & {
  /** the text of the style attribute */
  readonly style?: string
  /** style properties, one by one */
  readonly inline_style?: Readonly<Record<string, string>> | null
}

/** A new element of the page with its attributes and children; absent ones are left out. */
export function elt(
  tag: string,
  attrs?: EltAttributes | null,
  ...children: readonly EltChild[]
): HTMLElement {
  const element = document.createElement(tag)
  for (const [name, value] of Object.entries(attrs ?? {})) {
    if (value === null || value === undefined) continue
    if (name === 'style') element.style.cssText = String(value)
    else if (name === 'inline_style') setInlineStyle(element, value as Record<string, string>)
    else element.setAttribute(name, String(value))
  }
  appendChildren(element, children)
  return element
}

function appendChildren(element: HTMLElement, children: readonly EltChild[]): void {
  for (const child of children) {
    if (isList(child)) appendChildren(element, child)
    else if (child !== null && child !== undefined) element.append(child)
  }
}
