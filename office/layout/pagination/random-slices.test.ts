/*
 * Checks that progressive drawing paginates like drawing at once: the same blocks go through two
 * views, one flushed whole and one flushed in slices, and the page texts of both must be equal.
 * Most layouts come from a seeded draw that mixes paragraphs, tables, footnotes, page breaks,
 * drawings, paper sizes and noted page starts; the others are built by hand for one situation.
 * Block builders and the slice threshold take their numbers from the same generator in turn, so an
 * added, removed or reordered draw changes the layouts that the listed seeds stand for.
 */
import { expect, it } from 'vitest'
import { createRemainderDraw, type Draw } from '#common/testing/seeded-draw.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson, loadDocument } from '#office/schema/testing/document-of.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { pagePlugins, paragraph, table, textsOf } from './testing/paginated-view.ts'

/**
 * Lines are numbered, so a line that is lost, doubled or on another page shows up in the compared
 * texts. A count of 0 gives an empty text.
 */
const lines = (text: string, count: number) =>
  Array.from({ length: count }, (_, index) => `${text}.${index};`).join('\n')

/** With notes of pages that begin there or thereabouts, as they are in texts that were changed since. */
function blocksOf(id: string, random: Draw): NodeJson[] {
  const text = lines(id, 1 + random(12))
  // The first factor is often 0, which puts the noted page start at the very top of the block
  // instead of within it.
  const pageStarts = random(5) === 0 ? [random(2) * random(text.length)] : undefined
  const attrs = { paddingBottom: random(3) * 20, pageStarts, keepWithNext: random(6) === 0 }
  const kind = random(20)
  if (kind === 0) return [{ type: 'page_break' }]
  if (kind < 3) return [paragraph('')]
  if (kind < 5) {
    const rows = Array.from({ length: 1 + random(30) }, (_, row) => [id, `r${row}`])
    return [table(rows, 10 + random(40))]
  }
  if (kind > 7) return [paragraph(text, attrs)]
  const footnotes = [{ at: random(text.length), id }]
  // The inner draw picks the range: most footnotes stay within a few lines, while a 0 allows about
  // sixty, enough to go on on later pages.
  const length = 1 + random(random(4) ? 5 : 60)
  return [
    paragraph(text, { ...attrs, footnotes }),
    paragraph(lines(`n${id}`, length), { footnote: id }),
  ]
}

/** Over the text, or over its page, beside it or across */
function drawingOf(random: Draw): NodeJson {
  const alignment = random(2) ? 'over-page' : 'over'
  const isAcross = random(2) === 0
  const [left, top, height] = [random(400), random(700) + 100, 40 + random(250)]
  const place = alignment === 'over' ? top % 100 : top
  // An obstacle across reaches far past both edges of any paper used here, so no text fits beside
  // it; the other kind blocks just the 200 px of the shape.
  const sides = isAcross ? { left: -10_000, right: 10_000 } : { left, right: left + 200 }
  const obstacle = { ...sides, top: place, bottom: place + height }
  const config = { type: 'rect', alignment, left, top: place, width: 200, height, obstacle }
  return {
    type: 'shape',
    attrs: { config },
    content: [{ type: 'text_box', content: [paragraph()] }],
  }
}

/** With notes where pages of about that height end, and drawings in some paragraphs */
function blocksAroundDrawings(random: Draw): NodeJson[] {
  let height = 0
  return Array.from({ length: 60 }, (_, index) => {
    const id = String(index)
    const text = lines(id, random(4) && 1 + random(60)).replaceAll('\n', ' ')
    const drawings = random(6) ? [] : [drawingOf(random)]
    // A rough guess of the height: 20 px for each 80 characters, and 150 px for a drawing. The
    // added 1 gives an empty paragraph a line, too.
    const own = 20 * Math.ceil((text.length + 1) / 80) + drawings.length * 150
    height += own
    const isNoted = height > 930 && text
    // The part of the paragraph that still fits above 930 px. With 900 px filled and 100 px of its
    // own, height is 1000 and the share 1 - 70 / 100 = 0.3, so the page start is noted at 30% of
    // the text and the next page begins with 70 px.
    const share = Math.max(0, 1 - (height - 930) / own)
    const pageStarts = isNoted ? [random(2) && Math.floor(text.length * share)] : undefined
    if (height > 930) height = own * (1 - share)
    const attrs = { pageStarts, paddingBottom: random(3) * 8, keepWithNext: random(9) === 0 }
    const { content = [], ...rest } = paragraph(text, attrs)
    return { ...rest, content: [...drawings, ...content] }
  })
}

/** The text of each page, drawn at once and in slices */
function pagesOf(
  blocks: readonly NodeJson[],
  random: Draw,
  sections?: readonly object[],
): [whole: string[], sliced: string[]] {
  const plain = documentJson(blocks)
  const json = {
    ...plain,
    content: plain.content!.map(part =>
      part.type === 'page_decorate' ? { ...part, attrs: { ...part.attrs, sections } } : part,
    ),
  }
  // Each view loads a document of its own, because nodes hold on to the elements drawn for them.
  const whole = openView({ doc: loadDocument(json), plugins: pagePlugins })
  whole.flush()
  const value = 10 + random(400)
  const plugins = pagePlugins.map(spec =>
    spec.getName() === 'draw'
      ? spec.config({ progressiveStopThreshold: { preset: 'size', value } })
      : spec,
  )
  const view = openView({ doc: loadDocument(json), plugins })
  view.ensureOperation().progressiveFlush = true
  // One call may draw just a slice, so this goes on until no operation is left and no flush is
  // under way.
  while (view.hasOperation() || view.isFlushing()) view.flushProgressive()
  return [textsOf(whole), textsOf(view)]
}

