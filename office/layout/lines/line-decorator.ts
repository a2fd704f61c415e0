import type { ScriptRules } from '#common/text/characters/script-rules.ts'
import type { DrawingStyle } from '#common/text/lines/drawing-style.ts'
import type { InlineItem } from '#common/text/lines/inline-items.ts'
import { type LineBox, markerLineBox } from '#common/text/lines/line-box.ts'
import {
  type LineBoxMetrics,
  mergeLineBoxMetrics,
  normalizeLineBoxMetrics,
} from '#common/text/lines/line-box-metrics.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { type MarkerRoom, placeMarker } from '#common/text/lines/marker-room.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { countLetters } from '#common/text/measuring/count-letters.ts'
import { isHTMLElement, isTextNode } from '#office/model/dom/node-kinds.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { listItemPaddingOf } from '#office/model/schema/list-block-type.ts'
import type { ElementData } from '#office/view/core/pm-element/element-data.ts'
import { ensureRecord } from '#office/view/core/pm-element/element-record.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'
import { spaceOut } from './fit-letters.ts'

/** What stands before a paragraph's first line or after its last one, such as a list's marker. */
export interface LineDecoration extends MarkerRoom {
  /** their width is that of the whole room, before the line and in it */
  readonly metrics: LineBoxMetrics
  /** what to note down on the line's element */
  readonly customData?: Partial<ElementData>
  /** the element that holds it */
  readonly dom?: HTMLElement
}

export interface LineDecorations {
  readonly prefix: LineDecoration | undefined
  readonly suffix: LineDecoration | undefined
}

/** How the markers of a paragraph's list are placed. Widths in px. */
export interface LineDecoratorOptions {
  /** the room of a marker; one that needs more gets another quarter of this at a time */
  readonly getListBaseIndent?: (paragraph: Node) => number
  /** between a right-aligned marker and the text */
  readonly getListRightSpace?: (paragraph: Node) => number
  /** by how much a left-aligned marker begins later */
  readonly getListShift?: (paragraph: Node) => number
  readonly isListAlignRight?: (paragraph: Node) => boolean
  readonly getListDrawingStyle?: (paragraph: Node) => DrawingStyle | undefined
  readonly getScripts?: () => ScriptRules | undefined
  readonly getLineBox?: (paragraph: Node) => LineBox | undefined
}

const listItemClass = 'orli-o-doc-pm-list-item'

/** What a part of a marker may say about its font, other than the marker as a whole. */
const fontFields = [
  'fontStyle',
  'fontVariant',
  'fontWeight',
  'fontStretch',
  'fontSize',
  'fontFamily',
  'lineHeight',
] as const

const emptyDecoration: LineDecoration = {
  textBoxLeft: 0,
  textBoxRight: 0,
  metrics: normalizeLineBoxMetrics(),
}

/** Takes the decorations out of a drawn paragraph, and puts them into its lines. */
export class LineDecorator {
  readonly #options: Required<LineDecoratorOptions>

