import { type App, type Component, type ComponentPublicInstance, nextTick } from 'vue'
import { isRecord } from '#common/is-record.ts'
import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { remind } from '#kit/core/console.ts'
import { deepMerge } from '#kit/core/deep-merge.ts'
import { rememberFocus } from '#kit/core/focus/remember-focus.ts'
import type { MessageBox } from '../message-box/message-box.ts'
import { type CreateWindowOptions, createWindow, type DestroyReport } from './create-window.ts'
import type { ManagedWindow } from './managed-window.ts'

/** What opening a window takes of its manager */
interface WindowOpener {
  readonly app: App | undefined
  getContainerEl(): HTMLElement
}

export interface OpenModalOptions extends CreateWindowOptions {
  readonly createWindow?: typeof createWindow
  readonly sharedMask?: boolean
  readonly align?: object
  readonly [name: string]: unknown
}

/** What a window needs to be opened by its manager */
interface OpenedWindow extends ManagedWindow {
  readonly autoAlignAfterInit?: boolean
  top?: number
  left?: number
  init(manager: WindowOpener, appInstance: undefined, options: object): void
}

export interface OpenedModal {
  readonly window?: ManagedWindow
  readonly component?: ComponentPublicInstance
  readonly app?: App
}

/** Shows the component as a window above all others. It has the focus until it is closed. */
export function openModalWindow(
  manager: WindowOpener,
  component: Component,
  props: Readonly<Record<string, unknown>> = {},
  options: OpenModalOptions = {},
): OpenedModal {
  const returnFocus = rememberFocus()
  const { containerEl = manager.getContainerEl(), createWindow: create = createWindow } = options
  const { app, rootComponent, win } = create(component, withMaskOptions(props, options), {
    ...options,
    parentApp: manager.app,
    containerEl,
    onDestroy(report: DestroyReport) {
      returnFocus()
      options.onDestroy?.(report)
    },
  })
  const window = win as OpenedWindow | undefined
  const desktop = manager.getContainerEl()
  window?.init(manager, undefined, { ...options, align: { el: desktop, ...options.align } })
  if (window && !window.autoAlignAfterInit) {
    void nextTick().then(() => window.alignCenterToElement?.(desktop, desktop))
  }
  // The window is centred a tick later, and so leaves this place. It stays only where nothing centres it,
  // as in an app without an align manager. A 0 counts as not given.
  const { top, left } = props
  if (window && top) window.top = Number(top)
  if (window && left) window.left = Number(left)
  return { window, component: rootComponent, app }
}

/** A message box, which shows nothing until it is asked something. */
export function openMessageBox(
  manager: WindowOpener,
  component?: Component,
  props: Readonly<Record<string, unknown>> = {},
  options: OpenModalOptions = {},
): MessageBox | undefined {
  if (!manager.app) {
    remind(
      'your window manager need to be init with app instance, please call windowManager.init(app) first',
    )
    return undefined
  }
  const box = component ?? getGlobalProperties(manager.app)?.$messageWindow
  if (!box) {
    remind('please pass a message box component, or install vMessageBoxWindowPlugin')
    return undefined
  }
  const opened = openModalWindow(
    manager,
    box,
    { orliId: 'window-manager-msg-box', ...props },
    options,
  )
  return opened.window as MessageBox | undefined
}

/**
 * The properties with `maskContainer`: a window that is opened in a container of its own masks only that.
 * What the given properties say of the mask comes first.
 */
function withMaskOptions(
  props: Readonly<Record<string, unknown>>,
  { containerEl, sharedMask }: OpenModalOptions,
): Readonly<Record<string, unknown>> {
  if (!containerEl && !sharedMask) return props
  const { maskContainer } = props
  const given = isRecord(maskContainer) ? maskContainer : {}
  return { ...props, maskContainer: deepMerge({ containerEl, sharedMask }, given) }
}
