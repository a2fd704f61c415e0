import type { NeededScripts } from '#common/text/characters/script-rules.ts'
import type { TextDirection } from '#common/text/characters/text-direction.ts'
import { markerIndent, markerSpace } from '#common/text/engine-measures.ts'
import type { InlineItem, ObjectItem } from '#common/text/lines/inline-items.ts'
import { mergeLineBoxMetrics } from '#common/text/lines/line-box-metrics.ts'
import {
  endsInSoftHyphen,
  type InlineResult,
  type LineEndReason,
  type LineResult,
  type LineSpaceRecord,
} from '#common/text/lines/line-results.ts'
import { isMarkerRight } from '#common/text/lines/marker-room.ts'
import { fitWords, leastRoom, paragraphRules } from '#common/text/lines/paragraph-rules.ts'
import type { TabStop } from '#common/text/lines/tab-handler.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import type { Obstacle } from '#office/drawing/geometry/drawing-config.ts'
import type { Node } from '#office/model/nodes/node.ts'
import type { TextNode } from '#office/model/nodes/text-node.ts'
import type { DomRenderPass } from '#office/model/rendering/dom-render-pass.ts'
import type { OfKind } from '#office/model/schema/kinds.ts'
import { textOrderOf } from '#office/schema/marks/text-direction.ts'
import { paragraphState } from '#office/schema/node-state.ts'
import { directionOf } from '#office/schema/paragraph/direction.ts'
import type { TextLineType } from '#office/schema/paragraph/text-line.ts'
import { EditorPlugin } from '#office/view/core/plugin-host/editor-plugin.ts'
import type { PluginName } from '#office/view/core/plugin-host/view-plugins.ts'
import { PmElement } from '#office/view/core/pm-element/pm-element.ts'
import { pageMeasures } from '../../text/measuring/page-measures.ts'
import { cutTexts } from './cut-texts.ts'
import { endsWithBlank, findHangingSpaces, measureHangingSpaces } from './hanging-spaces.ts'
import { InlineDomIterator } from './inline-dom-iterator.ts'
import {
  getCssLineHeight,
  getLineBox,
  getLineHeight,
  InlineItemManager,
  type MarkedItem,
} from './inline-item-manager.ts'
import { keepLineSpaces } from './keep-line-spaces.ts'
import { LineCreator } from './line-creator.ts'
import { type LineDecorations, LineDecorator } from './line-decorator.ts'
import { measureNeeds } from './line-needs.ts'
import { findDrawingsOver, findObstacles, takeLineOver } from './line-over.ts'
import { findFirstLineSpace, findLineRanges, findLineSpace } from './line-spaces.ts'
import { orderLines } from './order-lines.ts'
import { type LineNeeds, RoomBeside, type Stretch } from './room-beside.ts'
import { drawScriptGaps, noteScriptGaps } from './script-gaps.ts'
import { spreadKoreanWords, spreadLetters } from './spread-letters.ts'
import { fillingOf } from './tab-leader.ts'
import { TextAligner } from './text-aligner.ts'
import { keepTextBeforeTabs } from './text-before-tabs.ts'
import './lines.css'

declare module '#office/view/core/plugin-host/view-plugins.ts' {
  interface ViewPlugins {
    readonly line_breaker: LineBreakerPlugin
  }
}

export interface LinePluginOptions {
  /** may get rules when more of the document comes */
  readonly scripts?: NeededScripts | undefined
}

/** Where a line stands in its paragraph, and what it has of that. */
interface LineSetting {
  readonly paragraph: Node
  readonly aligner: TextAligner
  readonly direction: TextDirection
  /** the CSS line height */
  readonly lineHeight: number
  readonly index: number
  /** of the line's first position in the paragraph */
  readonly offset: number
  /** the list's marker, before the first line */
  readonly prefix: LineDecorations['prefix']
  readonly isRest: boolean
}

/**
 * A few words before a break, which the line above had no room for: on pages as wide as their author's they mostly stand in
 * that line.
 */
const isRestOfLine = ({ reason, metrics, space }: LineResult, before: LineResult | undefined) =>
  reason === 'break' && before?.reason === 'overflow' && metrics.width < space.total / 2

/** What is around a paragraph where it stands. */
export interface Surroundings {
  /** px that its own drawings over the text stand lower than the file has them */
  readonly drawingsDown: number
  /** what its lines keep clear of, its own drawings included; page by page */
  readonly stretches: readonly Stretch[]
}

/** From one line of a paragraph on */
export interface EndRoom {
  readonly firstLine: number
  /** so much earlier its lines end than its indents say, or later where it is less than 0 */
  readonly px: number
}

