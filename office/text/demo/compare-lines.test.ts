/*
 * Compares the line starts of engine and browser for each sample at 56 widths, from 150 to 700 px.
 */
import { expect, onTestFinished } from 'vitest'
import { itInTestFonts } from '#common/testing/in-test-fonts.ts'
import { createBrowserParagraph, findBrowserLines, findEngineLines } from './compare-lines.ts'
import { sampleTexts } from './sample-texts.ts'

itInTestFonts.each(sampleTexts)('breaks $name where the browser does', sample => {
  const paragraph = createBrowserParagraph(sample)
  // Only a paragraph in the page has the client rects that findBrowserLines reads.
  document.body.append(paragraph)
  onTestFinished(() => paragraph.remove())
  for (let width = 150; width <= 700; width += 10) {
    paragraph.style.width = `${width}px`
    expect(findEngineLines(sample, width), `${width} px`).toEqual(findBrowserLines(paragraph))
  }
})
