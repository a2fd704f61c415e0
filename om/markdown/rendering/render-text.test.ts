import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { renderText } from './render-text.ts'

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
  ['at once', async () => ['whole'], [[['whole'], true]]],
  [
    'with its top first',
    async (_text: string, _signal: AbortSignal, showTop: (top: string[]) => void) => {
      showTop(['top'])
      return ['top', 'rest']
    },
    [
      [['top'], false],
      [['top', 'rest'], true],
    ],
  ],
  [
    'as it is written while the parser is busy, and for good if that takes too long',
    busy,
    [
      [['plain'], false],
      [['plain'], false],
    ],
  ],
  ['as it is written if the parser fails', () => Promise.reject(new Error()), [[['plain'], false]]],
])('shows a text %s', async (_how, parser, expected) => {
  answers.renderInWorker.mockImplementation(parser)
  const shown: unknown[] = []
  const rendering = renderText('', new AbortController().signal, (...step) => shown.push(step))
  await vi.advanceTimersByTimeAsync(60_000)
  await rendering
  expect(shown).toEqual(expected)
})
