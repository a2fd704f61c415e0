import type { App, Component, ComponentPublicInstance } from 'vue'
import { consoleError } from '#kit/core/console.ts'
import { createChildApp, WINDOW_INJECT_SYMBOL } from '#kit/core/render/child-app.ts'
import { type ManagedWindow, windowElement } from './managed-window.ts'

/** What a window is closed with */
export type ClosePayload = Readonly<Record<string, unknown>>

export interface DestroyReport {
  readonly payload?: ClosePayload
}

/** A window that `createWindow` has made can be taken away again. */
export interface CreatedWindow extends ManagedWindow {
  setDestroyCallback(callback: (report?: DestroyReport) => void): void
}

/** Where the first window of an app puts itself */
export interface WindowHolder {
  window?: CreatedWindow
}

export interface CreateWindowOptions {
  readonly parentApp?: App
  readonly containerEl?: HTMLElement | null
  readonly onDestroy?: (report: DestroyReport) => void
}

export interface WindowCreation {
  readonly app?: App
  readonly rootComponent?: ComponentPublicInstance
  readonly win?: CreatedWindow
}

/** Shows a window component as an app of its own, which ends with the window. */
export function createWindow(
  component: Component | App,
  props: Readonly<Record<string, unknown>> = {},
  { parentApp, containerEl, onDestroy }: CreateWindowOptions = {},
): WindowCreation {
  if (!isApp(component) && !parentApp) {
    consoleError('parentApp is required when app is not provided')
    return {}
  }
  const app = isApp(component) ? component : createChildApp(component, { ...props }, parentApp)
  const holder: WindowHolder = {}
  app.provide(WINDOW_INJECT_SYMBOL, holder)
  const fragment = document.createDocumentFragment()
  // The framework only asks of its container that nodes can be put into it.
  const rootComponent = app.mount(fragment as unknown as HTMLElement)
  containerEl?.append(fragment)
  const win = holder.window
  let isDestroyed = false
  win?.setDestroyCallback(report => {
    // Whatever ends with the app, or is told of it by `onDestroy`, may destroy the window once more.
    if (isDestroyed) return
    isDestroyed = true
    app.unmount()
    onDestroy?.({ payload: report?.payload })
  })
  return { app, rootComponent, win }
}

function isApp(component: Component | App): component is App {
  return typeof component === 'object' && 'mount' in component && 'unmount' in component
}

/** The element in which a window stands */
export function getContainerEl(window: ManagedWindow): HTMLElement | undefined {
  return windowElement(window)?.parentElement ?? undefined
}
