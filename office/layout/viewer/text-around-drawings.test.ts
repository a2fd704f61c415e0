/*
 * Builds small documents, lays them out in the browser and measures in px how text, tables and
 * pages give way to drawings. `paragraph`, `drawing` and `table` make the node JSON, and `open` or
 * `openFromWord` wraps it in a document, waits until it is drawn and returns the page elements.
 * `linesOf` and `drawingsOf` measure those from one common origin, the corner of the page's text,
 * which lets `linesUnder` compare the two. The numbers in the tests rest on a text area about 600
 * px wide and 931 px high, which is 1123 less twice 96.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { documentJson } from '#office/schema/testing/document-of.ts'
import { openText } from './testing/open-text.ts'

/**
 * Far beyond both edges of a page. An obstacle from -10000 to 10000 leaves no text beside its
 * drawing, wherever the drawing stands and however wide the column is.
 */
const wayOut = 10_000
const spaces = { paddingTop: 0, paddingBottom: 0 }
const words = (count: number): NodeJson => ({ type: 'text', text: 'word '.repeat(count).trim() })
const paragraph = (...content: NodeJson[]): NodeJson => ({
  type: 'paragraph',
  attrs: spaces,
  content,
})

/** A shape over the text, which keeps out of all of it, or of a wider area. */
function drawing(left: number, top: number, size: number, area: object = {}): NodeJson {
  // `area` comes last, so it replaces single edges and leaves the others at the drawing's own.
  // `drawing(0, 0, 500, { left: -wayOut, right: wayOut })` is 500 px wide, but keeps text out from
  // -10000 to 10000 between 0 and 500 px down.
  const obstacle = { left, top, right: left + size, bottom: top + size, ...area }
  const place = { alignment: 'over', left, top, width: size, height: size, obstacle }
  const padding = { paddingLeft: 0, paddingTop: 0, paddingRight: 0, paddingBottom: 0 }
  const text_box = { type: 'text_box', content: [{ type: 'paragraph' }] }
  return {
    type: 'shape',
    attrs: { config: { type: 'rect', ...place, ...padding } },
    content: [text_box],
  }
}

/** with one cell */
const table = (width: number, ...content: NodeJson[]): NodeJson => ({
  type: 'table',
  attrs: { colgroup: [{ width }] },
  content: [{ type: 'table_row', content: [{ type: 'table_cell', content }] }],
})

const open = (...body: readonly NodeJson[]) => openDocument(documentJson(body))

/** Pages that end by themselves leave out the space between two paragraphs there. */
const openFromWord = (...body: readonly NodeJson[]) => openWith({ spaceEndsWithPage: true }, body)

/**
 * The attributes go to the `edit_area` part and take the place of all that it had. Other parts,
 * such as the headers and footers, stay as `documentJson` made them.
 */
function openWith(attrs: NodeJson['attrs'], body: readonly NodeJson[]) {
  const json = documentJson(body)
  const content = json.content!.map(part => (part.type === 'edit_area' ? { ...part, attrs } : part))
  return openDocument({ ...json, content })
}

/**
 * The pages can be measured only after the tick, when the content has been drawn. They come in
 * document order, so the index in the result is the number of the page, from 0.
 */
async function openDocument(doc: NodeJson) {
  const view = openText({ doc })
  await view.nextTick()
  return [...view.content.querySelectorAll<HTMLElement>('.orli-o-doc-pm-page')]
}

/** Where the lines with text begin and end, in px from the corner of the page's text, which is 96 px in. */
function linesOf(page: HTMLElement | undefined) {
  const corner = page!.getBoundingClientRect()
  // Lines without words drop out here, so indices in the tests count lines with text alone. The
  // text inside a drawing isn't counted either. Where a line is split by a drawing, both of its
  // parts are entries of their own.
  return [...page!.querySelectorAll('.orli-o-doc-pm-line-content')]
    .filter(line => line.textContent?.startsWith('word') && !line.closest('.orli-o-doc-pm-drawing'))
    .map(line => {
      // A range gives the bounds of the words themselves. The line's element could be wider than
      // they are, which would hide where centred or shifted text begins.
      const range = document.createRange()
      range.selectNodeContents(line)
      const { left, right, top, bottom } = range.getBoundingClientRect()
      return {
        left: left - corner.left - 96,
        right: right - corner.left - 96,
        top: top - corner.top - 96,
        bottom: bottom - corner.top - 96,
      }
    })
}