  constructor(options: LineDecoratorOptions = {}) {
    this.#options = {
      getListBaseIndent: () => 0,
      getListRightSpace: () => 0,
      getListShift: () => 0,
      isListAlignRight: () => false,
      getListDrawingStyle: () => undefined,
      getScripts: () => undefined,
      getLineBox: () => undefined,
      ...options,
    }
  }

  /** Removes what stands before and after the element with the text, and measures it. */
  extractLineDecoration(paragraph: Node, element: Element): LineDecorations {
    const container = new PmElement(element).childContainer()
    const before = container?.previousElementSibling as HTMLElement | null | undefined
    const after = container?.nextElementSibling as HTMLElement | null | undefined
    before?.remove()
    after?.remove()
    const prefix = before ? this.collectLinePrefixDecoration(paragraph, before) : undefined
    const suffix = after ? this.collectLineSuffixDecoration(paragraph, after) : undefined
    if (prefix) this.applyLineDecorationPosition(prefix)
    if (suffix) this.applyLineDecorationPosition(suffix)
    return { prefix, suffix }
  }

  collectLinePrefixDecoration(paragraph: Node, prefix: HTMLElement): LineDecoration {
    let all: LineDecoration | undefined
    for (const child of prefix.children) {
      if (!child.classList.contains(listItemClass)) continue
      const marker = this.collectLinePrefixList(paragraph, child)
      all = all ? joinDecorations(all, marker) : marker
    }
    return { ...(all ?? emptyDecoration), dom: prefix }
  }

  collectLineSuffixDecoration(_paragraph: Node, suffix: HTMLElement): LineDecoration {
    return { ...emptyDecoration, dom: suffix }
  }

  /** Finds the room of one marker, and pads it to fill that. */
  collectLinePrefixList(paragraph: Node, marker: Element): LineDecoration {
    const box = marker.firstElementChild as HTMLElement | null
    const text = box?.firstElementChild as HTMLElement | null | undefined
    if (!box || !text) return emptyDecoration

    const letters = this.measureListMetrics(paragraph, text)
    const { getListBaseIndent, getListRightSpace, getListShift, isListAlignRight } = this.#options
    const shift = getListShift(paragraph)
    const metrics = { ...letters, width: letters.width + shift }
    if (shift > 0) box.style.paddingInlineStart = `${shift}px`
    // The room isn't widened for a shift, which takes up what the marker leaves free of it.
    const { textBoxLeft, textBoxRight } = placeMarker(letters.width, {
      indent: getListBaseIndent(paragraph),
      rightSpace: getListRightSpace(paragraph),
      isAlignedRight: isListAlignRight(paragraph),
    })
    const width = textBoxLeft + textBoxRight
    const gap = width - metrics.width
    // The background of a marker goes on up to the text.
    if (text.style.backgroundColor) {
      text.style.paddingInlineEnd = `${Math.max(0, gap + listItemPaddingOf(paragraph))}px`
    } else if (gap < 0) box.style.marginInlineEnd = `${gap}px`
    else box.style.paddingInlineEnd = `${gap}px`
    return {
      textBoxLeft,
      textBoxRight,
      metrics: { ...metrics, width },
      customData: { list_item_width: metrics.width, list_item_padding: gap },
    }
  }

  measureListMetrics(paragraph: Node, text: HTMLElement): LineBoxMetrics {
    const items = this.collectListInlineItems(paragraph, text)
    const lines = TextLineBreaker.create(items, {
      measures: pageMeasures,
      scripts: this.#options.getScripts(),
      lineBox: markerLineBox(
        this.#options.getLineBox(paragraph),
        text.textContent,
        Number(paragraph.attrs.markerRise ?? 0),
      ),
    }).breakLines(Number.POSITIVE_INFINITY)
    fitMarker(text, lines[0]?.inlines ?? [])
    const last = normalizeLineBoxMetrics(lines.at(-1)?.metrics)
    let { width, height, lineBoxAscent } = last
    for (const { metrics } of lines.slice(0, -1)) {
      width = Math.max(width, metrics.width)
      height += metrics.height
      lineBoxAscent += metrics.height
    }
    return { ...last, width: width + 2 * listItemPaddingOf(paragraph), height, lineBoxAscent }
  }

  collectListInlineItems(paragraph: Node, text: Element): InlineItem[] {
    const style = this.#options.getListDrawingStyle(paragraph)
    const items: InlineItem[] = []
    for (const child of text.childNodes) {
      const content = child.textContent
      if (!content) continue
      if (isTextNode(child)) items.push({ type: 'text', text: content, style })
      else if (isHTMLElement(child)) {
        items.push({ type: 'text', text: content, style: readFont(child, style) })
      }
    }
    return items
  }

  /** Moves a decoration that is wider than its room out beyond the start of the line. */
  applyLineDecorationPosition({ textBoxLeft, dom }: LineDecoration): void {
    if (textBoxLeft && dom) dom.style.marginInlineStart = `${-textBoxLeft}px`
  }

  applyLineDecoration(lines: readonly Element[], { prefix, suffix }: LineDecorations): void {
    const first = lines[0]
    const last = lines.at(-1)
    if (first && prefix) this.applyLineDecorationItem(first, prefix, true)
    if (last && suffix) this.applyLineDecorationItem(last, suffix, false)
  }

  applyLineDecorationItem(line: Element, decoration: LineDecoration, isPrefix: boolean): void {
    const { dom, metrics, customData } = decoration
    const content = new PmElement(line).childContainer()?.parentElement
    if (!content || !dom) return
    if (isPrefix) content.prepend(dom)
    else content.append(dom)
    const record = ensureRecord(line)
    record.data = { ...record.data, 'line_breaker:list_metrics': metrics, ...customData }
  }
}

/** Draws a marker as wide as it was measured: the difference is shared among all its letters, whatever their fonts. */
function fitMarker(text: HTMLElement, inlines: readonly InlineResult[]): void {
  const ruler = pageMeasures.getRuler()
  let misfit = 0
  for (const { text: letters, displayStyle } of inlines) {
    ruler?.setStyle(displayStyle)
    misfit += ruler?.measureMisfit(letters) ?? 0
  }
  if (misfit) spaceOut(text, 'letter', misfit / countLetters(text.textContent))
}

/** The second one stands behind the first. */
function joinDecorations(first: LineDecoration, second: LineDecoration): LineDecoration {
  return {
    textBoxLeft: first.textBoxLeft,
    textBoxRight: first.textBoxRight + second.textBoxLeft + second.textBoxRight,
    metrics: mergeLineBoxMetrics(first.metrics, second.metrics),
    customData: { ...first.customData, ...second.customData },
  }
}

function readFont(element: HTMLElement, base: DrawingStyle | undefined): DrawingStyle {
  const own: Record<string, string> = {}
  for (const field of fontFields) if (element.style[field]) own[field] = element.style[field]
  return { ...base, ...own, ...(base && { additionalLineStyles: base }) }
}
