import { expect, it } from 'vitest'
import { canvasMeasures } from '#common/text/measuring/canvas-measures.ts'
import { openView } from '#office/view/testing/test-view.ts'
import { linePlugins, linesDocument, linesOf, text } from './testing/line-view.ts'

const size = (value: number) => ({ _: 'font_size', value })
const family = (value: string) => ({ _: 'font_family', value })

const small = text('small', size(8), family('Times New Roman'))
const usual = text('usual', size(11), family('Arial'))
const large = text('large', size(22), family('Courier New'))
const raised = text('raised', size(11), { _: 'superscript' })
const end = { type: 'hard_break', marks: [size(8)] }

/** px from a line's top to the baseline of its first text */
function baselineOf(line: HTMLElement): number {
  const letters = line.querySelector<HTMLElement>('.orli-o-doc-pm-text')!
  const { fontSize, fontFamily } = getComputedStyle(letters)
  const ruler = canvasMeasures.getRuler()!
  ruler.setStyle({ ...ruler.style, font: `${fontSize} ${fontFamily}` })
  const { fontBoundingBoxAscent } = ruler.measure('x')
  return (
    letters.getBoundingClientRect().top - line.getBoundingClientRect().top + fontBoundingBoxAscent
  )
}

it.each([
  ['whatever stands in them', {}, [usual, large, end, small], [30.5, 21], [30.5, 21]],
  ['in proportion to their letters', { size: 11 }, [large, end, small], [61, 42], [22.18, 15.27]],
  [
    'but for larger letters',
    { size: 11, isLeast: true },
    [large, end, small],
    [61, 42],
    [30.5, 21],
  ],
  [
    'also with raised ones',
    { size: 11 },
    [usual, raised, end, small, usual],
    [30.5, 21],
    [30.5, 21],
  ],
  [
    'or higher by what these rise',
    { size: 11, rise: 4 },
    [usual, raised, end, small, usual],
    [34.5, 25],
    [30.5, 21],
  ],
])('draws lines as high as it is told, %s', (_case, more, content, first, second) => {
  const attrs = { lineBox: { height: 30.5, baseline: 21, ...more } }
  const doc = linesDocument([{ type: 'paragraph', attrs, content }])
  const view = openView({ doc, plugins: linePlugins })
  view.flush()
  const drawn = linesOf(view).map(line => [line.getBoundingClientRect().height, baselineOf(line)])
  expect(drawn.length).toBe(2)
  for (const [at, expected] of [first, second].entries()) {
    expect(drawn[at]![0]).toBeCloseTo(expected[0]!, 1)
    expect(Math.abs(drawn[at]![1]! - expected[1]!)).toBeLessThan(0.6)
  }
})

it('draws lines that are lower than their letters', () => {
  const attrs = { lineBox: { height: 2, baseline: 7 } }
  const low = { type: 'paragraph', attrs, content: [usual, end, small] }
  const view = openView({ doc: linesDocument([low, low]), plugins: linePlugins })
  view.flush()
  const tops = linesOf(view).map(line => line.getBoundingClientRect().top)
  expect(tops.map(top => top - tops[0]!)).toEqual([0, 2, 4, 6])
})

it('begins justified lines of Chinese text where the others begin', () => {
  const attrs = { lineBox: { height: 100, baseline: 70 }, textAlign: 'justify' }
  const content = [text('日星期五下班前将参会名单发送至'.repeat(2), size(60), family('Arial'))]
  const view = openView({
    doc: linesDocument([{ type: 'paragraph', attrs, content }]),
    plugins: linePlugins,
  })
  view.flush()
  const letters = linesOf(view)[0]!.querySelector('.orli-o-doc-pm-text')!.firstChild!
  const [first, second] = [0, 1].map(at => {
    const range = document.createRange()
    range.setStart(letters, at)
    range.setEnd(letters, at + 1)
    return range.getBoundingClientRect().width
  })
  expect(first).toBeCloseTo(second!, 1)
})
