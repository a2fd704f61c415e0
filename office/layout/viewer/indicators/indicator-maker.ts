/*
 * Turns a selection into elements in the page. `createIndicator` picks the way by the kind of
 * selection: an empty text selection becomes a caret, a range becomes overlays over its lines and
 * tables, and cells and list items get overlays of their own. Each way first measures where the
 * marks belong, relative to the wrapper element that will hold them, and only then creates and
 * appends elements. Subclasses supply the indicator through `initIndicator` and may replace single
 * steps, such as the marks that a caret goes by.
 */
import { parseCssLength } from '#common/css-units.ts'
import { cellPadding } from '#common/text/engine-measures.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { elementOf } from '#office/model/dom/tree.ts'
import type { MarkSet } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import type { NodeType } from '#office/model/schema/node-type.ts'
import type { MultiCellSelection } from '#office/model/selection/multi-cell-selection.ts'
import type { MultiListSelection } from '#office/model/selection/multi-list-selection.ts'
import { type MultiSelection, positionOf } from '#office/model/selection/multi-selection.ts'
import { tableCellState, tableState } from '#office/schema/node-state.ts'
import { getTextOffsets } from '#office/text/measuring/text-offsets.ts'
import { lineClass } from '#office/view/core/pm-element/element-kinds.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import type { EditorView } from '#office/view/core/view/editor-view.ts'
import type { CoordsOptions, CursorRect } from '#office/view/plugins/dompos/dom-pos-options.ts'
import type { DomPosPlugin } from '#office/view/plugins/dompos/dom-pos-plugin.ts'
import { computeFontMetrics, computeTextBand } from '#office/view/plugins/dompos/text-band.ts'
import { findCoveredLines } from './covered-lines.ts'
import type { Indicator } from './indicator.ts'
import type { IndicatorOptions } from './indicator-options.ts'
import { measureTurnedText } from './turned-text.ts'

/** The type of a node that marks can be put over. */
interface MarkedType extends NodeType {
  getIndicatorWrapperDOM(element: Element): Element | null
}

/**
 * `rect` is in px from the wrapper's corner. A place without a wrapper is passed over when the
 * elements are put in.
 */
interface Place {
  readonly wrapper: Element | null
  readonly rect: BoundingBox
}

/** a caret's height in font sizes */
const caretScale = 1.2

/** Makes the elements that show a selection: a caret, or overlays over its lines and cells. */
export abstract class IndicatorMaker {
  readonly pm: EditorView

  constructor(view: EditorView) {
    this.pm = view
  }

  abstract initIndicator(isOverlay: boolean): Indicator

  /**
   * The text methods can't work without this plugin, so the view must have it before a caret or a
   * text overlay is asked for.
   */
  protected get dompos(): DomPosPlugin {
    return this.pm.getPlugin('dompos')!
  }

  createIndicator(selection: MultiSelection, options: IndicatorOptions): Indicator | undefined {
    // Cells and lists are sorted out first; what is left is measured as text, and that needs an
    // editor.
    if (selection.is('Cell')) return this.createTableCellIndicator(selection, options)
    if (selection.is('List')) return this.createListIndicator(selection, options)
    return selection.$editor ? this.createTextIndicator(selection, options) : undefined
  }

  createTextIndicator(selection: MultiSelection, options: IndicatorOptions): Indicator {
    return selection.selection().empty
      ? this.createTextCursor(selection, options)
      : this.createTextOverlay(selection, options)
  }

  createTextCursor(selection: MultiSelection, options: IndicatorOptions): Indicator {
    // Made before anything is measured, so that a caret that can't be placed gives an empty
    // indicator and not `undefined`.
    const indicator = this.initIndicator(false)
    const caret = this.calcTextCursorRect(selection, options)
    const editor = selection.$editor?.self
    if (!caret || !editor?.dom) return indicator
    // At the very edge a text box would cut it off.
    const x = editor.is('TextBox') ? Math.max(caret.left, 1) : caret.left
    const color = this.getCursorMarks(headOf(selection)).find(mark => mark.name === 'color')
    // An editor's wrapper takes the measured coordinates as they are, with `x` for both sides; a
    // line's wrapper needs them moved to its own corner.
    const place =
      this.pm.getMode() === 'viewer'
        ? this.#placeInLine(selection, caret)
        : { wrapper: wrapperOf(editor, editor.dom), rect: { ...caret, left: x, right: x } }
    // The order counts: a colour in `options` goes over that of the text, and the measured `rect`
    // goes over one in `options`.
    const own = { color: color?.getValue<string>(), ...options, rect: place.rect }
    // Without a wrapper, `?.` skips the argument as well, so `add` isn't called and the indicator
    // stays empty.
    place.wrapper?.append(indicator.add(own))
    return indicator
  }

