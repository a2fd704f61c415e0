/*
 * Checks how a view that already shows a deck with partly empty slides takes in the full deck.
 * Each test reads and opens the first JSON, then passes that JSON and its root node as `top` when
 * it reads the second one, and hands the result to `setState`. The drawing that follows is flushed
 * progressively, and a `drawProgressive` listener, added before `setState`, records what the page
 * looks like on the way. Slides keep their ids and their order from one deck to the other.
 */
import { expect, it, vi } from 'vitest'
import { presentationVersion } from '#common/files/document-versions.ts'
import type { KnownDocument } from '#office/layout/viewer/doc-engine.ts'
import type { NodeJson } from '#office/model/nodes/node-json.ts'
import type { RootNode } from '#office/model/nodes/root-node.ts'
import { shapeBox } from '../testing/presentation-of.ts'
import { readDocument } from './presentation-entry.ts'
import { openSlides } from './testing/open-slides.ts'

const box = (left: number) => shapeBox({ left, top: 0, width: 10, height: 10 })

const page = (type: string, attrs: object, objects: NodeJson[]): NodeJson => ({
  type,
  attrs: { ...attrs },
  content: [
    { type: `${type}_background`, attrs: {} },
    { type: `${type}_content_container`, content: objects },
  ],
})

const slide = (index: number, master: string, objects: NodeJson[]): NodeJson => {
  const { content, ...node } = page(
    'slide',
    { id: `s${index}`, master_id: master, layout_id: master },
    objects,
  )
  return { ...node, content: [...content!, { type: 'note', content: [{ type: 'paragraph' }] }] }
}

/** Each has a layout of its own, and both show a box at `left`. */
const master = (id: string, left: number): NodeJson => {
  const layouts = { type: 'layout_container', content: [page('layout', { id }, [box(left + 1)])] }
  const { content, ...node } = page('master', { id }, [box(left)])
  return { ...node, content: [...content!, layouts] }
}

const deck = (masters: NodeJson[], slides: NodeJson[]): NodeJson => ({
  type: 'doc',
  attrs: { schema: presentationVersion, type: 'presentation', cx: 960, cy: 540 },
  content: [
    { type: 'settings' },
    { type: 'master_container', content: masters },
    { type: 'slide_container', content: slides },
  ],
})

/**
 * `readDocument` works in steps and has its result only at the end, so this runs it through
 * without a pause.
 */
function read(json: NodeJson, top?: KnownDocument): RootNode {
  const steps = readDocument(json, top)
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value as RootNode
}

/** Where the boxes of each slide are, those of its master and its layout first. */
const boxesOf = (slides: readonly Element[]) =>
  slides.map(element =>
    [...element.querySelectorAll<HTMLElement>('.orli-o-slide-shape-box')].map(({ style }) =>
      Number(style.transform.split(', ')[4]),
    ),
  )

it('has the other slides join the first ones in slices, in the places that are kept for them', async () => {
  const first = [slide(0, 'a', [box(1)]), slide(1, 'a', [box(2)])]
  const later = Array.from({ length: 8 }, (_, at) =>
    slide(at + 2, at % 2 ? 'a' : 'b', [box(at + 3)]),
  )
  // These keep the places: they have the ids of the later slides, but a master that shows nothing.
  const empty = later.map((_, at) => slide(at + 2, 'none', []))
  // The layout has to be there because the slides name it by id, but it is as empty as the other
  // parts of its master.
  const noMaster = {
    ...master('none', 0),
    content: master('none', 0).content!.map(part => ({
      ...part,
      content: part.type === 'layout_container' ? [page('layout', { id: 'none' }, [])] : [],
    })),
  }
  const json = deck([master('a', 100), noMaster], [...first, ...empty])
  const node = read(json)
  const { view, slides } = await openSlides({
    doc: node,
    pluginConfigs: { draw: { progressiveStopThreshold: () => true } },
  })
  const { parentElement: list } = slides[0]!
  // Each number is the `left` of a box, the fifth value of its transform: 100 from the master, 101
  // from its layout, 1 from the slide. The third slide shows nothing yet.
  expect(boxesOf(slides).slice(0, 3)).toEqual([[100, 101, 1], [100, 101, 2], []])
  const { height } = list!.getBoundingClientRect()

  const heights = new Set<number>()
  const counts: number[] = []
  view.addEventListener('drawProgressive', () => {
    heights.add(list!.getBoundingClientRect().height)
    counts.push(boxesOf([...list!.children]).filter(({ length }) => length > 0).length)
  })
  const whole = deck([master('a', 100), master('b', 200)], [...first, ...later])
  view.setState(read(whole, { json, node }))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()
  await view.nextTick({ mode: 'task' })

  const now = [...list!.children] as HTMLElement[]
  expect(now.slice(0, 2)).toEqual(slides.slice(0, 2))
  // The height from before the change has to be the only one met, or slides joining the list would
  // shift what is in view.
  expect([...heights]).toEqual([height])
  // At least five different numbers of filled slides have to be met, so the eight can't have come
  // all at once.
  expect(new Set(counts).size).toBeGreaterThan(4)
  const alone = await openSlides({ doc: read(whole) })
  expect(boxesOf(now)).toEqual(boxesOf(alone.slides))
  // This is the first of the later slides, with `at` 0: master "b" gives 200, its layout 201, and
  // its own box is at 3.
  expect(boxesOf(now)[2]).toEqual([200, 201, 3])
  expect(now.map(({ id }) => id)).toEqual(alone.slides.map(({ id }) => id))

  // Changes find the elements that belong to them.
  const show = vi.spyOn(now[9]!, 'scrollIntoView')
  view.getPlugin('link')!.openLink('#s9')
  expect(show).toHaveBeenCalledOnce()
})

