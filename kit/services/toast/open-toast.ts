/*
 * Mounts a toast for an app, puts it into an element and aligns it clear of the toasts still open
 * there. The order matters: the toast must be in the page before it is measured, and must know the
 * older ones before it is placed.
 */
import { type App, markRaw } from 'vue'
import { remind } from '#kit/core/console.ts'
import { mountInstance } from '#kit/core/render/mount-instance.ts'
import { Toast, type ToastAlignment } from './toast.tsx'

export type ToastProps = Partial<InstanceType<typeof Toast>['$props']>

const openToasts = new WeakMap<HTMLElement, readonly InstanceType<typeof Toast>[]>()

/** Shows a toast in an element of the page, at its top unless the alignment says otherwise. */
export function openToast(
  app: App,
  mountEl: HTMLElement,
  props: ToastProps = {},
  alignment: ToastAlignment = {},
): InstanceType<typeof Toast> {
  const { component, destroyFn, anchorEl } = mountInstance(app, Toast, {
    ...props,
    // Stands after the spread props to replace their `onDestroy`, which is still called first,
    // while the toast is mounted.
    onDestroy() {
      props.onDestroy?.()
      destroyFn()
    },
  })
  const toast = component as InstanceType<typeof Toast>
  mountEl.append(anchorEl)

  const { containerEl = mountEl } = alignment
  if (containerEl !== mountEl) {
    remind(
      '[Toast] The mountEl should not be different from the containerEl, as it will cause incorrect alignment.',
      toast,
      'mountEl:',
      mountEl,
      'alignConfig.containerEl:',
      containerEl,
    )
  }
  // Closed toasts leave the list only here, when the next one opens in the same element.
  const older = (openToasts.get(mountEl) ?? []).filter(({ isDestroyed }) => !isDestroyed)
  openToasts.set(mountEl, [...older, toast])
  toast.olderToasts = markRaw(older)
  toast.doAlign(mountEl, { ...alignment, containerEl })
  return toast
}