function drawingsOf(page: HTMLElement | undefined) {
  const corner = page!.getBoundingClientRect()
  return [...page!.querySelectorAll('.orli-o-doc-pm-line-over .orli-o-doc-pm-drawing')].map(
    drawn => {
      const { left, right, top, bottom } = drawn.getBoundingClientRect()
      // The same origin as in `linesOf`; with another one, `linesUnder` would compare places that
      // don't belong together.
      const [x, y] = [corner.left + 96, corner.top + 96]
      return { left: left - x, right: right - x, top: top - y, bottom: bottom - y }
    },
  )
}

/** Those that a drawing covers; some px are the drawing's outline and rounding. */
function linesUnder(page: HTMLElement | undefined) {
  // Two rectangles overlap if each begins before the other ends, in both directions. Beside a
  // drawing from 0 to 200, a line that begins at 200 is clear, as 200 < 196 fails, while one that
  // begins at 190 counts as covered if their heights meet, too.
  return linesOf(page).filter(line =>
    drawingsOf(page).some(
      drawn =>
        line.left < drawn.right - 4 &&
        line.right > drawn.left + 4 &&
        line.top < drawn.bottom - 4 &&
        line.bottom > drawn.top + 4,
    ),
  )
}

it('has the lines of all paragraphs beside a drawing, and below it over the whole width', async () => {
  const [page] = await open(paragraph(drawing(0, 0, 200), words(40)), paragraph(words(300)))
  const lines = linesOf(page)
  // A line that begins between 195 and 200 is in neither group, as rounding could put it on either
  // side of the drawing's end.
  const beside = lines.filter(({ top }) => top < 195)
  const below = lines.filter(({ top }) => top >= 200)
  expect(beside.length).toBeGreaterThan(5)
  expect(Math.min(...beside.map(({ left }) => left))).toBeCloseTo(200, 0)
  expect(below.length).toBeGreaterThan(5)
  expect(Math.max(...below.map(({ left }) => left))).toBeCloseTo(0, 0)
})

it('has a drawing that ends too low in one column in the next, with its text', async () => {
  const columns = [0, 300].map(left => ({ left, width: 280 }))
  const columnSections = [{ block: 1, end: 3, left: 0, columns }]
  // With a line and 800 px of space before it, a drawing 250 px high would end beyond 1050, but
  // the page's text ends at 931. So it has to go to the column that begins at 300.
  const above = { ...paragraph(), attrs: { paddingBottom: 800 } }
  const figure = paragraph(drawing(0, 0, 250, { left: -wayOut, right: wayOut }), words(1))
  const narrow = { ...figure, attrs: { ...spaces, indentRight: 320 } }
  const [page] = await openWith({ columnSections }, [paragraph(words(1)), above, narrow])
  expect(drawingsOf(page)[0]!.left).toBeGreaterThan(290)
  // The paragraph with the large space has no words, so index 1 is the line that belongs to the
  // drawing.
  expect(linesOf(page)[1]!.left).toBeCloseTo(300, 0)
})

it('has text beside a drawing on a page with footnotes, too', async () => {
  const attrs = { ...spaces, footnotes: [{ at: 1, id: '1' }] }
  const first = { ...paragraph(drawing(0, 0, 200), words(20)), attrs }
  // The note is a paragraph of the body that its `footnote` ties to the id in the first
  // paragraph's `footnotes`. It takes room from the same page that the drawing is on.
  const note = { ...paragraph(words(80)), attrs: { footnote: '1' } }
  const [page] = await open(first, note, paragraph(words(200)))
  expect(linesUnder(page)).toEqual([])
})

it('has text on both sides of a drawing in the middle', async () => {
  const [page] = await open(paragraph(drawing(250, 0, 100), words(100)))
  // The drawing covers 250 to 350. The first two entries are the parts of one line to its left and
  // right, at the same height, and the third one begins the next line.
  const [first, second, third] = linesOf(page)
  expect(first!.right).toBeLessThanOrEqual(250)
  expect(second!.left).toBeCloseTo(350, 0)
  expect(second!.top).toBeCloseTo(first!.top, 0)
  expect(third!.top).toBeGreaterThan(first!.top + 5)
})

