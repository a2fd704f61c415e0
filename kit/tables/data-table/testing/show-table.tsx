/*
 * Mounts a data table in a page of its own and gives tests the means to drive and read it. What is
 * handed out looks into the page at each call, so it follows later changes, but a test that alters
 * properties or scrolls must await `settle` before it reads.
 */
import { vi } from 'vitest'
import { type App, camelize, nextTick, reactive, toHandlerKey } from 'vue'
import { AlignManagerPlugin } from '#kit/core/align/align-manager.ts'
import { IconManagerPlugin } from '#kit/core/icon/icon-manager.ts'
import { PopupManagerPlugin } from '#kit/core/popup/popup-manager.ts'
import { mount } from '#kit/core/testing/mount.ts'
import {
  type BreakpointManagerOptions,
  BreakpointManagerPlugin,
} from '#kit/services/breakpoint/breakpoint-manager.ts'
import { DragDropManagerPlugin } from '../../drag/drag-drop-manager.ts'
import { DataTable } from '../data-table.tsx'
import type { DataTableHost } from '../table-host.ts'

/** By default no width counts as narrow. */
export function prepareApp(app: App, breakpoints: BreakpointManagerOptions = {}): void {
  // Without this, scroll bars of the page could take space from the window that tests measure
  // against.
  document.documentElement.style.overflow = 'hidden'
  app
    .use(IconManagerPlugin, { iconType: 'svg' })
    .use(AlignManagerPlugin)
    .use(PopupManagerPlugin)
    .use(DragDropManagerPlugin)
    .use(BreakpointManagerPlugin, { mobileBreakpoint: false, ...breakpoints })
}

/**
 * A table of 600 × 323 px, of which the rows get 290, and what it emitted of the events in `heard`.
 * Its properties may be changed.
 */
export async function showTable(
  given: Record<string, unknown>,
  {
    heard = [] as string[],
    slots = {} as Record<string, (props: never) => unknown>,
    style = '',
  } = {},
) {
  // Being reactive, these draw the table again when a test assigns to one. Given values come last
  // and so override the two defaults.
  const props: Record<string, unknown> = reactive({
    showPagingBar: false,
    enableHdMenu: false,
    ...given,
  })
  const emitted: unknown[][] = []
  const listeners = Object.fromEntries(
    heard.map(name => {
      // An event heard as "row-click" is listened to as `onRowClick`, but recorded under the name
      // given in `heard`, followed by its arguments.
      const listener = (...args: unknown[]) => emitted.push([name, ...args])
      return [toHandlerKey(camelize(name)), listener]
    }),
  )
  let table: DataTableHost | undefined
  const host = mount(
    () => (
      <div style={`width: 600px; height: 323px; ${style}`}>
        <DataTable
          ref={element => {
            table = element as unknown as DataTableHost
          }}
          {...(props as unknown as { columns: [] })}
          {...listeners}
        >
          {slots}
        </DataTable>
      </div>
    ),
    prepareApp,
  )
  await settle()
  const cells = () => [...host.querySelectorAll('tbody [role=row]')].map(row => row.textContent)
  // Null at run time for a row that isn't drawn, despite the type.
  const row = (index: number) => host.querySelector<HTMLElement>(`tbody tr[index="${index}"]`)!
  const header = (title: string) =>
    [...host.querySelectorAll<HTMLElement>('th .cell')].find(cell => cell.textContent === title)!
  return { host, props, emitted, cells, row, header, table: table! }
}

/** Until what was changed is drawn, and what follows from that */
export async function settle(): Promise<void> {
  // One flush may change state that a watcher or a chained promise handles in the next, hence
  // several turns. The frame then lets callbacks requested earlier run, and the last turn draws
  // what they changed.
  for (let turn = 0; turn < 4; turn += 1) await nextTick()
  await new Promise(resolve => requestAnimationFrame(resolve))
  await nextTick()
}

export const click = (element: Element, keys: MouseEventInit = {}) =>
  element.dispatchEvent(new MouseEvent('click', { bubbles: true, ...keys }))

/** Rows with these names, and ids from 1 */
export const named = (...names: readonly string[]) => names.map((name, i) => ({ id: i + 1, name }))

export const quietConsole = () => vi.spyOn(console, 'error').mockImplementation(() => {})
