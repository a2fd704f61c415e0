/*
 * Takes a hatch through makeHatch, readPaint and drawBlend, so that what was written is also read
 * back and drawn.
 */
import { expect, it } from 'vitest'
import type { BlendedPaint } from '../../../drawing/figure.ts'
import { drawBlend } from '../../../drawing/picture/draw-fill.ts'
import { readPaint } from '../../../drawing/read-fill.ts'
import { readTheme } from '../../../drawing/read-theme.ts'
import { parseXml } from '../../../xml/parse-xml.ts'
import { makeHatch } from './hatch.ts'

it('draws a hatch with its lines as far apart and turned as the file says', () => {
  // A tenth of an inch is 9.6 px. The plain 300 is in tenths of a degree, so 30°, which makeHatch
  // turns into 180 - 30 = 150.
  const hatch = parseXml(
    '<draw:hatch draw:style="double" draw:color="#ff0000" draw:distance="0.1in" draw:rotation="300"/>',
  )
  const paint = readPaint(makeHatch(hatch, undefined), { theme: readTheme(undefined) })
  const pattern = drawBlend((paint as BlendedPaint).blend, { width: 9, height: 9 }, 'p')
  expect(pattern).toContain('width="9.6" height="9.6"')
  expect(pattern).toContain('rotate(150)')
  // "double" gives two lines that cross in the middle of the tile, at 4.8.
  expect(pattern).toContain('d="M0 4.8H9.6M4.8 0V9.6"')
})