// The first drawing covers 50 to 550 and leaves strips of about 50 px, too narrow for text. The
// second one would leave about 100 px on its right, but its obstacle closes them.
it.each([
  ['there is too little room beside it', drawing(50, 0, 500)],
  ['it allows none there', drawing(0, 0, 500, { left: -wayOut, right: wayOut })],
])('has the text below a drawing if %s', async (_case, node) => {
  const [page] = await open(paragraph(node, words(5)))
  expect(linesOf(page)[0]!.top).toBeGreaterThanOrEqual(499)
})

it('has a title between two logos, in the middle', async () => {
  const title = { ...paragraph(drawing(0, 0, 100), drawing(500, 0, 100), words(2)) }
  const [page] = await open({ ...title, attrs: { ...spaces, textAlign: 'center' } })
  const [line] = linesOf(page)
  expect(line!.top).toBeLessThan(10)
  // Between the logos, 100 to 500 is free, with its middle at 300. A precision of -1 lets
  // `toBeCloseTo` accept less than 5 px of difference, while 0 accepts less than half a px.
  expect((line!.left + line!.right) / 2).toBeCloseTo(300, -1)
})

it.each([
  ['empty lines', []],
  ['lines of spaces', [{ type: 'text', text: '  ' }]],
  ['lines of tabs', [{ type: 'tab' }]],
])('has %s beside drawings, and what follows right below', async (_case, content) => {
  // The two drawings leave gaps of about 5 px. The six paragraphs without words have to stay
  // beside them all the same: if they went below, the words would begin several lines under 295.
  const pair = paragraph(drawing(0, 0, 295), drawing(300, 0, 295), ...content)
  const [page] = await open(pair, ...Array(5).fill(paragraph(...content)), paragraph(words(2)))
  expect(linesOf(page)[0]!.top).toBeCloseTo(295, -1)
})

it('moves the text above for a drawing that reaches up to it', async () => {
  // The drawing reaches from 40 px above its paragraph to 20 px below its top, and so over both
  // lines before it. These were placed before the drawing was known and have to be laid out again,
  // which puts all three lines at 60.
  const raised = paragraph(drawing(0, -40, 60), words(3))
  const [page] = await open(paragraph(words(3)), paragraph(words(3)), raised)
  expect(linesOf(page).map(({ left }) => Math.round(left))).toEqual([60, 60, 60])
})

it('leaves a drawing where the text above made room for it', async () => {
  const raised = paragraph(drawing(300, -100, 100), words(3))
  const [page] = await open(paragraph(words(200)), raised)
  const own = linesOf(page).at(-1)!
  const [bounds] = drawingsOf(page)
  // The drawing begins 100 px above its paragraph. Making room for it lengthens the text above and
  // pushes that paragraph down. If the drawing followed, the distance would still be 100 and the
  // text would have to make room once more, so it stays and the distance grows.
  expect(own.top - bounds!.top).toBeGreaterThan(120)
  expect(linesUnder(page)).toEqual([])
})

it('moves a drawing down with its paragraph, below those of others', async () => {
  const wide = paragraph(drawing(0, 21, 100, { left: -wayOut, right: wayOut }), words(2))
  const [page] = await open(wide, wide, wide)
  const tops = drawingsOf(page).map(({ top }) => top)
  // A line of about 20 px and a drawing from 21 to 121 that lets no text beside it make steps of
  // about 120 px. The next drawing has to begin below the one before.
  expect(tops[1]! - tops[0]!).toBeCloseTo(120, -1)
  expect(tops[2]! - tops[1]!).toBeCloseTo(120, -1)
})

it('leaves drawings at their places that may overlap others', async () => {
  const { type, attrs, content } = drawing(50, 20, 100)
  // Across, the drawings share 50 to 100. With `mayOverlap`, the second one is lower by just its
  // paragraph's line; without it, it would have to clear the 100 px of the first.
  const config = { ...(attrs!.config as object), mayOverlap: true }
  const other = { type, attrs: { config }, content: content! }
  const [page] = await open(paragraph(drawing(0, 20, 100), words(2)), paragraph(other, words(2)))
  const [first, second] = drawingsOf(page).map(({ top }) => top)
  expect(second! - first!).toBeLessThan(30)
  expect(linesUnder(page)).toEqual([])
})

