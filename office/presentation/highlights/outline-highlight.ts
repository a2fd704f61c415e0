import { drawingSpecs, highlightWidth } from '#office/drawing/drawing-specs.ts'
import { setAttributes } from '#office/model/dom/elements.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { renderDomSpec } from '#office/model/rendering/render-dom-spec.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { MultiSelection } from '#office/model/selection/multi-selection.ts'
import type { PageSides, PageSize } from '#office/schema/node-state.ts'
import type { TypeClass } from '#office/schema/type-class.ts'
import { svgElementState } from '../floating/floating-state.ts'

// Editors outline the objects that somebody has selected. Where several have selected one object, the
// outline of the highest rank shows, and the others wait for it to go.

const usualOpacity = 0.5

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

/** The SVG group for an object's outline. It has all highlights of the object; the first one is shown. */
interface HighlightGroup extends Element {
  orli_highlight_array?: readonly ObjectHighlight[]
}

/** For objects that are drawn as SVG, in which a group is for the outline. */
export function mixinSvgHighlight<B extends TypeClass>(Base: B) {
  return class SvgHighlightType extends Base implements HighlightedType {
    getHighlightSize(_node: Node): PageSize {
      throw new Error('Override this.')
    }

    getHighlightGroupDOM(_dom: Element): HighlightGroup | null {
      throw new Error('Override this.')
    }

    /** px between the object and its outline, which goes around the stroke */
    getHighlightSpacing(node: Node): PageSides {
      const strokeWidth = Number(svgElementState(node).path_config?.['stroke-width'] ?? 0)
      return sameSpacing((highlightWidth + strokeWidth) / 2)
    }

    getHighlightSvgDOM(dom: Element): Element | null {
      return dom.firstElementChild
    }

    ensureHighlightGroupDOM(dom: Element): HighlightGroup | null {
      return this.getHighlightGroupDOM(dom)
    }

    getHighlightDOM(dom: Element): Element | null {
      return this.getHighlightGroupDOM(dom)?.firstElementChild ?? null
    }

    showHighlight(node: Node, highlight: ObjectHighlight): void {
      const group = node.dom && this.ensureHighlightGroupDOM(node.dom)
      if (!group) return
      const [shown] = group.orli_highlight_array ?? []
      if (shown === highlight) return
      if (!shown) {
        group.append(renderDomSpec(drawingSpecs.createHighlightRect()))
        this.updateHighlightSize(node)
      }
      if (!shown || shown.rank <= highlight.rank) this.updateHighlightDOM(node, highlight)
      this.updateHighlightArray(node, highlight)
    }

    removeHighlight(node: Node, highlight: ObjectHighlight): void {
      const group = node.dom && this.getHighlightGroupDOM(node.dom)
      const before = group?.orli_highlight_array ?? []
      if (!group || !before.includes(highlight)) return
      const rest = before.filter(other => other !== highlight)
      const [next] = rest
      if (!next) this.removeHighlightDOM(node)
      else if (before[0] === highlight) this.updateHighlightDOM(node, next)
      group.orli_highlight_array = rest
    }

    // All that follows is only called while the object has an outline, so the elements for it are there.

    /**
     * Has the outline look as the highlight says. It first undoes what the one shown before has set, which is still the
     * first one on the list then: so the list is only changed after this.
     */
    updateHighlightDOM(node: Node, highlight: ObjectHighlight): void {
      const group = this.getHighlightGroupDOM(node.dom!)!
      const { color, opacity = usualOpacity } = highlight
      for (const outline of group.children) setAttributes(outline, { stroke: color, opacity })
      const [before] = group.orli_highlight_array ?? []
      if (before) this.clearHighlightInfo(node, before)
      this.setHighlightInfo(node, highlight)
    }

    updateHighlightSize(node: Node, { width, height } = this.getHighlightSize(node)): void {
      const { left, top, right, bottom } = this.getHighlightSpacing(node)
      const rect = {
        x: -left,
        y: -top,
        width: width + left + right,
        height: height + top + bottom,
      }
      for (const outline of this.getHighlightGroupDOM(node.dom!)!.children) {
        setAttributes(outline, rect)
      }
    }

    /** The latest of equal rank goes before the others. */
    updateHighlightArray(node: Node, highlight: ObjectHighlight): void {
      const group = this.getHighlightGroupDOM(node.dom!)!
      const others = (group.orli_highlight_array ?? []).filter(other => other !== highlight)
      const lower = others.findIndex(({ rank }) => rank <= highlight.rank)
      group.orli_highlight_array = others.toSpliced(
        lower === -1 ? others.length : lower,
        0,
        highlight,
      )
    }

    /** The node's element takes the pointer. */
    setHighlightInfo(node: Node, highlight: ObjectHighlight): void {
      const { rank, class_name, onMouseOver, onMouseOut } = highlight
      const group = this.getHighlightGroupDOM(node.dom!)!
      group.setAttribute('data-highlight-rank', String(rank))
      if (class_name) group.classList.add(class_name)
      if (onMouseOver) node.dom!.addEventListener('mouseover', onMouseOver)
      if (onMouseOut) node.dom!.addEventListener('mouseout', onMouseOut)
    }

    clearHighlightInfo(node: Node, highlight: ObjectHighlight): void {
      const { class_name, onMouseOver, onMouseOut } = highlight
      const group = this.getHighlightGroupDOM(node.dom!)!
      onMouseOut?.()
      group.removeAttribute('data-highlight-rank')
      if (class_name) group.classList.remove(class_name)
      if (onMouseOver) node.dom!.removeEventListener('mouseover', onMouseOver)
      if (onMouseOut) node.dom!.removeEventListener('mouseout', onMouseOut)
    }

    removeHighlightDOM(node: Node): void {
      const group = this.getHighlightGroupDOM(node.dom!)!
      const [shown] = group.orli_highlight_array ?? []
      if (shown) this.clearHighlightInfo(node, shown)
      group.replaceChildren()
    }
  }
}

