import { type App, createApp, watch } from 'vue'
import type { Workbook } from '../../model/workbook/workbook.ts'
import type { GridInstance } from '../grid-instance.ts'
import type { GridOptions } from '../grid-options.ts'
import { HotPanel, type HotPanelInstance } from '../panel/hot-panel.tsx'
import type { TabRecord } from '../panel/tab-record.ts'
import type { PartLoader } from './part-loader.ts'
import type { ViewerUIBridge } from './viewer-ui-bridge.ts'

/** Names a workbook that is shown. Never used twice. */
export type InstanceKey = number & { readonly __instance: true }

export interface ViewerInstance {
  readonly app: App
  readonly panel: HotPanelInstance
  readonly element: HTMLElement
  readonly parts: PartLoader
  workbook: Workbook
  /** Each ends somebody's wait for the grid. All are called when the instance goes. */
  readonly waits: Set<() => void>
}

const viewerInstances = new Map<InstanceKey, ViewerInstance>()
let instanceCount = 0

/** Shows the tabs of a workbook in the container, with a grid that has still to be given its first sheet. */
export function mountPanel(
  container: HTMLElement,
  workbook: Workbook,
  parts: PartLoader,
  props: { tabs: TabRecord[]; uiBridge: ViewerUIBridge; hotOptions: GridOptions },
): InstanceKey {
  const element = document.createElement('div')
  element.style.height = '100%'
  container.append(element)
  const app = createApp(HotPanel, props)
  const panel = app.mount(element) as unknown as HotPanelInstance
  const key = ++instanceCount as InstanceKey
  viewerInstances.set(key, { app, panel, element, parts, workbook, waits: new Set() })
  return key
}

/** Undefined for a workbook that is shown no more. */
export function findInstance(key: InstanceKey): ViewerInstance | undefined {
  return viewerInstances.get(key)
}

/** Undefined for an instance that is gone, or goes while one waits. */
export async function waitForGrid(key: InstanceKey): Promise<GridInstance | undefined> {
  const instance = viewerInstances.get(key)
  if (!instance) return undefined
  const { panel, waits } = instance
  if (panel.hot) return panel.hot
  await new Promise<void>(resolve => {
    const end = (): void => {
      stop()
      waits.delete(end)
      resolve()
    }
    const stop = watch(
      () => panel.hot,
      grid => grid && end(),
    )
    waits.add(end)
  })
  return viewerInstances.get(key)?.panel.hot ?? undefined
}

/** Ends a workbook with all that shows it. */
export function destroy(key: InstanceKey): void {
  const instance = viewerInstances.get(key)
  if (!instance) return
  viewerInstances.delete(key)
  for (const end of instance.waits) end()
  instance.app.unmount()
  instance.element.remove()
  instance.workbook.destroy()
}
