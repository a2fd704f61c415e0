import { parseCssLength } from '#common/css-units.ts'
import type { BoundingBox } from '#office/drawing/math/bounding-box.ts'
import { boxUnion } from '#office/drawing/math/box-union.ts'
import type { Point } from '#office/drawing/math/point.ts'
import { type MarkSet, noMarks } from '#office/model/marks/mark-set.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { ResolvedPos } from '#office/model/positions/resolved-pos.ts'
import { getTextOffsets } from '#office/text/measuring/text-offsets.ts'
import { PmElement } from '../../core/pm-element/pm-element.ts'
import { noInset } from '../inset.ts'
import type { CoordsOptions } from './dom-pos-options.ts'
import { findInlineRanges, type InlineRange, type InlineRangeOptions } from './inline-ranges.ts'
import { NodeOffsets } from './node-offsets.ts'
import { computeFontMetrics, computeTextBand, type MarksFontMetrics } from './text-band.ts'

declare module '../../core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly dompos: DomPosPlugin
  }
}

/** Where a part of a line is. */
export interface InlineOverlay {
  readonly lineDom: Element
  /** px from the line's corner, unless `coordsOrigin` says otherwise */
  readonly rect: BoundingBox
}

export interface InlineOverlayOptions extends CoordsOptions, InlineRangeOptions {
  /** how high the overlay is: as the font's size ("text") or the whole line; as a caret when absent */
  readonly inlineHeightMode?: 'text' | 'line'
  /** for "text": how many times the font's size; once when absent */
  readonly inlineHeightTextScale?: number
  /** for "text": the marks of the text, which say how large its font is; the usual size when absent */
  readonly inlineMarks?: MarkSet
  /** has `rect` count from the content of the editable node around the line, not from the line's corner */
  readonly coordsOrigin?: 'editor'
}

type HeightRect = Pick<BoundingBox, 'top' | 'bottom'>

/** Says where parts of lines are, for what is drawn over them. */
export class DomPosPlugin extends NodeOffsets {
  static override readonly pluginName: string = 'dompos'

  /** Before the editable node around the element. */
  findResidingEditor(element: Element): ResolvedPos | undefined {
    const $pos = this.posFromDOM(element, undefined, { resolve: true })?.$pos
    return $pos?.maybeShrink('ContentEditable') ?? undefined
  }

  ensureComputeRectOptions<Options extends CoordsOptions>(
    element: Element,
    options?: Options,
  ): Options | undefined {
    if (!options || options.useClientCoords || options.residingPmEditor) return options
    return { ...options, residingPmEditor: this.findResidingEditor(element) }
  }

  // Parts of lines

  /** Of a line or a textblock; nothing for anything else. */
  findInlineRanges(
    target: Node | Element,
    from: number,
    to = from,
    options: InlineRangeOptions = {},
  ): readonly InlineRange[] | undefined {
    const element = this.getDom(target)
    if (!element) return undefined
    const { startBias = 1, endBias = 1 } = options
    // One caret can't stand on two lines.
    const isCaret = from === to && startBias > 0 && endBias < 0
    const pmElement = new PmElement(element)
    if (pmElement.isLineElement()) return this.findInlineRangesByLine(element, from, to)
    if (!pmElement.getNode()?.isTextblock) return undefined
    const biases = { startBias, endBias: isCaret ? 1 : endBias }
    return this.findInlineRangesByTextblock(element, from, to, { ...options, ...biases })
  }

  findInlineRangesByLine(lineDom: Element, from: number, to: number): readonly InlineRange[] {
    return [{ lineDom, startOffset: from, endOffset: to }]
  }

  findInlineRangesByTextblock(
    textblock: Element,
    from: number,
    to: number,
    options: InlineRangeOptions = {},
  ): readonly InlineRange[] {
    return findInlineRanges(textblock, from, to, options)
  }

  computeInlineOverlays(
    target: Node | Element,
    from: number,
    to?: number,
    options: InlineOverlayOptions = {},
  ): readonly InlineOverlay[] | undefined {
    const ranges = this.findInlineRanges(target, from, to, options)
    return ranges?.map(({ lineDom, startOffset, endOffset }) => ({
      lineDom,
      rect: this.computeInlineRect(lineDom, startOffset, endOffset, options),
    }))
  }

