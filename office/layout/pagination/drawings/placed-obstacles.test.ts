import { expect, it } from 'vitest'
import { createDraw } from '#common/testing/seeded-draw.ts'
import type { Node } from '#office/model/nodes/node.ts'
import { type PlacedObstacle, PlacedObstacles } from './placed-obstacles.ts'

const paragraphs = Array.from({ length: 12 }, (_, index) => ({ index }) as unknown as Node)
const draw = createDraw(1)

function randomObstacles(): PlacedObstacle[] {
  return Array.from({ length: 1 + draw(3) }, () => {
    const top = draw(50)
    const drawing = { left: 0, right: 9, top, bottom: top + draw(50) }
    return { ...drawing, drawing, isOfPage: false }
  })
}

it('finds the obstacles that reach below a place, whatever was added and taken away', () => {
  const obstacles = new PlacedObstacles()
  const known = new Map<Node, PlacedObstacle[]>()
  for (let turn = 0; turn < 2000; turn++) {
    const paragraph = paragraphs[draw(paragraphs.length)]!
    if (draw(4) === 0) {
      known.delete(paragraph)
      obstacles.delete(paragraph)
    } else {
      known.set(paragraph, randomObstacles())
      obstacles.set(paragraph, known.get(paragraph)!)
    }
    const top = draw(100)
    const all = [...known.values()].flat()
    const expected = all.filter(({ bottom }) => bottom > top)
    expect(new Set(obstacles.below(top))).toEqual(new Set(expected))
    expect(obstacles.bottom).toBe(Math.max(0, ...all.map(({ bottom }) => bottom)))
  }
})
