/*
 * Mounts the wrapper on a real page, with content of 1000px in a place of 100px, and changes the
 * item in the store to see the scroll position return to 0.
 */
import { expect, it } from 'vitest'
import { createApp } from 'vue'
import { BaseItem } from '#om/shell/items/base-item.ts'
import { useItemStore } from '#om/shell/stores/item.ts'
import { pinia } from '#om/shell/stores/pinia.ts'
import { ScrollWrapper } from './scroll-wrapper.tsx'

it('starts every file at its beginning', () => {
  const place = document.createElement('div')
  place.style.height = '100px'
  document.body.append(place)
  const content = () => <div style="height: 1000px" />
  const app = createApp(() => <ScrollWrapper>{{ default: content }}</ScrollWrapper>).use(pinia)
  app.mount(place)
  const element = place.querySelector('.scrollable')!
  const item = useItemStore()

  item.setItem(new BaseItem({ id: 1, name: 'a', size: 1 }), {})
  element.scrollTop = 500
  item.clearItem()
  // The second item arrives while the element is hidden and can't scroll. The position must
  // therefore have been reset when `clearItem` changed the id, with the element still in view.
  place.hidden = true
  item.setItem(new BaseItem({ id: 2, name: 'b', size: 1 }), {})
  place.hidden = false
  expect(element.scrollTop).toBe(0)
  item.clearItem()
  app.unmount()
  place.remove()
})
