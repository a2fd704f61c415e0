/*
 * Checks the order of drawings among text in a paragraph that runs from right to left, where plain
 * content has level 1 and content with its own left-to-right direction has level 2.
 */
import { expect, it } from 'vitest'
import type { ObjectItem, TextItem } from '#common/text/lines/inline-items.ts'
import type { InlineResult } from '#common/text/lines/line-results.ts'
import { levelsByDirection } from './text-levels.ts'

const order = { direction: 'ltr', partsNumbers: false } as const
const picture: ObjectItem = { type: 'object' }
const text = (value: string): TextItem => ({ type: 'text', text: value })

it.each<[string, (ObjectItem | TextItem)[], number[]]>([
  ['with its neighbours', [{ ...picture, order }, { ...picture, order }, text(' ')], [2, 2, 1]],
  ['else by itself', [picture, picture, { ...text('a'), order }], [1, 1, 2]],
  ['within a text', [{ ...text('a'), order }, picture, { ...text('b'), order }], [2, 2, 2]],
])('puts a drawing in order by its direction, %s', (_case, items, levels) => {
  // A drawing takes one code unit, as each text here does, so the levels found match the items one
  // to one.
  const inlines = items.map(item => ({ item, text: 'text' in item ? item.text : '\ufffc' }))
  const found = levelsByDirection(inlines as InlineResult[], 'rtl', undefined)
  expect([...found.levels]).toEqual(levels)
})
