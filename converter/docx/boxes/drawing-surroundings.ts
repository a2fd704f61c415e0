import type { NodeJson } from '../../document-json.ts'
import type { DrawingSurroundings, TextLook } from '../../drawing/placed-drawing.ts'
import { scaleText } from '../../fitting/scale-text.ts'
import { sizeMark } from '../../fonts/size-mark.ts'
import { headingLevelOf } from '../../node-attrs.ts'
import { belongsToText } from '../../own-attributes.ts'
import type { XmlElement } from '../../xml/xml-element.ts'
import type { DocxSource, Frame, Story } from '../docx-source.ts'
import { FieldStack } from '../fields/field-stack.ts'
import { ListMap } from '../numbering/list-map.ts'
import { deepestTable } from '../text-limits.ts'

/** Reads all that a story consists of. */
export type StoryBlocks = (story: Story, content: XmlElement, frame: Frame) => NodeJson[]

/** What the drawings in a frame take from the text around them. `cell` is the style of the table cell whose text they are. */
export function surroundingsIn(
  { ground, grid }: Frame,
  source: DocxSource,
  story: Story,
  readBlocks: StoryBlocks,
  cell?: Frame['cell'],
): DrawingSurroundings {
  const { package: file, images, theme, page, pages, shapeTypes, boxes } = source
  const readTextBox = (content: XmlElement, room: number, look: TextLook) => {
    if (boxes.depth >= deepestTable) return []
    const { scale = 1 } = look
    const width = room / scale
    const own = { ground: look.ground, textColor: look.color }
    const frame: Frame = { width, depth: 1, isBody: false, isBox: true, cell, grid, ...own }
    const blocks = readBox(content, frame, source, story, readBlocks)
    if (scale === 1) return blocks
    const usual = { ...source.paragraphs.usual, lists: Object.fromEntries(boxes.lists) }
    return [...scaleText(blocks, scale, usual)]
  }
  return {
    package: file,
    relationships: story.relationships,
    images,
    theme,
    page,
    shapeTypes,
    isInBox: boxes.depth > 0,
    ground,
    // Asked for when something is drawn, as each page has a budget of its own.
    get paint() {
      return pages.budget
    },
    readTextBox,
    readDrawnText: (content, width, look) =>
      readTextBox(content, width, look).map(block => withBase(block, source)),
  }
}

/** A box has lists and fields of its own. */
function readBox(
  content: XmlElement,
  frame: Frame,
  { boxes }: DocxSource,
  around: Story,
  readBlocks: StoryBlocks,
): NodeJson[] {
  const lists = new ListMap(`box${++boxes.count}-`)
  const counter = content.attributes[belongsToText] ? around.counter : boxes.counter
  const story = { ...around, lists, counter, fields: new FieldStack() }
  boxes.depth++
  try {
    const nodes = readBlocks(story, content, frame)
    for (const [id, list] of lists.json) boxes.lists.set(id, list)
    return nodes
  } finally {
    // A drawing that can't be read is left out, and those after it are read on.
    boxes.depth--
  }
}

/** Text that is drawn as a picture doesn't get the document's usual font and spaces, so it says them itself. */
function withBase(block: NodeJson, { paragraphs }: DocxSource): NodeJson {
  const { font, lineBox, before, after } = paragraphs.baseFor(headingLevelOf(block))
  const base = [sizeMark(font.size), font.family]
  const content = block.content?.map(node => {
    const { marks = [] } = node
    const missing = base.filter(usual => !marks.some(({ _ }) => _ === usual._))
    return { ...node, marks: [...missing, ...marks] }
  })
  const attrs = {
    ...(block.attrs?.lineHeight === undefined && { lineBox }),
    paddingTop: before,
    paddingBottom: after,
    ...block.attrs,
  }
  return { ...block, attrs, content }
}
