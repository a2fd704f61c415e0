/*
 * Checks that unreadable and huge anchor positions still give a finite box, by sending a made-up
 * drawing part through `findChartShapes`.
 */
import { expect, it } from 'vitest'
import { uprightBox } from './box.ts'
import { findChartShapes } from './chart-shapes.ts'
import { surroundingsWith, xml } from './testing/drawing-fixtures.ts'

it('has shapes over a chart near it, whatever places a damaged file names', () => {
  const corner = (name: string, at: string) =>
    `<cdr:${name}><cdr:x>${at}</cdr:x><cdr:y>${at}</cdr:y></cdr:${name}>`
  // "none" isn't a number and counts as 0; 1e300 is clamped to 10.
  const anchor = `<cdr:relSizeAnchor>${corner('from', 'none')}${corner('to', '1e300')}</cdr:relSizeAnchor>`
  const source = surroundingsWith({ 'word/over.xml': `<c:userShapes>${anchor}</c:userShapes>` })
  const space = xml('<c:chartSpace><c:userShapes r:id="word/over.xml"/></c:chartSpace>')
  const [shape] = findChartShapes({ space, source }, uprightBox(100, 50))
  // 10 times the chart's 100 by 50, starting from its corner.
  expect(shape?.box).toMatchObject({ left: 0, top: 0, width: 1000, height: 500 })
})