/** px between such an outline and what it surrounds */
const wrapperSpacing = 2

/** For what isn't drawn as SVG: a wrapper gets an SVG of its own, as long as there is an outline. */
export function mixinWrappedSvgHighlight<B extends TypeClass>(Base: B) {
  return class WrappedSvgHighlightType extends mixinSvgHighlight(Base) {
    getHighlightSvgWrapperDOM(_dom: Element): Element | null {
      throw new Error('Override this.')
    }

    override getHighlightSpacing(): PageSides {
      return sameSpacing(wrapperSpacing)
    }

    override getHighlightSvgDOM(dom: Element): Element | null {
      return this.getHighlightSvgWrapperDOM(dom)?.firstElementChild ?? null
    }

    override getHighlightGroupDOM(dom: Element): HighlightGroup | null {
      return this.getHighlightSvgDOM(dom)?.firstElementChild ?? null
    }

    override ensureHighlightGroupDOM(dom: Element): HighlightGroup | null {
      if (!this.getHighlightSvgDOM(dom)) {
        const svg = drawingSpecs.createSvg(1, 1, drawingSpecs.createGroup())
        this.getHighlightSvgWrapperDOM(dom)?.append(renderDomSpec(svg))
      }
      return this.getHighlightGroupDOM(dom)
    }

    override updateHighlightSize(node: Node, size = this.getHighlightSize(node)): void {
      setAttributes(this.getHighlightSvgDOM(node.dom!)!, { ...size })
      super.updateHighlightSize(node, size)
    }

    override removeHighlightDOM(node: Node): void {
      super.removeHighlightDOM(node)
      this.getHighlightSvgWrapperDOM(node.dom!)!.replaceChildren()
    }
  }
}

/** Slides and boxes hand highlights on to their children. */
export function mixinChildHighlight<B extends TypeClass>(Base: B) {
  return class ChildHighlightType extends Base implements HighlightedType {
    showHighlight(node: Node, highlight: ObjectHighlight): void {
      for (const child of node.getContent()) highlightedType(child)?.showHighlight(child, highlight)
    }

    removeHighlight(node: Node, highlight: ObjectHighlight): void {
      for (const child of node.getContent()) {
        highlightedType(child)?.removeHighlight(child, highlight)
      }
    }
  }
}

/** Nothing for types whose nodes are never outlined. */
export function highlightedType({ type }: Node): HighlightedType | undefined {
  return isHighlighted(type) ? type : undefined
}

function isHighlighted(type: NodeType): type is NodeType & HighlightedType {
  return 'showHighlight' in type
}

function sameSpacing(px: number): PageSides {
  return { left: px, top: px, right: px, bottom: px }
}