it('leaves drawings at their places that reach into each other only where text may stand, too', async () => {
  // The drawings are 100 px high and overlap, but their obstacles are strips of 20 px that don't
  // meet. Hence the second one is about a line lower, and not 100 px.
  const initial = paragraph(drawing(0, -20, 100, { top: 0, bottom: 20 }), words(2))
  const [page] = await open(paragraph(words(2)), initial, initial)
  const [first, second] = drawingsOf(page).map(({ top }) => top)
  expect(second! - first!).toBeLessThan(40)
})

it('has a drawing beside one that moves the text of its own paragraph down', async () => {
  const noText = { left: -wayOut, right: wayOut }
  const first = paragraph(drawing(0, 40, 100, noText), words(2))
  // Across, the drawings cover 0 to 100 and 200 to 300, so they fit side by side. The obstacle of
  // the first one forces the second paragraph's words down, but its drawing must not go down with
  // them.
  const [page] = await open(first, paragraph(drawing(200, 10, 100, noText), words(2)))
  const [one, other] = drawingsOf(page)
  expect(other!.top).toBeLessThan(one!.top + 20)
  expect(linesUnder(page)).toEqual([])
})

// In the first case, the drawing would begin near 830 and end near 1130, past 931. In the second,
// it could nearly fit, but its own line has no room after 900 px and a line, and a drawing goes
// where its text goes.
it.each([
  ['is too high for the page', 850, drawing(0, -40, 300)],
  ['belongs to text that the page has no room for', 900, drawing(0, -70, 90)],
])('makes no room for a drawing that %s', async (_case, paddingTop, node) => {
  const above = { ...paragraph(words(3)), attrs: { paddingTop, paddingBottom: 0 } }
  const pages = await open(above, paragraph(node, words(3)))
  expect(pages.map(page => drawingsOf(page).length)).toEqual([0, 1])
  // The line above stays at 0: it must not keep the indent for a drawing that ended up on the next
  // page.
  expect(linesOf(pages[0]).map(({ left }) => Math.round(left))).toEqual([0])
})

it('has what is left of a paragraph beside the drawings of the next page', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 850, paddingBottom: 0 } }
  // The long paragraph is split between the pages, and the drawing reaches 60 px up into its rest
  // on the second one. Only that rest has to be laid out again, while the lines on the first page
  // stay.
  const raised = paragraph(drawing(0, -60, 200), words(3))
  const pages = await open(above, paragraph(words(150)), raised)
  expect(linesOf(pages[0]).length).toBeGreaterThan(1)
  expect(linesOf(pages[1]).length).toBeGreaterThan(3)
  expect(pages.flatMap(linesUnder)).toEqual([])
})

it('keeps the order of the text that it moves for a drawing on a later page', async () => {
  // After 900 px and an empty line, this page is full, so all of the texts begin on the next one.
  const filled = { type: 'paragraph', attrs: { paddingTop: 900, paddingBottom: 0 } }
  const texts = [1, 2, 3].map(count => paragraph(words(count)))
  const raised = paragraph(drawing(0, -40, 60), words(4))
  const pages = await open(filled, ...texts, raised, paragraph(words(5)))
  // Paragraphs have 1 to 5 words, so the number of words in a line tells which one it is. Lines
  // without any give `undefined` and are dropped.
  const counts = [...pages[1]!.querySelectorAll('.orli-o-doc-pm-line-content')]
    .map(line => line.textContent!.match(/word/g)?.length)
    .filter(count => count !== undefined)
  expect(counts).toEqual([1, 2, 3, 4, 5])
})

it('takes a drawing that a page has no room for to the next one, with its text', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 850, paddingBottom: 0 } }
  // The drawing would end near 1070, so it leaves the page with its words. On the next one it is
  // high enough for both paragraphs to stand beside it, from 200 on.
  const pages = await open(above, paragraph(drawing(0, 0, 200), words(3)), paragraph(words(3)))
  expect(pages.map(page => linesOf(page).map(({ left }) => Math.round(left)))).toEqual([
    [],
    [200, 200],
  ])
})

