/*
 * Ties `openToast` to the app that installs the plugin, so that callers pass only the element, the
 * props and the alignment.
 */
import { getGlobalProperties } from '#kit/core/app-properties.ts'
import { notInstalled } from '#kit/core/manager.ts'
import { makePlugin } from '#kit/core/plugin.ts'
import { openToast } from './open-toast.ts'
import { Toast } from './toast.tsx'

/**
 * All parameters of `openToast` but the app, so that `open` follows its signature.
 */
type ToastArguments = Parameters<typeof openToast> extends [unknown, ...infer Rest] ? Rest : never

export interface ToastBox {
  /** Shows a toast in the app that installed the plugin last. */
  open(...args: ToastArguments): InstanceType<typeof Toast>
}

export let useToast = notInstalled<ToastBox>('vToastPlugin')

/** Puts another function in the place of `useToast`. */
export function hydrate(use: () => ToastBox | undefined): void {
  // Importers see the new function through the live binding; a copy taken earlier stays the old
  // one.
  useToast = use
}

export const vToastPlugin = makePlugin({ components: Toast }, app => {
  const open: ToastBox['open'] = (...args) => openToast(app, ...args)
  const properties = getGlobalProperties(app)
  if (properties) properties.$getToastBox = open
  hydrate(() => ({ open }))
})

declare module 'vue' {
  interface ComponentCustomProperties {
    $getToastBox?: ToastBox['open']
  }
}
