import { expect, it } from 'vitest'
import type { Node } from '#office/model/nodes/node.ts'
import { type TextFreeArea, TextFreeAreas } from './text-free-areas.ts'

const paragraphs = Array.from({ length: 12 }, (_, index) => ({ index }) as unknown as Node)
const random = (most: number) => Math.floor(Math.random() * most)

function randomAreas(): TextFreeArea[] {
  return Array.from({ length: 1 + random(3) }, () => {
    const top = random(50)
    const drawing = { left: 0, right: 9, top, bottom: top + random(50) }
    return { ...drawing, drawing }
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
    const all = [...known.values()].flat()
    const expected = all.filter(({ bottom }) => bottom > top)
    expect(new Set(areas.below(top))).toEqual(new Set(expected))
    expect(areas.bottom).toBe(Math.max(0, ...all.map(({ bottom }) => bottom)))
  }
})