it('raises a drawing that the page has no room for if most of it would stay empty', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 200, paddingBottom: 0 } }
  const high = drawing(400, 0, 900, { right: wayOut - 1 })
  const pages = await open(above, paragraph(high, words(3)), paragraph(words(3)))
  expect(pages).toHaveLength(1)
  // Places are counted from 96 px below the page's top, so the paper ends at its height less 96.
  // The drawing may use the lower margin, but not go past the paper.
  const paper = pages[0]!.offsetHeight - 96
  expect(Math.round(drawingsOf(pages[0])[0]!.bottom)).toBeCloseTo(paper, -1)
  expect(linesOf(pages[0]).map(({ left }) => Math.round(left))).toEqual([0, 0])
})

it('takes a group to the next page whole, though only its first drawing keeps the text out', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 750, paddingBottom: 0 } }
  const member = drawing(0, 250, 50)
  // `drawing` gives everything an obstacle, so the second member has to lose its own. The first
  // one's reaches down to 300, where the second one ends (250 + 50).
  delete (member.attrs!.config as { obstacle?: object }).obstacle
  const group = [drawing(0, 0, 50, { bottom: 300 }), member]
  // Alone, the first drawing would end near 820 and fit. The group ends near 1070, past 931, so
  // both drawings have to move.
  const pages = await open(above, paragraph(...group, words(1)))
  expect(pages.map(page => drawingsOf(page).length)).toEqual([0, 2])
})

it('leaves line breaks beside a drawing that has no room for text there', async () => {
  const ends = Array.from({ length: 5 }, () => ({ type: 'hard_break' }))
  // The obstacle leaves about 30 px on the right, too little for words but enough for line breaks.
  // If the five breaks went below the drawing, the words after them would begin well past 320.
  const wide = drawing(0, 0, 300, { left: 0, right: 570 })
  const [page] = await open(paragraph(wide, ...ends), paragraph(words(1)))
  expect(Math.round(linesOf(page)[0]!.top)).toBeLessThan(320)
})

it('takes a drawing to the next page that would lie on the footer, unless it is far below its text', async () => {
  // Both drawings would end near 900, above the usual end of the text at 931, but on a footer that
  // is higher than the 96 px margin. The first one is 800 px below its paragraph and stays; the
  // other begins at its own text and moves.
  const { content, ...doc } = documentJson([
    paragraph(words(1)),
    paragraph(drawing(300, 800, 80), words(1)),
    { type: 'paragraph', attrs: { paddingTop: 760, paddingBottom: 0 } },
    paragraph(drawing(0, 0, 80), words(1)),
  ])
  // 162 px high
  const lines = Array(7).fill({ type: 'paragraph' })
  const parts = content!.map(part =>
    part.type === 'page_decorate'
      ? {
          ...part,
          attrs: { 'place-show': true },
          content: part.content!.map(each =>
            each.type === 'footer' ? { ...each, content: lines } : each,
          ),
        }
      : part,
  )
  const pages = await openDocument({ ...doc, content: parts })
  expect(pages.map(page => drawingsOf(page).length)).toEqual([1, 1])
})

it('makes a cell as high as its drawings', async () => {
  const cell = (...content: NodeJson[]) => ({ type: 'table_cell', content })
  const row = { type: 'table_row', content: [cell(paragraph(drawing(0, 0, 150), words(3)))] }
  const table = { type: 'table', attrs: { colgroup: [{ width: 600 }] }, content: [row] }
  const [page] = await open(paragraph(), table, paragraph(words(3)))
  const [inside, below] = linesOf(page)
  expect(inside!.left).toBeGreaterThan(150)
  // The three words fit in one line beside the drawing. Without its 150 px, the row would be as
  // high as that line, and the text below would follow at once.
  expect(below!.top - inside!.top).toBeGreaterThan(140)
})

