/*
 * Checks when the printer loads a file, when it reuses the one it holds and when it answers false.
 * The tests share one printer with its frame and remembered address, so those that print
 * successfully use new object URLs.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { IFramePrinter } from './iframe-printer.ts'

const printer = new IFramePrinter(document.body)
const addresses: string[] = []

afterEach(() => {
  // `splice(0)` empties the list as it hands it over, so no address is revoked twice.
  for (const address of addresses.splice(0)) URL.revokeObjectURL(address)
  vi.restoreAllMocks()
})
afterAll(() => printer.getIFrame().remove())

function addressOf(content: string): string {
  const address = URL.createObjectURL(new Blob([content]))
  addresses.push(address)
  return address
}

/**
 * The frame gets another window with every file. A browser without windows can't show PDF files, so
 * the frame only says that it has loaded one.
 */
function countPrints(): { count: number } {
  const prints = { count: 0 }
  const frame = printer.getIFrame()
  vi.spyOn(frame, 'src', 'set').mockImplementation(() => {
    queueMicrotask(() => frame.dispatchEvent(new Event('load')))
  })
  vi.spyOn(frame, 'contentWindow', 'get').mockReturnValue({
    print: () => {
      prints.count += 1
    },
  } as Window)
  return prints
}

it('loads an address once, however often it is printed', async () => {
  const prints = countPrints()
  const fetches = vi.spyOn(window, 'fetch')
  const address = addressOf('%PDF-1.4')
  expect(await printer.print(address)).toBe(true)
  expect(await printer.print(address)).toBe(true)
  expect(prints.count).toBe(2)
  expect(fetches).toHaveBeenCalledTimes(1)
})

it('gives up on a file that another one replaces while it loads', async () => {
  const prints = countPrints()
  // This replaces the setter for one assignment: the first file never reports a load, while the
  // second one gets the behaviour set up in `countPrints`.
  const setSource = vi.spyOn(printer.getIFrame(), 'src', 'set').mockImplementationOnce(() => {})
  const first = printer.print(addressOf('%PDF-1.4'))
  // The first file must have reached the frame; before that there is no wait that the second one
  // could end.
  await vi.waitFor(() => expect(setSource).toHaveBeenCalled())
  const second = printer.print(addressOf('%PDF-1.7'))
  expect(await Promise.all([first, second])).toEqual([false, true])
  expect(prints.count).toBe(1)
})

it.each([
  ['a page that is missing', () => '/no-such-file.pdf'],
  ['a file that is gone', () => 'blob:null/gone'],
  ['a script', () => 'javascript:alert(1)'],
])('does not print %s, the second time either', async (_, getAddress) => {
  const prints = countPrints()
  vi.spyOn(window, 'fetch').mockImplementation(async () => new Response('', { status: 404 }))
  expect(await printer.print(getAddress())).toBe(false)
  // A failed load must not be remembered as the loaded address, or this call would skip loading
  // and print.
  expect(await printer.print(getAddress())).toBe(false)
  expect(prints.count).toBe(0)
})
