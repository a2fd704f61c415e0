import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { sleep } from '#common/waiting/sleep.ts'
import { renderText } from './render-text.ts'

/**
 * Hoisted, as `vi.mock` moves above the imports and its factory could not reach an ordinary
 * constant yet.
 */
const answers = vi.hoisted(() => ({
  renderInWorker: vi.fn(),
  renderPlainInWorker: vi.fn(async () => ['plain']),
}))
vi.mock('./worker-requests.ts', () => answers)

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

/** A parser that is busy for ever, unless somebody stops it. */
const busy = (_text: string, signal: AbortSignal) =>
  new Promise((_resolve, reject) => signal.addEventListener('abort', () => reject(new Error())))

it.each<[string, (...request: never[]) => unknown, unknown[]]>([
  ['at once', async () => ['whole'], [[['whole'], 'rendered']]],
  [
    'with its top first',
    async (_text: string, _signal: AbortSignal, showTop: (top: string[]) => void) => {
      showTop(['top'])
      return ['top', 'rest']
    },
    [
      [['top'], 'top'],
      [['top', 'rest'], 'rendered'],
    ],
  ],
  [
    'as it is written while the parser is busy, and for good if that takes too long',
    busy,
    [
      [['plain'], 'written'],
      [['plain'], 'written'],
    ],
  ],
  [
    'as it is written until all of it is rendered, if its top comes later',
    async (_text: string, _signal: AbortSignal, showTop: (top: string[]) => void) => {
      // Later than the 2000 ms of patience, so the plain text is there first and this top is
      // dropped.
      await sleep(3000)
      showTop(['top'])
      return ['top', 'rest']
    },
    [
      [['plain'], 'written'],
      [['top', 'rest'], 'rendered'],
    ],
  ],
  [
    'as it is written if the parser fails',
    () => Promise.reject(new Error()),
    [[['plain'], 'written']],
  ],
])('shows a text %s', async (_how, parser, expected) => {
  answers.renderInWorker.mockImplementation(parser)
  const shown: unknown[] = []
  const rendering = renderText('', new AbortController().signal, (...step) => shown.push(step))
  // Reaches the limit of 60,000 ms exactly: the busy parser is stopped, and the plain text is
  // shown a second time.
  await vi.advanceTimersByTimeAsync(60_000)
  await rendering
  expect(shown).toEqual(expected)
})