const noEndRooms: readonly EndRoom[] = []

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
  /** of the paragraphs that aren't alone there with their drawings */
  readonly #surroundings = new WeakMap<Node, Surroundings>()
  readonly #endRooms = new WeakMap<Node, readonly EndRoom[]>()
  /** offsets of the paragraph's joined text */
  readonly #lineEnds = new WeakMap<Node, ReadonlySet<number>>()
  /** what the first line of each paragraph that has any obstacles takes */
  readonly #firstLines = new WeakMap<Node, { space: LineSpaceRecord; needs: LineNeeds }>()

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
    // All lines are born alike, and a copy costs a fraction of a rendering.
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
    // Before others, who look for lines then.
    this.bindEvent(this.draw, 'afterChildRender', this.onParagraphDrawAfterChildRender, this, {
      checker: 'Paragraph',
      priority: 10,
    })
  }

  // px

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

  /** Each half keeps its part of the text. */
  onSplitText(first: Element, offset: number, second: Element): void {
    const item = getInlineItem(first)
    if (item?.type !== 'text') return
    setInlineItem(first, { ...item, text: item.text.slice(0, offset) })
    setInlineItem(second, { ...item, text: item.text.slice(offset) })
  }

  setInlineItem(element: Element, source: Node | InlineItem | MarkedItem): void {
    setInlineItem(element, this.inlineItemManager.createInlineItem(source))
  }

  /** What the node is to the line breaker. Each build knows more kinds. */
  createRawInlineItem(node: Node): InlineItem {
    if (node.isText) {
      return { type: 'text', text: (node as TextNode).text, order: textOrderOf(node.marks) }
    }
    if (node.is('HardBreak')) return { type: 'break' }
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

  getSurroundings(paragraph: Node): Surroundings {
    const known = this.#surroundings.get(paragraph)
    if (known) return known
    const obstacles = findObstacles(paragraph)
    return { drawingsDown: 0, stretches: obstacles.length > 0 ? [{ firstLine: 0, obstacles }] : [] }
  }

  /** From the next time that it is drawn, the paragraph stands among these. */
  setSurroundings(paragraph: Node, surroundings: Surroundings): void {
    this.#surroundings.set(paragraph, surroundings)
  }

  /** In order */
  getEndRooms(paragraph: Node): readonly EndRoom[] {
    return this.#endRooms.get(paragraph) ?? noEndRooms
  }

  /** From the next time that it is drawn, the paragraph has lines of these lengths. */
  setEndRooms(paragraph: Node, rooms: readonly EndRoom[]): void {
    this.#endRooms.set(paragraph, rooms)
  }

  /** From the next time that it is drawn, lines of the paragraph end at these offsets of its joined text. */
  setLineEnds(paragraph: Node, offsets: ReadonlySet<number>): void {
    this.#lineEnds.set(paragraph, offsets)
  }

  /** px that the obstacles move the first line of a drawn paragraph down, which has drawings over its text */
  findStart(paragraph: Node, obstacles: readonly Obstacle[]): number {
    const line = this.#firstLines.get(paragraph)
    if (!line || obstacles.length === 0) return 0
    const rooms = new RoomBeside([{ firstLine: 0, obstacles }], line.needs)
    return rooms.next(line.space, 0, 0).above ?? 0
  }

  onParagraphDrawAfterChildRender(paragraph: Node, element: Element, pass: DomRenderPass): void {
    if (!breaksLines(pass)) return
    const last = new PmElement(element).childContainer()?.lastElementChild
    if (last?.getAttribute('pm-ignore') === 'trailing-break') {
      this.setInlineItem(last, { type: 'object', inlineText: '', style: paragraph.textMarks })
    }
    this.breakLine(paragraph, element)
    new PmElement(element).syncDrawSize()
  }

  breakLine(paragraph: Node, element: Element): void {
    const lines = this.extractLines(paragraph, element)
    for (const line of lines) this.replaceSpace(line)
    this.putBackLines(paragraph, element, lines)
  }

  /** Makes the lines. The paragraph is empty then. */
  extractLines(paragraph: Node, element: Element): HTMLElement[] {
    const decorations = this.lineDecorator.extractLineDecoration(paragraph, element)
    const container = this.extractInlineContainer(element)
    if (!container) return []
    const { drawingsDown } = this.getSurroundings(paragraph)
    const over = takeLineOver(paragraph, container, this.lineCreator, drawingsDown)
    const aligner = this.createTextAligner(paragraph)
    const direction = directionOf(paragraph, container.textContent, aligner.getTextAlign())
    const results = this.computeLineBreakResults(paragraph, container, decorations, direction)
    const orderElements = orderLines(paragraph, results, direction, this.options.scripts?.rules)
    cutTexts(container.children, getInlineItem, results, (text, at) =>
      this.draw.splitTextDOM(text, at),
    )

    const iterator = new InlineDomIterator(container, getInlineItem)
    const setting = { paragraph, aligner, direction, lineHeight: getCssLineHeight(paragraph) }
    let offset = over ? new PmElement(over).getSize() : 0
    let above = 0
    const lines = results.map((result, index) => {
      const { total, margin } = result.space
      // Tabs may reach into the room that the paragraph leaves at its end.
      const room = total + Math.max(margin[1], 0)
      const fragment = this.extractLineFragment(iterator, result.inlines, room, direction)
      orderElements(fragment)
      if (endsInSoftHyphen(result.inlines.at(-1)?.text, result.reason)) {
        fragment.lastElementChild?.setAttribute('data-hyphenated', '')
      }
      const prefix = index === 0 ? decorations.prefix : undefined
      const isRest = isRestOfLine(result, results[index - 1])
      const line = this.#createLine(fragment, result, { offset, index, prefix, isRest, ...setting })
      if (paragraph.attrs.hasScriptGaps) noteScriptGaps(line)
      const isBesideLast = result.space.above < 0
      if (!isBesideLast) above = result.space.above
      leaveSpace(line, above, (results[index + 1]?.space.above ?? 0) < 0)
      offset += new PmElement(line).getSize()
      return line
    })
    this.lineDecorator.applyLineDecoration(lines, decorations)
    return over ? [over, ...lines] : lines
  }

  #createLine(fragment: DocumentFragment, result: LineResult, setting: LineSetting): HTMLElement {
    const { paragraph, aligner, direction, lineHeight, index, offset, prefix } = setting
    const { metrics, space, narrowedBy = 0 } = result
    const reason = setting.isRest ? 'end' : result.reason
    const ownWidth = metrics.width - measureHangingSpaces(findHangingSpaces(fragment))
    const width = narrowedBy > 0 ? Math.min(ownWidth, space.total) : ownWidth
    const hasBlankAtEnd = endsWithBlank(fragment)
    if (aligner.stretches(reason) && direction === 'ltr') keepTextBeforeTabs(fragment)
    const line = this.lineCreator.createLine(fragment, {
      offset,
      index,
      height: metrics.height,
      depth: getLineBox(paragraph) && metrics.lineBoxDescent,
      lineHeight,
      lineLength: space.width,
      ...findLineRanges(width, space, aligner, direction, prefix),
    })
    aligner.applyTextAlign(line, reason)
    const location = this.lineCreator.getLineLocationEl(line)!
    if (direction === 'rtl') location.dir = direction
    if (aligner.stretches(reason)) {
      const spread = paragraph.attrs.spreadsLetters ? spreadLetters : spreadKoreanWords
      spread(location, result, space.total - width)
    }
    if (narrowedBy > 0) location.style.wordSpacing = `${-narrowedBy}px`
    // Browsers have wide spaces at a line's end hang over it otherwise.
    if (hasBlankAtEnd) location.style.whiteSpace = 'pre'
    if (hasBlankAtEnd && width > space.total) location.style.clipPath = 'inset(-100vh 0)'
    const lineElement = new PmElement(line)
    lineElement.setData('line_breaker:line_result', result)
    const { first_text_rect_info, text_rect_info } = paragraphState(paragraph)
    lineElement.setData('text_rect_info', index === 0 ? first_text_rect_info : text_rect_info)
    return line
  }

  /** Takes out the element with the text. The one around it is to hold the lines. */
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
      hangsPoints: paragraph.attrs.keepsPointsInside !== true,
      keepsKoreanWords: paragraph.attrs.keepsKoreanWords === true,
      narrowsSpaces: paragraph.attrs.narrowsSpaces === true,
      wordOverhang: this.getWordOverhang(),
      defaultStyle: {
        ...this.inlineItemManager.createParagraphDrawingStyle(paragraph),
        hasScriptGaps: paragraph.attrs.hasScriptGaps === true,
      },
      tabStops: this.getTabStops(paragraph),
      lineEnds: this.#lineEnds.get(paragraph),
      lineBox: getLineBox(paragraph),
    })
    const letters = countLetters(items)
    const first = fitWords(findFirstLineSpace(paragraph, direction, prefix), letters)
    const others = fitWords(
      findLineSpace(paragraph, paragraphState(paragraph).text_rect_info),
      letters,
    )
    const { stretches } = this.getSurroundings(paragraph)
    let rooms: RoomBeside | undefined
    if (stretches.length > 0 || findDrawingsOver(paragraph).length > 0) {
      const { fontSize } = this.inlineItemManager.defaultBlockDrawingStyle
      const { letters, width, firstPicture, pictures } = measureNeeds(items, fontSize)
      const lineHeight = getLineHeight(paragraph, letters)
      const height = Math.max(lineHeight, pictures)
      const firstHeight = Math.max(height, firstPicture)
      const needs = { height, firstHeight, width, direction }
      this.#firstLines.set(paragraph, { space: first, needs })
      rooms = new RoomBeside(stretches, needs)
    }
    const endRooms = this.getEndRooms(paragraph)
    const results = breaker.breakLines((index, top) => {
      const space = withEndRoom(index === 0 ? first : others, endRooms, index)
      return rooms ? rooms.next(space, top, index) : space
    })
    const last = results.at(-1)
    if (suffix && last) last.metrics = mergeLineBoxMetrics(last.metrics, suffix.metrics)
    return results
  }

  /** See `TextFitterOptions`. */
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
    for (const inline of inlines) {
      const value = iterator.getValue()
      if (!value) break
      if (!this.#matchElement(value.el, value.data, inline, lineWidth, direction)) {
        iterator.end()
        break
      }
      new PmElement(value.el).setData('line_breaker:inline_result', inline)
      iterator.next()
    }
    const container = iterator.getContainer()
    const fragment = container.ownerDocument.createDocumentFragment()
    const next = iterator.getValue()?.el ?? null
    for (let at = container.firstChild; at && at !== next; at = container.firstChild) {
      fragment.append(at)
    }
    return fragment
  }

  /** Widens a tab to what was placed in the line; false when the element is another one. */
  #matchElement(
    element: Element,
    item: InlineItem,
    inline: InlineResult,
    lineWidth: number,
    direction: TextDirection,
  ): boolean {
    if (item.type !== inline.item.type) return false
    if (item.type === 'tab') this.#fillTab(element, inline, lineWidth, direction)
    return item.type !== 'text' || item.text.length === inline.text.length
  }

  #fillTab(
    element: Element,
    inline: InlineResult,
    lineWidth: number,
    direction: TextDirection,
  ): void {
    const tab = element.querySelector<HTMLElement>('.orli-o-doc-pm-tab')
    if (!tab) return
    // At the start of a line a tab is as wide as its stop is far, and that may be anywhere.
    const room = inline.displayTabStop?.reachesOut ? Number.POSITIVE_INFINITY : lineWidth
    const width = Math.min(inline.metrics.width, Math.max(room, 0))
    tab.style.width = `${width}px`
    const { text, over } = fillingOf(inline, width, direction)
    if (!text) return
    // Its text reaches over both ends, which are whole pixels then: lines below neighbouring tabs have no gaps.
    tab.textContent = `${text} `
    tab.style.textIndent = `${-over}px`
    tab.style.overflowX = 'clip'
    // Arabic fonts have narrower dots for text that runs left than those that were measured.
    if (!text.startsWith(' ')) tab.style.direction = 'ltr'
  }

  replaceSpace(line: Element): void {
    keepLineSpaces(line)
  }

  /** In lines that come into view: the gaps between scripts have had their room so far, and no more. */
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

