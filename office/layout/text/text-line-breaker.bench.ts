import { bench, describe } from 'vitest'
import { createBrowserParagraph, findEngineLines } from './demo/compare-lines.ts'
import { type SampleText, sampleTexts } from './demo/sample-texts.ts'

const width = 600

/** 200 paragraphs of some 1,000 characters, no two alike. */
function createParagraphs(sample: SampleText): SampleText[] {
  const { text } = sample
  return Array.from({ length: 200 }, (_, i) => {
    const turned = text.slice((i * 7) % text.length) + text
    return { ...sample, text: `${i} ${turned.repeat(Math.ceil(1000 / turned.length))}` }
  })
}

// The browser's own layout of the same text is the measure: it makes the text ready to draw as well.
describe.each(sampleTexts)('200,000 characters: $name', sample => {
  const paragraphs = createParagraphs(sample)

  bench('the browser lays them out', () => {
    const page = document.createElement('div')
    page.style.width = `${width}px`
    page.append(...paragraphs.map(createBrowserParagraph))
    document.body.append(page)
    page.getBoundingClientRect()
    page.remove()
  })
  bench('the engine breaks them into lines', () => {
    for (const paragraph of paragraphs) findEngineLines(paragraph, width)
  })
})
