import { drawingSpecs } from '#office/drawing/drawing-specs.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { PageSides, PageSize } from '#office/schema/node-state.ts'

// Editors outline the objects that somebody has selected. Where several have selected one object, the
// outline of the highest rank shows, and the others wait for it to go.

/** Whose selection it is, and how its outline looks. Records are told apart by identity. */
export interface ObjectHighlight {
  readonly sel: MultiSelection
  /** a CSS colour */
  readonly color: string
  readonly opacity?: number
  readonly rank: number
  readonly class_name?: string
  readonly onMouseOver?: (event?: Event) => void
  readonly onMouseOut?: (event?: Event) => void
}

/** A node type whose objects can be outlined. */
export interface HighlightedType {
  showHighlight(node: Node, highlight: ObjectHighlight): void
  removeHighlight(node: Node, highlight: ObjectHighlight): void
}

/** The SVG group that an outline is in. It knows all that want to be shown there, the first of which is. */
export interface HighlightGroup extends Element {
  orli_highlight_array?: readonly ObjectHighlight[]
}

/** px */
export interface OutlinedBox {
  readonly size: PageSize
  /** between the box and its outline */
  readonly spacing: PageSides
}

export function sameSpacing(px: number): PageSides {
  return { left: px, top: px, right: px, bottom: px }
}

/** The latest of equal rank goes before the others. `owner` takes the pointer. */
export function showHighlight(
  group: HighlightGroup,
  owner: Element,
  highlight: ObjectHighlight,
  box: OutlinedBox,
): void {
  const others = (group.orli_highlight_array ?? []).filter(other => other !== highlight)
  const lower = others.findIndex(({ rank }) => rank <= highlight.rank)
  const place = lower === -1 ? others.length : lower
  if (!group.firstElementChild) group.append(createOutline(box))
  setHighlights(group, owner, [...others.slice(0, place), highlight, ...others.slice(place)])
}

export function removeHighlight(
  group: HighlightGroup,
  owner: Element,
  highlight: ObjectHighlight,
): void {
  const before = group.orli_highlight_array ?? []
  const rest = before.filter(other => other !== highlight)
  if (rest.length < before.length) setHighlights(group, owner, rest)
}

function createOutline({ size, spacing }: OutlinedBox): Element {
  const outline = renderDomSpec(drawingSpecs.createHighlightRect()) as Element
  setAttributes(outline, {
    x: -spacing.left,
    y: -spacing.top,
    width: size.width + spacing.left + spacing.right,
    height: size.height + spacing.top + spacing.bottom,
  })
  return outline
}

function setHighlights(
  group: HighlightGroup,
  owner: Element,
  highlights: readonly ObjectHighlight[],
): void {
  const before = group.orli_highlight_array?.[0]
  const [shown] = highlights
  group.orli_highlight_array = highlights
  if (before === shown) return
  if (before) undress(group, owner, before)
  if (shown) dress(group, owner, shown)
  else group.replaceChildren()
}

function dress(group: Element, owner: Element, highlight: ObjectHighlight): void {
  const { color, opacity = 0.5, rank, class_name, onMouseOver, onMouseOut } = highlight
  for (const outline of group.children) setAttributes(outline, { stroke: color, opacity })
  group.setAttribute('data-highlight-rank', String(rank))
  if (class_name) group.classList.add(class_name)
  if (onMouseOver) owner.addEventListener('mouseover', onMouseOver)
  if (onMouseOut) owner.addEventListener('mouseout', onMouseOut)
}

function undress(group: Element, owner: Element, highlight: ObjectHighlight): void {
  const { class_name, onMouseOver, onMouseOut } = highlight
  onMouseOut?.()
  group.removeAttribute('data-highlight-rank')
  if (class_name) group.classList.remove(class_name)
  if (onMouseOver) owner.removeEventListener('mouseover', onMouseOver)
  if (onMouseOut) owner.removeEventListener('mouseout', onMouseOut)
}

function setAttributes(element: Element, attrs: Readonly<Record<string, unknown>>): void {
  for (const [name, value] of Object.entries(attrs)) element.setAttribute(name, String(value))
}

/** For what isn't drawn as SVG: the wrapper gets an SVG of its own, as long as there is an outline. */
export const wrappedHighlight = {
  show(wrapper: Element, highlight: ObjectHighlight, box: OutlinedBox): void {
    if (!wrapper.firstElementChild) {
      const { width, height } = box.size
      const svg = drawingSpecs.createSvg(width, height, drawingSpecs.createGroup())
      wrapper.append(renderDomSpec(svg) as Element)
    }
    showHighlight(groupIn(wrapper)!, wrapper, highlight, box)
  },

  remove(wrapper: Element, highlight: ObjectHighlight): void {
    const group = groupIn(wrapper)
    if (!group) return
    removeHighlight(group, wrapper, highlight)
    if (!group.firstElementChild) wrapper.replaceChildren()
  },
}

function groupIn(wrapper: Element): HighlightGroup | undefined {
  return wrapper.firstElementChild?.firstElementChild ?? undefined
}

/** Slides and boxes have those outlined that are in them. */
export const childHighlight: HighlightedType = {
  showHighlight(node, highlight) {
    for (const child of node.getContent()) highlightedType(child)?.showHighlight(child, highlight)
  },
  removeHighlight(node, highlight) {
    for (const child of node.getContent()) highlightedType(child)?.removeHighlight(child, highlight)
  },
}

/** Nothing for types whose nodes are never outlined. */
export function highlightedType({ type }: Node): HighlightedType | undefined {
  return 'showHighlight' in type ? (type as unknown as HighlightedType) : undefined
}
