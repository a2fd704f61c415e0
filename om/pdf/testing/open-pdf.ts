import { expect, vi } from 'vitest'
import { useItemStore } from '#om/shell/stores/item.ts'
import type { ItemConfig } from '#om/shell/types/item-config.ts'
import { ItemState } from '#om/shell/types/item-state.ts'
import { Viewer } from '#om/shell/viewer/viewer.ts'
import { loadStringTable } from '#om/strings/lookup.ts'
import type { OMPdfContent } from '../pages/om-pdf-content.ts'
import { pdfStores } from '../stores.ts'
// Loaded with the test, so that files open at once.
import '../document/open-document.ts'
import '../module.ts'
import '../pages/pdf-services.ts'

await loadStringTable('enu')

const root = document.createElement('div')
document.body.append(root)
let lastId = 0

const settings = { rootEl: root, hideHeader: true, highlight: {} }

/** For tests: the whole viewer, without its header. */
export const viewer = new Viewer(settings)

export const stateIs = (state: ItemState): Promise<void> =>
  vi.waitFor(() => expect(useItemStore().state).toBe(state))

/** For tests: shows a file as a host does. Gives the component once all pages are there. */
export async function openPdf(file: File, config: Partial<ItemConfig> = {}): Promise<OMPdfContent> {
  showPdf(file, config)
  await stateIs(ItemState.SUCCESS)
  return pdfStores.useComponentStore().component!
}

export function showPdf(file: File, config: Partial<ItemConfig> = {}): void {
  viewer.clear()
  // Test files share pages: others may have left their settings, and the state of their last item.
  viewer.getConfig().init(settings)
  useItemStore().setState(ItemState.IDLE)
  lastId += 1
  viewer.show([{ id: lastId, name: file.name, size: file.size, blob: file, ...config }])
}

export const find = <Found extends HTMLElement = HTMLElement>(selector: string): Found =>
  root.querySelector<Found>(selector)!

export const findAll = <Found extends HTMLElement = HTMLElement>(selector: string): Found[] => [
  ...root.querySelectorAll<Found>(selector),
]

export const appears = (selector: string): Promise<HTMLElement> =>
  vi.waitFor(() => {
    const found = find(selector)
    expect(found, selector).not.toBeNull()
    return found
  })

/** The colour at a place on the first page, in shares of its width and height. */
export function colorAt(across: number, down: number): number[] {
  const canvas = find<HTMLCanvasElement>('canvas')
  const [x, y] = [Math.floor(canvas.width * across), Math.floor(canvas.height * down)]
  return [...canvas.getContext('2d')!.getImageData(x, y, 1, 1).data.slice(0, 3)]
}
