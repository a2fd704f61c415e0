/*
 * Checks where fractions, roots and indices end up by laying out a converted body in the viewer
 * and measuring the rectangles of its texts and paths. Small functions build the formula's XML,
 * and showTexts gives the rectangles back by the text they show. For formulas that are written in
 * a line instead, only the converted text is compared.
 */
import { describe, expect, it, onTestFinished } from 'vitest'
import '#office/layout/viewer/document-entry.ts'
import { bodyOf, convertBody, textOf } from '../testing/convert-body.ts'

const run = (text: string) => `<m:r><m:t>${text}</m:t></m:r>`
const over = (above: string, below: string) =>
  `<m:f><m:num>${above}</m:num><m:den>${below}</m:den></m:f>`
const raised = (base: string, index: string) =>
  `<m:sSup><m:e>${base}</m:e><m:sup>${index}</m:sup></m:sSup>`
const root = (inside: string) => `<m:rad><m:deg/><m:e>${inside}</m:e></m:rad>`
const equation = (inside: string) => `<m:oMath>${inside}</m:oMath>`
/**
 * The second paragraph shows whether the drawing takes up its height in the page.
 */
const ownLine = (inside: string) =>
  `<w:p><m:oMathPara>${equation(inside)}</m:oMathPara></w:p><w:p><w:r><w:t>next</w:t></w:r></w:p>`

/** Gives the place of each text that is shown, and of the drawn lines. */
async function showTexts(body: string) {
  const view = globalThis.Vellumra.createDocEngine({
    place: document.body,
    doc: convertBody(body).content.data,
  })
  // Registered before the first wait, so the view goes away even when an expectation fails.
  onTestFinished(() => {
    view.destroy()
    view.wrapper.remove()
  })
  await view.nextTick()
  const texts = new Map<string, DOMRect>()
  for (const element of view.content.querySelectorAll('.orli-o-doc-pm-text')) {
    // The text is the key, so of two equal texts the last one counts; a formula measured here
    // needs different texts.
    texts.set(element.textContent.trim(), element.getBoundingClientRect())
  }
  const lines = [...view.content.querySelectorAll('path')].map(path => path.getBoundingClientRect())
  return { at: (text: string) => texts.get(text)!, lines }
}

const middle = ({ top, bottom }: DOMRect) => (top + bottom) / 2

describe('an equation', () => {
  it('has its fractions above each other, around the middle of its line', async () => {
    const { at, lines } = await showTexts(ownLine(run('x=') + over(run('a'), run('2b'))))
    const [line] = lines
    expect(at('a').bottom).toBeLessThan(middle(at('b')))
    expect(middle(line!)).toBeGreaterThan(middle(at('a')))
    expect(middle(line!)).toBeLessThan(middle(at('b')))
    expect(Math.abs(middle(line!) - middle(at('=')))).toBeLessThan(3)
    // runPieces cuts "2b" into "2" and "b", so the middle of the denominator lies between the left
    // of one and the right of the other.
    expect(
      Math.abs((at('2').left + at('b').right) / 2 - (line!.left + line!.right) / 2),
    ).toBeLessThan(2)
    expect(at('next').top).toBeGreaterThan(middle(at('b')) + 3)
  })

  it('has the line of a root end with what is below it, and its indices where they belong', async () => {
    // The second run is cut into "−4" and "ac", so "ac" is the last text under the root.
    const inside = raised(run('b'), run('2')) + run('-4ac')
    const { at, lines } = await showTexts(ownLine(root(inside)))
    expect(Math.abs(lines[0]!.right - at('ac').right)).toBeLessThan(4)
    expect(lines[0]!.top).toBeLessThan(middle(at('b')) - 4)
    expect(at('2').left).toBeGreaterThanOrEqual(at('b').right - 1)
    expect(middle(at('2'))).toBeLessThan(middle(at('b')) - 2)
  })

  it.each([
    ['it is wider than the text', equation(over(run('a'.repeat(200)), run('b')))],
    [
      'it stands in a box',
      `<w:r><w:pict><v:shape style="width:90pt;height:90pt"><v:textbox><w:txbxContent><w:p>${equation(over(run('aaaa'), run('b')))}</w:p></w:txbxContent></v:textbox></v:shape></w:pict></w:r>`,
    ],
  ])('is written in a line where %s', (_reason, inside) => {
    expect(textOf(bodyOf(`<w:p>${inside}</w:p>`))).toMatch(/\(a+\)\/b/)
  })
})
