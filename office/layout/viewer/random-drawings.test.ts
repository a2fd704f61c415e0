/*
 * Lays out random documents and measures them in the browser: no words may lie under a drawing,
 * and a document shown first by its top must end up just like one shown whole. Blocks are made as
 * JSON, read into nodes, opened in a view, and then reduced to rounded rectangles that can be
 * compared. All random choices of a test come from one seeded draw, so adding, removing or
 * reordering calls of it changes the documents that the seeds stand for.
 */
import { expect, it } from 'vitest'
import { createRemainderDraw, type Draw } from '#common/testing/seeded-draw.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import type { KnownDocument } from './doc-engine.ts'
import { readDocument } from './document-entry.ts'
import { openText } from './testing/open-text.ts'

/**
 * A wide drawing starts at the left edge and is 600 px wide. The top may be negative, so a drawing
 * can reach above its own paragraph.
 */
function drawing(random: Draw): NodeJson {
  const isWide = random(6) === 0
  const [left, top] = [isWide ? 0 : random(400), random(200) - 100]
  const [width, height] = [isWide ? 600 : 60 + random(250), 40 + random(200)]
  // The same box given by its edges: left 50 and width 100 make right 150.
  const obstacle = { left, top, right: left + width, bottom: top + height }
  const config = { type: 'rect', alignment: 'over', left, top, width, height, obstacle }
  const text_box = { type: 'text_box', content: [{ type: 'paragraph' }] }
  return { type: 'shape', attrs: { config }, content: [text_box] }
}

function block(random: Draw): NodeJson {
  const text = 'word '.repeat(random(90)).trim()
  const content = text ? [{ type: 'text', text }] : []
  const attrs = {
    paddingTop: 0,
    paddingBottom: random(20),
    keepWithNext: random(4) === 0,
    linesTogether: 1 + random(3),
  }
  const paragraph = { type: 'paragraph', attrs }
  if (random(12) > 0) {
    return { ...paragraph, content: [...(random(4) ? [] : [drawing(random)]), ...content] }
  }
  const cell = { type: 'table_cell', content: [{ ...paragraph, content }] }
  const headings = random(3)
  // Draws of 0, 1 and 2 give 1, 21 or 41 rows, so some tables go over several pages. With a single
  // row and two headings, that row is simply a heading.
  const rows = Array.from({ length: 1 + random(3) * 20 }, (_, index) => ({
    type: 'table_row',
    attrs: { is_heading: index < headings, keep_together: random(3) === 0 },
    content: [cell],
  }))
  return { type: 'table', attrs: { colgroup: [{ width: 100 + random(500) }] }, content: rows }
}

/**
 * Reading goes in steps that could be spread over time. Here they run straight through, and the
 * root comes as the value of the last one.
 */
function read(json: NodeJson, top?: KnownDocument): RootNode {
  const steps = readDocument(json, top)
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value as RootNode
}

async function open(doc: RootNode) {
  const view = openText({ doc })
  await view.nextTick()
  return view
}

/** Of the words and of the drawings, px from the corner of all pages. */
function placesOf(content: Element) {
  const corner = content.getBoundingClientRect()
  const place = ({ left, top, right, bottom }: DOMRect) =>
    [left - corner.left, top - corner.top, right - corner.left, bottom - corner.top].map(Math.round)
  const lines = [...content.querySelectorAll('.orli-o-doc-pm-line-content')]
  const range = document.createRange()
  const words = lines
    .filter(line => line.textContent?.startsWith('word'))
    .map(line => {
      // The range encloses the words themselves, as the element of a line may be wider than they
      // are.
      range.selectNodeContents(line)
      return place(range.getBoundingClientRect())
    })
  const drawings = [...content.querySelectorAll('.orli-o-doc-pm-line-over .orli-o-doc-pm-drawing')]
  return { words, drawings: drawings.map(drawn => place(drawn.getBoundingClientRect())) }
}

/** By more than outlines and rounding. */
function overlap(one: readonly number[], other: readonly number[]): boolean {
  // Boxes with right edge 100 and left edge 95 only touch, as 100 is not above 103. With a left
  // edge of 90 they overlap, if their heights do too.
  const [left = 0, top = 0, right = 0, bottom = 0] = one
  const [otherLeft = 0, otherTop = 0, otherRight = 0, otherBottom = 0] = other
  return (
    left < otherRight - 8 && right > otherLeft + 8 && top < otherBottom - 8 && bottom > otherTop + 8
  )
}

it.each([2, 3, 4, 5, 6, 7, 8, 10, 48])(
  'has no word under a drawing, whether a text comes whole or its top first (%i)',
  async seed => {
    const random = createRemainderDraw(seed * 7919 + 1)
    const blocks = Array.from({ length: 30 }, () => block(random))
    const whole = documentJson(blocks)
    const { words, drawings } = placesOf((await open(read(whole))).content)
    // Without any drawings, the next check would pass and prove nothing.
    expect(drawings.length).toBeGreaterThan(2)
    expect(words.filter(word => drawings.some(drawn => overlap(word, drawn)))).toEqual([])

    const json = documentJson(blocks.slice(0, 2 + random(25)))
    const node = read(json)
    const grown = await open(node)
    // The JSON and node of the top go along, so that reading can take over what is unchanged. The
    // view then has to reach the same pixels by an update as by a fresh layout.
    grown.setState(read(whole, { json, node }))
    await grown.nextTick()
    expect(placesOf(grown.content)).toEqual({ words, drawings })
  },
)