  computeInlineRect(
    line: Element,
    start: number,
    end = start,
    given: InlineOverlayOptions = {},
  ): BoundingBox {
    const options = this.ensureComputeRectOptions(line, given)!
    const { startBias = 1, endBias = 1 } = options
    const lineRect = this.rectAtDOM(line, options)
    const caretAt = (offset: number, bias: number) =>
      this.doComputeInlineCursorRect(line, lineRect, offset, { ...options, bias })
    const first = caretAt(start, startBias)
    const across = start === end ? first : boxUnion(first, caretAt(end, endBias))
    const rect = { ...across, ...this.computeInlineHeightRect(line, lineRect, options) }
    const offsets = this.computeInlineCoordsOffsets(line, lineRect, options)
    return offsets ? moved(rect, offsets) : rect
  }

  /** The caret at an offset of the drawn node, in the coordinates that the options ask for. */
  computeCursorRect(node: Node | Element, offset: number, options?: CoordsOptions) {
    const element = this.getDom(node)
    if (!element) return undefined
    const point = this.DOMFromOffset(element, offset, options)
    const rectOptions = this.ensureComputeRectOptions(element, options)
    return this.cursorAtDOM(point.node, point.offset, rectOptions)
  }

  /** Against the line's corner. */
  doComputeInlineCursorRect(
    line: Element,
    { left, top }: BoundingBox,
    offset: number,
    options?: CoordsOptions,
  ): BoundingBox {
    const point = this.DOMFromOffset(line, offset, options)
    const { dom: _dom, ...caret } = this.cursorAtDOM(point.node, point.offset, options)
    return moved(caret, { x: -left, y: -top })
  }

  computeFontMetrics(marks: MarkSet): MarksFontMetrics {
    return computeFontMetrics(this.pm.schema, marks)
  }

  computeInlineHeightRect(
    line: Element,
    lineRect: BoundingBox,
    options: InlineOverlayOptions,
  ): HeightRect | undefined {
    const { inlineHeightMode: mode } = options
    if (mode === 'text') return this.computeInlineHeightRectForText(line, lineRect, options)
    return mode === 'line' ? this.computeInlineHeightRectForLine(lineRect) : undefined
  }

  computeInlineHeightRectForLine({ top, bottom }: BoundingBox): HeightRect {
    return { top: 0, bottom: bottom - top }
  }

  computeInlineHeightRectForText(
    line: Element,
    lineRect: BoundingBox,
    options: InlineOverlayOptions,
  ): HeightRect {
    const container = new PmElement(line).childContainer()
    if (!container) return { top: 0, bottom: 0 }
    // The container itself is written in the document's default font, whatever is in it.
    const styles = this.pm.schema.getDefaultContentStyles()
    const font = {
      family: styles['font-family'] as string,
      size: parseCssLength(styles['font-size'] as string, 'pt'),
    }
    const top = this.rectAtDOM(container, options).top - lineRect.top
    const metrics = this.computeFontMetrics(options.inlineMarks ?? noMarks)
    const scale = options.inlineHeightTextScale ?? 1
    return computeTextBand(top - getTextOffsets(font).top, metrics, scale)
  }

  computeInlineCoordsOffsets(
    line: Element,
    lineRect: BoundingBox,
    options: InlineOverlayOptions,
  ): Point | undefined {
    if (options.coordsOrigin !== 'editor') return undefined
    return this.computeInlineCoordsOffsetsForEditor(line, lineRect, options)
  }

  /** From the corner of the editable node's text to the line's. */
  computeInlineCoordsOffsetsForEditor(
    _line: Element,
    lineRect: BoundingBox,
    options: InlineOverlayOptions,
  ): Point | undefined {
    const editor = options.residingPmEditor?.self?.dom
    if (!editor) return undefined
    const { left, top } = this.rectAtDOM(editor, options)
    const { l, t } = this.computeInset(editor) ?? noInset
    return { x: lineRect.left - left - l, y: lineRect.top - top - t }
  }
}

function moved({ left, top, right, bottom }: BoundingBox, { x, y }: Point): BoundingBox {
  return { left: left + x, top: top + y, right: right + x, bottom: bottom + y }
}
