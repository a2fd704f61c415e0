/*
 * Reads a blob's address, so that requests need no server.
 */
import { expect, it, vi } from 'vitest'
import { readAtOnce } from './read-at-once.ts'

it('asks again for what the network drops, and fails where there is nothing', () => {
  // Fails once only: the second `send` is the real one.
  const send = vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementationOnce(() => {
    throw new DOMException('Failed to load', 'NetworkError')
  })
  const url = URL.createObjectURL(new Blob(['words']))
  expect(readAtOnce(url)).toBe('words')
  expect(send).toHaveBeenCalledTimes(2)
  URL.revokeObjectURL(url)
  // Both tries fail here, and the second error gets out.
  expect(() => readAtOnce(url)).toThrow()
})
