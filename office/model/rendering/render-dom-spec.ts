/*
 * Walks a nested spec recursively and returns its DOM: strings become text nodes, ready DOM nodes
 * are used as they are, and arrays become elements. An element gets its attributes before its
 * children, which follow in slot order. Holes and function children are handled during that walk,
 * before the element is attached to its parent.
 */
import { isDom, svgNS } from '../dom/node-kinds.ts'
import { isSvgElementName } from '../dom/svg-elements.ts'
import { setDomAttrs, styleToMakeWith } from './dom-attrs.ts'
import { contentHole, isAttrs, type RenderSpec, type RenderStructure } from './render-spec.ts'
import { createStyledElement, type InlineStyle, type StyledElement } from './styled-elements.ts'

/** Told of each content hole: the element it is in, and where in that element's spec it stands. */
export type HoleVisitor = (
  element: Element,
  structure: RenderStructure,
  slot: number,
  firstChildSlot: number,
) => void

/** Builds the DOM that a render spec describes. Content holes stay empty. */
export function renderDomSpec(
  spec: RenderSpec,
  document: Document | undefined = globalThis.document,
  onHole?: HoleVisitor,
  receiver?: unknown,
): Node {
  if (!document) throw new Error('Document is not provided')
  return build(spec, document, receiver === undefined ? onHole : onHole?.bind(receiver))
}

function build(spec: unknown, document: Document, onHole: HoleVisitor | undefined): Node {
  if (typeof spec === 'string') return document.createTextNode(spec)
  // Not cloned, so appending it moves it away from any parent it had.
  if (isDom(spec)) return spec
  if (!isStructure(spec)) throw new Error(`Invalid structure [${spec}]`)

  const second = spec[1]
  const hasAttrs = isAttrs(second)
  const element = createElement(document, spec[0], hasAttrs ? styleToMakeWith(second) : undefined)
  if (hasAttrs) setDomAttrs(element, second)
  // A null second slot still takes the attributes' place: the hole in `['p', 0]` is at slot 1, in
  // `['p', null, 0]` at slot 2.
  const firstChildSlot = hasAttrs || second == null ? 2 : 1
  for (let slot = firstChildSlot; slot < spec.length; slot++) {
    const child = spec[slot]
    if (child == null) continue
    // The hole is the number 0, which `build` would reject as an invalid structure.
    if (child === contentHole) onHole?.(element, spec, slot, firstChildSlot)
    else if (typeof child === 'function') child(element)
    else element.appendChild(build(child, document, onHole))
  }
  return element
}

function isStructure(spec: unknown): spec is RenderStructure {
  return Array.isArray(spec)
}

function createElement(
  document: Document,
  tag: string,
  style: InlineStyle | undefined,
): StyledElement {
  // Made with plain `createElement`, an SVG tag would give an unknown HTML element that draws no
  // shape.
  const create = () =>
    isSvgElementName(tag)
      ? (document.createElementNS(svgNS, tag) as SVGElement)
      : document.createElement(tag)
  return style ? createStyledElement(document, create, tag, style) : create()
}
