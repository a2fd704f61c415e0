/*
 * Checks where links on whole slide objects lead. Most cases click a drawn link in a viewer and
 * watch which slide is asked to scroll into view; the others read the address that the link plugin
 * gives for copying, or look for link attributes in the drawn slide.
 */
import { expect, it, vi } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

function linkedBox(orlilink: string): NodeJson {
  const box = shapeBox({ left: 0, top: 0, width: 10, height: 10 })
  return { ...box, attrs: { ...box.attrs, orlilink } }
}

/** Three slides "s0" to "s2". Says to which slide a click on the box leads. */
async function follow(from: number, link: string): Promise<string | undefined> {
  // Only the slide at `from` gets the box, so the click starts from a known index.
  const pages = Array.from({ length: 3 }, (_, i) => ({
    objects: i === from ? [linkedBox(link)] : [],
  }))
  const { slides } = await openSlides({
    doc: presentationOf({ slide: pages[0]! }, ...pages.slice(1)),
  })
  const shown = slides.map(slide => vi.spyOn(slide, 'scrollIntoView'))
  slides[from]!.querySelector<HTMLElement>('a .orli-o-slide-shape')!.click()
  // If no slide scrolls, `findIndex` gives −1 and the result is undefined, as for "endshow", which
  // has no entry among the jumps.
  return slides[shown.findIndex(({ mock }) => mock.calls.length > 0)]?.id
}

// Jumps stop at the ends: "nextslide" from index 2 of 3 gives min(3, 2) = 2, so the last slide
// leads to itself.
it.each([
  [1, '#jump=firstslide', 's0'],
  [0, '#jump=lastslide', 's2'],
  [0, '#jump=nextslide', 's1'],
  [2, '#jump=nextslide', 's2'],
  [1, '#jump=previousslide', 's0'],
  [0, '#jump=previousslide', 's0'],
  [0, '#jump=endshow', undefined],
  [0, '#s2', 's2'],
])('leads from slide %i by %s to %s', async (from, link, target) => {
  expect(await follow(from, link)).toBe(target)
})

it('follows the links of the objects that a layout puts behind its slides', async () => {
  const doc = presentationOf({ layout: { objects: [linkedBox('#jump=nextslide')] } }, {})
  const { slides } = await openSlides({ doc })
  const show = vi.spyOn(slides[1]!, 'scrollIntoView')
  // The link clicked is the copy behind slide 0, so the jump counts from there and reaches index
  // 1.
  slides[0]!.querySelector<HTMLElement>('a')!.click()
  expect(show).toHaveBeenCalledOnce()
})

it('counts the jumps that are copied from the slide where the reader selects', async () => {
  const { view, slides } = await openSlides({
    doc: presentationOf({}, {}, {}),
    pluginConfigs: { link: { sourceOfficeUrl: 'https://docs.test/7' } },
  })
  const copy = () => view.getPlugin('link')!.getLink('#jump=nextslide')
  document.getSelection()!.selectAllChildren(slides[1]!)
  // The selection is on index 1, and min(2, 2) = 2 is "s2".
  expect(copy()).toBe('https://docs.test/7#slide_id=s2')
  document.getSelection()!.empty()
  // An engine that can select begins with its first slide.
  view.clearSelection()
  expect(copy()).toBe('https://docs.test/7')
})

it('makes no link of a script', async () => {
  const doc = presentationOf({ slide: { objects: [linkedBox('javascript:alert(1)')] } })
  const { slides } = await openSlides({ doc })
  // Without an `href` from the parser, the box is returned before it gets one of these attributes.
  expect(slides[0]!.querySelector('[href], [orlihref], [data-orli-link]')).toBeNull()
})
