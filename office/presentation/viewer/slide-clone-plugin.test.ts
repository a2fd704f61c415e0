/*
 * Opens small decks in a view, asks the `slide_clone` plugin for copies, and checks those copies
 * as plain DOM. The boxes on master, layout and slide get different left offsets, so the offsets
 * read from a copy tell where its boxes came from and how they are stacked, the furthest behind
 * first.
 */
import { expect, it } from 'vitest'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import { presentationSchema } from '../schema/presentation-schema.ts'
import type { PresentationRootNode } from '../slides/presentation-root-node.ts'
import { holder, presentationOf, shapeBox } from '../testing/presentation-of.ts'
import { openSlides } from './testing/open-slides.ts'

const box = (left: number, orlilink?: string): NodeJson => {
  const made = shapeBox({ left, top: 0, width: 10, height: 10 })
  return orlilink ? { ...made, attrs: { ...made.attrs, orlilink } } : made
}

async function openClones() {
  const doc = presentationOf({
    master: { objects: [holder('master', 'body'), box(1)] },
    layout: { objects: [box(2, '#jump=nextslide')] },
    slide: { objects: [box(3)] },
  })
  const { view } = await openSlides({ doc })
  return view.getPlugin('slide_clone')!
}

/**
 * Splitting `matrix(1, 0, 0, 1, 3, 0)` at the commas leaves the horizontal shift at index 4, here
 * '3'.
 */
const leftOf = (element: Element) => (element as HTMLElement).style.transform.split(', ')[4]

it('copies a whole slide with what shows behind it', async () => {
  const clones = await openClones()
  const options = { includingBackgroundFloatings: true, applySlideId: true }
  const slide = await clones.cloneSlide(0, options)
  expect(slide!.id).toBe('s0')
  expect([...slide!.querySelectorAll('.orli-o-slide-shape-box')].map(leftOf)).toEqual([
    '1',
    '2',
    '3',
  ])
  // Without `applySlideId` the copy has no id, so it can stand in the same page as its slide. The
  // deck has a single slide, so index 1 finds nothing and gives undefined instead of an error.
  expect((await clones.cloneSlide(0))!.id).toBe('')
  expect(await clones.cloneSlide(1)).toBeUndefined()
  expect(await clones.cloneMasterLayoutFloatingsAt(1)).toBeUndefined()
})

it('copies a layout with what its own master has, when no master is named', async () => {
  const json = presentationOf({ master: { objects: [box(1)] } }).toJSON()
  const other = presentationOf({ master: { objects: [box(4)] } }).toJSON()
  const [settings, masters, slides] = json.content!
  const text = JSON.stringify(other.content![1]!.content![0])
  // A deck with two masters needs distinct ids. `replace` with a string changes the first match
  // alone, which renames the master to `n` and its layout to `k`.
  const second = JSON.parse(text.replace('"id":"m"', '"id":"n"').replace('"id":"l"', '"id":"k"'))
  const container = { ...masters!, content: [...masters!.content!, second] }
  const doc = presentationSchema.nodeFromJSON({ ...json, content: [settings!, container, slides!] })
  const { view } = await openSlides({ doc: (doc as PresentationRootNode).updateState() })
  const options = { includingBackgroundFloatings: true }
  const layout = await view.getPlugin('slide_clone')!.cloneLayout(null, 'k', options)
  // The master is found through layout `k`. Falling back to the first master would give '1' here.
  expect([...layout!.querySelectorAll('.orli-o-slide-shape-box')].map(leftOf)).toEqual(['4'])
})

it('keeps as many paragraphs of a placeholder as are asked for', async () => {
  const clones = await openClones()
  const count = async (limitHolderParagraphCount: number) => {
    const objects = await clones.cloneMasterFloatings('m', { limitHolderParagraphCount })
    return objects!.querySelectorAll('.orli-o-doc-pm-holder-paragraph').length
  }
  // Zero removes all paragraphs, while a negative limit leaves the placeholder whole, with its
  // nine.
  expect([await count(2), await count(0), await count(-1)]).toEqual([2, 0, 9])
})

it('makes links of drawings that stand outside the slides', async () => {
  const clones = await openClones()
  const objects = await clones.cloneLayoutFloatings('m', 'l', { applyLinkHref: true })
  const anchor = objects!.querySelector('svg > a')!
  expect([anchor.getAttribute('href'), anchor.getAttribute('target')]).toEqual([
    '#jump=nextslide',
    '_blank',
  ])
  // The link wraps the drawing, so the shape's path must still be inside it.
  expect(anchor.querySelector('path')).not.toBeNull()
})
