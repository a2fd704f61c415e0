import { expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import { type TextFreeArea, TextFreeAreas } from './text-free-areas.ts'

const paragraphs = Array.from({ length: 12 }, (_, index) => ({ index }) as unknown as Node)
const random = (most: number) => Math.floor(Math.random() * most)

function randomAreas(): TextFreeArea[] {
  return Array.from({ length: 1 + random(3) }, () => {
    const top = random(50)
    return {
      left: 0,
      right: 9,
      top,
      bottom: top + random(50),
      isOnPage: random(4) === 0,
      paragraphTop: 0,
    }
  })
}

it('finds the areas that reach below a place, whatever was added and taken away', () => {
  const areas = new TextFreeAreas()
  const known = new Map<Node, TextFreeArea[]>()
  for (let turn = 0; turn < 2000; turn++) {
    const paragraph = paragraphs[random(paragraphs.length)]!
    if (random(4) === 0) {
      known.delete(paragraph)
      areas.delete(paragraph)
    } else {
      known.set(paragraph, randomAreas())
      areas.set(paragraph, known.get(paragraph)!)
    }
    const top = random(100)
    const all = [...known].flatMap(([owner, own]) => own.map(area => ({ owner, area })))
    const expected = all.filter(
      ({ owner, area }) => area.bottom > top && (owner !== paragraph || area.isOnPage),
    )
    const found = areas.below(top, paragraph)
    expect(new Set(found)).toEqual(new Set(expected.map(({ area }) => area)))
    expect(areas.bottom).toBe(Math.max(0, ...all.map(({ area }) => area.bottom)))
  }
})