it('draws slides in view before those above them, which still count', async () => {
  const number = { type: 'paragraph', content: [{ type: 'page_number' }] }
  const text = { type: 'text_shape', content: [{ type: 'text_block', content: [number] }] }
  const transform = { left: 0, top: 0, width: 100, height: 50 }
  const numbered = { type: 'text_box', attrs: { transform }, content: [text] }
  // The first slide stays empty in both decks; the other eleven get a page number in the second.
  const slides = (objects: NodeJson[]) =>
    Array.from({ length: 12 }, (_, index) => slide(index, 'a', index > 0 ? objects : []))
  const json = deck([master('a', 0)], slides([]))
  const node = read(json)
  const { view, slides: places } = await openSlides({
    doc: node,
    pluginConfigs: { draw: { progressiveStopThreshold: () => true } },
  })
  const { parentElement: list } = places[0]!
  // Scrolling comes before the new content, so that the last slide is in view when the drawing
  // starts.
  places[11]!.scrollIntoView()

  // A set keeps the order of first appearance, which the last check relies on.
  const seen = new Set<string>()
  view.addEventListener('drawProgressive', () => {
    for (const { textContent } of list!.children) if (textContent) seen.add(textContent)
  })
  view.setState(read(deck([master('a', 0)], slides([numbered])), { json, node }))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()

  const numbers = Array.from({ length: 11 }, (_, index) => String(index + 2))
  expect([...list!.children].map(({ textContent }) => textContent)).toEqual(['', ...numbers])
  // The last slide, which is in view, has to show its number before the fourth one does.
  expect([...seen].indexOf('12')).toBeLessThan([...seen].indexOf('4'))
})

it('keeps all slides as large as each other when somebody zooms before they are drawn', async () => {
  const slides = (objects: NodeJson[]) =>
    Array.from({ length: 6 }, (_, index) => slide(index, 'a', index > 0 ? objects : []))
  const json = deck([master('a', 0)], slides([]))
  const node = read(json)
  const { view, slides: places } = await openSlides({
    doc: node,
    pluginConfigs: { draw: { progressiveStopThreshold: () => true } },
  })
  const { parentElement: list } = places[0]!
  const slideElements = () => [...list!.children] as HTMLElement[]
  const seen: string[] = []
  view.addEventListener('drawProgressive', () => {
    // At the third step the zoom changes before the widths are taken, so the entries from index 2
    // on have to show it.
    if (seen.length === 2) view.getPlugin('zoom')!.setZoomLevel(0.5)
    // Different widths are joined: if some slides kept their old size, an entry would hold two
    // values, such as `960px,480px`.
    seen.push([...new Set(slideElements().map(({ style }) => style.width))].join())
  })
  view.setState(read(deck([master('a', 0)], slides([box(1)])), { json, node }))
  view.ensureOperation().progressiveFlush = true
  await view.nextTick()

  expect(seen.length).toBeGreaterThan(4)
  expect(new Set(seen.slice(2))).toEqual(new Set(['480px']))
  // The first two children are the background and the content, which carry the scale.
  const parts = slideElements().flatMap(
    ({ children }) => [...children].slice(0, 2) as HTMLElement[],
  )
  expect(new Set(parts.map(({ style }) => style.transform))).toEqual(new Set(['scale(0.5)']))
})
