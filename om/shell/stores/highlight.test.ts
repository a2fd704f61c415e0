/*
 * Checks when highlights reach a file type and how the styles of a kind are looked up. The first
 * case moves one item from loading to success; the second sets styles through the config store and
 * reads them back.
 */
import { expect, it } from 'vitest'
import { BaseItem } from '../items/base-item.ts'
import { ItemState } from '../types/item-state.ts'
import { ItemType } from '../types/item-type.ts'
import { useConfigStore } from './config.ts'
import { useHighlightStore } from './highlight.ts'
import { useItemStore } from './item.ts'

it('gives the highlights to the type whose file is shown completely', () => {
  const highlight = useHighlightStore()
  const records = [{ start: 1, end: 2 }]
  highlight.setHighlights(records)
  useItemStore().setItem(new BaseItem({ id: 1, name: 'a', size: 1 }), {})
  useItemStore().setState(ItemState.LOADING)
  // The item is of this type, but loading isn't success, so the highlights are held back.
  expect(highlight.getTypeHighlights(ItemType.UNSUPPORT)).toBeNull()
  useItemStore().setState(ItemState.SUCCESS)
  expect(highlight.getTypeHighlights(ItemType.UNSUPPORT)).toBe(records)
  expect(highlight.getTypeHighlights(ItemType.PDF)).toBeNull()
})

it('falls back to the default colour and to classes of its own', () => {
  const highlight = useHighlightStore()
  const styles = { default: { color: 'gold', class: 'ignored' }, media: { class: 'framed' } }
  useConfigStore().init({ rootEl: document.body, highlight: styles })
  // "media" has no colour here, so the default's is taken. Classes don't fall back like that.
  expect(highlight.getColor('media')).toBe('gold')
  expect([highlight.getClass('default'), highlight.getClass('media')]).toEqual([
    undefined,
    'framed',
  ])
  expect([highlight.getClassForView('default'), highlight.getClassForView('media')]).toEqual([
    'highlight',
    'framed',
  ])
  // A kind named like an inherited member of plain objects finds no style.
  expect(highlight.getClass('constructor')).toBeUndefined()
})
