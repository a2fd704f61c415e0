import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import { markerIndent, markerSpace } from '#common/text/engine-measures.ts'
import { type InlineItem, toJoinedText } from '#common/text/lines/inline-items.ts'
import { mergeLineBoxMetrics } from '#common/text/lines/line-box-metrics.ts'
import type { InlineResult, LineEndReason, LineResult } from '#common/text/lines/line-results.ts'
import type { LineEnds } from '#common/text/lines/lines-before-ends.ts'
import { isMarkerRight } from '#common/text/lines/marker-room.ts'
import { fitWords, paragraphRules } from '#common/text/lines/paragraph-rules.ts'
import type { TabStop } from '#common/text/lines/tab-handler.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { isText } from '#office/model/nodes/is-text.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import { textOrderOf } from '#office/schema/marks/text-direction.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { directionOf } from '#office/schema/paragraph/direction.ts'
import type { TextLineType } from '#office/schema/paragraph/text-line.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'
import { cutTexts } from './cut-texts.ts'
import { getInlineItem, setInlineItem } from './element-results.ts'
import { partFirstLetters } from './first-letters.ts'
import { InlineDomIterator } from './inline-dom-iterator.ts'
import { InlineItemManager, type MarkedItem, sizedItem } from './inline-item-manager.ts'
import { keepLineSpaces } from './keep-line-spaces.ts'
import { LineCreator } from './line-creator.ts'
import { type LineDecorations, LineDecorator } from './line-decorator.ts'
import { takeLineFragment } from './line-fragment.ts'
import { measureNeeds } from './line-needs.ts'
import { takeLineOver } from './line-over.ts'
import { findFirstLineSpace, findLineSpace } from './line-spaces.ts'
import { makeLines } from './make-lines.ts'
import { orderLines } from './order-lines.ts'
import { getLineBox } from './paragraph-line-height.ts'
import { type LineSpaces, ParagraphRooms } from './paragraph-rooms.ts'
import { drawScriptGaps } from './script-gaps.ts'
import { TextAligner } from './text-aligner.ts'
import './lines.css'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly line_breaker: LineBreakerPlugin
  }
}

export interface LinePluginOptions {
  /** its `rules` may only come with a later part of the document */
  readonly scripts?: NeededScripts | undefined
}

/**
 * Breaks every drawn paragraph into line elements. Its inline elements are described while they are drawn,
 * then moved into the lines; only a text that goes over a line's end is cut.
 */
export class LineBreakerPlugin extends EditorPlugin<LinePluginOptions> {
  static override readonly pluginName: string = 'line_breaker'
  static override readonly pluginDependency: readonly PluginName[] = ['draw']

  readonly draw = this.pm.getPlugin('draw')!
  readonly inlineItemManager = this.createInlineItemManager()
  readonly lineDecorator = this.createLineDecorator()
  readonly lineCreator = this.createLineCreator()
  readonly rooms = new ParagraphRooms()

  createInlineItemManager(): InlineItemManager {
    return new InlineItemManager(this.pm.schema, {
      createRawInlineItem: node => this.createRawInlineItem(node),
    })
  }

  createLineDecorator(): LineDecorator {
    return new LineDecorator({
      getListBaseIndent: node => this.getListBaseIndent(node),
      getListRightSpace: node => this.getListRightSpace(node),
      getListShift: ({ attrs }) => Number(attrs.markerShift ?? 0),
      isListAlignRight: node => this.isListAlignRight(node),
      getListDrawingStyle: node => this.inlineItemManager.createListDrawingStyle(node),
      getScripts: () => this.options.scripts?.rules,
      getLineBox,
    })
  }

  createLineCreator(): LineCreator {
    const type = this.pm.schema.nodeType('text_line') as TextLineType
    // All lines start out the same, and a copy costs a fraction of a rendering.
    let blank: Element | undefined
    return new LineCreator(type, () => {
      blank ??= this.draw.renderNode(type.create())
      return blank.cloneNode(true) as Element
    })
  }

  createTextAligner(paragraph: Node): TextAligner {
    const { stretchesBreaks, stretchesEnd } = paragraph.attrs
    const stretched: LineEndReason[] = ['overflow']
    if (stretchesBreaks) stretched.push('break')
    if (stretchesEnd) stretched.push('end')
    return new TextAligner(paragraphState(paragraph).css_attrs?.textAlign ?? 'left', stretched)
  }