it('has what a cell has on the next page beside none of the drawings before', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 830, paddingBottom: 0 } }
  // The line that has no room any more would begin 10 px above its end.
  const cell = [paragraph(drawing(0, 0, 70), words(100)), paragraph(words(100))]
  const pages = await open(above, table(600, ...cell), paragraph(words(3)))
  const [beside, rest] = pages.map(page => linesOf(page).map(({ left }) => Math.round(left)))
  expect(beside!.length).toBeGreaterThan(1)
  expect(Math.min(...beside!)).toBeGreaterThan(50)
  expect(rest!.length).toBeGreaterThan(5)
  expect(Math.max(...rest!)).toBeLessThan(20)
  // The last line in the cell and the one after the table. Less than 40 px between them shows that
  // the row's rest isn't stretched for the drawing on the page before.
  const [inside, below] = linesOf(pages[1]).slice(-2)
  expect(below!.top - inside!.top).toBeLessThan(40)
})

it('moves a row to the next page when a drawing in it has no room', async () => {
  const above = { type: 'paragraph', attrs: { paddingTop: 800, paddingBottom: 0 } }
  // The drawing would end near 970. Its row isn't split: the second paragraph goes to the next
  // page with it.
  const row = table(600, paragraph(drawing(0, 0, 150), words(3)), paragraph(words(3)))
  const [page, next] = await open(above, row)
  expect(linesOf(page!).length).toBe(0)
  expect(linesOf(next!).length).toBe(2)
})

it('moves what is above in a cell for drawings that reach up to it, nested tables once', async () => {
  const raised = paragraph(drawing(0, -40, 60), words(3))
  const [page] = await open(
    table(
      600,
      paragraph(drawing(0, 0, 100), words(3)),
      table(300, paragraph(words(3))),
      paragraph(words(3)),
      paragraph(words(3)),
      raised,
      paragraph(words(3)),
      raised,
    ),
  )
  const lines = linesOf(page)
  // The nested table doesn't stand beside the first drawing, but below it, about 100 px further
  // down.
  const [first, nested] = lines
  expect(nested!.top - first!.top).toBeCloseTo(100, -1)
  // Compared with each other, as the cell's own padding shifts them all. Five equal places mean
  // that both raised drawings have moved the lines above them, and a line drawn twice would make
  // the list longer.
  const left = lines.slice(2).map(line => Math.round(line.left - lines[2]!.left))
  expect(left).toEqual([0, 0, 0, 0, 0])
})

it('keeps words whole where a long text has no room for letters', async () => {
  const cell = { type: 'table_cell', content: [paragraph(words(100))] }
  const row = { type: 'table_row', content: [cell, cell] }
  const colgroup = [{ width: 5 }, { width: 500 }]
  const [page] = await open({ type: 'table', attrs: { colgroup }, content: [row] })
  expect(linesOf(page).length).toBeLessThan(110)
})

it('leaves tables where they are that drawings further down reach up to, or beyond', async () => {
  const raised = paragraph(drawing(0, -40, 60), words(3))
  // The first drawing reaches 40 px up into the table. Unlike a paragraph, the table isn't laid
  // out again for it, so its line stays at the top of the page.
  const [page] = await open(table(300, paragraph(words(3))), raised, paragraph(words(200)), raised)
  expect(linesOf(page)[0]!.top).toBeLessThan(10)
})

it('has a heading between lines stand beside a drawing that its words keep clear of', async () => {
  const topAfter = async (wordsRight: number) => {
    const heading = table(600, paragraph(words(2)))
    // The words of the heading take 0 to `wordsRight`, though its table is 600 px wide. Up to 100
    // they keep clear of the drawing at 400 and the heading stays beside it; up to 500 they would
    // meet it, so the heading goes below 200.
    Object.assign(heading.attrs!, { wordsLeft: 0, wordsRight })
    const [page] = await open(paragraph(drawing(400, 0, 200), words(1)), heading)
    return linesOf(page)[1]!.top
  }
  expect(await topAfter(100)).toBeLessThan(60)
  expect(await topAfter(500)).toBeGreaterThan(190)
})

it('has tables stand over what belongs to a header, and text keep clear of it', async () => {
  const ofHeader = drawing(0, 50, 100)
  // An `order` of -1 puts the drawing behind the text. The table may then follow the first line
  // directly and lie over it, while the plain paragraph after that still begins beside its 100 px.
  Object.assign(ofHeader.attrs!.config as object, { order: -1 })
  const [page] = await open(
    paragraph(ofHeader, words(1)),
    table(300, paragraph(words(1))),
    paragraph(words(1)),
  )
  const [first, cell, below] = linesOf(page)
  expect(cell!.top - first!.bottom).toBeLessThan(20)
  expect(below!.left).toBeGreaterThan(95)
})

