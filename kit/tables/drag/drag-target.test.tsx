/*
 * Mounts a DragTarget and checks that a later payload reaches the DragDropTarget kept on the
 * child's element.
 */
import { expect, it } from 'vitest'
import { nextTick, ref } from 'vue'
import { mount } from '#kit/core/testing/mount.ts'
import type { DraggableElement } from './drag-drop-target.ts'
import { DragTarget } from './drag-target.tsx'

it('hands over what its owner gives it by now', async () => {
  const payload = ref({ row: 1 })
  const host = mount(() => (
    <DragTarget payload={payload.value}>{{ default: () => [<p>Row</p>] }}</DragTarget>
  ))
  payload.value = { row: 2 }
  // The watcher that passes the payload on runs only in Vue's next flush.
  await nextTick()
  expect(host.querySelector<DraggableElement>('p')!._ddTarget!.payload).toEqual({ row: 2 })
})
