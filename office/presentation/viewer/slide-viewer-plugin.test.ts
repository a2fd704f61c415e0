import { expect, it } from 'vitest'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

it('brings what a full master shows behind all slides in several frames, in its order', async () => {
  const objects = Array.from({ length: 200 }, (_, left) =>
    shapeBox({ left, top: 0, width: 9, height: 9 }),
  )
  let mostAtOnce = 0
  const observer = new MutationObserver(changes => {
    const copies = changes.filter(({ target }) => (target as Element).matches('[class*=bg-float]'))
    mostAtOnce = Math.max(mostAtOnce, copies.length)
  })
  observer.observe(document.body, { childList: true, subtree: true })
  const { slides } = await openSlides({ doc: presentationOf({ master: { objects } }, {}, {}) })
  const leftEdges = () =>
    slides.map(slide =>
      [...slide.querySelectorAll<HTMLElement>('.orli-o-slide-shape-box')].map(({ style }) =>
        Number(style.transform.split(', ')[4]),
      ),
    )
  const all = [...objects.keys()]
  await expect.poll(leftEdges).toEqual([all, all, all])
  observer.disconnect()
  expect(mostAtOnce).toBeLessThanOrEqual(250)
})
