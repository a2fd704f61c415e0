/*
 * Checks that `fitPlacedText` makes a slightly too long title smaller only where another font
 * stands in for its own. The fitted fonts are provided first, since both the test and the fitting
 * measure with them.
 */
import { beforeAll, expect, it } from 'vitest'
import { provideFittedFonts } from '#common/fonts/fitted-fonts.ts'
import type { NodeJson } from '../../document-json.ts'
import { markedSize } from '../../fonts/size-mark.ts'
import { layOutText } from '../../measuring/lay-out-text.ts'
import { fitPlacedText } from './fit-placed-text.ts'

beforeAll(provideFittedFonts)

it.each([
  ['smaller in a font that is missing', 'Georgia', true],
  ['as it is in a font that is there', 'Times New Roman', false],
])('draws a title that is a little too long for its shape %s', (_, font, isSmaller) => {
  const titleIn = (value: string): NodeJson => ({
    type: 'paragraph',
    content: [
      {
        type: 'text',
        text: 'The people of the town had not seen it',
        marks: [
          { _: 'font_size', value: 18 },
          { _: 'font_family', value },
        ],
      },
    ],
  })
  // Without a limit to its width the title stays on one line. The room gets 0.93 of that: for 300
  // px it would be 279, so the title no longer fits on its line.
  const { width, height } = layOutText([titleIn(font)], Number.POSITIVE_INFINITY).lines[0]!
  const text = {
    paragraphs: [titleIn(font)],
    anchor: 'ctr' as const,
    color: undefined,
    center: { x: 0, y: 0 },
    size: { width: 0.93 * width, height },
    padding: { left: 0, top: 0, right: 0, bottom: 0 },
    turn: 0,
    columns: undefined,
    wraps: true,
    isInMiddle: false,
    isCut: false,
  }
  const [title] = fitPlacedText(text, 'unsaid').paragraphs
  expect(markedSize(title!.content![0]!.marks)! < 18).toBe(isSmaller)
})