function withEndRoom(
  space: LineSpaceRecord,
  rooms: readonly EndRoom[],
  index: number,
): LineSpaceRecord {
  const px = rooms.findLast(({ firstLine }) => firstLine <= index)?.px
  if (!px) return space
  const { width, margin: [start, end] = [0, 0] } = space
  return { ...space, margin: [start, Math.min(end + px, width - start - leastRoom)] }
}

function countLetters(items: readonly InlineItem[]): number {
  return items.reduce((sum, item) => sum + (item.type === 'text' ? item.text.length : 1), 0)
}

/**
 * px between the line and what is above. Lines at one height go on a page together: all but the last of them
 * count as without height.
 */
function leaveSpace(line: HTMLElement, above: number, isNextBeside: boolean): void {
  if (above === 0 && !isNextBeside) return
  const element = new PmElement(line)
  const below = isNextBeside ? -above - element.getContentHeight() : 0
  line.style.paddingTop = `${above}px`
  line.style.marginBottom = `${below}px`
  element._setPaddingHeight([above, below])
}

/** The clipboard takes paragraphs whole, and so does whoever says so. */
function breaksLines(pass: DomRenderPass): boolean {
  return pass.isTarget('display') && !pass.options.disableBreakLine
}

function getInlineItem(element: Element): InlineItem | undefined {
  return PmElement.fly(element)?.getData<InlineItem>('line_breaker:inline_item')
}

function setInlineItem(element: Element, item: InlineItem): void {
  PmElement.fly(element)?.setData('line_breaker:inline_item', item)
}

/** For a node that has its size before it is drawn */
export function sizedItem(node: OfKind<Node, 'InlineObject'>): ObjectItem {
  const { type } = node
  return { type: 'object', size: type.getObjectSize(node), border: type.getObjectBorder(node) }
}
