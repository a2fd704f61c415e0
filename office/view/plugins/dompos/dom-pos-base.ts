import type { Size } from '#common/size.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import type { Point } from '#office/drawing/math/point.ts'
import { isTextNode } from '#office/model/dom/node-kinds.ts'
import { getRangeClientRect } from '#office/model/dom/ranges.ts'
import { domChildCount, domIndex } from '#office/model/dom/tree.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { EditorPlugin } from '../../core/plugin-host/editor-plugin.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { type CaretRect, caretRectAt, type DomPoint } from '../../core/positions/caret-rects.ts'
import { domFromOffset } from './dom-from-offset.ts'
import type { CoordsOptions, CursorOptions, CursorRect } from './dom-pos-options.ts'
import { toEditorSpace } from './editor-space.ts'
import { findOffsetInLine } from './offset-in-line.ts'
import { findPosAtCoords, type LineHit, type PosHit } from './pos-at-coords.ts'
import { type PosResult, posBeforeFromDOM, posFromDOM } from './pos-from-dom.ts'
import { findSearchStart } from './search-start.ts'

export interface PosFromDomOptions {
  /** adds the resolved position */
  readonly resolve?: boolean
}

const noOptions: CoordsOptions = {}

/**
 * Maps between positions in the document, places in the page and points on the screen. It reads the
 * browser's layout, so nobody asks it while the document is being drawn. `NodeOffsets` and `DomPosPlugin` add what only
 * decorations need.
 */
export class DomPosBase extends EditorPlugin {
  // Elements and positions

  /** The element if it is in the content. */
  ensureDOM(element: Element | null | undefined): Element | undefined {
    const { content } = this.pm
    return element && element !== content && content.contains(element) ? element : undefined
  }

  posBeforeFromDOM(element: Element): number {
    return posBeforeFromDOM(element)
  }

  posFromDOM(node: Node, offset?: number, options: PosFromDomOptions = {}): PosResult | undefined {
    const found = posFromDOM(node, offset)
    return found && options.resolve ? { ...found, $pos: this.pm.doc.resolve(found.pos) } : found
  }

  /** Before the node that the element stands for or lies in; −1 for what the document doesn't hold. */
  posOnlyFromDOM(element: Element): number {
    const found = this.posFromDOM(element)
    return found ? found.pos - (found.inner_offset ?? 0) : -1
  }

  DOMFromOffset(element: Element, offset: number, options = noOptions): DomPoint {
    return domFromOffset(element, offset, options.bias)
  }

  /**
   * Until the next flush after a change the page shows the old document. Its positions are found if `outdated` says that
   * they are meant; others can't be. Nothing when the node around the position isn't drawn.
   */
  DOMFromPos(pos: number, outdated = false, options = noOptions): DomPoint | undefined {
    const doc = this.pm.showDoc
    if (doc !== this.pm.doc && !outdated) {
      throw new RangeError('Resolving a position in an outdated DOM structure')
    }
    const $pos = doc.resolve(pos)
    const element = $pos.depth === 0 ? this.pm.content : $pos.parent.dom
    return element ? this.DOMFromOffset(element, $pos.parentOffset, options) : undefined
  }

  DOMAfterPos(pos: number, options = noOptions): Node {
    const point = this.DOMFromPos(pos, false, options)
    const after = point?.node.childNodes[point.offset]
    if (!after) throw new RangeError(`No node after pos ${pos}`)
    return after
  }

  // Coordinates

  /** From the browser's coordinates to those that the options ask for. */
  convertCoords(coords: Point, options = noOptions): Point {
    if (options.useClientCoords) return coords
    return toEditorSpace(this.pm, coords, options.residingPmEditor ?? undefined)
  }

  coordsAtRectCenter({ left, top, right, bottom }: BoundingBox, options = noOptions): Point {
    return this.convertCoords({ x: (left + right) / 2, y: (top + bottom) / 2 }, options)
  }

  coordsAtDOMCenter(element: Element, options = noOptions): Point {
    return this.coordsAtRectCenter(element.getBoundingClientRect(), options)
  }

  coordsAtTextCenter(text: Text, from: number, to?: number, options = noOptions): Point {
    return this.coordsAtRectCenter(getRangeClientRect(text, from, to), options)
  }

  // Rectangles

  /**
   * As large as layout made the element, however it is turned and scaled on the screen; in the browser's
   * coordinates as large as it is there.
   */
  rectAtDOM(element: Element, options = noOptions): BoundingBox {
    const { x, y } = this.coordsAtDOMCenter(element, options)
    const { side = 0 } = options
    const { width, height } = sizeOf(element, options)
    const halfWidth = side >= 0 ? width / 2 : 0
    const halfHeight = side <= 0 ? height / 2 : 0
    return {
      left: x - halfWidth,
      top: y - halfHeight,
      right: x + halfWidth,
      bottom: y + halfHeight,
    }
  }

  rectAtText(text: Text, from: number, to = from, options = noOptions): BoundingBox {
    const { side = 0 } = options
    const start = this.coordsAtTextCenter(text, from, side < 0 ? to : from, options)
    const isWide = side >= 0 && to !== from
    const right = isWide ? this.coordsAtTextCenter(text, to, to, options).x : start.x
    const { parentElement } = text
    const halfHeight = side <= 0 && parentElement ? sizeOf(parentElement, options).height / 2 : 0
    return { left: start.x, top: start.y - halfHeight, right, bottom: start.y + halfHeight }
  }

