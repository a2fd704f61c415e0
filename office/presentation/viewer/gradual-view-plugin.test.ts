/*
 * Redraws two slides of 60 boxes each and collects, for each slide, the different numbers of
 * visible boxes that are met on the way.
 */
import { expect, it } from 'vitest'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

it('shows the objects of a full slide in a few steps, however many slices they are drawn in', async () => {
  const objects = Array.from({ length: 60 }, () => shapeBox({ width: 10, height: 10 }))
  const { view } = await openSlides({
    doc: presentationOf({ slide: { objects } }, { objects }),
    pluginConfigs: { draw: { progressiveStopThreshold: () => true } },
  })
  const seen: Set<number>[] = [new Set(), new Set()]
  const countSeen = () => {
    for (const [index, slide] of document.querySelectorAll('.orli-o-slide-slide').entries()) {
      const boxes = [...slide.querySelectorAll('.orli-o-slide-shape-box')]
      seen[index]!.add(boxes.filter(box => getComputedStyle(box).visibility === 'visible').length)
    }
  }
  view.addEventListener('drawProgressive', countSeen)
  view.markAllDirty()
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()
  const oneByOne = Array.from({ length: 26 }, (_, count) => count)
  // The first 25 boxes show singly. The next 25 stay hidden until they are as many as those seen,
  // which gives 50. The last 10 can't reach 50 and show when the slide's container is done. The
  // second slide repeats this because the count starts again.
  expect(seen.map(counts => [...counts])).toEqual([
    [...oneByOne, 50, 60],
    [...oneByOne, 50, 60],
  ])
})
