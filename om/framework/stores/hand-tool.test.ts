/*
 * Checks that the store ends a held Space by itself, on a keyup or a blur of the window.
 */
import { expect, it } from 'vitest'
import { useHandToolStore } from './hand-tool.ts'

it('lets go of the paper wherever Space is released', () => {
  const handTool = useHandToolStore()
  const release = new KeyboardEvent('keyup', { key: ' ' })
  for (const event of [release, new Event('blur')]) {
    handTool.setSpacePressed(true)
    window.dispatchEvent(event)
    expect(handTool.draggable).toBe(false)
  }
})
