import { expect, it } from 'vitest'
import { OfficeWorkerClient } from './worker-client.ts'

function startWorker(code: string): Worker {
  return new Worker(URL.createObjectURL(new Blob([code])))
}

it.each([
  ['dies', 'onmessage = () => { throw new Error("out of memory") }'],
  ['hangs', 'onmessage = () => { for (;;) {} }'],
])('starts anew after a worker that %s', async (_, code) => {
  const good = 'onmessage = e => postMessage({ id: e.data.id, answer: true })'
  const codes = [code, good]
  const client = new OfficeWorkerClient(() => startWorker(codes.shift()!), 50)
  const calls = [client.parse('docx', 'a', ''), client.checkEncrypt('docx', 'b', '')]
  const results = await Promise.allSettled(calls)
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(await client.checkEncrypt('docx', 'c', '')).toBe(true)
})
