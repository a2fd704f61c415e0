/*
 * Runs the client against real workers made from short code strings, to check which files share a
 * worker and what becomes of calls when one fails, hangs or is closed. The helper hands out the
 * codes in order and records each start, which tells a reused worker from a new one.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { OfficeWorkerClient } from './worker-client.ts'

const good = 'onmessage = e => postMessage({ id: e.data.id, answer: true })'
const hanging = 'onmessage = () => { for (;;) {} }'

/** Its workers run these codes in turn. They may be silent for four ticks, which is long on a busy machine, too. */
function clientOf(codes: readonly string[], tick = 500) {
  const started: string[] = []
  const start = () => {
    const code = codes[started.length]!
    started.push(code)
    return new Worker(URL.createObjectURL(new Blob([code])))
  }
  return { client: new OfficeWorkerClient(start, tick), started }
}

it.each([
  ['dies', 'onmessage = () => { throw new Error("out of memory") }'],
  ['hangs', `postMessage("working"); ${hanging}`],
])('fails the calls of a file whose worker %s, and no others', async (_, code) => {
  const { client } = clientOf([code, good])
  // Both calls for a go to the first worker, so they fail together; b finds no spare and starts
  // the second.
  const calls = ['a', 'a', 'b'].map(path => client.checkEncrypt('docx', path, ''))
  const results = await Promise.allSettled(calls)
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected', 'fulfilled'])
})

it('waits for a worker that says that it goes on', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const code = `onmessage = e => {
    for (let i = 0; i < 9; i++) postMessage("working")
    postMessage({ id: e.data.id, answer: true })
  }`
  const worker = new Worker(URL.createObjectURL(new Blob([code])))
  // Runs before the client hears the message: 3 silent ticks, under the limit of 4, then reset.
  // Ten messages make 30 ticks, which would end the worker without the resets.
  worker.addEventListener('message', () => vi.advanceTimersByTime(3))
  const client = new OfficeWorkerClient(() => worker, 1)
  expect(await client.checkEncrypt('docx', 'a', '')).toBe(true)
})

it('keeps the worker of a closed file for the next one, unless it is still busy', async () => {
  const { client, started } = clientOf([good, hanging, good])
  await client.checkEncrypt('docx', 'a', '')
  // Needs no await: an idle worker becomes the spare before this call returns.
  void client.unlinkFile('a')
  await client.checkEncrypt('docx', 'b', '')
  expect(started).toHaveLength(1)
  // The first worker still holds b, so c starts the hanging one, which is ended after the closing
  // time.
  const stuck = client.checkEncrypt('docx', 'c', '')
  const closed = client.unlinkFile('c')
  await expect(stuck).rejects.toThrow('closed')
  await closed
  expect(await client.checkEncrypt('docx', 'd', '')).toBe(true)
})

it('reads the next file by the worker that was started ahead, even if that could load nothing yet', async () => {
  const offline = `onmessage = ({ data: { id, call } }) =>
    postMessage(call === 'prepare' ? { id, error: 'offline' } : { id, answer: true })`
  const { client, started } = clientOf([offline])
  client.start('docx')
  expect(started).toHaveLength(1)
  expect(await client.checkEncrypt('docx', 'a', '')).toBe(true)
})
