import { bench, describe } from 'vitest'
import { createBrowserParagraph, findEngineLines } from './compare-lines.ts'
import { type SampleText, sampleTexts } from './sample-texts.ts'

const width = 600

/** 200 paragraphs of some 1,000 characters. Each swaps the letters in its own way, so that words are new. */
function createParagraphs(sample: SampleText): SampleText[] {
  const letters = [...new Set(sample.text.match(/\p{L}/gu))]
  return Array.from({ length: 200 }, (_, shift) => {
    const text = sample.text.replace(
      /\p{L}/gu,
      letter => letters[(letters.indexOf(letter) + shift) % letters.length]!,
    )
    return { ...sample, text: text.repeat(Math.ceil(1000 / text.length)) }
  })
}

// The summary names the faster of the two first, and by how much. The browser also gets the text ready to
// be drawn, which the engine leaves to it.
describe.each(sampleTexts)('$name, 200,000 characters', sample => {
  const paragraphs = createParagraphs(sample)

  bench('laid out by the browser', () => {
    const page = document.createElement('div')
    page.style.width = `${width}px`
    page.append(...paragraphs.map(createBrowserParagraph))
    document.body.append(page)
    page.getBoundingClientRect()
    page.remove()
  })
  bench('broken into lines by the engine', () => {
    for (const paragraph of paragraphs) findEngineLines(paragraph, width)
  })
})