  /** Where a caret stands at a place in the page; without an offset before the node. */
  cursorAtDOM(node: Node, offset?: number, options = noOptions): CursorRect {
    if (offset === undefined && node.parentNode) {
      return this.cursorAtDOM(node.parentNode, domIndex(node), options)
    }
    const count = domChildCount(node)
    const at = Math.min(Math.max(offset ?? 0, 0), count)
    if (isTextNode(node)) return { ...this.rectAtText(node, at, at, options), dom: node }

    const sticksToBefore = (options.bias ?? 1) < 0 ? at > 0 : at === count
    const dom = node.childNodes[sticksToBefore ? at - 1 : at]
    if (!dom) {
      const rect = this.rectAtDOM(node as Element, options)
      return { ...rect, right: rect.left, dom: node }
    }
    const rect = isTextNode(dom)
      ? this.rectAtText(dom, 0, dom.length, options)
      : this.rectAtDOM(dom as Element, options)
    const x = sticksToBefore ? rect.right : rect.left
    return { ...rect, left: x, right: x, dom }
  }

  cursorAtPos(pos: number, options: CursorOptions = noOptions): CursorRect | undefined {
    const hasEditor = options.skip_editor || options.residingPmEditor
    const residingPmEditor = hasEditor
      ? options.residingPmEditor
      : findEditor(this.pm.doc.resolve(pos))
    const point = this.DOMFromPos(pos, false, options)
    return point && this.cursorAtDOM(point.node, point.offset, { ...options, residingPmEditor })
  }

  /** In the browser's coordinates. */
  coordsAtPos(pos: number, bias = 1): CaretRect | undefined {
    const point = this.DOMFromPos(pos)
    return point && caretRectAt(point, bias)
  }

  // From the screen to the document, for the pointer in editors

  /** Of two elements that meet at the point, the lower one. */
  DOMAtCoords({ x, y }: Point): Element | undefined {
    const root = this.pm.wrapper.getRootNode() as Document | ShadowRoot
    return this.ensureDOM(root.elementFromPoint(x, y + 1))
  }

  /** Of the element under the point as a whole; `posAtCoordsInside` finds the place for a caret. */
  posAtCoords2(coords: Point, options?: PosFromDomOptions): PosResult | undefined {
    const element = this.DOMAtCoords(coords)
    return element && this.posFromDOM(element, undefined, options)
  }

  /** The place for a caret in the node at the position. The hint is an element under the point. */
  posAtCoordsInside(coords: Point, $pos: ResolvedPos, hint?: Element): PosHit | undefined {
    const $editor = findEditor($pos)
    const element = $editor && findSearchStart($pos, hint)
    if (!element) return undefined
    const parent = new PmElement(element).parentNode()
    if ($editor.pos === $pos.pos) {
      // Coordinates within an editable node count from its top already.
      const residingPmEditor = $editor.self?.is('EditArea') ? undefined : $editor
      const inside = this.convertCoords(coords, { residingPmEditor })
      return this._posAtCoordsInside(inside, element, $pos.pos, parent)
    }
    const options = { residingPmEditor: $editor }
    const { x, y } = this.convertCoords(coords, options)
    const { top } = this.rectAtDOM(element, { ...options, side: -1 })
    return this._posAtCoordsInside({ x, y: y - top }, element, $pos.pos, parent)
  }

  /** `y` counts from the element's top. */
  _posAtCoordsInside(
    coords: Point,
    element: Element,
    pos: number,
    parent: Element | undefined,
  ): PosHit | undefined {
    const context = {
      doc: this.pm.doc,
      pages: this.pm.getPlugin('paginator'),
      findOffsetInLine: ($pos: ResolvedPos, line: Element, x: number) =>
        this.inlineOffsetAtCoordsX($pos, line, x),
    }
    return findPosAtCoords(context, { element, pos, parent, coords })
  }

  /** The caret's place on the line that is nearest to `x`. */
  inlineOffsetAtCoordsX($pos: ResolvedPos, line: Element, x: number): LineHit | undefined {
    const textblock = $pos.findNode('Textblock')
    if (!textblock) return undefined
    const start = new PmElement(line).getOffset()
    if (x <= (paragraphState(textblock).text_rect_info?.left ?? 0)) {
      return { offset: start, bias: -1 }
    }
    const options: CoordsOptions = { side: 1, residingPmEditor: findEditor($pos) }
    return findOffsetInLine(line, x, {
      ofElement: element => this.rectAtDOM(element, options),
      ofText: (text, from, to) => this.rectAtText(text, from, to, options),
    })
  }
}

function sizeOf(element: Element, { useClientCoords }: CoordsOptions): Size {
  if (useClientCoords) return element.getBoundingClientRect()
  const { offsetWidth: width = 0, offsetHeight: height = 0 } = element as Partial<HTMLElement>
  return { width, height }
}

/** The position before the nearest node that text is edited in, such as a text box: the node at `$pos` or one around it. */
function findEditor($pos: ResolvedPos): ResolvedPos | null {
  return $pos.maybeShrink('ContentEditable')
}
