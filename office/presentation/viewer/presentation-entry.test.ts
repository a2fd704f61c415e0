/*
 * Opens small decks in a view and checks the elements that come of them: sizes and scales at a
 * zoom, which objects of master, layout and slide are shown and in what order, and what the
 * pointer hits. The last of these depends on real layout, so a browser has to run it.
 */
import { expect, it } from 'vitest'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

it('gives a slide the room that it takes at the zoom, and scales what is on it', async () => {
  const { view, slides } = await openSlides({ doc: presentationOf({}, {}) })
  const viewer = view.getPlugin('viewer')!
  expect([viewer.getPageCount(), viewer.getPageSize()]).toEqual([2, { width: 960, height: 540 }])
  view.getPlugin('zoom')!.setZoomLevel(0.5)
  // Nothing is awaited after `setZoomLevel`, so the sizes must be right when it returns: half of
  // 960 by 540 is 480 by 270. The slide gets its size in pixels, its background and content get
  // the scale.
  for (const slide of slides) {
    expect([slide.style.width, slide.style.height]).toEqual(['480px', '270px'])
    const [background, content] = slide.querySelectorAll<HTMLElement>(':scope > *')
    expect([background!.style.transform, content!.style.transform]).toEqual([
      'scale(0.5)',
      'scale(0.5)',
    ])
  }
})

it('shows the objects of the master and the layout behind those of the slide, but no placeholder', async () => {
  const place = (left: number) => ({ left, top: 0, width: 10, height: 10 })
  const picture = { fill_config: { fill: 'file_id:logo' } }
  const doc = presentationOf(
    {
      master: { objects: [holder('master', 'title'), shapeBox(place(1), picture)] },
      layout: { objects: [holder('layout', 'title'), shapeBox(place(2))] },
      slide: { objects: [holder('slide', 'title'), shapeBox(place(3))] },
    },
    {},
  )
  const { slides } = await openSlides({ doc })
  const shown = slides.map(slide => {
    const boxes = slide.querySelectorAll<HTMLElement>('.orli-o-slide-shape-box')
    return [...boxes].map(({ style }) => style.transform.split(', ')[4])
  })
  // Each number is a `left`, the fifth value of the transform. The second slide has no objects of
  // its own and shows just those of master and layout.
  expect(shown).toEqual([
    ['1', '2', '3'],
    ['1', '2'],
  ])
  expect(slides[1]!.querySelector('[class*=holder]')).toBeNull()
  // Each copy is filled by its own pattern: that of the hidden master draws nothing.
  const patterns = slides.map(slide => slide.querySelector('pattern')!)
  expect(patterns[0]!.id).not.toBe(patterns[1]!.id)
  for (const { id, parentElement } of patterns) {
    // Two levels up from a pattern is the drawing whose path uses it.
    const [path] = parentElement!.parentElement!.querySelectorAll('path')
    expect(path!.getAttribute('fill')).toBe(`url(#${id})`)
  }
})

it('lets the pointer reach text under the empty parts of other boxes', async () => {
  const place = { left: 0, top: 0, width: 300, height: 100 }
  // `replace` with a string changes only the first match, which is enough as the box has a single
  // paragraph.
  const label = JSON.stringify(shapeBox(place)).replace(
    '{"type":"paragraph"}',
    '{"type":"paragraph","content":[{"type":"text","text":"Label"}]}',
  )
  // Later objects lie on top: the title and the empty shape have the same place as the label and
  // cover it.
  const objects = [
    JSON.parse(label),
    holder('slide', 'title', { transform: place }),
    shapeBox(place),
  ]
  const { slides } = await openSlides({ doc: presentationOf({ slide: { objects } }) })
  const text = slides[0]!.querySelector('.orli-o-doc-pm-text')!
  const { left, top, height } = text.getBoundingClientRect()
  expect(text.contains(document.elementFromPoint(left + 5, top + height / 2))).toBe(true)
})

it('shows an empty presentation when it is given none', async () => {
  const { slides } = await openSlides()
  expect(slides).toHaveLength(1)
})
