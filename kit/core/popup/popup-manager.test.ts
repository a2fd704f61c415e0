/*
 * Checks how the manager counts z-indexes and when it looks up its containers.
 */
import { expect, it } from 'vitest'
import { PopupManager } from './popup-manager.ts'

it('puts each new popup above the open ones, and starts anew when all are closed', () => {
  // A base of 0 counts as none given, so the numbers start above 20000.
  const manager = new PopupManager({ baseZIndex: 0 })
  const open = () => manager.acquireZIndex()
  expect([open(), open(), open()]).toEqual([20001, 20002, 20003])
  manager.releaseZIndex()
  manager.releaseZIndex()
  expect(open()).toBe(20004)
  // Two popups are still open here. Releasing both brings the count to 0, which sets the number
  // back to 20000.
  manager.releaseZIndex()
  manager.releaseZIndex()
  expect(open()).toBe(20001)
})

it('finds its containers when they are asked for', () => {
  const root = document.createElement('div')
  root.id = 'tips'
  const manager = new PopupManager({ tipContainer: '#tips', popupContainer: () => root })
  expect(manager.getTipContainerEl()).toBeUndefined()
  document.body.append(root)
  expect(manager.getTipContainerEl()).toBe(root)
  expect(manager.getPopupContainer()).toBe(root)
  root.remove()
})
