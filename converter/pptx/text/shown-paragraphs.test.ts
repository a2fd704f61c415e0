import { expect, it } from 'vitest'
import { PaintBudget } from '../../drawing/paint-budget.ts'
import { parseXml } from '../../xml/parse-xml.ts'
import { affordableText, shownParagraphs } from './shown-paragraphs.ts'

const body = (paragraphs: string) =>
  parseXml(
    `<a:txBody xmlns:a="http://schemas.openxmlformats.org/drawingml/2006/main">${paragraphs}</a:txBody>`,
  )
const shown = (paragraphs: string) => shownParagraphs(body(paragraphs))
const run = (text: string) => `<a:r><a:t>${text}</a:t></a:r>`

it.each([
  ['one long run', `<a:p>${run('word '.repeat(100_000))}</a:p>`],
  ['many short runs', `<a:p>${run('x').repeat(20_000)}</a:p>`],
  ['many paragraphs', `<a:p>${run('word')}</a:p>`.repeat(20_000)],
])('ends a text where no slide has room for more: %s', (_, paragraphs) => {
  const length = JSON.stringify(shown(paragraphs)).length
  expect(length).toBeGreaterThan(50_000)
  expect(length).toBeLessThan(400_000)
})

it('takes each text between two tabs for a run', () => {
  const { length } = JSON.stringify(shown(`<a:p>${run('\tx'.repeat(20_000))}</a:p>`))
  expect(length).toBeGreaterThan(3000)
  expect(length).toBeLessThan(5000)
})

it('leaves all others as they are', () => {
  const [first, second, ...rest] = shown(`<a:p>${run('a')}<a:br/>${run('b')}</a:p><a:p/>`)
  expect([first?.children.length, second?.children.length, rest.length]).toEqual([3, 0, 0])
})

it.each([
  ['a wide text whole', `<a:p>${run('x'.repeat(20_000))}</a:p>`, 900, 20_000, 20_000],
  [
    'of a narrow one what a browser lays out in time',
    `<a:p>${run('x'.repeat(20_000))}</a:p>`,
    20,
    3000,
    4000,
  ],
  ['of mere breaks, too', `<a:p>${`${run('x')}<a:br/>`.repeat(20_000)}</a:p>`, 900, 1000, 2000],
])('shows %s', (_, paragraphs, width, least, most) => {
  const paint = new PaintBudget({ width: 960, height: 540 })
  const text = JSON.stringify(affordableText(body(paragraphs), width, paint))
  const letters = text.match(/x+(?=")/g)!.join('').length
  expect(letters).toBeGreaterThanOrEqual(least)
  expect(letters).toBeLessThanOrEqual(most)
})

it('shows no more texts than their slide has room for together', () => {
  const paint = new PaintBudget({ width: 960, height: 540 })
  const text = body(`<a:p>${run('word '.repeat(100))}</a:p>`)
  const texts = Array.from({ length: 2000 }, () => affordableText(text, 100, paint))
  const whole = texts.filter(one => one === text).length
  expect([whole > 20, whole < 200]).toEqual([true, true])
})
