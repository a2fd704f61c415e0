/*
 * Converts slides and a page that hold twice a heavy load and expects no warning on the console,
 * which counts here as a refusal. The builders at the top write XML as strings: colors, fills and
 * outlines are joined into shapes, and these into whole slides. The tests run the result through
 * the converters while `console.warn` is replaced, so a load that is warned about shows up as a
 * list of messages.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { bodyOf, p } from '../docx/testing/convert-body.ts'
import { convertDeck, place, shape } from '../pptx/testing/convert-deck.ts'

const times = (count: number, write: (at: number) => string): string =>
  Array.from({ length: count }, (_, at) => write(at)).join('')

/**
 * Starting at 0x100000 keeps the value at six hex digits, and the step of 7919 gives each index
 * its own color: index 499, the highest used here, becomes 4c4bdd.
 */
const color = (at: number) => `<a:srgbClr val="${(0x100000 + at * 7919).toString(16)}"/>`
const solid = (at: number) => `<a:solidFill>${color(at)}</a:solidFill>`
const gradient = (at: number) =>
  `<a:gradFill><a:gsLst><a:gs pos="0">${color(at)}</a:gs><a:gs pos="100000">${color(0)}</a:gs></a:gsLst></a:gradFill>`
const shadow = `<a:effectLst><a:outerShdw blurRad="50800">${color(0)}</a:outerShdw></a:effectLst>`
const whole = place(0, 0, 960, 540)
/** one of many beside each other */
const small = (at: number) => place((at % 40) * 24, Math.floor(at / 40) * 20, 22, 18)
const outline = (points: number) =>
  `<a:custGeom><a:pathLst><a:path w="9" h="9">${times(points, at => `<a:lnTo><a:pt x="${at % 9}" y="${at % 7}"/></a:lnTo>`)}</a:path></a:pathLst></a:custGeom>`
const connector = `<a:prstGeom prst="line"/><a:ln w="12700">${solid(0)}<a:prstDash val="dash"/></a:ln>`
/**
 * Each repetition is a run with its own properties. Its text has 12 characters with the spaces, so
 * 800 runs make 9,600.
 */
const words = (count: number, look: (at: number) => string) =>
  `<a:p>${times(count, at => `<a:r><a:rPr ${look(at)}/><a:t>lorem ipsum </a:t></a:r>`)}</a:p>`
const cell = `<a:tc><a:txBody><a:bodyPr/>${words(1, () => 'sz="800"')}</a:txBody></a:tc>`
const table = (rows: number, columns: number) =>
  `<p:graphicFrame><p:xfrm><a:off x="0" y="0"/><a:ext cx="9144000" cy="5143500"/></p:xfrm><a:graphic><a:graphicData><a:tbl>
    <a:tblGrid>${times(columns, () => `<a:gridCol w="${9_144_000 / columns}"/>`)}</a:tblGrid>
    ${times(rows, () => `<a:tr h="100000">${times(columns, () => cell)}</a:tr>`)}</a:tbl></a:graphicData></a:graphic></p:graphicFrame>`

/** What the fullest slides of real decks hold, each of another kind */
const fullest: [what: string, slide: string][] = [
  ['a map of 500 outlines', times(500, at => shape(small(at) + outline(100) + solid(at)))],
  ['160 connectors across it', times(160, () => shape(whole + connector))],
  ['250 gradients', times(250, at => shape(small(at) + gradient(at)))],
  ['gradients that cover it six times', times(6, at => shape(whole + gradient(at)))],
  ['100 shapes with shadows', times(100, at => shape(small(at) + solid(at) + shadow))],
  [
    'a cloud of words in 100 sizes',
    shape(
      whole,
      words(100, at => `sz="${800 + at * 20}"`),
    ),
  ],
  [
    'a text of 10,000 letters',
    shape(
      whole,
      words(800, () => 'sz="600"'),
    ),
  ],
  ['a table of 600 cells', table(30, 20)],
]

/**
 * Has to be called while a test runs, as `onTestFinished` restores `console.warn`, even when
 * `convert` throws.
 */
function refusalsOf(convert: () => void): string[] {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  onTestFinished(() => warn.mockRestore())
  convert()
  // The arguments of a call become one string, so a failing test prints the messages themselves.
  return warn.mock.calls.map(String)
}

it.each(fullest)('has room on a slide for twice as much as %s', (_, slide) => {
  expect(refusalsOf(() => convertDeck({ slides: [slide + slide] }))).toEqual([])
})

it('has room on a page for twice as much as 100 text boxes', () => {
  const box = `<w:r><w:pict><v:rect style="position:absolute;width:90px;height:40px"><v:textbox>
    <w:txbxContent>${p('lorem ipsum').repeat(2)}</w:txbxContent></v:textbox></v:rect></w:pict></w:r>`
  // The 200 boxes, twice the 100 that the test names, all sit in one paragraph.
  expect(refusalsOf(() => bodyOf(`<w:p>${box.repeat(200)}</w:p>`))).toEqual([])
})
