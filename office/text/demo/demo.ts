/*
 * Builds a row for each sample once, then on each move of the slider breaks the texts anew and
 * marks the engine's lines that start where no browser line does.
 */
import { elt } from '#office/model/dom/elt.ts'
import {
  createBrowserParagraph,
  findBrowserLines,
  findEngineLines,
  sampleFont,
} from './compare-lines.ts'
import { type SampleText, sampleTexts } from './sample-texts.ts'

// Shows each sample as the engine breaks it, beside the browser's own paragraph.

const main = document.querySelector('main')!
const slider = document.querySelector<HTMLInputElement>('#width')!
const summary = document.querySelector('#summary')!

const rows = sampleTexts.map(sample => {
  const engine = elt('div', { class: 'column', dir: sample.direction })
  engine.style.font = `${sampleFont.fontSize}px ${sampleFont.fontFamily}`
  const browser = createBrowserParagraph(sample)
  browser.className = 'column'
  main.append(elt('section', null, elt('h2', null, sample.name), engine, browser))
  return { sample, engine, browser }
})

function createLine({ text }: SampleText, starts: readonly number[], index: number): HTMLElement {
  // For the last line the next start is undefined, so the slice runs to the end of the text.
  return elt('div', { class: 'line' }, text.slice(starts[index], starts[index + 1]))
}

function update(): void {
  const width = slider.valueAsNumber
  // Comes before findBrowserLines, which measures the paragraphs as they stand at that moment.
  document.body.style.setProperty('--text-width', `${width}px`)
  let differing = 0
  for (const { sample, engine, browser } of rows) {
    const expected = new Set(findBrowserLines(browser))
    const starts = findEngineLines(sample, width)
    const lines = starts.map((start, index) => {
      const line = createLine(sample, starts, index)
      // Only the engine's starts are looked up; one that the browser alone has is not counted.
      if (expected.has(start)) return line
      differing++
      line.classList.add('differs')
      return line
    })
    engine.replaceChildren(...lines)
  }
  summary.textContent = differing
    ? `${width} px: ${differing} lines start elsewhere than the browser's`
    : `${width} px: every line starts where the browser's does`
}

slider.addEventListener('input', update)
// Fills the rows before the slider is first moved.
update()
