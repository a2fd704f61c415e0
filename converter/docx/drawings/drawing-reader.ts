import { layoutCosts } from '#common/painting/costs.ts'
import { attempt } from '../../attempt.ts'
import type { MarkJson, NodeJson } from '../../document-json.ts'
import { nodesInLine } from '../../drawing/nodes-in-line.ts'
import {
  type DrawingSurroundings,
  nodesOf,
  type PlacedDrawing,
} from '../../drawing/placed-drawing.ts'
import { readDrawing } from '../../drawing/read-drawing.ts'
import { configOf } from '../../node-attrs.ts'
import { round } from '../../round.ts'
import { withOrder } from '../../text-order.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import { giveLists, withListsOf } from '../boxes/box-lists.ts'
import { boxTexts, countBoxes } from '../boxes/box-texts.ts'
import { fitToText } from '../boxes/fitted-box.ts'
import { type DocxSource, type Frame, isDecoration, type Story } from '../docx-source.ts'
import { isWatermark } from '../sections/watermark.ts'
import type { OpenParagraph } from '../text/open-paragraph.ts'
import type { ParagraphContent } from '../text/paragraph-content.ts'
import type { RunFormat } from '../text/run-format.ts'
import type { TextWriter } from '../text/text-writer.ts'

/** the least that drawing a text box costs */
const costOfBox = layoutCosts.box + layoutCosts.line

const noMarks: readonly MarkJson[] = []

/** Reads the drawings among the runs of a paragraph, with the text boxes in them. */
export class DrawingReader {
  readonly #source: DocxSource
  readonly #story: Story
  readonly #frame: Frame
  readonly #surroundings: () => DrawingSurroundings
  readonly #content: ParagraphContent
  readonly #texts: TextWriter

  constructor(paragraph: OpenParagraph, texts: TextWriter) {
    this.#source = paragraph.source
    this.#story = paragraph.story
    this.#frame = paragraph.frame
    this.#surroundings = paragraph.surroundings
    this.#content = paragraph.content
    this.#texts = texts
  }

  read(element: XmlElement, format: RunFormat): void {
    if (isWatermark(element)) return
    const { paragraphs, boxes } = this.#source
    const { standIns } = boxes
    const drawings = attempt('A drawing', () => this.#readWhatFits(element))
    if (!drawings) {
      for (const text of boxTexts(element)) this.#content.textsBelow.push(text)
      return
    }
    // Reading the texts of the boxes has counted those in other letters than their author saw.
    const hasStandIn = boxes.standIns > standIns
    const hasGrid = this.#frame.grid?.lines !== undefined
    const { usual } = paragraphs
    for (const stored of drawings) {
      const own = this.#story.linkedBoxes?.fill(stored, element, usual, boxes.lists) ?? stored
      const nodes = nodesOf(own)
      for (const node of nodes) giveLists(node, boxes.lists)
      const look = { usual: withListsOf(nodes, usual), hasStandIn, hasGrid }
      const drawing = fitToText(own, element, look)
      if (own === stored) this.#story.linkedBoxes?.keepOpen(drawing, element)
      this.#place(drawing, format)
    }
  }

  /** Undefined for text boxes that the page has no room for. Those in another box go with it. */
  #readWhatFits(element: XmlElement): PlacedDrawing[] | undefined {
    const { boxes } = this.#source
    const surroundings = this.#surroundings()
    const { paint } = surroundings
    const count = boxes.depth > 0 || isDecoration(this.#story) ? 0 : countBoxes(element)
    if (count > 0 && !paint.hasRoomFor(count * costOfBox)) return undefined
    const { refusals } = paint
    const drawings = readDrawing(element, surroundings)
    return count > 0 && paint.refusals > refusals ? undefined : drawings
  }

  #place(drawing: PlacedDrawing, format: RunFormat): void {
    const link = this.#texts.openLink ?? this.#source.links.to({ address: drawing.link })
    if (link) for (const node of nodesOf(drawing)) node.marks = [link]
    const { anchor } = drawing
    if (anchor) {
      this.#content.addAside({ ...drawing, anchor })
      return
    }
    const { raise } = format
    // Without letters, the run alone says in which direction it goes.
    const order = this.#source.orders?.of('', format)
    const runsLeft = order ? order.runsLeft : this.#content.runsLeft
    for (const node of nodesInLine(drawing, this.#frame.width, runsLeft)) {
      const placed = raise ? raised(node, raise) : node
      const { marks = noMarks } = placed
      const all = order ? withOrder(marks, order, this.#content.runsLeft) : marks
      this.#content.addNode(all === marks ? placed : { ...placed, marks: all })
    }
  }
}

/** `px` above its line, or below it. Charts always stand on theirs. */
function raised(node: NodeJson, px: number): NodeJson {
  const config = configOf(node)
  if (!config || node.type === 'chart') return node
  const paddingBottom = round(Number(config.paddingBottom ?? 0) + px)
  return { ...node, attrs: { ...node.attrs, config: { ...config, paddingBottom } } }
}
