/*
 * Feeds bodies of text to `shownParagraphs`: huge ones have to be cut, which the length of their
 * JSON shows, while a small one has to keep all its children.
 */
import { expect, it } from 'vitest'
import { parseXml } from '../../xml/parse-xml.ts'
import { shownParagraphs } from './shown-paragraphs.ts'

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

// A pair of tab and letter weighs 2 + 40, so a room of 50,000 holds about 1190 pairs. Each takes
// three signs in JSON, which writes a tab as two: some 3570, and the elements around them.
it('takes each text between two tabs for a run', () => {
  const { length } = JSON.stringify(shown(`<a:p>${run('\tx'.repeat(20_000))}</a:p>`))
  expect(length).toBeGreaterThan(3000)
  expect(length).toBeLessThan(5000)
})

it('leaves all others as they are', () => {
  const [first, second, ...rest] = shown(`<a:p>${run('a')}<a:br/>${run('b')}</a:p><a:p/>`)
  expect([first?.children.length, second?.children.length, rest.length]).toEqual([3, 0, 0])
})