  /** A viewer's pages are scaled, and what marks a place has to stay there at every zoom. */
  #placeInLine(selection: MultiSelection, caret: BoundingBox): Place {
    const node = this.dompos.DOMFromPos(headOf(selection).pos)?.node
    const line = node && elementOf(node)?.closest(`.${lineClass}`)
    const wrapper = line ? this.#wrapperOfLine(line) : null
    if (!wrapper) return { wrapper: null, rect: caret }
    // Both are measured against the same editor, so their difference is the place within the line:
    // a caret at 320 in a wrapper at 300 gets 20.
    const { left, top } = this.dompos.rectAtDOM(wrapper, { residingPmEditor: selection.$editor })
    const rect = {
      left: caret.left - left,
      top: caret.top - top,
      right: caret.right - left,
      bottom: caret.bottom - top,
    }
    return { wrapper, rect }
  }

  /** Nothing for a caret on a page that can't be shown. */
  calcTextCursorRect(
    selection: MultiSelection,
    { dom_result, bias, force_visible }: IndicatorOptions,
  ): BoundingBox | undefined {
    const $head = headOf(selection)
    // The caller's `bias` goes before the selection's own, and 1 is used when neither is set. With
    // a `dom_result` none of them matters.
    const ownBias = selection.is('Text') ? selection.bias : undefined
    const point =
      dom_result ?? this.dompos.DOMFromPos($head.pos, false, { bias: bias ?? ownBias ?? 1 })
    // Has to come before the measuring, since `force_visible` may first have to bring the page up.
    if (!point || !this.pm.ensureDOMVisible(point.node, force_visible)) return undefined
    const options = { bias: -1, side: 1, residingPmEditor: selection.$editor }
    const caret = this.dompos.cursorAtDOM(point.node, point.offset, options)
    return this.fixTextCursorRect(caret, $head, options)
  }

  /** As high as the text that would be typed there, on the line's baseline. */
  fixTextCursorRect(
    { left, right, dom }: CursorRect,
    $pos: ResolvedPos,
    options: CoordsOptions,
  ): BoundingBox | undefined {
    const line = elementOf(dom)?.closest(`.${lineClass}`)
    const inline = line && new PmElement(line).childContainer()?.firstElementChild
    // The line's first inline element gives the font to measure from; without one there is no
    // caret.
    if (!inline) return undefined
    const { fontFamily: family, fontSize } = getComputedStyle(inline)
    const font = { family, size: parseCssLength(fontSize, 'pt') }
    const { top } = this.dompos.rectAtDOM(inline, { ...options, side: -1 })
    const metrics = computeFontMetrics(this.pm.schema, this.getCursorMarks($pos))
    // Two fonts take part. The one already in the line, with the top of its element, fixes the
    // vertical position; the one of the cursor's marks sets the height. So a caret for large text
    // is tall even in a line that starts with small text.
    const band = computeTextBand(top - getTextOffsets(font).top, metrics, caretScale)
    return { left, right, ...band }
  }

  /** The marks that text typed there takes on. */
  getCursorMarks($pos: ResolvedPos): MarkSet {
    // Used for the caret's height and for its colour, so an override changes both.
    return $pos.getMarks()
  }

  createTextOverlay(
    selection: MultiSelection,
    { extend_line_end: extendLineEnd = false, ...options }: IndicatorOptions,
  ): Indicator {
    const { $from, $to } = selection.selection().getExpandedRange()
    const range = { from: $from.pos, to: $to.pos }
    const coords = { side: 1, residingPmEditor: selection.$editor }
    // Gives the distance from the left side of the line's wrapper, or of the line itself if it has
    // none: a caret at 340 in a wrapper at 300 gives 40.
    const measureCaret = (line: Element, offset: number) => {
      const { node, offset: at } = this.dompos.DOMFromOffset(line, offset)
      const start = this.dompos.rectAtDOM(this.#wrapperOfLine(line) ?? line, coords).left
      return this.dompos.cursorAtDOM(node, at, coords).left - start
    }
    const measures = {
      extendLineEnd,
      measureCaret,
      // `undefined` when the line has no wrapper that the text could be measured in.
      measureTurnedText: (line: Element, from: number, to: number) => {
        const wrapper = this.#wrapperOfLine(line) as HTMLElement | null
        return wrapper
          ? measureTurnedText({ line, from, to }, wrapper, this.dompos, coords)
          : undefined
      },
    }
    const places: Place[] = []
    // Returning false keeps the walk out of a node's children, and `undefined` lets it go on into
    // them. A table that is reached is covered whole, so the text in its cells gets no overlays of
    // its own.
    const visit = (node: Node, pos: number): false | undefined => {
      if (node.is('Table')) {
        places.push(...placesOfTable(node))
        return false
      }
      if (!node.isTextblock) return undefined
      const lines = findCoveredLines(node, pos, range, measures)
      for (const { line, rect } of lines) places.push({ wrapper: this.#wrapperOfLine(line), rect })
      return false
    }

    const depth = $from.commonDepth($to)
    const common = $from.node(depth)
    // A walk inside a textblock would meet only its inline content and never the block that
    // `visit` looks for, so the block is visited directly.
    if (common.isTextblock) {
      visit(common, $from.before(depth))
    } else {
      const start = $from.start(depth)
      // The walk counts from the start of the common node: with a range of 25 to 40 and a start of
      // 10, it goes from 15 to 30. `start` is handed on because `visit` compares positions with
      // `range`, which counts in the document.
      common.nodesInside(range.from - start, range.to - start, visit, { start })
    }
    return this.#cover(places, options)
  }

  createTableCellIndicator(selection: MultiCellSelection, options: IndicatorOptions): Indicator {
    const places: Place[] = []
    selection.forEachDisplayCell(cell => {
      // The text's width with the padding on both sides. A cell that has no measured text yet
      // counts as 0 wide, which leaves the padding alone.
      const width = (tableCellState(cell).text_rect_info?.width ?? 0) + 2 * cellPadding
      places.push(...placesOf(cell, width))
    })
    return this.#cover(places, options)
  }

  createListIndicator(selection: MultiListSelection, options: IndicatorOptions): Indicator {
    const places: Place[] = []
    selection.forEachList(paragraph => {
      const element = paragraph.dom && new PmElement(paragraph.dom).firstElementChild()
      if (!element) return
      const line = new PmElement(element)
      // Only the list item's label is covered, on the paragraph's first element. With an inline
      // range from 60, a line content range from 48 and a label 18 wide, the overlay goes from 12
      // to 30. Missing data counts as 0.
      const [start = 0] = line.getData('inline_range') ?? []
      const [lineStart = 0] = line.getData('line_content_range') ?? []
      const left = start - lineStart
      const right = left + (line.getData('list_item_width') ?? 0)
      const rect = { left, top: 0, right, bottom: line.getContentHeight() }
      places.push({ wrapper: this.#wrapperOfLine(element), rect })
    })
    return this.#cover(places, options)
  }

  /** After all is measured: every element put in between would have the browser lay the page out again. */
  #cover(places: readonly Place[], options: IndicatorOptions): Indicator {
    // Made even when there are no places, so callers get an empty indicator in that case.
    const indicator = this.initIndicator(true)
    for (const { wrapper, rect } of places) {
      wrapper?.append(indicator.add({ ...options, rect }))
    }
    return indicator
  }

  #wrapperOfLine(line: Element): Element | null {
    const type = this.pm.schema.nodeType('text_line') as MarkedType
    return type.getIndicatorWrapperDOM(line)
  }
}

const headOf = (selection: MultiSelection): ResolvedPos => positionOf(selection.selection())

function wrapperOf({ type }: Node, element: Element): Element | null {
  return (type as MarkedType).getIndicatorWrapperDOM(element)
}

function placesOfTable(table: Node): readonly Place[] {
  return placesOf(table, tableState(table).width ?? 0)
}

/** One for each page that shows a part of the node. */
function placesOf(node: Node, width: number): readonly Place[] {
  // A node that isn't in the page has no segments and so no places. The others get the full width
  // on each page, but the height of just the segment there.
  const segments = node.dom ? new PmElement(node.dom).getAllSegments() : []
  return segments.map(segment => ({
    wrapper: wrapperOf(node, segment),
    rect: { left: 0, top: 0, right: width, bottom: new PmElement(segment).getContentHeight() },
  }))
}
