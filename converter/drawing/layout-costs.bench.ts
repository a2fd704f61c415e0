/*
 * Times how long the browser needs to lay out slides and pages that are full of one kind of
 * content, and prints the estimated cost in the name of each result. The two viewer imports are
 * there for their effect: the globals used at the end come from them. Contents are written as XML,
 * converted once and then drawn again and again. To compare times with estimates, subtract the
 * time of "nothing", which also pays for creating and removing a viewer.
 */
import { bench, describe } from 'vitest'
import '#office/layout/viewer/document-entry.ts'
import '#office/presentation/viewer/presentation-entry.ts'
import { layoutCosts as costs } from '#common/painting/costs.ts'
import { convertBody } from '../docx/testing/convert-body.ts'
import { convertDeck, place, shape } from '../pptx/testing/convert-deck.ts'

const times = (count: number, write: (at: number) => string): string =>
  Array.from({ length: count }, (_, at) => write(at)).join('')

/**
 * 38 characters, 1000 times: long enough for the 30,000 letters cut from it below.
 */
const words = 'lorem ipsum dolor sit amet consetetur '.repeat(1000)
const run = (text: string, look = 'sz="600"') => `<a:r><a:rPr ${look}/><a:t>${text}</a:t></a:r>`
const paragraph = (content: string) => `<a:p>${content}</a:p>`
const text = (content: string, width = 900) => shape(place(0, 0, width, 500), content)
/** one of many beside each other */
const small = (at: number) => place((at % 30) * 30, Math.floor(at / 30) * 25, 30, 25)
const fill = '<a:solidFill><a:srgbClr val="4472C4"/></a:solidFill>'
const cell = `<a:tc><a:txBody><a:bodyPr/>${paragraph(run('ab'))}</a:txBody></a:tc>`
const row = `<a:tr h="50000">${cell.repeat(10)}</a:tr>`
const table = `<p:graphicFrame><p:xfrm><a:off x="0" y="0"/><a:ext cx="9000000" cy="5000000"/></p:xfrm>
  <a:graphic><a:graphicData><a:tbl><a:tblGrid>${'<a:gridCol w="900000"/>'.repeat(10)}</a:tblGrid>${row.repeat(50)}</a:tbl></a:graphicData></a:graphic></p:graphicFrame>`

/** What is laid out, and what that costs according to `costs` */
type Contents = Readonly<Record<string, readonly [content: string, cost: number]>>

/**
 * A cell or box with "ab" holds one line with one run, which is paid for on top of the cell or box
 * itself.
 */
const ofText = costs.line + costs.run
/**
 * Each entry counts just what dominates it. Runs alternate between bold and regular, so that
 * neighbours differ and can't be taken for one run. The 2000 lines assume about four letters in a
 * line of the narrow box.
 */
const slides: Contents = {
  nothing: ['', 0],
  '30,000 letters': [text(paragraph(run(words.slice(0, 30_000)))), 30_000 * costs.letter],
  '1000 runs': [
    text(paragraph(times(1000, at => run('lorem ', `sz="600" b="${at % 2}"`)))),
    1000 * costs.run,
  ],
  '2000 lines': [text(paragraph(run(words.slice(0, 8000))), 40), 2000 * costs.line],
  '500 cells': [table, 500 * (costs.cell + ofText)],
  '500 boxes': [
    times(500, at => shape(small(at), paragraph(run('ab')))),
    500 * (costs.box + ofText),
  ],
  '500 shapes': [times(500, at => shape(small(at) + fill, '<a:p/>')), 500 * costs.shape],
}

/**
 * Fifteen boxes stand in a row: number 16 is at left 30, top 25.
 */
const box = (at: number) => `<w:r><w:pict>
  <v:rect style="position:absolute;left:${(at % 15) * 30}px;top:${Math.floor(at / 15) * 25}px;width:30px;height:25px">
  <v:textbox><w:txbxContent><w:p><w:r><w:t>ab</w:t></w:r></w:p></w:txbxContent></v:textbox></v:rect></w:pict></w:r>`
const fraction =
  '<m:f><m:num><m:r><m:t>a</m:t></m:r></m:num><m:den><m:r><m:t>b</m:t></m:r></m:den></m:f>'
/**
 * Ten fractions in each of 100 paragraphs, with a numerator and a denominator each, make the 2000
 * parts.
 */
const pages: Contents = {
  nothing: ['<w:p/>', 0],
  '300 boxes': [`<w:p>${times(300, box)}</w:p>`, 300 * (costs.box + costs.shape + ofText)],
  '2000 parts of equations': [
    `<w:p><m:oMath>${fraction.repeat(10)}</m:oMath></w:p>`.repeat(100),
    2000 * costs.run,
  ],
}

/**
 * The order matters: the flush brings pending changes into the page, and asking for the rectangle
 * forces the browser to lay them out within the measured time. Without removing the wrapper, later
 * rounds would be measured in an ever fuller page.
 */
async function draw(doc: unknown, viewer: typeof globalThis.PresentationViewer): Promise<void> {
  const view = viewer.createDocEngine({ doc: doc as never, place: document.body })
  await view.nextTick({ mode: 'flush' })
  // Only now is it laid out.
  view.wrapper.getBoundingClientRect()
  view.destroy()
  view.wrapper.remove()
}

function compare(
  contents: Contents,
  convert: (content: string) => unknown,
  viewer: typeof globalThis.PresentationViewer,
): void {
  for (const [name, [content, cost]] of Object.entries(contents)) {
    // Converted outside of `bench`, so that the time of the conversion isn't measured.
    const doc = convert(content)
    bench(`${name}: ${cost.toFixed(0)}`, () => draw(doc, viewer), { iterations: 5, time: 300 })
  }
}

describe('ms to lay out a slide, and what the code counts beside those of an empty one', () => {
  const convert = (content: string) => convertDeck({ slides: [content] }).document
  compare(slides, convert, globalThis.PresentationViewer)
})

describe('the same for a page', () => {
  compare(pages, content => convertBody(content).content.data, globalThis.Vellumra as never)
})