  override bindEvents(): void {
    this.bindEvent(this.draw, 'afterRender', this.onInlineDrawAfterRender, this, {
      checker: 'Inline',
    })
    // First of all listeners: the others expect the lines to be there.
    this.bindEvent(this.draw, 'afterChildRender', this.onParagraphDrawAfterChildRender, this, {
      checker: 'Paragraph',
      priority: 10,
    })
  }

  // The room of a list's marker, in px

  getListBaseIndent(_paragraph: Node): number {
    return markerIndent
  }

  getListRightSpace(paragraph: Node): number {
    return Number(paragraph.attrs.markerSpace ?? markerSpace.document)
  }

  isListAlignRight(paragraph: Node): boolean {
    const config = paragraphState(paragraph).list_config
    if (!config || !paragraph.is('ListBlock')) return false
    return isMarkerRight(config)
  }

  // Inline items

  onInlineDrawAfterRender(node: Node, element: Element, pass: DomRenderPass): void {
    if (breaksLines(pass)) this.setInlineItem(element, node)
  }

  /** The draw plugin has cut a text in two: each half keeps its part. */
  onSplitText(first: Element, offset: number, second: Element): void {
    const item = getInlineItem(first)
    if (item?.type !== 'text') return
    setInlineItem(first, { ...item, text: item.text.slice(0, offset) })
    setInlineItem(second, { ...item, text: item.text.slice(offset) })
  }

  setInlineItem(element: Element, source: Node | InlineItem | MarkedItem): void {
    setInlineItem(element, this.inlineItemManager.createInlineItem(source))
  }

  /** What the node is to the line breaker. Subclasses know more kinds. */
  createRawInlineItem(node: Node): InlineItem {
    if (isText(node)) return { type: 'text', text: node.text, order: textOrderOf(node.marks) }
    if (node.is('HardBreak')) return { type: 'break', goesBelow: node.attrs.goesBelow === true }
    if (node.is('Tab')) return { type: 'tab' }
    if (node.is('InlineObject')) return sizedItem(node)
    throw new Error(`Unhandled inline node: ${node.name}`)
  }

  collectInlineItems(container: Element): InlineItem[] {
    const items: InlineItem[] = []
    for (let at = container.firstElementChild; at; at = at.nextElementSibling) {
      const item = getInlineItem(at)
      if (item) items.push(item)
    }
    return items
  }

  // Lines

  onParagraphDrawAfterChildRender(paragraph: Node, element: Element, pass: DomRenderPass): void {
    if (!breaksLines(pass)) return
    const last = new PmElement(element).childContainer()?.lastElementChild
    if (last?.getAttribute('pm-ignore') === 'trailing-break') {
      // Without width, but as high as the paragraph's own letters.
      this.setInlineItem(last, { type: 'object', inlineText: '', style: paragraph.textMarks })
    }
    this.breakLine(paragraph, element)
    new PmElement(element).syncDrawSize()
  }

  /** Breaks the whole paragraph into its lines. */
  breakLine(paragraph: Node, element: Element): void {
    const lines = this.extractLines(paragraph, element)
    for (const line of lines) this.replaceSpace(line)
    this.putBackLines(paragraph, element, lines)
  }

  /** Moves the content of the paragraph into lines, which `putBackLines` appends to it. */
  extractLines(paragraph: Node, element: Element): HTMLElement[] {
    const decorations = this.lineDecorator.extractLineDecoration(paragraph, element)
    const container = this.extractInlineContainer(element)
    if (!container) return []
    const { drawingsDown } = this.rooms.getSurroundings(paragraph)
    const over = takeLineOver(paragraph, container, this.lineCreator, drawingsDown)
    const aligner = this.createTextAligner(paragraph)
    const direction = directionOf(paragraph, container.textContent, aligner.getTextAlign())
    const results = this.computeLineBreakResults(paragraph, container, decorations, direction)
    const scripts = this.options.scripts?.rules
    if (aligner.stretches('overflow'))
      partFirstLetters(results, Boolean(decorations.prefix), scripts)
    const orderElements = orderLines(paragraph, results, direction, scripts)
    cutTexts(container.children, getInlineItem, results, (text, at) =>
      this.draw.splitTextDOM(text, at),
    )

    const iterator = new InlineDomIterator(container, getInlineItem)
    const takeInlines = ({ inlines }: LineResult, room: number) => {
      const fragment = this.extractLineFragment(iterator, inlines, room, direction)
      orderElements(fragment)
      return fragment
    }
    const lines = makeLines(this.lineCreator, results, takeInlines, {
      paragraph,
      aligner,
      direction,
      offset: over ? new PmElement(over).getSize() : 0,
      prefix: decorations.prefix,
    })
    this.lineDecorator.applyLineDecoration(lines, decorations)
    return over ? [over, ...lines] : lines
  }

