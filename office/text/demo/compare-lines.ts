import { allScripts } from '#common/text/characters/all-scripts.ts'
import { TextLineBreaker } from '#common/text/lines/text-line-breaker.ts'
import { pageMeasures } from '../measuring/page-measures.ts'
import type { SampleText } from './sample-texts.ts'

export const sampleFont = { fontFamily: 'sans-serif', fontSize: 18 }

/** Where the engine starts the lines of a text. */
export function findEngineLines({ text, direction }: SampleText, width: number): number[] {
  const breaker = TextLineBreaker.create([{ type: 'text', text }], {
    measures: pageMeasures,
    scripts: allScripts,
    defaultStyle: { ...sampleFont, direction },
    overflowWrapType: 'break-word',
    whiteSpaceRule: 'break-spaces',
  })
  return breaker.breakLines(width).map(line => line.from)
}

/** A paragraph that the browser breaks by the same rules. */
export function createBrowserParagraph({ text, direction }: SampleText): HTMLElement {
  const paragraph = document.createElement('p')
  paragraph.dir = direction
  paragraph.textContent = text
  Object.assign(paragraph.style, {
    margin: '0',
    font: `${sampleFont.fontSize}px ${sampleFont.fontFamily}`,
    whiteSpace: 'break-spaces',
    overflowWrap: 'break-word',
    // Or else the browser halves the room of punctuation where a line would not hold it.
    textSpacingTrim: 'space-all',
  })
  return paragraph
}

/** Where the browser starts the lines of a paragraph that stands in the page. */
export function findBrowserLines(paragraph: HTMLElement): number[] {
  const node = paragraph.firstChild as Text
  const range = document.createRange()
  const starts: number[] = []
  let bottom = Number.NEGATIVE_INFINITY
  for (let offset = 0; offset < node.length; offset++) {
    range.setStart(node, offset)
    range.setEnd(node, offset + 1)
    const rect = range.getClientRects()[0]
    if (!rect || rect.top < bottom) continue
    starts.push(offset)
    bottom = rect.top + rect.height / 2
  }
  return starts
}