it.each([8, 11, 45, 46, 65, 70, 81, 207, 408, 806])(
  'has the pages of a text that is drawn at once when it comes in slices (%i)',
  seed => {
    const random = createRemainderDraw(seed * 7919 + 1)
    const ids = Array.from({ length: 60 }, (_, index) => String(index))
    const [whole, sliced] = pagesOf(
      ids.flatMap(id => blocksOf(id, random)),
      random,
    )
    expect(sliced).toEqual(whole)
  },
)

it.each([4, 5, 21, 62, 84, 91, 112, 5068])('has them around drawings, too (%i)', seed => {
  const random = createRemainderDraw(seed * 7919 + 1)
  const [whole, sliced] = pagesOf(blocksAroundDrawings(random), random)
  expect(sliced).toEqual(whole)
})

it.each([3, 14, 15, 92, 65])('has them on papers of several sizes, too (%i)', seed => {
  const random = createRemainderDraw(seed * 7919 + 1)
  const sections: object[] = [{ block: 0 }]
  const blocks = Array.from({ length: 50 }, (_, index) => blocksOf(String(index), random))
  const all = blocks.flatMap((own, index) =>
    index % 9 === 8 ? [...own, { type: 'page_break' }] : own,
  )
  let block = 0
  for (const [index, own] of blocks.entries()) {
    // Sections name their first block by its index among all blocks, so footnote paragraphs and
    // the page break count. If nine groups have 11 blocks, the break is block 11 and the next
    // section begins at 12.
    block += own.length + (index % 9 === 8 ? 1 : 0)
    const paper = random(3) ? { width: 600 + random(600), height: 300 + random(900) } : undefined
    if (index % 9 === 8) sections.push({ block, paper })
  }
  const [whole, sliced] = pagesOf(all, random, sections)
  expect(sliced).toEqual(whole)
})

it('goes on beside the first pages of a footnote that is drawn before the text', () => {
  // Each line takes five characters with its break, so offset 20 is the start of the fifth line.
  const referring = paragraph(lines('a', 5), { footnotes: [{ at: 20, id: 'n' }] })
  const blocks = [referring, paragraph(lines('n', 60), { footnote: 'n' }), paragraph('end')]
  const low = { width: 800, height: 526 }
  const [whole, sliced] = pagesOf(blocks, () => 296, [{ block: 0, paper: low }])
  // Equality alone would also hold if both views spread the blocks in some other way, so this pins
  // the layout that the case is about.
  expect(whole[1]).toBe('end')
  expect(sliced).toEqual(whole)
})

it('has footnotes go on on pages as large as the next section’s', () => {
  const referring = paragraph(lines('a', 2), { footnotes: [{ at: 8, id: 'n' }] })
  const note = paragraph(lines('n', 47), { footnote: 'n' })
  const sections = [
    { block: 0, paper: { width: 741, height: 367 } },
    { block: 3, paper: { width: 957, height: 584 } },
  ]
  const blocks = [referring, note, { type: 'page_break' }, paragraph()]
  const [whole, sliced] = pagesOf(blocks, () => 231, sections)
  expect(sliced).toEqual(whole)
})

const note = (id: string, count: number) => paragraph(lines(id, count), { footnote: id })

/** The last of so many lines refers to the footnote. */
const refersIn = (count: number, id: string) => [{ at: lines('a', count - 1).length + 1, id }]

it.each<[string, readonly NodeJson[], readonly NodeJson[]]>([
  [
    'has room for all of it',
    [
      paragraph(lines('a', 30), { linesTogether: 2, footnotes: refersIn(27, 'm') }),
      paragraph('b', { footnotes: [{ at: 0, id: 'n' }] }),
    ],
    [paragraph(lines('', 42)), note('m', 3), note('n', 15)],
  ],
  [
    'ends above the line that refers to one',
    [
      paragraph(lines('a', 46), { linesTogether: 2, footnotes: refersIn(45, 'm') }),
      paragraph(lines('b', 60)),
    ],
    [paragraph(''), note('m', 3)],
  ],
])(
  'cuts a table row as if its footnotes were drawn with it, where the page %s',
  (_, texts, [above, ...notes]) => {
    const cells = texts.map(text => ({ type: 'table_cell', content: [text] }))
    // The helper takes strings for cells, so its table lends only what surrounds the content,
    // which is replaced by one row with a cell for each given paragraph.
    const row = { ...table([['', '']], 0), content: [{ type: 'table_row', content: cells }] }
    const [whole, sliced] = pagesOf([above!, row, ...notes], () => 50)
    expect(sliced).toEqual(whole)
  },
)