  /** Takes out the element with the text, and leaves the one around it empty for the lines. */
  extractInlineContainer(element: Element): Element | undefined {
    const container = new PmElement(element).childContainer()
    const outer = container?.parentElement
    if (outer) {
      this.draw.onChildContainer(outer, element)
      outer.replaceChildren()
    }
    return container
  }

  computeLineBreakResults(
    paragraph: Node,
    container: Element,
    { prefix, suffix }: LineDecorations,
    direction: TextDirection,
  ): LineResult[] {
    const items = this.collectInlineItems(container)
    const breaker = TextLineBreaker.create(items, {
      measures: pageMeasures,
      scripts: this.options.scripts?.rules,
      ...paragraphRules,
      hangingPoints: paragraph.attrs.keepsPointsInside === true ? 'blank half' : 'whole',
      keepsKoreanWords: paragraph.attrs.keepsKoreanWords === true,
      narrowsSpaces: paragraph.attrs.narrowsSpaces === true,
      wordOverhang: this.getWordOverhang(),
      defaultStyle: {
        ...this.inlineItemManager.createParagraphDrawingStyle(paragraph),
        hasScriptGaps: paragraph.attrs.hasScriptGaps === true,
      },
      tabStops: this.getTabStops(paragraph),
      lineEnds: this.#findLineEnds(paragraph, items),
      lineBox: getLineBox(paragraph),
    })
    const results = breaker.breakLines(this.#findSpaces(paragraph, items, direction, prefix))
    const last = results.at(-1)
    if (suffix && last) last.metrics = mergeLineBoxMetrics(last.metrics, suffix.metrics)
    return results
  }

  #findLineEnds(paragraph: Node, items: readonly InlineItem[]): LineEnds | undefined {
    const known = this.rooms.getLineEnds(paragraph)
    if (paragraph.attrs.goesOn !== true) return known
    // The text is too long for one paragraph and goes on in the next, so its last line has to be as full as the others. For that,
    // the lines behind the last known end may be broken elsewhere.
    const lastKnown = Math.max(0, ...(known?.keys() ?? []))
    return new Map([...(known ?? []), [joinedLength(items), lastKnown]])
  }

  #findSpaces(
    paragraph: Node,
    items: readonly InlineItem[],
    direction: TextDirection,
    prefix: LineDecorations['prefix'],
  ): LineSpaces {
    const letters = joinedLength(items)
    const first = findFirstLineSpace(paragraph, direction, prefix)
    const others = findLineSpace(paragraph, paragraphState(paragraph).text_rect_info)
    return this.rooms.findSpaces(
      paragraph,
      fitWords(first, letters),
      fitWords(others, letters),
      () => {
        const { fontSize } = this.inlineItemManager.defaultBlockDrawingStyle
        return measureNeeds(paragraph, items, fontSize, direction)
      },
    )
  }

  /** The share of a line's width by which its last word may reach beyond its end; undefined for the usual one. */
  getWordOverhang(): number | undefined {
    return undefined
  }

  getTabStops(paragraph: Node): readonly TabStop[] {
    return paragraphState(paragraph).tab_attrs?.tabStops ?? []
  }

  /** Cuts out the elements of one line. */
  extractLineFragment(
    iterator: InlineDomIterator<InlineItem>,
    inlines: readonly InlineResult[],
    lineWidth: number,
    direction: TextDirection,
  ): DocumentFragment {
    return takeLineFragment(iterator, inlines, lineWidth, direction)
  }

  /** Has the browser keep all spaces of the line. */
  replaceSpace(line: Element): void {
    keepLineSpaces(line)
  }

  /** To be called for what comes into view: until then, lines only have the room for the gaps between scripts. */
  drawScriptGaps(area: Element): void {
    drawScriptGaps(area, (text, at) => this.draw.splitTextDOM(text, at))
  }

  putBackLines(_paragraph: Node, element: Element, lines: readonly Element[]): void {
    const paragraph = new PmElement(element)
    // One by one: a call doesn't take as many arguments as a long paragraph has lines.
    const container = paragraph.childContainer()
    for (const line of lines) container?.append(line)
    paragraph.setData('line_count', lines.length)
  }
}

function joinedLength(items: readonly InlineItem[]): number {
  return items.reduce((sum, item) => sum + toJoinedText(item).length, 0)
}

/** Copies for the clipboard have whole paragraphs, and so has what is drawn with `disableBreakLine`. */
function breaksLines(pass: DomRenderPass): boolean {
  return pass.isTarget('display') && !pass.options.disableBreakLine
}