it.each([
  ['a table', table(300, paragraph(words(3)))],
  ['a text', paragraph(words(3))],
])('leaves %s above a drawing that keeps room above itself', async (_case, above) => {
  // The obstacle begins 10 px above the drawing and so reaches into the line before. That alone
  // must not move what is above, while the drawing's own words begin at 100.
  const noted = paragraph(drawing(0, 0, 100, { top: -10 }), words(3))
  const [page] = await open(above, noted)
  const [first, beside] = linesOf(page)
  expect(first!.top).toBeLessThan(10)
  expect(first!.left).toBeLessThan(10)
  expect(beside!.left).toBeCloseTo(100, 0)
})

it('keeps a nested table on its pages that begins below a drawing', async () => {
  const nested = table(300, ...Array(120).fill(paragraph(words(3))))
  const pages = await open(table(600, paragraph(drawing(0, 0, 200), words(3)), nested))
  const ends = pages.map(page => Math.max(...linesOf(page).map(({ bottom }) => bottom)))
  expect(ends).toHaveLength(3)
  // The end of the page's text, 931. A nested table that was split without regard to the 200 px it
  // begins further down would have lines below that.
  expect(Math.max(...ends)).toBeLessThan(1123 - 2 * 96)
})

it('comes closer together below a drawing alone, where all of it stood on the page for its author', async () => {
  // With the first two, these make 48 paragraphs of one line, so 931 px leave about 19 px for
  // each. `pageStarts` has the next paragraph begin a page, so all 48 have to fit on the one
  // before.
  const rows = Array.from({ length: 23 }, () => [paragraph(words(1)), paragraph()]).flat()
  const next = { ...paragraph(words(2)), attrs: { ...spaces, pageStarts: [0] } }
  const first = paragraph(drawing(0, 0, 60), words(1))
  const [page, last] = await openFromWord(first, paragraph(), ...rows, next)
  expect(linesOf(last)).toHaveLength(1)
  const lines = linesOf(page)
  expect(lines).toHaveLength(24)
  // Both distances span a line with words and an empty one, so they can be compared. The upper
  // one, beside the drawing, keeps its size, and the lower one is reduced.
  expect(lines[1]!.top - lines[0]!.top).toBeGreaterThan(lines[23]!.top - lines[22]!.top)
})

it('has a picture of the text below a drawing that it would lie under', async () => {
  const picture = { type: 'image', attrs: { width: '580px', height: '100px', file_type: 'image' } }
  const [page] = await open(
    paragraph(drawing(0, 40, 150), words(1)),
    paragraph(picture),
    paragraph(words(1)),
  )
  // The drawing ends at 190, and 150 + 580 px don't fit side by side. So the picture covers 190 to
  // 290, and the words after it begin no higher than that.
  expect(linesOf(page)[1]!.top).toBeGreaterThanOrEqual(290)
})

it('leaves a heading above its own drawing where they begin a page, which drops the space above them', async () => {
  const across = { left: -wayOut, right: wayOut }
  const heading = paragraph(drawing(0, 35, 400, across), words(1))
  const text = Array(46).fill(paragraph(words(1)))
  // At the top of a page, these 16 px are dropped. Line and drawing have to be placed with the
  // same top: if the line seemed to reach past 35, the obstacle would send it below the drawing,
  // to 435.
  const attrs = { ...spaces, paddingTop: 16 }
  const [, page] = await openFromWord(...text, { ...heading, attrs })
  expect(linesOf(page)[0]!.bottom).toBeLessThan(35)
  expect(drawingsOf(page)[0]!.top).toBeCloseTo(35, -1)
})

it('needs no page for the empty line of a drawing that ends below the text, right before a page break', async () => {
  const across = { left: -wayOut, right: wayOut }
  const pages = await openFromWord(
    ...Array(10).fill(paragraph(words(1))),
    paragraph(drawing(0, 0, 740, across)),
    { type: 'page_break' },
    paragraph(words(1)),
  )
  // The drawing leaves no room below it for its paragraph's empty line. If that line took a page
  // of its own before the break, the result would be [10, 0, 1].
  expect(pages.map(page => linesOf(page).length)).toEqual([10, 1])
})
